// The progress view: what the product API knows, merged with what this computer knows.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  isRecord,
  type UnknownRecord,
} from '../basics/records.ts';
import { bareActiveDay, unpackDay, type DayCounts, type PackedDay } from './day-rows.ts';
import { isDay } from './days.ts';
import { mergeGoals, readGoalEntries, type GoalEntry } from './play/goals.ts';
import { play } from './play/play.ts';
import type { PlayFacts, PlayState, Streak } from './play/state.ts';

interface Milestone {
  id: string;
  at: number;
}

type DatedStreak = Streak & { today: string };

/** The answer of the progress request, as a server writes it. */
export interface ServerGrowState {
  streak: Pick<Streak, 'longest'>;
  /** The active days. */
  days: string[];
  play: { rows: PackedDay[]; goals: GoalEntry[]; wagers: string[] };
  milestones: Milestone[];
  next: unknown[];
  emails: boolean;
  /** The features that the user has used. */
  used: string[];
}

/** That answer, read. */
export interface ServerFacts
  extends PlayFacts, Pick<ServerGrowState, 'milestones' | 'next' | 'emails' | 'used'> {
  longest: number;
}

export interface GrowView extends Pick<ServerGrowState, 'milestones' | 'next' | 'emails'> {
  /** `longest` may be the server's. */
  streak: DatedStreak;
  play: PlayState;
  localOnly: boolean;
  fetchedAt: number;
}

export function isServerGrowState(answer: unknown): answer is UnknownRecord {
  return isRecord(answer) && Boolean(answer.streak);
}

export function readServerFacts(answer: unknown): ServerFacts {
  const state = asRecord(answer);
  const { rows, goals, wagers } = asRecord(state.play);
  const counted: DayCounts[] = asList(rows).flatMap((row) => unpackDay(row) ?? []);
  const knownActive = new Set(counted.filter(({ active }) => active).map(({ day }) => day));
  const bare = asStrings(state.days).filter((day) => !knownActive.has(day) && isDay(day));
  return {
    days: [...counted, ...bare.map(bareActiveDay)],
    goals: readGoalEntries(goals),
    wagers: asStrings(wagers),
    longest: asNumber(asRecord(state.streak).longest),
    milestones: asList(state.milestones)
      .map(asRecord)
      .map(({ id, at }) => ({ id: asString(id), at: asNumber(at) })),
    next: asList(state.next),
    emails: state.emails !== false,
    used: asStrings(state.used),
  };
}

export function growView(
  server: ServerFacts | null,
  local: PlayFacts,
  today: string,
  fetchedAt = 0,
): GrowView {
  const { days, goals, wagers, longest, next, milestones, emails } = server ?? readServerFacts(null);
  const state = play({
    days: [...days, ...local.days],
    goals: mergeGoals(goals, local.goals),
    wagers: [...wagers, ...local.wagers],
    today,
  });
  return {
    streak: { ...state.streak, longest: Math.max(longest, state.streak.longest), today },
    play: state,
    next,
    milestones,
    emails,
    localOnly: server === null,
    fetchedAt,
  };
}
