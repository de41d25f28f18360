// The user's reminders and alarms, in reminders.json. They are kept in incognito too: the user asked to be told.
import { randomUUID } from 'node:crypto';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { Emitter, type Unsubscribe } from '../../../../shared/basics/emitter.ts';
import {
  asList,
  asNumber,
  asRecord,
  asString,
  isFiniteNumber,
  isOneOf,
  isRecord,
  oneOf,
} from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import type {
  Reminder,
  ReminderEvent,
  ReminderInput,
  ReminderPatch,
} from '../../../../shared/notes/reminder.ts';
import {
  isWeekend,
  lastOccurrence,
  nextDue,
  placeOf,
  type Repeat,
  REPEATS,
  type SeriesPlace,
} from '../../../../shared/notes/repeat.ts';
import { sameClockTime } from '../../../../shared/times/same-clock-time.ts';
import { logger } from '../../../core/log/logger.ts';
import { machineTimeZone } from '../../../core/machine/time-zone.ts';
import { holdsList, KeptState } from '../../../core/store/kept-state.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';

const log = logger('reminders');

const CURRENT_VERSION = 1;
const HISTORY_LIMIT = 100;
const STATUSES = ['pending', 'done', 'cancelled'] as const;
const ACTIONS = ['fired', 'done', 'snoozed', 'missed'] as const;

/** A request that comes twice within these limits, as when the agent repeats a step, is one request. */
const DUPLICATE_WITHIN_MS = 5 * MINUTE_MS;
const DUPLICATE_DUE_MS = 90 * SECOND_MS;
/** A twin may seem to come from the future, when the clock was set back. */
const CLOCK_SLACK_MS = SECOND_MS;

export const TOAST_SNOOZE_MINUTES = 10;

function cleanEvent(row: unknown): ReminderEvent[] {
  return isRecord(row) && isFiniteNumber(row.at) && isOneOf(row.action, ACTIONS)
    ? [{ at: row.at, action: row.action }]
    : [];
}

/** Every row is made whole, so that none is lost for one bad field. */
function cleanReminder(row: unknown): Reminder[] {
  if (!isRecord(row)) return [];
  const times = Object.fromEntries(
    (['firedAt', 'snoozedUntil', 'doneAt', 'clockMinute', 'monthDay', 'ringsFor'] as const).flatMap((field) =>
      isFiniteNumber(row[field]) ? [[field, row[field]]] : [],
    ),
  );
  return [
    {
      id: asString(row.id) || randomUUID(),
      text: asString(row.text),
      dueAt: asNumber(row.dueAt, Date.now()),
      repeat: oneOf(row.repeat, REPEATS, 'none'),
      ...(typeof row.noteId === 'string' && { noteId: row.noteId }),
      createdAt: asNumber(row.createdAt, Date.now()),
      status: oneOf(row.status, STATUSES, 'pending'),
      ...times,
      history: asList(row.history).flatMap(cleanEvent),
      ...(row.alarm === true && { alarm: true }),
      ...(row.fromNow === true && { fromNow: true }),
    },
  ];
}

/** The one that the due times in memory go by. */
let timeZone = '';

/**
 * "At nine" is nine by the clock on the wall, and the user may have travelled since. What that clock has skipped on the
 * way comes at once. "In three hours" stays what it is.
 */
function onThisClock(reminder: Reminder, zone: string): Reminder {
  const { dueAt, repeat, status, firedAt, fromNow } = reminder;
  const isToCome = status === 'pending' && firedAt === undefined && !fromNow;
  if (repeat === 'none' && !isToCome) return reminder;
  const onWall = orElse(() => sameClockTime(dueAt, zone), dueAt);
  return { ...reminder, dueAt: repeat === 'none' ? Math.max(onWall, Math.min(dueAt, Date.now())) : onWall };
}

function readReminders(file: unknown): Reminder[] {
  timeZone ||= machineTimeZone();
  const { reminders, zone } = asRecord(file);
  const rows = asList(reminders).flatMap(cleanReminder);
  const before = asString(zone);
  return before && before !== timeZone ? rows.map((reminder) => onThisClock(reminder, before)) : rows;
}

const stored = new KeptState<readonly Reminder[]>('reminders.json', readReminders, {
  indent: 2,
  accepts: holdsList('reminders'),
  toStored: (reminders) => ({ version: CURRENT_VERSION, zone: timeZone, reminders }),
});

const rescheduled = new Emitter();
const changed = new Emitter();

