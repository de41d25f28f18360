// The last day's runs, so that "what did I ask you earlier?" is answered from the record and not from imagination.
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import { DAY_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { shortenLine } from '../../../../shared/text/cut.ts';
import { counted } from '../../../../shared/text/strings.ts';

const MAX_SHOWN = 8;
const MAX_AGE_MS = DAY_MS;
const MAX_TASK_CHARS = 110;
/** Of the last one, if it was not finished: "carry on" needs to know what was done, and what was not. */
const UNFINISHED_CHARS = 1500;

type PastRun = Pick<RunRecord, 'task' | 'startedAt' | 'ok' | 'result'> & { outcome?: string };

const isDone = ({ outcome, ok }: PastRun) => (outcome ? outcome === 'done' : ok);

function ago(elapsedMs: number): string {
  const minutes = Math.round(Math.max(0, elapsedMs) / MINUTE_MS);
  if (minutes < 1) return 'just now';
  return `${minutes < 60 ? counted(minutes, 'minute') : counted(Math.round(minutes / 60), 'hour')} ago`;
}

export function recentRunsBlock(runs: readonly PastRun[], now = Date.now()): string {
  const lines = runs
    .map((past) => ({ ...past, age: now - Date.parse(past.startedAt) }))
    .filter(({ age }) => age <= MAX_AGE_MS)
    .sort((first, second) => first.age - second.age)
    .slice(0, MAX_SHOWN)
    .map((past, index) => {
      const room = index === 0 && !isDone(past) ? UNFINISHED_CHARS : MAX_TASK_CHARS;
      const clipped = (text: string) => shortenLine(text, room);
      const answer = clipped(past.result);
      return `- ${ago(past.age)} — "${clipped(past.task)}" (${past.outcome || (past.ok ? 'done' : 'failed')})${answer && `\n  → ${answer}`}`;
    });
  if (lines.length === 0) return '';
  return [
    '\n\nWhat you were asked in the last 24 hours, newest first. Of anything else you have no record here: say so, and do not guess.',
    ...lines,
  ].join('\n');
}
