// The number format of a formula's result: the one that its parts share. Where they have several, it gets none, and whoever wrote
// the formula can ask for one.
import { contains } from '../references.ts';
import { copiedFormula } from './book.ts';
import { CLOCK, DAY, DAY_AND_CLOCK, lengthLike, measureOf, MONEY, SHARE, signOf } from '../number-formats.ts';
import { cellsIn, type CellsTaken, type Formula } from './formula.ts';

/** What a formula finds in its workbook. */
export interface Surroundings {
  /** The formats of the numbers in some cells. An empty one is that of a plain number. */
  formatsIn(cells: CellsTaken): string[];
  formulaAt(cells: CellsTaken): Formula | undefined;
  /** Whether cells are in another row or sheet than the formula, as a rate of exchange is. */
  isElsewhere(cells: CellsTaken): boolean;
}

const EXACT_SHARE = '0.00%';
/** What a length of time is multiplied by to give its hours, minutes or seconds, which are plain numbers. */
const UNITS_OF_A_DAY = new Set([24, 1440, 86_400]);
const IN_UNITS = '0.00';

/** With an entry for each of the functions that a row names. */
const byFunction = <Fact>(rows: readonly (readonly [names: string, fact: Fact])[]) =>
  new Map(rows.flatMap(([names, fact]) => names.split(' ').map((name) => [name, fact] as const)));

/** Which of its arguments a function's result is like, counted from 0; all when it says nothing. Any other is like none of them. */
const LIKE = byFunction<readonly number[]>([
  ['SUM MIN MAX AVERAGE MEDIAN MODE ABS IFERROR IFNA', []],
  ['LARGE SMALL ROUND ROUNDUP ROUNDDOWN CEILING FLOOR MROUND INT TRUNC MOD INDEX', [0]],
  ['SUMIFS AVERAGEIFS MAXIFS MINIFS SLN DB DDB SYD', [0]],
  ['SUBTOTAL NPV VLOOKUP HLOOKUP', [1]],
  ['AGGREGATE XLOOKUP LOOKUP PMT IPMT PPMT PV FV CUMIPMT CUMPRINC', [2]],
  ['IF', [1, 2]],
]);

const FIXED = byFunction([
  ['TODAY DATE EDATE EOMONTH WORKDAY DATEVALUE', DAY],
  ['NOW', DAY_AND_CLOCK],
  ['TIME TIMEVALUE', CLOCK],
  ['RATE IRR XIRR EFFECT NOMINAL', EXACT_SHARE],
]);

const isMoney = (format: string) => measureOf(format) === 'money' || format === MONEY;
const isTime = (format: string) => ['clock', 'length'].includes(measureOf(format));

/** With all their decimals. Plain numbers have no say beside others. */
function common(formats: readonly string[]): string {
  const [longest = '', ...others] = formats
    .filter(Boolean)
    .toSorted((one, other) => other.length - one.length);
  if (isTime(longest) && others.every(isTime) && others.length > 0) return lengthLike(longest, ...others);
  const isShared = others.every(
    (format) => measureOf(format) === measureOf(longest) && signOf(format) === signOf(longest),
  );
  return isShared ? longest : '';
}

const isPartOf = (inner: CellsTaken, outer: CellsTaken) =>
  inner.sheet === outer.sheet &&
  contains(outer.range, inner.range.from) &&
  contains(outer.range, inner.range.to);

/** A part of a total, or a change since before. */
function isShare(left: Formula, right: Formula, { formulaAt }: Surroundings): boolean {
  const isTaken = (whole: Formula, part: Formula) =>
    part.kind === 'cells' && (cellsIn(whole) ?? []).some((cells) => isPartOf(part, cells));
  if (left.kind === 'difference') return isTaken(left, right);
  const whole = right.kind === 'cells' ? formulaAt(right) : right;
  const isTotal = whole?.kind === 'sum' || (whole?.kind === 'call' && whole.name === 'SUM');
  return isTotal && isTaken(whole, left);
}

/** Empty for that of a plain number. */
export function resultFormat(formula: Formula, around: Surroundings): string {
  const formatOf = (part: Formula): string => resultFormat(part, around);

  function ofCall(name: string, taken: readonly Formula[]): string {
    const fixed = FIXED.get(name);
    if (fixed) return fixed;
    if (name === 'SUMPRODUCT' || name === 'PRODUCT') return multiplied(taken);
    const like = /^(?:SUM|AVERAGE)IF$/.test(name) ? [taken.length > 2 ? 2 : 0] : LIKE.get(name);
    if (!like) return '';
    const parts = like.length > 0 ? like.flatMap((index) => taken[index] ?? []) : taken;
    const format = common(
      parts.flatMap((part) => (part.kind === 'cells' ? around.formatsIn(part) : formatOf(part))),
    );
    return name.startsWith('SUM') && measureOf(format) === 'clock' ? lengthLike(format) : format;
  }

  /** "20% of €50" and "6 nights at €50" are euros. By a number from elsewhere they may have become francs. */
  function multiplied(parts: readonly Formula[]): string {
    const isInUnits = parts.some((part) => part.kind === 'number' && UNITS_OF_A_DAY.has(part.value));
    const formats = parts.map(formatOf).map((format) => (isInUnits && isTime(format) ? IN_UNITS : format));
    const others = formats.filter((format) => measureOf(format) !== 'share');
    const money = others.filter(isMoney);
    const isConverted = parts.some(
      (part, index) =>
        measureOf(formats[index] ?? '') === 'plain' &&
        cellsIn(part)?.some((cells) => around.isElsewhere(cells)),
    );
    if (money.length > 0) return (!isConverted && common(money)) || MONEY;
    return others.length > 0 ? common(others) : common(formats);
  }

  function ofOperation({ kind, left, right }: Extract<Formula, { left: Formula }>): string {
    if (kind === 'compared' || kind === 'joined' || kind === 'power') return '';
    if (kind === 'product') return multiplied([left, right]);
    const formats = [formatOf(left), formatOf(right)] as const;
    const [first, second] = formats;
    if (kind === 'quotient') {
      if (isShare(left, right, around)) return SHARE;
      return ['plain', 'share', 'unit'].includes(measureOf(second)) ? first : '';
    }
    // "This year by last year, less one" is a change.
    if (left.kind === 'quotient' && right.kind === 'number' && right.value === 1) return SHARE;
    const days = formats.filter((format) => measureOf(format) === 'day').length;
    if (days > 0) return days === 2 ? '' : formats.some(isTime) ? DAY_AND_CLOCK : DAY;
    return formats.some(isTime) ? lengthLike(first, second) : common(formats);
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

/** A formula as it would read there is the same for all its copies. */
export const FAR_AWAY = 'ZZ99999';

interface ShownResult {
  sheet?: number;
  column: number;
  ref: string;
  /** Of the formula. */
  text: string;
  format: string;
}

/** Those of one formula that was filled down a column, where each would have the currency of its row. Theirs is one, and not told. */
export function inSeveralCurrencies<Result extends ShownResult>(results: readonly Result[]): Result[] {
  const copies = Map.groupBy(
    results.filter(({ format }) => isMoney(format)),
    ({ sheet, column, ref, text }) => [sheet, column, copiedFormula(text, ref, FAR_AWAY)].join(' '),
  );
  return [...copies.values()]
    .filter((alike) => new Set(alike.map(({ format }) => signOf(format))).size > 1)
    .flat();
}
