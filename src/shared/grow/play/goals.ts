// The daily goals, and the record of which one held from which day.
import { asList, asRecord, oneOf } from '../../basics/records.ts';
import { byDay, isDay } from '../days.ts';

export const GOAL_IDS = ['casual', 'regular', 'serious', 'intense'] as const;
export type GoalId = (typeof GOAL_IDS)[number];

/** XP a day. */
export const GOALS: Readonly<Record<GoalId, number>> = { casual: 10, regular: 20, serious: 30, intense: 50 };
export const DEFAULT_GOAL: GoalId = 'regular';

/** From `day` on, this is the goal. */
export interface GoalEntry {
  day: string;
  goal: GoalId;
}

export function cleanGoal(value: unknown): GoalId | null {
  return oneOf(value, GOAL_IDS, null);
}

export function goalXp(goal: GoalId | null): number | null {
  return goal && GOALS[goal];
}

export function readGoalEntry(value: unknown): GoalEntry | null {
  const given = asRecord(value);
  const goal = cleanGoal(given.goal);
  return goal && isDay(given.day) ? { day: given.day, goal } : null;
}

export function readGoalEntries(value: unknown): GoalEntry[] {
  return asList(value).flatMap((entry) => readGoalEntry(entry) ?? []);
}

/** One entry for each day, in order. For the same day the later list wins. */
export function mergeGoals(...lists: (readonly GoalEntry[])[]): GoalEntry[] {
  const entries = readGoalEntries(lists.flat());
  return [...new Map(entries.map((entry) => [entry.day, entry])).values()].sort(byDay);
}

/** `goals` are in order of their days. */
export function goalOn(goals: readonly GoalEntry[], day: string): GoalId | null {
  return goals.findLast((entry) => entry.day <= day)?.goal ?? null;
}
