// The one tokenizer of the index and of Ask. What the index stores are hashes of these tokens, so whatever changes
// their making makes the index rebuild its search rows.
import { hasArabic, joinedForms, withoutArticle } from '../../../../shared/language/arabic.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { ARABIC_SMALL_WORDS } from '../../../../shared/language/small-words.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

const MIN_LENGTH = 2;
const WORDS = /[\p{L}\p{N}]+/gu;
/** Several times faster, and the same for a text that it covers. */
const ASCII_WORDS = /[a-z\d]+/g;
const BEYOND_ASCII = /[^\0-\x7f]/;

const STOP_EN =
  wordSet(`a an and are as at be been but by did do does for from had has have he her his how i if in
  into is it its me my of on or our she so than that the their them then there these they this those to was we were
  what when where which who whom why will with would you your about all any can could should just also get got tell
  told say said meeting meetings call calls today yesterday week month last first`);

const STOP_AR = wordSet(
  `${[...ARABIC_SMALL_WORDS].join(' ')} ${searchForm('اجتماع اجتماعات النهارده اليوم امبارح أمس')}`,
);

function stemArabic(token: string): string {
  const stem = withoutArticle(token);
  return stem.length >= 5 && stem.endsWith('ات') ? stem.slice(0, -2) : stem;
}

/** Endings in the order in which they are tried, with the length that a word must exceed to lose one. */
const ENGLISH_ENDINGS: readonly [ending: RegExp, longerThan: number, replacement: string][] = [
  [/ies$/, 4, 'y'],
  [/ing$/, 5, ''],
  [/ed$/, 4, ''],
  [/(?<=ss|x|ch|sh)es$/, 4, ''],
  [/(?<!s)s$/, 3, ''],
];

function stemEnglish(token: string): string {
  for (const [ending, longerThan, replacement] of ENGLISH_ENDINGS)
    if (token.length > longerThan && ending.test(token)) return token.replace(ending, replacement);
  return token;
}

const stem = (token: string) => (hasArabic(token) ? stemArabic(token) : stemEnglish(token));

/** What to look for in stored texts, in the order of the question. */
export function wordsToFind(question: string, max = Infinity): Set<string> {
  const tokens = [...new Set(tokenize(question))].slice(0, max);
  return new Set(tokens.flatMap(joinedForms));
}

/** The words that carry meaning, folded and stemmed, in their order and with repeats. */
export function tokenize(text: string): string[] {
  const words = BEYOND_ASCII.test(text)
    ? searchForm(text).match(WORDS)
    : text.toLowerCase().match(ASCII_WORDS);
  return (words ?? [])
    .filter((word) => word.length >= MIN_LENGTH && !STOP_EN.has(word) && !STOP_AR.has(word))
    .map(stem)
    .filter((token) => token.length >= MIN_LENGTH && !STOP_AR.has(token));
}
