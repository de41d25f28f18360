// A note of the user's, as it is stored and as the pages see it.
import { isRecord } from '../basics/records.ts';
import { cutAtBlank, firstLine } from '../text/cut.ts';
import { sentencesOf } from '../text/sentences.ts';

export interface NoteLink {
  /** "meeting" and "note" for what the note belongs to or follows up, "person" for whom it is about. */
  kind: string;
  id: string;
  label?: string;
}

export interface Note {
  id: string;
  text: string;
  title: string;
  createdAt: number;
  updatedAt: number;
  /** "typed", "voice", "agent"; and "meeting" for a meeting that is shown among the notes. */
  source: string;
  links: NoteLink[];
  tags: string[];
  /** The user's own notes of a meeting are one note of the kind "meeting_notes". */
  kind?: 'note' | 'meeting_notes';
  meetingId?: string;
  promotedTo?: {
    kind: string;
    id: string;
    at: number;
    /** What the user knows it as, where that is not the kind: an alarm is kept as a reminder. */
    known?: readonly ('alarm' | 'reminder')[];
  };
  archived?: boolean;
}

export interface NoteHit {
  note: Note;
  score: number;
  snippet: string;
}

const TITLE_LIMIT = 72;
const UNTITLED = 'Untitled note';

export function noteKind(note: Pick<Note, 'kind'>): 'note' | 'meeting_notes' {
  return note.kind === 'meeting_notes' ? 'meeting_notes' : 'note';
}

export function isNoteLink(value: unknown): value is NoteLink {
  return (
    isRecord(value) &&
    typeof value.id === 'string' &&
    typeof value.kind === 'string' &&
    value.id !== '' &&
    value.kind !== ''
  );
}

/** The first sentence of the first line. */
export function deriveTitle(text: string): string {
  const line = firstLine(text.trim()).trim();
  if (!line) return UNTITLED;
  const title = sentencesOf(line)[0] ?? line;
  if (title.length <= TITLE_LIMIT) return title;
  return `${cutAtBlank(title, TITLE_LIMIT, TITLE_LIMIT / 2).trimEnd()}…`;
}

/** The meeting that is shown as this note. */
export function noteMeetingId({ source, links }: Note): string | null {
  if (source !== 'meeting') return null;
  return links.find(({ kind }) => kind === 'meeting')?.id ?? null;
}

/** What the note belongs to or follows up. */
export function noteLinkTarget({ source, links }: Note): NoteLink | null {
  if (source === 'meeting') return null;
  return links.find(({ kind }) => kind === 'meeting' || kind === 'note') ?? null;
}
