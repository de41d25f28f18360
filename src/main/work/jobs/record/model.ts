// The record of one job: what the engine changes and the folder stores.
import type { CriterionProof, ProofKind } from '../../../../shared/agent/proof.ts';
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import type { BudgetKind, JobBudget, JobSpending } from '../../../../shared/jobs/budget.ts';
import type { Trigger } from '../../../../shared/jobs/trigger.ts';
import type {
  CriterionStatus,
  JobStatus,
  MilestoneStatus,
  QuestionView,
} from '../../../../shared/jobs/views.ts';
import type { Sayable } from '../../../../shared/language/said.ts';
import type { CriterionOrigin, GoalEvidence } from '../../../agent/reasoning/goal/goal.ts';

export interface JobCriterion {
  id: string;
  text: string;
  proof: CriterionProof | null;
  origin: CriterionOrigin;
  status: CriterionStatus;
}

export interface Milestone {
  id: string;
  title: string;
  criteria: JobCriterion[];
  dependsOn: string[];
  status: MilestoneStatus;
  attempts: number;
  failures: number;
  /** Failures since the person last answered about it. */
  sinceAsked: number;
  replans: number;
  waitFor: Trigger | null;
  lastError: string;
}

export interface JobHead {
  id: string;
  sentence: string;
  createdAt: number;
  updatedAt: number;
  status: JobStatus;
  statusLine: Sayable;
  criteria: JobCriterion[];
  milestones: Milestone[];
  budget: JobBudget;
  /** What one "keep going" adds. */
  allowance: JobBudget;
  spent: JobSpending;
  pausedFor: BudgetKind | null;
  /** How often it was picked up again after the program closed in the middle of a milestone. */
  resumes: number;
  /** When a milestone was last proved. */
  checkpointAt: number | null;
  etaKey?: string;
  /** What its runs are held to: the limits of the run that made it. */
  bounds: RunBounds;
  /** Begun in incognito: everything it does stays private, and nothing of it reaches the disk. */
  isPrivate?: boolean;
}

export interface JobQuestion extends QuestionView {
  answer: string | null;
  answeredAt: number | null;
  /** The action that an approval is about. */
  key: string;
}

export interface JobFact {
  /** Null for a fact of the whole job. */
  milestoneId: string | null;
  text: string;
}

export interface Evidence {
  proves: ProofKind;
  needle?: string;
  source: GoalEvidence['source'];
  claim: string;
}

export const ACTION_STATES = ['asked', 'approved', 'declined', 'done', 'failed', 'duplicate'] as const;
export type ActionState = (typeof ACTION_STATES)[number];

/** What an entry of the log says, apart from when and of which milestone. */
export type LogNote =
  | {
      kind: 'run';
      runId: string;
      outcome: string;
      proved: boolean;
      costUsd: number;
      ms: number;
      note: string;
      refs: string[];
    }
  | ({ kind: 'evidence' } & Evidence)
  /** Only an "asked" entry has `detail`, and `to` when the recipient is known. */
  | {
      kind: 'external';
      key: string;
      state: ActionState;
      title: string;
      ref: string;
      detail?: string;
      to?: string;
    }
  | { kind: 'event'; text: string };

/** Never changed once it is in the log. */
export type LogEntry = Readonly<LogNote & { at: number; milestoneId: string | null }>;
export type EntryOf<Kind extends LogEntry['kind']> = Extract<LogEntry, { kind: Kind }>;

export interface JobRecord {
  job: JobHead;
  /** Only ever appended to. */
  log: LogEntry[];
  facts: JobFact[];
  questions: JobQuestion[];
}

export function newMilestone(id: string, title: string): Milestone {
  return {
    id,
    title,
    criteria: [],
    dependsOn: [],
    status: 'todo',
    attempts: 0,
    failures: 0,
    sinceAsked: 0,
    replans: 0,
    waitFor: null,
    lastError: '',
  };
}

export function openQuestions({ questions }: JobRecord): JobQuestion[] {
  return questions.filter(({ answer }) => answer === null);
}

export function openApprovals(record: JobRecord): JobQuestion[] {
  return openQuestions(record).filter(({ kind }) => kind === 'approval');
}

/** What the person has answered to the questions of that milestone's runs. */
export function answersTo({ questions }: JobRecord, milestoneId: string): string[] {
  return questions.flatMap((asked) =>
    asked.kind === 'question' && asked.milestoneId === milestoneId ? (asked.answer ?? []) : [],
  );
}

export function findMilestone({ milestones }: JobHead, id: string | null): Milestone | undefined {
  return milestones.find((milestone) => milestone.id === id);
}

export function depsProved(job: JobHead, { dependsOn }: Milestone): boolean {
  return dependsOn.every((id) => findMilestone(job, id)?.status === 'proved');
}

/** Nothing stands between it and its next run. */
export function isReady(job: JobHead, milestone: Milestone): boolean {
  return milestone.status === 'todo' && !milestone.waitFor && depsProved(job, milestone);
}

/** The waiting milestones that have a trigger, in plan order. */
export function waitsOf({ milestones }: JobHead): { milestoneId: string; trigger: Trigger }[] {
  return milestones.flatMap(({ id, status, waitFor }) =>
    status === 'waiting' && waitFor ? [{ milestoneId: id, trigger: waitFor }] : [],
  );
}

/** Names a milestone to the trigger hub. */
export function ownerKey(jobId: string, milestoneId: string): string {
  return `job:${jobId}/${milestoneId}`;
}

export function parseOwnerKey(owner: string): { jobId: string; milestoneId: string } | null {
  const [, jobId, milestoneId] = /^job:([^/]+)\/(.+)$/.exec(owner) ?? [];
  return jobId && milestoneId ? { jobId, milestoneId } : null;
}
