// Writes spoken arithmetic, decimals, percentages and version numbers with digits and symbols. A number is
// rewritten only where the words around it show arithmetic: "I saw it three times last week" stays.
import {
  amountsInDigits,
  inThousands,
  percentagesInDigits,
  phonesInDigits,
} from '../../../../shared/language/arabic-numbers.ts';
import {
  digitsReadOut,
  SCALES,
  spokenDigits,
  spokenNumber,
  TENS,
  UNITS,
} from '../../../../shared/language/english-numbers.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { anyOf, anyPhrase, WORD_END } from '../../../../shared/text/word-sets.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { isClosedClass } from '../words/word-classes.ts';

export interface MathsOptions {
  /** The `maths` flag decides when this is absent. */
  enabled?: boolean;
  /** Writes * and / for × and ÷. */
  ascii?: boolean;
}

interface Rewrite {
  pattern: RegExp;
  /** What `applied` lists for it. */
  label: string;
  /** What the pattern needs at the least. Most texts lack it, and are spared the long pattern, which is slow to compile. */
  mentions: RegExp;
  /** The written form of the captured parts, or nothing to leave the words. `rest` is the text after them. */
  write(parts: string[], rest: string): string | undefined;
}

/** A chain needs one sweep for each operation whose left operand is an earlier one's right. */
const MOST_SWEEPS = 4;

const GAP = String.raw`[ \t]+`;
const WORD_GAP = String.raw`[ \t-]+`;
const NUMBER_WORD = String.raw`${anyPhrase([...UNITS, ...TENS, ...SCALES.keys()])}\b`;
const WRITTEN = String.raw`\d+(?:,\d{3})*(?:\.\d+)?`;
/** "A hundred", "1 hundred" */
const COUNTED = String.raw`(?:an?|${WRITTEN})${GAP}(?=${anyPhrase(SCALES.keys())}\b)`;
/** "A hundred and thirty" */
const AND = String.raw`(?:(?<=\b(?:hundred|thousand)[ \t]+)and${GAP})?`;
const SPOKEN = `(?:${COUNTED})?${NUMBER_WORD}(?:${WORD_GAP}${AND}${NUMBER_WORD})*`;
/** An amount is no longer than this, which keeps a long run of numbers from being rescanned. */
const SHORT_SPOKEN = `(?:${COUNTED})?${NUMBER_WORD}(?:${WORD_GAP}${AND}${NUMBER_WORD}){1,20}`;
const NUMBER = `${WRITTEN}|${SPOKEN}`;
const VARIABLE = String.raw`[a-z]\d+|[b-hj-np-z]`;
const OPERAND = `${NUMBER}|${VARIABLE}`;
const DIGIT = String.raw`(?:\d|${anyPhrase([...UNITS.slice(0, 10), 'oh'])})\b`;

/** A match never starts inside a word or a number, which also keeps a long run of them from being rescanned. */
const EARLIER = String.raw`(?:${NUMBER_WORD}|(?:oh|double|triple)\b)`;
const START = String.raw`\b(?=\w)(?<![\p{L}'’]|\d[.,])(?!(?:${NUMBER_WORD}|oh\b)(?<=\b${EARLIER}${WORD_GAP}[a-z]+))`;
/** Nor does it end inside one: a number is written in digits as a whole, or stays as it was said. */
const MORE = anyPhrase([
  ...UNITS,
  ...TENS,
  ...[...UNITS.slice(4), ...SCALES.keys()].map((word) => `${word}th`),
  ...splitWords('oh double triple fifth eighth ninth twelfth'),
  ...TENS.map((word) => word.replace(/y$/, 'ieth')),
]);
const GOES_ON = String.raw`(?:${WORD_GAP}|(?<=\b(?:${anyPhrase(SCALES.keys())}))${GAP}and${GAP})${MORE}\b`;

const POINT = `${GAP}point${GAP}`;
const SEGMENT_WORD = String.raw`(?:${NUMBER_WORD}|oh\b)`;
const SEGMENT = String.raw`\d{1,4}|${SEGMENT_WORD}(?:${WORD_GAP}${SEGMENT_WORD}){0,2}`;

