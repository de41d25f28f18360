// Holds the figures of a draft to its sources: each stands in one, or comes from a sum that the draft shows.
import { readAmount } from '../../../../shared/documents/amount.ts';
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { percentagesInDigits } from '../../../../shared/language/arabic-numbers.ts';
import { NUMBERS_BELOW_HUNDRED } from '../../../../shared/language/english-numbers.ts';
import { escapeRegExp } from '../../../../shared/text/strings.ts';
import { anyOf, anyPhrase, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';
import { CITATION } from './citations.ts';
import type { Corpus } from './corpus.ts';

const NUMBER = String.raw`\d{1,30}(?:[.,]\d{1,15}){0,8}`;
const FIGURE = new RegExp(String.raw`[$€£]?${NUMBER}\s?%?`, 'g');
const YEAR = /^(?:19|20)\d\d$/;
/** A shorter one stands in every document, as the 3 of a clause does. */
const LEAST_DIGITS = 3;

const SIGNS: readonly [sign: string, words: string][] = [
  ['%', '٪, percent, per cent, pct, prozent, pour cent, por ciento'],
  ['€', 'eur, euro, euros, يورو'],
  ['$', 'usd, dollar, dollars, دولار'],
  ['£', 'gbp, pound, pounds'],
];
const SIGN_WORDS = SIGNS.map(([sign, words]) => ({
  sign,
  words: new RegExp(`(?<!\\p{L})${anyOf(words)}${WORD_END}`, 'giu'),
}));
/** "5 to 7%" and "$5–7" give their sign once. */
const RANGE = String.raw`\s?(?:[-‐-―−/]|to|and|or|bis|à|إلى|الى|حتى|أو|و)\s?`;
const NUMBER_WORDS = new RegExp(
  `${WORD_START}${anyPhrase(NUMBERS_BELOW_HUNDRED.keys(), '[ -]')}(?=(?:${RANGE}[\\p{L}\\d.]+)?\\s?[%€$£])`,
  'giu',
);

/** "five per cent" and «٥ بالمئة» as "5 %". */
function withSigns(text: string): string {
  let written = percentagesInDigits(westernDigits(text));
  for (const { sign, words } of SIGN_WORDS) written = written.replace(words, () => sign);
  return written.replace(NUMBER_WORDS, (words) =>
    String(NUMBERS_BELOW_HUNDRED.get(words.toLowerCase().replace('-', ' ')) ?? words),
  );
}

/** As English writes numbers, and as German does: "1,234.5" and "1.234,5". No number says which it is. */
const inEnglish = (text: string) => text.replace(/(?<=\d),(?=\d{3}\b)/g, '');
const inGerman = (text: string) =>
  text.replace(/(?<=\d)\.(?=\d{3}(?!\d))/g, '').replace(/(?<=\d),(?=\d)/g, '.');
const readingsOf = (text: string) => [inEnglish(text), inGerman(text)];

/** A short one needs its sign: the 3 of a clause, or of "3 months", is no "3%". In a table the sign may stand above. */
function isIn(known: string, figure: string, number: string): boolean {
  const bare = String.raw`(?<![\d.])${escapeRegExp(number.replace(/\.0+$/, ''))}(?!\d)`;
  const [sign] = /[%$€£]/.exec(figure) ?? [];
  if (!sign || number.length >= LEAST_DIGITS) return new RegExp(bare).test(known);
  const itself = escapeRegExp(sign);
  const before = String.raw`${itself}\s?(?:${NUMBER}${RANGE})?${bare}`;
  const after = String.raw`${bare}(?:\.0+)?(?:${RANGE}${NUMBER})?\s?${itself}`;
  return new RegExp(String.raw`${before}|${after}|\|\s*${bare}\s*(?:\||$)`, 'im').test(known);
}

interface Value {
  number: number;
  isShare?: boolean;
}

const OPERATOR = String.raw`[-−–+×*·÷/()]|(?<!\p{L})x(?!\p{L})`;
const TOKEN = new RegExp(String.raw`${NUMBER}\s?%?|${OPERATOR}`, 'giu');

const valueOf = (figure: string): Value => {
  const number = readAmount(figure.replace('%', ''))?.value ?? NaN;
  return figure.includes('%') ? { number: number / 100, isShare: true } : { number };
};

/** What a sum gives, such as "2 months × 1.5%". Words and units between its parts say nothing. NaN for any other text. */
function resultOf(written: string): number {
  const tokens = written.match(TOKEN) ?? [];
  // Only what belongs together: "In 2026 they owe 100 - 40" begins at 100.
  const isNumber = (token = '') => /^\d/.test(token);
  const start = tokens.findLastIndex((token, at) => isNumber(token) && isNumber(tokens[at - 1]));
  const rest = tokens.slice(Math.max(0, start));
  if (rest.filter(isNumber).length < 2) return NaN;

  const next = (...operators: string[]) => operators.includes(rest[0] ?? '') && rest.shift();
  function part(): Value {
    if (next('-', '−', '–')) return { number: -part().number };
    if (!next('(')) return valueOf(rest.shift() ?? '');
    const inside = total();
    return next(')') ? inside : { number: NaN };
  }
  function product(): Value {
    let value = part();
    for (
      let sign = next('×', '*', '·', 'x', 'X', '÷', '/');
      sign;
      sign = next('×', '*', '·', 'x', 'X', '÷', '/')
    ) {
      const factor = part().number;
      value = { number: '÷/'.includes(sign) ? value.number / factor : value.number * factor };
    }
    return value;
  }
  function total(): Value {
    let value = product();
    for (let sign = next('+', '-', '−', '–'); sign; sign = next('+', '-', '−', '–')) {
      const { number, isShare } = product();
      // "200 + 5%" adds a share of the 200.
      const added = isShare && !value.isShare ? value.number * number : number;
      value = { ...value, number: value.number + (sign === '+' ? added : -added) };
    }
    return value;
  }
  const { number } = total();
  return rest.length === 0 ? number : NaN;
}

const SHOWN_RESULT = new RegExp(String.raw`([^=\n]{3,200})=\s*([$€£]?(${NUMBER})\s?%?)`, 'g');

/** Whoever shows the sum has worked the figure out, and what it is made of is tested by itself. */
function workedOut(draft: string): Set<string> {
  const right = Array.from(draft.matchAll(SHOWN_RESULT)).filter(([, sum = '', figure = '', number = '']) => {
    const { number: shown, isShare } = valueOf(figure.replace(/[$€£]/, ''));
    const result = resultOf(sum);
    // It may be rounded.
    const decimals = /[.,](\d{1,2})$/.exec(number)?.[1]?.length ?? 0;
    const within = 0.51 * 10 ** -decimals * (isShare ? 0.01 : 1);
    return Math.abs(result - shown) <= within;
  });
  return new Set(right.map(([, , , number = '']) => number));
}

/**
 * The draft's figures, as it writes them, that no source has and that no sum gives. Small plain numbers and years are not
 * tested.
 */
export function unsupportedFigures(draft: string, corpus: Corpus): string[] {
  const sources = withSigns(corpus.sources.flatMap(({ pages }) => pages).join('\n'));
  const known = readingsOf(sources).join('\n');
  const tested = workedOut(draft);
  return (westernDigits(draft).replace(CITATION, ' ').match(FIGURE) ?? [])
    .map((figure) => figure.trim())
    .filter((figure) => {
      const number = figure.replace(/[^\d.,]/g, '');
      const isTelling = number.length >= LEAST_DIGITS || /[.%$€£]/.test(figure);
      if (!isTelling || YEAR.test(number) || tested.has(number)) return false;
      tested.add(number);
      return !readingsOf(number).some((reading) => isIn(known, figure, reading));
    });
}
