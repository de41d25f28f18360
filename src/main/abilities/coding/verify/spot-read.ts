// Nothing calls it yet: a model reads the diff against the goal, as a last look. Pure.
import { cutText, firstLine } from '../../../../shared/text/cut.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import type { CheckOutcome } from './report.ts';

const MAX_DIFF_CHARS = 60_000;
const SYSTEM = serverPrompt('verify-spotread', 1);

export interface SpotReadPrompt {
  system: string;
  user: string;
  /** The diff was cut. */
  truncated: boolean;
}

export interface SpotReading {
  usable: boolean;
  concern?: string;
}

export function buildSpotReadPrompt(goal: string, diff: string): SpotReadPrompt {
  const truncated = diff.length > MAX_DIFF_CHARS;
  const shown = truncated
    ? `${cutText(diff, MAX_DIFF_CHARS)}\n\n[diff truncated at ${MAX_DIFF_CHARS} characters — you have not seen all of it]`
    : diff;
  return { system: SYSTEM, user: `GOAL: ${goal.trim()}\n\nDIFF:\n${shown}`, truncated };
}

export function interpretSpotRead(reply: string, truncated = false): SpotReading {
  const text = reply.trim();
  const raised = /^CONCERN *:\s*([^]*)/im.exec(text);
  if (raised) {
    const concern = firstLine(raised[1] ?? '').trim();
    const note = truncated ? ' (diff was truncated; not all of it was read)' : '';
    return concern ? { usable: true, concern: concern + note } : { usable: false };
  }
  return { usable: /^OK\b/i.test(text) || /^\W*OK\W*$/i.test(text) };
}

export function judgeSpotRead({ usable, concern }: SpotReading): CheckOutcome {
  const check = { id: 'spot_read', title: 'spot-read of the diff' };
  if (!usable) {
    const evidence = 'the reviewer returned nothing usable, so the diff was not read';
    return { ...check, outcome: 'skipped', evidence };
  }
  return concern
    ? { ...check, outcome: 'warn', evidence: concern }
    : { ...check, outcome: 'pass', evidence: 'no mismatch between the diff and the goal was raised' };
}
