// The last day's runs, so that "what did I ask you earlier?" is answered from the record and not from imagination.
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import { DAY_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { shortenLine } from '../../../../shared/text/cut.ts';
import { counted } from '../../../../shared/text/strings.ts';

const MAX_SHOWN = 8;
const MAX_AGE_MS = DAY_MS;
/** Of all that was asked and answered. "Make the letter friendlier" may come after a question in between. */
const ROOM_CHARS = 3000;
/** Of each text, once that is used up. */
const MIN_CHARS = 110;

type PastRun = Pick<RunRecord, 'task' | 'startedAt' | 'ok' | 'result'> & { outcome?: string };

function ago(elapsedMs: number): string {
  const minutes = Math.round(Math.max(0, elapsedMs) / MINUTE_MS);
  if (minutes < 1) return 'just now';
  return `${minutes < 60 ? counted(minutes, 'minute') : counted(Math.round(minutes / 60), 'hour')} ago`;
}

export function recentRunsBlock(runs: readonly PastRun[], now = Date.now()): string {
  let room = ROOM_CHARS;
  const fitting = (text: string) => {
    const line = shortenLine(text, Math.max(MIN_CHARS, room));
    room -= line.length;
    return line;
  };
  const lines = runs
    .map((past) => ({ ...past, age: now - Date.parse(past.startedAt) }))
    .filter(({ age }) => age <= MAX_AGE_MS)
    .sort((first, second) => first.age - second.age)
    .slice(0, MAX_SHOWN)
    .map((past) => {
      const answer = fitting(past.result);
      return `- ${ago(past.age)} — "${fitting(past.task)}" (${past.outcome || (past.ok ? 'done' : 'failed')})${answer && `\n  → ${answer}`}`;
    });
  if (lines.length === 0) return '';
  return [
    '\n\nWhat you were asked last, newest first. dorvane.activity tells of earlier requests: do not guess at them.',
    ...lines,
  ].join('\n');
}
