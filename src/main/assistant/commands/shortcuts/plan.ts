// Turns a voice command that was said into a plan.
import {
  type ActionPlan,
  type ActionStep,
  isOpenStep,
  rulePlan,
  typesIntoWindow,
} from '../../../../shared/commands/action-plan.ts';
import { appSlotOf, type DefaultApps, slotSteps } from '../../../../shared/commands/default-apps.ts';
import { fillTail, type VoiceCommandDraft } from '../../../../shared/commands/voice-shortcuts.ts';
import { isWebLink } from '../../../../shared/text/web-link.ts';
import type { PhraseMatch } from './match.ts';
import { shortcutLabel } from './phrases.ts';

const SETTLE_AFTER_OPEN_MS = 8000;

function fillSteps(steps: readonly ActionStep[], tail: string): ActionStep[] {
  return steps.map((step) => {
    const filled = { ...step };
    const isLink = step.kind === 'url' || isWebLink(step.target ?? '');
    if (step.target)
      filled.target = fillTail(step.target, isLink ? encodeURIComponent(tail.toWellFormed()) : tail);
    if (step.text) filled.text = fillTail(step.text, tail);
    return filled;
  });
}

/** The ways to open a step's destination, best first. */
function alternatives({ target = '', args }: ActionStep, settings: DefaultApps): ActionStep[] {
  const slot = appSlotOf(target);
  if (slot) return slotSteps(slot, settings);
  if (isWebLink(target)) return [{ kind: 'launch', target }];
  return [
    { kind: 'focus', target },
    { kind: 'launch', target, ...(args && { args }) },
  ];
}

function commandSteps(steps: readonly ActionStep[], settings: DefaultApps): ActionStep[] {
  const expanded: ActionStep[] = [];
  let group = 0;
  for (const [index, step] of steps.entries()) {
    if (isOpenStep(step)) {
      group++;
      expanded.push(...alternatives(step, settings).map((alternative) => ({ ...alternative, group })));
    } else {
      expanded.push(step);
    }
    const next = steps[index + 1];
    if ((isOpenStep(step) || step.kind === 'url') && next && typesIntoWindow(next)) {
      expanded.push({ kind: 'wait', until: 'window', ms: SETTLE_AFTER_OPEN_MS });
    }
  }
  return expanded;
}

export function shortcutPlan(
  { item, phrase, tail }: Omit<PhraseMatch<VoiceCommandDraft>, 'distance'>,
  settings: DefaultApps,
): ActionPlan {
  const steps = commandSteps(fillSteps(item.steps, tail), settings);
  return rulePlan('custom', shortcutLabel(item, phrase), steps, `voice command "${phrase}"`);
}
