// From the drafts of an import to review items, without what the user has already decided about.
import { randomUUID } from 'node:crypto';
import type { MemoryItem, MemorySource } from '../../../../shared/memory/items.ts';
import type { MemoryDraft } from './drafts.ts';
import { isSameFact } from './store.ts';

export type SourcedDraft = MemoryDraft & { source: MemorySource };

export function draftsToItems(
  drafts: readonly SourcedDraft[],
  importId: string,
  now = () => new Date().toISOString(),
  newId: () => string = randomUUID,
): MemoryItem[] {
  const stamp = now();
  return drafts.map(({ group, text, source, confidence, sensitive }) => ({
    id: newId(),
    group,
    text,
    source,
    status: 'pending',
    confidence,
    sensitiveCategory: sensitive,
    createdAt: stamp,
    updatedAt: stamp,
    confirmedAt: null,
    evidence: [{ type: 'import', ref: importId }],
    tags: [],
    hits: 0,
  }));
}

export function withoutKnown<Draft extends MemoryDraft>(
  drafts: readonly Draft[],
  items: readonly MemoryItem[],
): Draft[] {
  const decided = items.filter(({ status }) => status !== 'pending');
  return drafts.filter((draft) => !decided.some((item) => isSameFact(item, draft)));
}
