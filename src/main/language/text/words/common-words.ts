// Whether a word or phrase is ordinary English, which the passes that learn or rewrite terms must leave alone.
import { splitWords } from '../../../../shared/text/strings.ts';
import { englishWords } from './english-list.ts';
import { COMMON_WORDS } from './lists/common.ts';
import { isModernWord } from './modern-words.ts';
import { normalizePhrase, normalizeToken } from './normalize.ts';

export function isCommonWord(word: string | null | undefined): boolean {
  const form = normalizeToken(word);
  // "Sundays"
  const isBuiltIn = COMMON_WORDS.has(form) || COMMON_WORDS.has(form.replace(/s$/, ''));
  return isBuiltIn || englishWords().has(form) || isModernWord(form);
}

/** True when every word is a common word or a number. */
export function isOrdinaryPhrase(phrase: string | null | undefined): boolean {
  const words = splitWords(normalizePhrase(phrase));
  return words.length > 0 && words.every((word) => /^\d+$/.test(word) || isCommonWord(word));
}
