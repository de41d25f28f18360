// Learning from delivered text: what looks like a name or an address becomes a candidate, and in time an entry.
import {
  isAddressKind,
  type LexiconEntry,
  type LexiconKind,
  type LexiconState,
} from '../../../../shared/data/lexicon.ts';
import { CAPITALISED } from '../../../../shared/text/letters.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { isCommonWord, isOrdinaryPhrase } from '../../text/words/common-words.ts';
import { normalizeToken, tokenize } from '../../text/words/normalize.ts';
import { findEntry, upsertEntry } from '../records/entries.ts';
import { looksLikeTranscriptionDebris } from '../records/evidence.ts';
import { DEFAULT_OPTIONS, inferredBar, type LexiconOptions } from '../records/options.ts';
import { nowIso, recordId } from '../records/stamps.ts';

const MIN_TERM_CHARS = 3;
const ADDRESS_PROMOTE_AT = 2;
const MAX_CANDIDATES = 200;

const TERM_SHAPES: readonly (readonly [LexiconKind, RegExp])[] = [
  ['email', /(?<![\w.+-])[\w.+-]+@[\w-]+\.[\w.-]+/g],
  ['domain', /https?:\/\/\S+|\b[\w-]{2,}(?:\.[\w-]{2,})+\b/g],
  ['handle', /(?<![\w.])@[\w.]{2,}/g],
  ['brand', /\b[A-Z][a-z]+[A-Z]\w*/g],
];

const SENTENCE_OPENING = /(?:^|[.!?]\s|\n)\s*/g;

export interface MinedTerm {
  text: string;
  kind: LexiconKind;
}

function isFullName(words: readonly string[]): boolean {
  const stutters = words.some((word, at) => at > 0 && normalizeToken(word) === normalizeToken(words[at - 1]));
  return words.length >= 2 && !stutters && !isOrdinaryPhrase(words.join(' '));
}

/** A capital at the start of a sentence proves nothing by itself, but may still begin a longer name. */
function* namesIn(text: string): Generator<string> {
  const sentenceStarts = new Set(
    Array.from(text.matchAll(SENTENCE_OPENING), (match) => match.index + match[0].length),
  );
  let run: string[] = [];
  for (const { text: word, start } of tokenize(text)) {
    if (CAPITALISED.test(word) && !isCommonWord(word)) {
      run.push(word);
      if (!sentenceStarts.has(start)) yield word;
      continue;
    }
    if (isFullName(run)) yield run.join(' ');
    run = [];
  }
  if (isFullName(run)) yield run.join(' ');
}

export function mineText(text: string): MinedTerm[] {
  const terms = new Map<string, MinedTerm>();
  const add = (found: string, kind: LexiconKind) => {
    const token = normalizeToken(found);
    if (token.length >= MIN_TERM_CHARS && !terms.has(token))
      terms.set(token, { text: trimEndOf(found, /[.,;:!?)\]]/), kind });
  };
  for (const [kind, shape] of TERM_SHAPES) {
    for (const [found] of text.matchAll(shape)) add(found, kind);
  }
  for (const name of namesIn(text)) add(name, 'name');
  return [...terms.values()];
}

/** The entry, when this sighting was the one that promoted the term. */
function countSighting(
  state: LexiconState,
  { text, kind }: MinedTerm,
  threshold: number,
): LexiconEntry | undefined {
  const token = normalizeToken(text);
  if (state.rejected.includes(token) || findEntry(state, text) || looksLikeTranscriptionDebris(text))
    return undefined;

  const now = nowIso();
  const candidate = state.candidates.find((known) => normalizeToken(known.text) === token);
  if (!candidate) {
    state.candidates.unshift({
      id: recordId('cand'),
      text,
      kind,
      hits: 1,
      firstSeenAt: now,
      lastSeenAt: now,
    });
    return undefined;
  }
  candidate.hits++;
  candidate.lastSeenAt = now;
  if (candidate.hits < (isAddressKind(kind) ? ADDRESS_PROMOTE_AT : inferredBar(threshold + 1)))
    return undefined;
  state.candidates = state.candidates.filter((other) => other !== candidate);
  return upsertEntry(state, candidate.text, { kind: candidate.kind, source: 'learned', autoFix: true });
}

/** The entries that were promoted. */
export function learnFromText(
  state: LexiconState,
  text: string,
  options: LexiconOptions = DEFAULT_OPTIONS,
): LexiconEntry[] {
  const promoted = mineText(text).flatMap((term) => countSighting(state, term, options.threshold) ?? []);
  state.candidates = state.candidates.slice(0, MAX_CANDIDATES);
  return promoted;
}
