// From what was done and chosen to the whole play state. Today is an argument: equal input gives an equal state.
import { sum } from '../../basics/numbers.ts';
import { emptyCounts, type Counts } from '../counts.ts';
import { bareActiveDay, firstUses, mergeDays, usedKinds, usesOf, type DayCounts } from '../day-rows.ts';
import { addDays, isDay, WEEK_DAYS, weekOf } from '../days.ts';
import { achievementStates } from './achievements.ts';
import { dailyChallenge, dailyValue, weeklyValue, type Challenge } from './challenges.ts';
import { goalOn, goalXp, mergeGoals } from './goals.ts';
import { levelOf, levelStepOn } from './levels.ts';
import {
  FIRST_USE_XP,
  type ChallengeView,
  type PlayFacts,
  type PlayState,
  type Streak,
  type WeekDay,
} from './state.ts';
import { Walk } from './walk.ts';

export function play({ today, ...facts }: PlayFacts & { today: string }): PlayState {
  const days = mergeDays(facts.days).filter(({ day }) => day <= today);
  const goals = mergeGoals(facts.goals).filter(({ day }) => day <= today);
  const wagers = new Set(facts.wagers.filter((day) => isDay(day) && day <= today));
  const firsts = firstUses(days);
  const playFrom = goals[0]?.day ?? null;
  const [firstDay = today] = [days[0]?.day ?? today, playFrom ?? today, ...wagers].sort();

  const rows = new Map(days.map((row) => [row.day, row]));
  const walk = new Walk(firstDay, goals, firsts);
  for (let day = firstDay; day <= today; day = addDays(day, 1)) {
    walk.beginDay(day, wagers.has(day));
    const row = rows.get(day);
    if (row?.active) walk.useDay(row);
    else if (day !== today) walk.missDay(day);
  }

  const recentFrom = addDays(today, 1 - WEEK_DAYS);
  const isRecent = ({ day }: { day: string }) => day >= recentFrom;
  const todaysAwards = walk.awards.filter(({ day }) => day === today);
  const chest = todaysAwards.find(({ kind }) => kind === 'goal');
  const todaysXp = walk.dayXp.get(today) ?? 0;
  const goal = goalOn(goals, today);
  return {
    today,
    streak: streakView(walk, today, isRecent),
    xp: { total: walk.xp, today: todaysXp, todayBonus: sum(todaysAwards.map(({ xp }) => xp)) },
    level: levelOf(walk.xp, walk.level, levelStepOn(today)),
    levelUps: walk.levelUps.filter(isRecent),
    goal: {
      id: goal,
      xp: goalXp(goal),
      today: todaysXp,
      reached: chest !== undefined,
      chest: chest ? (chest.freezes > 0 ? 'freeze' : 'xp') : null,
    },
    week: weekView(walk, today, rows),
    challenges: playFrom ? challengeViews(walk, today, rows.get(today)) : { daily: null, weekly: [] },
    wager: walk.wager,
    canWager: walk.canWagerOn(today),
    awards: walk.awards,
    achievements: achievementStates(walk),
    tierUps: walk.tierUps.filter(isRecent),
    totals: walk.totals,
    firsts,
    playFrom,
  };
}

/**
 * Today's XP and goal as `play` gives them, without the walk over years that nothing here depends on; and what the latest
 * use brought of it. `days` hold that use already.
 */
export function todaysGoal(facts: Pick<PlayFacts, 'days' | 'goals'>, today: string, latest = emptyCounts()) {
  const { days, goals } = facts;
  const [row = bareActiveDay(today)] = mergeDays(days.filter(({ day }) => day === today));
  const isNew = (kind: string) => !days.some((other) => other.day < today && usesOf(other, kind) > 0);
  const firsts = usedKinds(row).filter(isNew);
  // It is the first use of its kind when there is no other on this day either.
  const broughtNow = firsts.filter((kind) => usesOf(latest, kind) === usesOf(row, kind));
  return {
    xp: latest.xp + broughtNow.length * FIRST_USE_XP,
    today: row.active ? row.xp + firsts.length * FIRST_USE_XP : 0,
    goal: goalXp(goalOn(mergeGoals(goals), today)),
  };
}

/** The streak of bare active days, with no goals and no wagers. */
export function streakOf(days: readonly string[], today: string): Streak {
  return play({ days: days.map(bareActiveDay), today, goals: [], wagers: [] }).streak;
}

function streakView(walk: Walk, today: string, isRecent: (dated: { day: string }) => boolean): Streak {
  const { streak: current, longest, freezes, frozen, lastActive, lost } = walk;
  const activeToday = lastActive === today;
  return {
    current,
    longest,
    freezes,
    frozen,
    lastActive,
    activeToday,
    atRisk: current > 0 && !activeToday,
    lost: lost && isRecent(lost) && current < lost.length ? lost : null,
  };
}

function weekView(walk: Walk, today: string, rows: ReadonlyMap<string, DayCounts>): WeekDay[] {
  function stateOf(day: string): WeekDay['state'] {
    if (day > today) return 'upcoming';
    if (walk.dayXp.has(day)) return 'active';
    if (walk.frozen.includes(day)) return 'frozen';
    return day === today ? 'today' : 'missed';
  }
  return weekOf(today).map((day) => ({
    day,
    state: stateOf(day),
    goal: walk.awards.some((award) => award.kind === 'goal' && award.day === day),
    xp: walk.dayXp.get(day) ?? 0,
    tasks: rows.get(day)?.agentDone ?? 0,
  }));
}

function challengeView(challenge: Challenge, value: number, doneOn: string | null): ChallengeView {
  return { ...challenge, value: Math.min(value, challenge.target), done: doneOn !== null, doneOn };
}

function challengeViews({ week, awards }: Walk, today: string, counts: Counts = emptyCounts()) {
  const daily = dailyChallenge(today);
  const isDone = awards.some(({ kind, day }) => kind === 'daily' && day === today);
  return {
    daily: challengeView(daily, dailyValue(daily, counts), isDone ? today : null),
    weekly: week.challenges.map((challenge) =>
      challengeView(challenge, weeklyValue(challenge, week), week.doneOn.get(challenge.id) ?? null),
    ),
  };
}
