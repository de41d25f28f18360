// Finding a demo job's run on the agent's desk, and judging how it ended.
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { demoById, isTaskOf } from '../../../../shared/onboarding/demo-jobs.ts';

export interface DemoWatch {
  demoId: string;
  /** The runs that were on the desk before the press. */
  known: ReadonlySet<string>;
  run?: AgentRun;
}

/** The tracked run's last view is kept when it leaves the desk. */
export function followDemo(watch: DemoWatch, runs: readonly AgentRun[]): DemoWatch {
  const { run: tracked, known, demoId } = watch;
  const demo = demoById(demoId);
  const run = runs.find(({ id, task }) =>
    tracked ? id === tracked.id : !known.has(id) && demo !== null && isTaskOf(demo, task),
  );
  if (!run) return watch;
  // A finished run's view carries no steps, and the proof lies in them.
  const steps = run.steps.length > 0 ? run.steps : (tracked?.steps ?? []);
  return { ...watch, run: { ...run, steps } };
}

export type DemoOutcome = 'running' | 'proved' | 'notProved' | 'stopped' | 'failed';

export function demoOutcome(run: AgentRun | undefined): DemoOutcome {
  if (run?.phase === 'error') return run.error?.startsWith('Cancelled.') ? 'stopped' : 'failed';
  if (run?.phase !== 'done') return 'running';
  return run.steps.some(({ proof }) => proof === 'proved') ? 'proved' : 'notProved';
}
