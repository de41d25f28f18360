// What the cells of a new workbook hold and look like. Their formulas are calculated first, since a result is shown as what
// it is made of.
import { roundTo } from '../../../../../shared/basics/numbers.ts';
import { formatsFor, type AskedFormats } from './asked-formats.ts';
import { calculate, type Results } from '../calculate.ts';
import { GENERAL, TEXT } from '../cell-styles.ts';
import { isFormula, type CellValue } from '../cells.ts';
import { meaningOf, type ColumnMeaning } from '../column-headings.ts';
import {
  currencySigns,
  hasThreeDecimals,
  mayHaveThreeDecimals,
  namesThreeDecimals,
  putsSignAfter,
} from '../currencies.ts';
import { lengthText } from '../dates.ts';
import { CellSet, sheetsTaken, spread, type BookPosition, type PlacedFormula } from '../dependence.ts';
import { cellsIn, countedIn, parseFormula, type CellsTaken, type Formula } from '../formula.ts';
import { listsIn, type SheetList } from '../list-header.ts';
import { isInSeconds, measureOf, SHARE, signIn, withDecimals, withSignLast } from '../number-formats.ts';
import { withEachSheet } from '../named-cells.ts';
import type { Grid } from '../read.ts';
import { columnLetters, toRef, type CellRange } from '../references.ts';
import { givesWhole, isWeighted, resultFormat, signOf } from '../result-format.ts';
import { worksThroughLists } from '../row-by-row.ts';
import { shownAs } from './shown-looks.ts';
import { decimalMarkOf, isEarlyDay, secondsLook, typedValue } from '../typed-text.ts';

export interface NewCell {
  /** A text that begins with "=" is a formula. */
  value: CellValue;
  /** Of a formula, where it is certain. */
  result: CellValue;
  /** Its number format; empty when it needs none. */
  format: string;
  formula?: Formula;
  /** It is a number whatever stands beside it, such as a count of people. */
  isNumber?: boolean;
  /** The format that it has whatever its number is: one that was asked for, or a result's of such cells. */
  asked?: string;
}

type Cells = readonly (readonly NewCell[])[];

interface SheetToFill {
  name: string;
  rows: Grid;
  /** The language that it is in, which tells where the sign of a currency stands. */
  locale?: string;
  formats?: AskedFormats;
}

const LARGE_NUMBER = 1000;
const MONEY = '#,##0.00';
/** A change or a quota may be more than a whole, and what four people pay each is no share of it. */
const MOST_OF_WHOLE = 2;
const CENTS = 2;
/** As a unit's price may have. Of more, the last ones are no money and no measure. */
const MOST_DECIMALS = 4;
/** Of a range, to tell what its numbers look like. */
const LOOKED_AT = 500;
/** A result that is made of more results in a row than that is shown as a plain number. */
const MOST_NESTED = 300;

const textOf = (value: CellValue | undefined) => (typeof value === 'string' ? value : '');

/** Single cells that a formula multiplies with or divides by, or hands to a function such as PMT. */
function singledOut(formula: Formula, isFactor = false): CellsTaken[] {
  switch (formula.kind) {
    case 'cells':
      return isFactor && formula.range.from.row === formula.range.to.row ? [formula] : [];
    case 'call':
      return formula.taken.flatMap((taken) =>
        singledOut(taken, isFactor || !/^(?:SUM|IF|ROUND|MIN|MAX|AVERAGE)$/.test(formula.name)),
      );
    case 'number':
    case 'text':
    case 'boolean':
    case 'unknown':
      return [];
    default: {
      const multiplies = isFactor || formula.kind === 'product' || formula.kind === 'quotient';
      return [...singledOut(formula.left, multiplies), ...singledOut(formula.right, multiplies)];
    }
  }
}

/**
 * The rows of a column whose numbers are things of their own, such as a loan's amount, its rate and its years. Formulas in
 * other rows count with them, while a price is multiplied in its own.
 */
function rowsApart(column: number, cells: Cells, isOfPrices: boolean): Set<number> {
  const taken = cells.flatMap((row, index) =>
    row.flatMap(({ formula }, at) =>
      formula ? singledOut(formula).filter(({ range }) => at === column || range.from.row !== index + 1) : [],
    ),
  );
  const own = taken.filter(({ sheet, range }) => !sheet && range.from.column === column + 1);
  const isPrice = (row: number) =>
    isOfPrices &&
    cells[row]?.some(
      ({ formula }) =>
        formula &&
        singledOut(formula).some(
          ({ sheet, range: { from } }) => !sheet && from.row === row + 1 && from.column === column + 1,
        ),
    );
  return new Set(
    own
      .map(({ range }) => range.from.row - 1)
      .filter((row) => !cells[row]?.[column]?.formula && !isPrice(row)),
  );
}

interface Column {
  list: ListToFill;
  column: number;
  /** What its heading says. */
  meaning: ColumnMeaning;
  /** Whether a number is a thing of its own in its column, which the text before it names. */
  isApart(row: number): boolean;
  /** What names a number says of it: its column's heading, or the text before it. */
  meaningAt(row: number): ColumnMeaning;
}

/** The text that stands before a cell. */
const labelOf = (cells: Cells, row: number, column: number) =>
  textOf(cells[row]?.slice(0, column).findLast(({ value }) => textOf(value) && !isFormula(value))?.value);

