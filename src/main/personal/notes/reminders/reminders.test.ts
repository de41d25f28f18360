import { execFileSync } from 'node:child_process';
import fs from 'node:fs';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { Repeat } from '../../../../shared/notes/repeat.ts';
import { thoughtsIn } from '../../../../shared/notes/spoken/thoughts.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { confirmDate } from '../../../core/store/sure-date.ts';
import { temporaryNameOf } from '../../../core/store/temporary-name.ts';
import { finishLateWrites } from '../../../core/store/until-written.ts';
import { ringingAlarm, stopAlarm } from '../alarm/ringer.ts';
import { keepThought } from '../capture.ts';
import { registerNotes, stopNotes } from '../register.ts';
import {
  createReminder,
  deleteReminder,
  findReminder,
  forgetReminders,
  listReminders,
  markDone,
  snoozeReminder,
  updateReminder,
} from '../store/reminders.ts';
import { listAlarms, nextReminderAt } from './due.ts';
import { startScheduler, stopScheduler } from './scheduler.ts';
import { forgetPresented, tickReminders } from './tick.ts';
import { upcoming } from './upcoming.ts';

const host = useFakeHost();

const SEVEN = new Date(2025, 0, 15, 7).getTime();

beforeEach(() => {
  vi.useFakeTimers({
    now: SEVEN - HOUR_MS,
    toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
  });
});
afterEach(async () => {
  vi.useRealTimers();
  await stopNotes();
});

/** Moves the clock without running timers, as sleep does. */
function tickAt(time: number): string[] {
  vi.setSystemTime(time);
  confirmDate();
  return tickReminders().map(({ text }) => text);
}

const remind = (dueAt: number, repeat: Repeat = 'none', text = 'stretch') =>
  createReminder({ text, dueAt, repeat });
const wake = (dueAt: number, repeat: Repeat = 'none') =>
  createReminder({ text: 'up', dueAt, repeat, alarm: true });
const actionsOf = (id: string) => findReminder(id)?.history.map(({ action }) => action);
const shown = () => host().notifications.shown.map(({ body }) => body);

it('is moved, closed and lost by no clock that is a year ahead', () => {
  const daily = remind(SEVEN, 'daily');
  const once = remind(SEVEN, 'none', 'call');
  tickAt(SEVEN - HOUR_MS);
  const before = listReminders();
  vi.setSystemTime(SEVEN + 365 * DAY_MS);
  expect(tickReminders()).toEqual([]);
  expect(listReminders()).toEqual(before);
  expect(tickAt(SEVEN)).toEqual(['stretch', 'call']);
  expect([actionsOf(daily.id), actionsOf(once.id)]).toEqual([['fired'], ['fired']]);
});

describe('after a flight from Cairo at eight in the evening', () => {
  it.each([
    ['remind me tomorrow at 9 to check in', 'Europe/London', '09:00'],
    ['remind me in two days to check in', 'America/New_York', '20:00'],
    ['remind me every day at 9 to check in', 'Asia/Tokyo', '09:00'],
    ['wake me up at 7', 'America/New_York', '07:00'],
    ['remind me in three hours to check in', 'Asia/Tokyo', '06:00'],
    ['wake me in twenty minutes', 'America/New_York', '13:20'],
    // It is past three in the morning there.
    ['remind me at 9 pm to check in', 'Asia/Tokyo', 'at once'],
  ])('"%s" comes in %s at %s', (said, zone, expected) => {
    for (const restart of [forgetReminders, () => tickAt(Date.now())]) {
      vi.stubEnv('TZ', 'Africa/Cairo');
      const evening = new Date(2026, 0, 14, 20).getTime();
      vi.setSystemTime(evening);
      const reminders = thoughtsIn(said, evening).flatMap(
        (thought) => keepThought(thought, 'voice').reminders,
      );
      restart();
      vi.stubEnv('TZ', zone);
      const isDue = tickAt(evening + 10 * MINUTE_MS).length > 0;
      const clock = new Date(nextReminderAt() ?? 0).toTimeString().slice(0, 5);
      expect([reminders.length, isDue ? 'at once' : clock]).toEqual([1, expected]);
      for (const { id } of reminders) deleteReminder(id);
    }
  });
});

