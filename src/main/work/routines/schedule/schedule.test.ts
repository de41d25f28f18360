import { describe, expect, it, vi } from 'vitest';
import type { Routine, Schedule } from '../../../../shared/agent/routines/routine.ts';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { readSendsTo, taskFromArgs } from '../from-args.ts';
import { notifyRoutineFinish, notifyRoutineStart, setRoutineNotifier } from '../progress-notices.ts';
import { needsForeground, setIdleProbe, waitForIdle } from './idle.ts';
import { catchUpWindowMs, describeSkips, dueDecision, missedOccurrences, recordSkip } from './missed.ts';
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

describe('late runs, for a caller that skips them', () => {
  const dueAt = at(`${WEDNESDAY}T09:00`);
  const routine: Routine = {
    id: 'news',
    name: 'News',
    instruction: 'Read the news',
    schedule: { kind: 'daily' },
    unattended: true,
    enabled: true,
    createdAt: '',
    nextRunAt: dueAt,
  };

  it('are run within the window, and recorded beyond it', () => {
    expect(dueDecision(routine, dueAt + 2 * HOUR_MS).reason).toBe(
      'due 2 hours ago, which is inside the catch-up window',
    );
    const late = dueDecision(routine, dueAt + 3 * DAY_MS);
    expect(late.action === 'skip' && describeSkips(recordSkip(routine, late.skip))).toMatch(
      /^Missed — it was due 3 days ago, longer than the 360-minute .* 4 runs went by/,
    );
    expect(missedOccurrences({ kind: 'interval', everyMinutes: 1 }, dueAt, dueAt + DAY_MS)).toBe(501);
    const anHourLate = (window: unknown) =>
      dueDecision(routine, dueAt + HOUR_MS, catchUpWindowMs(window)).action;
    expect(['soon', 90, 30, -5].map(anHourLate)).toEqual(['run', 'run', 'skip', 'skip']);
  });

  it('wait for a quiet machine, but not for ever', async () => {
    const steps = [{ lane: 'background' }, { lane: 'foreground' }];
    expect([{ steps }, { schedule: { kind: 'daily', steps } }, {}].map(needsForeground)).toEqual([
      true,
      true,
      false,
    ]);
    let clock = 0;
    const options = { now: () => clock, sleep: async (ms: number) => (clock += ms) };
    expect(await waitForIdle(options)).toMatchObject({ idle: false, waitedMs: 10 * MINUTE_MS });
    clock = 0;
    setIdleProbe(() => clock / 1000);
    expect(await waitForIdle(options)).toMatchObject({ idle: true, waitedMs: 20_000 });
    setIdleProbe(null);
  });

  it('can be announced', () => {
    const told = vi.fn();
    setRoutineNotifier(told);
    notifyRoutineStart(routine);
    notifyRoutineFinish(routine, { ok: false, runId: 'run', result: 'No network.', steps: [], ms: 5 });
    setRoutineNotifier(null);
    expect(told.mock.calls).toMatchObject([
      [{ text: 'Started "News"' }],
      [{ text: 'Could not finish "News" — No network.' }],
    ]);
  });
});
