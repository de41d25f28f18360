// The notebook as the Notes page reads it. Years of notes are megabytes, so only what is shown is sent.
import { asCount, asRecord, asString, oneOf } from '../basics/records.ts';
import { type Note, noteMeetingId } from './note.ts';

export const NOTEBOOK_KINDS = ['all', 'notes', 'meetings'] as const;
export type NotebookKind = (typeof NOTEBOOK_KINDS)[number];

export const FIRST_ENTRIES = 20;

/** Which entries are wanted: the newest ones of a kind. */
export interface NotebookView {
  kind: NotebookKind;
  count: number;
  /** The id of an entry that has to be among them, however old it is. */
  upTo: string;
}

export interface NotebookEntry extends Note {
  /** `text` is only the beginning. */
  isCut: boolean;
  /** When its reminder or alarm comes next. Once that is over, the entry is a note like any other. */
  comesAt?: number;
  /** It had a reminder or an alarm, which is over. */
  wasReminder?: true;
  followUps: Pick<Note, 'id' | 'title' | 'createdAt'>[];
}

export interface NotebookPart {
  entries: NotebookEntry[];
  /** How many there are of that kind. */
  total: number;
}

export function readNotebookView(value: unknown): NotebookView {
  const { kind, count, upTo } = asRecord(value);
  return {
    kind: oneOf(kind, NOTEBOOK_KINDS, 'all'),
    count: asCount(count) || FIRST_ENTRIES,
    upTo: asString(upTo),
  };
}

export function isOfKind(note: Note, kind: NotebookKind): boolean {
  return kind === 'all' || (noteMeetingId(note) === null) === (kind === 'notes');
}
