// What else a word may be when it is not English: one that was cut off, two run together, or gibberish.
import { countMatches } from '../../../../../shared/text/strings.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { logger } from '../../../../core/log/logger.ts';
import { isCommonWord } from '../common-words.ts';
import type { WordSuggestion } from './corrections.ts';
import { englishWords } from '../english-list.ts';
import { frequencies, frequencyRank, isFrequentWord, logProbability } from '../frequency.ts';
import { normalizeToken } from '../normalize.ts';
import { SlicedLoad, type Slices } from '../sliced-load.ts';

const PREFIX_LETTERS = 4;
const WORDS_PER_SLICE = 500;
const SHORTEST_CUT_OFF = 6;
const MOST_LETTERS_ADDED = 3;
const LONGEST_GLUE = 5;
const TAIL_RANK = 5000;
const MOST_VOWELS = 0.8;

/** The short words that may open a run-together pair. "Upvote" and "offsite" are words. */
const GLUE = wordSet(`
  a an the in on at of to for as so no by all any each every some into onto upon with from and or but if
  than then per`);

const HARD_CONSONANT = '[bcdfgjklmnpqstvwxz]';
/** Letter patterns that no English word holds. */
const IMPOSSIBLE = new RegExp(`${HARD_CONSONANT}{4}|[jqvx]${HARD_CONSONANT}|[bcdfgkptw]{2}[jqxz]`);

const log = logger('words');

/** The words under each prefix, as their offsets in the English list. */
function* buildPrefixIndex(): Slices<ReadonlyMap<string, readonly number[]>> {
  const started = Date.now();
  const prefixes = new Map<string, number[]>();
  const english = englishWords();
  let count = 0;
  for (const offset of english.offsets()) {
    if (++count % WORDS_PER_SLICE === 0) yield;
    const word = english.wordAt(offset);
    if (word.length < PREFIX_LETTERS) continue;
    const prefix = word.slice(0, PREFIX_LETTERS);
    const bucket = prefixes.get(prefix);
    if (bucket) bucket.push(offset);
    else prefixes.set(prefix, [offset]);
  }
  log.info(`prefix index built — ${prefixes.size} prefixes in ${Date.now() - started}ms`);
  return prefixes;
}

const prefixIndex = new SlicedLoad(buildPrefixIndex);

export async function warmPrefixIndex(): Promise<void> {
  await prefixIndex.inSlices();
}

export function isEnglishWord(word: string): boolean {
  return isCommonWord(word);
}

/** Completes a cut-off word, when most of the words that it could begin agree on the next few letters. */
export function completeWord(word: string): WordSuggestion | undefined {
  const form = normalizeToken(word);
  if (form.length < SHORTEST_CUT_OFF || isCommonWord(form)) return undefined;
  const longer = (prefixIndex.now().get(form.slice(0, PREFIX_LETTERS)) ?? [])
    .map((offset) => englishWords().wordAt(offset))
    .filter((listed) => listed.length > form.length && listed.startsWith(form))
    .sort((first, second) => first.length - second.length || (first < second ? -1 : 1));
  const [shortest] = longer;
  if (!shortest || shortest.length - form.length > MOST_LETTERS_ADDED) return undefined;
  // "Validator" is a word that the list lacks, and not half of "validatory", which nobody says.
  if (frequencies() && !isFrequentWord(shortest)) return undefined;
  const agreeing = longer.filter((listed) => listed.startsWith(shortest));
  return agreeing.length * 2 < longer.length ? undefined : { word: shortest, reason: 'completion' };
}

/** A glue word and the frequent word after it, when that pair is likelier than the word as it stands. */
function segmentWord(word: string): [string, string] | undefined {
  if (!/^[a-z]{4,24}$/.test(word) || !frequencies() || isFrequentWord(word)) return undefined;
  let best: [string, string] | undefined;
  let bestScore = logProbability(word);
  for (let cut = 1; cut <= LONGEST_GLUE; cut++) {
    const head = word.slice(0, cut);
    const tail = word.slice(cut);
    if (!GLUE.has(head) || tail.length < 3 || frequencyRank(tail) >= TAIL_RANK) continue;
    const score = logProbability(head) + logProbability(tail);
    if (score <= bestScore) continue;
    best = [head, tail];
    bestScore = score;
  }
  return best;
}

export function splitRunTogether(word: string): WordSuggestion | undefined {
  const form = normalizeToken(word);
  const pair = isCommonWord(form) ? undefined : segmentWord(form);
  return pair && { word: pair.join(' '), reason: 'run-together' };
}

/** Whether nobody could pronounce the word as English. */
export function implausible(word: string): boolean {
  const form = normalizeToken(word);
  if (form.length < 4 || /\d/.test(form) || isCommonWord(form)) return false;
  const vowels = countMatches(form, /[aeiouy]/g);
  return vowels === 0 || vowels / form.length > MOST_VOWELS || IMPOSSIBLE.test(form);
}
