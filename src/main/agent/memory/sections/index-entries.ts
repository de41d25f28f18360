// The index of the memory files: where each section lies and what it is about, so that recall reads only the bytes
// of the sections that it wants.
import { isFiniteNumber, isRecord } from '../../../../shared/basics/records.ts';
import { shortHash } from '../../../core/store/digest.ts';
import { oneLine, tokenise, type Tokeniser } from '../text/measures.ts';
import type { MemoryCategory } from '../../../../shared/memory/categories.ts';
import type { SectionRange } from './markdown.ts';
import { fileNameFor, isMemoryCategory, type MemoryDoc, type MemorySection } from './records.ts';

const MAX_TERMS = 48;
const SUMMARY_CHARS = 120;
const VERSION = 1;

/** One section. Its fields are stored in this order. */
export interface MemoryIndexEntry {
  file: string;
  category: MemoryCategory;
  section: string;
  title: string;
  /** In bytes, from the section's heading on. */
  offset: number;
  length: number;
  summary: string;
  terms: string[];
  sources: string[];
  /** How many. */
  facts: number;
}

export interface MemoryIndex {
  version: typeof VERSION;
  /** By file name, the size that the file was last written with. */
  files: Record<string, { size: number }>;
  /** By `entryHash`. */
  entries: Record<string, MemoryIndexEntry>;
}

export function emptyIndex(): MemoryIndex {
  return { version: VERSION, files: {}, entries: {} };
}

const isText = (value: unknown) => typeof value === 'string';
const isTextList = (value: unknown) => Array.isArray(value) && value.every(isText);

function isEntry(value: unknown): value is MemoryIndexEntry {
  return (
    isRecord(value) &&
    isMemoryCategory(value.category) &&
    value.file === fileNameFor(value.category) &&
    [value.section, value.title, value.summary].every(isText) &&
    [value.offset, value.length, value.facts].every(isFiniteNumber) &&
    [value.terms, value.sources].every(isTextList)
  );
}

export function isIndex(value: unknown): value is Omit<MemoryIndex, 'files'> & Partial<MemoryIndex> {
  return (
    isRecord(value) &&
    value.version === VERSION &&
    (value.files === undefined || (isRecord(value.files) && Object.values(value.files).every(isRecord))) &&
    isRecord(value.entries) &&
    Object.values(value.entries).every(isEntry)
  );
}

/** The title's words, then those of the facts, most frequent first. */
function keyTerms({ title, facts }: MemorySection, words: Tokeniser = tokenise): string[] {
  const titleTerms = new Set(words(title));
  const counts = new Map<string, number>();
  for (const { text } of facts) {
    for (const term of words(text)) if (!titleTerms.has(term)) counts.set(term, (counts.get(term) ?? 0) + 1);
  }
  // Equal counts keep the order of the terms' first occurrence.
  const byCount = [...counts].toSorted(([, first], [, second]) => second - first);
  return [...titleTerms, ...byCount.map(([term]) => term)].slice(0, MAX_TERMS);
}

function entryHash(title: string, terms: readonly string[]): string {
  return shortHash(`${title.trim().toLowerCase()}\n${terms.join(' ')}`);
}

function summaryOf({ title, facts, notes }: MemorySection): string {
  const summary = oneLine(`${title} — ${facts[0]?.text ?? notes[0] ?? ''}`, SUMMARY_CHARS);
  return facts.length > 1 ? `${summary} (+${facts.length - 1} more)` : summary;
}

/** One entry for each section, at the place where `renderDoc` put it. */
export function indexDoc(
  doc: MemoryDoc,
  ranges: readonly SectionRange[],
  words?: Tokeniser,
): MemoryIndexEntry[] {
  return doc.sections.map((section, at) => ({
    file: fileNameFor(doc.category),
    category: doc.category,
    section: section.id,
    title: section.title,
    offset: ranges[at]?.offset ?? 0,
    length: ranges[at]?.length ?? 0,
    summary: summaryOf(section),
    terms: keyTerms(section, words),
    sources: [...new Set(section.facts.flatMap(({ sources }) => sources))].toSorted(),
    facts: section.facts.length,
  }));
}

/** Puts a file's entries in place of those that the index had of it. Size 0 stands for no file. */
export function reindexFile(
  index: MemoryIndex,
  file: string,
  entries: readonly MemoryIndexEntry[],
  size: number,
): void {
  const others = Object.entries(index.entries).filter(([, entry]) => entry.file !== file);
  index.entries = Object.fromEntries(others);
  for (const entry of entries) {
    const key = entryHash(entry.title, entry.terms);
    const holder = index.entries[key];
    const isTaken = holder !== undefined && holder.section !== entry.section;
    index.entries[isTaken ? entryHash(`${file}:${entry.title}`, entry.terms) : key] = entry;
  }
  if (size > 0) index.files[file] = { size };
  else delete index.files[file];
}
