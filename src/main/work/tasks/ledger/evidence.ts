// How a run's to-do list becomes the ledger's plan, and its steps the proof of each item.
import type { LedgerItem, LongTask } from '../../../../shared/agent/tasks/long-task.ts';
import type { TodoItem } from '../../../../shared/agent/run.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { StepFact } from '../../../agent/loop/long-run.ts';
import { bestOf, keyOf, sharedWords, wordsOf } from './words.ts';

const MAX_PROOF_PER_ITEM = 4;

const EVIDENCE_CHARS = 240;
const SKIP_NOTE_CHARS = 200;
const MIN_ITEM_MATCH = 0.5;
const POSITION = /^\s*#?(\d{1,3})\s*$/;

export function addProof(item: LedgerItem, ...lines: string[]): void {
  item.proof = [...item.proof, ...lines].slice(-MAX_PROOF_PER_ITEM);
}

function evidenceLine({ index, tool }: StepFact, shown: string): string {
  return cutText(`${index ? `step ${index}, ` : ''}${tool}: ${shown}`, EVIDENCE_CHARS);
}

function evidenceOf(step: StepFact): string | null {
  const { ok, evidence, proof, summary } = step;
  if (!ok) return null;
  if (evidence) return evidenceLine(step, evidence);
  return proof === 'proved' || proof === 'changed' ? evidenceLine(step, `${summary} (${proof})`) : null;
}

/** The item that the entry at `position` stands for; a new one when there is none. */
function itemFor({ items }: LongTask, keys: readonly string[], key: string, position: number): LedgerItem {
  const known = items.find((item) => item.key === key);
  if (known) return known;
  const reworded = items.length === keys.length ? items[position] : undefined;
  if (reworded && reworded.status !== 'done' && !keys.includes(reworded.key)) return reworded;
  const item: LedgerItem = { key, text: '', status: 'pending', proof: [] };
  items.push(item);
  return item;
}

/** True when the entry has just been ticked. */
function follow(item: LedgerItem, { text, done, skipped }: TodoItem, now: number): boolean {
  item.text = text;
  if (done && item.status !== 'done') {
    item.status = 'done';
    item.doneAt = now;
    return true;
  }
  if (!done && skipped && item.status !== 'skipped') {
    item.status = 'skipped';
    item.note = cutText(skipped, SKIP_NOTE_CHARS);
  } else if (!done && !skipped && item.status === 'done' && !item.child) {
    item.status = 'pending';
    delete item.doneAt;
  }
  return false;
}

/** To the items that have most words in common with the line; to all of them when none has any. */
function handOut(line: string, ticked: readonly LedgerItem[]): void {
  const best = Math.max(...ticked.map(({ text }) => sharedWords(line, text)));
  for (const item of ticked) if (sharedWords(line, item.text) === best) addProof(item, line);
}

function chooseActive({ items }: LongTask, now: number): void {
  for (const item of items) if (item.status === 'active') item.status = 'pending';
  const next = items.find(({ status, child }) => status === 'pending' && !child);
  if (!next) return;
  next.status = 'active';
  next.startedAt ??= now;
}

/** Gives the items that have just been ticked. `pool` is the run's evidence that still waits for a tick. */
export function syncLedger(
  ledger: LongTask,
  todo: readonly TodoItem[],
  freshSteps: readonly StepFact[],
  now: number,
  pool: Set<string>,
): LedgerItem[] {
  for (const line of freshSteps.map(evidenceOf)) if (line) pool.add(line);

  const keys = todo.map(({ text }) => keyOf(text));
  const ticked: LedgerItem[] = [];
  // A rewording keeps its old key, so once it is done it can only be found again by its text.
  const byText = new Map(ledger.items.map((item) => [keyOf(item.text), item]));
  for (const [position, entry] of todo.entries()) {
    const key = keyOf(entry.text);
    if (!key) continue;
    const item = byText.get(key) ?? itemFor(ledger, keys, key, position);
    if (follow(item, entry, now)) ticked.push(item);
  }
  if (ticked.length > 0) {
    for (const line of pool) handOut(line, ticked);
    pool.clear();
  }
  chooseActive(ledger, now);
  ledger.updatedAt = now;
  return ticked;
}

/** By its number (3, "3", "#3") or by its words. */
export function findItem({ items }: LongTask, reference: number | string): LedgerItem | null {
  const text = String(reference);
  const key = keyOf(text);
  const found = items[Number(POSITION.exec(text)?.[1]) - 1] ?? items.find((item) => item.key === key);
  const wanted = wordsOf(text).size;
  if (found || wanted === 0) return found ?? null;
  return bestOf(items, (item) => sharedWords(text, item.text) / wanted, MIN_ITEM_MATCH);
}

/** Leaves the item's status alone: proof on an open item counts once it is ticked. */
export function attachEvidence(
  ledger: LongTask,
  reference: number | string,
  step: StepFact | null,
  onlyReads: boolean,
  now = Date.now(),
): { ok: true; item: LedgerItem } | { ok: false; why: string } {
  const item = findItem(ledger, reference);
  if (!item) return { ok: false, why: 'no item of the plan matches that; give its number' };
  if (!step) return { ok: false, why: 'there is no such step in this run' };
  if (!step.ok) return { ok: false, why: 'that step failed, so it proves nothing' };
  const line = evidenceOf(step) ?? (onlyReads && evidenceLine(step, `${step.summary} (read back)`));
  if (!line)
    return {
      ok: false,
      why: 'that step neither read anything back nor showed a change, so it proves nothing',
    };
  if (!item.proof.includes(line)) addProof(item, line);
  ledger.updatedAt = now;
  return { ok: true, item };
}