it('has a notice until it is answered anywhere, or for a moment where the open page shows the same', async () => {
  const open = () => [...host().notifications.open].map(({ body }) => body);
  onTestFinished(registerNotes());
  const once = ['call', 'write', 'ask', 'pay'].map((text) => remind(SEVEN, 'none', text).id);
  const series = remind(SEVEN, 'daily').id;
  tickAt(SEVEN);
  expect(open()).toEqual(['call', 'write', 'ask', 'pay', 'stretch']);

  markDone(once[0]!);
  snoozeReminder(once[1]!, 10);
  updateReminder(once[2]!, { dueAt: SEVEN + DAY_MS });
  expect(open()).toEqual(['pay', 'stretch']);
  await host().openPage().reminders.inView(once[3]!);
  expect(open()).toContain('pay');
  vi.advanceTimersByTime(8000);
  expect(open()).toEqual(['stretch']);

  // The next day's takes its place.
  tickAt(SEVEN + 10 * MINUTE_MS);
  tickAt(SEVEN + DAY_MS);
  expect(open()).toEqual(['write', 'ask', 'stretch']);
  markDone(series);
  expect(open()).toEqual(['write', 'ask']);
});

it('tells of many that are due together in one notice', () => {
  onTestFinished(registerNotes());
  for (let count = 1; count <= 119; count++) remind(SEVEN, 'daily', `task ${count}`);
  expect(tickAt(SEVEN + 30 * DAY_MS)).toHaveLength(119);
  const [notice, another] = host().notifications.open;
  expect(notice).toMatchObject({
    title: '119 reminders',
    body: expect.stringMatching(/^task 1 · task 2 · /),
  });
  expect(another).toBeUndefined();
  tickAt(SEVEN + 31 * DAY_MS);
  expect([...host().notifications.open]).toHaveLength(1);
  notice?.onClick?.();
  expect(host().windows.named('main-window')?.page).toEqual({ route: '/notes' });
});

describe('a series', () => {
  const clockOf = (time: number) => new Date(time).toTimeString().slice(0, 5);
  const gnuDate = (day: string, clock: string, zone: string) =>
    Number(execFileSync('date', ['-d', `${day} ${clock}`, '+%s'], { env: { ...process.env, TZ: zone } })) *
    1000;

  it.each([
    ['America/New_York', '2026-03-06', '2026-03-10'],
    ['America/New_York', '2026-10-30', '2026-11-03'],
    ['Africa/Cairo', '2026-04-22', '2026-04-26'],
    ['Africa/Cairo', '2026-10-28', '2026-11-01'],
  ])('in %s keeps its clock time from %s to %s, and fires once each day', (zone, from, to) => {
    vi.stubEnv('TZ', zone);
    const start = gnuDate(from, '07:00', zone);
    vi.setSystemTime(start - HOUR_MS);
    remind(start, 'daily');
    const end = gnuDate(to, '08:00', zone);
    const fired: number[] = [];
    for (let now = start - HOUR_MS; now < end; now += 15 * MINUTE_MS)
      if (tickAt(now).length > 0) fired.push(now);
    const days = Array.from({ length: 5 }, (_, index) => {
      const day = new Date(`${from}T12:00:00Z`);
      day.setUTCDate(day.getUTCDate() + index);
      return gnuDate(day.toISOString().slice(0, 10), '07:00', zone);
    });
    expect(fired).toEqual(days);
  });

  it('comes back to its clock time after the night that skips it', () => {
    vi.stubEnv('TZ', 'America/New_York');
    const start = new Date(2026, 2, 7, 2, 30).getTime();
    vi.setSystemTime(start - HOUR_MS);
    const { id } = remind(start, 'daily');
    const clocks: string[] = [];
    for (let day = 0; day < 3; day++) {
      const due = findReminder(id)?.dueAt ?? 0;
      clocks.push(clockOf(due));
      tickAt(due);
      forgetReminders();
    }
    expect(clocks).toEqual(['02:30', '03:30', '02:30']);
  });

  it('leaves out weekends, and keeps the 31st on the last day of each month', () => {
    const friday = new Date(2025, 0, 17, 9).getTime();
    vi.setSystemTime(friday - HOUR_MS);
    const { id } = remind(friday, 'weekdays');
    tickAt(friday);
    expect(findReminder(id)?.dueAt).toBe(new Date(2025, 0, 20, 9).getTime());
    expect(remind(new Date(2025, 0, 18, 9).getTime(), 'weekdays', 'run').dueAt).toBe(findReminder(id)?.dueAt);
    const bins = remind(friday, 'fortnightly', 'bins');
    tickAt(friday);
    expect(findReminder(bins.id)?.dueAt).toBe(new Date(2025, 0, 31, 9).getTime());
    const monthly = remind(new Date(2025, 0, 31, 9).getTime(), 'monthly');
    const days = [1, 2, 3].map(() => {
      tickAt(findReminder(monthly.id)?.dueAt ?? 0);
      forgetReminders();
      return new Date(findReminder(monthly.id)?.dueAt ?? 0).toDateString().slice(4, 10);
    });
    expect(days).toEqual(['Feb 28', 'Mar 31', 'Apr 30']);
  });

  it('keeps its own time when it is snoozed', () => {
    const { id } = remind(SEVEN, 'daily');
    tickAt(SEVEN);
    snoozeReminder(id, 10);
    expect(tickAt(SEVEN + 10 * MINUTE_MS)).toEqual(['stretch']);
    expect(findReminder(id)).toMatchObject({ dueAt: SEVEN + DAY_MS });
    snoozeReminder(id, 10);
    markDone(id);
    expect(findReminder(id)).toMatchObject({ dueAt: SEVEN + DAY_MS, status: 'pending' });
    // Asleep past the snooze and the next morning: the morning is what counts.
    snoozeReminder(id, 10);
    expect(tickAt(SEVEN + DAY_MS + MINUTE_MS)).toEqual(['stretch']);
  });

  it('is not skipped by "done" before its time', () => {
    const { id } = remind(SEVEN, 'daily');
    markDone(id);
    expect(findReminder(id)?.dueAt).toBe(SEVEN);
  });
});

