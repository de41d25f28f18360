// The latest log messages of the agent's areas, unscrubbed and in memory only, for the record of a run.
import { isIncognito } from '../store/incognito.ts';

const DETAIL_MAX = 3000;
const DETAIL_LINE_MAX = 2000;

const RUN_DETAIL_TAGS = /^\[(?:agent|jobs|learn|research|goal|plan|skills|judge|verify|hand|desk|browser)\]/;

const ring: { at: number; text: string }[] = [];

export function offerRunDetail(message: string): void {
  if (!RUN_DETAIL_TAGS.test(message)) return;
  const text = message.length > DETAIL_LINE_MAX ? `${message.slice(0, DETAIL_LINE_MAX)}…` : message;
  if (ring.push({ at: Date.now(), text }) > DETAIL_MAX) ring.shift();
}

export function clearRunDetail(): void {
  ring.length = 0;
}

/**
 * The messages logged between two times, inclusive, oldest first.
 * @public Nothing calls it yet
 */
export function recentDetail(from: number, to = Date.now()): string[] {
  return isIncognito() ? [] : ring.filter(({ at }) => at >= from && at <= to).map(({ text }) => text);
}
