// The game, played one day at a time from the first day of use. Nothing of it is stored: it is walked afresh.
import { usedKinds, type DayCounts } from '../day-rows.ts';
import { addDays, daysBetween, mondayOf, WEEK_DAYS, weekOf } from '../days.ts';
import { achieved, ACHIEVEMENTS, type AchievementId, type Totals } from './achievements.ts';
import {
  dailyChallenge,
  dailyValue,
  isInReach,
  weeklyChallenges,
  weeklyValue,
  type UsedDay,
  type WeeklyChallenge,
  type WeekProgress,
} from './challenges.ts';
import { goalOn, GOALS, type GoalEntry } from './goals.ts';
import { levelStart, levelStepOn } from './levels.ts';
import {
  CHEST_XP,
  FIRST_USE_XP,
  FREEZE_EVERY_LEVELS,
  FREEZE_OVERFLOW_XP,
  MAX_FREEZES,
  START_FREEZES,
  WAGER_DAYS,
  WAGER_STAKE,
  WAGER_WIN,
  type Award,
  type PlayState,
  type Streak,
  type Wager,
} from './state.ts';

const SHORTEST_MOURNED_STREAK = 2;

interface Week extends WeekProgress {
  monday: string;
  nextMonday: string;
  /** Given out on its first day with a goal. */
  challenges: WeeklyChallenge[];
  /** The day on which each challenge was done, by its id. */
  doneOn: Map<string, string>;
  currentRow: number;
  lastDictationDay: string | null;
}

function weekAround(day: string): Week {
  const monday = mondayOf(day);
  return {
    monday,
    nextMonday: addDays(monday, WEEK_DAYS),
    challenges: [],
    doneOn: new Map(),
    activeDays: 0,
    goalDays: 0,
    agentDone: 0,
    words: 0,
    dictationRow: 0,
    features: {},
    currentRow: 0,
    lastDictationDay: null,
  };
}

export class Walk {
  streak = 0;
  longest = 0;
  freezes = START_FREEZES;
  frozen: string[] = [];
  lastActive: string | null = null;
  lost: Streak['lost'] = null;
  xp = 0;
  level = 1;
  wager: Wager | null = null;
  week: Week;
  readonly dayXp = new Map<string, number>();
  readonly awards: Award[] = [];
  readonly levelUps: PlayState['levelUps'] = [];
  readonly tierUps: PlayState['tierUps'] = [];
  readonly totals: Totals = {
    dictations: 0,
    words: 0,
    savedMs: 0,
    agent: 0,
    agentDone: 0,
    activeDays: 0,
    goalDays: 0,
    challenges: 0,
    explored: 0,
  };

  readonly #goals: readonly GoalEntry[];
  readonly #firsts: Record<string, string>;
  readonly #tiers = new Map<AchievementId, number>();
  /** Freezes spent since the last active day. */
  #spentInGap = 0;

  constructor(firstDay: string, goals: readonly GoalEntry[], firsts: Record<string, string>) {
    this.#goals = goals;
    this.#firsts = firsts;
    this.week = weekAround(firstDay);
  }

  canWagerOn(day: string): boolean {
    const isFree = !this.wager || (this.wager.settledOn !== null && this.wager.settledOn < day);
    return isFree && this.freezes >= WAGER_STAKE;
  }