function columnIn(list: ListToFill, column: number, meaning: ColumnMeaning, cells: Cells): Column {
  const apart = rowsApart(column, cells, meaning.isMoney);
  const isApart = (row: number) => row < list.header || apart.has(row);
  return {
    list,
    column,
    meaning,
    isApart,
    meaningAt: (row) => (isApart(row) ? meaningOf(labelOf(cells, row, column)) : meaning),
  };
}

/**
 * The amounts whose currency is not sure, with all that is made of them: a plain number that they are multiplied with may be
 * a rate of exchange. A rate with a currency of its own tells it.
 */
function maybeConverted(
  drafts: readonly NewCell[][][],
  formulas: readonly PlacedFormula[],
  names: readonly string[],
): CellSet {
  const found = new CellSet();
  for (const placed of formulas) {
    const cell = cellAt(drafts, placed);
    if (measureOf(cell?.format ?? '') !== 'money') continue;
    const rates = singledOut(placed.formula)
      .filter(({ sheet, range }) => sheet || range.from.row !== placed.row)
      .flatMap((taken) => {
        const { column, row } = taken.range.from;
        const of = sheetsTaken(taken, placed.sheet, names) ?? [];
        return of.flatMap((sheet) => drafts[sheet]?.[row - 1]?.[column - 1] ?? []);
      });
    const hasCurrency = rates.some(({ format }) => measureOf(format) === 'money');
    const mayBeRate =
      rates.some(({ format }) => measureOf(format) === 'plain') || hasNumberAsFactor(placed.formula);
    if (mayBeRate && !hasCurrency) found.add(placed);
  }
  return spread(found, formulas, names);
}

function hasNumberAsFactor(formula: Formula): boolean {
  if (formula.kind === 'call') return formula.taken.some(hasNumberAsFactor);
  if (!('left' in formula)) return false;
  const sides = [formula.left, formula.right];
  const numbers = sides.filter(({ kind }) => kind === 'number').length;
  const multiplies = formula.kind === 'product' || formula.kind === 'quotient';
  return (multiplies && numbers === 1) || sides.some(hasNumberAsFactor);
}

const decimalsOf = (value: CellValue) =>
  typeof value === 'number' ? (/\.(\d+)$/.exec(String(roundTo(value, 6)))?.[1]?.length ?? 0) : 0;

const numberIn = ({ value, result }: NewCell) =>
  typeof value === 'number' ? value : typeof result === 'number' ? result : null;

interface ListToFill extends SheetList {
  sheet: number;
  rows: Grid;
  /** What its headings say of its columns. */
  meanings: ColumnMeaning[];
}

function listsToFill(sheets: readonly SheetToFill[]): ListToFill[] {
  return sheets.flatMap(({ rows }, sheet) => {
    const width = rows.reduce((widest, row) => Math.max(widest, row.length), 0);
    return listsIn(rows).map((list) => ({
      ...list,
      sheet,
      rows,
      meanings: Array.from({ length: width }, (_, column) => meaningOf(textOf(rows[list.header]?.[column]))),
    }));
  });
}

/** Those that formulas count with. */
function columnsCounted(
  { sheet, from: first, to: end, meanings }: ListToFill,
  taken: readonly (CellRange & { sheets: readonly number[] })[],
): Set<number> {
  const own = taken.filter(
    ({ sheets, from, to }) => sheets.includes(sheet) && from.row <= end && to.row > first,
  );
  return new Set(
    meanings.flatMap((_, column) =>
      own.some(({ from, to }) => from.column <= column + 1 && to.column > column) ? column : [],
    ),
  );
}

