// Whether a batch got the run anywhere, and what the next turn should make of it.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { renderReplan } from '../../reasoning/goal/render.ts';
import { currentObjective, verifyGoal } from '../../reasoning/goal/verdict.ts';
import { noteProgress } from '../../reasoning/limits/circle-watch.ts';
import { batchMadeProgress, READ_ONLY_GRACE } from '../../reasoning/limits/limits.ts';
import { tellModel } from '../channels.ts';
import type { RunSession } from '../session.ts';
import { classifyAction } from '../../safety/action-class.ts';
import { changesOf } from '../reply/plain-words.ts';
import { lastProblem, observesOnly } from '../standing.ts';
import type { StepBatchResult } from '../steps/run-steps.ts';
import type { Turn } from './turn.ts';
import { BAD_ARGS_CODE } from '../../tools/failure.ts';

const succeeded = ({ outcomes }: StepBatchResult, did: (call: ToolCall) => boolean) =>
  outcomes.some(({ call, ok }) => ok && did(call));

function countStall(run: RunSession, { action, todoChanged }: Turn, batch: StepBatchResult): void {
  const { progress } = run;
  const acted = action.steps.some(({ tool, args }) => !observesOnly(tool, args));
  const wrote = succeeded(batch, ({ tool, args }) => {
    return factsOf(tool)?.words === 'written' && !observesOnly(tool, args);
  });
  const advanced = batchMadeProgress(batch.findings, progress.lastObservation, wrote, todoChanged, acted);
  progress.lastObservation = batch.findings;
  progress.readOnlyTurns = advanced || acted ? 0 : progress.readOnlyTurns + 1;
  const stalled = !advanced && (acted || progress.readOnlyTurns > READ_ONLY_GRACE);
  progress.stalledTurns = stalled ? progress.stalledTurns + 1 : 0;
}

function watchCircle(run: RunSession, { todoChanged }: Turn, batch: StepBatchResult): void {
  const missing = verifyGoal(run.goal).missing.length;
  const changedFiles = succeeded(batch, (call) => changesOf(call).length > 0);
  if (todoChanged || changedFiles || missing < run.progress.lastMissing) noteProgress(run.stepMemory.circle);
  run.progress.lastMissing = missing;
}

export function measureProgress(run: RunSession, turn: Turn, batch: StepBatchResult): void {
  countStall(run, turn, batch);
  watchCircle(run, turn, batch);

  const failed = batch.steps.filter(({ ok }) => !ok);
  if (failed.length > 0) run.thinking.signals.stepFailed = true;
  else if (batch.unexpected) run.thinking.signals.unexpected = true;

  // A page that changed calls for nothing: the observation ends with what it shows now. Nor does a look in vain.
  const triedInVain = batch.outcomes.some(({ call, ok }) => !ok && classifyAction(call) !== 'read');
  // A value in the wrong form says nothing against the plan, and the failure tells what is right.
  const wasMisspelt = failed.every(({ errorCode }) => errorCode === BAD_ARGS_CODE);
  if (!triedInVain || wasMisspelt || !currentObjective(run.goal)) return;
  const problem = lastProblem(run);
  tellModel(run, renderReplan(run.goal, 'failure', problem && fillPlaceholders(problem)));
}
