// Jobs and automations as the pages see them.
import type { ProofKind } from '../agent/proof.ts';
import type { HandoffWait } from '../agent/run.ts';
import { type Said, said, type Sayable } from '../language/said.ts';
import type { JobBudget, JobSpending } from './budget.ts';

export const JOB_STATUSES = [
  'working',
  'waiting',
  'needs-you',
  'paused',
  'proved',
  'failed',
  'stopped',
] as const;
export type JobStatus = (typeof JOB_STATUSES)[number];

export const MILESTONE_STATUSES = ['todo', 'working', 'waiting', 'needs-you', 'proved', 'failed'] as const;
export type MilestoneStatus = (typeof MILESTONE_STATUSES)[number];

export const QUESTION_KINDS = ['question', 'approval', 'keep-going'] as const;
type QuestionKind = (typeof QUESTION_KINDS)[number];

export type CriterionStatus = 'open' | 'met' | 'blocked';

/** In place of a question's id: every open approval of the job. */
export const ALL_APPROVALS = 'approvals';

export interface CriterionView {
  id: string;
  text: string;
  proof: ProofKind | null;
  status: CriterionStatus;
}

export interface MilestoneView {
  id: string;
  title: string;
  status: MilestoneStatus;
  criteria: CriterionView[];
  dependsOn: string[];
  attempts: number;
  failures: number;
  waitingOn: Said | null;
}

export interface QuestionView {
  id: string;
  milestoneId: string | null;
  kind: QuestionKind;
  text: string;
  /** The same, where it is the program's own question and not the model's. */
  said?: Said;
  detail: string;
  askedAt: number;
}

export interface JobView {
  id: string;
  sentence: string;
  status: JobStatus;
  statusLine: Sayable;
  createdAt: number;
  updatedAt: number;
  criteria: CriterionView[];
  milestones: MilestoneView[];
  budget: JobBudget;
  spent: JobSpending;
  /** The open ones only. */
  questions: QuestionView[];
  resumes: number;
  folder: string;
  wait: HandoffWait | null;
}

export const AUTOMATION_STATUSES = ['proposed', 'accepted', 'paused', 'dismissed'] as const;
export type AutomationStatus = (typeof AUTOMATION_STATUSES)[number];

export interface AutomationView {
  id: string;
  when: Said;
  then: string;
  /** How often the person did it by hand before it was proposed. */
  seen: number;
  status: AutomationStatus;
  by?: 'agent';
}

/** Whether other applications' notifications are being watched. */
export interface WatchView {
  enabled: boolean;
  running: boolean;
  access: string;
  error: string;
}

/** Nothing more runs for it unless the person says so. */
export function hasEnded({ status }: { status: JobStatus }): boolean {
  return status === 'stopped' || status === 'proved' || status === 'failed';
}

/** A job that failed its own proof has no milestone left to run. */
export function hasWorkLeft(job: { status: JobStatus; milestones: { status: MilestoneStatus }[] }): boolean {
  if (job.status === 'failed') return job.milestones.some(({ status }) => status !== 'proved');
  return job.status !== 'proved';
}

export function actionsReadyLine(count: number): Said {
  return count === 1
    ? said('1 action is ready — review')
    : said('{count} actions are ready — review', { count });
}
