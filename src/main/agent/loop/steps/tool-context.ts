// What a tool is given of the run that calls it.
import { randomUUID } from 'node:crypto';
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { type ConfirmCard, saidInPlainSight } from '../../../../shared/agent/confirm-card.ts';
import type { AgentRun } from '../../../../shared/agent/run.ts';
import { approvalRules } from '../../../../shared/agent/safety/approval-levels.ts';
import { boundsToPassOn } from '../../../../shared/agent/safety/run-bounds.ts';
import { decideFileChange } from '../../safety/turn-approval.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { fillPlaceholders, joined, type Sayable } from '../../../../shared/language/said.ts';
import type { FileConfirmRequest } from '../../../core/files/guard.ts';
import type { ToolContext } from '../../tools/tool.ts';
import { publish, showCard } from '../channels.ts';
import { covers, shownOnCard } from '../grants.ts';
import { saveCheckpoint } from '../keeping.ts';
import type { RunSession } from '../session.ts';
import { StepClock } from './step-clock.ts';

type Question = Pick<ConfirmCard, 'confirmLabel'> & Record<'title' | 'detail', Sayable>;

async function askOnCard(run: RunSession, { clock, call }: Step, question: Question): Promise<boolean> {
  saveCheckpoint(run);
  const id = randomUUID();
  // Each question is one of its own, however often the same has been asked before.
  const said = { title: saidInPlainSight(question.title), detail: saidInPlainSight(question.detail) };
  const card = {
    id,
    title: fillPlaceholders(said.title),
    detail: fillPlaceholders(said.detail),
    said,
    confirmLabel: question.confirmLabel,
    automatic: true,
    stepsKey: id,
  };
  const approved = await clock.pausedDuring(() =>
    showCard(run, card, `${call.tool} asks in the middle of its step`),
  );
  // The step itself is still to be recorded.
  if (!approved) run.declinedAfter = run.steps.length + 1;
  return approved;
}

/** For what only the tool can tell in the middle of its step. At the strictest level the step has been asked about. */
async function confirm(run: RunSession, step: Step, question: Question): Promise<boolean> {
  const { level, mode } = run.policy;
  if (step.clock.over || run.task.signal.aborted || mode === 'ask') return false;
  const { cards, strict } = approvalRules(level);
  return !cards || strict || askOnCard(run, step, question);
}

/** Decided by this run's own level, whatever other runs are going on. */
async function confirmFile(run: RunSession, step: Step, request: FileConfirmRequest): Promise<boolean> {
  const { clock, call } = step;
  const { path, detail } = request;
  // The model has been told that this step failed, so it must not change anything after all.
  if (clock.over || run.task.signal.aborted) return false;
  // A card that listed what becomes of a file also stands for the one that its tool would show.
  const listed = shownOnCard(run, call)?.changes ?? [];
  if (listed.some(({ action, path }) => action === request.action && path === request.path)) return true;
  const decision = decideFileChange(request, run.policy, (change) => covers(run, 'change', change));
  if (typeof decision === 'boolean') return decision;
  const isNamed = fillPlaceholders(detail).includes(path);
  return askOnCard(run, step, { ...decision, detail: joined(isNamed ? [detail] : [detail, path], '\n\n') });
}

interface Step {
  clock: StepClock;
  call: ToolCall;
  signal: AbortSignal;
}

/** Without a step the tool may only read: there is nothing to confirm a change with. */
export function toolContext(run: RunSession, step?: Step): ToolContext {
  const { quotes, wordsGrantNothing } = run.task;
  const clock = step?.clock;
  // A tool that has outlived its step must not take the card back from the steps, or the ending, that came after.
  const show = (patch: Partial<AgentRun>) => {
    if (clock && !clock.over && !run.view.confirm) publish(run, patch);
  };
  return {
    signal: eitherSignal(run.task.signal, step?.signal),
    runId: run.task.id,
    task: run.task.task,
    userWords: run.task.userWords,
    // The task itself is what a handed-off job goes by, so quoted words must not give that one leave either.
    bounds: boundsToPassOn({ ...run.task, wordsGrantNothing: wordsGrantNothing || quotes }),
    progress: (status) => show({ phase: 'waiting', status }),
    note: (text) => void run.notes.push(text),
    recall: (id) => run.shelf.get(id) ?? null,
    described: run.model.described,
    cited: run.cited,
    elapsedMs: () => Date.now() - run.startedAt,
    waitUntil: (at, status) =>
      show(
        at === null ? { waitUntil: null } : { phase: 'waiting', waitUntil: at, ...(status && { status }) },
      ),
    confirm: step && ((question) => confirm(run, step, question)),
    confirmFile: step && ((request) => confirmFile(run, step, request)),
  };
}
