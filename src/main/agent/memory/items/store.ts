// The review items: what was imported, told or noticed. What the user has confirmed is among the facts of the memory's
// sections, and every change of it is made there. While incognito is on, every change answers the items as they are.
import { randomUUID } from 'node:crypto';
import {
  type FactInsertResult,
  type ImportRecord,
  type MemoryEvidence,
  type MemoryGroup,
  type MemoryItem,
  type MemoryItemPatch,
  type MemoryStatus,
} from '../../../../shared/memory/items.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { MEMORY_READ_ONLY } from '../read-only.ts';
import { clearTombstone, tombstoneFact, tombstones } from '../facts/agent-facts.ts';
import { memoryDir } from '../folder.ts';
import { backupMemory } from '../sections/backups.ts';
import { editMemory } from '../sections/edit.ts';
import { allDocs, writeDocs } from '../sections/files.ts';
import { factsIn } from '../sections/overview.ts';
import { MIN_FACT_CHARS, sameText } from '../sections/records.ts';
import { removeFact } from '../sections/save.ts';
import { saveMemory } from '../service/save.ts';
import { classify } from '../text/classify.ts';
import { tokenise, wordSet } from '../text/measures.ts';
import { CATEGORY_OF_GROUP, factsOfItem } from './as-facts.ts';
import { factDraft, TYPED_CONFIDENCE, type MemoryDraft } from './drafts.ts';
import { followFacts, restates } from './follow-facts.ts';
import { noteMemoryFile, readMemoryFile, writeMemoryFile } from './memory-file.ts';

const LEARNED_CONFIDENCE = 0.7;
const EVIDENCE_KEPT = 8;
const IMPORTS_KEPT = 20;

type GroupedText = Pick<MemoryItem, 'group' | 'text'>;

export function isSameFact(first: GroupedText, second: GroupedText): boolean {
  return first.group === second.group && restates(first.text, second.text, tokenise);
}

const nowText = () => new Date().toISOString();

