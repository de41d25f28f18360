// What is said of work that goes on in the background, and of how long it may still wait.
import type { HandoffWait } from '../agent/run.ts';
import { roundTo } from '../basics/numbers.ts';
import { HOUR_MS, MINUTE_MS } from '../basics/time.ts';
import { joined, said, type Said } from '../language/said.ts';

export const HANDOFF_LINE = "I'll keep going in the background, and tell you when it's done.";

const IN_HOURS_FROM_MS = 2 * HOUR_MS;

export const ETA_TEXTS = {
  hours: {
    once: 'Last time this took about {high} hours.',
    late: 'Taking longer than usual ({low} to {high} hours).',
    usual: 'Usually {low} to {high} hours.',
    soFar: '{n} hours so far.',
  },
  minutes: {
    once: 'Last time this took about {high} min.',
    late: 'Taking longer than usual ({low} to {high} min).',
    usual: 'Usually {low} to {high} min.',
    soFar: '{n} min so far.',
  },
};

/** In hours from two hours on. */
function unitFor(longestMs: number) {
  return longestMs >= IN_HOURS_FROM_MS
    ? { texts: ETA_TEXTS.hours, figure: (ms: number) => roundTo(ms / HOUR_MS, 1) }
    : { texts: ETA_TEXTS.minutes, figure: (ms: number) => Math.round(ms / MINUTE_MS) };
}

function estimateOf({ lowMs, highMs, samples }: NonNullable<HandoffWait['eta']>, elapsed: number): Said {
  const { texts, figure } = unitFor(highMs);
  const values = { low: Math.max(1, figure(lowMs)), high: Math.max(1, figure(highMs)) };
  if (samples === 1 || values.low === values.high) return said(texts.once, { high: values.high });
  return said(elapsed > highMs ? texts.late : texts.usual, values);
}

/** How long it may take, and how long it has taken. */
export function etaLine({ since, eta }: HandoffWait, now: number): Said {
  const elapsed = Math.max(0, now - since);
  const { texts, figure } = unitFor(elapsed);
  return joined([
    eta ? estimateOf(eta, elapsed) : said('No estimate yet: the first wait of this kind.'),
    said(texts.soFar, { n: figure(elapsed) }),
  ]);
}