/** For every tick, and before a time is set: the user may have travelled since. */
export function followTimeZone(): void {
  const before = timeZone;
  const zone = machineTimeZone();
  if (!before || !zone || zone === before) return;
  log.info(`the computer is in ${zone} now, no longer in ${before}`);
  timeZone = zone;
  noteReminders((reminders) => reminders.map((reminder) => onThisClock(reminder, before)));
}

/** The next due time may have changed. */
export const onReminderSchedule = rescheduled.on;

/** Anything may have changed, also that one was shown or is over. */
export const onRemindersChanged = changed.on;

type Change = (reminders: readonly Reminder[]) => readonly Reminder[];

/** It holds also when it cannot be written yet. */
function noteReminders(next: Change): void {
  stored.note(next);
  changed.emit();
}

/** Throws when it cannot be written, and then nothing has changed. */
function changeReminders(next: Change): void {
  stored.change(next);
  changed.emit();
}

export function listReminders(): readonly Reminder[] {
  return stored.current;
}

export function findReminder(id: string): Reminder | undefined {
  return listReminders().find((reminder) => reminder.id === id);
}

/** Goes on in memory when the file cannot be written: what is due must still come. */
export function keepReminders(reminders: readonly Reminder[]): void {
  noteReminders(() => reminders);
}

export function withEvent(reminder: Reminder, action: ReminderEvent['action'], at: number): Reminder {
  return { ...reminder, history: [...reminder.history, { at, action }].slice(-HISTORY_LIMIT) };
}

function seriesOf({ dueAt, clockMinute, monthDay }: Reminder): SeriesPlace {
  const place = placeOf(dueAt);
  return { minute: clockMinute ?? place.minute, monthDay: monthDay ?? place.monthDay };
}

/** The last scheduled occurrence up to now, or the first one while that is still to come. A snooze is left out. */
export function scheduledOccurrence(reminder: Reminder, now: number): number {
  return lastOccurrence(reminder.dueAt, reminder.repeat, now, seriesOf(reminder));
}

/** What the reminder has to remember of its series, since its next time does not show it. */
function unshown(dueAt: number, repeat: Repeat, { minute, monthDay }: SeriesPlace): Partial<Reminder> {
  const shown = placeOf(dueAt);
  return {
    ...(shown.minute !== minute && { clockMinute: minute }),
    ...(repeat === 'monthly' && shown.monthDay !== monthDay && { monthDay }),
  };
}

/** The series moved on past `now`, at its own clock time. A one-off stays as it is. */
export function movedOn(reminder: Reminder, now: number): Reminder {
  const { clockMinute: _minute, monthDay: _monthDay, ...rest } = reminder;
  const series = seriesOf(reminder);
  const dueAt = nextDue(scheduledOccurrence(reminder, now), rest.repeat, now, series);
  return dueAt === null ? reminder : { ...rest, dueAt, ...unshown(dueAt, rest.repeat, series) };
}

/** A series on weekdays cannot begin on a Saturday. */
function firstDue(dueAt: number, repeat: Repeat): number {
  if (repeat !== 'weekdays' || !isWeekend(new Date(dueAt))) return dueAt;
  return nextDue(dueAt, repeat, dueAt) ?? dueAt;
}

/** For comparing what was said, whatever its marks and capitals. */
export const wordsOf = (text: string) =>
  text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();

/** The reminder that stands for the same request already. */
function findDuplicate(input: Reminder, now: number): Reminder | undefined {
  return listReminders().find(
    (twin) =>
      twin.status === 'pending' &&
      twin.repeat === input.repeat &&
      twin.alarm === input.alarm &&
      now - twin.createdAt <= DUPLICATE_WITHIN_MS &&
      twin.createdAt - now <= CLOCK_SLACK_MS &&
      Math.abs(twin.dueAt - input.dueAt) <= DUPLICATE_DUE_MS &&
      (input.alarm || wordsOf(twin.text) === wordsOf(input.text)),
  );
}

/** The new reminder, or the one that makes it unnecessary. */
export function createReminder(input: ReminderInput): Reminder {
  followTimeZone();
  const now = Date.now();
  const repeat = input.repeat ?? 'none';
  const dueAt = firstDue(input.dueAt ?? now, repeat);
  const series = { ...placeOf(dueAt), ...(input.monthDay !== undefined && { monthDay: input.monthDay }) };
  const reminder: Reminder = {
    id: randomUUID(),
    text: (input.text ?? '').trim(),
    dueAt,
    repeat,
    ...unshown(dueAt, repeat, series),
    ...(input.noteId !== undefined && { noteId: input.noteId }),
    createdAt: now,
    status: 'pending',
    history: [],
    ...(input.alarm && { alarm: true }),
    ...(input.fromNow && { fromNow: true }),
  };
  const twin = input.dueAt === undefined ? undefined : findDuplicate(reminder, now);
  if (twin) {
    const seconds = Math.round((now - twin.createdAt) / SECOND_MS);
    const what = twin.alarm ? 'an alarm' : 'a reminder';
    log.info(`${what} for that time was set ${seconds}s ago — keeping ${twin.id}, not making a second`);
    return twin;
  }
  // On a full disk it comes all the same, and is written when there is room.
  noteReminders(() => [...listReminders(), reminder]);
  noteUse('reminder', repeat === 'none' ? 'once' : 'repeating');
  rescheduled.emit();
  return reminder;
}

