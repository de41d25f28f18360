// Formulas as the calculator takes them. It gives a few functions wrong results, and knows few operations on whole lists, as in
// =SUMPRODUCT(--(MONTH(A2:A9)=1),C2:C9). So whatever is worked out from a list is written down row by row in cells of its own,
// and the formula takes those.
import { getFormatInfo, isValidFormat } from 'numfmt';
import { MAX_ROW, toRef, type CellPosition, type CellRange } from '../references.ts';
import { sheetsTaken, type PlacedFormula } from './dependence.ts';
import { partsOf, type CellsTaken, type Formula } from './formula.ts';

type Call = Extract<Formula, { kind: 'call' }>;

/** The functions that take lists, with which of their arguments, or a pattern for all of them. */
const TAKES_LISTS: readonly (readonly [names: RegExp, takes: (argument: number) => boolean])[] = [
  [/^(?:SUM|AVERAGE|MAX|MIN)IFS$/, (argument) => argument === 0 || argument % 2 === 1],
  [/^COUNTIFS$/, (argument) => argument % 2 === 0],
  [/^(?:SUM|AVERAGE)IF$/, (argument) => argument !== 1],
  [/^(?:COUNTIF|LARGE|SMALL|INDEX|PERCENT\w+.*|QUARTILE.*|TRIMMEAN)$/, (argument) => argument === 0],
  [/^(?:X?MATCH|[VH]LOOKUP|RANK.*)$/, (argument) => argument === 1],
  [/^X?LOOKUP$/, (argument) => argument > 0],
  [/^(?:NETWORKDAYS|WORKDAY).*$/, (argument) => argument > 1],
  [
    /^(?:SUM(?:PRODUCT|SQ)?|PRODUCT|AVERAGEA?|MEDIAN|M(?:AX|IN)A?|MODE.*|COUNT(?:A|BLANK)?|STDEV.*|VAR.*|AND|X?OR|CONCAT)$/,
    () => true,
  ],
  [
    /^(?:TEXTJOIN|SUBTOTAL|ROWS|COLUMNS|X?NPV|X?IRR|GEOMEAN|CORREL|SLOPE|INTERCEPT|FORECAST.*|TREND|MMULT|FREQUENCY|SUMX.*)$/,
    () => true,
  ],
];
/** In these a spreadsheet program works through lists by itself. Elsewhere the formula has to say that it does so. */
const BY_ITSELF = /^(?:SUMPRODUCT|LOOKUP|MMULT)$/;
const MAX_ROWS = 5000;

const takesList = (name: string, argument: number) =>
  TAKES_LISTS.some(([names, takes]) => names.test(name) && takes(argument));
const height = ({ from, to }: CellRange) => to.row - from.row + 1;
const width = ({ from, to }: CellRange) => to.column - from.column + 1;
const isList = ({ range }: CellsTaken) => height(range) > 1 || width(range) > 1;

/** The lists that a part of a formula works through, and does not hand on whole. */
function workedThrough(part: Formula, takesWhole = false): CellsTaken[] {
  if (part.kind === 'cells') return isList(part) && !takesWhole ? [part] : [];
  return partsOf(part).flatMap((inner, argument) =>
    part.kind === 'call' && takesList(part.name, argument) ? [] : workedThrough(inner),
  );
}

/** Whether a formula has to be marked as one that works through lists, or it would only see one row of them. */
export function worksThroughLists(formula: Formula, isByItself = false): boolean {
  const name = formula.kind === 'call' ? formula.name : '';
  const isInside = isByItself || BY_ITSELF.test(name);
  return partsOf(formula).some((part, argument) => {
    const isTaken = takesList(name, argument);
    const isMarked = name === 'IF' ? isInside : !isInside && isTaken;
    return (isMarked && workedThrough(part, isTaken).length > 0) || worksThroughLists(part, isInside);
  });
}

const call = (name: string, ...taken: Formula[]): Call => ({ kind: 'call', name, taken });
const number = (value: number): Formula => ({ kind: 'number', value, written: String(value) });
const joined = (left: Formula, sign: '*' | '-', right: Formula): Formula => ({
  kind: sign === '*' ? 'product' : 'difference',
  sign,
  left,
  right,
});

/** It takes 1.005 for a little less, and would round it to 1. */
const rounded = (value: Formula, ...decimals: Formula[]) =>
  call('ROUND', joined(value, '*', number(1 + 5e-15)), ...decimals);

/** It would make "0.12" of 0.125. */
function textOfRounded(value: Formula, format: Formula): Formula {
  const look = format.kind === 'text' ? format.written.slice(1, -1).replaceAll('""', '"') : '';
  const { type, maxDecimals, scale } = getFormatInfo(isValidFormat(look) ? look : '');
  if (!/^(?:number|grouped|currency|percent)$/.test(type)) return call('TEXT', value, format);
  const exact = rounded(value, number(maxDecimals + Math.log10(scale)));
  return call('TEXT', call('IFERROR', exact, value), format);
}

/** "=x" for "<>x", also where x comes from a cell. It knows which cells are not empty. */
function asEqual(wanted: Formula, isBegun = false): Formula | null {
  if (wanted.kind === 'joined') {
    const left = asEqual(wanted.left, true);
    return left && { ...wanted, left };
  }
  const isUnequal = wanted.kind === 'text' && (isBegun ? /^"<>/ : /^"<>./).test(wanted.written.slice(0, -1));
  return isUnequal ? { ...wanted, written: wanted.written.replace('<>', '=') } : null;
}

