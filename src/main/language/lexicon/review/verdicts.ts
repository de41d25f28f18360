// What a model may say about an entry, and how far it is believed.
import { asRecord, asString, asStrings, asTrimmed, isOneOf } from '../../../../shared/basics/records.ts';
import type { LexiconEntry, LexiconState } from '../../../../shared/data/lexicon.ts';
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { isEnglishWord } from '../../text/words/spelling/unknown-words.ts';
import { disarm, findEntry, removeEntry, vouchedByUser } from '../records/entries.ts';
import { recordRule } from '../records/rules.ts';

const VERDICTS = ['term', 'english-word', 'noise'] as const;
const MAX_VARIANT_WORDS = 4;
const MAX_VARIANTS_PER_ENTRY = 6;

export interface EntryReview {
  canonical: string;
  verdict: (typeof VERDICTS)[number];
  /** A better way to write the term. */
  spelling?: string;
  mishearings?: string[];
  /** The English word that was meant. */
  correction?: string;
}

export interface ReviewSummary {
  kept: string[];
  disarmed: string[];
  deleted: string[];
  /** How many rules were recorded. */
  taught: number;
  /** Each as "old -> new". */
  respelled: string[];
}

export function emptySummary(): ReviewSummary {
  return { kept: [], disarmed: [], deleted: [], taught: 0, respelled: [] };
}

export function readReviews(items: readonly unknown[]): EntryReview[] {
  return items.map(asRecord).flatMap(({ canonical, verdict, spelling, mishearings, correction }) => {
    if (typeof canonical !== 'string' || !canonical.trim() || !isOneOf(verdict, VERDICTS)) return [];
    return {
      canonical,
      verdict,
      spelling: asString(spelling),
      mishearings: asStrings(mishearings),
      correction: asString(correction),
    };
  });
}

/** The proposals that may become variants. Plain English never may: it would be rewritten wherever it is said. */
function safeMishearings(entry: LexiconEntry, proposals: unknown): string[] {
  const taken = new Set(
    [entry.canonical, ...entry.blocked, ...entry.variants].map((form) => form.toLowerCase()),
  );
  const forms = new Set(asStrings(proposals).map((proposal) => proposal.trim().toLowerCase()));
  return [...forms]
    .filter((form) => {
      const words = splitWords(form);
      return !taken.has(form) && words.length <= MAX_VARIANT_WORDS && !words.every(isEnglishWord);
    })
    .slice(0, MAX_VARIANTS_PER_ENTRY);
}

/** Only case, spacing and punctuation may change. */
export function betterSpelling(current: string, proposed: unknown): string | undefined {
  const spelling = asTrimmed(proposed);
  if (spelling === current || splitWords(spelling).length > MAX_VARIANT_WORDS) return undefined;
  // Letters of every script count, so that a model cannot drop an accent or the Arabic half of a name.
  const letters = lettersAndDigits(spelling);
  return /[a-z0-9]/.test(letters) && letters === lettersAndDigits(current) ? spelling : undefined;
}

function keepTerm(entry: LexiconEntry, review: EntryReview, summary: ReviewSummary): void {
  const old = entry.canonical;
  const spelling = betterSpelling(old, review.spelling);
  if (spelling) {
    entry.canonical = spelling;
    entry.variants.push(...safeMishearings(entry, [old]));
    summary.respelled.push(`${old} -> ${spelling}`);
  }
  entry.variants.push(...safeMishearings(entry, review.mishearings));
  summary.kept.push(entry.canonical);
}

/** The rule names no entry, so it outlives this one. */
function teachCorrection(state: LexiconState, entry: LexiconEntry, correction = ''): boolean {
  if (!isEnglishWord(correction.trim())) return false;
  return (
    recordRule(state, entry.canonical, correction, { source: 'edit', threshold: 1, confirmNow: true }) !==
    undefined
  );
}

/** A model never deletes what the user vouched for. */
function dismiss(
  state: LexiconState,
  entry: LexiconEntry,
  { verdict }: EntryReview,
  summary: ReviewSummary,
): void {
  if (!vouchedByUser(entry)) {
    removeEntry(state, entry.id);
    summary.deleted.push(entry.canonical);
    return;
  }
  const staysPinned = entry.locked && verdict === 'noise';
  disarm(entry);
  entry.locked = staysPinned;
  summary.disarmed.push(entry.canonical);
}

/** Adds what it did to `summary`, and returns that. */
export function applyReviews(
  state: LexiconState,
  reviews: readonly EntryReview[],
  summary = emptySummary(),
): ReviewSummary {
  for (const review of reviews) {
    const entry = findEntry(state, review.canonical);
    if (!entry) continue;
    if (review.verdict === 'english-word' && teachCorrection(state, entry, review.correction))
      summary.taught++;
    if (review.verdict === 'term') keepTerm(entry, review, summary);
    else dismiss(state, entry, review, summary);
  }
  return summary;
}
