// All that is uploaded of an agent run: how it ended, counts, timings and failure codes.
import { runStackTags } from '../agent/skills/stack-tags.ts';
import { worksInAccount } from '../agent/tool-facts.ts';
import { asRecord, type UnknownRecord } from '../basics/records.ts';
import { toolFailureRollup, type StepFacts } from './step-failures.ts';

export const RUN_SCHEMA_VERSION = 3;

const RUN_SUMMARY_FIELDS = [
  'outcome',
  'ok',
  'steps',
  'ms',
  'costUsd',
  'startedAt',
  'schemaV',
  'tools',
  'appVersion',
  'cancelled',
  'trigger',
  'skills',
  'loopHits',
  'failedSteps',
  'toolFailures',
] as const;

/** What the summary reads of a finished run's record. */
export interface FinishedRun {
  id: string;
  task: string;
  outcome?: string;
  ok: boolean;
  steps: readonly StepFacts[];
  ms: number;
  usage?: { dollars?: number };
  startedAt: string;
  skillPin?: string | null;
  loopHits?: number;
}

export interface SummaryOptions {
  appVersion: string;
  trigger?: string;
  cancelled?: boolean;
  /** Used when the run has no pin of its own. */
  skills?: string | null;
}

/** Nothing is uploaded of a run that touched one of the user's accounts, not even its counts. */
export function mayArchiveRun(toolNames: readonly string[]): boolean {
  return !toolNames.some(worksInAccount);
}

export function contentFreeRunSummary(summary: unknown): UnknownRecord {
  const given = asRecord(summary);
  return Object.fromEntries(
    RUN_SUMMARY_FIELDS.filter((field) => given[field] !== undefined).map((field) => [field, given[field]]),
  );
}

export function contentFreeRunBody(summary: unknown) {
  return { schema: 'run-summary', v: RUN_SCHEMA_VERSION, summary: contentFreeRunSummary(summary) };
}

export function summariseRun(run: FinishedRun, options: SummaryOptions): UnknownRecord {
  const outcome = run.outcome ?? (run.ok ? 'done' : 'unfinished');
  return contentFreeRunSummary({
    outcome,
    ok: run.ok,
    steps: run.steps.length,
    ms: run.ms,
    costUsd: run.usage?.dollars ?? 0,
    startedAt: run.startedAt,
    schemaV: RUN_SCHEMA_VERSION,
    tools: runStackTags(
      run.task,
      run.steps.map(({ tool }) => tool),
    ),
    appVersion: options.appVersion,
    cancelled: options.cancelled ?? outcome === 'stopped',
    trigger: options.trigger || undefined,
    skills: run.skillPin || options.skills || undefined,
    loopHits: run.loopHits ?? 0,
    failedSteps: run.steps.filter((step) => !step.ok).length,
    toolFailures: toolFailureRollup(run.steps),
  });
}
