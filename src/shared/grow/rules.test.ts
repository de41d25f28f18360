import { expect, it } from 'vitest';
import { DAY_MS, HOUR_MS } from '../basics/time.ts';
import { bareActiveDay } from './day-rows.ts';
import { momentsOf, planMoments } from './moments.ts';
import {
  chooseNotification,
  cleanPrefs,
  DEFAULT_GROW_PREFS,
  type NotificationInput,
} from './notification-rules.ts';
import { streakOf } from './play/play.ts';
import { recordStudyDay, studyStreak } from './study-streak.ts';
import { TIPS } from './tips/catalogue.ts';
import { streakReminderText } from './tips/notice-texts.ts';
import { pickTip, tipText } from './tips/tips.ts';
import { growView, readServerFacts } from './view.ts';

const TODAY = '2026-10-08';
const NOW = new Date(`${TODAY}T19:00:00`).getTime();

const view = growView(
  readServerFacts({
    streak: { longest: 40 },
    days: ['2026-10-06', 'never'],
    play: { rows: [[TODAY, 1, 3, 0, 0, 0, 0, 90], 'junk'], goals: [{ day: TODAY, goal: 'intense' }] },
    milestones: [
      { id: 'first_dictation', at: NOW - 3 * DAY_MS },
      { id: 'first_service', at: NOW },
    ],
  }),
  { days: [{ ...bareActiveDay(TODAY), dictations: 5 }], goals: [{ day: TODAY, goal: 'casual' }], wagers: [] },
  TODAY,
);

it("merges the server's progress with this computer's", () => {
  expect(view).toMatchObject({
    streak: { current: 2, longest: 40 },
    play: { totals: { dictations: 5 }, goal: { id: 'casual' } },
    localOnly: false,
  });
});

it('queues four moments in order, each level and tier only at its highest, and passes the others over', () => {
  expect(planMoments(momentsOf(view, NOW), new Set(['tier:goals:1']))).toEqual({
    queue: ['level:2', `goal:${TODAY}`, 'tier:challenges:1', 'first_service'],
    quiet: [`daily:${TODAY}:d_dictate5`, `streak:${TODAY}`, 'freeze:2026-10-07'],
  });
  const steps = ['level:9', 'level:10', 'tier:explorer:2', 'tier:explorer:1', 'tier:agent:1'];
  expect(planMoments(steps, new Set(['tier:explorer:2']))).toEqual({
    queue: ['level:10', 'tier:agent:1'],
    quiet: ['level:9', 'tier:explorer:1'],
  });
});

const streakOver = (...days: number[]) =>
  streakOf(
    days.map((day) => `2026-10-0${day}`),
    TODAY,
  );

it.each<[string, Partial<NotificationInput>, string | undefined]>([
  ['a streak at risk in the evening', {}, 'streak'],
  ['before the evening', { hour: 17 }, 'tip'],
  ['already reminded', { streakRemindedDay: TODAY }, 'tip'],
  ['a streak of one', { streak: streakOver(7) }, 'tip'],
  [
    'reminders off',
    { streak: streakOver(5), prefs: { ...DEFAULT_GROW_PREFS, streakReminder: false } },
    'tip',
  ],
  ['three idle days', { streak: streakOver(5) }, 'missed'],
  ['a loss already mourned', { streak: streakOver(3, 4), missedShown: ['lost:2026-10-06'] }, 'tip'],
  ['one shown yesterday', { shown: [NOW - 20 * HOUR_MS] }, 'streak'],
  ['one shown today', { shown: [NOW - 9 * HOUR_MS] }, undefined],
  [
    'too soon after the last',
    { shown: [NOW - 2 * HOUR_MS], prefs: { ...DEFAULT_GROW_PREFS, perDay: 3 } },
    undefined,
  ],
  ['quiet hours', { hour: 8 }, undefined],
  ['just launched', { launchedAt: NOW - 1000 }, undefined],
  ['while dictating', { busy: true }, undefined],
])('notifies for %s', (_, change, kind) => {
  const usual = {
    prefs: DEFAULT_GROW_PREFS,
    shown: [],
    now: NOW,
    hour: 19,
    launchedAt: 0,
    busy: false,
    today: TODAY,
    streak: streakOver(6, 7),
    streakRemindedDay: null,
    missedShown: [],
    tip: 'fix',
  };
  expect(chooseNotification({ ...usual, ...change })?.kind).toBe(kind);
});

it('replaces only the preferences that make no sense', () => {
  expect(cleanPrefs({ perDay: 4, quietFrom: 24, tips: 'no' })).toEqual(DEFAULT_GROW_PREFS);
  expect(cleanPrefs({ perDay: '2', quietTo: 0, tips: false })).toMatchObject({
    perDay: 2,
    quietTo: 0,
    tips: false,
  });
});

it('offers a tip that is new, useful and has a key to press', () => {
  const seen = new Set(['dictionary']);
  expect(pickTip(new Set(['dictation']), seen)?.id).toBe('agent');
  expect(pickTip(new Set(['agent']), seen, { hotkey: '' })?.id).toBe('fix');
  expect(new Set(TIPS.map(({ id }) => id)).size).toBe(TIPS.length);
});

it('writes tips and reminders for people', () => {
  expect(tipText(TIPS[0], 'ar', { hotkey: 'alt+space' }).body).toContain('\u2066Alt+Space\u2069');
  expect([5, 11, 100].map((days) => streakReminderText(days, 'ar').title)).toEqual([
    'سلسلتك 5 أيام',
    'سلسلتك 11 يومًا',
    'سلسلتك 100 يوم',
  ]);
});

it('counts study days back from today, or from yesterday', () => {
  const days = ['2026-10-04', '2026-10-07', '2026-10-06', 7];
  expect(studyStreak(days, TODAY)).toEqual({ current: 2, studiedToday: false });
  expect(studyStreak(recordStudyDay(days, TODAY), TODAY)).toEqual({ current: 3, studiedToday: true });
  expect(recordStudyDay(days, 'soon')).toEqual(['2026-10-04', '2026-10-06', '2026-10-07']);
});