/** The cells of each sheet, row by row. */
export async function newCells(sheets: readonly SheetToFill[]): Promise<NewCell[][][]> {
  const lists = listsToFill(sheets);
  const names = sheets.map(({ name }) => name);
  const formulas = formulasIn(sheets);
  const taken = formulas.flatMap(({ formula, sheet }) =>
    countedIn(formula).map((cells) => ({ ...cells.range, sheets: sheetsTaken(cells, sheet, names) ?? [] })),
  );
  const counted = new Map(lists.map((list) => [list, columnsCounted(list, taken)]));
  const isCounted = (list: ListToFill, column: number) => counted.get(list)?.has(column) === true;
  const columnsOf = (list: ListToFill) =>
    list.meanings.map((meaning, column) => ({
      ...meaning,
      // What a formula counts with is no name.
      isNamed: meaning.isNamed && !isCounted(list, column),
    }));
  const drafts = sheets.map(({ locale }, sheet) =>
    lists
      .filter((list) => list.sheet === sheet)
      .flatMap((list) => typedCells(list, columnsOf(list), !isCounted(list, 0), locale)),
  );
  for (const [sheet, { rows, formats }] of sheets.entries()) askFormats(drafts[sheet] ?? [], rows, formats);
  await addResults(sheets, drafts, formulas);
  const shares = sharesIn(drafts, formulas, names, (sheet, row) => {
    const list = lists.find((each) => each.sheet === sheet && row > each.from && row <= each.to);
    return list?.meanings ?? [];
  });
  const described = lists.map((list) =>
    columnsOf(list).map((meaning, column) => columnIn(list, column, meaning, drafts[list.sheet] ?? [])),
  );
  for (const column of described.flat()) findNumbers(column, drafts[column.list.sheet] ?? []);
  // What is made of prices is money, though they are given as plain numbers.
  const prices = described.flat().flatMap(({ list: { sheet, header, from, to }, column, meaningAt }) =>
    (drafts[sheet] ?? []).slice(from, to).flatMap((row, index) => {
      const cell = row[column];
      const isPlain =
        typeof cell?.value === 'number' && !cell.format && !cell.isNumber && from + index !== header;
      return isPlain && meaningAt(from + index).isMoney ? cell : [];
    }),
  );
  for (const cell of prices) cell.format = MONEY;
  const isOpen = (placed: PlacedFormula) => !cellAt(drafts, placed)?.format;
  addFormats(drafts, formulas.filter(isOpen), names, shares);
  for (const cell of prices) cell.format = '';
  markAddedToMoney(drafts, formulas);
  // What is made of those is money too.
  addFormats(drafts, formulas.filter(isOpen), names, shares);
  showSharesAlike(drafts, formulas);
  const converted = maybeConverted(drafts, formulas, names);
  keepAsked(drafts, formulas, names, converted);
  for (const [sheet, { rows }] of sheets.entries()) keepDaysAlike(rows, drafts[sheet] ?? []);
  for (const [sheet, cells] of drafts.entries()) {
    const columns = described
      .flat()
      .filter(({ list }) => list.sheet === sheet)
      .map((described) => {
        const { list, column } = described;
        const numbers = numbersIn(cells, described, (row) =>
          converted.has({ sheet, column: column + 1, row: row + 1 }),
        );
        takeOver(numbers);
        const isInThousandths = namesThreeDecimals(textOf(list.rows[list.header]?.[column]));
        return { numbers, isCounted: isCounted(list, column), isInThousandths };
      });
    const inThousandths = new Set(
      columns.flatMap(({ numbers }) =>
        numbers.flatMap(({ cell: { format } }) => (hasThousandParts(format) ? signOf(format) : [])),
      ),
    );
    const inCents = new Set(
      columns.flatMap(({ numbers }) =>
        numbers.flatMap(({ cell, number, meaning }) =>
          isMoney(cell, meaning) &&
          (ownCents(cell) > 0 || ownDecimals(cell, roundTo(number, CENTS), true) > 0)
            ? signOf(cell.format)
            : [],
        ),
      ),
    );
    for (const column of columns) alignColumn(column, inCents, inThousandths);
  }
  alignAlongRows(drafts, formulas);
  showRatesExactly(drafts, formulas);
  for (const list of lists) prepareEmptyCells(list, drafts[list.sheet] ?? []);
  showBlanks(drafts, formulas, names, shares);
  for (const cell of drafts.flat(2)) cell.format = cell.asked ?? cell.format;
  return drafts;
}

const emptyCell = (): NewCell => ({ value: null, result: null, format: '' });

const cellAt = (drafts: readonly Cells[], { sheet, row, column }: BookPosition) =>
  drafts[sheet]?.[row - 1]?.[column - 1];

/**
 * A result that looks like cells whose format was asked for, which it is made of, has all their decimals too. Whole numbers
 * tell nothing of an average's.
 */
function keepAsked(
  drafts: readonly NewCell[][][],
  formulas: readonly PlacedFormula[],
  names: readonly string[],
  converted: CellSet,
): void {
  const asked = new CellSet();
  const formats = new Set<string>();
  for (const [sheet, cells] of drafts.entries())
    for (const [row, own] of cells.entries())
      for (const [column, cell] of own.entries()) {
        if (!cell.asked) continue;
        asked.add({ sheet, row: row + 1, column: column + 1 });
        if (decimalsIn(cell.asked) > 0) formats.add(cell.asked);
      }
  if (formats.size === 0) return;
  const made = spread(asked, formulas, names);
  for (const placed of formulas) {
    const cell = made.has(placed) && !converted.has(placed) ? cellAt(drafts, placed) : undefined;
    if (cell && formats.has(cell.format)) cell.asked ??= cell.format;
  }
}

/** Also of cells that are empty as yet. */
function askFormats(cells: NewCell[][], rows: Grid, formats: AskedFormats | undefined): void {
  for (const { row, column, format } of formatsFor(rows, formats)) {
    while (cells.length <= row) cells.push([]);
    const own = cells[row] ?? [];
    while (own.length <= column) own.push(emptyCell());
    const given = rows[row]?.[column] ?? null;
    // "3.10" as a text is no number.
    const value = format === TEXT ? given : own[column]?.value;
    Object.assign(own[column] ?? {}, { value, format, asked: format });
  }
}

