// The daily and weekly challenges. They are chosen by a hash of the day, so every machine picks the same ones.
import { isOneOf } from '../../basics/records.ts';
import { fnv1a } from '../../text/hash.ts';
import type { Counts } from '../counts.ts';
import { usedKinds } from '../day-rows.ts';
import type { WeekDay } from './state.ts';

const TRY_XP = 20;
export const TRY_FEATURES = ['ask', 'shortcut', 'read_aloud', 'fix', 'note', 'meeting'] as const;
const TRY_PREFIX = 'w_try_';

export type TryFeature = (typeof TRY_FEATURES)[number];
type DailyMetric = 'dictations' | 'words' | 'agentDone' | 'kinds';
type WeeklyMetric = 'activeDays' | 'goalDays' | 'agentDone' | 'words' | 'dictationRow';

interface ChallengeTerms {
  id: string;
  target: number;
  xp: number;
  freezes: number;
  feature?: TryFeature;
}

export interface DailyChallenge extends ChallengeTerms {
  scope: 'daily';
  metric: DailyMetric;
}

export interface WeeklyChallenge extends ChallengeTerms {
  scope: 'weekly';
  metric: WeeklyMetric | 'feature';
}

export type Challenge = DailyChallenge | WeeklyChallenge;

/** `dictationRow` is the week's longest run of days with a dictation. */
export interface WeekProgress extends Record<WeeklyMetric, number> {
  features: Record<string, number>;
}

const DAILY_CHALLENGES: readonly [DailyChallenge, ...DailyChallenge[]] = [
  { id: 'd_dictate5', scope: 'daily', metric: 'dictations', target: 5, xp: 10, freezes: 0 },
  { id: 'd_words200', scope: 'daily', metric: 'words', target: 200, xp: 10, freezes: 0 },
  { id: 'd_agent1', scope: 'daily', metric: 'agentDone', target: 1, xp: 10, freezes: 0 },
  { id: 'd_kinds2', scope: 'daily', metric: 'kinds', target: 2, xp: 10, freezes: 0 },
];

const WEEKLY_COUNT = 3;

/** The first is offered every week; the others are the pool. */
const WEEKLY_CHALLENGES: readonly [WeeklyChallenge, ...WeeklyChallenge[]] = [
  { id: 'w_days5', scope: 'weekly', metric: 'activeDays', target: 5, xp: 0, freezes: 1 },
  { id: 'w_goal3', scope: 'weekly', metric: 'goalDays', target: 3, xp: 25, freezes: 0 },
  { id: 'w_agent3', scope: 'weekly', metric: 'agentDone', target: 3, xp: 20, freezes: 0 },
  { id: 'w_row3', scope: 'weekly', metric: 'dictationRow', target: 3, xp: 15, freezes: 0 },
  { id: 'w_words1000', scope: 'weekly', metric: 'words', target: 1000, xp: 20, freezes: 0 },
];

function pick<T>(rows: readonly [T, ...T[]], turn: number): T {
  return rows[turn % rows.length] ?? rows[0];
}

function tryChallenge(feature: TryFeature): WeeklyChallenge {
  const id = TRY_PREFIX + feature;
  return { id, scope: 'weekly', metric: 'feature', feature, target: 1, xp: TRY_XP, freezes: 0 };
}

export function dailyChallenge(day: string): DailyChallenge {
  return pick(DAILY_CHALLENGES, fnv1a(`d:${day}`));
}

/** Only those that `canBeDone`, which not all can where somebody begins late in the week. */
export function weeklyChallenges(
  monday: string,
  firsts: Record<string, string>,
  canBeDone: (challenge: WeeklyChallenge) => boolean = () => true,
): WeeklyChallenge[] {
  const [everyWeek, ...others] = WEEKLY_CHALLENGES;
  const pool = others.filter(canBeDone);
  const turn = fnv1a(`w:${monday}`);
  const first = turn % pool.length;
  // A feature first used this week still counts as new, or trying it would take its challenge away.
  const untried = TRY_FEATURES.filter((feature) => (firsts[feature] ?? monday) >= monday);
  const feature = untried[turn % untried.length];
  const untriedOne = feature ? [tryChallenge(feature)] : [];
  const usual = [...[everyWeek].filter(canBeDone), ...pool.slice(first), ...pool.slice(0, first)];
  return [...usual.slice(0, WEEKLY_COUNT - untriedOne.length), ...untriedOne];
}

export function questById(id: string): Challenge | null {
  const feature = id.startsWith(TRY_PREFIX) && id.slice(TRY_PREFIX.length);
  if (isOneOf(feature, TRY_FEATURES)) return tryChallenge(feature);
  return [...DAILY_CHALLENGES, ...WEEKLY_CHALLENGES].find((challenge) => challenge.id === id) ?? null;
}

export function dailyValue({ metric }: DailyChallenge, counts: Counts): number {
  return metric === 'kinds' ? usedKinds(counts).length : counts[metric];
}

export function weeklyValue({ metric, feature }: WeeklyChallenge, week: WeekProgress): number {
  return metric === 'feature' ? (week.features[feature ?? ''] ?? 0) : week[metric];
}

export type UsedDay = Pick<WeekDay, 'day' | 'state' | 'goal'>;

/** A week has too few days left for some who begin late in it, or have missed some. */
export function isInReach({ metric, target }: Challenge, week: readonly UsedDay[], today: string): boolean {
  const mayCount = week.map(({ day, state }) => day >= today || state === 'active');
  const most: Partial<Record<typeof metric, number>> = {
    activeDays: mayCount.filter(Boolean).length,
    goalDays: week.filter(({ day, goal }) => day >= today || goal).length,
    dictationRow: longestRun(mayCount),
  };
  return (most[metric] ?? Infinity) >= target;
}

function longestRun(flags: readonly boolean[]): number {
  let run = 0;
  return Math.max(...flags.map((flag) => (run = flag ? run + 1 : 0)));
}
