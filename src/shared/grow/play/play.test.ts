import { describe, expect, it } from 'vitest';
import { emptyCounts } from '../counts.ts';
import { packDay, unpackDay, type DayCounts } from '../day-rows.ts';
import { addDays } from '../days.ts';
import { dailyChallenge, isInReach, questById, TRY_FEATURES, weeklyChallenges } from './challenges.ts';
import { play, streakOf, todaysGoal } from './play.ts';
import type { PlayFacts } from './state.ts';

const MONDAY = '2026-10-05';
const day = (index: number) => addDays(MONDAY, index);
const row = (index: number, counts: Partial<DayCounts> = {}): DayCounts => ({
  day: day(index),
  active: true,
  ...emptyCounts(),
  ...counts,
});
const playOn = (index: number, facts: Partial<PlayFacts>) =>
  play({ days: [], goals: [], wagers: [], ...facts, today: day(index) });
/** One character for each day from Monday to today; "x" is a day of use. */
const usedDays = (pattern: string) =>
  pattern.split('').flatMap((mark, index) => (mark === 'x' ? [index] : []));

it.each([
  ['.', { current: 0, freezes: 1, atRisk: false }],
  ['xx.', { current: 2, freezes: 1, atRisk: true }],
  ['xx..', { current: 2, freezes: 0, frozen: [day(2)] }],
  ['xx.x', { current: 3, freezes: 0, frozen: [day(2)], activeToday: true }],
  ['xxx...', { current: 0, longest: 3, freezes: 1, frozen: [], lost: { length: 3, day: day(4) } }],
  ['xx.x..', { current: 0, freezes: 0, lost: { length: 3, day: day(4) } }],
  ['xx..xx', { current: 2, lost: null }],
  ['xx.........', { current: 0, lost: null }],
])('the streak of %s', (pattern, streak) => {
  expect(streakOf(usedDays(pattern).map(day), day(pattern.length - 1))).toMatchObject(streak);
});

it('merges the rows of one day by maximum, and ignores days that are to come or are none', () => {
  const days = [
    row(0, { dictations: 10 }),
    row(0, { dictations: 12, words: NaN }),
    row(1, { dictations: 5 }),
    row(0, { day: '2026-02-30' }),
  ];
  expect(playOn(0, { days }).totals).toMatchObject({ dictations: 12, words: 0, activeDays: 1 });
});

describe('the daily goal', () => {
  const goals = [{ day: day(0), goal: 'regular' as const }];

  it("is measured before the day's awards, and never reaches back", () => {
    const days = [row(-1, { dictations: 1, agent: 1, xp: 40 }), row(0, { dictations: 1, agent: 1, xp: 15 })];
    expect(playOn(0, { days, goals })).toMatchObject({
      goal: { today: 15, reached: false },
      xp: { total: 85, todayBonus: 10 },
      challenges: { daily: { id: 'd_kinds2', done: true } },
      totals: { goalDays: 0 },
    });
  });

  it('is the same with the walk and without it', () => {
    const days = [row(-1, { dictations: 1 }), row(0, { dictations: 2, xp: 4 }), row(0, { agent: 1, xp: 7 })];
    expect(playOn(0, { days, goals }).goal).toMatchObject({ today: 17, xp: 20 });
    expect(todaysGoal({ days, goals }, MONDAY)).toEqual({ xp: 0, today: 17, goal: 20 });
  });

  it('grows by what a use brings, the points for a first one with it', () => {
    const note = { ...emptyCounts(), xp: 2, features: { note: 1 } };
    const broughtBy = (...days: DayCounts[]) => todaysGoal({ days, goals }, MONDAY, note);
    expect(broughtBy(row(0, note))).toMatchObject({ xp: 12, today: 12 });
    expect(broughtBy(row(0, { xp: 4, features: { note: 2 } }))).toMatchObject({ xp: 2, today: 14 });
    expect(broughtBy(row(-1, note), row(0, note))).toMatchObject({ xp: 2, today: 2 });
  });

  it('has a freeze in its chest only for someone who holds none', () => {
    expect(playOn(0, { days: [row(0, { xp: 20 })], goals }).goal.chest).toBe('xp');
    expect(playOn(2, { days: [row(0), row(2, { xp: 20 })], goals })).toMatchObject({
      goal: { chest: 'freeze' },
      streak: { freezes: 1 },
      week: [
        { state: 'active', goal: false },
        { state: 'frozen' },
        { goal: true, xp: 20 },
        { state: 'upcoming' },
        {},
        {},
        {},
      ],
    });
  });
});

