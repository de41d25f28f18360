// Finding the sections that fit a text, and reading no more of them than a budget allows.
import fs from 'node:fs';
import path from 'node:path';
import { joinedForms } from '../../../../shared/language/arabic.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import type { MemoryCategory } from '../../../../shared/memory/categories.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { tokenise, wordSet } from '../text/measures.ts';
import { loadIndex } from './files.ts';
import type { MemoryIndex, MemoryIndexEntry } from './index-entries.ts';
import { idLine, isComment } from './markdown.ts';

export const CHARS_PER_TOKEN = 4;
const DEFAULT_MEMORY_BUDGET_TOKENS = 3000;
const DEFAULT_SECTIONS = 24;
/** Less than this is not worth a section's beginning. */
const MIN_PREFIX_BYTES = 200;
const MAX_OTHER_TITLES = 40;

const TITLE_POINTS = 2;

interface RecalledSection {
  entry: MemoryIndexEntry;
  text: string;
  /** Only the beginning was read. */
  truncated: boolean;
  score: number;
}

export interface MemoryRecall {
  /** Best first. */
  sections: RecalledSection[];
  /** The titles of the rest. */
  others: string[];
}

export interface RecallOptions {
  index?: MemoryIndex;
  budgetTokens?: number;
  maxSections?: number;
  /** What is recalled behind the sections that fit, whatever the text is about. */
  always?: readonly MemoryCategory[];
  /** Sections that are neither recalled nor named. */
  exclude?: ReadonlySet<string>;
}

/** Null when the bytes at the entry's place no longer hold its section. */
export function readSection(dir: string, entry: MemoryIndexEntry, maxBytes = entry.length): string | null {
  const bytes = Buffer.alloc(Math.max(0, Math.min(maxBytes, entry.length)));
  let file: number | undefined;
  try {
    file = fs.openSync(path.join(dir, entry.file), 'r');
    const read = fs.readSync(file, bytes, 0, bytes.length, entry.offset);
    const text = bytes.toString('utf8', 0, read);
    return text.startsWith('## ') && text.includes(idLine(entry.section)) ? text : null;
  } catch {
    return null;
  } finally {
    if (file !== undefined) fs.closeSync(file);
  }
}

/** Whether anything in the memory came from there, such as "import:claude". */
export function hasProvenance(dir: string, provenance: string): boolean {
  return Object.values(loadIndex(dir).entries).some(({ sources }) => sources.includes(provenance));
}

function scoreEntry({ title, terms }: MemoryIndexEntry, words: ReadonlySet<string>): number {
  // The title's words are among the terms.
  const matched = terms.filter((term) => words.has(searchForm(term)));
  if (matched.length === 0) return 0;
  const titleWords = wordSet(title);
  return matched.reduce((score, term) => score + (titleWords.has(term) ? TITLE_POINTS : 1), 0);
}

function byPlace(first: MemoryIndexEntry, second: MemoryIndexEntry): number {
  if (first.file !== second.file) return first.file < second.file ? -1 : 1;
  return first.offset - second.offset;
}

export function querySections(
  index: MemoryIndex,
  query: string,
  always: readonly MemoryCategory[] = [],
): { entry: MemoryIndexEntry; score: number }[] {
  const words = new Set(tokenise(query).flatMap(joinedForms));
  return Object.values(index.entries)
    .map((entry) => ({ entry, score: scoreEntry(entry, words) }))
    .filter(({ entry, score }) => score > 0 || always.includes(entry.category))
    .toSorted(
      (first, second) =>
        second.score - first.score ||
        first.entry.length - second.entry.length ||
        byPlace(first.entry, second.entry),
    );
}

/** The whole section or, where the budget ends inside it, its leading whole lines. */
function readWithin(dir: string, entry: MemoryIndexEntry, budget: number): string | null {
  const text = readSection(dir, entry, budget);
  return entry.length <= budget ? text : text && cutText(text, Math.max(0, text.lastIndexOf('\n')));
}

export function recallSections(dir: string, query: string, options: RecallOptions = {}): MemoryRecall {
  const { index = loadIndex(dir), budgetTokens = DEFAULT_MEMORY_BUDGET_TOKENS, always, exclude } = options;
  const { maxSections = DEFAULT_SECTIONS } = options;
  const sections: RecalledSection[] = [];
  let budget = Math.max(0, Math.floor(budgetTokens * CHARS_PER_TOKEN));
  for (const { entry, score } of querySections(index, query, always)) {
    if (exclude?.has(entry.section)) continue;
    if (sections.length >= maxSections || budget < MIN_PREFIX_BYTES) break;
    const text = readWithin(dir, entry, budget);
    if (!text?.trim()) continue;
    sections.push({ entry, text, truncated: entry.length > budget, score });
    budget -= Buffer.byteLength(text);
  }
  const taken = new Set(sections.map(({ entry }) => entry));
  const others = Object.values(index.entries)
    .filter((entry) => !taken.has(entry) && !exclude?.has(entry.section))
    .toSorted(byPlace)
    .slice(0, MAX_OTHER_TITLES)
    .map(({ title }) => title);
  return { sections, others };
}

/** The day on which the newest of its facts was noted; empty where none says so. */
export function lastNoted(section: string): string {
  const days = Array.from(section.matchAll(/; at: ([\d-]+) *-->$/gm), ([, day = '']) => day);
  return days.toSorted().at(-1) ?? '';
}

export function sectionForPrompt({ entry, text, truncated }: RecalledSection): string {
  const [heading, ...rest] = text.split('\n').filter((line) => line.trim() !== '' && !isComment(line));
  if (heading === undefined) return '';
  const more = truncated ? ['- … (more in memory; memory.search reads it)'] : [];
  const noted = [entry.category, lastNoted(text)].filter(Boolean).join(', noted ');
  return [`${heading} (${noted})`, ...rest, ...more].join('\n');
}

/** The memory block for a system prompt. */
export function recallBlock({ sections, others }: MemoryRecall): string {
  const shown = sections.map(sectionForPrompt).filter(Boolean);
  const known =
    shown.length > 0 &&
    `\n\nWhat you already know about this user (from their memory; where two disagree, the one that was noted last holds, and in each part that stands last):\n\n${shown.join('\n\n')}`;
  const rest =
    others.length > 0 &&
    `\n\nTheir memory ${known ? 'also has' : 'has'} sections on: ${others.join(', ')}. If this task depends on one of those, memory.search reads it.`;
  return [known, rest].filter(Boolean).join('');
}
