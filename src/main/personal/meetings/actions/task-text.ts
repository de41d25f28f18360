// What another service is told of a task: where it comes from.
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { eventLines } from '../calendar/event-line.ts';
import { meetingDate } from '../wraps/meeting-date.ts';

/** With the words in which it was said, when they are known. */
function origin({ sourceSegmentId }: WrapTask, { title, segments }: Wrap): string {
  const said = segments.find(({ id }) => id === sourceSegmentId)?.text.trim();
  return said ? `From "${title}": "${said}"` : `From "${title}".`;
}

export function taskDescription(task: WrapTask, wrap: Wrap): string {
  return [origin(task, wrap), `Agreed on ${meetingDate(wrap)}.`, ...eventLines(wrap)].join('\n');
}

export function issueDescription(task: WrapTask, wrap: Wrap): string {
  const when = task.duePhrase ? `, ${task.duePhrase}` : '';
  return [origin(task, wrap), `Agreed on ${meetingDate(wrap)}${when}.`, ...eventLines(wrap)].join('\n\n');
}
