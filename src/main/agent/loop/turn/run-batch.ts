// The last phase of a turn: runs the steps, tells the model what came of them, and saves the run's place.
import { HANDOFF_LINE } from '../../../../shared/jobs/wait-estimate.ts';
import { said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { compact, compactDue, KEEP_RECENT_TURNS } from '../../reasoning/history/compact.ts';
import { toolsNamed } from '../../tools/prompt/catalogue.ts';
import { namesOf } from '../../tools/prompt/tool-index.ts';
import { ownTool } from '../../tools/registry.ts';
import { joinNotes, publish, shortId, tellModel } from '../channels.ts';
import { CANCELLED, endedBy, type Flow, NEXT_TURN } from '../flow.ts';
import { keptDuring, saveCheckpoint } from '../keeping.ts';
import { describeNow, planTools } from '../prompt/tool-details.ts';
import type { RunSession } from '../session.ts';
import { afterBatch, type FinishedBatch } from '../slots.ts';
import { planText, stepFacts } from '../standing.ts';
import { runSteps, type StepBatchResult } from '../steps/run-steps.ts';
import { imageBytes } from './ask-model.ts';
import { heardUser } from './hear-user.ts';
import { measureProgress } from './measure-progress.ts';
import type { Turn } from './turn.ts';

const log = logger('agent');

function noteDescribed({ model }: RunSession, { outcomes }: StepBatchResult): void {
  for (const { call, ok } of outcomes) {
    if (ok && call.tool === 'tools.describe')
      for (const name of toolsNamed(namesOf(call.args))) model.described.add(name);
  }
}

/** The notes that other features add to the observation. */
function afterBatchNotes(run: RunSession, batch: FinishedBatch): string[] {
  const notes: string[] = [];
  for (const step of afterBatch.filled()) {
    const note = step(run, batch);
    if (note) notes.push(note);
    if (run.handoff) break;
  }
  return notes;
}

export async function runBatch(run: RunSession, turn: Turn): Promise<Flow> {
  const calls = turn.action.steps;
  publish(run, { phase: 'acting' });
  const batch = await keptDuring(
    run,
    runSteps(run, calls, () => heardUser(run)),
  );
  noteDescribed(run, batch);
  Object.assign(turn.metrics, batch.times, { imageBytes: imageBytes([batch.observation]) });

  const added = afterBatchNotes(run, { calls, steps: batch.steps });
  if (run.handoff) {
    log.info(`handed off to background job ${shortId(run.handoff.jobId)} — the run ends here`);
    return endedBy(said(HANDOFF_LINE));
  }

  const { sendEdit, offPlan, outOfScope, todo } = turn.notes;
  const failedTools = batch.steps.filter(({ ok }) => !ok).map(({ tool }) => tool);
  const opened = batch.steps.flatMap(({ ok, tool }) => (ok ? (ownTool(tool)?.leadsTo ?? []) : []));
  const details = describeNow(run, [...failedTools, ...planTools(run), ...toolsNamed(opened)]);
  const text = joinNotes([batch.observation.text, sendEdit, offPlan, outOfScope, todo, ...added, details]);
  run.turns.push({ ...batch.observation, text });
  if (batch.openedTab) publish(run, { tab: batch.openedTab });

  measureProgress(run, turn, batch);
  if (run.task.signal.aborted) return CANCELLED;
  saveCheckpoint(run);

  const longNote = joinNotes([run.longNote, run.long?.afterTurn(turn.number, run.todo, stepFacts(run))]);
  run.longNote = '';
  if (longNote) tellModel(run, longNote);
  compactIfDue(run);
  return NEXT_TURN;
}

function compactIfDue(run: RunSession): void {
  const { model, turns } = run;
  const added = turns.length - model.turnsAtCompaction;
  const afterCheckpoint = model.compactSoon && added > KEEP_RECENT_TURNS;
  if (!afterCheckpoint && !compactDue(model.lastPromptTokens, model.firstPromptTokens, added)) return;

  compact(turns, run.steps, run.notes, {
    keepRecent: KEEP_RECENT_TURNS,
    task: run.task.task,
    todo: run.todo,
    records: run.history,
    plan: planText(run),
  });
  log.info(`compacted at ${model.lastPromptTokens} tokens`);
  model.turnsAtCompaction = turns.length;
  model.compactSoon = false;
  model.justCompacted = true;
  model.lastPromptTokens = 0;

  // The details of the tools went with the turns that carried them.
  model.described = new Set();
  const details = describeNow(run, planTools(run));
  if (details) tellModel(run, details);
}
