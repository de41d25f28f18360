// What another service is told of a task: where it comes from. Others read it there, so it holds nothing of what was said.
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { eventLines } from '../calendar/event-line.ts';
import { wordingFor } from '../follow-ups/wording.ts';

export function taskDescription({ title }: WrapTask, wrap: Wrap): string {
  const { taskOrigin, agreed, date } = wordingFor([title], wrap);
  return [taskOrigin(wrap.title), `${agreed(date)}.`, ...eventLines(wrap)].join('\n');
}

export function issueDescription(task: WrapTask, wrap: Wrap): string {
  const { taskOrigin, agreed, agreedFor, date, deadline, comma } = wordingFor([task.title], wrap);
  const when = deadline(task);
  const behind = when === task.duePhrase ? `${comma}${when}` : agreedFor(when);
  const agreement = `${agreed(date)}${task.duePhrase ? behind : ''}.`;
  return [taskOrigin(wrap.title), agreement, ...eventLines(wrap)].join('\n\n');
}
