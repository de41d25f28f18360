// Which language a document is in: its date is written in it, and its words are broken at the ends of lines by its rules.
import { countMatches } from '../../../../shared/text/strings.ts';
import { anyOf, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';

interface Language {
  locale: string;
  contents: string;
}

const ENGLISH: Language = { locale: 'en-GB', contents: 'Contents' };
const ARABIC: Language = { locale: 'ar-EG', contents: 'المحتويات' };

/** With small words that every text of theirs has, and hardly any other. */
const OTHERS: readonly [Language, words: string][] = [
  [
    { locale: 'de', contents: 'Inhalt' },
    'der, die, das, und, ist, nicht, mit, für, ein, eine, den, dem, von, zum, zur, bis, ich, wir, Sie',
  ],
  [
    { locale: 'fr', contents: 'Sommaire' },
    'le, la, les, des, et, est, une, du, pour, que, dans, avec, nous, vous, au',
  ],
  [{ locale: 'es', contents: 'Índice' }, 'el, la, los, las, y, es, una, del, para, que, por, con, su, al'],
  [{ locale: 'it', contents: 'Indice' }, 'il, la, gli, e, è, una, della, del, per, che, con, di, non, al'],
  [{ locale: 'pt', contents: 'Índice' }, 'o, a, os, as, e, é, uma, da, do, para, que, com, não, em'],
  [{ locale: 'nl', contents: 'Inhoud' }, 'de, het, een, en, is, niet, met, voor, van, op, wij, u'],
  [{ locale: 'tr', contents: 'İçindekiler' }, 've, bir, bu, için, ile, olarak, değil, da, de'],
  [{ locale: 'pl', contents: 'Spis treści' }, 'i, w, na, z, do, nie, jest, się, oraz, że, dla'],
];
const ENGLISH_WORDS =
  'the, and, of, to, a, is, in, for, with, on, you, we, I, are, by, at, this, that, be, will, from';

const counted = [[ENGLISH, ENGLISH_WORDS] as const, ...OTHERS].map(([language, words]) => ({
  language,
  pattern: new RegExp(`${WORD_START}${anyOf(words)}${WORD_END}`, 'giu'),
}));

export function languageOf(text: string, rtl: boolean): Language {
  if (rtl) return ARABIC;
  const hits = counted.map(({ pattern }) => countMatches(text, pattern));
  return counted[hits.indexOf(Math.max(...hits))]?.language ?? ENGLISH;
}
