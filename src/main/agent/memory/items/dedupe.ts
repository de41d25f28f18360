// From the drafts of an import to review items, without what the user has already decided about.
import { randomUUID } from 'node:crypto';
import {
  sourceForAssistant,
  type Assistant,
  type MemoryItem,
  type MemorySource,
} from '../../../../shared/memory/items.ts';
import type { MemoryDraft } from './drafts.ts';
import { isSameFact } from './store.ts';

const AGREED_CONFIDENCE = 0.95;
/** Two assistants that are both this sure agree. */
const SURE = 0.8;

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

/**
 * What both assistants say becomes one draft.
 * @public Nothing calls it yet
 */
export function mergeSources(
  lists: readonly { assistant: Assistant; drafts: readonly MemoryDraft[] }[],
): SourcedDraft[] {
  const merged: SourcedDraft[] = [];
  for (const { assistant, drafts } of lists) {
    const source = sourceForAssistant(assistant);
    for (const draft of drafts) {
      const known = merged.find((other) => other.source !== source && isSameFact(other, draft));
      if (!known) {
        merged.push({ ...draft, source });
        continue;
      }
      const lower = Math.min(known.confidence, draft.confidence);
      known.source = 'import_both';
      known.confidence = lower >= SURE ? AGREED_CONFIDENCE : lower;
      known.text = draft.text.length > known.text.length ? draft.text : known.text;
      known.sensitive ??= draft.sensitive;
    }
  }
  return merged;
}
