// Splits a long task into parts that run side by side, each with a ledger of its own, and folds their results back.
import type { RunBounds } from '../../../shared/agent/safety/run-bounds.ts';
import type { LedgerItem, LongTask, SubJobRow } from '../../../shared/agent/tasks/long-task.ts';
import { bestEffort } from '../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { addProof, findItem } from './ledger/evidence.ts';
import { itemsThatAre, progressOf } from './ledger/progress.ts';
import { ENTRY_CHARS, newLongTask, openQuestions } from './ledger/record.ts';
import { keyOf, oneLine } from './ledger/words.ts';

const MAX_SUBJOBS = 6;
const MAX_PARALLEL = 3;
const TITLE_CHARS = 120;
const MADE_UP_TITLE_CHARS = 60;
const CONTEXT_CHARS = 500;
const ERROR_CHARS = 120;

export interface SplitPart {
  title: string;
  instruction: string;
  /** The item of the parent's plan that it works on, by number or by words. */
  item?: number | string;
}

export interface SubJob {
  ledger: LongTask;
  part: SplitPart;
}

/** What a part is held to, and stopped by. */
export interface SubJobParent {
  task: string;
  bounds: RunBounds;
  signal: AbortSignal;
}

export interface SubJobResult {
  id: string;
  /** Null when the part never ran. */
  ledger: LongTask | null;
  answer?: string;
  error?: string;
}

function itemKeys({ items }: LongTask): string[] {
  return items.map(({ key, text }) => key || keyOf(text));
}

function subJobTask(parent: LongTask, { instruction }: SplitPart): string {
  const whole = cutText(oneLine(parent.task), CONTEXT_CHARS);
  return `${oneLine(instruction)}\n\nThis is one part of a bigger job; other parts are being done at the same time by other runs, so do only this part. The whole job, for context: "${whole}"`;
}

function splitRefusal(parent: LongTask, parts: readonly SplitPart[]): string | null {
  if (parts.length < 2) return 'give at least two parts; one part is just the job itself';
  if (parts.length > MAX_SUBJOBS) return `at most ${MAX_SUBJOBS} parts`;
  const empty = parts.find(({ instruction }) => !instruction);
  if (empty) return `part "${empty.title}" has no instruction`;
  return parent.parent ? 'a sub-job does not split again' : null;
}

function planSubJob(parent: LongTask, part: SplitPart, id: string, now: number): SubJob {
  const title = part.title || cutText(oneLine(part.instruction), MADE_UP_TITLE_CHARS);
  const item = part.item ? findItem(parent, part.item) : null;
  if (item) item.child = id;
  parent.children.push({
    id,
    title,
    status: 'active',
    verified: 0,
    total: 0,
    ...(item && { item: item.key }),
  });
  const ledger = newLongTask(id, subJobTask(parent, part), now, { life: parent.life, parent: parent.id });
  return { ledger, part: { ...part, title } };
}

/** Enters the sub-jobs in the parent. */
export function planSubJobs(
  parent: LongTask,
  written: readonly SplitPart[],
  newId: () => string,
  now = Date.now(),
): { ok: true; jobs: SubJob[] } | { ok: false; why: string } {
  const parts = written
    .map((part) => ({
      ...part,
      title: cutText(oneLine(part.title), TITLE_CHARS),
      instruction: part.instruction.trim(),
    }))
    .filter(({ title, instruction }) => title || instruction);
  const why = splitRefusal(parent, parts);
  if (why) return { ok: false, why };
  parent.updatedAt = now;
  return { ok: true, jobs: parts.map((part) => planSubJob(parent, part, newId(), now)) };
}

interface RunOptions {
  signal?: AbortSignal;
  onDone?: (result: SubJobResult) => void;
}

