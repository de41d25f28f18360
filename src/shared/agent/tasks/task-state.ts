// One piece of agent work in the live list of all of them, and the events that the list sends.
import type { UnknownRecord } from '../../basics/records.ts';
import type { Said } from '../../language/said.ts';
import type { AgentScreenUse } from '../run.ts';

export type TaskSource =
  | 'voice'
  | 'card'
  | 'ask'
  | 'schedule'
  | 'jobs'
  | 'resume'
  | 'subjob'
  | 'code'
  | 'telegram'
  | 'other';
export type TaskPhase = 'working' | 'waiting' | 'asking' | 'confirming' | 'done' | 'failed' | 'stopped';

export interface TaskProgress {
  done: number;
  total: number;
  line: string;
  /** The line as a page translates it. */
  words?: Said;
  etaMs: number | null;
  verified?: number;
}

export interface TaskState {
  id: string;
  source: TaskSource;
  task: string;
  phase: TaskPhase;
  status: string;
  /** The status as a page translates it; null for the model's own words. */
  words?: Said | null;
  startedAt: number;
  /** The number of the last event about this record. */
  seq: number;
  updatedAt: number;
  endedAt?: number;
  question?: string | null;
  options?: string[] | null;
  confirm?: { id: string; title: string; label: string } | null;
  result?: string | null;
  closing?: Said;
  error?: string | null;
  screen?: AgentScreenUse;
  progress?: TaskProgress;
  /** The long task's ledger, and that ledger's parent. */
  longId?: string;
  parentId?: string;
  /** The memory context that the long task belongs to. */
  life?: string;
  conversation?: string;
  /** From whoever announced the work. */
  ref?: UnknownRecord;
  files?: string[];
}

export interface TaskStateEvent {
  seq: number;
  at: number;
  kind: 'created' | 'finished' | 'confirming' | 'asking' | 'progress' | 'updated';
  id: string;
  state: TaskState;
}

export interface TaskEventsSince {
  events: TaskStateEvent[];
  seq: number;
  /** Some events are no longer held: reload the whole list. */
  gap: boolean;
}

export function isFinalPhase(phase: TaskPhase): boolean {
  return phase === 'done' || phase === 'failed' || phase === 'stopped';
}