function change(id: string, next: (reminder: Reminder) => Reminder): readonly Reminder[] {
  return listReminders().map((reminder) => (reminder.id === id ? next(reminder) : reminder));
}

function patched(reminder: Reminder, { alarm, fromNow, ...patch }: ReminderPatch): Reminder {
  const next: Reminder = { ...reminder, ...patch };
  if (alarm === true) next.alarm = true;
  if (alarm === false) delete next.alarm;
  if (patch.dueAt !== undefined) {
    delete next.snoozedUntil;
    delete next.ringsFor;
    delete next.clockMinute;
    delete next.fromNow;
    if (fromNow) next.fromNow = true;
    if (placeOf(patch.dueAt).monthDay !== placeOf(reminder.dueAt).monthDay) delete next.monthDay;
  }
  next.dueAt = firstDue(next.dueAt, next.repeat);
  return next;
}

/** A series leaves out the occurrence at that time, and goes on after it. */
export function skipOccurrence(id: string, time: number): void {
  changeReminders(() => change(id, ({ snoozedUntil: _, ...reminder }) => movedOn(reminder, time)));
  rescheduled.emit();
}

/** Changes what the patch names. A new due time ends a snooze. */
export function updateReminder(id: string, patch: ReminderPatch): readonly Reminder[] {
  followTimeZone();
  changeReminders(() => change(id, (reminder) => patched(reminder, patch)));
  rescheduled.emit();
  return listReminders();
}

const silenced = ({ ringsFor: _, ...reminder }: Reminder): Reminder => reminder;

function done(reminder: Reminder): Reminder {
  const now = Date.now();
  const { snoozedUntil: _, ...rest } = withEvent(silenced(reminder), 'done', now);
  if (reminder.repeat === 'none') return { ...rest, status: 'done', doneAt: now };
  // An occurrence that is still to come stays: "done" is about those that have passed.
  return { ...(rest.dueAt <= now ? movedOn(rest, now) : rest), doneAt: now };
}

function snoozed(reminder: Reminder, minutes: number): Reminder {
  const now = Date.now();
  const snoozedUntil = now + Math.max(1, Math.round(minutes)) * MINUTE_MS;
  return { ...withEvent(silenced(reminder), 'snoozed', now), status: 'pending', snoozedUntil };
}

export function markDone(id: string): readonly Reminder[] {
  changeReminders(() => change(id, done));
  return listReminders();
}

/** A reminder that was done comes back. */
export function snoozeReminder(id: string, minutes = TOAST_SNOOZE_MINUTES): readonly Reminder[] {
  changeReminders(() => change(id, (reminder) => snoozed(reminder, minutes)));
  rescheduled.emit();
  return listReminders();
}

/** How the user ended a ringing alarm. It holds although the file may not take it. */
export function settleAlarm(id: string, snoozeMinutes: number): void {
  const alarm = findReminder(id);
  if (!alarm) return;
  const stopped = alarm.repeat === 'none' ? done : silenced;
  keepReminders(change(id, snoozeMinutes > 0 ? (reminder) => snoozed(reminder, snoozeMinutes) : stopped));
  rescheduled.emit();
}

export function deleteReminder(id: string): readonly Reminder[] {
  changeReminders(() => listReminders().filter((reminder) => reminder.id !== id));
  return listReminders();
}

/** After its deletion. The index is where it stood. */
export function restoreReminder(reminder: Reminder, index: number): void {
  changeReminders(() => listReminders().toSpliced(index, 0, reminder));
  rescheduled.emit();
}

/** Those of a note that was deleted. Gives the way back. Both hold although the file may not take them. */
export function dropReminders(dropped: readonly Reminder[]): Unsubscribe {
  const ids = new Set(dropped.map(({ id }) => id));
  if (ids.size > 0) noteReminders((reminders) => reminders.filter(({ id }) => !ids.has(id)));
  return () => {
    if (ids.size > 0) noteReminders((reminders) => [...reminders, ...dropped]);
    rescheduled.emit();
  };
}

export function forgetReminders(): void {
  stored.forget();
  timeZone = '';
}
