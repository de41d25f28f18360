// The ledger of a long task: its plan, the proof for each item, and what was decided on the way. It outlives its runs.

export const LEDGER_STATUSES = ['active', 'interrupted', 'done', 'partial', 'stopped'] as const;
export const ITEM_STATUSES = ['pending', 'active', 'done', 'skipped', 'failed'] as const;
export const DRIFT_VERDICTS = ['on-track', 'drift', 'stalled'] as const;

type LedgerStatus = (typeof LEDGER_STATUSES)[number];
export type ItemStatus = (typeof ITEM_STATUSES)[number];
export type DriftVerdict = (typeof DRIFT_VERDICTS)[number];

export interface LedgerItem {
  /** Its identity, which a rewording keeps. */
  key: string;
  text: string;
  status: ItemStatus;
  /** Lines of evidence, newest last. */
  proof: string[];
  note?: string;
  startedAt?: number;
  doneAt?: number;
  /** The sub-job that works on it. */
  child?: string;
}

export interface LedgerQuestion {
  at: number;
  text: string;
  answer?: string;
  answeredAt?: number;
}

export interface SubJobRow {
  id: string;
  title: string;
  status: LedgerStatus;
  verified: number;
  total: number;
  /** The key of the item that it works on. */
  item?: string;
}

export interface LongTask {
  version: 2;
  /** That of the run which began it. */
  id: string;
  task: string;
  /** The life context that it belongs to. */
  life: string | null;
  /** Of a sub-job: the ledger that it was split from. */
  parent: string | null;
  createdAt: number;
  updatedAt: number;
  status: LedgerStatus;
  runs: string[];
  items: LedgerItem[];
  decisions: { at: number; text: string }[];
  /** Numbered by their position, from 1. */
  questions: LedgerQuestion[];
  children: SubJobRow[];
  checkpoints: { at: number; run: string; done: number; total: number; note: string }[];
  selfChecks: { at: number; turn: number; verdict: DriftVerdict; done: number }[];
  /** In the current run. */
  lastCheckTurn: number;
  lastCheckAt: number;
  /** By all its runs together. */
  turnsUsed: number;
  workingMs: number;
  report?: string;
}
