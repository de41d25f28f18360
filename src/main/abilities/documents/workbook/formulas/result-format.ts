// The number format of a formula's result. Its unit is reckoned from the units of what it is made of: money by money is a
// number, and money times a number is money.
import { GENERAL } from '../cell-styles.ts';
import { CLOCK, DAY, DAY_AND_CLOCK, LENGTH, lengthLike, measureOf, MONEY, SHARE } from '../number-formats.ts';
import { cellsIn, type CellsTaken, type Formula } from './formula.ts';
import { isWithin } from '../references.ts';

/** What a formula finds in its workbook. */
export interface Surroundings {
  /** The formats of the numbers in some cells. An empty one is that of a number whose unit nothing tells. */
  formatsIn(cells: CellsTaken): string[];
  formulaAt(cells: CellsTaken): Formula | undefined;
  /** Whether cells are in another row or sheet than the formula, as a rate of exchange is. */
  isElsewhere(cells: CellsTaken): boolean;
  /** The result is far more than a whole, so it is no part of one. */
  isMany?: boolean;
  /** What stands before the formula calls its result an amount. */
  isCalledAmount?: boolean;
}

/** The format of what is a number whatever stands beside it, such as a count of people. */
const NUMBER = GENERAL;

const EXACT_SHARE = '0.00%';
/** What a length of time is multiplied by to give its hours, minutes or seconds. */
const UNITS_OF_A_DAY = new Set([24, 1440, 86_400]);

/** Above and below a cell, to tell what its column holds. */
const ROWS_BESIDE = 20;

/** With an entry for each of the functions that a row names. */
function byFunction<Fact>(
  rows: readonly (readonly [names: string, fact: Fact])[],
): ReadonlyMap<string, Fact> {
  return new Map(rows.flatMap(([names, fact]) => names.split(' ').map((name) => [name, fact] as const)));
}

/** Which of its arguments a function's result is like, counted from 0; all when it says nothing. */
const LIKE = byFunction<readonly number[]>([
  ['SUM MIN MAX AVERAGE MEDIAN MODE ABS IFERROR IFNA', []],
  ['LARGE SMALL ROUND ROUNDUP ROUNDDOWN CEILING FLOOR MROUND INT TRUNC MOD INDEX', [0]],
  ['SUMIFS AVERAGEIFS MAXIFS MINIFS SLN DB DDB SYD', [0]],
  ['SUBTOTAL', [1, 2, 3, 4]],
  ['AGGREGATE XLOOKUP LOOKUP', [2]],
  ['IF', [1, 2]],
  ['PMT IPMT PPMT PV FV CUMIPMT CUMPRINC', [2]],
  ['NPV', [1]],
]);

/** Whether a function's result is like that argument, as a total is like what it adds, and no payment like its months. */
export function isLikePart(name: string, index: number): boolean {
  const like = LIKE.get(name);
  return like !== undefined && (like.length === 0 || like.includes(index));
}

const FIXED = byFunction([
  ['TODAY DATE EDATE EOMONTH WORKDAY DATEVALUE', DAY],
  ['NOW', DAY_AND_CLOCK],
  ['TIME TIMEVALUE', CLOCK],
  ['RATE IRR XIRR EFFECT NOMINAL', EXACT_SHARE],
  [
    'COUNT COUNTA COUNTBLANK COUNTIF COUNTIFS RANK RANK.EQ RANK.AVG ROW ROWS COLUMN COLUMNS MATCH XMATCH',
    NUMBER,
  ],
  ['YEAR MONTH DAY DAYS DAYS360 YEARFRAC DATEDIF NETWORKDAYS WEEKDAY WEEKNUM ISOWEEKNUM', NUMBER],
  ['HOUR MINUTE SECOND NPER LEN QUOTIENT', NUMBER],
]);
const OF_MONEY = /^(?:I?PMT|PPMT|[PF]V|NPV|CUM\w+|SLN|D?DB|SYD)$/;
const ADDS_UP = /^(?:SUM|SUMIFS?|SUBTOTAL|AGGREGATE)$/;

const TIMES: readonly string[] = ['clock', 'length'];

const ROUNDS = /^(?:INT|TRUNC|ROUND(?:UP|DOWN)?|(?:CEILING|FLOOR)(?:\.MATH)?)$/;

/** Whether a function gives whole numbers, as counting and rounding do. */
export function givesWhole(formula: Formula | undefined): boolean {
  if (formula?.kind === 'number') return Number.isInteger(formula.value);
  if (formula?.kind !== 'call') return formula?.kind === 'text';
  const { name, taken } = formula;
  if (FIXED.get(name) === NUMBER) return true;
  if (ROUNDS.test(name)) {
    const [, to] = taken;
    const isMultiple = /^(?:CEIL|FLOOR)/.test(name);
    return !to || (to.kind === 'number' && (isMultiple ? Number.isInteger(to.value) : to.value === 0));
  }
  const like = LIKE.get(name);
  const parts = like?.length === 0 ? taken : (like ?? []).flatMap((index) => taken[index] ?? []);
  return /^(?:IF|IFERROR|IFNA|MIN|MAX|ABS)$/.test(name) && parts.every(givesWhole);
}

