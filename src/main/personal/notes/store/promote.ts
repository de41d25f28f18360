// Turning a note into a reminder or an alarm.
import { HOUR_MS } from '../../../../shared/basics/time.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import type { Reminder } from '../../../../shared/notes/reminder.ts';
import { wordsWhenDue } from '../../../../shared/notes/spoken/day-when-due.ts';
import { sentenceOf, textBetween, withoutEndMarks } from '../../../../shared/notes/spoken/sentence.ts';
import type { Thought } from '../../../../shared/notes/spoken/thought.ts';
import { requestIn, thoughtsIn } from '../../../../shared/notes/spoken/thoughts.ts';
import { type Moment, momentOf } from '../../../../shared/times/moment.ts';
import { getNote, updateNote } from './notes.ts';
import { comingFromNote } from '../reminders/due.ts';
import { createReminder } from './reminders.ts';

/** A reminder without a time comes after this long. */
const WITHOUT_TIME_MS = HOUR_MS;

export interface Promotion {
  note: Note;
  createdId: string;
  kind: string;
}

/** In the user's own words "tomorrow" counts from now. What a model has written is meant for the day on which it is read. */
function reminderText({ what, text }: Thought, at: number, dueAt: number): string {
  const isSaid = text.toLowerCase().includes(what.toLowerCase());
  return isSaid ? wordsWhenDue(what || text, at, dueAt) : what;
}

/** One for each time that was said. */
export function setReminders(thought: Thought, at: number, noteId?: string): Reminder[] {
  const { kind, what, times } = thought;
  const alarm = kind === 'alarm';
  const unnamed: Moment = { at: at + WITHOUT_TIME_MS, repeat: 'none', fromNow: true };
  return (times.length > 0 ? times : [unnamed]).map(({ at: dueAt, repeat, monthDay, fromNow }) =>
    createReminder({
      text: alarm ? what : reminderText(thought, at, dueAt),
      dueAt,
      repeat,
      monthDay,
      fromNow,
      noteId,
      alarm,
    }),
  );
}

/** "In three minutes" counts from when it was said. Once they are over, it says something else. */
function withoutCountdown(text: string, at: number, dueAt: number): string {
  const sentence = sentenceOf(text);
  const countdown = sentence.times.filter(
    ({ said }) => said.length && momentOf(said, { now: at })?.at === dueAt,
  );
  if (countdown.length === 0) return text;
  return withoutEndMarks(textBetween(sentence, 0, sentence.words.length, countdown)) || text;
}

/** What the note asks for, and else a reminder of the note as it is written, at the time that it names. */
function requestsOf(text: string, at: number): readonly Thought[] {
  const thoughts = thoughtsIn(text, at);
  const asked = thoughts.filter(({ kind }) => kind !== 'note');
  if (asked.length > 0) return asked;
  if (thoughts.some((thought) => thought.asked)) throw new Error('an alarm needs a time');
  const request = requestIn(text, 'reminder', at);
  const dueAt = request.times[0]?.at ?? at;
  return [{ ...request, text, what: wordsWhenDue(withoutCountdown(text, at, dueAt), at, dueAt, true) }];
}

/** Throws when nothing was made, with a reason; the note is then as it was. In incognito it always is. */
export function promoteNote(
  id: string,
  kind: 'reminder' | 'routine',
  at = Date.now(),
  requests: readonly Thought[] = [],
): Promotion & { reminders: readonly Reminder[] } {
  const note = getNote(id);
  if (!note) throw new Error(`[notes] there is no note ${id} to promote`);
  const { text, promotedTo } = note;
  const standing = comingFromNote(note, at).map(({ reminder }) => reminder);
  // Once its reminder is over, a note can get another one.
  if (promotedTo && (promotedTo.kind !== 'reminder' || standing.length > 0))
    return { note, createdId: promotedTo.id, kind: promotedTo.kind, reminders: [] };
  // A routine is a task for the agent, which the user sets up on its own page.
  if (kind !== 'reminder') throw new Error(`promoting a note to a ${kind} is not wired yet`);

  const asked = requests.length > 0 ? requests : requestsOf(text, at);
  // An earlier attempt may have made them, and then found no room to say so on the note.
  const reminders =
    standing.length > 0 ? standing : asked.flatMap((request) => setReminders(request, at, id));
  const known = new Set(reminders.map(({ alarm }) => (alarm ? 'alarm' : 'reminder')));
  const promoted = {
    kind,
    id: reminders[0]?.id ?? '',
    at,
    ...(known.has('alarm') && { known: [...known] }),
  };
  updateNote(id, { promotedTo: promoted }, at);
  const changed = { ...note, promotedTo: promoted, updatedAt: at };
  return { note: changed, createdId: promoted.id, kind, reminders };
}