const HOUR = String.raw`(?:${anyOf(UNITS.slice(1, 13).join(', '))}|1[0-2]|[1-9])`;
/** "Two thousand five hundred" is round, and "twenty-two thousand five hundred" is not. */
const LEAST_EXACT = 100;
const EXACT = /\b(?:zero|oh|hundred|thousand|million)\b.*(?<!hundred|thousand|million|billion)$/i;

const ARITHMETIC_WORD = anyOf(`
  is, was, are, were, equal, equals, plus, minus, times, divided, multiplied, over, per, percent, point, and, or,
  then, so`);
const GOES_ON_LIKE_ARITHMETIC = new RegExp(
  String.raw`^(?: *(?:$|[\n.,;:!?)\]"'])| +(?:[-+×÷=*/%]|${ARITHMETIC_WORD}\b))`,
  'i',
);

/** "Three over", "x plus", "oh point", but not "went over" */
function behindNumber(words: string): RegExp {
  return new RegExp(String.raw`(?:\d|\b(?:[a-z]|oh|${NUMBER_WORD}))${GAP}${words}\b`, 'i');
}

/**
 * "times" and "over" are guarded: they are too common in prose to trust between any two operands.
 */
const OPERATORS = [
  { names: 'multiplied by', glyph: ' × ', ascii: ' * ', guarded: false },
  { names: 'divided by', glyph: ' ÷ ', ascii: ' / ', guarded: false },
  { names: 'is equal to, equal to, equals', glyph: ' = ', ascii: ' = ', guarded: false },
  { names: 'plus', glyph: ' + ', ascii: ' + ', guarded: false },
  { names: 'minus', glyph: ' - ', ascii: ' - ', guarded: false },
  { names: 'times', glyph: ' × ', ascii: ' * ', guarded: true },
  { names: 'over', glyph: ' / ', ascii: ' / ', guarded: true },
];

function phrase(source: string, notBefore = '(?!)'): RegExp {
  return new RegExp(String.raw`${START}${source}${WORD_END}(?!${GOES_ON})(?!${GAP}${notBefore}\b)`, 'giu');
}

const VERSION: Rewrite = {
  pattern: phrase(`(${NUMBER}|oh)${POINT}(${SEGMENT})${POINT}(${SEGMENT})(?:${POINT}(${SEGMENT}))?`, 'point'),
  label: 'version',
  mentions: behindNumber('point'),
  write(parts) {
    const digits = parts.map((part) => spokenNumber(part) ?? spokenDigits(part) ?? '');
    return digits.every((part) => /^\d{1,4}$/.test(part)) ? digits.join('.') : undefined;
  },
};

const DECIMAL: Rewrite = {
  pattern: phrase(`(${NUMBER})${POINT}(${DIGIT}(?:${GAP}${DIGIT})*)`),
  label: '.',
  mentions: behindNumber('point'),
  write([whole = '', fraction = '']) {
    const number = spokenNumber(whole);
    return number && !number.includes('.') ? `${number}.${spokenDigits(fraction)}` : undefined;
  },
};

const PERCENTAGE: Rewrite = {
  pattern: phrase(`(${NUMBER})${GAP}per ?cent`, '(?:sign|symbol)'),
  label: '%',
  mentions: behindNumber('per ?cent'),
  write([amount = '']) {
    const number = spokenNumber(amount);
    return number && `${number}%`;
  },
};

/** The figures of an exact amount. "Five thousand" and "a hundred and one reasons" are written out. */
function exactAmount(said: string): string | undefined {
  const number = /\band one$/i.test(said) ? undefined : spokenNumber(said);
  const isExact = EXACT.test(said) || Number(number?.replace(/0+$/, '')) >= LEAST_EXACT;
  return number && isExact ? inThousands(Number(number)) : undefined;
}

const MONEY = anyOf(
  'dollars, pounds, euros, cents, pence, bucks, quid, riyals, dirhams, dinars, rupees, lira, yen',
);
/** "One thousand two hundred and fifty dollars". Plain amounts stay: "two hundred and fifty of them". */
const SUM: Rewrite = {
  pattern: phrase(String.raw`(?<=[\p{L}\p{N},;:][ \t])(${SHORT_SPOKEN})(?=${GAP}${MONEY}\b(?! of\b))`),
  label: 'amount',
  mentions: /\b(?:hundred|thousand|million)\b/i,
  write: ([said = '']) => exactAmount(said),
};

