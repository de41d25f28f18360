// Jobs in unit tests: an engine whose runs the test plays itself, and the real host on the real run loop.
import { afterEach, beforeEach, vi } from 'vitest';
import { JobEngine } from '../../../src/main/work/jobs/engine/engine.ts';
import type {
  EnginePorts,
  MilestoneRequest,
  MilestoneResult,
} from '../../../src/main/work/jobs/engine/ports.ts';
import type { JobHost } from '../../../src/main/work/jobs/host/job-host.ts';
import { jobFolders } from '../../../src/main/work/jobs/host/stores.ts';
import {
  DEFAULT_BUDGET,
  type JobPlan,
  type PlannedMilestone,
} from '../../../src/main/work/jobs/planning/plan.ts';
import { jobHost, registerJobs, startJobs, stopJobs } from '../../../src/main/work/jobs/register.ts';
import { criteriaFor, proofFor } from '../../../src/main/agent/reasoning/goal/criteria.ts';
import { dataPath } from '../../../src/main/core/store/data-folder.ts';
import type { JobBudget } from '../../../src/shared/jobs/budget.ts';
import { fillPlaceholders } from '../../../src/shared/language/said.ts';

const DONE: MilestoneResult = {
  started: true,
  outcome: 'done',
  ok: true,
  result: 'Done.',
  evidence: [],
  artifacts: [],
  costUsd: 0,
  ms: 0,
  error: '',
};

export function planOf(milestones: Partial<PlannedMilestone>[], budget: Partial<JobBudget> = {}): JobPlan {
  return {
    criteria: [],
    milestones: milestones.map((given) => ({
      title: 'Look',
      criteria: [],
      dependsOn: [],
      waitFor: null,
      ...given,
    })),
    budget: { ...DEFAULT_BUDGET, ...budget },
  };
}

interface PlayedRun extends MilestoneRequest {
  /** Resolves when the engine has dealt with the result. */
  end(result?: Partial<MilestoneResult>): Promise<void>;
}

/** On the data folder's real, sealed job folders. */
export function playedEngine(ports: Partial<EnginePorts> = {}) {
  const runs: PlayedRun[] = [];
  const notices: string[] = [];
  const engine = new JobEngine({
    store: jobFolders(dataPath('jobs')),
    runMilestone: (request) =>
      new Promise((resolve) => {
        async function end(result = {}) {
          resolve({ ...DONE, ...result });
          await new Promise(setImmediate);
        }
        runs.push({ ...request, end });
      }),
    replan: async () => null,
    now: Date.now,
    notify: (_record, text) => void notices.push(fillPlaceholders(text)),
    criteriaFor,
    proofFor,
    ...ports,
  });
  function begin(plan: JobPlan, sentence = 'Sort it out') {
    const record = engine.create(sentence, plan, { bounds: {} });
    engine.schedule(record.job.id);
    return { ...record, id: record.job.id };
  }
  return { engine, runs, notices, begin, run: () => runs.at(-1)! };
}

/** Another one, which takes up what the last one left, as after a restart. */
export async function restartedEngine(ports: Partial<EnginePorts> = {}) {
  const played = playedEngine(ports);
  return { ...played, restored: await played.engine.restore() };
}

/** After `useAgent`. */
export function useJobHost(): () => JobHost {
  let unregister = () => {};
  beforeEach(async () => {
    unregister = registerJobs();
    await startJobs();
  });
  afterEach(async () => {
    const { engine, hub } = jobHost()!;
    for (const { owner } of hub.list()) hub.remove(owner);
    for (const { job } of engine.list()) engine.stop(job.id);
    await engine.idle();
    vi.useRealTimers();
    stopJobs();
    unregister();
  });
  return () => jobHost()!;
}
