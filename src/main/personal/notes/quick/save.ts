// Saves everything that was said into one quick note, and says in a line what was saved.
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { clockText } from '../../../../shared/notes/due-text.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import type { Reminder } from '../../../../shared/notes/reminder.ts';
import { logger } from '../../../core/log/logger.ts';
import { captureThought } from '../capture.ts';
import { alarmFromWords } from '../spoken-alarms/run.ts';
import { addNoteReturning } from '../store/notes.ts';
import { type QuickNotePiece, splitQuickNote } from './split.ts';

const log = logger('quick note');

interface Saved {
  notes: Note[];
  reminders: { text: string; dueAt: number | null; kind: 'reminder' | 'routine' }[];
  alarm: Reminder | null;
  /** What incognito kept from being saved. */
  unsaved: string[];
}

export interface QuickNoteResult extends Saved {
  /** Something was saved. */
  ok: boolean;
  /** For the user, in the language of the note. */
  label: string;
}

export type Formatter = (text: string) => Promise<string>;

function englishLabel(notes: number, reminders: number, alarm: Reminder | null): string {
  const parts = [
    notes > 0 && (notes === 1 ? 'a note' : `${notes} notes`),
    reminders > 0 && (reminders === 1 ? 'a reminder' : `${reminders} reminders`),
    alarm && `an alarm for ${clockText(alarm.dueAt)}`,
  ].filter((part) => typeof part === 'string');
  const last = parts.pop();
  if (last === undefined) return 'Nothing was saved';
  return `Saved ${parts.length > 0 ? `${parts.join(', ')} and ` : ''}${last}`;
}

function arabicLabel(notes: number, reminders: number, alarm: Reminder | null): string {
  const parts = [
    notes > 0 && (notes === 1 ? 'ملاحظة' : `${notes} ملاحظات`),
    reminders > 0 && (reminders === 1 ? 'تذكير' : `${reminders} تذكيرات`),
    alarm && `منبه الساعة ${clockText(alarm.dueAt, 'ar-EG')}`,
  ].filter(Boolean);
  return parts.length > 0 ? `اتحفظ: ${parts.join(' و')}` : 'مفيش حاجة اتحفظت';
}

function quickNoteLabel({ notes, reminders, alarm }: Saved, arabic: boolean): string {
  return (arabic ? arabicLabel : englishLabel)(notes.length, reminders.length, alarm);
}

async function tidied(text: string, format?: Formatter): Promise<string> {
  try {
    return (await format?.(text))?.trim() || text;
  } catch (error) {
    log.warn('the formatting pass failed — saving the words as said:', error);
    return text;
  }
}

async function saveNote({ text }: QuickNotePiece, saved: Saved, now: number, format?: Formatter) {
  const { note } = addNoteReturning(await tidied(text, format), 'voice', now);
  if (note) saved.notes.push(note);
  else saved.unsaved.push(text);
}

function saveRequest({ text }: QuickNotePiece, saved: Saved, now: number): void {
  const { note, promoted, dueAt, kind } = captureThought(text, 'voice', now);
  if (promoted) saved.reminders.push({ text, dueAt, kind: kind === 'routine' ? kind : 'reminder' });
  else if (note) saved.notes.push(note);
  else saved.unsaved.push(text);
}

/** Throws when the notes cannot be written. */
export async function saveQuickNote(
  text: string,
  { now = Date.now(), format }: { now?: number; format?: Formatter } = {},
): Promise<QuickNoteResult> {
  const pieces = splitQuickNote(text, now);
  const alarms = pieces.filter(({ kind }) => kind === 'alarm');
  if (alarms.length > 1)
    log.info(`${alarms.length} alarm requests in one dictation — setting the last one only`);
  const saved: Saved = { notes: [], reminders: [], alarm: null, unsaved: [] };
  for (const piece of pieces) {
    if (piece.kind === 'note') await saveNote(piece, saved, now, format);
    else if (piece.kind !== 'alarm') saveRequest(piece, saved, now);
    else if (piece === alarms.at(-1)) {
      saved.alarm = alarmFromWords(piece.text, now);
      if (!saved.alarm) saveRequest(piece, saved, now);
    }
  }
  const ok = saved.notes.length > 0 || saved.reminders.length > 0 || saved.alarm !== null;
  return { ...saved, ok, label: quickNoteLabel(saved, hasArabic(text)) };
}
