// How a meeting's tasks are written out.
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';

export function openTasks({ tasks }: Pick<Wrap, 'tasks'>): WrapTask[] {
  return tasks.filter(({ status }) => status !== 'dismissed');
}

/** ", by next Monday (2026-10-05)": as it was said, with the date that a later reader could not tell. */
export function deadline(
  { duePhrase, due }: Pick<WrapTask, 'due' | 'duePhrase'>,
  before: string,
  join = ', ',
): string {
  const date = due && !/\d/.test(duePhrase ?? '') ? ` (${due})` : '';
  if (duePhrase) return `${join}${duePhrase}${date}`;
  return due ? `${join}${before} ${due}` : '';
}

/** "Send the deck — Dana, by Friday" */
export function taskLine(task: WrapTask): string {
  return `${task.title} — ${task.ownerName}${deadline(task, 'due')}`;
}