it.each([
  ['xxx', { wager: { status: 'running', done: 3 }, streak: { freezes: 0 }, canWager: false }],
  ['xxxxxxx', { wager: { status: 'won', settledOn: day(6) }, streak: { freezes: 2 }, canWager: false }],
  ['xxxxxxx.', { canWager: true }],
  ['xx..', { wager: { status: 'lost', settledOn: day(2) }, streak: { current: 0, freezes: 0 } }],
])('a wager over %s', (pattern, state) => {
  const days = usedDays(pattern).map((index) => row(index));
  expect(playOn(pattern.length - 1, { days, wagers: [MONDAY] })).toMatchObject(state);
});

it('keeps a level through the change of curve, and pays XP for a freeze that has no room', () => {
  expect(playOn(0, { days: [row(-1, { xp: 400 })] })).toMatchObject({
    level: { level: 5, from: 350, to: 800, into: 50, need: 400 },
    streak: { freezes: 2 },
  });
  expect(playOn(0, { days: [row(0, { xp: 2160 })] })).toMatchObject({
    awards: [
      { key: 'level:5', freezes: 1, xp: 0 },
      { key: 'level:10', freezes: 0, xp: 10 },
    ],
    tierUps: [
      { id: 'level', tier: 1 },
      { id: 'level', tier: 2 },
    ],
  });
});

it('picks the same challenges on every machine', () => {
  const ids = (firsts: Record<string, string>) => weeklyChallenges(MONDAY, firsts).map(({ id }) => id);
  expect([0, 1, 2, 3].map((index) => dailyChallenge(day(index)).id)).toEqual([
    'd_kinds2',
    'd_agent1',
    'd_words200',
    'd_dictate5',
  ]);
  expect(ids({ shortcut: day(-1), note: day(-1), fix: day(1) })).toEqual(['w_days5', 'w_goal3', 'w_try_ask']);
  expect(ids(Object.fromEntries(TRY_FEATURES.map((feature) => [feature, day(-1)])))[2]).toBe('w_agent3');
  expect([questById('w_try_fix')?.xp, questById('w_try_song')]).toEqual([20, null]);
});

it.each([
  ['....x', 'w_days5', false],
  ['..x', 'w_days5', true],
  ['x.x.x', 'w_days5', true],
  ['....x', 'w_row3', true],
  ['xx...x', 'w_row3', false],
  ['.....x', 'w_goal3', false],
  ['......x', 'w_words1000', true],
])('after %s, whether %s can still be done that week: %s', (pattern, id, inReach) => {
  const { week, today } = playOn(pattern.length - 1, { days: usedDays(pattern).map((index) => row(index)) });
  expect(isInReach(questById(id)!, week, today)).toBe(inReach);
});

it.each([
  ['x', 'w_days5 w_goal3 w_try_read_aloud'],
  ['xxx.x', 'w_days5 w_goal3 w_try_read_aloud'],
  ['....x', 'w_goal3 w_agent3 w_try_read_aloud'],
  ['......x', 'w_agent3 w_words1000 w_try_read_aloud'],
])('after %s, a first goal brings three challenges that can still be done: %s', (pattern, ids) => {
  const today = pattern.length - 1;
  const goals = [{ day: day(today), goal: 'regular' as const }];
  const { challenges } = playOn(today, { days: usedDays(pattern).map((index) => row(index)), goals });
  expect(challenges.weekly.map(({ id }) => id).join(' ')).toBe(ids);
});

it('packs a day for the wire and reads it back', () => {
  const used = row(0, { dictations: 2, xp: 5, features: { fix: 1 } });
  expect(unpackDay(packDay(used))).toEqual(used);
  expect(packDay(row(0))).toHaveLength(8);
  expect([unpackDay(['2026-13-01', 1]), unpackDay('no')]).toEqual([null, null]);
});
