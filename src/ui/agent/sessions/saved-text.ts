// How long the agent's work would have taken by hand.
import { roughParts } from '../../../shared/agent/time-saved/human-time.ts';
import type { Translate } from '../../kit/language/phrase.ts';

/** It is an estimate, so it is not given to the second. */
export function savedText(savedMs: number, t: Translate): string {
  const saved = roughParts(savedMs);
  if (!saved) return t('{minutes}m', { minutes: 0 });
  return t(saved.unit === 'h' ? '≈{n} h' : '≈{n} min', { n: saved.n });
}
