// A ledger's life, and its decisions, questions and checkpoints. Each function changes the record in place.
import type { LedgerQuestion, LongTask } from '../../../../shared/agent/tasks/long-task.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { progressOf, verdictOf } from './progress.ts';
import { oneLine } from './words.ts';

export const MAX_LOG_ENTRIES = 60;
export const ENTRY_CHARS = 300;

const TASK_CHARS = 4000;
const MAX_NOTES = 40;
const CHECKPOINT_NOTE_CHARS = 160;

const entryText = (text: string) => cutText(oneLine(text), ENTRY_CHARS);

export function newLongTask(
  id: string,
  task: string,
  now = Date.now(),
  { life = null, parent = null }: Partial<Pick<LongTask, 'life' | 'parent'>> = {},
): LongTask {
  return {
    version: 2,
    id,
    task: cutText(task, TASK_CHARS),
    life,
    parent,
    createdAt: now,
    updatedAt: now,
    status: 'active',
    runs: [id],
    items: [],
    decisions: [],
    questions: [],
    children: [],
    checkpoints: [],
    selfChecks: [],
    lastCheckTurn: 0,
    lastCheckAt: now,
    turnsUsed: 0,
    workingMs: 0,
  };
}

export function addDecision(ledger: LongTask, decision: string, now = Date.now()): void {
  const text = entryText(decision);
  if (!text || ledger.decisions.some((earlier) => earlier.text === text)) return;
  ledger.decisions = [...ledger.decisions, { at: now, text }].slice(-MAX_NOTES);
  ledger.updatedAt = now;
}

/** Gives the question's number, or -1 when it is empty. */
export function addQuestion(ledger: LongTask, question: string, now = Date.now()): number {
  const text = entryText(question);
  if (!text) return -1;
  const position = ledger.questions.findIndex((earlier) => earlier.text === text);
  if (position >= 0) return position + 1;
  ledger.questions = [...ledger.questions, { at: now, text }].slice(-MAX_NOTES);
  ledger.updatedAt = now;
  return ledger.questions.length;
}

export function answerQuestion(ledger: LongTask, number: number, answer: string, now = Date.now()): boolean {
  const question = ledger.questions[number - 1];
  const text = entryText(answer);
  if (!question || !text) return false;
  question.answer = text;
  question.answeredAt = now;
  ledger.updatedAt = now;
  return true;
}

export function openQuestions({ questions }: LongTask): LedgerQuestion[] {
  return questions.filter(({ answer }) => !answer);
}

export function noteCheckpoint(ledger: LongTask, run: string, note: string, now = Date.now()): void {
  const { done, total } = progressOf(ledger);
  const last = ledger.checkpoints.at(-1);
  if (last?.done === done && last.total === total && last.run === run) {
    last.at = now;
    return;
  }
  const entry = { at: now, run, done, total, note: cutText(oneLine(note), CHECKPOINT_NOTE_CHARS) };
  ledger.checkpoints = [...ledger.checkpoints, entry].slice(-MAX_LOG_ENTRIES);
  ledger.updatedAt = now;
}

export function isCarryable({ status, items }: LongTask): boolean {
  if (status === 'done' || status === 'stopped') return false;
  return items.length === 0 || items.some((item) => verdictOf(item) === 'open');
}

export function markInterrupted(ledger: LongTask, now = Date.now()): void {
  if (ledger.status === 'active') ledger.status = 'interrupted';
  ledger.updatedAt = now;
}

export function joinSession(ledger: LongTask, runId: string, now = Date.now()): void {
  if (!ledger.runs.includes(runId)) ledger.runs.push(runId);
  ledger.status = 'active';
  ledger.lastCheckTurn = 0;
  ledger.lastCheckAt = now;
  ledger.updatedAt = now;
}
