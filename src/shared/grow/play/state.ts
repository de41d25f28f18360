// The play state, and the numbers of the game that the pages quote.
import type { DayCounts } from '../day-rows.ts';
import type { AchievementId, AchievementState, Totals } from './achievements.ts';
import type { Challenge } from './challenges.ts';
import type { GoalEntry, GoalId } from './goals.ts';
import type { LevelView } from './levels.ts';

export const FIRST_USE_XP = 10;
export const START_FREEZES = 1;
export const MAX_FREEZES = 2;
/** Given in place of a freeze that there is no room for. */
export const FREEZE_OVERFLOW_XP = 10;
export const CHEST_XP = 10;
export const FREEZE_EVERY_LEVELS = 5;
export const WAGER_DAYS = 7;
export const WAGER_STAKE = 1;
export const WAGER_WIN = 2;

/** What was done and chosen. Days come in any order, and may repeat. */
export interface PlayFacts {
  days: readonly DayCounts[];
  goals: readonly GoalEntry[];
  /** The days on which a wager was started. */
  wagers: readonly string[];
}

export interface Award {
  key: string;
  day: string;
  kind: 'goal' | 'daily' | 'weekly' | 'wager' | 'level';
  /** With the XP for freezes that had no room. */
  xp: number;
  freezes: number;
}

export interface Streak {
  current: number;
  longest: number;
  freezes: number;
  /** The days of the running streak that a freeze covered. */
  frozen: string[];
  lastActive: string | null;
  activeToday: boolean;
  atRisk: boolean;
  /** A longer streak that broke within the last week. */
  lost: { length: number; day: string } | null;
}

/** "Double or Nothing". */
export interface Wager {
  start: string;
  end: string;
  done: number;
  status: 'running' | 'won' | 'lost';
  settledOn: string | null;
}

export interface WeekDay {
  day: string;
  state: 'upcoming' | 'active' | 'frozen' | 'today' | 'missed';
  /** The goal was reached that day. */
  goal: boolean;
  xp: number;
  /** How many the agent finished. */
  tasks: number;
}

export type ChallengeView = Challenge & { value: number; done: boolean; doneOn: string | null };

export interface PlayState {
  today: string;
  streak: Streak;
  /** `today` holds what was earned by use; today's awards are in `todayBonus`. */
  xp: { total: number; today: number; todayBonus: number };
  level: LevelView;
  /** Those of the last seven days, as are `tierUps`. */
  levelUps: { level: number; day: string }[];
  goal: {
    id: GoalId | null;
    xp: number | null;
    today: number;
    reached: boolean;
    chest: 'freeze' | 'xp' | null;
  };
  week: WeekDay[];
  /** There are none before the first goal. */
  challenges: { daily: ChallengeView | null; weekly: ChallengeView[] };
  wager: Wager | null;
  canWager: boolean;
  awards: Award[];
  achievements: AchievementState[];
  tierUps: { id: AchievementId; tier: number; day: string }[];
  totals: Totals;
  firsts: Record<string, string>;
  /** The first day with a goal. */
  playFrom: string | null;
}
