// Whether a word or phrase is ordinary English, which the passes that learn or rewrite terms must leave alone.
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { englishWords } from './english-list.ts';
import { COMMON_WORDS } from './lists/common.ts';
import { isModernWord } from './modern-words.ts';
import { normalizePhrase, normalizeToken } from './normalize.ts';

/** Spoken fillers and discourse words, which never make a phrase unusual. */
const FILLERS = wordSet(`
  uh uhh um umm umhum er err erm ah ahh oh ohh eh hm hmm mm mmm mhm huh yeah yep yup nah like well so okay ok
  right anyway basically actually literally honestly`);

/** An ending, and the stems that what is left without it may stand for. */
const SUFFIX_RULES: readonly (readonly [string, (rest: string) => string[]])[] = [
  ['ies', (rest) => [`${rest}y`, `${rest}ie`]],
  ['es', (rest) => [rest, `${rest}e`]],
  ['s', (rest) => [rest]],
  ['ed', (rest) => [rest, `${rest}e`, rest.slice(0, -1)]],
  ['ing', (rest) => [rest, `${rest}e`, rest.slice(0, -1)]],
  ['er', (rest) => [rest, `${rest}e`]],
  ['est', (rest) => [rest, `${rest}e`]],
  ['ly', (rest) => [rest, `${rest}e`, `${rest}l`]],
  ['ion', (rest) => [rest, `${rest}e`]],
  ['ions', (rest) => [rest, `${rest}e`]],
  ['ment', (rest) => [rest]],
  ['ments', (rest) => [rest]],
  ['ness', (rest) => [rest, `${rest}y`]],
  ['ful', (rest) => [rest]],
  ['less', (rest) => [rest]],
  ['able', (rest) => [rest, `${rest}e`]],
  ['ers', (rest) => [rest, `${rest}e`]],
];

function stemsOf(word: string): string[] {
  return SUFFIX_RULES.filter(([ending]) => word.endsWith(ending) && word.length - ending.length >= 2)
    .flatMap(([ending, stems]) => stems(word.slice(0, -ending.length)))
    .filter((stem) => stem.length >= 3);
}

function isListed(word: string): boolean {
  return COMMON_WORDS.has(word) || englishWords().has(word) || isModernWord(word);
}

export function isCommonWord(word: string | null | undefined): boolean {
  const form = normalizeToken(word);
  return form !== '' && (isListed(form) || stemsOf(form).some(isListed));
}

/** True when every word is a common word, a filler or a number. */
export function isOrdinaryPhrase(phrase: string | null | undefined): boolean {
  const words = splitWords(normalizePhrase(phrase));
  return (
    words.length > 0 && words.every((word) => FILLERS.has(word) || /^\d+$/.test(word) || isCommonWord(word))
  );
}
