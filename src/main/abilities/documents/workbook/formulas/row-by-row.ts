// Formulas that work through lists, such as =SUMPRODUCT(--(MONTH(A2:A9)=1),C2:C9). The calculator knows few operations on whole
// lists, and gives wrong results for some. So whatever is worked out from a list is written down row by row in cells of its
// own, and the formula takes those.
import { cellsTaken, functionName, piecesOf, type CellsTaken } from './formula.ts';
import { toRef, type CellRange } from '../references.ts';

interface Call {
  kind: 'call';
  /** Empty for brackets alone. */
  name: string;
  written: string;
  taken: Part[][];
}

type Part = string | CellsTaken | Call;

/** The functions that take lists, with which of their arguments, or a pattern for all of them. */
const TAKES_LISTS: readonly (readonly [names: RegExp, takes: (argument: number) => boolean])[] = [
  [/^(?:SUM|AVERAGE|COUNT|MAX|MIN)IFS$/, (argument) => argument === 0 || argument % 2 === 1],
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

/** "--" makes a number of what is true or false, which the calculator forgets. */
function isDoubleMinus(parts: readonly Part[], written: string): boolean {
  const [before, minus] = [parts.at(-2) ?? '+', parts.at(-1)];
  const isSign = typeof before === 'string' && /^\s*[-+*&=<>]+\s*$/.test(before);
  return written.trim() === '-' && typeof minus === 'string' && minus.trim() === '-' && isSign;
}

function partsOf(formula: string): Part[] | null {
  const whole: Call = { kind: 'call', name: '', written: '', taken: [[]] };
  const open = [whole];
  for (const piece of piecesOf(formula)) {
    const call = open.at(-1);
    if (!piece || !call) return null;
    const { written, groups } = piece;
    const { name = '', opens, cells, quoted, bare, mark } = groups;
    const parts = call.taken.at(-1);
    if (opens || mark === '(') {
      const inner: Call = { kind: 'call', name: functionName(name), written, taken: [[]] };
      parts?.push(inner);
      open.push(inner);
    } else if (mark === ')') open.pop();
    else if (mark === ',') call.taken.push([]);
    else if (cells) {
      const taken = cellsTaken(cells, quoted ?? bare ?? '');
      if (taken.kind !== 'cells') return null;
      parts?.push(taken);
    } else if (parts && isDoubleMinus(parts, written)) parts[parts.length - 1] = '1*';
    else parts?.push(written);
  }
  return open.length === 1 ? (whole.taken[0] ?? null) : null;
}

/** The lists that an argument works through, and does not hand on whole. */
function workedThrough(parts: readonly Part[], takesWhole: boolean): CellsTaken[] {
  const [only] = parts;
  if (takesWhole && parts.length === 1 && typeof only === 'object' && only.kind === 'cells') return [];
  return parts.flatMap((part) => {
    if (typeof part === 'string') return [];
    if (part.kind === 'cells') return isList(part) ? [part] : [];
    return part.taken.flatMap((taken, argument) =>
      takesList(part.name, argument) ? [] : workedThrough(taken, false),
    );
  });
}

/** Whether a formula has to be marked as one that works through lists, or it would only see one row of them. */
export function worksThroughLists(formula: string): boolean {
  const needsMark = (parts: readonly Part[], isByItself: boolean): boolean =>
    parts.some((part) => {
      if (typeof part === 'string' || part.kind === 'cells') return false;
      const isInside = isByItself || BY_ITSELF.test(part.name);
      return part.taken.some((taken, argument) => {
        const lists = workedThrough(taken, takesList(part.name, argument));
        const isMarked =
          lists.length > 0 && (part.name === 'IF' ? isInside : !isInside && takesList(part.name, argument));
        return isMarked || needsMark(taken, isInside);
      });
    });
  return needsMark(partsOf(formula) ?? [], false);
}

/** Where the cells go that are written down. */
export interface Notes {
  /** The sheet of the formula and that of the notes, as a formula names them. */
  own: string;
  notes: string;
  quote(sheet: string): string;
  /** Takes the formulas of some cells, and says at which row they begin. Null when there are too many. */
  write(rows: readonly (readonly string[])[]): number | null;
}

/** The formula with notes in the place of what it works out from lists. Null where that is not possible. */
export function withNotes(formula: string, { own, notes, quote, write }: Notes): string | null {
  const whole = partsOf(formula);
  if (!whole) return null;
  let isPossible = true;

  function writtenCells(cells: CellsTaken, at?: { row: number; column: number }): string {
    const { from, to } = cells.range;
    const sheet = cells.sheet ? quote(cells.sheet) : own;
    if (at && isList(cells)) return `${sheet}!${toRef(from.column + at.column, from.row + at.row)}`;
    const last = isList(cells) ? `:${toRef(to.column, to.row)}` : '';
    return `${sheet}!${toRef(from.column, from.row)}${last}`;
  }

  function written(parts: readonly Part[], at?: { row: number; column: number }): string {
    return parts
      .map((part) => {
        if (typeof part === 'string') return part;
        if (part.kind === 'cells') return writtenCells(part, at);
        const taken = part.taken.map((each, argument) =>
          takesList(part.name, argument) ? list(each, at) : written(each, at),
        );
        return `${part.written}${taken.join(',')})`;
      })
      .join('');
  }

  function list(parts: readonly Part[], at?: { row: number; column: number }): string {
    const [first, ...others] = workedThrough(parts, true);
    const [only] = parts;
    if (!first)
      return typeof only === 'object' && only.kind === 'cells' ? writtenCells(only) : written(parts, at);
    const [rows, columns] = [height(first.range), width(first.range)];
    if (
      rows * columns > MAX_ROWS ||
      others.some(({ range }) => height(range) !== rows || width(range) !== columns)
    ) {
      isPossible = false;
      return '';
    }
    const cells = Array.from({ length: rows }, (_, row) =>
      Array.from({ length: columns }, (__, column) => written(parts, { row, column })),
    );
    const start = isPossible ? write(cells) : null;
    if (start === null) isPossible = false;
    return `${notes}!A${start}:${toRef(columns, (start ?? 0) + rows - 1)}`;
  }

  // A formula that ends as a list itself fills more than its cell.
  if (workedThrough(whole, false).length > 0) return null;
  const text = written(whole);
  return isPossible ? text : null;
}
