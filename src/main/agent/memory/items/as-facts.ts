// A review item as facts for the memory's sections, and a fact of theirs as an item.
import { randomUUID } from 'node:crypto';
import { asRecord, isRecord } from '../../../../shared/basics/records.ts';
import type { MemoryCategory } from '../../../../shared/memory/categories.ts';
import {
  isMemoryGroup,
  isMemorySource,
  type MemoryEvidence,
  type MemoryGroup,
  type MemoryItem,
  type MemorySource,
} from '../../../../shared/memory/items.ts';
import { learnedSource, type ListedMemoryFact } from '../sections/overview.ts';
import type { MemoryFactInput } from '../sections/save.ts';
import { classify } from '../text/classify.ts';
import { guessGroup, TYPED_CONFIDENCE } from './drafts.ts';

export const CATEGORY_OF_GROUP: Readonly<Record<MemoryGroup, MemoryCategory>> = {
  you: 'profile',
  projects: 'projects',
  people: 'people',
  vocabulary: 'preferences',
  sites: 'tools',
  preferences: 'preferences',
  phrases: 'preferences',
  routines: 'business',
};

/** A fact from both assistants lists them both. */
const PROVENANCE_OF_SOURCE: Readonly<Record<MemorySource, readonly string[]>> = {
  import_chatgpt: ['import:chatgpt'],
  import_claude: ['import:claude'],
  import_both: ['import:chatgpt', 'import:claude'],
  user_told: ['dictation'],
  learned_job: ['learned'],
  learned_meeting: ['learned'],
  file_import: ['import:file'],
};

/** One for each source. None for what is no item with a text. */
export function factsOfItem(item: unknown): MemoryFactInput[] {
  const { text, group, source } = asRecord(item);
  if (!isRecord(item) || typeof text !== 'string') return [];
  const category = isMemoryGroup(group) ? CATEGORY_OF_GROUP[group] : undefined;
  const sources = PROVENANCE_OF_SOURCE[isMemorySource(source) ? source : 'user_told'];
  return sources.map((provenance) => ({ text, source: provenance, category, sensitiveOk: true }));
}

function sourceOf(provenances: readonly string[]): MemorySource {
  const [chatgpt, claude] = ['import:chatgpt', 'import:claude'].map((name) => provenances.includes(name));
  if (chatgpt && claude) return 'import_both';
  if (chatgpt) return 'import_chatgpt';
  if (claude) return 'import_claude';
  if (provenances.includes('import:file')) return 'file_import';
  return learnedSource(provenances) ? 'learned_job' : 'user_told';
}

function evidenceOf(provenance: string): MemoryEvidence {
  const [origin, ref] = provenance.split(':', 2);
  if (origin === 'import') return { type: 'import', ref: ref ?? '' };
  return ref ? { type: 'job', ref } : { type: 'told', ref: provenance };
}

/** For a fact that no item stands for yet. */
export function itemOfFact({ text, sources, at }: ListedMemoryFact): MemoryItem {
  const day = at && `${at}T00:00:00.000Z`;
  return {
    id: randomUUID(),
    group: guessGroup(text),
    text,
    source: sourceOf(sources),
    status: 'confirmed',
    confidence: TYPED_CONFIDENCE,
    sensitiveCategory: classify(text).sensitive,
    createdAt: day,
    updatedAt: day,
    confirmedAt: day || null,
    evidence: sources.map(evidenceOf),
    tags: [],
    hits: 0,
  };
}
