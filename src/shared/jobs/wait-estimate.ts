// What is said of work that goes on in the background, and of how long it may still wait.
import type { HandoffWait } from '../agent/run.ts';
import { roundTo } from '../basics/numbers.ts';
import { HOUR_MS, MINUTE_MS } from '../basics/time.ts';

export const HANDOFF_LINE = "I'll keep going in the background, and tell you when it's done.";

const IN_HOURS_FROM_MS = 2 * HOUR_MS;

export const ETA_TEXTS = {
  hours: {
    first: 'No estimate yet: the first wait of this kind. {n} h so far.',
    once: 'Last time this took about {high} hours. {n} h so far.',
    late: 'Taking longer than usual ({low} to {high} hours). {n} h so far.',
    usual: 'Usually {low} to {high} hours. {n} h so far.',
  },
  minutes: {
    first: 'No estimate yet: the first wait of this kind. {n} min so far.',
    once: 'Last time this took about {high} min. {n} min so far.',
    late: 'Taking longer than usual ({low} to {high} min). {n} min so far.',
    usual: 'Usually {low} to {high} min. {n} min so far.',
  },
};

/** A text to look up, and the values of its placeholders. */
export function etaLine(
  { since, eta }: HandoffWait,
  now: number,
): { text: string; values: Record<string, number> } {
  const elapsed = Math.max(0, now - since);
  const inHours = (eta?.highMs ?? elapsed) >= IN_HOURS_FROM_MS;
  const texts = inHours ? ETA_TEXTS.hours : ETA_TEXTS.minutes;
  const figure = (ms: number) => (inHours ? roundTo(ms / HOUR_MS, 1) : Math.round(ms / MINUTE_MS));
  const n = figure(elapsed);
  if (!eta) return { text: texts.first, values: { n } };
  const values = { low: Math.max(1, figure(eta.lowMs)), high: Math.max(1, figure(eta.highMs)), n };
  if (eta.samples === 1 || values.low === values.high) return { text: texts.once, values };
  return { text: elapsed > eta.highMs ? texts.late : texts.usual, values };
}