  beginDay(day: string, startsWager: boolean): void {
    if (day >= this.week.nextMonday) this.week = weekAround(day);
    if (this.week.challenges.length === 0 && goalOn(this.#goals, day)) this.#giveChallenges(day);
    if (!startsWager || !this.canWagerOn(day)) return;
    this.freezes -= WAGER_STAKE;
    this.wager = {
      start: day,
      end: addDays(day, WAGER_DAYS - 1),
      done: 0,
      status: 'running',
      settledOn: null,
    };
  }

  missDay(day: string): void {
    if (this.wager?.status === 'running') this.wager = { ...this.wager, status: 'lost', settledOn: day };
    if (this.streak === 0) return;
    if (this.freezes > 0) {
      this.freezes--;
      this.#spentInGap++;
      this.frozen.push(day);
      return;
    }
    if (this.streak >= SHORTEST_MOURNED_STREAK) this.lost = { length: this.streak, day };
    // They did not save the streak, so they come back.
    this.freezes += this.#spentInGap;
    this.#spentInGap = 0;
    this.streak = 0;
    this.frozen = [];
  }

  useDay(row: DayCounts): void {
    this.#extendStreak(row);
    const dayXp = this.#earnXp(row);
    this.#advanceWeek(row);
    const goal = goalOn(this.#goals, row.day);
    if (goal) {
      if (dayXp >= GOALS[goal]) this.#openChest(row.day);
      this.#completeChallenges(row);
    }
    this.#advanceWager(row.day);
    this.#climbLevels(row.day);
    this.#climbTiers(row.day);
  }

  #giveChallenges(today: string): void {
    const soFar = weekOf(today).map((day): UsedDay => {
      return { day, state: this.dayXp.has(day) ? 'active' : 'missed', goal: false };
    });
    this.week.challenges = weeklyChallenges(this.week.monday, this.#firsts, (challenge) =>
      isInReach(challenge, soFar, today),
    );
  }

  #grant(kind: Award['kind'], name: string, day: string, prize: { xp: number; freezes: number }): void {
    const freezes = Math.min(prize.freezes, MAX_FREEZES - this.freezes);
    const xp = prize.xp + (prize.freezes - freezes) * FREEZE_OVERFLOW_XP;
    this.freezes += freezes;
    this.xp += xp;
    this.awards.push({ key: `${kind}:${name}`, day, kind, xp, freezes });
  }

  #extendStreak(row: DayCounts): void {
    this.#spentInGap = 0;
    this.streak++;
    this.longest = Math.max(this.longest, this.streak);
    this.lastActive = row.day;
    this.totals.activeDays++;
    this.totals.dictations += row.dictations;
    this.totals.words += row.words;
    this.totals.savedMs += row.savedMs;
    this.totals.agent += row.agent;
    this.totals.agentDone += row.agentDone;
  }

  #earnXp(row: DayCounts): number {
    const newKinds = usedKinds(row).filter((kind) => this.#firsts[kind] === row.day).length;
    const dayXp = row.xp + newKinds * FIRST_USE_XP;
    this.totals.explored += newKinds;
    this.dayXp.set(row.day, dayXp);
    this.xp += dayXp;
    return dayXp;
  }

  #advanceWeek(row: DayCounts): void {
    const { week } = this;
    week.activeDays++;
    week.agentDone += row.agentDone;
    week.words += row.words;
    for (const [name, uses] of Object.entries(row.features))
      week.features[name] = (week.features[name] ?? 0) + uses;
    if (row.dictations === 0) return;
    const followsOn = week.lastDictationDay !== null && daysBetween(week.lastDictationDay, row.day) === 1;
    week.currentRow = followsOn ? week.currentRow + 1 : 1;
    week.lastDictationDay = row.day;
    week.dictationRow = Math.max(week.dictationRow, week.currentRow);
  }

  #openChest(day: string): void {
    this.totals.goalDays++;
    this.week.goalDays++;
    this.#grant('goal', day, day, this.freezes === 0 ? { xp: 0, freezes: 1 } : { xp: CHEST_XP, freezes: 0 });
  }

  #completeChallenges(row: DayCounts): void {
    const { week } = this;
    const daily = dailyChallenge(row.day);
    if (dailyValue(daily, row) >= daily.target) {
      this.totals.challenges++;
      this.#grant('daily', `${row.day}:${daily.id}`, row.day, daily);
    }
    for (const challenge of week.challenges) {
      if (week.doneOn.has(challenge.id) || weeklyValue(challenge, week) < challenge.target) continue;
      week.doneOn.set(challenge.id, row.day);
      this.totals.challenges++;
      this.#grant('weekly', `${week.monday}:${challenge.id}`, row.day, challenge);
    }
  }

  #advanceWager(day: string): void {
    if (this.wager?.status !== 'running') return;
    this.wager.done++;
    if (this.wager.done < WAGER_DAYS) return;
    this.wager = { ...this.wager, status: 'won', settledOn: day };
    this.#grant('wager', this.wager.start, day, { xp: 0, freezes: WAGER_WIN });
  }

  #climbLevels(day: string): void {
    while (this.xp >= levelStart(this.level + 1, levelStepOn(day))) {
      this.level++;
      this.levelUps.push({ level: this.level, day });
      if (this.level % FREEZE_EVERY_LEVELS === 0)
        this.#grant('level', String(this.level), day, { xp: 0, freezes: 1 });
    }
  }

  #climbTiers(day: string): void {
    for (const { id, measures, tiers } of ACHIEVEMENTS) {
      const value = achieved(measures, this);
      for (let tier = this.#tiers.get(id) ?? 0; value >= (tiers[tier] ?? Infinity); tier++) {
        this.tierUps.push({ id, tier: tier + 1, day });
        this.#tiers.set(id, tier + 1);
      }
    }
  }
}
