// A finished run as it is stored and listed.
import type { Said } from '../language/said.ts';
import type { RunStep, RunUsage } from './run.ts';
import type { RunBounds } from './safety/run-bounds.ts';

/** With what the run was held to, for whatever carries it on. */
export interface RunRow extends RunBounds {
  id: string;
  /** The routine that the run belonged to. */
  taskId: string | null;
  /** All that happened is that the routine was saved from a sentence, or offered to be. */
  onlySaved?: true;
  task: string;
  /** ISO 8601. */
  startedAt: string;
  ms: number;
  ok: boolean;
  result: string;
  /** The same as a page translates it, where Dorvane itself speaks in it. */
  closing?: Said;
  /** The choices that came with the question that it ended on. */
  options?: string[];
  /** Empty once stored: what a run did is not kept on disk. */
  steps: RunStep[];
  /** Zeroed once stored. */
  usage: RunUsage;
  outcome?: string;
  outcomeLabel?: string;
  startedBy?: string;
  conversation?: string;
  savedMs: number;
}

/** Whether a routine ran, which it has not where somebody only asked for it. */
export function isRoutineRun({ taskId, onlySaved }: Pick<RunRow, 'taskId' | 'onlySaved'>): boolean {
  return taskId !== null && !onlySaved;
}

/** What a run's ending is called where the person ended it, by a no or by Stop. */
export function endedByPerson({
  outcome,
  outcomeLabel,
}: Pick<RunRow, 'outcome' | 'outcomeLabel'>): string | undefined {
  return outcome === 'stopped' ? outcomeLabel : undefined;
}

/** The id of its first run stands for a conversation. */
export function conversationOf({ id, conversation }: Pick<RunRow, 'id' | 'conversation'>): string {
  return conversation ?? id;
}

/** A run that has just ended, with its steps and usage. */
export type FinishedRun = Omit<RunRow, 'savedMs'> & { savedMs?: number };