/** Never rejects. The results are in the order of the jobs. */
export async function runSubJobs(
  jobs: readonly SubJob[],
  start: (job: SubJob) => Promise<SubJobResult>,
  { signal, onDone }: RunOptions = {},
): Promise<SubJobResult[]> {
  const results: SubJobResult[] = [];
  // One iterator for all workers, so that each job is taken once.
  const waiting = jobs.entries();

  async function runOne(job: SubJob): Promise<SubJobResult> {
    const notRun = (error: string) => ({ id: job.ledger.id, ledger: null, error });
    if (signal?.aborted) return notRun('stopped before it started');
    return Promise.try(start, job).catch((error: unknown) => notRun(errorMessage(error)));
  }

  async function work(): Promise<void> {
    for (const [position, job] of waiting) {
      const result = await runOne(job);
      results[position] = result;
      bestEffort(() => onDone?.(result));
    }
  }

  await Promise.all(Array.from({ length: MAX_PARALLEL }, work));
  return results;
}

function settleItem(item: LedgerItem, { title, status }: SubJobRow, ledger: LongTask, now: number): void {
  const { done, verified, total, line } = progressOf(ledger);
  if (total === 0 || done < total) {
    item.status = 'pending';
    item.note = `sub-job "${title}" ${status}: ${line}`;
    return;
  }
  item.status = 'done';
  item.doneAt = now;
  if (status === 'done') {
    addProof(
      item,
      ...itemsThatAre(ledger, 'verified').map(({ text, proof }) => `${title} › ${text}: ${proof.at(-1)}`),
    );
    delete item.note;
  } else {
    item.proof = [];
    item.note = `sub-job "${title}": ${verified} of ${total} verified`;
  }
}

function passQuestionsUp(parent: LongTask, title: string, ledger: LongTask): void {
  for (const { at, text } of openQuestions(ledger)) {
    if (parent.questions.some((asked) => asked.text === text)) continue;
    parent.questions.push({ at, text: cutText(`(${title}) ${text}`, ENTRY_CHARS) });
  }
}

function mergeSubJob(parent: LongTask, row: SubJobRow, { ledger, error }: SubJobResult, now: number): string {
  if (!ledger) {
    row.status = 'stopped';
    const why = error ? ` (${cutText(oneLine(error), ERROR_CHARS)})` : '';
    return `"${row.title}": no TASK.md came back${why} — not done.`;
  }
  const { verified, total, line } = progressOf(ledger);
  const unfinished = ledger.status === 'stopped' ? 'stopped' : 'partial';
  Object.assign(row, { verified, total, status: total > 0 && verified === total ? 'done' : unfinished });
  const item = row.item ? parent.items[itemKeys(parent).indexOf(row.item)] : undefined;
  if (item) settleItem(item, row, ledger, now);
  passQuestionsUp(parent, row.title, ledger);
  return `"${row.title}": ${row.status} — ${line}.`;
}

/** Where several parts work on one item, a part that is finished does not speak for one that is not. */
function reopenSharedItems({ items }: LongTask, rows: readonly SubJobRow[]): void {
  for (const item of items) {
    const parts = rows.filter((row) => row.item === item.key);
    const behind = parts.find(({ status }) => status !== 'done');
    if (!behind || !parts.some(({ status }) => status === 'done')) continue;
    item.status = 'pending';
    item.proof = [];
    item.note = `sub-job "${behind.title}" ${behind.status}: ${behind.verified} of ${behind.total} verified`;
    delete item.doneAt;
  }
}

/** Gives a line for each part. */
export function mergeSubJobs(parent: LongTask, results: readonly SubJobResult[], now = Date.now()): string[] {
  const merged = results.flatMap((result) => {
    const row = parent.children.find(({ id }) => id === result.id);
    return row ? { row, line: mergeSubJob(parent, row, result, now) } : [];
  });
  reopenSharedItems(
    parent,
    merged.map(({ row }) => row),
  );
  for (const item of parent.items) if (item.child && item.status === 'active') item.status = 'pending';
  parent.updatedAt = now;
  return merged.map(({ line }) => line);
}