/** Interest is counted by the month, or by a function for loans. */
const COUNTS_INTEREST = /\/ ?12(?!\d)|PMT\(/i;

/** Whoever tries another rate of interest than 6% may well try 6.25%. */
function showRatesExactly(drafts: readonly NewCell[][][], formulas: readonly PlacedFormula[]): void {
  for (const { sheet, formula, text } of formulas) {
    if (!COUNTS_INTEREST.test(text)) continue;
    for (const { sheet: other, range } of cellsIn(formula) ?? []) {
      const cell = other ? undefined : drafts[sheet]?.[range.from.row - 1]?.[range.from.column - 1];
      if (cell && !cell.formula && measureOf(cell.format) === 'share')
        cell.format = withDecimals(cell.format, Math.max(CENTS, decimalsIn(cell.format)));
    }
  }
}

/** What is entered later, such as a payment, looks like the other numbers of its column, or as its heading says. */
function prepareEmptyCells({ header, to, meanings }: ListToFill, cells: NewCell[][]): void {
  if (header < 0) return;
  const isEmpty = ({ value }: NewCell) => value === null || value === '';
  const own = cells.slice(header + 1, to).filter((row) => !row.every(isEmpty));
  // A sum of nothing has no look of its own yet.
  const isOpen = (cell: NewCell) =>
    isEmpty(cell) || (cell.formula && numberIn(cell) === 0 && !cell.format && !cell.isNumber);
  const formatsOf = (filled: readonly NewCell[]) =>
    filled.flatMap((cell) => (numberIn(cell) === null || isOpen(cell) ? [] : cell.format));
  const amounts = new Set(formatsOf(own.flat()).filter((format) => measureOf(format) === 'money'));
  const [amount = MONEY] = amounts.size === 1 ? amounts : [];
  for (const [column, { isMoney }] of meanings.entries()) {
    const formats = new Set(formatsOf(own.flatMap((row) => row[column] ?? [])));
    const [format = ''] = formats.size > 1 ? [] : formats.size === 1 ? formats : isMoney ? [amount] : [];
    if (!format) continue;
    for (const row of own) {
      while (row.length <= column) row.push(emptyCell());
      const cell = row[column];
      if (cell && isOpen(cell)) cell.format = format;
    }
  }
}

/** What each cell was given as, with its texts read as a person means them. */
function typedCells(
  list: ListToFill,
  columns: readonly ColumnMeaning[],
  mayBeNames: boolean,
  locale = '',
): NewCell[][] {
  const rows = list.rows.slice(list.from, list.to);
  const header = list.header < 0 ? -1 : list.header - list.from;
  const isSignLast = locale !== '' && putsSignAfter(locale);
  const all = rows.flat().map(textOf);
  const says = columns.map(({ isNamed }, column) => {
    const texts = rows.map((row) => textOf(row[column]));
    return { keepsTexts: isNamed, decimalMark: decimalMarkOf(texts), secondsLook: secondsLook(texts, all) };
  });
  // Among names, "1 CHF" is one too: that of its rate.
  const hasNames =
    mayBeNames &&
    rows.some(
      ([first], index) =>
        index !== header && textOf(first) && !isFormula(textOf(first)) && !typedValue(textOf(first)),
    );
  const isNameOfRow = (text: string) => hasNames && measureOf(typedValue(text)?.look ?? '') === 'money';
  return rows.map((row, index) =>
    row.map((given, column): NewCell => {
      const isHeading = index === header;
      if (typeof given !== 'string' || isFormula(given) || isHeading)
        return { value: given, result: null, format: '' };
      const typed = column === 0 && isNameOfRow(given) ? null : typedValue(given, says[column]);
      const look = typed?.look ?? '';
      return { value: typed?.value ?? given, result: null, format: isSignLast ? withSignLast(look) : look };
    }),
  );
}

/** Where one of a sheet's days is too early to be a date, all of them stay as they were written. */
function keepDaysAlike(rows: Grid, cells: readonly (readonly NewCell[])[]): void {
  if (!rows.flat().some((value) => isEarlyDay(textOf(value)))) return;
  for (const [row, values] of rows.entries())
    for (const [column, value] of values.entries()) {
      const cell = cells[row]?.[column];
      if (cell && !cell.formula && typeof value === 'string' && measureOf(cell.format) === 'day')
        Object.assign(cell, { value, format: '' });
    }
}

function formulasIn(sheets: readonly SheetToFill[]): PlacedFormula[] {
  const names = sheets.map(({ name }) => name);
  return sheets.flatMap(({ rows }, sheet) =>
    rows.flatMap((cells, index) =>
      cells.flatMap((value, at): PlacedFormula[] => {
        if (!isFormula(value)) return [];
        const [column, row, text] = [at + 1, index + 1, withEachSheet(value.slice(1), names)];
        const formula = { sheet, column, row, ref: toRef(column, row), text, formula: parseFormula(text) };
        const own = { column, row };
        return [worksThroughLists(text) ? { ...formula, fills: { from: own, to: own } } : formula];
      }),
    ),
  );
}

async function addResults(
  sheets: readonly SheetToFill[],
  drafts: NewCell[][][],
  formulas: readonly PlacedFormula[],
) {
  const book = sheets.map(({ name }, sheet) => ({
    name,
    cells: (drafts[sheet] ?? []).flatMap((cells, row) =>
      cells.flatMap(({ value }, column) =>
        value === null || value === '' || isFormula(value)
          ? []
          : { ref: `${columnLetters(column + 1)}${row + 1}`, value },
      ),
    ),
  }));
  const results: Results = await calculate(book, formulas).catch(() => []);
  for (const { sheet, ref, column, row, formula } of formulas) {
    const cell = cellAt(drafts, { sheet, row, column });
    if (cell) Object.assign(cell, { formula, result: results[sheet]?.get(ref) ?? null });
  }
}

/**
 * The results that are parts of a whole, though nothing that they are made of says so: of weighing such parts, or in a column
 * whose heading speaks of shares. Where a result of the column is far more than a whole, none is.
 */
function sharesIn(
  drafts: readonly NewCell[][][],
  formulas: readonly PlacedFormula[],
  names: readonly string[],
  columnsAt: (sheet: number, row: number) => readonly ColumnMeaning[],
): ReadonlySet<NewCell> {
  const isShare = (taken: CellsTaken, own: number) =>
    (sheetsTaken(taken, own, names) ?? []).some((sheet) => {
      const { from } = taken.range;
      return measureOf(drafts[sheet]?.[from.row - 1]?.[from.column - 1]?.format ?? '') === 'share';
    });
  const shares = new Set<NewCell>();
  for (const column of Map.groupBy(formulas, ({ sheet, column }) => `${sheet} ${column}`).values()) {
    const found = column.flatMap(({ sheet, row, column: at, formula }) => {
      const cell = drafts[sheet]?.[row - 1]?.[at - 1];
      const isNamed =
        formula.kind === 'quotient' &&
        (columnsAt(sheet, row)[at - 1]?.isShare ||
          meaningOf(labelOf(drafts[sheet] ?? [], row - 1, at - 1)).isShare);
      const most = isNamed ? MOST_OF_WHOLE : isWeighted(formula, (taken) => isShare(taken, sheet)) ? 1 : 0;
      return cell && most > 0 ? { cell, most } : [];
    });
    const isWithin = ({ cell: { result }, most }: (typeof found)[number]) =>
      typeof result !== 'number' || (result >= -most && result <= most);
    if (found.every(isWithin)) for (const { cell } of found) shares.add(cell);
  }
  return shares;
}

/** Of a long range only the first ones. */
const cellsOf = (cells: Cells = [], { from, to }: CellRange) =>
  cells
    .slice(from.row - 1, Math.min(to.row, from.row + LOOKED_AT))
    .flatMap((row) => row.slice(from.column - 1, to.column));

/** What a formula takes may be results themselves. */
function addFormats(
  drafts: NewCell[][][],
  formulas: readonly PlacedFormula[],
  names: readonly string[],
  shares: ReadonlySet<NewCell>,
): void {
  const open = new Map(formulas.map((formula) => [cellAt(drafts, formula), formula]));
  // The like results of a column are shown alike.
  const many = new Set(
    formulas.flatMap((formula) => {
      const result = cellAt(drafts, formula)?.result;
      return typeof result === 'number' && Math.abs(result) > MOST_OF_WHOLE ? shapeDown(formula) : [];
    }),
  );
  let depth = 0;
  const settle = (cell: NewCell): void => {
    const formula = open.get(cell);
    if (!formula || depth > MOST_NESTED) return;
    open.delete(cell);
    depth++;
    const made = resultFormat(formula.formula, {
      isMany: many.has(shapeDown(formula)),
      isCalledAmount: meaningOf(labelOf(drafts[formula.sheet] ?? [], formula.row - 1, formula.column - 1))
        .isMoney,
      formatsIn: (taken) => formatsIn(taken, formula.sheet),
      isElsewhere: ({ sheet, range: { from } }) => sheet !== '' || from.row !== formula.row,
      formulaAt: ({ sheet, range: { from } }) =>
        sheet ? undefined : drafts[formula.sheet]?.[from.row - 1]?.[from.column - 1]?.formula,
    });
    cell.isNumber = made === GENERAL;
    const format = cell.isNumber ? '' : made;
    cell.format = shares.has(cell) && measureOf(made) === 'plain' ? SHARE : format;
    depth--;
  };
  const formatsIn = (taken: CellsTaken, own: number): string[] => {
    const formats = new Set<string>();
    for (const sheet of sheetsTaken(taken, own, names) ?? []) {
      for (const cell of cellsOf(drafts[sheet], taken.range)) {
        settle(cell);
        if (numberIn(cell) !== null || cell.formula || cell.format)
          formats.add(cell.isNumber ? GENERAL : cell.format);
      }
    }
    return [...formats];
  };
  for (const cell of drafts.flat(2)) settle(cell);
}

/** Where amounts are given with their currency, a number without one is none, unless what names it calls it one. */
function findNumbers({ list: { header, from, to }, column, meaningAt }: Column, cells: Cells): void {
  const rows = Array.from({ length: to - from }, (_, index) => from + index);
  for (const part of [rows.filter((row) => row < header), rows.filter((row) => row > header)]) {
    const given = part.flatMap((row) => {
      const cell = cells[row]?.[column];
      return typeof cell?.value === 'number' ? { row, cell } : [];
    });
    if (!given.some(({ cell }) => measureOf(cell.format) === 'money')) continue;
    for (const { row, cell } of given) cell.isNumber = !cell.format && !meaningAt(row).isMoney;
  }
}

/** Nothing but money is added to money or taken from it. */
function markAddedToMoney(drafts: readonly NewCell[][][], formulas: readonly PlacedFormula[]): void {
  const placed = new Map(formulas.map((formula) => [cellAt(drafts, formula), formula]));
  const open = [...placed.keys()];
  for (const cell of open) {
    const { formula, sheet = 0 } = placed.get(cell) ?? {};
    const format = cell?.format ?? '';
    if (!formula || (format !== MONEY && measureOf(format) !== 'money')) continue;
    const isSum = formula.kind === 'call' && formula.name === 'SUM';
    const parts = isSum
      ? formula.taken
      : formula.kind === 'sum' || formula.kind === 'difference'
        ? [formula.left, formula.right]
        : [];
    for (const part of parts) {
      const added = part.kind === 'cells' && !part.sheet ? cellsOf(drafts[sheet], part.range) : [];
      for (const each of added) {
        const isOpen = !each.format || (each.format === MONEY && format !== MONEY);
        if (!isOpen || (each.formula && each.isNumber) || numberIn(each) === null) continue;
        Object.assign(each, { format, isNumber: false });
        open.push(each);
      }
    }
  }
}

interface NumberInColumn {
  cell: NewCell;
  number: number;
  /** What names it says of it. */
  meaning: ColumnMeaning;
  /** It is a thing of its own in its column. */
  isApart: boolean;
  /** It only repeats a number that was given. */
  isCopy: boolean;
  /** It is made of others in its column. */
  sumsUp: boolean;
  /** It adds up what was given, and nothing that was converted. */
  addsGiven: boolean;
  /** The signs of the currencies that its row names, or else its column. */
  currencies: string[];
  /** What it is made of does not tell its currency: a plain number from elsewhere may be a rate of exchange. */
  mayBeConverted: boolean;
}

/** What a result is made of does not tell all: its column can say which currency it is in. */
function takeOver(numbers: readonly NumberInColumn[]): void {
  const money = numbers.flatMap(({ cell: { format } }) => (measureOf(format) === 'money' ? format : []));
  const times = numbers.flatMap(({ cell: { format } }) =>
    ['clock', 'length'].includes(measureOf(format)) ? format : [],
  );
  const isMixed = new Set(money.map(signOf)).size > 1 && numbers.some(({ mayBeConverted }) => mayBeConverted);
  const isMost = (formats: readonly string[]) => formats.length > numbers.length / 2;
  for (const { cell, number, isApart, addsGiven, currencies } of numbers) {
    const isPlain = measureOf(cell.format) === 'plain';
    if (cell.formula && measureOf(cell.format) === 'money') {
      // Converted amounts would keep the sign of what they were before.
      const isOther = currencies.length > 0 && !currencies.some((sign) => cell.format.includes(sign));
      if (isOther || (isMixed && !addsGiven)) cell.format = MONEY;
    } else if (cell.formula && isPlain && !isApart && !cell.isNumber && isMost(money))
      cell.format = isMixed ? MONEY : (money[0] ?? '');
    else if (number === 0 && isPlain && !cell.isNumber && isMost(times)) cell.format = times[0] ?? '';
  }
}

function numbersIn(
  cells: Cells,
  { list: { header, from: first, to: end }, column, isApart, meaningAt }: Column,
  mayBeConverted: (row: number) => boolean,
): NumberInColumn[] {
  const ofColumn = currencySigns(textOf(cells[header]?.[column]?.value));
  const isGiven = ({ sheet, range: { from } }: CellsTaken) =>
    !sheet && typeof cells[from.row - 1]?.[from.column - 1]?.value === 'number';
  return cells.flatMap((row, index) => {
    const cell = index === header || index < first || index >= end ? undefined : row[column];
    const number = cell ? numberIn(cell) : null;
    if (!cell || number === null) return [];
    const ofRow = currencySigns(textOf(row[0]?.value));
    const currencies = ofRow.length > 0 || index < header ? ofRow : ofColumn;
    const added = (cell.formula ? (cellsIn(cell.formula) ?? []) : []).filter(
      ({ sheet, range: { from, to } }) =>
        !sheet && from.row < to.row && from.column <= column + 1 && to.column > column,
    );
    const addsGiven =
      cell.formula?.kind === 'call' &&
      added.length > 0 &&
      added.every(({ range: { from, to } }) =>
        cells.slice(from.row - 1, to.row).every((each) => !each[column]?.formula),
      );
    return [
      {
        cell,
        number,
        meaning: meaningAt(index),
        isApart: isApart(index) || (cell.isNumber === true && !cell.formula),
        isCopy: cell.formula?.kind === 'cells' && isGiven(cell.formula),
        sumsUp: added.length > 0,
        addsGiven,
        currencies,
        mayBeConverted: mayBeConverted(index),
      },
    ];
  });
}

/** Of "1.250 ريال", which may be Oman's, three decimals say that it is. */
const hasThousandParts = (format: string) =>
  measureOf(format) === 'money' &&
  (hasThreeDecimals(signOf(format)) || (decimalsIn(format) === 3 && mayHaveThreeDecimals(signIn(format))));

/** As its format has them. Of an amount with no currency that is known, only the number tells. */
const ownCents = ({ format }: NewCell) => (format === MONEY ? 0 : decimalsIn(format));

const isMoney = ({ format }: NewCell, meaning: ColumnMeaning) =>
  measureOf(format) === 'money' || (measureOf(format) === 'plain' && (meaning.isMoney || format === MONEY));

interface ColumnToAlign {
  numbers: readonly NumberInColumn[];
  /** A formula counts with it. */
  isCounted: boolean;
  /** Its amounts have three decimals, unless they are in another currency. */
  isInThousandths: boolean;
}

/**
 * Large numbers have commas, unless they are names or years. Money has the same decimals in all of the sheet, and what else
 * a column holds has its own. `inCents` has the signs of the currencies in which not all amounts are whole, and `inThousandths` of those with three decimals.
 */
function alignColumn(
  { numbers, isCounted, isInThousandths }: ColumnToAlign,
  inCents: ReadonlySet<string>,
  inThousandths: ReadonlySet<string>,
): void {
  const amounts = numbers.filter(({ cell }) => ['plain', 'money', 'unit'].includes(measureOf(cell.format)));
  const isMostMoney = amounts.filter(({ cell }) => cell.format === MONEY).length > amounts.length / 2;
  const { money = [], others = [] } = Object.groupBy(amounts, ({ cell, meaning, isApart }) => {
    const isLikeMost = isMostMoney && !isApart;
    return !cell.isNumber && (isLikeMost || isMoney(cell, meaning)) ? 'money' : 'others';
  });
  const cents = commonDecimals(
    money.filter(({ isApart }) => !isApart),
    true,
  );
  const hasThousandths = money.some(({ cell }) => inThousandths.has(signOf(cell.format)));
  for (const { cell, number, isApart } of money) {
    const isCount = isApart && !cell.formula && measureOf(cell.format) === 'plain';
    const least = !isCount && inCents.has(signOf(cell.format)) ? CENTS : 0;
    const common = isApart
      ? least && Math.max(least, ownDecimals(cell, number, true))
      : Math.max(cents, least);
    const hasThree = signOf(cell.format) ? inThousandths.has(signOf(cell.format)) : isInThousandths;
    const isOther = !hasThree && decimalsOf(number) <= CENTS && hasThousandths;
    setDecimals(cell, number, common && (hasThree ? Math.max(common, 3) : isOther ? CENTS : common), true);
  }

  const areAllYears = !isCounted && areYears(others.map(({ number }) => number));
  const listed = others.filter(({ isApart }) => !isApart);
  // An average with decimals leaves what it is made of as it was.
  const ofGiven = commonDecimals(
    listed.filter(({ cell }) => !cell.formula),
    false,
  );
  // What stands below the last sum is a thing of its own.
  const lastSum = others.findLastIndex(({ sumsUp }) => sumsUp);
  const isBelow = (index: number) => lastSum >= 0 && index > lastSum;
  const lines = others.filter(
    ({ cell, isApart, sumsUp }, index) => cell.formula && !isApart && !sumsUp && !isBelow(index),
  );
  const ofLines = Math.max(ofGiven, ...lines.map(({ cell, number }) => ownDecimals(cell, number, false)));
  for (const [index, { cell, number, meaning, isApart, isCopy, sumsUp }] of others.entries()) {
    if ((meaning.isNamed || meaning.isYear || areAllYears) && !cell.formula) continue;
    const hasOwn = isApart || isCopy || givesWhole(cell.formula) || (cell.formula && isBelow(index));
    const ofResult = sumsUp ? Math.max(ofLines, ownDecimals(cell, number, false)) : ofLines;
    setDecimals(cell, number, hasOwn ? 0 : cell.formula ? ofResult : ofGiven, false);
  }
  const shares = numbers.filter(({ cell }) => cell.formula && measureOf(cell.format) === 'share');
  if (shares.some(({ number }) => decimalsOf(number * 100) > 0))
    for (const { cell } of shares)
      cell.format = withDecimals(cell.format, Math.max(1, decimalsIn(cell.format)));
}

const AVERAGES = /^(?:AVERAGE|MEDIAN|STDEV|VAR)/;

const isRatio = ({ formula }: PlacedFormula) =>
  formula.kind === 'quotient' || (formula.kind === 'call' && AVERAGES.test(formula.name));

/** Formulas that someone would have copied along a row: "=AVERAGE(B2:B9)" and "=AVERAGE(C2:C9)". */
const alongRows = (formulas: readonly PlacedFormula[]) =>
  Map.groupBy(
    formulas,
    ({ sheet, row, text }) => `${sheet} ${row} ${text.replace(/\$?[A-Z]+(?=\$?\d)/g, '')}`,
  );

/** Down a column: "=B2*C2" and "=B3*C3". */
const shapeDown = ({ sheet, column, text }: PlacedFormula) =>
  `${sheet} ${column} ${text.replace(/\$|(?<=[A-Z])\d+/g, '')}`;

/** Beside "81.17", an average of 77 is "77.00". */
function alignAlongRows(drafts: readonly NewCell[][][], formulas: readonly PlacedFormula[]): void {
  for (const alike of alongRows(formulas.filter(isRatio)).values()) {
    const cells = alike.flatMap((placed) => cellAt(drafts, placed) ?? []);
    for (const measure of ['plain', 'share']) {
      const own = cells.filter(({ format }) => measureOf(format) === measure);
      const decimals = Math.max(0, ...own.map(({ format }) => decimalsIn(format)));
      if (decimals > 0) for (const cell of own) cell.format = withDecimals(cell.format, decimals);
    }
  }
}

/**
 * Quotients that go along a row or down a column are all parts of a whole where another result of that row or column is one,
 * and none of them is more than a whole.
 */
function showSharesAlike(drafts: readonly NewCell[][][], formulas: readonly PlacedFormula[]): void {
  const isShare = (cell: NewCell | undefined) => measureOf(cell?.format ?? '') === 'share';
  const isPart = (cell: NewCell | undefined) =>
    cell?.format === '' && typeof cell.result === 'number' && cell.result >= 0 && cell.result <= 1;
  const ratios = formulas.filter(({ formula }) => formula.kind === 'quotient');
  for (const alike of [...alongRows(ratios).values(), ...Map.groupBy(ratios, shapeDown).values()]) {
    const [first, second] = alike;
    if (!first || !second) continue;
    const isBeside = (other: PlacedFormula) =>
      other.sheet === first.sheet &&
      (first.row === second.row ? other.row === first.row : other.column === first.column);
    const cells = alike.flatMap((placed) => cellAt(drafts, placed) ?? []);
    if (cells.every(isPart) && formulas.some((other) => isBeside(other) && isShare(cellAt(drafts, other))))
      for (const cell of cells) cell.format = SHARE;
  }
}

/**
 * A formula that shows nothing as yet looks like the same one in another row, or else like what it will give: the empty cells
 * that it takes are ready by now.
 */
function showBlanks(
  drafts: NewCell[][][],
  formulas: readonly PlacedFormula[],
  names: readonly string[],
  shares: ReadonlySet<NewCell>,
): void {
  const isOpen = (cell: NewCell | undefined) => cell?.result === '' && !cell.format;
  addFormats(
    drafts,
    formulas.filter((placed) => isOpen(cellAt(drafts, placed))),
    names,
    shares,
  );
  for (const alike of Map.groupBy(formulas, shapeDown).values()) {
    const cells = alike.flatMap((placed) => cellAt(drafts, placed) ?? []);
    const like = cells.findLast(({ result }) => typeof result === 'number');
    if (like) for (const cell of cells) if (cell.result === '') cell.format = like.format;
  }
}

/** With the decimals that it has in common with others, or else its own, which a small plain number shows by itself. */
function setDecimals(cell: NewCell, number: number, common: number, isAmount: boolean): void {
  const decimals = common || ownDecimals(cell, number, isAmount);
  const isSmall = measureOf(cell.format) === 'plain' && Math.abs(number) < LARGE_NUMBER;
  if (isSmall && !common && !cell.formula && !(isAmount && decimals > 0)) {
    if (cell.format === MONEY) cell.format = '';
    return;
  }
  cell.format = isSmall && decimals === 0 ? '' : withDecimals(cell.format, decimals);
}

function ownDecimals({ formula }: NewCell, number: number, isMoney: boolean): number {
  const decimals = decimalsOf(number);
  if (isMoney && decimals > 0) return Math.max(CENTS, formula ? 0 : Math.min(decimals, MOST_DECIMALS));
  // What is rounded to one place shows one: "87.0" beside "140.7".
  const places = formula?.kind === 'call' && formula.name === 'ROUND' ? formula.taken[1] : undefined;
  const rounded = places?.kind === 'number' ? Math.max(0, Math.min(places.value, MOST_DECIMALS)) : 0;
  return Math.max(rounded, Math.min(decimals, formula ? CENTS : MOST_DECIMALS));
}

/** None where the numbers are whole, or where each has its own. */
function commonDecimals(amounts: readonly { cell: NewCell; number: number }[], isMoney: boolean): number {
  const given = Math.max(
    0,
    ...amounts.map(({ cell, number }) => (cell.formula ? 0 : Math.max(decimalsOf(number), ownCents(cell)))),
  );
  const results = Math.max(0, ...amounts.map(({ cell, number }) => (cell.formula ? decimalsOf(number) : 0)));
  if (given > MOST_DECIMALS) return 0;
  if (given >= CENTS) return given;
  return results >= CENTS || (isMoney && given + results > 0) ? CENTS : 0;
}

const decimalsIn = (format: string) => /\.(0+)/.exec(format)?.[1]?.length ?? 0;

const areYears = (numbers: readonly number[]) =>
  numbers.length > 0 &&
  numbers.every((number) => Number.isInteger(number) && number >= 1900 && number < 2100);

/** With so many decimals. */
const DIGITS = Array.from(
  { length: MOST_DECIMALS + 1 },
  (_, decimals) =>
    new Intl.NumberFormat('en-US', { minimumFractionDigits: decimals, maximumFractionDigits: decimals }),
);

/** About as a spreadsheet shows the cell, to tell how wide its column must be. */
export function shownText({ value, result, format, asked }: NewCell): string {
  const shown = isFormula(value) ? result : value;
  if (typeof shown !== 'number') return String(shown ?? '');
  if (asked) return shownAs(asked, shown);
  const measure = measureOf(format);
  if (isInSeconds(format)) return `${roundTo(shown, 3)} s`;
  if (measure === 'length') return lengthText(shown) + (format.split('.')[1] ?? '');
  if (measure === 'day') return format.includes('h') ? '12/31/2026 12:00' : '12/31/2026';
  if (measure === 'clock') return format.endsWith(':ss') ? '12:00:00' : '12:00';
  if (!format) return String(roundTo(shown, 6));
  const decimals = decimalsIn(format);
  const digits = DIGITS[Math.min(decimals, MOST_DECIMALS)]?.format(measure === 'share' ? shown * 100 : shown);
  return measure === 'share' ? `${digits}%` : `${digits}${format.replace(/[#,.0"]/g, '')}`;
}
