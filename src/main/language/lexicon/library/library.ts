// The vocabulary that dictation should get right for everybody: the built-in terms, with a served library laid over them.
import {
  asRecord,
  asStrings,
  asTrimmed,
  oneOf,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import type { LibraryLookup } from '../../../../shared/telemetry/improvement/correction-event.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { ENTRIES, LIBRARY_MISHEARINGS } from './built-in.ts';
import {
  compileServedRules,
  MAX_HEARD_CHARS,
  rewriteWith,
  type LibraryRulesResult,
  type ServedRules,
} from './served-rules.ts';
import { readServedLibrary } from './served.ts';
import {
  beginsWithMark,
  isPromptSafeShape,
  termKey,
  TIERS,
  type LibraryEntry,
  type WordTest,
} from './term-shape.ts';

const MAX_SERVED_TERMS = 2000;
const REFUSED_TERM_CHARS = 40;
const SERVED_TERM = /^[\p{L}\p{N}][\p{L}\p{N} .+#@'&-]{0,46}[\p{L}\p{N}+#]$/u;

type TermsByKey = Map<string, LibraryEntry>;

interface Library {
  /** 0 is the built-in library. */
  version: number;
  /** Ordered by tier. */
  terms: readonly LibraryEntry[];
  byKey: TermsByKey;
  mishearings: ReadonlyMap<string, string>;
  rules?: ServedRules;
}

export interface LibraryReport {
  version: number;
  added: number;
  refused: string[];
  retired: number;
  mishearings: number;
}

function indexed(entries: readonly LibraryEntry[]): TermsByKey {
  return new Map(entries.map((entry) => [termKey(entry.term), entry]));
}

const BUILT_IN: Library = {
  version: 0,
  terms: ENTRIES,
  byKey: indexed(ENTRIES),
  mishearings: LIBRARY_MISHEARINGS,
};

let current = BUILT_IN;

export function libraryTerms(): readonly LibraryEntry[] {
  return current.terms;
}

export function isLibraryTerm(phrase: string): boolean {
  return current.byKey.has(termKey(phrase));
}

export function libraryMishearings(): ReadonlyMap<string, string> {
  return current.mishearings;
}

export function libraryHintTerms(count: number): string[] {
  return current.terms
    .filter(({ term, tier }) => tier !== 'wider' && !beginsWithMark(term))
    .slice(0, Math.max(0, count))
    .map(({ term }) => term);
}

export function libraryPromptTerms(isCommonWord: WordTest): string[] {
  return current.terms
    .filter(({ term, prompt }) => prompt === 'always' || isPromptSafeShape(term, isCommonWord))
    .map(({ term }) => term);
}

export function applyLibraryRules(text: string): LibraryRulesResult {
  return current.rules ? rewriteWith(current.rules, text) : { text, changes: [] };
}

export function servedLibraryVersion(): number {
  return current.version;
}

/** Back to the built-in library, which has no served rules. */
export function resetServedRules(): void {
  current = BUILT_IN;
}

function addTerms(byKey: TermsByKey, items: unknown[], retired: Set<string>, report: LibraryReport): void {
  for (const item of items.slice(0, MAX_SERVED_TERMS).map(asRecord)) {
    const term = asTrimmed(item.term);
    const key = termKey(term);
    if (!SERVED_TERM.test(term) || retired.has(key)) {
      report.refused.push(toText(item.term).slice(0, REFUSED_TERM_CHARS));
      continue;
    }
    if (!byKey.has(key)) report.added++;
    const entry = byKey.get(key) ?? { term, tier: oneOf(item.tier, TIERS, 'wider') };
    byKey.set(key, item.prompt === 'always' ? { ...entry, prompt: 'always' } : entry);
  }
}

/** These become rules of the user's dictionary, so none may take over plain English. */
function addMishearings(
  byKey: TermsByKey,
  served: UnknownRecord,
  isCommonWord: WordTest,
  report: LibraryReport,
): Map<string, string> {
  const mishearings = new Map(LIBRARY_MISHEARINGS);
  for (const [form, meant] of Object.entries(served)) {
    const heard = form.trim().toLowerCase();
    if (typeof meant !== 'string' || !heard || heard.length > MAX_HEARD_CHARS || /\s\s/.test(heard)) continue;
    const entry = byKey.get(termKey(meant));
    if (!entry || splitWords(heard).every((word) => isCommonWord(word))) {
      report.refused.push(`${heard} -> ${meant}`);
      continue;
    }
    mishearings.set(heard, entry.term);
    report.mishearings++;
  }
  return mishearings;
}

/** Replaces whatever was served before: nothing accumulates. A malformed library changes nothing. */
export function applyServedLibrary(value: unknown, isCommonWord: WordTest): LibraryReport {
  const served = readServedLibrary(value);
  const version = served?.version ?? current.version;
  const report: LibraryReport = { version, added: 0, refused: [], retired: 0, mishearings: 0 };
  if (!served) return report;

  const retired = new Set(asStrings(served.retire).map(termKey));
  const byKey = indexed(ENTRIES.filter(({ term }) => !retired.has(termKey(term))));
  report.retired = ENTRIES.length - byKey.size;
  addTerms(byKey, served.add, retired, report);
  current = {
    version,
    terms: [...byKey.values()].toSorted(
      (first, second) => TIERS.indexOf(first.tier) - TIERS.indexOf(second.tier),
    ),
    byKey,
    mishearings: addMishearings(byKey, served.mishearings, isCommonWord, report),
    rules: compileServedRules(served.mishearings),
  };
  return report;
}

/** For telemetry, which may name a word only when it is a public term. */
export const findLibraryTerm: LibraryLookup = (text) => {
  if (!isLibraryTerm(text)) return undefined;
  return libraryTerms().find(({ term }) => term.toLowerCase() === text.toLowerCase()) ?? { term: text };
};
