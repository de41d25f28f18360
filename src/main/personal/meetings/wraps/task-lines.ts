// How a meeting's tasks are written out.
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';

export function openTasks({ tasks }: Pick<Wrap, 'tasks'>): WrapTask[] {
  return tasks.filter(({ status }) => status !== 'dismissed');
}

/** ", by Friday" as it was said, or else the date after `before`. */
export function deadline(
  { duePhrase, due }: Pick<WrapTask, 'due' | 'duePhrase'>,
  before: string,
  join = ', ',
): string {
  if (duePhrase) return `${join}${duePhrase}`;
  return due ? `${join}${before} ${due}` : '';
}

/** "Send the deck — Dana, by Friday" */
export function taskLine(task: WrapTask): string {
  return `${task.title} — ${task.ownerName}${deadline(task, 'due')}`;
}
