// A stored meeting as one read-only entry among the notes.
import type { Meeting } from '../../../../shared/meetings/records.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import { cutText } from '../../../../shared/text/cut.ts';

const ENTRY_ID = 'meeting:';
const BODY_LIMIT = 1600;
const TRANSCRIPT_CHARS = 700;
const MAX_TASKS = 8;

type MeetingFacts = Pick<Meeting, 'id' | 'title' | 'startedAt' | 'participantNames'>;
type WrapText = Pick<Wrap, 'thoughts' | 'tasks' | 'segments'> & { summary?: Wrap['summary'] };

export const meetingNoteId = (meetingId: string) => `${ENTRY_ID}${meetingId}`;

function cutAtWord(text: string, limit: number): string {
  return text.length > limit ? `${cutText(text, limit).replace(/\s+\S*$/, '')}…` : text;
}

function plainMarkdown(markdown: string): string {
  return markdown
    .split(/\r?\n/)
    .map((line) =>
      line
        .replace(/^\s*#{1,6}\s+/, '')
        .replace(/\*\*(.+?)\*\*/g, '$1')
        .replace(/^\s*[-*•]\s+/, '• ')
        .trimEnd(),
    )
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

/** No more lines than are shown: a part of a long text would keep all of it in memory. */
function openingOf(segments: WrapText['segments']): string {
  let opening = '';
  for (const { text } of segments) {
    if (opening.length > TRANSCRIPT_CHARS) break;
    opening = [opening, text.trim()].filter(Boolean).join(' ');
  }
  return opening;
}

/** The user's notes come after the summary; without one, the tasks and the beginning of the transcript do. */
function meetingNoteText(meeting: MeetingFacts, wrap: WrapText | null, notesText?: string): string {
  const notes = (notesText ?? wrap?.thoughts ?? '').trim();
  const mine = notes && `My notes: ${notes}`;
  if (!wrap) {
    const { participantNames: names } = meeting;
    return [names.length > 0 && `With ${names.join(', ')}`, mine].filter(Boolean).join('\n\n');
  }
  const summary = plainMarkdown(wrap.summary?.markdown ?? '');
  if (summary) return cutAtWord([summary, mine].filter(Boolean).join('\n\n'), BODY_LIMIT);
  const tasks = wrap.tasks
    .filter(({ status }) => status !== 'dismissed')
    .slice(0, MAX_TASKS)
    .map(({ title, ownerName }) => `• ${title} — ${ownerName}`)
    .join('\n');
  const parts = [mine, tasks, cutAtWord(openingOf(wrap.segments), TRANSCRIPT_CHARS)];
  return cutAtWord(parts.filter(Boolean).join('\n\n'), BODY_LIMIT);
}

export function meetingAsNote(meeting: MeetingFacts, wrap: WrapText | null, ownNote: Note | null): Note {
  const title = meeting.title || 'Meeting';
  const startedAt = Date.parse(meeting.startedAt) || 0;
  return {
    id: meetingNoteId(meeting.id),
    text: meetingNoteText(meeting, wrap, ownNote?.text),
    title,
    createdAt: startedAt,
    updatedAt: startedAt,
    source: 'meeting',
    links: [{ kind: 'meeting', id: meeting.id, label: title }],
    tags: [],
  };
}