it('shows what the computer slept through, or records it as missed', () => {
  const soon = remind(SEVEN, 'none', 'soon');
  const late = remind(SEVEN - 30 * MINUTE_MS, 'daily', 'late');
  const alarm = wake(SEVEN - 30 * MINUTE_MS);
  forgetReminders();
  expect(tickAt(SEVEN + 2 * HOUR_MS)).toEqual(['soon', 'up']);
  expect(host().notifications.shown).toMatchObject([{ title: 'Reminder from today 7:00 AM', body: 'soon' }]);
  expect([soon, late, alarm].map(({ id }) => actionsOf(id))).toEqual([['fired'], ['missed'], ['fired']]);
  expect(ringingAlarm()).toMatchObject({ lateMs: 2.5 * HOUR_MS, dueAt: SEVEN - 30 * MINUTE_MS });
  expect(findReminder(late.id)?.dueAt).toBe(SEVEN + DAY_MS - 30 * MINUTE_MS);
  // Nobody reacted for half a day.
  tickAt(SEVEN + 13 * HOUR_MS);
  expect(findReminder(soon.id)).toMatchObject({ status: 'done' });
});

it('tells of what comes only once, also days later', () => {
  const once = remind(SEVEN, 'none', 'call mum');
  const [daily, alarm] = [remind(SEVEN, 'daily'), wake(SEVEN)];
  vi.setSystemTime(SEVEN + 3 * DAY_MS + 3 * HOUR_MS);
  // The page that lists them may be open before they are looked at.
  upcoming();
  expect(tickAt(Date.now())).toEqual([]);
  expect(host().notifications.shown).toMatchObject([
    { title: 'Reminder from Wed, Jan 15 7:00 AM', body: 'call mum' },
  ]);
  tickAt(Date.now() + MINUTE_MS);
  expect([once, daily, alarm].map(({ id }) => findReminder(id)?.status)).toEqual(['done', 'pending', 'done']);
  expect(shown()).toHaveLength(1);
});

it('tells of what would only come again in a week or a month', () => {
  const rent = remind(SEVEN, 'monthly', 'rent');
  tickAt(SEVEN + 5 * HOUR_MS);
  expect(shown()).toEqual(['rent']);
  expect(findReminder(rent.id)?.dueAt).toBe(new Date(2025, 1, 15, 7).getTime());
  tickAt(SEVEN + 6 * HOUR_MS);
  expect(shown()).toHaveLength(1);
});

it('fires each occurrence once, also after a restart and when the file cannot be written', () => {
  remind(SEVEN);
  expect(tickAt(SEVEN)).toEqual(['stretch']);
  forgetReminders();
  expect(tickAt(SEVEN + MINUTE_MS)).toEqual([]);

  remind(SEVEN + HOUR_MS, 'none', 'unsaved');
  // A folder in the place of the file that is written first. The failed write removes it.
  const blockNextWrite = () => fs.mkdirSync(temporaryNameOf(dataPath('reminders.json')));
  blockNextWrite();
  expect(tickAt(SEVEN + HOUR_MS)).toEqual(['unsaved']);
  expect(tickAt(SEVEN + HOUR_MS + MINUTE_MS)).toEqual([]);
  expect(shown()).toEqual(['stretch', 'unsaved']);
  blockNextWrite();
  const { id } = remind(SEVEN + DAY_MS);
  finishLateWrites();
  forgetReminders();
  expect(findReminder(id)).toBeDefined();
});

