// Which rule or entry, if any, a run of heard words stands for. Nothing here changes the dictionary.
import type { LexiconEntry, LexiconRule, LexiconState } from '../../../../shared/data/lexicon.ts';
import { hasArabic, wordsWithin } from '../../../../shared/language/arabic.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isCommonerArabic } from '../../text/words/arabic-words.ts';
import { isOrdinaryPhrase } from '../../text/words/common-words.ts';
import { normalizePhrase, normalizeToken } from '../../text/words/normalize.ts';
import { boundedDistance, scoreMatch, soundKey, type MatchScore } from '../../text/words/phonetics.ts';
import { formsOf, typedForms } from '../records/entries.ts';
import type { LookupIndex } from './lookup-index.ts';
import type { Span } from './spans.ts';

/** Comparing a word with every entry is only worth it for a long word in a small dictionary. */
const SWEEP_MIN_CHARS = 5;
const SWEEP_MAX_ENTRIES = 400;

const OPENS_WITH_MARK = /^[^\p{L}\p{N}]/u;
const POSSESSIVE = /['’]s$/i;

export interface SoundAlike {
  entry: LexiconEntry;
  key: string;
  score: MatchScore;
}

export type Match = { span: Span } & (
  | { by: 'rule'; rule: LexiconRule }
  | { by: 'spelling' | 'variant'; entry: LexiconEntry }
  | ({ by: 'sound' } & SoundAlike)
);

function firstOf<T>(map: ReadonlyMap<string, T>, keys: readonly string[]): T | undefined {
  return keys.map((key) => map.get(key)).find((found) => found !== undefined);
}

/** What stands between ordinary words, and hardly ever begins or ends a name that was heard in two. */
const GRAMMAR_WORDS = wordSet(
  'a an the to for of and or not do is are was be me we us he she they them all so as if',
);

/** The "net" of "the net income" is no ".NET". */
const bare = (text: string) => text.toLowerCase().replace(/^\.|['’]/g, '');

/** As in "GitHub": no plain word is written so. */
const CAPITAL_WITHIN = /\p{Ll}\p{Lu}/u;

/** "apple" is the fruit, even for someone whose dictionary holds "Apple", and who "met a friend" speaks of no Meta. */
function isPlainEnglish(heard: string, spelling: string): boolean {
  if (heard === spelling || !isOrdinaryPhrase(heard)) return false;
  if (!/\s/.test(heard) && CAPITAL_WITHIN.test(spelling)) return false;
  const words = splitWords(heard.toLowerCase());
  if (words.length > 1 && !/\s/.test(spelling)) return words.some((word) => GRAMMAR_WORDS.has(word));
  return bare(heard) === bare(spelling);
}

/** "Dorvane's" normalises like the mishearing "dorvanes", but is spelt right. */
function isPossessiveOf(heard: string, spelling: string): boolean {
  return POSSESSIVE.test(heard) && normalizeToken(heard.replace(POSSESSIVE, '')) === normalizeToken(spelling);
}

function spelledEntry({ canonical }: LookupIndex, { keys, afterMark }: Span): LexiconEntry | undefined {
  const marked = afterMark ? canonical.get(afterMark) : undefined;
  return firstOf(canonical, keys) ?? (marked && OPENS_WITH_MARK.test(marked.canonical) ? marked : undefined);
}

/** «مني» also means "from me", and «أية» "any", even for someone whose dictionary holds «منى» and «آية». */
function isPlainArabic(heard: string, spelling: string): boolean {
  return heard !== spelling && hasArabic(heard) && isCommonerArabic(heard, spelling);
}

/** «ساره» is «سارة», also in «لساره». */
function arabicMatch({ arabic }: LookupIndex, span: Span): Match | undefined {
  if (arabic.size === 0 || !hasArabic(span.text)) return undefined;
  for (const text of wordsWithin(span.text)) {
    const entry = arabic.get(searchForm(text));
    if (entry && !isPlainArabic(text, entry.canonical))
      return { by: 'spelling', span: { ...span, text, start: span.end - text.length }, entry };
  }
  return undefined;
}

/** What was collected may stand for a term only where it is no English. What the user typed always does. */
function mayBeMisheard(entry: LexiconEntry, key: string): boolean {
  return !isOrdinaryPhrase(key) || typedForms(entry).some((variant) => normalizePhrase(variant) === key);
}

function variantEntry({ variants }: LookupIndex, { keys }: Span): LexiconEntry | undefined {
  for (const key of keys) {
    const entry = variants.get(key);
    if (entry?.autoFix && !entry.blocked.includes(key) && mayBeMisheard(entry, key)) return entry;
  }
  return undefined;
}

function exactMatch(index: LookupIndex, span: Span): Match | undefined {
  const rule = firstOf(index.rules, span.keys);
  if (rule) return { by: 'rule', span, rule };
  const spelled = spelledEntry(index, span);
  const isPlain =
    spelled && (isPlainEnglish(span.text, spelled.canonical) || isPlainArabic(span.text, spelled.canonical));
  if (spelled && !isPlain) return { by: 'spelling', span, entry: spelled };
  const entry = variantEntry(index, span);
  return entry ? { by: 'variant', span, entry } : arabicMatch(index, span);
}

function bestFuzzyEntry(
  index: LookupIndex,
  state: LexiconState,
  keys: readonly string[],
  token: string,
): SoundAlike | undefined {
  if (token.length <= 2) return undefined;
  let best: SoundAlike | undefined;
  const consider = (entry: LexiconEntry, key: string) => {
    if (entry.blocked.includes(key) || index.canonical.has(key) || formsOf(entry).token.length <= 2) return;
    const score = scoreMatch(key, entry.canonical);
    if (!score.matched || score.distance === 0) return;
    if (!best || score.confidence > best.score.confidence) best = { entry, key, score };
  };

  for (const key of keys) {
    for (const entry of index.sounds().get(soundKey(key)) ?? []) consider(entry, key);
  }
  if (best || token.length < SWEEP_MIN_CHARS || state.entries.length > SWEEP_MAX_ENTRIES) return best;
  for (const entry of state.entries) {
    if (boundedDistance(token, formsOf(entry).token, 1) >= 0) consider(entry, token);
  }
  return best;
}

function surestSoundAlike(
  index: LookupIndex,
  state: LexiconState,
  spans: readonly Span[],
): Match | undefined {
  let best: (Match & SoundAlike) | undefined;
  for (const span of spans) {
    const alike = isOrdinaryPhrase(span.text)
      ? undefined
      : bestFuzzyEntry(index, state, span.keys, span.token);
    if (alike && (!best || alike.score.confidence > best.score.confidence))
      best = { by: 'sound', span, ...alike };
  }
  return best;
}

/** The longest exact match among spans that begin at one word; failing that, the surest sound-alike. */
export function chooseMatch(
  index: LookupIndex,
  state: LexiconState,
  spans: readonly Span[],
  fuzzy: boolean,
): Match | undefined {
  const exact = spans.map((span) => exactMatch(index, span)).findLast((match) => match !== undefined);
  const match = exact ?? (fuzzy ? surestSoundAlike(index, state, spans) : undefined);
  if (!match) return undefined;
  return isPossessiveOf(match.span.text, match.by === 'rule' ? match.rule.to : match.entry.canonical)
    ? undefined
    : match;
}