const CURRENCIES = new Map([
  ['dollar', '$'],
  ['pound', '£'],
  ['euro', '€'],
]);
const CURRENCY = [...CURRENCIES.keys()].join('|');

/** "A bill for four hundred and fifty pounds". Elsewhere pounds are also a weight. */
const PRICE_FOR: Rewrite = {
  pattern: phrase(`(?<=\\bfor${GAP})(${SHORT_SPOKEN})${GAP}(${CURRENCY})s`, 'of'),
  label: 'price',
  mentions: /\bfor\b/i,
  write([said = '', currency = '']) {
    const amount = exactAmount(said);
    return amount && `${CURRENCIES.get(currency.toLowerCase())}${amount}`;
  },
};

/** One digit of a number that is read out: "seven", "oh", "double four" */
const DOUBLED = `(?:(?:double|triple)${GAP})?`;
const READ_OUT = DOUBLED + DIGIT;
const LEAST_READ_OUT = 3;

/** Whether somebody counts: "one two, one two" */
const isCount = (digits: string) => '0123456789'.includes(digits) || '9876543210'.includes(digits);

const LEAST_OF_PHONE = 6;

/** "Oh seven seven double oh, nine double oh, …", "five five five, oh one nine eight", but not "five, four, three, …" */
const PHONE: Rewrite = {
  pattern: phrase(`(${READ_OUT}(?:,?${GAP}${READ_OUT}){4,18})(?!,?${GAP}(?:${READ_OUT}|hundred))`),
  label: 'phone',
  mentions: new RegExp(String.raw`\b${DIGIT},?${GAP}${READ_OUT}`, 'i'),
  write([said = '']) {
    const groups = said.split(',').map((group) => spokenDigits(group.trim()) ?? '');
    const digits = groups.join('');
    if (digits.length < LEAST_OF_PHONE || isCount(digits)) return undefined;
    // "Six four, six three, seven five" is a score.
    const isGrouped =
      groups.every((group) => group.length > 1) &&
      groups.some((group) => group.length > 2 && !isCount(group));
    return isGrouped || digits.startsWith('0') ? digits : undefined;
  },
};

const IN_TWOS = String.raw`(?:${anyPhrase([...UNITS.slice(10), ...TENS])}(?:${WORD_GAP}${DIGIT})?|${DIGIT}${GAP}hundred\b)`;
/** "Oh one oh, twenty two, thirty three, …", "oh seven seven double oh, nine hundred, one two three" */
const PHONE_IN_TWOS: Rewrite = {
  pattern: phrase(
    `((?:oh|zero)(?:,?${GAP}(?:${IN_TWOS}|${READ_OUT})){4,14})(?!,?${GAP}(?:${READ_OUT}|${IN_TWOS}))`,
  ),
  label: 'phone',
  mentions: /\b(?:oh|zero)\b/i,
  write([said = '']) {
    const digits = digitsReadOut(said);
    return digits && digits.length >= 9 ? digits : undefined;
  },
};

/** "Room two oh five", "my order number is four seven two, nine one". `joint` stands between its groups. */
function numberOf(names: string, joint: string): Rewrite {
  const name = anyOf(names);
  const group = `${READ_OUT}(?:${GAP}${READ_OUT})`;
  return {
    pattern: phrase(
      `(?<=\\b${name}(?:${GAP}(?:number|code|is)){0,2}${GAP})(${group}{1,14}(?:,${GAP}${group}{1,5}){0,4})`,
    ),
    label: 'number',
    mentions: new RegExp(String.raw`\b${name}\b`, 'i'),
    write([said = '']) {
      const groups = said.split(',').map((digits) => spokenDigits(digits.trim()));
      return groups.join('').length < LEAST_READ_OUT ? undefined : groups.join(joint);
    },
  };
}
const LONG_NUMBER = numberOf(
  'extension, code, pin, number, order number, reference, ticket, invoice, case, ends in, ending in',
  '',
);
const PLACE_NUMBER = numberOf('room, flat, flight, gate, apartment, bus, ward, unit, suite', ', ');