/** Where cells are to be unequal, it forgets numbers and empty ones. So all are counted, less those that are equal. */
function lessEqual(counted: Call): Formula {
  const { name, taken } = counted;
  const at = taken.findIndex((each, argument) => argument > 0 && asEqual(each));
  const [range, wanted] = taken.slice(at - 1);
  const equal = wanted && asEqual(wanted);
  if (at < 0 || !range || !equal) return counted;
  const [first, ...others] = taken.toSpliced(at - 1, 2);
  const isCount = name.startsWith('COUNT');
  const all =
    others.length > 0 || (isCount && first)
      ? lessEqual(call(name, ...(first ? [first] : []), ...others))
      : isCount
        ? joined(call('ROWS', range), '*', call('COLUMNS', range))
        : call('SUM', first ?? range);
  return joined(all, '-', lessEqual(call(name, ...taken.with(at, equal))));
}

/** What the calculator is to be given in the place of a function. */
function mended(part: Call, isFiltered: boolean): Formula {
  const { name, taken } = part;
  const [first, second] = taken;
  if (!first) return part;
  if (name === 'ROUND') return rounded(first, ...taken.slice(1));
  if (name === 'TEXT' && second) return textOfRounded(first, second);
  // It leaves out what a filter hides whichever way it is asked, and other hidden rows only from 101 on.
  if (name === 'SUBTOTAL' && isFiltered && first.kind === 'number' && first.value < 100)
    return call(name, number(100 + first.value), ...taken.slice(1));
  return /^(?:SUM|COUNT)IFS?$/.test(name) ? lessEqual(part) : part;
}

/** Where the cells go that are written down. */
export interface Notes {
  /** Of all sheets, and last of the one for the notes. */
  names: readonly string[];
  quote(sheet: string): string;
  /** Takes the formulas of some cells, and says at which row they begin. Null when there are too many. */
  write(rows: readonly (readonly string[])[]): number | null;
  /** Whole columns that are worked through end there. */
  lastRow: number;
  /** A sheet shows only some rows. */
  isFiltered: boolean;
}

const ITEM = /\s*("(?:[^"]|"")*"|[^,;"{}]+)\s*([,;]?)/g;

/** The formula with notes in the place of what it works out from lists. Null where that is not possible. */
export function withNotes(
  { formula, sheet: own }: PlacedFormula,
  { names, quote, write, lastRow, isFiltered }: Notes,
): string | null {
  let isPossible = true;

  function noted(rows: readonly (readonly string[])[]): CellsTaken {
    const start = (isPossible && write(rows)) || 0;
    if (start === 0) isPossible = false;
    const to = { column: rows[0]?.length ?? 0, row: start + rows.length - 1 };
    return {
      kind: 'cells',
      sheet: names.at(-1) ?? '',
      lastSheet: '',
      range: { from: { column: 1, row: start }, to },
    };
  }

  /** Lists in braces are noted too. */
  function prepared(part: Formula, isWorkedThrough = false): Formula {
    if (part.kind === 'text' && part.written.startsWith('{')) {
      const rows: string[][] = [[]];
      for (const [, item = '', mark] of part.written.matchAll(ITEM)) {
        rows.at(-1)?.push(item);
        if (mark === ';') rows.push([]);
      }
      return noted(rows);
    }
    if (part.kind === 'cells' && isWorkedThrough && part.range.to.row === MAX_ROW) {
      const { from, to } = part.range;
      return { ...part, range: { from, to: { ...to, row: Math.max(from.row, lastRow) } } };
    }
    if (part.kind === 'call') {
      const isInside = isWorkedThrough || part.name === 'SUMPRODUCT';
      return mended({ ...part, taken: part.taken.map((each) => prepared(each, isInside)) }, isFiltered);
    }
    return 'left' in part
      ? { ...part, left: prepared(part.left, isWorkedThrough), right: prepared(part.right, isWorkedThrough) }
      : part;
  }

  function writtenCells(cells: CellsTaken, at?: CellPosition, isWhole = false): string {
    const { from, to } = cells.range;
    const first =
      at && isList(cells) ? toRef(from.column + at.column, from.row + at.row) : toRef(from.column, from.row);
    const last = isWhole || (!at && isList(cells)) ? `:${toRef(to.column, to.row)}` : '';
    const sheets = sheetsTaken(cells, own, names);
    if (!sheets) isPossible = false;
    return (sheets ?? []).map((sheet) => `${quote(names[sheet] ?? '')}!${first}${last}`).join(',');
  }

  function written(part: Formula, at?: CellPosition): string {
    if (part.kind === 'unknown') isPossible = false;
    if (part.kind === 'cells') return writtenCells(part, at);
    if ('left' in part) return `(${written(part.left, at)}${part.sign}${written(part.right, at)})`;
    if (part.kind !== 'call') return part.written;
    const taken = part.taken.map((each, argument) =>
      takesList(part.name, argument) ? list(each, at) : written(each, at),
    );
    return `${part.name}(${taken.join(',')})`;
  }

  function list(part: Formula, at?: CellPosition): string {
    if (part.kind === 'cells') return writtenCells(part, undefined, true);
    const [first, ...others] = workedThrough(part);
    if (!first) return written(part, at);
    const [rows, columns] = [height(first.range), width(first.range)];
    const isAlike = others.every(({ range }) => height(range) === rows && width(range) === columns);
    if (!isAlike || rows * columns > MAX_ROWS) isPossible = false;
    if (!isPossible) return '';
    const cells = Array.from({ length: rows }, (_, row) =>
      Array.from({ length: columns }, (__, column) => written(part, { row, column })),
    );
    return writtenCells(noted(cells), undefined, true);
  }

  const whole = prepared(formula);
  // A formula that ends as a list itself fills more than its cell.
  if (workedThrough(whole).length > 0) return null;
  const text = written(whole);
  return isPossible ? text : null;
}