/** Beside other numbers, one that is written in the formula says nothing of their unit. */
const isWritten = ({ kind }: Formula) => kind === 'number' || kind === 'text';

/** Of several numbers that become one, with all their decimals. Amounts in different currencies have no common one. */
function common(all: readonly string[]): string {
  const formats = all.filter((format) => format !== NUMBER);
  if (all.length > 0 && formats.length === 0) return NUMBER;
  const measures = new Set(formats.filter(Boolean).map(measureOf));
  // "7:00" that was typed in among differences of times is a length as well.
  if (measures.size > 1 && [...measures].every((each) => TIMES.includes(each))) return lengthLike(...formats);
  const [longest = '', ...others] = formats
    .filter(Boolean)
    .toSorted((one, other) => other.length - one.length);
  const isMixed = others.some(
    (format) => measureOf(format) !== measureOf(longest) || signOf(format) !== signOf(longest),
  );
  return isMixed ? '' : longest;
}

/** "€" of "€ 1,200.50". */
export const signOf = (format: string) => format.replace(/[#,.0"\s]/g, '');

/** "30%" in a formula. */
const isPercentage = (formula: Formula) =>
  formula.kind === 'product' &&
  formula.left.kind === 'number' &&
  formula.right.kind === 'number' &&
  formula.right.value === 0.01;

/** Whether parts of wholes are weighted in it, as in "=B2/40*30%+C2/50*70%". */
export function isWeighted(formula: Formula, isShare: (cells: CellsTaken) => boolean): boolean {
  const parts: Formula[] = [formula];
  let [hasShare, hasQuotient] = [false, false];
  for (const part of parts) {
    if (part.kind === 'call') parts.push(...part.taken);
    else if ('left' in part) parts.push(part.left, part.right);
    hasShare ||= isPercentage(part) || (part.kind === 'cells' && isShare(part));
    hasQuotient ||= part.kind === 'quotient';
  }
  return hasShare && hasQuotient;
}

const isPartOf = (inner: CellsTaken, outer: CellsTaken) =>
  inner.sheet === outer.sheet && isWithin(inner.range, outer.range);

/** Whether the column of a cell has amounts in more than one currency. */
function hasCurrencies(part: Formula, around: Surroundings): boolean {
  if (part.kind !== 'cells') return false;
  const { from } = part.range;
  const column = {
    from: { ...from, row: Math.max(1, from.row - ROWS_BESIDE) },
    to: { ...from, row: from.row + ROWS_BESIDE },
  };
  const formats = around.formatsIn({ ...part, range: column });
  return new Set(formats.filter((each) => measureOf(each) === 'money').map(signOf)).size > 1;
}

/**
 * Of what is multiplied with an amount. It lies elsewhere, or beside amounts in several currencies, which it brings into one;
 * else it comes last.
 */
function isRate(part: Formula, other: Formula, around: Surroundings): boolean {
  const isElsewhere = (each: Formula) => each.kind === 'cells' && around.isElsewhere(each);
  if (isElsewhere(part) || isElsewhere(other)) return isElsewhere(part);
  return hasCurrencies(other, around) || !hasCurrencies(part, around);
}

const hasQuotient = (part: Formula): boolean =>
  part.kind === 'quotient' || (part.kind === 'product' && [part.left, part.right].some(hasQuotient));

function lookedUp([, table, index]: readonly Formula[], around: Surroundings): string {
  if (table?.kind !== 'cells' || index?.kind !== 'number') return '';
  const column = table.range.from.column + index.value - 1;
  const { from, to } = table.range;
  return common(around.formatsIn({ ...table, range: { from: { ...from, column }, to: { ...to, column } } }));
}

/** "B2*24", of a time. */
const isInHours = (part: Formula, around: Surroundings) =>
  part.kind === 'product' &&
  part.right.kind === 'number' &&
  part.right.value === 24 &&
  TIMES.includes(measureOf(resultFormat(part.left, around)));

export function resultFormat(formula: Formula, around: Surroundings): string {
  const formatOf = (part: Formula): string => resultFormat(part, around);

  function ofCall(name: string, taken: readonly Formula[]): string {
    const fixed = FIXED.get(name);
    if (fixed) return fixed;
    if (name === 'SUMPRODUCT' || name === 'PRODUCT') return taken.map(formatOf).reduce(multiplied, NUMBER);
    const like = /^(?:SUM|AVERAGE)IF$/.test(name) ? [taken.length > 2 ? 2 : 0] : LIKE.get(name);
    if (name === 'VLOOKUP') return lookedUp(taken, around);
    if (!like) return '';
    const parts = like.length > 0 ? like.flatMap((index) => taken[index] ?? []) : taken;
    const format = common(
      parts
        .filter((part) => !isWritten(part))
        .flatMap((part) => (part.kind === 'cells' ? around.formatsIn(part) : [formatOf(part)]))
        // A sum of days means nothing.
        .filter((each) => !ADDS_UP.test(name) || measureOf(each) !== 'day'),
    );
    if (ADDS_UP.test(name) && measureOf(format) === 'clock') return lengthLike(format);
    if (ROUNDS.test(name) && givesWhole(formula)) {
      // What is left by the price of one, without the rest, is how many one can buy.
      const isHowMany = name !== 'ROUND' && !around.isCalledAmount && parts.some(hasQuotient);
      if (!format || measureOf(format) === 'share' || isHowMany) return NUMBER;
    }
    return format || (OF_MONEY.test(name) ? MONEY : '');
  }

  function ofOperation({ kind, left, right }: Extract<Formula, { left: Formula }>): string {
    const [first, second] = [formatOf(left), formatOf(right)];
    const measures = [measureOf(first), measureOf(second)];
    const has = (measure: string) => measures.some((each) => each === measure);
    switch (kind) {
      case 'sum':
      case 'difference':
        // "This year by last year, less one" is a change.
        if (left.kind === 'quotient' && right.kind === 'number' && right.value === 1) return SHARE;
        if (has('day'))
          return kind === 'difference' && measures[0] === measures[1]
            ? NUMBER
            : has('clock')
              ? DAY_AND_CLOCK
              : DAY;
        if (has('clock') || has('length')) return lengthLike(first, second);
        if (has('money')) return common([first, second].filter((format) => measureOf(format) === 'money'));
        return common([left, right].flatMap((part, at) => (isWritten(part) ? [] : at ? second : first)));
      case 'product': {
        if (isPercentage(formula)) return SHARE;
        const factor = [left, right].find((part) => part.kind === 'number');
        if (factor?.kind === 'number' && (has('clock') || has('length')))
          return UNITS_OF_A_DAY.has(factor.value) ? NUMBER : lengthLike(first, second);
        if (factor?.kind === 'number' && factor.value === 100 && has('share')) return NUMBER;
        // So many hours at 13.60 each are pay.
        if (isInHours(left, around) && measureOf(second) === 'plain') return MONEY;
        // "100 francs at €1.07 each" are euros.
        return isRate(right, left, around) ? multiplied(second, first) : multiplied(first, second);
      }
      case 'quotient':
        // "0.5/24" is half an hour.
        if (left.kind === 'number' && right.kind === 'number' && UNITS_OF_A_DAY.has(right.value))
          return LENGTH;
        if (isShare(left, right, first, second)) return SHARE;
        return divided(first, second);
      case 'compared':
        return NUMBER;
      default:
        return '';
    }
  }

  /** A part of a whole, a change since before, or two amounts in the same currency. */
  function isShare(left: Formula, right: Formula, first: string, second: string): boolean {
    if (measureOf(first) === 'money')
      return measureOf(second) === 'money' && signOf(first) === signOf(second) && !around.isMany;
    const hasUnit = [first, second].some((format) => format && format !== NUMBER);
    if (hasUnit && !(first === MONEY && second === MONEY)) return false;
    if (left.kind === 'difference')
      return right.kind === 'cells' && (cellsIn(left) ?? []).some((cells) => isPartOf(right, cells));
    const whole = right.kind === 'cells' ? around.formulaAt(right) : right;
    return (
      left.kind === 'cells' &&
      whole?.kind === 'call' &&
      whole.name === 'SUM' &&
      (cellsIn(whole) ?? []).some((cells) => isPartOf(left, cells))
    );
  }

  switch (formula.kind) {
    case 'cells':
      return common(around.formatsIn(formula));
    case 'call':
      return ofCall(formula.name, formula.taken);
    case 'number':
    case 'text':
    case 'boolean':
    case 'unknown':
      return '';
    default:
      return ofOperation(formula);
  }
}

function multiplied(first: string, second: string): string {
  const [one, other] = [measureOf(first), measureOf(second)];
  if (one === 'money' || other === 'money') return one === 'money' ? first : second;
  if (one === 'day' || other === 'day') return '';
  if (one === 'share' && other === 'share') return first;
  if (one === 'share' || other === 'share') return one === 'share' ? second : first;
  if (one === 'unit' && other === 'unit') return '';
  if (one === 'unit' || other === 'unit') return one === 'unit' ? first : second;
  return first === NUMBER ? second : second === NUMBER ? first : first || second;
}

function divided(first: string, second: string): string {
  const [one, other] = [unitOf(first), unitOf(second)];
  if (other === 'share' && one !== 'share') return first;
  // An amount for each kilogram.
  if (other === 'unit') return one === 'money' || one === 'time' ? first : '';
  // How often one goes into the other. Nothing by an amount is one.
  if (other === 'money' || (other === 'time' && one === 'time')) return NUMBER;
  return one === 'day' || other !== 'plain' ? '' : first;
}

function unitOf(format: string) {
  const measure = measureOf(format);
  return format === MONEY ? 'money' : measure === 'clock' || measure === 'length' ? 'time' : measure;
}