const MONTH = anyOf(
  `january, february, march, april, may, june, july, august, september, october, november, december`,
);
const BEFORE_A_YEAR = `(?:${MONTH}|${anyOf('in, since, from, until, till, by, of, before, after, year')}|\\d{4} to)`;
/** Whether a year or a time ends before this: no noun follows that it would count. */
function endsPhrase(rest: string): boolean {
  const [next = ''] = /^ *[^\s.,;:!?)]*/.exec(rest) ?? [];
  return (
    next.trim() === '' || isClosedClass(next) || /^ (?:today|tomorrow|tonight|sharp|please)$/i.test(next)
  );
}

/** "In nineteen sixty eight", "in two thousand and nine", but "in twenty ten-minute steps" */
const YEAR: Rewrite = {
  pattern: phrase(
    `(?<=\\b${BEFORE_A_YEAR},?${GAP})(eighteen|nineteen|twenty|two thousand(?: and)?)${WORD_GAP}(oh${WORD_GAP}${DIGIT}|${NUMBER_WORD}(?:${WORD_GAP}${DIGIT})?)`,
  ),
  label: 'year',
  mentions: /\b(?:eighteen|nineteen|twenty|two thousand)\b/i,
  write([century = '', said = ''], rest) {
    const isOfThousand = /thousand/i.test(century);
    const year = (spokenDigits(said) ?? spokenNumber(said) ?? '').padStart(isOfThousand ? 2 : 0, '0');
    const isYear = /^\d\d$/.test(year) && endsPhrase(rest);
    return isYear ? `${isOfThousand ? 20 : spokenNumber(century)}${year}` : undefined;
  },
};

/** "Nineteen dollars and ninety-nine cents", "four pounds fifty" */
const PRICE: Rewrite = {
  pattern: phrase(
    `(${NUMBER})${GAP}(${CURRENCY})s?${GAP}(?:(?:and${GAP})?(${NUMBER})${GAP}(?:cents?|pence)|(${anyPhrase(TENS)}(?:${WORD_GAP}${DIGIT})?)(?!${GAP}[\\p{L}]+s\\b))`,
  ),
  label: 'price',
  mentions: new RegExp(String.raw`\b(?:${CURRENCY})s?\b`, 'i'),
  write([whole = '', currency = '', part = '']) {
    const [units, hundredths] = [spokenNumber(whole), spokenNumber(part)];
    const isPlain = units && hundredths && !units.includes('.') && Number(hundredths) < 100;
    return isPlain
      ? `${CURRENCIES.get(currency.toLowerCase())}${inThousands(Number(units))}.${hundredths.padStart(2, '0')}`
      : undefined;
  },
};

const HOUR_AND_MINUTES = String.raw`(${HOUR})${WORD_GAP}(oh${WORD_GAP}${DIGIT}|0\d|1[3-9]|[2-5]\d|${NUMBER_WORD}(?:${WORD_GAP}${DIGIT})?)`;

/** "Seven forty-five p.m.", "7 45 p.m.", but "May 5 10 a.m." */
const CLOCK: Rewrite = {
  pattern: phrase(
    String.raw`${HOUR_AND_MINUTES}(?=${GAP}(?:[ap]\.?m\b|in the (?:morning|afternoon|evening)\b|at night\b))`,
  ),
  label: 'clock',
  mentions: /\b(?:[ap]\.?m|in the (?:morning|afternoon|evening)|at night)\b/i,
  write([hour = '', minute = '']) {
    const minutes = spokenDigits(minute) ?? spokenNumber(minute) ?? '';
    return /^[0-5]\d$/.test(minutes) ? `${spokenNumber(hour)}:${minutes}` : undefined;
  },
};

/** "The meeting is at nine thirty", but "at five ten-minute intervals" */
const CLOCK_AT: Rewrite = {
  ...CLOCK,
  pattern: phrase(`(?<=\\b(?:at|by|until|till)${GAP})${HOUR_AND_MINUTES}`),
  mentions: /\b(?:at|by|until|till)\b/i,
  write: (parts, rest) => (endsPhrase(rest) ? CLOCK.write(parts, rest) : undefined),
};

