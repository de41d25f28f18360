// The ten achievements, each with five tiers.
import { clamp } from '../../basics/numbers.ts';
import { HOUR_MS } from '../../basics/time.ts';

export interface Totals {
  dictations: number;
  words: number;
  savedMs: number;
  agent: number;
  agentDone: number;
  activeDays: number;
  goalDays: number;
  challenges: number;
  /** How many kinds were used at least once. */
  explored: number;
}

export const ACHIEVEMENTS = [
  { id: 'dictations', measures: 'dictations', tiers: [10, 100, 500, 2000, 10_000] },
  { id: 'words', measures: 'words', tiers: [1000, 10_000, 50_000, 200_000, 1_000_000] },
  {
    id: 'saved',
    measures: 'savedMs',
    tiers: [HOUR_MS, 5 * HOUR_MS, 10 * HOUR_MS, 25 * HOUR_MS, 100 * HOUR_MS],
  },
  { id: 'agent', measures: 'agentDone', tiers: [1, 10, 50, 200, 1000] },
  { id: 'streak', measures: 'longest', tiers: [3, 7, 30, 100, 365] },
  { id: 'days', measures: 'activeDays', tiers: [3, 10, 30, 100, 365] },
  { id: 'goals', measures: 'goalDays', tiers: [1, 7, 30, 100, 365] },
  { id: 'challenges', measures: 'challenges', tiers: [1, 5, 20, 50, 150] },
  { id: 'explorer', measures: 'explored', tiers: [2, 4, 6, 8, 10] },
  { id: 'level', measures: 'level', tiers: [5, 10, 20, 35, 50] },
] as const;

export type AchievementId = (typeof ACHIEVEMENTS)[number]['id'];

export interface AchievementState {
  id: AchievementId;
  tier: number;
  value: number;
  /** The next threshold; null when all five are reached. */
  target: number | null;
  from: number;
  /** The way from the last threshold to the next. */
  progress: number;
}

interface Achieved {
  totals: Totals;
  longest: number;
  level: number;
}

export function achieved(
  measure: (typeof ACHIEVEMENTS)[number]['measures'],
  { totals, longest, level }: Achieved,
): number {
  return measure === 'longest' ? longest : measure === 'level' ? level : totals[measure];
}

export function achievementStates(reached: Achieved): AchievementState[] {
  return ACHIEVEMENTS.map(({ id, measures, tiers }) => {
    const value = achieved(measures, reached);
    let tier = 0;
    let from = 0;
    for (const target of tiers) {
      if (value < target)
        return { id, tier, value, target, from, progress: clamp((value - from) / (target - from), 0, 1) };
      tier++;
      from = target;
    }
    return { id, tier, value, target: null, from, progress: 1 };
  });
}
