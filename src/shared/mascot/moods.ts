// How the two mascots feel: the user's companion follows the streak, the agent's follows a run.
import { DAY_MS } from '../basics/time.ts';

export const MASCOT_NAME = 'Tiko';
export const AGENT_MASCOT_NAME = 'Ruz';

export const MASCOT_MOODS = [
  'party',
  'proud',
  'happy',
  'calm',
  'waiting',
  'worried',
  'sad',
  'sleepy',
  'focused',
  'asking',
] as const;

export type MascotMood = (typeof MASCOT_MOODS)[number];

const WORRY_FROM_HOUR = 18;
const SLEEPY_AFTER_DAYS = 3;
export const PROUD_FROM_DAYS = 7;
const MISSED_FROM_DAYS = 2;

/** {n} is the number that `moodDays` gives. */
export const MOOD_LINES: Readonly<Record<MascotMood, string>> = {
  party: 'Look at you go! That one was big.',
  proud: "{n} days in a row. I'm so proud of us.",
  happy: 'Today counts. See you tomorrow?',
  calm: "I'm here whenever you want to talk.",
  waiting: "Today isn't counted yet. One dictation is all it takes.",
  worried: "It's getting late… our {n}-day streak ends at midnight.",
  sad: 'Our {n}-day streak ended. I miss you. Start a new one with me?',
  sleepy: "It's so quiet without you. Say something?",
  focused: "On it. I'll tell you what I reach as I go.",
  asking: 'I need you for a second.',
};

export const AGENT_MOOD_LINES = {
  focused: 'Working on it.',
  asking: 'I need your answer to go on.',
  happy: "Done. Here's what I did.",
  party: 'Done, and the files are ready.',
  worried: "I got part of the way. Here's where it stands.",
  sad: "That didn't work. Here's what happened.",
  calm: "Tell me what to do, and I'll do it.",
} as const;

export interface StreakFacts {
  current: number;
  activeToday: boolean;
  atRisk: boolean;
  /** One that is held covers a missed day. */
  freezes?: number;
  lost?: { length: number; day: string } | null;
  /** A day key. */
  lastActive?: string | null;
}

export interface StreakState extends StreakFacts {
  /** The local hour. */
  hour: number;
  today: string;
}

export function mascotMood(state: StreakState): MascotMood {
  if (state.activeToday) return state.current >= PROUD_FROM_DAYS ? 'proud' : 'happy';
  if (state.current > 0 && state.atRisk)
    return state.hour >= WORRY_FROM_HOUR && !state.freezes ? 'worried' : 'waiting';
  if (state.current === 0 && (state.lost?.length ?? 0) >= MISSED_FROM_DAYS) return 'sad';
  const daysAway = state.lastActive ? (Date.parse(state.today) - Date.parse(state.lastActive)) / DAY_MS : 0;
  return Math.round(daysAway) >= SLEEPY_AFTER_DAYS ? 'sleepy' : 'calm';
}

export function moodDays(mood: MascotMood, streak: StreakFacts): number {
  return mood === 'sad' ? (streak.lost?.length ?? 0) : streak.current;
}

export interface RunState {
  phase?: string;
  outcome?: string | null;
  ok?: boolean | null;
  /** How many files the run made. */
  made?: number;
}

const WORKING_PHASES = ['listening', 'preparing', 'thinking', 'acting', 'verifying', 'waiting'];

function impliedOutcome({ phase, ok }: RunState): string {
  if (ok === false) return 'unfinished';
  return ok || phase === 'done' ? 'done' : '';
}

export function agentMood(run: RunState): keyof typeof AGENT_MOOD_LINES {
  const { phase = '', made = 0 } = run;
  const outcome = run.outcome || impliedOutcome(run);
  if (phase === 'confirm' || phase === 'ask' || outcome === 'asked') return 'asking';
  if (WORKING_PHASES.includes(phase)) return 'focused';
  if (phase === 'error') return 'sad';
  if (outcome === 'done' || outcome === 'handed-off') return made > 0 ? 'party' : 'happy';
  return ['partly', 'unfinished', 'limit'].includes(outcome) ? 'worried' : 'calm';
}
