// A text as the words that the grammar of times reads: folded into one spelling, each with its place in the text.
import { hasArabic, normalizeArabic, westernDigits } from '../../language/arabic.ts';

export interface SaidWord {
  /** In lower case, and Arabic in the spelling of `normalizeArabic`. */
  text: string;
  start: number;
  end: number;
  /** The marks between the word before it and this one, without blanks. */
  marks: string;
}

const PIECES = [
  String.raw`\d{4}[-/]\d{1,2}[-/]\d{1,2}`, // a date
  String.raw`\d{1,2}[./-]\d{1,2}[./-]\d{4}`,
  String.raw`\d{1,2}\/\d{1,2}`,
  String.raw`\d{1,2}[:.]\d\d(?!\d)`, // a clock time
  String.raw`\d{1,2}(?:st|nd|rd|th)(?!\p{L})`,
  String.raw`\d+(?:\.\d+)?`,
  String.raw`[ap]\.m\.?(?!\p{L})`,
  String.raw`(?<!\d)[a-z]+\d[a-z\d]*`, // "B12" and "S24" are names
  String.raw`[\p{L}\p{M}]+(?:['’][\p{L}\p{M}]+)*`,
];
const WORD = new RegExp(PIECES.join('|'), 'giu');

/** What Arabic writes together with the word after it, longest first: "and", "at the", "for", "by". */
const JOINED = ['عال', 'وال', 'بال', 'لل', 'و', 'ف', 'ب', 'ل', 'ع'];
const ARTICLE = 'ال';
/** The article stays with its word, by which the tables know it. */
const withArticle = (joined: string) =>
  joined === 'لل' || (joined.endsWith(ARTICLE) && joined !== ARTICLE) ? ARTICLE : '';

/** «بآب» is "in August", and «باب» a door. */
const BEFORE_MADDA = /^[وفبلع]آ/;

/** "وربع" as "و" and "ربع", where only the second is a known word. `written` is the word before it was folded. */
function parted(word: SaidWord, written: string, isKnown: (text: string) => boolean): SaidWord[] {
  const { text, start, end, marks } = word;
  if (!hasArabic(text) || (isKnown(text) && !BEFORE_MADDA.test(written))) return [word];
  const joined = JOINED.find(
    (lead) => text.startsWith(lead) && isKnown(withArticle(lead) + text.slice(lead.length)),
  );
  if (!joined) return [word];
  const lead = joined === 'لل' ? 'ل' : joined.replace(/ال$/, '');
  const middle = start + lead.length;
  return [
    { text: lead, start, end: middle, marks },
    { text: withArticle(joined) + text.slice(joined.length), start: middle, end, marks: '' },
  ];
}

/** `isKnown` says which Arabic words may stand behind a joined one. */
export function saidWords(text: string, isKnown: (word: string) => boolean = () => false): SaidWord[] {
  const words: SaidWord[] = [];
  let last = 0;
  for (const { 0: found, index } of westernDigits(text).matchAll(WORD)) {
    const marks = text.slice(last, index).replace(/\s/g, '');
    last = index + found.length;
    const folded = normalizeArabic(found)
      .replace('’', "'")
      // As the Gulf writes it: «باچر»
      .replaceAll('چ', 'ج')
      .replace(/^([ap])\.m\.?$/, '$1m');
    words.push(...parted({ text: folded, start: index, end: last, marks }, found, isKnown));
  }
  return words;
}
