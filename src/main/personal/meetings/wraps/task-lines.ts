// How a meeting's tasks are written out.
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { namesDate } from '../texts/resolve-date.ts';

export function openTasks({ tasks }: Pick<Wrap, 'tasks'>): WrapTask[] {
  return tasks.filter(({ status }) => status !== 'dismissed');
}

/** ", tomorrow at 3, 2026-10-05": as it was said, with the day that a model could not tell. */
export function deadline({ duePhrase, due }: WrapTask): string {
  if (!duePhrase) return due ? `, due ${due}` : '';
  return `, ${duePhrase}${due && !namesDate(duePhrase) ? `, ${due}` : ''}`;
}

/** "Send the deck — Dana, by Friday, 2026-10-09", for a model. */
export function taskLine(task: WrapTask): string {
  return `${task.title} — ${task.ownerName}${deadline(task)}`;
}
