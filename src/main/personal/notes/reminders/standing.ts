// "Make the reminder about Karim half past two" speaks of one that is set: it is moved, and no second one set.
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import type { Reminder } from '../../../../shared/notes/reminder.ts';
import { movedTime } from '../../../../shared/notes/spoken/moving.ts';
import { sentenceOf } from '../../../../shared/notes/spoken/sentence.ts';
import type { Thought } from '../../../../shared/notes/spoken/thought.ts';
import { findReminder, listReminders, updateReminder } from '../store/reminders.ts';
import { forgetPresented } from './tick.ts';

const NAMES_A_STANDING_ONE =
  /\b(?:the|my|that|this)\s(?:\S+\s){0,2}reminders?\b|(?<!\p{L})(?:ال(?:تذكير|ري?مايندر)|تذكيري)(?!\p{L})/iu;

export const namesStandingReminder = (text: string): boolean => NAMES_A_STANDING_ONE.test(text);

/** The one with these words. Without any, the last that was set is meant. */
function meantBy(what: string, now: number): Reminder | undefined {
  const isToCome = ({ status, alarm, dueAt }: Reminder) => status === 'pending' && !alarm && dueAt > now;
  const wanted = searchFor(what);
  const found = listReminders()
    .filter(isToCome)
    .filter(({ text }) => wanted.isIn(searchForm(text)))
    .toSorted((one, other) => other.createdAt - one.createdAt);
  return what && found.length > 1 ? undefined : found[0];
}

/** As it is now, or null where the words ask for a new one. */
export function moveStandingReminder(thought: Thought, now: number): Reminder | null {
  const { kind, text, what, times, sure } = thought;
  const [time, another] = times;
  if (kind !== 'reminder' || !sure || !time || another || time.repeat !== 'none') return null;
  const reminder = namesStandingReminder(text) ? meantBy(what, now) : undefined;
  if (!reminder) return null;
  const { clock, part, day } = sentenceOf(text).times[0]?.said ?? {};
  // Without another day, it stays on its own.
  const dueAt = clock && !day ? movedTime({ to: { clock, ...(part && { part }) } }, reminder.dueAt) : time.at;
  if (dueAt <= now) return null;
  updateReminder(reminder.id, { dueAt });
  forgetPresented(reminder.id);
  return findReminder(reminder.id) ?? null;
}
