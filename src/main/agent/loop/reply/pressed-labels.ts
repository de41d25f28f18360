// A click by number says nothing of what it presses. The approval rules and the card go by the element's own label.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { asRecord, asString, asTrimmed } from '../../../../shared/basics/records.ts';
import { labelOfTarget } from '../../model/aim/targets.ts';
import { factsOf } from '../../safety/tool-facts.ts';
import { pageLink } from '../links.ts';
import type { RunSession } from '../session.ts';
import { stateFor, surfaceActedOn } from '../steps/batch.ts';

const LOOK_UP_MS = 3000;

/** The same steps with `label` among their arguments where one is known, whatever the model put there. */
export function withLabels(run: RunSession, steps: readonly ToolCall[]): ToolCall[] {
  return steps.map((step) => {
    if (factsOf(step.tool)?.sends !== 'presses') return step;
    const { label: _claimed, ...args } = step.args;
    const label = labelOfTarget(args, stateFor(run, step.tool));
    return { ...step, args: label ? { ...args, label } : args };
  });
}

/** No reading of a page lists selectors, so the page is asked. */
async function lookUp(step: ToolCall): Promise<ToolCall> {
  const { tool, args } = step;
  const bySelector = surfaceActedOn(tool) === 'page' && !args.label && asTrimmed(args.selector);
  if (!bySelector || factsOf(tool)?.sends !== 'presses') return step;
  const answer = await pageLink.current?.browserCommand('page.locate', args, LOOK_UP_MS).catch(() => null);
  const label = answer?.ok ? asString(asRecord(answer.result).name) : '';
  return label ? { ...step, args: { ...args, label } } : step;
}

export function withLabelsLookedUp(run: RunSession, steps: readonly ToolCall[]): Promise<ToolCall[]> {
  return Promise.all(withLabels(run, steps).map(lookUp));
}
