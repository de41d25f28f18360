// Some recognisers write neither marks nor capitals. These passes add what a reader needs, where no model does.
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { splitWords, upperFirst } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { markSureQuestions } from '../../../language/text/cues/questions.ts';
import { isCommonWord } from '../../../language/text/words/common-words.ts';
import { findSentences } from './sentences.ts';

const MARK = /[.,!?;:…](?:\s|$)/;

/** `heard` is the text as the recogniser gave it. */
export function isUnmarked(heard: string): boolean {
  return !MARK.test(heard) && !/\p{Lu}/u.test(heard) && !hasArabic(heard);
}

/** "The drilling starts at six my father is ill" as two sentences. Marks and breaks that were said are enough. */
export function writeSentences(text: string): string {
  if (MARK.test(text) || text.includes('\n')) return text;
  const words = splitWords(text);
  return findSentences(words)
    .map(({ start, end, isWhole }) => upperFirst(words.slice(start, end).join(' ')) + (isWhole ? '.' : ''))
    .join(' ');
}

/** In small letters these are words too, which hardly anybody says. */
const NAMES = wordSet(`
  jack john joe sam mike charlie tom ben bob harry jimmy joey bobby luke ted matt carl maria terry jenny beth marc peter mary
  tony billy nick roger martin dan carol sally barney victor molly ken graham nelson french dutch japan`);
const STREET = /(?<=\p{Ll} \p{Lu}\p{Ll}+ )(?:street|road|avenue|lane|square|airport)\b/gu;

/** For a text that no later pass looks at */
export function writeAllMarks(text: string): string {
  return capitaliseNames(markSureQuestions(writeSentences(text)));
}

/** A word that no list of English words holds is a name: "hassan". */
export function capitaliseNames(text: string): string {
  const isName = (word: string) => NAMES.has(word) || !isCommonWord(word);
  return text
    .replace(
      /(?<![\p{L}\p{N}\p{Co}\u0002@./_'’-])\p{Ll}{3,}(?![\p{L}\p{N}@/_-]|\.\p{L}{2}|['’](?!s\b))/gu,
      (word) => (isName(word) ? upperFirst(word) : word),
    )
    .replace(STREET, upperFirst);
}
