import { describe, expect, it } from 'vitest';
import type { Schedule } from '../../../../shared/agent/routines/routine.ts';
import { readSendsTo, taskFromArgs } from '../from-args.ts';
import { dueByThisClock, nextRun } from './next-run.ts';
import { followUpSchedule, readSchedule } from './read-schedule.ts';

const at = (local: string) => new Date(local).getTime();
const WEDNESDAY = '2026-10-07';

describe('the next run', () => {
  it.each<[Schedule, string, string | null]>([
    [{ kind: 'daily', time: '7:00' }, '06:59', '2026-10-07T07:00'],
    [{ kind: 'daily', time: '07:00' }, '07:00', '2026-10-08T07:00'],
    [{ kind: 'daily', time: '25:00' }, '07:00', '2026-10-07T09:00'],
    [{ kind: 'daily', days: [6] }, '07:00', '2026-10-10T09:00'],
    [{ kind: 'weekly', days: [1, 3] }, '10:00', '2026-10-12T09:00'],
    [{ kind: 'weekly', days: [3] }, '10:00', '2026-10-14T09:00'],
    [{ kind: 'weekly', days: [7] }, '10:00', null],
    [{ kind: 'once', date: '2027-02-30' }, '10:00', null],
    [{ kind: 'once', date: WEDNESDAY }, '10:00', null],
    [{ kind: 'interval', everyMinutes: 0.4 }, '10:00', '2026-10-07T10:01'],
    [{ kind: 'interval' }, '10:00', '2026-10-07T11:00'],
    [{ kind: 'manual' }, '10:00', null],
  ])('of %j from %s is %s', (schedule, from, expected) => {
    expect(nextRun(schedule, at(`${WEDNESDAY}T${from}`))).toBe(expected && at(expected));
  });
});

it.each<[string, Schedule, string, string, string]>([
  [
    'Africa/Cairo',
    { kind: 'daily', time: '07:00' },
    '2026-10-08T00:00',
    '2026-10-07T20:00',
    '2026-10-08T07:00',
  ],
  [
    'Asia/Tokyo',
    { kind: 'daily', time: '07:00' },
    '2026-10-07T20:00',
    '2026-10-07T05:00',
    '2026-10-07T07:00',
  ],
  [
    'a clock that was a year ahead',
    { kind: 'daily', time: '07:00' },
    '2027-10-08T07:00',
    '2026-10-07T20:00',
    '2026-10-08T07:00',
  ],
  [
    'the same',
    { kind: 'interval', everyMinutes: 30 },
    '2027-10-08T07:00',
    '2026-10-07T20:00',
    '2026-10-07T20:30',
  ],
  [
    'a night asleep',
    { kind: 'daily', time: '07:00' },
    '2026-10-07T07:00',
    '2026-10-07T09:00',
    '2026-10-07T07:00',
  ],
])('after %s, %j that was due at %s is at %s due at %s', (_, schedule, dueAt, now, expected) => {
  expect(dueByThisClock(schedule, at(dueAt), at(now))).toBe(at(expected));
});

describe('what a model writes', () => {
  const now = at(`${WEDNESDAY}T10:15:30`);

  it('is reduced to a schedule and to recipients', () => {
    expect(readSchedule({ kind: 'often', time: 9, days: ['1', 9, null, 2.5], everyMinutes: '29.6' })).toEqual(
      {
        kind: 'manual',
        days: [1],
        everyMinutes: 30,
      },
    );
    expect(followUpSchedule({ hours: 2 }, now)).toEqual({ kind: 'once', date: WEDNESDAY, time: '12:16' });
    expect(followUpSchedule({ days: 400 }, now)).toBeNull();
    expect(readSendsTo('Sam@Example.com; example.org, example.org, sam')).toEqual([
      'sam@example.com',
      'example.org',
    ]);
  });

  it.each([
    [{ schedule: { kind: 'daily' } }, 'say the whole job'],
    [{ instruction: 'Look' }, 'say when'],
    [{ instruction: 'Look', schedule: { kind: 'weekly' } }, 'Now (local time): Wednesday 2026-10-07 10:15.'],
  ])('is refused as %j', (args, why) => {
    expect(taskFromArgs(args, {}, now)).toEqual({ ok: false, why: expect.stringContaining(why) });
  });
});

it('keeps to the limits of the run that saves it', () => {
  const args = { instruction: 'Send the total', after: { days: 3 } };
  const bounds = { approval: 'every', sendsTo: ['example.org'] } as const;
  const made = (sendsTo?: string) => taskFromArgs({ ...args, sendsTo }, { bounds });
  expect(made()).toMatchObject({ task: { sendsTo: ['example.org'], bounds: { approval: 'every' } } });
  expect(made('sam@example.org')).toMatchObject({ task: { sendsTo: ['sam@example.org'] } });
  expect(made('sam@example.org, eve@example.com')).toMatchObject({ ok: false });
});
