// Finishes the Arabic sentences of a dictation: Arabic marks, question marks, and no fillers at the edges.
import { trimBothOf, trimEndOf } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import type { IsSaidEnd } from '../format/said-ends.ts';
import { readArabic } from './arabic-questions.ts';

export type DigitStyle = 'keep' | 'western' | 'arabic';
export type ArabicChange = 'arabic marks' | 'edge fillers' | 'question' | 'digits';

interface Sentence {
  body: string;
  /** Empty only for a last sentence that has none. */
  marks: string;
  /** The closing quotes and brackets after the marks, and the white space after those. */
  after: string;
}

const ARABIC_LETTER = /[\u0621-\u064A\u066E-\u06D3]/;
const SENTENCE_END = /(?<![.!?؟…])([.!?؟…]+)(["'”’)\]]*(?:\s+|$))/g;
const HESITATION = /^(?:[اأإ]م{3,}|م{3,}|[اآ]ه{2,}|[اآ]{2,}ه*)[،,]*$/;
const FILLER = /^يعن[يى][،,]*$/;
/** In "يعني إيه" it is the verb, and in "يعني إذا ما بدك تيجي" it explains. */
const BELONGS_TO_YANI = /^(?:[إا]ي[هش]|شو|وش|شنو|[إا]ذا|لو|لما|[أإا]نه?)(?![\p{L}\p{M}])/u;
const ARABIC_DIGITS = '٠١٢٣٤٥٦٧٨٩';
/** Trimming never leaves a sentence fewer words than this. */
const FEWEST_WORDS = 2;

function splitSentences(text: string): Sentence[] {
  const sentences: Sentence[] = [];
  let start = 0;
  for (const { 0: end, 1: marks = '', 2: after = '', index } of text.matchAll(SENTENCE_END)) {
    sentences.push({ body: text.slice(start, index), marks, after });
    start = index + end.length;
  }
  const body = text.slice(start).trimEnd();
  return [...sentences, { body, marks: '', after: text.slice(start + body.length) }];
}

function isArabic(body: string): boolean {
  const words = splitWords(body);
  const arabic = words.filter((word) => ARABIC_LETTER.test(word)).length;
  const latin = words.filter((word) => /\p{Script=Latin}/u.test(word) && !ARABIC_LETTER.test(word)).length;
  return arabic > 0 && arabic >= latin;
}

function writeArabicMarks(body: string): string {
  return body
    .replace(/,(?=\s|$)/g, '،')
    .replace(/;(?=\s|$)/g, '؛')
    .replace(/(?<!\s)\s+(?=[،؛؟])/g, '')
    .replace(/([،؛])(?=[^\s\p{Nd}])/gu, '$1 ')
    .replace(/([،؛])(?:\s*[،؛,;])+/g, '$1');
}

function trimEdgeFillers(body: string): string {
  const spans = [...body.matchAll(/\S+/g)];
  const wordAt = (position: number) => spans[position]?.[0] ?? '';
  let first = 0;
  let last = spans.length - 1;
  const mayTrim = (word: string) =>
    last - first >= FEWEST_WORDS && (FILLER.test(word) || HESITATION.test(word));
  while (mayTrim(wordAt(first)) && !BELONGS_TO_YANI.test(wordAt(first + 1))) first++;
  while (mayTrim(wordAt(last))) last--;
  return trimBothOf(
    body.slice(spans[first]?.index, (spans[last]?.index ?? 0) + wordAt(last).length),
    /[،,\s]/,
  );
}

function settleMarks(marks: string): string {
  if (/[?؟]/.test(marks)) return '؟';
  if (marks.length <= 1 || marks === '...' || trimEndOf(marks, /!/) === '') return marks;
  return marks.endsWith('!') ? '!' : '.';
}

function convertDigits(body: string, style: DigitStyle): string {
  if (style === 'western') return body.replace(/[٠-٩]/g, (digit) => String(ARABIC_DIGITS.indexOf(digit)));
  return style === 'arabic' ? body.replace(/\d/g, (digit) => ARABIC_DIGITS.charAt(Number(digit))) : body;
}

function finishSentence(
  { body, marks, after }: Sentence,
  digits: DigitStyle,
  changes: Set<ArabicChange>,
  isSaid?: IsSaidEnd,
): string {
  if (!isArabic(body)) return body + marks + after;
  const marked = writeArabicMarks(body);
  if (marked !== body) changes.add('arabic marks');
  const trimmed = trimEdgeFillers(marked);
  if (trimmed !== marked) changes.add('edge fillers');

  let settled = settleMarks(marks);
  const mayAsk = settled === '' || (settled === '.' && !isSaid?.(body, settled));
  const reading = mayAsk ? readArabic(trimmed) : 'unknown';
  // The recogniser's stop says something too.
  if (reading === 'asks' || (settled === '' && reading === 'may ask')) {
    settled = '؟';
    changes.add('question');
  }
  if (settled !== marks && !changes.has('question')) changes.add('arabic marks');

  const converted = convertDigits(trimmed, digits);
  if (converted !== trimmed) changes.add('digits');
  return converted + settled + after;
}

export function finishArabic(
  text: string,
  { digits = 'keep', isSaid }: { digits?: DigitStyle; isSaid?: IsSaidEnd } = {},
): { text: string; changes: ArabicChange[] } {
  if (!ARABIC_LETTER.test(text)) return { text, changes: [] };
  const changes = new Set<ArabicChange>();
  const joined = splitSentences(text)
    .map((sentence) => finishSentence(sentence, digits, changes, isSaid))
    .join('');
  const finished = joined.replace(/،\s*(?=[؟.!])/g, '');
  if (finished !== joined) changes.add('arabic marks');
  return { text: finished, changes: [...changes] };
}
