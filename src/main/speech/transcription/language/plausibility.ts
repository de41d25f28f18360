// A recogniser pinned to the wrong language still writes something, often confidently. These tell it from speech.
import { languageInfo } from '../../../../shared/language/languages.ts';
import { decodedInTheWrongScript, lettersOf, scriptShare } from '../../../../shared/language/scripts.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { isCommonWord } from '../../../language/text/words/common-words.ts';
import { stripHallucinations } from '../artefacts/hallucinations.ts';

const FIT = { minLetters: 6, latinShare: 0.7 };
const ENGLISH = { minWords: 4, commonShare: 0.5, minLetters: 12, latinShare: 0.6 };
const PAIR_LOOP = { minWords: 6, minCount: 3, share: 0.25 };
const DRESSED_UP = { minWords: 3, latinShare: 0.4 };

const LATIN_WORD = /\p{Script=Latin}[\p{Script=Latin}']*/gu;
const LONGER_ASCII_WORD = /\b[a-z][a-z']+\b/gi;
const ARTICLE_BEFORE_LATIN = /الـ\s*\p{Script=Latin}/u;

export function decodeFitsItsLanguage(text: string, code: string): boolean {
  const scripts = languageInfo(code)?.scripts;
  const letters = lettersOf(text).length;
  if (!scripts || letters === 0) return true;
  if (scripts[0] === 'Latin') return letters < FIT.minLetters || scriptShare(text, 'Latin') >= FIT.latinShare;
  const hasOwnScript = scripts.some((script) => script !== 'Latin' && scriptShare(text, script) > 0);
  return hasOwnScript && !decodedInTheWrongScript(text, code);
}

function isPairLoop(words: string[]): boolean {
  if (words.length < PAIR_LOOP.minWords) return false;
  const pairs = words.slice(1).map((word, index) => `${words[index]} ${word}`);
  const most = Math.max(...Array.from(Map.groupBy(pairs, (pair) => pair).values(), (same) => same.length));
  return most >= PAIR_LOOP.minCount && most / pairs.length >= PAIR_LOOP.share;
}

/** English speech read as Arabic comes back as a loop, or as the English words behind Arabic articles. */
function arabicChallengerJunk(text: string): boolean {
  const words = splitWords(text.replace(/[.,!?؟،:;"'()]/g, ''));
  if (isPairLoop(words)) return true;
  if (words.length < DRESSED_UP.minWords || !ARTICLE_BEFORE_LATIN.test(text)) return false;
  return (
    words.filter((word) => /^\p{Script=Latin}/u.test(word)).length / words.length >= DRESSED_UP.latinShare
  );
}

function isEnglishJunk(text: string): boolean {
  const words = text.match(LATIN_WORD) ?? [];
  const common = words.filter((word) => isCommonWord(word.toLowerCase()));
  return words.length >= ENGLISH.minWords && common.length / words.length < ENGLISH.commonShare;
}

export function plausibleDecode(reading: string, code: string): boolean {
  const { text, removed } = stripHallucinations(reading.trim());
  if (!text || (removed.length > 0 && text.length < reading.trim().length / 2)) return false;
  if (code === 'en') return !isEnglishJunk(text);
  return code !== 'ar' || !arabicChallengerJunk(text);
}

export function englishInsteadOfArabic(text: string): boolean {
  return (
    lettersOf(text).length >= ENGLISH.minLetters &&
    scriptShare(text, 'Latin') >= ENGLISH.latinShare &&
    (text.match(LONGER_ASCII_WORD) ?? []).length >= ENGLISH.minWords
  );
}
