// What a run keeps outside its conversation: its checkpoint and, when it goes long, its ledger.
import { logger } from '../../core/log/logger.ts';
import { withoutDetail } from '../reasoning/history/records.ts';
import { joinNotes, shortId } from './channels.ts';
import { describeNow } from './prompt/tool-details.ts';
import type { RunSession } from './session.ts';
import { spentSoFar, stepFacts, workingMs } from './standing.ts';

const log = logger('agent');

const LONG_WORK_MS = 1000;

export const LEDGER_TOOLS: readonly string[] = ['task.note', 'task.split'];

export function saveCheckpoint(run: RunSession): void {
  const { id, task, taskId, unattended, checkpoints } = run.task;
  const { approval, askFirst, mode, scopes, sendsTo, wordsGrantNothing } = run.task;
  checkpoints?.save({
    id,
    task,
    taskId,
    startedAt: run.startedAt,
    updatedAt: Date.now(),
    unattended,
    approval,
    askFirst,
    mode,
    scopes,
    sendsTo,
    wordsGrantNothing,
    turns: run.turns,
    todo: run.todo,
    steps: run.steps,
    notes: run.notes,
    heard: run.heard,
    waiting: run.task.messagesWaiting(),
    memory: run.briefing.memory,
    dollars: spentSoFar(run),
    workingMs: workingMs(run),
    goal: run.goal,
    history: withoutDetail(run.history),
  });
}

/** A remark must not be lost with the program, either. Before the first turn there is no place to go on from. */
export function keepRemarks(run: RunSession): void {
  run.task.onMessage(() => run.turns.length > 0 && saveCheckpoint(run));
}

/**
 * Keeps the run's place also when `work` takes long, as the program may end meanwhile. A long task keeps its own, and
 * would be offered twice.
 */
export async function keptDuring<T>(run: RunSession, work: Promise<T>): Promise<T> {
  const timer = setTimeout(() => run.long || saveCheckpoint(run), LONG_WORK_MS);
  try {
    return await work;
  } finally {
    clearTimeout(timer);
  }
}

/** Attaches a ledger and gives its opening note. Empty when the run has one already, or may not have one. */
export function goLong(run: RunSession): string {
  const setup = run.task.long;
  if (run.long || !setup) return '';
  run.long = setup.startLongRun({ task: run.task, steps: () => stepFacts(run), todo: () => run.todo });
  const reason = setup.carried ? 'continuing a job' : 'its plan, or its length';
  log.info(`long task (${reason}) — TASK.md for job ${shortId(run.long.ledger.id)}`);
  return joinNotes([run.long.openingNote(), describeNow(run, LEDGER_TOOLS)]);
}
