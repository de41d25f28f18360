// Taking back what should never have been learned. Each pass returns what it removed.
import { placeIn } from '../../../../shared/basics/numbers.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import {
  isOwnCorrection,
  ruledSpellings,
  type LexiconCandidate,
  type LexiconRule,
  type LexiconState,
} from '../../../../shared/data/lexicon.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { isOrdinaryPhrase } from '../../text/words/common-words.ts';
import { libraryMishearings } from '../library/library.ts';
import { disarm, typedForms } from './entries.ts';
import { looksLikeTranscriptionDebris } from './evidence.ts';
import { DEFAULT_OPTIONS } from './options.ts';
import { isPlausibleMishearing, ruleMayFire } from './rules.ts';

const SEEN_ONCE_EXPIRY_MS = 7 * DAY_MS;
const SEEN_AGAIN_EXPIRY_MS = 30 * DAY_MS;

/** A word that was saved this shortly before a transcript was saved by that dictation. */
const DICTATION_WINDOW_MS = 3000;

export interface Sweep {
  /** Spellings that are ordinary English. */
  disarmed: string[];
  /** Spellings that are debris. */
  junk: string[];
  rules: Pick<LexiconRule, 'from' | 'to' | 'applied'>[];
}

function partition<T>(items: readonly T[], goes: (item: T) => boolean): { kept: T[]; removed: T[] } {
  const { kept = [], removed = [] } = Object.groupBy(items, (item) => (goes(item) ? 'removed' : 'kept'));
  return { kept, removed };
}

export function pruneInferredRules(
  state: LexiconState,
  threshold = DEFAULT_OPTIONS.threshold,
): LexiconRule[] {
  const { kept, removed } = partition(
    state.rules,
    (rule) => rule.source === 'learned' && !ruleMayFire(rule, state, threshold),
  );
  state.rules = kept;
  state.stats.rulesConfirmed = Math.max(0, state.stats.rulesConfirmed - removed.length);
  return removed;
}

export function pruneOrdinaryVariants(state: LexiconState): { from: string; to: string }[] {
  const varied = state.entries.filter(({ variants }) => variants.length > 0);
  return varied.flatMap((entry) => {
    const { kept, removed } = partition(
      entry.variants,
      (variant) =>
        !entry.typedVariants?.includes(variant) && !isPlausibleMishearing(variant, entry.canonical),
    );
    entry.variants = kept;
    return removed.map((from) => ({ from, to: entry.canonical }));
  });
}

export function pruneStaleCandidates(state: LexiconState, now = Date.now()): LexiconCandidate[] {
  const { kept, removed } = partition(state.candidates, ({ text, hits, firstSeenAt, lastSeenAt }) => {
    const age = now - Date.parse(lastSeenAt || firstSeenAt);
    return isOrdinaryPhrase(text) || age > (hits > 1 ? SEEN_AGAIN_EXPIRY_MS : SEEN_ONCE_EXPIRY_MS);
  });
  state.candidates = kept;
  return removed;
}

export function sweepEverydayEntries(state: LexiconState, isEnglishWord: (word: string) => boolean): Sweep {
  const isEveryday = (text: string) => {
    const words = splitWords(text);
    return words.length > 0 && words.every((word) => isEnglishWord(word));
  };
  const { kept, removed } = partition(state.rules, (rule) => {
    const { from, to } = rule;
    const spoils = [from, to].some(looksLikeTranscriptionDebris) || (isEveryday(from) && !isEveryday(to));
    // "Eleven labs", heard for a name in two pieces, is everyday too.
    return spoils && !isOwnCorrection(rule) && libraryMishearings().get(from) !== to;
  });
  state.rules = kept;

  const ruled = ruledSpellings(kept);
  const disarmed: string[] = [];
  const junk: string[] = [];
  for (const entry of state.entries) {
    // A term that is still put right, by a rule or at the user's word, is not only watched.
    if (!entry.autoFix || ruled.has(entry.canonical) || typedForms(entry).length > 0) continue;
    if (isEveryday(entry.canonical)) disarmed.push(entry.canonical);
    else if (looksLikeTranscriptionDebris(entry.canonical)) junk.push(entry.canonical);
    else continue;
    disarm(entry);
  }
  return {
    disarmed,
    junk,
    rules: removed.map(({ from, to, applied }) => ({ from, to, applied: applied || 0 })),
  };
}

/** Unpins the unused "manual" entries that a dictation wrote down, and returns their spellings. */
export function demoteDictationLearned(
  state: LexiconState,
  transcriptTimes: readonly string[],
  windowMs = DICTATION_WINDOW_MS,
): string[] {
  const times = transcriptTimes
    .map((time) => Date.parse(time))
    .filter(Number.isFinite)
    .toSorted((first, second) => first - second);
  const ruled = new Set(state.rules.map(({ entryId }) => entryId));
  const demoted = state.entries.filter(({ id, source, fixes, variants, hits, createdAt }) => {
    if (source !== 'manual' || fixes > 0 || variants.length > 0 || hits > 2 || ruled.has(id)) return false;
    const created = Date.parse(createdAt);
    const dictated = times[placeIn(times, created)];
    return dictated !== undefined && dictated - created <= windowMs;
  });
  for (const entry of demoted) {
    entry.source = 'learned';
    entry.locked = false;
  }
  return demoted.map(({ canonical }) => canonical);
}
