// Whether a batch got the run anywhere, and what the next turn should make of it.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { renderReplan } from '../../reasoning/goal/render.ts';
import { currentObjective, verifyGoal } from '../../reasoning/goal/verdict.ts';
import { noteProgress } from '../../reasoning/limits/circle-watch.ts';
import { batchMadeProgress, READ_ONLY_GRACE } from '../../reasoning/limits/limits.ts';
import { tellModel, trace } from '../channels.ts';
import type { RunSession } from '../session.ts';
import { lastProblem, observesOnly } from '../standing.ts';
import type { StepBatchResult } from '../steps/run-steps.ts';
import type { Turn } from './turn.ts';

const WRITES = wordSet('files.write note.write page.type');
const CHANGES_FILES = wordSet('files.write files.move');

function countStall(run: RunSession, { action, todoChanged }: Turn, batch: StepBatchResult): void {
  const { progress } = run;
  const acted = action.steps.some(({ tool, args }) => !observesOnly(tool, args));
  const wrote = batch.steps.some(({ ok, tool }) => ok && WRITES.has(tool));
  const advanced = batchMadeProgress(batch.findings, progress.lastObservation, wrote, todoChanged, acted);
  progress.lastObservation = batch.findings;
  progress.readOnlyTurns = advanced || acted ? 0 : progress.readOnlyTurns + 1;
  const stalled = !advanced && (acted || progress.readOnlyTurns > READ_ONLY_GRACE);
  progress.stalledTurns = stalled ? progress.stalledTurns + 1 : 0;
}

function watchCircle(run: RunSession, { todoChanged }: Turn, { steps }: StepBatchResult): void {
  const missing = verifyGoal(run.goal).missing.length;
  const changedFiles = steps.some(({ ok, tool }) => ok && CHANGES_FILES.has(tool));
  if (todoChanged || changedFiles || missing < run.progress.lastMissing) noteProgress(run.stepMemory.circle);
  run.progress.lastMissing = missing;
}

export function measureProgress(run: RunSession, turn: Turn, batch: StepBatchResult): void {
  countStall(run, turn, batch);
  watchCircle(run, turn, batch);

  const stepFailed = batch.steps.some(({ ok }) => !ok);
  if (stepFailed) run.thinking.signals.stepFailed = true;
  else if (batch.unexpected) run.thinking.signals.unexpected = true;

  // A page that changed calls for nothing: the observation ends with what it shows now.
  if (!stepFailed || !currentObjective(run.goal)) return;
  tellModel(run, renderReplan(run.goal, 'failure', lastProblem(run)));
  trace(run, 'replanned after failure');
}
