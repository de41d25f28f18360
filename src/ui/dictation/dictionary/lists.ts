// What the dictionary page lists, and in which order.
import type {
  LexiconCandidate,
  LexiconEntry,
  LexiconRule,
  LexiconState,
} from '../../../shared/data/lexicon.ts';
import { normalizeArabic } from '../../../shared/language/arabic.ts';
import { searchFor, searchForm } from '../../../shared/language/search.ts';
import type { DictionaryFilter } from './tables.ts';

const CANDIDATES_SHOWN = 12;

export interface RuleLists {
  pendingRules: LexiconRule[];
  alwaysFixRules: LexiconRule[];
  candidates: LexiconCandidate[];
}

export function sortTerms(entries: readonly LexiconEntry[]): LexiconEntry[] {
  const alphabet = new Intl.Collator();
  return entries.toSorted(
    (first, second) =>
      second.fixes - first.fixes ||
      second.hits - first.hits ||
      alphabet.compare(first.canonical, second.canonical),
  );
}

export function filterTerms(
  entries: readonly LexiconEntry[],
  filter: DictionaryFilter,
  search: string,
): LexiconEntry[] {
  const wanted = searchFor(search);
  const isFound = ({ canonical, variants }: LexiconEntry) =>
    [canonical, ...variants].some((spelling) => wanted.isIn(searchForm(spelling)));
  return entries.filter((entry) => filter.keeps(entry) && isFound(entry));
}

function byHits(first: { hits: number }, second: { hits: number }): number {
  return second.hits - first.hits;
}

/** How many wrong spellings are put right, whether a rule says so or they were given to a term. */
export function countMisspellings({ entries, rules }: LexiconState): number {
  const ruled = rules.filter(({ confirmed }) => confirmed).map(({ from }) => from);
  const given = entries.filter(({ autoFix }) => autoFix).flatMap(({ variants }) => variants);
  return new Set([...ruled, ...given].map(normalizeArabic)).size;
}

export function ruleLists({ rules, candidates }: LexiconState): RuleLists {
  return {
    pendingRules: rules.filter(({ confirmed }) => !confirmed).toSorted(byHits),
    alwaysFixRules: rules
      .filter(({ confirmed }) => confirmed)
      .toSorted((first, second) => second.applied - first.applied),
    candidates: candidates.toSorted(byHits).slice(0, CANDIDATES_SHOWN),
  };
}