/** "One thirty over eighty-five" is 130/85. */
const BLOOD_PRESSURE: Rewrite = {
  pattern: phrase(
    String.raw`(one|two)${WORD_GAP}(${NUMBER_WORD}(?:${WORD_GAP}${DIGIT})?)${GAP}over${GAP}(${NUMBER})`,
  ),
  label: '/',
  mentions: behindNumber('over'),
  write([hundreds = '', rest = '', lower = '']) {
    const [more = '', below] = [spokenNumber(rest), spokenNumber(lower)];
    return /^\d\d$/.test(more) && below ? `${spokenNumber(hundreds)}${more}/${below}` : undefined;
  },
};

const IS_VARIABLE = new RegExp(`^(?:${VARIABLE})$`, 'i');

/** Written 130/85, while twenty over two is 20 / 2 */
function isBloodPressure(operands: readonly (string | undefined)[]): boolean {
  const [upper = 0, lower = 0] = operands.map(Number);
  return upper >= 70 && upper <= 260 && lower >= 30 && lower < upper;
}

function operation(names: string, sign: string, guarded: boolean): Rewrite {
  return {
    pattern: phrase(`(${OPERAND})${GAP}${anyOf(names, GAP)}${GAP}(${OPERAND})`),
    label: sign.trim(),
    mentions: behindNumber(anyOf(names, GAP)),
    write(operands, rest) {
      const variables = operands.filter((operand) => IS_VARIABLE.test(operand)).length;
      if (variables === 2 || (guarded && (variables > 0 || !GOES_ON_LIKE_ARITHMETIC.test(rest))))
        return undefined;
      const written = operands.map((operand) =>
        IS_VARIABLE.test(operand) ? operand : spokenNumber(operand),
      );
      if (!written.every(Boolean)) return undefined;
      return written.join(names === 'over' && isBloodPressure(written) ? '/' : sign);
    },
  };
}

/** "7 × 8 is fifty-six" */
const RESULT: Rewrite = {
  pattern: phrase(`(?<=\\d [-+×÷*/] \\d+${GAP}(?:is|are|makes?)${GAP})(${NUMBER})`, 'of'),
  label: 'result',
  mentions: /\d [-+×÷*/] \d/,
  write: ([result = '']) => spokenNumber(result),
};

function rewrites(form: 'glyph' | 'ascii'): Rewrite[] {
  const operations = OPERATORS.map((operator) => operation(operator.names, operator[form], operator.guarded));
  return [
    VERSION,
    DECIMAL,
    PERCENTAGE,
    PRICE,
    PHONE_IN_TWOS,
    LONG_NUMBER,
    PLACE_NUMBER,
    PHONE,
    YEAR,
    BLOOD_PRESSURE,
    CLOCK,
    CLOCK_AT,
    PRICE_FOR,
    SUM,
    ...operations,
    RESULT,
  ];
}

const REWRITES = { glyph: rewrites('glyph'), ascii: rewrites('ascii') };

function applyRewrite(text: string, rewrite: Rewrite, applied: string[]): string {
  let result = '';
  let copied = 0;
  for (const match of text.matchAll(rewrite.pattern)) {
    const end = match.index + match[0].length;
    const written = rewrite.write(match.slice(1).filter(Boolean), text.slice(end));
    if (!written) continue;
    applied.push(rewrite.label);
    result += text.slice(copied, match.index) + written;
    copied = end;
  }
  return result + text.slice(copied);
}

export function applySpokenMaths(
  text: string,
  options: MathsOptions = {},
): { text: string; applied: string[] } {
  const applied: string[] = [];
  if (!(options.enabled ?? FLAGS.maths)) return { text, applied };
  let result = amountsInDigits(phonesInDigits(percentagesInDigits(text)));
  if (result !== text) applied.push('number');
  for (let sweep = 0; sweep < MOST_SWEEPS; sweep++) {
    const before = result;
    for (const rewrite of REWRITES[options.ascii ? 'ascii' : 'glyph'])
      if (rewrite.mentions.test(result)) result = applyRewrite(result, rewrite, applied);
    if (result === before) break;
  }
  return { text: result, applied };
}
