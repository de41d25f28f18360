// How an interrupted run is put into words: for the person who is offered it, and for the model that resumes it.
import type { AgentTurn } from '../../../../shared/agent/action.ts';
import type { TodoItem } from '../../../../shared/agent/run.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { joined, type Said, said } from '../../../../shared/language/said.ts';
import { cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { paragraphs, section } from '../../reasoning/text-blocks.ts';
import type { RunCheckpoint } from './store.ts';

const LABEL_CHARS = 48;
const STEPS_RECALLED = 12;

export function describeCheckpoint({ task, todo, steps }: RunCheckpoint): Said {
  const name = cutWithEllipsis(task, LABEL_CHARS);
  const done = todo.filter((item) => item.done).length;
  if (todo.length > 0) return said('{name} ({done} of {total} done)', { name, done, total: todo.length });
  const n = steps.filter(({ ok }) => ok).length;
  return n > 0 ? said('{name} ({n} actions done)', { name, n }) : joined([name]);
}

function todoLine({ text, done, skipped }: TodoItem): string {
  if (done) return `DONE — ${text}`;
  return skipped ? `SKIPPED: ${skipped} — ${text}` : `OPEN — ${text}`;
}

function progressLines({ todo, steps }: RunCheckpoint): string[] {
  if (todo.length > 0) return todo.map(todoLine);
  return steps.slice(-STEPS_RECALLED).map(({ ok, summary }) => `${ok ? 'OK' : 'NOT VERIFIED'} — ${summary}`);
}

const factsIn = (memory: string) =>
  memory.split('\n').flatMap((line) => (line.startsWith('- ') ? line.slice(2) : []));

/**
 * The saved turns, with what is remembered now in place of what was then. A line that quotes a fact which has gone since,
 * such as the address to write to, goes with it.
 */
export function turnsAsRemembered({ turns, memory: before }: RunCheckpoint, now: string): AgentTurn[] {
  if (!before) return turns;
  const known = new Set(factsIn(now));
  const gone = factsIn(before).filter((fact) => !known.has(fact));
  const quotesGone = (line: string) => line.startsWith('- ') && gone.some((fact) => line.includes(fact));
  const withoutGone = (text: string) =>
    text
      .split('\n')
      .filter((line) => !quotesGone(line))
      .join('\n');
  return turns.map((turn) =>
    turn.role === 'user' ? { ...turn, text: turn.text.split(before).map(withoutGone).join(now) } : turn,
  );
}

export function resumeTurn(checkpoint: RunCheckpoint, now: number): AgentTurn {
  const minutes = Math.max(1, Math.round((now - checkpoint.updatedAt) / MINUTE_MS));
  const text = paragraphs([
    [
      `OBSERVATION: This run was interrupted and has just been resumed, ${minutes} minute(s) later. Work may have changed outside Dorvane while it was paused; verify before acting.`,
    ],
    [
      'The exact original request is below. Preserve its scope and wording; do not replace it with a guess or a newly simplified task.',
    ],
    ['ORIGINAL REQUEST:', checkpoint.task],
    section('SAVED PROGRESS:', progressLines(checkpoint)),
    [
      'Everything you were looking at is gone. Every element number in the history above is dead — pages have been closed, reopened or changed. Do not click, type into or refer to any of them.',
    ],
    [
      'Look at the world again before you do anything to it, then carry on from where you left off. Do not redo work that is already recorded above as done. ' +
        'Do not repeat a question or approval already answered in the saved conversation; honor that answer for the same action. ' +
        'Where an answer is unclear, or an approved action has no result below it, check whether it already happened before you ask or try again.',
    ],
  ]);
  return { role: 'user', text };
}