/** The confirmed ones are as the memory has them now. */
export function listItems(): MemoryItem[] {
  const file = readMemoryFile();
  const docs = allDocs(memoryDir());
  // While nobody knows what a file holds, nothing is taken for forgotten.
  if (!file.followsFacts || docs.some(({ problem }) => problem)) return file.items;
  const { items } = followFacts(file.items, factsIn(docs));
  if (items === file.items) return file.items;
  noteMemoryFile({ ...file, items: [...items] });
  return [...items];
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
  const wanted = searchFor(query);
  if (wanted.words.length === 0) return [];
  return listItems().filter(({ status, text }) => status !== 'rejected' && wanted.isIn(searchForm(text)));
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

/** What was noticed again adds to an item that the user has yet to decide about, or has rejected. */
function merged(item: MemoryItem, draft: MemoryDraft, evidence: MemoryEvidence): MemoryItem {
  const isLonger = item.status !== 'confirmed' && draft.text.length > item.text.length;
  return {
    ...item,
    text: isLonger ? draft.text : item.text,
    confidence: Math.max(item.confidence, LEARNED_CONFIDENCE),
    sensitiveCategory: item.sensitiveCategory ?? draft.sensitive,
    updatedAt: nowText(),
    evidence: [...item.evidence, evidence].slice(-EVIDENCE_KEPT),
  };
}

function refused(blocked: string | null): FactInsertResult {
  return { items: listItems(), added: null, blocked, sensitive: null, duplicate: false };
}

function toldOf(item: MemoryItem, isNew: boolean, group = item.group): MemoryItem {
  const told: MemoryEvidence = { type: 'told', ref: 'typed' };
  const now = nowText();
  return {
    ...item,
    group,
    source: 'user_told',
    confidence: TYPED_CONFIDENCE,
    updatedAt: now,
    ...(isNew && { createdAt: now, confirmedAt: now }),
    evidence: [...(isNew ? [] : item.evidence), told].slice(-EVIDENCE_KEPT),
  };
}

/** A fact that the user typed or told. It takes the place of what it corrects. */
export function addFact(text: string, group?: MemoryGroup): FactInsertResult {
  if (isIncognito()) return refused(MEMORY_READ_ONLY);
  const { draft, dropped } = factDraft(text, group);
  if (!draft) return refused(dropped?.reason ?? null);
  const category = group && CATEGORY_OF_GROUP[group];
  const known = new Set(listItems().map(({ id }) => id));
  const [saved] = saveMemory([{ text, source: 'typed', category, sensitiveOk: true }]);
  if (!saved || saved.action === 'refused') return refused(saved?.reason ?? null);
  clearTombstone(text);
  const items = listItems().map((item) =>
    sameText(item.text, saved.text) ? toldOf(item, !known.has(item.id), group) : item,
  );
  // The fact is on disk by now, whatever becomes of this.
  noteMemoryFile({ ...readMemoryFile(), items });
  const added = items.find((item) => sameText(item.text, saved.text)) ?? null;
  const duplicate = saved.action !== 'added' || (added !== null && known.has(added.id));
  return { items, added, blocked: null, sensitive: added?.sensitiveCategory ?? null, duplicate };
}

/** Whether the user has said all of it. What says more, or something else, is for them to decide. */
function isKnown(item: MemoryItem, draft: MemoryDraft): boolean {
  if (!isSameFact(item, draft)) return false;
  return item.status !== 'confirmed' || wordSet(draft.text).isSubsetOf(wordSet(item.text));
}

/** A fact that a job or a meeting taught, for the user to confirm. What they had forgotten is not proposed again. */
export function proposeLearnedFact(
  text: string,
  { kind, ref }: { kind: 'job' | 'meeting'; ref: string },
  group?: MemoryGroup,
): FactInsertResult {
  if (isIncognito()) return refused(MEMORY_READ_ONLY);
  const { draft, dropped } = factDraft(text, group);
  if (!draft) return refused(dropped?.reason ?? null);
  if (tombstones().some((forgotten) => restates(forgotten.text, draft.text, tokenise))) return refused(null);
  const evidence = { type: kind, ref };
  const known = listItems().find((item) => isKnown(item, draft));
  const now = nowText();
  const added: MemoryItem = known
    ? merged(known, draft, evidence)
    : {
        id: randomUUID(),
        group: draft.group,
        text: draft.text,
        source: kind === 'job' ? 'learned_job' : 'learned_meeting',
        status: 'pending',
        confidence: LEARNED_CONFIDENCE,
        sensitiveCategory: draft.sensitive,
        createdAt: now,
        updatedAt: now,
        confirmedAt: null,
        evidence: [evidence],
        tags: [],
        hits: 0,
      };
  const items = known ? changeItems((item) => (item === known ? added : item)) : addItems([added]);
  return { items, added, blocked: null, sensitive: added.sensitiveCategory, duplicate: known !== undefined };
}

/** What the user keeps is remembered from now on. */
export function confirmItems(ids: readonly string[]): MemoryItem[] {
  const chosen = listItems().filter(({ id, status }) => status !== 'confirmed' && ids.includes(id));
  if (chosen.length > 0) saveMemory(chosen.flatMap(factsOfItem));
  if (!isIncognito()) for (const { text } of chosen) clearTombstone(text);
  return listItems();
}

function forget(text: string): void {
  removeFact(memoryDir(), text);
  tombstoneFact(text);
}

/** What was rejected stays in the list, so that it is neither proposed nor learned again. */
export function rejectItems(ids: readonly string[]): MemoryItem[] {
  if (isIncognito() || ids.length === 0) return listItems();
  const updatedAt = nowText();
  const chosen = changeItems((item) =>
    ids.includes(item.id) && item.status === 'pending' ? { ...item, status: 'rejected', updatedAt } : item,
  ).filter(({ id }) => ids.includes(id));
  for (const { status, text } of chosen) if (status === 'confirmed') forget(text);
  return listItems();
}

/** Confirms an import's items that were kept, and rejects its others. Without an id, of all that are pending. */
export function resolveReview(
  importId: string | null | undefined,
  keptIds: readonly string[],
): { kept: number; rejected: number } {
  if (isIncognito()) return { kept: 0, rejected: 0 };
  const { kept = [], others = [] } = Object.groupBy(pendingItems(importId), ({ id }) =>
    keptIds.includes(id) ? 'kept' : 'others',
  );
  confirmItems(kept.map(({ id }) => id));
  rejectItems(others.map(({ id }) => id));
  if (importId != null)
    updateImport(importId, { itemsKept: kept.length, status: 'completed', finishedAt: nowText() });
  return { kept: kept.length, rejected: others.length };
}

/** A text that is too short or holds a credential changes nothing. */
export function updateItem(id: string, patch: MemoryItemPatch): MemoryItem[] {
  const { text } = patch;
  const known = listItems().find((item) => item.id === id);
  const isRefused = text !== undefined && (text.trim().length < MIN_FACT_CHARS || classify(text).drop);
  if (!known || isRefused || isIncognito()) return listItems();
  // The item first: it then stands for the corrected fact, however different that reads.
  const { items, ...file } = readMemoryFile();
  const changed = { ...known, ...patch, updatedAt: nowText() };
  writeMemoryFile({ ...file, items: items.map((item) => (item.id === id ? changed : item)) });
  if (text !== undefined && known.status === 'confirmed')
    editMemory(memoryDir(), [{ op: 'edit', fact: known.text, text }], { source: 'typed' });
  return listItems();
}

export function deleteItem(id: string): MemoryItem[] {
  const known = listItems().find((item) => item.id === id);
  if (!known || isIncognito()) return listItems();
  if (known.status === 'confirmed') forget(known.text);
  return writeItems(listItems().filter((item) => item.id !== id));
}

/** All that is known of the user. Also keeps the agent's older facts from being moved in again. */
export function deleteAllMemory(): void {
  if (isIncognito()) return;
  const docs = allDocs(memoryDir()).filter(({ sections }) => sections.length > 0);
  if (docs.length > 0) backupMemory(memoryDir());
  for (const doc of docs) doc.sections = [];
  writeDocs(memoryDir(), docs);
  writeMemoryFile({ version: 1, items: [], imports: [], migratedFacts: true, followsFacts: true });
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
