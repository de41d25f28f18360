// A routine: an instruction that the agent carries out on a schedule, or when asked.
import type { Said } from '../../language/said.ts';
import type { ApprovalLevel } from '../safety/approval-levels.ts';
import type { RunBounds } from '../safety/run-bounds.ts';

export interface Schedule {
  kind: 'manual' | 'interval' | 'daily' | 'weekly' | 'once';
  /** "HH:MM", local. */
  time?: string;
  /** "YYYY-MM-DD", local. */
  date?: string;
  /** 0 is Sunday. */
  days?: number[];
  everyMinutes?: number;
}

export interface RoutineStep {
  id: string;
  text: string;
  lane: 'background' | 'foreground';
  enabled: boolean;
}

export type RunReason = 'schedule' | 'catch-up' | 'retry' | 'now';

/** One finished run in a routine's history. */
export interface RoutineRun {
  /** When it ended, in ISO 8601. */
  at: string;
  ok: boolean;
  result: string;
  /** The same as a page translates it, where Dorvane itself speaks in it. */
  closing?: Said;
  runId?: string;
  /** What its ending is called, where the person ended it. That is no failure. */
  endedAs?: string;
  why: RunReason;
  /** Which retry it was. */
  attempt?: number;
}

export interface Routine {
  id: string;
  name: string;
  instruction: string;
  schedule: Schedule;
  /** Its runs go ahead without anyone watching. */
  unattended: boolean;
  enabled: boolean;
  createdAt: string;
  nextRunAt?: number;
  /** The addresses and domains that its runs may send to. */
  sendsTo?: string[];
  /** The conversation that it came from. */
  origin?: {
    runId: string;
    conversation?: string;
    chatId?: string;
    said: string;
    answer: string;
    /** The person said it themselves, also where the agent put the instruction into words. */
    byPerson?: boolean;
  };
  approvalMode?: ApprovalLevel;
  /** What its runs are held to: the limits of the run that saved it. */
  bounds?: RunBounds;
  steps?: RoutineStep[];
  /** Newest first. */
  history?: RoutineRun[];
  lastRunAt?: string;
  lastOk?: boolean;
  lastResult?: string;
  /** The same as a page translates it, where Dorvane itself speaks in it. */
  lastClosing?: Said;
  retry?: { attempt: number; at: number };
  /** The run that has started and not ended, as far as this file knows. */
  begun?: { why: RunReason; attempt: number; runId?: string };
}

/** As the pages get it. */
export interface ListedRoutine extends Routine {
  /** A run of it is going on. */
  running?: true;
}

/** What a page saves: only the fields that it changes. An `approvalMode` of null leaves it to the settings. */
export type RoutineChange = Pick<Routine, 'id'> &
  Partial<Pick<Routine, 'name' | 'instruction' | 'schedule' | 'unattended' | 'enabled'>> & {
    approvalMode?: ApprovalLevel | null;
  };

/** It was put into words, and the question whether to save it has had no answer. */
export function awaitsYes({ enabled, origin }: Pick<Routine, 'enabled' | 'origin'>): boolean {
  return !enabled && /[?؟]$/.test(origin?.answer ?? '');
}

/** Its one time has passed, so that it runs no more although it is switched on. */
export function isPast({ enabled, schedule, nextRunAt, retry, begun, running }: ListedRoutine): boolean {
  return enabled && schedule.kind === 'once' && nextRunAt === undefined && !retry && !begun && !running;
}
