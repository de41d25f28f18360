// The memory as a whole: as readable text for the agent, and as a flat list of facts for the pages.
import {
  CATEGORY_TITLES,
  MEMORY_CATEGORIES,
  type MemoryCategory,
} from '../../../../shared/memory/categories.ts';
import { plainWords } from '../../../../shared/text/letters.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { shortHash } from '../../../core/store/digest.ts';
import { allDocs, ensureIndex } from './files.ts';
import type { MemoryIndexEntry } from './index-entries.ts';
import { parseDoc } from './markdown.ts';
import { readSection } from './recall.ts';
import type { MemoryDoc } from './records.ts';

const MIN_CHARS = 500;
const DEFAULT_CHARS = 12_000;

export interface MemoryOverviewResult {
  text: string;
  /** How many of each are shown. */
  sections: number;
  facts: number;
  /** Some sections were left out for length. */
  truncated: boolean;
}

export interface ListedMemoryFact {
  id: string;
  text: string;
  category: MemoryCategory;
  section: string;
  title: string;
  sources: string[];
  at: string;
}

/** Stays the same while the fact's category and words do. */
function factId(category: MemoryCategory, text: string): string {
  return `m-${shortHash(`${category}:${plainWords(text) || text}`, 12)}`;
}

export function learnedSource(sources: readonly string[]): boolean {
  return sources.some((source) => source === 'learned' || source.startsWith('learned:'));
}

/** Newest first. */
export function factsIn(docs: readonly MemoryDoc[]): ListedMemoryFact[] {
  const facts = docs.flatMap(({ category, sections }) =>
    sections.flatMap(({ id, title, facts: own }) =>
      own.map((fact) => ({ id: factId(category, fact.text), ...fact, category, section: id, title })),
    ),
  );
  return facts.toSorted((first, second) => (first.at === second.at ? 0 : first.at > second.at ? -1 : 1));
}

export function listAllFacts(dir: string): ListedMemoryFact[] {
  return factsIn(allDocs(dir));
}

function sectionLines(dir: string, entry: MemoryIndexEntry): { lines: string[]; facts: number } | null {
  const [section] = parseDoc(entry.category, readSection(dir, entry) ?? '').sections;
  if (!section) return null;
  const facts = section.facts.map(({ text }) => `- ${text}`);
  const notes = section.notes.map((note) => `  ${note.trim()}`);
  return { lines: [`## ${section.title}`, ...facts, ...notes], facts: facts.length };
}

function leftOutLine(leftOut: ReadonlyMap<MemoryCategory, number>): string[] {
  if (leftOut.size === 0) return [];
  const parts = [...leftOut].map(([category, count]) => `${counted(count, 'section')} in ${category}`);
  return [
    `(Not shown, to keep this short: ${parts.join(', ')}. Ask for one file at a time with "category".)`,
  ];
}

export function memoryOverview(
  dir: string,
  { category = '', maxChars = DEFAULT_CHARS }: { category?: string; maxChars?: number } = {},
): MemoryOverviewResult {
  const wanted = category.trim().toLowerCase();
  const entries = Object.values(ensureIndex(dir).entries);
  const ordered = MEMORY_CATEGORIES.filter((name) => !wanted || name === wanted).flatMap((name) =>
    entries
      .filter((entry) => entry.category === name)
      .toSorted((first, second) => first.offset - second.offset),
  );
  const limit = Math.max(MIN_CHARS, maxChars);
  const shown: string[] = [];
  const leftOut = new Map<MemoryCategory, number>();
  const total = { sections: 0, facts: 0 };
  let used = 0;
  let last: MemoryCategory | undefined;
  for (const entry of ordered) {
    const section = sectionLines(dir, entry);
    if (!section) continue;
    const head = entry.category === last ? [] : [`# ${CATEGORY_TITLES[entry.category]} (${entry.category})`];
    const block = [...head, ...section.lines].join('\n');
    if (used + block.length > limit) {
      leftOut.set(entry.category, (leftOut.get(entry.category) ?? 0) + 1);
      continue;
    }
    shown.push(block);
    used += block.length + 1;
    last = entry.category;
    total.sections++;
    total.facts += section.facts;
  }
  const text = [...shown, ...leftOutLine(leftOut)].join('\n');
  const nothing = wanted ? `Nothing in ${wanted}.` : 'Memory is empty.';
  return { text: text || nothing, ...total, truncated: leftOut.size > 0 };
}
