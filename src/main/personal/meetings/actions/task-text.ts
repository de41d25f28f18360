// What another service is told of a task: where it comes from. Others read it there, so it holds nothing of what was said.
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { eventLines } from '../calendar/event-line.ts';
import { wordingOf } from '../follow-ups/wording.ts';
import { deadline } from '../wraps/task-lines.ts';

function originLines(wrap: Wrap, deadlineOf: Pick<WrapTask, 'due' | 'duePhrase'>): string[] {
  const { taskOrigin, agreed, date, by, comma } = wordingOf(wrap);
  return [taskOrigin(wrap.title), agreed(date, deadline(deadlineOf, by, comma)), ...eventLines(wrap)];
}

export function taskDescription(wrap: Wrap): string {
  return originLines(wrap, { due: null, duePhrase: null }).join('\n');
}

/** The issue has its due date in a field of its own. */
export function issueDescription({ duePhrase, due }: WrapTask, wrap: Wrap): string {
  return originLines(wrap, { duePhrase, due: duePhrase && due }).join('\n\n');
}
