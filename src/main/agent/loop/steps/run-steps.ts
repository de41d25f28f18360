// Runs the steps of one reply, one after another, and words the result for the model. After a failure only those still run
// that were read together with the one that failed.
import type { AgentTurn, ToolCall } from '../../../../shared/agent/action.ts';
import type { RunStep } from '../../../../shared/agent/run.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { renderGoal } from '../../reasoning/goal/render.ts';
import { describeStep, stepStatus } from '../../reasoning/reply/step-label.ts';
import { classifyAction } from '../../safety/action-class.ts';
import { type Access, BatchAccess } from '../../tools/sharing/batch-access.ts';
import { FOREGROUND_BUSY, FOREGROUND_LATER } from '../../tools/sharing/screen-desk.ts';
import { joinNotes, publish } from '../channels.ts';
import { saveCheckpoint } from '../keeping.ts';
import type { RunSession } from '../session.ts';
import { languageOf } from '../standing.ts';
import type { Batch } from './batch.ts';
import { settleConditions, takeEvidence } from './evidence.ts';
import { measureFiles } from './look-for-files.ts';
import { execute, prefetchReads } from './execute.ts';
import { refusalOf } from './guards.ts';
import { lookAgain } from './look-again.ts';
import { recordRefusal, recordStep } from './record-step.ts';

const STEP_CANCELLED = 'CANCELLED by the user.';
const named = (calls: readonly ToolCall[]) =>
  calls.map((call) => `${call.tool} (${describeStep(call)})`).join(', ');
const interruptedAt = (left: readonly ToolCall[]) =>
  `STOPPED: the user spoke while you were working. Not run: ${named(left)}. Read what they said and continue from there.`;
/** The user may have said yes to the whole reply, so what was left out must not pass for done. */
const leftOut = (left: readonly ToolCall[]) =>
  `NOT RUN, because the step before did not succeed: ${named(left)}. None of that is done.`;
const NO_ACCESS: Record<Exclude<Access, 'ok'>, string> = {
  cancelled: STEP_CANCELLED,
  later: FOREGROUND_LATER,
  busy: FOREGROUND_BUSY,
};

export interface StepBatchResult extends Pick<Batch, 'outcomes' | 'times' | 'openedTab' | 'unexpected'> {
  observation: AgentTurn;
  /** The observation without its clock, which differs from one turn to the next even when nothing else does. */
  findings: string;
  /** What the batch added to the run's steps. */
  steps: RunStep[];
}

/** What is still run after a failure: the reads of services that started together with the failed one. */
const notHeldUpBy = ({ prefetched }: Batch, failed: ToolCall, left: readonly ToolCall[]) =>
  prefetched.has(failed) ? left.filter((call) => prefetched.has(call)) : [];

/** False ends the batch. */
async function takeStep(batch: Batch, call: ToolCall): Promise<boolean> {
  const { run } = batch;
  const refusal = await refusalOf(run, call);
  if (refusal) {
    recordRefusal(batch, call, refusal);
    return refusal.carryOn === true;
  }

  const status = stepStatus(call, languageOf(run));
  publish(run, { phase: 'acting', status });
  const access = await batch.access.take(call, run.tab.id);
  if (access !== 'ok') {
    batch.lines.push(NO_ACCESS[access]);
    return false;
  }
  if (run.view.status !== status) publish(run, { phase: 'acting', status });

  // Whoever goes on from here after a power cut must know what was sent, and what was being sent.
  const reachesOut = classifyAction(call) === 'outward';
  if (reachesOut) saveCheckpoint(run);
  const done = await execute(batch, call);
  await recordStep(batch, done);
  if (reachesOut) saveCheckpoint(run);
  if (done.result.ok) takeEvidence(batch, done);
  else batch.pendingLook = null;
  // What the tool told of its work is over with it. After a "no" nothing of the step is under way.
  publish(run, run.declinedAfter === run.steps.length ? {} : { status });
  return done.result.ok;
}

async function interruption(
  run: RunSession,
  left: readonly ToolCall[],
  heardUser?: () => Promise<boolean>,
): Promise<string | null> {
  const heard = !run.task.signal.aborted && (await heardUser?.());
  if (run.task.signal.aborted) return STEP_CANCELLED;
  return heard ? interruptedAt(left) : null;
}

function clockLine({ startedAt }: RunSession): string {
  const elapsed = Date.now() - startedAt;
  const minutes = Math.round(elapsed / MINUTE_MS);
  return `OBSERVATION (${minutes >= 1 ? `${minutes} min` : `${Math.round(elapsed / SECOND_MS)}s`} into this task):`;
}

/** Never throws for a tool's failure. `heardUser` is asked before each step; true ends the batch. */
export async function runSteps(
  run: RunSession,
  calls: readonly ToolCall[],
  heardUser?: () => Promise<boolean>,
): Promise<StepBatchResult> {
  const firstStep = run.steps.length;
  const batch: Batch = {
    run,
    calls,
    access: new BatchAccess(run.desk, (patch) => publish(run, patch), calls),
    prefetched: prefetchReads(run, calls),
    lines: [],
    images: [],
    outcomes: [],
    times: { toolMs: 0, waitMs: 0, screenshotMs: 0, screenshots: 0 },
    pendingLook: null,
    openedTab: null,
    unexpected: false,
  };
  try {
    const left = [...calls];
    const dropped: ToolCall[] = [];
    for (let call = left[0]; call; call = left[0]) {
      const stop = await interruption(run, left, heardUser);
      if (stop) batch.lines.push(stop);
      if (stop) break;
      left.shift();
      if (await takeStep(batch, call)) continue;
      const others = notHeldUpBy(batch, call, left);
      dropped.push(...left.filter((other) => !others.includes(other)));
      left.splice(0, Infinity, ...others);
    }
    if (dropped.length > 0) batch.lines.push(leftOut(dropped));
    await lookAgain(batch);
    settleConditions(batch);
  } finally {
    batch.access.release();
  }

  const { lines, images, outcomes, times, openedTab, unexpected } = batch;
  run.waitedMs += times.waitMs;
  measureFiles(run);
  const findings = joinNotes([...lines, renderGoal(run.goal)]);
  const observation: AgentTurn = {
    role: 'user',
    text: `${clockLine(run)}\n${findings}`,
    ...(images.length > 0 && { images }),
  };
  return {
    observation,
    findings,
    steps: run.steps.slice(firstStep),
    outcomes,
    times,
    openedTab,
    unexpected,
  };
}
