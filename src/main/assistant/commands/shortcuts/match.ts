// Compares what was said with the user's phrases. Blanks are ignored, and a long phrase may be slightly misheard.
import { DAY_NAMES } from '../../../../shared/basics/time.ts';
import {
  type AgentRoutine,
  hasTailSlot,
  type VoiceShortcut,
} from '../../../../shared/commands/voice-shortcuts.ts';
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { NUMBERS_BELOW_HUNDRED } from '../../../../shared/language/english-numbers.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { boundedDistance } from '../../../language/text/words/phonetics.ts';
import { phraseWords, type WithPhrases } from './phrases.ts';

export interface PhraseMatch<Item> {
  item: Item;
  /** As it is stored. */
  phrase: string;
  /** What was said after a phrase with a slot, as it was spoken. */
  tail: string;
  distance: number;
}

interface Spoken {
  transcript: string;
  /** From the first word that is no filler. `at` is where the word's piece begins in the transcript. */
  words: { text: string; at: number }[];
  /** Those words without closing fillers. */
  whole: string[];
}

type Fit = Pick<PhraseMatch<unknown>, 'tail' | 'distance'>;

const FILLER_START = wordSet('um uh er ok okay so hey please just يلا طيب');
const FILLER_END = wordSet('please now يلا دلوقتي');
/** Where these differ, another thing is meant, however alike the two sound. */
const DECIDING = new Set([
  ...wordSet('on off in out up down start stop mute unmute lock unlock enable disable with without'),
  ...DAY_NAMES.map((name) => name.toLowerCase()),
  ...NUMBERS_BELOW_HUNDRED.keys(),
]);
const BEFORE_THE_TAIL = /^[\s:,;–—-]+/;
/** From each of these lengths on, one more edit is forgiven. */
const FUZZ_LENGTHS = [8, 12, 20];

function fuzzBudget(length: number): number {
  return FUZZ_LENGTHS.filter((least) => length >= least).length;
}

function decidingWords(words: readonly string[]): Set<string> {
  return new Set(words.filter((word) => DECIDING.has(word) || /^\d+$/.test(word)));
}

/** "Turn the lights off" is no misheard "turn the lights on". */
function meansAnother(said: readonly string[], phrase: readonly string[]): boolean {
  const [one, other] = [decidingWords(said), decidingWords(phrase)];
  return !one.isSubsetOf(other) && !other.isSubsetOf(one);
}

/** The edit distance, or null when the two are too far apart. */
function nearness(said: readonly string[], phrase: readonly string[]): number | null {
  const [heard, wanted] = [said.join(''), phrase.join('')];
  const distance = boundedDistance(heard, wanted, fuzzBudget(Math.min(heard.length, wanted.length)));
  return distance < 0 || (distance > 0 && meansAnother(said, phrase)) ? null : distance;
}

function readSpoken(transcript: string): Spoken {
  const words = [...transcript.matchAll(/\S+/g)].flatMap(({ 0: piece, index }) =>
    splitWords(normalizeForMatch(piece)).map((text) => ({ text, at: index })),
  );
  while (words.length > 1 && FILLER_START.has(words[0]?.text ?? '')) words.shift();
  const end = Math.max(1, words.findLastIndex(({ text }) => !FILLER_END.has(text)) + 1);
  return { transcript, words, whole: words.slice(0, end).map(({ text }) => text) };
}

function fitWhole(spoken: Spoken, words: string[]): Fit | null {
  const distance = nearness(spoken.whole, words);
  return distance === null ? null : { tail: '', distance };
}

/** The recogniser may have split the phrase into one word more or fewer. */
function fitWithTail(spoken: Spoken, words: string[]): Fit | null {
  let best: Fit | null = null;
  for (let count = Math.max(1, words.length - 1); count <= words.length + 1; count++) {
    const next = spoken.words[count];
    const start = spoken.words.slice(0, count).map(({ text }) => text);
    const distance = nearness(start, words);
    if (!next || distance === null || (best && best.distance <= distance)) continue;
    const tail = spoken.transcript.slice(next.at).replace(BEFORE_THE_TAIL, '').trim();
    if (tail) best = { tail, distance };
  }
  return best;
}

/** A whole phrase beats one with a tail; then the nearer wins, then the longer, then the earlier in the list. */
export function matchPhrases<Item extends WithPhrases & { enabled: boolean }>(
  transcript: string,
  items: readonly Item[],
): PhraseMatch<Item> | null {
  if (items.length === 0) return null;
  const spoken = readSpoken(transcript);
  const candidates = items
    .filter(({ enabled }) => enabled)
    .flatMap((item) =>
      item.phrases.flatMap((phrase) => {
        const words = phraseWords(phrase);
        const fit = words.length > 0 && (hasTailSlot(phrase) ? fitWithTail : fitWhole)(spoken, words);
        return fit ? { match: { item, phrase, ...fit }, length: words.join('').length } : [];
      }),
    );
  const [best] = candidates.toSorted(
    (first, second) =>
      Number(first.match.tail !== '') - Number(second.match.tail !== '') ||
      first.match.distance - second.match.distance ||
      second.length - first.length,
  );
  return best?.match ?? null;
}

export function matchVoiceShortcut(
  transcript: string,
  shortcuts: readonly VoiceShortcut[],
): PhraseMatch<VoiceShortcut> | null {
  return matchPhrases(
    transcript,
    shortcuts.filter(({ steps }) => steps.length > 0),
  );
}

export function matchRoutine(
  transcript: string,
  routines: readonly AgentRoutine[],
): PhraseMatch<AgentRoutine> | null {
  return matchPhrases(transcript, routines);
}
