// A click by number says nothing of what it presses, and neither does Enter. The approval rules and the card go by what
// the page itself calls the button.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { labelOfTarget } from '../../model/aim/targets.ts';
import { withBoundTab } from '../../model/aim/tab-binding.ts';
import type { RunSession } from '../session.ts';
import { stateFor, surfaceActedOn } from '../steps/batch.ts';

/** The same steps with `label` among their arguments where one is known, whatever the model put there. */
export function withLabels(run: RunSession, steps: readonly ToolCall[]): ToolCall[] {
  return steps.map((step) => {
    const { sends, pressed } = factsOf(step.tool) ?? {};
    if (sends !== 'presses' && !pressed) return step;
    const {
      label: _label,
      does: _does,
      hints: _hints,
      fills: _fills,
      beside: _beside,
      site: _site,
      chat: _chat,
      typed: _typed,
      pays: _pays,
      grants: _grants,
      unseen: _unseen,
      window: _window,
      leave: _leave,
      ...args
    } = step.args;
    const isRead = sends === 'presses' && surfaceActedOn(step.tool) !== null;
    const label = isRead && labelOfTarget(args, stateFor(run, step.tool));
    return { ...step, args: label ? { ...args, label } : args };
  });
}

async function lookUp({ tab }: RunSession, step: ToolCall): Promise<ToolCall> {
  const { tool, args } = step;
  const press = await factsOf(tool)
    ?.pressed?.(withBoundTab(tool, args, tab))
    .catch(() => null);
  return press ? { ...step, args: { ...args, ...press } } : step;
}

export async function withLabelsLookedUp(run: RunSession, steps: readonly ToolCall[]): Promise<ToolCall[]> {
  const labelled = await Promise.all(withLabels(run, steps).map((step) => lookUp(run, step)));
  // Whatever does more than type may open another chat before the steps that follow it.
  const opener = labelled.findIndex(({ tool }) => factsOf(tool)?.sends !== 'types');
  return labelled.map((step, at) => {
    if (opener < 0 || at <= opener || !factsOf(step.tool)?.pressed) return step;
    const { chat: _chat, typed: _typed, ...args } = step.args;
    return { ...step, args };
  });
}
