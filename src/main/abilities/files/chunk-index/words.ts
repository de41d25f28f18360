// The words by which chunks and questions are matched, in English and Arabic.
import { hasArabic, withoutArticle } from '../../../../shared/language/arabic.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { ARABIC_SMALL_WORDS } from '../../../../shared/language/small-words.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

const WORD = /[\p{L}\p{N}][\p{L}\p{N}\p{M}'_-]+/gu;
const MIN_CONTENT_CHARS = 3;

const STOP_WORDS =
  wordSet(`the and for that this with from have has had was were are you your our their its his her they
  them then than but not all any can will would should could into onto over under out about which when where what who whom
  how why there here been being does did done each some such only also just more most other same own too very one two get
  got let may much many`);

function wordsOf(text: string): string[] {
  const words = searchForm(text).match(WORD) ?? [];
  return hasArabic(text)
    ? words.map((word) => (ARABIC_SMALL_WORDS.has(word) ? word : withoutArticle(word)))
    : words;
}

export function contentWords(text: string): string[] {
  return wordsOf(text).filter(
    (word) => word.length >= MIN_CONTENT_CHARS && !STOP_WORDS.has(word) && !ARABIC_SMALL_WORDS.has(word),
  );
}

/** A question made of small words only is matched by those. */
export function questionTerms(text: string): string[] {
  const content = contentWords(text);
  return [...new Set(content.length > 0 ? content : wordsOf(text))];
}
