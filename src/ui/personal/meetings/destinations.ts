// Where a task can go, as the pages call it.
import type { TaskDestination } from '../../../shared/meetings/records.ts';
import { phrase } from '../../kit/language/phrase.ts';

export const destinationLabels: Record<TaskDestination, string> = {
  notion: 'Notion',
  linear: 'Linear',
  gmail: 'Gmail',
  calendar: phrase('Calendar'),
  none: phrase('Nowhere yet'),
};
