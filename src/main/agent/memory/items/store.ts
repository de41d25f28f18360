// The review items: facts that were imported, told or learned, until the user confirms or rejects them. While
// incognito is on, every change answers the items as they are.
import { randomUUID } from 'node:crypto';
import {
  type FactInsertResult,
  type ImportRecord,
  type MemoryEvidence,
  type MemoryGroup,
  type MemoryItem,
  type MemoryItemPatch,
  type MemorySource,
  type MemoryStatus,
} from '../../../../shared/memory/items.ts';
import { normalizeArabic } from '../../../../shared/language/arabic.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { bothHold } from '../sections/both-hold.ts';
import { classify } from '../text/classify.ts';
import { similarity, tokenise } from '../text/measures.ts';
import { factDraft, TYPED_CONFIDENCE, type MemoryDraft } from './drafts.ts';
import { readMemoryFile, writeMemoryFile } from './memory-file.ts';

/** From here on, two facts are worded as one. */
export const SAME_FACT = 0.6;
const LEARNED_CONFIDENCE = 0.7;
const EVIDENCE_KEPT = 8;
const IMPORTS_KEPT = 20;

type GroupedText = Pick<MemoryItem, 'group' | 'text'>;

export function isSameFact(first: GroupedText, second: GroupedText): boolean {
  return (
    first.group === second.group &&
    similarity(first.text, second.text) >= SAME_FACT &&
    !bothHold(first.text, second.text, tokenise)
  );
}

const nowText = () => new Date().toISOString();

export function listItems(): MemoryItem[] {
  return readMemoryFile().items;
}

const withStatus = (status: unknown) => listItems().filter((item) => item.status === status);

export function confirmedItems(): MemoryItem[] {
  return withStatus('confirmed');
}

/** All of them, or those of one import. */
export function pendingItems(importId?: string | null): MemoryItem[] {
  const pending = withStatus('pending');
  if (importId == null) return pending;
  return pending.filter(({ evidence }) =>
    evidence.some(({ type, ref }) => type === 'import' && ref === importId),
  );
}

export function itemsByGroup(status: MemoryStatus = 'confirmed'): Record<MemoryGroup, MemoryItem[]> {
  const items = withStatus(status);
  const of = (wanted: MemoryGroup) => items.filter(({ group }) => group === wanted);
  return {
    you: of('you'),
    projects: of('projects'),
    people: of('people'),
    vocabulary: of('vocabulary'),
    sites: of('sites'),
    preferences: of('preferences'),
    phrases: of('phrases'),
    routines: of('routines'),
  };
}

export function searchItems(query: string): MemoryItem[] {
  const wanted = normalizeArabic(query);
  if (!wanted) return [];
  return listItems().filter(
    ({ status, text }) => status !== 'rejected' && normalizeArabic(text).includes(wanted),
  );
}

function writeItems(items: MemoryItem[]): MemoryItem[] {
  writeMemoryFile({ ...readMemoryFile(), items });
  return listItems();
}

function changeItems(change: (item: MemoryItem) => MemoryItem): MemoryItem[] {
  const items = listItems();
  const changed = items.map(change);
  return changed.some((item, at) => item !== items[at]) ? writeItems(changed) : items;
}

export function addItems(items: readonly MemoryItem[]): MemoryItem[] {
  return items.length === 0 ? listItems() : writeItems([...listItems(), ...items]);
}

/** How a fact came in. */
interface Arrival {
  source: MemorySource;
  status: 'confirmed' | 'pending';
  confidence: number;
  evidence: MemoryEvidence;
}

/** A pending proposal adds to what is known; only the user's own word changes its status and source. */
function merged(item: MemoryItem, draft: MemoryDraft, arrival: Arrival): MemoryItem {
  const now = nowText();
  return {
    ...item,
    text: draft.text.length > item.text.length ? draft.text : item.text,
    ...(arrival.status === 'confirmed' && {
      source: arrival.source,
      status: arrival.status,
      confirmedAt: item.confirmedAt ?? now,
    }),
    confidence: Math.max(item.confidence, arrival.confidence),
    sensitiveCategory: item.sensitiveCategory ?? draft.sensitive,
    updatedAt: now,
    evidence: [...item.evidence, arrival.evidence].slice(-EVIDENCE_KEPT),
  };
}

function newItem({ group, text, sensitive }: MemoryDraft, arrival: Arrival): MemoryItem {
  const { source, status, confidence, evidence } = arrival;
  const now = nowText();
  return {
    id: randomUUID(),
    group,
    text,
    source,
    status,
    confidence,
    sensitiveCategory: sensitive,
    createdAt: now,
    updatedAt: now,
    confirmedAt: status === 'confirmed' ? now : null,
    evidence: [evidence],
    tags: [],
    hits: 0,
  };
}