it.each(['none', 'daily'] as const)(
  'an alarm (%s) that the end of the program silenced rings on',
  async (repeat) => {
    const { id } = wake(SEVEN, repeat);
    const restart = async () => {
      await stopNotes();
      forgetPresented(id);
    };
    tickAt(SEVEN);
    await restart();
    tickAt(SEVEN + 10 * MINUTE_MS);
    expect(ringingAlarm()).toMatchObject({ id, dueAt: SEVEN, lateMs: 10 * MINUTE_MS });
    stopAlarm();
    await restart();
    tickAt(SEVEN + 20 * MINUTE_MS);
    expect(ringingAlarm()).toBeNull();
  },
);

it('writes nothing while nothing is due, and never reads the notes', () => {
  remind(SEVEN);
  const before = fs.statSync(dataPath('reminders.json')).ino;
  fs.writeFileSync(dataPath('notes.json'), 'damaged');
  tickAt(SEVEN - MINUTE_MS);
  expect(fs.statSync(dataPath('reminders.json')).ino).toBe(before);
  expect(fs.readFileSync(dataPath('notes.json'), 'utf8')).toBe('damaged');
});

it('takes a request that comes twice as one', () => {
  const first = remind(SEVEN, 'none', 'Call Sam');
  expect(remind(SEVEN + MINUTE_MS, 'none', 'call  sam!').id).toBe(first.id);
  expect(wake(SEVEN).id).toBe(createReminder({ text: 'gym', dueAt: SEVEN, alarm: true }).id);
  expect(remind(SEVEN, 'daily', 'Call Sam').id).not.toBe(first.id);
  vi.setSystemTime(Date.now() + 6 * MINUTE_MS);
  expect(remind(SEVEN, 'none', 'Call Sam').id).not.toBe(first.id);
});

it('keeps a snooze and the note through a new name, and not through a new time', () => {
  const { id } = createReminder({ text: 'up', dueAt: SEVEN, noteId: 'note', alarm: true });
  snoozeReminder(id, 5);
  updateReminder(id, { text: 'gym' });
  expect(findReminder(id)).toMatchObject({
    text: 'gym',
    noteId: 'note',
    snoozedUntil: Date.now() + 5 * MINUTE_MS,
  });
  updateReminder(id, { dueAt: SEVEN + HOUR_MS });
  expect(findReminder(id)).not.toHaveProperty('snoozedUntil');
  expect(listAlarms()).toEqual([
    { id, label: 'gym', nextAt: SEVEN + HOUR_MS, repeat: 'none', snoozed: false },
  ]);
});

it('lists what is coming up', () => {
  remind(SEVEN, 'daily');
  const { id } = remind(SEVEN - 5 * HOUR_MS, 'none', '');
  expect(upcoming()).toMatchObject([
    { id, label: 'Reminder', repeat: 'once', status: 'overdue' },
    { label: 'stretch', repeat: 'every day', status: 'waiting' },
  ]);
});

it('repairs what it can of a stored reminder', () => {
  const row = {
    id: 'a',
    text: 'x',
    dueAt: SEVEN,
    repeat: 'hourly',
    status: 'odd',
    history: [{ at: 1 }, 7],
    alarm: 1,
  };
  fs.writeFileSync(dataPath('reminders.json'), JSON.stringify({ reminders: [row, 'no record'] }));
  expect(listReminders()).toEqual([
    {
      id: 'a',
      text: 'x',
      dueAt: SEVEN,
      repeat: 'none',
      status: 'pending',
      history: [],
      createdAt: Date.now(),
    },
  ]);
});

it('fires to the moment, and after the computer wakes', async () => {
  startScheduler();
  remind(Date.now() + 10_000);
  await vi.advanceTimersByTimeAsync(10_200);
  expect(shown()).toEqual([]);
  await vi.advanceTimersByTimeAsync(100);
  expect(shown()).toEqual(['stretch']);

  remind(SEVEN, 'none', 'later');
  expect(nextReminderAt()).toBe(SEVEN);
  vi.setSystemTime(SEVEN + MINUTE_MS);
  host().power.events.emit('resume');
  await vi.advanceTimersByTimeAsync(1500);
  expect(shown()).toEqual(['stretch', 'later']);
  stopScheduler();
});
