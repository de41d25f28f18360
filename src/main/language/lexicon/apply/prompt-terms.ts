// Which of the user's words are named to the recogniser and to the clean-up model.
import { DAY_MS } from '../../../../shared/basics/time.ts';
import type { LexiconEntry, LexiconState } from '../../../../shared/data/lexicon.ts';
import { isCommonWord } from '../../text/words/common-words.ts';
import { normalizePhrase } from '../../text/words/normalize.ts';
import { libraryHintTerms, libraryPromptTerms } from '../library/library.ts';
import { isPromptSafeShape } from '../library/term-shape.ts';
import { formsOf, vouchedByUser } from '../records/entries.ts';
import { looksLikeTranscriptionDebris } from '../records/evidence.ts';

const PROMPT_BUDGET_CHARS = 700;
const SEPARATOR = ', ';
const MAX_HINT_TERMS = 40;
const MAX_HINT_RULES = 12;
const RECENT_DAYS = 30;

const HINT_CHARACTERS = /^[\p{L}\p{N} _.'"()@+-]+$/u;

export interface CorrectionHints {
  terms: string[];
  /** Each as `"heard" -> "meant"`. */
  rules: string[];
}

export interface TermOptions {
  /** False leaves the term library out. */
  library?: boolean;
}

function priorityOf({ locked, hits, fixes, lastSeenAt, createdAt }: LexiconEntry, now: number): number {
  const days = (now - Date.parse(lastSeenAt || createdAt)) / DAY_MS;
  const recency = Number.isNaN(days) ? 0 : Math.max(0, RECENT_DAYS - days) / 10;
  return (locked ? 100 : 0) + 2 * hits + 3 * fixes + recency;
}

function byPriority(entries: readonly LexiconEntry[]): LexiconEntry[] {
  const now = Date.now();
  return entries
    .map((entry) => ({ entry, priority: priorityOf(entry, now) }))
    .toSorted((first, second) => second.priority - first.priority)
    .map(({ entry }) => entry);
}

/** False for what nobody could say: a recogniser echoes such a term into silence. */
export function safeForRecognizerPrompt(text: string): boolean {
  const term = text.trim();
  if (term.length < 2 || looksLikeTranscriptionDebris(term)) return false;
  if (/[@./]/.test(term)) return true;
  const letters = term.replace(/\P{L}/gu, '');
  if (/[^a-z]/i.test(letters)) return true;
  return /[aeiouy]/i.test(letters) && !/(.)\1\1/i.test(term);
}

function* offeredTerms(state: LexiconState, { library }: TermOptions): Generator<string> {
  for (const { canonical, source } of byPriority(state.entries.filter(vouchedByUser))) {
    if (source === 'profile' || isPromptSafeShape(canonical, isCommonWord)) yield canonical.trim();
  }
  if (library !== false) yield* libraryPromptTerms(isCommonWord);
}

/** The most used first. The first term that does not fit ends the list. */
export function recognizerTerms(
  state: LexiconState,
  budget = PROMPT_BUDGET_CHARS,
  options: TermOptions = {},
): string[] {
  const taken = new Map<string, string>();
  let spent = 0;
  for (const term of offeredTerms(state, options)) {
    if (taken.has(term.toLowerCase()) || !safeForRecognizerPrompt(term)) continue;
    spent += term.length + SEPARATOR.length;
    if (spent > budget) break;
    taken.set(term.toLowerCase(), term);
  }
  return [...taken.values()];
}

export function correctionHints(state: LexiconState, text: string, max = MAX_HINT_TERMS): CorrectionHints {
  const said = normalizePhrase(text);
  const relevant = state.entries.filter((entry) => {
    const { phrase } = formsOf(entry);
    const isOffered = (entry.locked && entry.autoFix) || said.includes(phrase);
    return phrase !== '' && isOffered && HINT_CHARACTERS.test(entry.canonical);
  });
  const own = byPriority(relevant).slice(0, max);
  const taken = new Set(own.map((entry) => formsOf(entry).phrase));
  const shared = libraryHintTerms(max).filter((term) => !taken.has(normalizePhrase(term)));
  return {
    terms: [...own.map(({ canonical }) => canonical), ...shared].slice(0, max),
    rules: state.rules
      .filter(({ confirmed, from }) => confirmed && said.includes(from))
      .slice(0, MAX_HINT_RULES)
      .map(({ from, to }) => `"${from}" -> "${to}"`),
  };
}