function insertFact(text: string, group: MemoryGroup | undefined, arrival: Arrival): FactInsertResult {
  const nothing = { items: listItems(), added: null, sensitive: null, duplicate: false };
  if (isIncognito()) return { ...nothing, blocked: 'Memory is read-only in Incognito.' };
  const { draft, dropped } = factDraft(text, group);
  if (!draft) return { ...nothing, blocked: dropped?.reason ?? null };
  const known = listItems().find((item) => isSameFact(item, draft));
  const added = known ? merged(known, draft, arrival) : newItem(draft, arrival);
  const items = known ? changeItems((item) => (item === known ? added : item)) : addItems([added]);
  return { items, added, blocked: null, sensitive: added.sensitiveCategory, duplicate: known !== undefined };
}

/** A fact that the user typed or told. */
export function addFact(text: string, group?: MemoryGroup): FactInsertResult {
  return insertFact(text, group, {
    source: 'user_told',
    status: 'confirmed',
    confidence: TYPED_CONFIDENCE,
    evidence: { type: 'told', ref: 'typed' },
  });
}

/** A fact that a job or a meeting taught, for the user to confirm. */
export function proposeLearnedFact(
  text: string,
  { kind, ref }: { kind: 'job' | 'meeting'; ref: string },
  group?: MemoryGroup,
): FactInsertResult {
  return insertFact(text, group, {
    source: kind === 'job' ? 'learned_job' : 'learned_meeting',
    status: 'pending',
    confidence: LEARNED_CONFIDENCE,
    evidence: { type: kind, ref },
  });
}

function decided(item: MemoryItem, status: 'confirmed' | 'rejected', now: string): MemoryItem {
  return {
    ...item,
    status,
    updatedAt: now,
    confirmedAt: status === 'confirmed' ? (item.confirmedAt ?? now) : null,
  };
}

function decide(ids: readonly string[], status: 'confirmed' | 'rejected'): MemoryItem[] {
  if (ids.length === 0) return listItems();
  const now = nowText();
  return changeItems((item) => (ids.includes(item.id) ? decided(item, status, now) : item));
}

/** @public Nothing calls it yet */
export function confirmItems(ids: readonly string[]): MemoryItem[] {
  return decide(ids, 'confirmed');
}

/** @public Nothing calls it yet */
export function rejectItems(ids: readonly string[]): MemoryItem[] {
  return decide(ids, 'rejected');
}

/** Confirms an import's items that were kept, and rejects its others. Without an id, of all that are pending. */
export function resolveReview(
  importId: string | null | undefined,
  keptIds: readonly string[],
): { kept: number; rejected: number } {
  if (isIncognito()) return { kept: 0, rejected: 0 };
  const pending = new Set(pendingItems(importId));
  const now = nowText();
  const file = readMemoryFile();
  const isKept = ({ id }: MemoryItem) => keptIds.includes(id);
  const kept = [...pending].filter(isKept).length;
  writeMemoryFile({
    ...file,
    items: file.items.map((item) =>
      pending.has(item) ? decided(item, isKept(item) ? 'confirmed' : 'rejected', now) : item,
    ),
    imports: file.imports.map((record) =>
      record.id === importId ? { ...record, itemsKept: kept, status: 'completed', finishedAt: now } : record,
    ),
  });
  return { kept, rejected: pending.size - kept };
}

/** A text that is blank or holds a credential changes nothing. */
export function updateItem(id: string, patch: MemoryItemPatch): MemoryItem[] {
  const { text } = patch;
  if (text !== undefined && (!text.trim() || classify(text).drop)) return listItems();
  return changeItems((item) => (item.id === id ? { ...item, ...patch, updatedAt: nowText() } : item));
}

export function deleteItem(id: string): MemoryItem[] {
  return writeItems(listItems().filter((item) => item.id !== id));
}

/** @public Nothing calls it yet */
export function markUsed(ids: readonly string[]): void {
  if (ids.length > 0)
    changeItems((item) => (ids.includes(item.id) ? { ...item, hits: item.hits + 1 } : item));
}

/** Also keeps the agent's older facts from being moved in again. */
export function deleteAllMemory(): void {
  writeMemoryFile({ version: 1, items: [], imports: [], migratedFacts: true });
}

export function listImports(): ImportRecord[] {
  return readMemoryFile().imports;
}

export function recordImport(record: ImportRecord): ImportRecord {
  const file = readMemoryFile();
  writeMemoryFile({ ...file, imports: [record, ...file.imports].slice(0, IMPORTS_KEPT) });
  return record;
}

export function updateImport(id: string, patch: Partial<ImportRecord>): ImportRecord | null {
  const file = readMemoryFile();
  const known = file.imports.find((record) => record.id === id);
  if (!known) return null;
  const record = { ...known, ...patch };
  writeMemoryFile({ ...file, imports: file.imports.map((other) => (other === known ? record : other)) });
  return record;
}
