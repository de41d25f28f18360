// How many decimals the numbers of a new workbook have, and which have thousands commas. Amounts of one currency are alike
// in all of a sheet. Other numbers stay as they were written, unless one of their column has cents, and like formulas look
// alike.
import { roundTo } from '../../../../../shared/basics/numbers.ts';
import { GENERAL } from '../cell-styles.ts';
import type { CellValue } from '../cells.ts';
import type { ColumnMeaning } from '../column-headings.ts';
import { hasThreeDecimals, mayHaveThreeDecimals, namesThreeDecimals } from '../currencies.ts';
import type { PlacedFormula } from '../formulas/dependence.ts';
import { cellsIn } from '../formulas/formula.ts';
import { measureOf, MONEY, signIn, withDecimals } from '../number-formats.ts';
import { givesWhole, signOf } from '../formulas/result-format.ts';
import { alikeAlongRows, alikeDownColumns } from './alike-formulas.ts';
import { cellAt, cellsTaken, numberIn, type Cells, type DraftBook, type NewCell } from './draft-book.ts';
import type { ColumnOfBook } from './number-labels.ts';

const LARGE_NUMBER = 1000;
const CENTS = 2;
/** As a unit's price may have. Of more, the last ones are no money and no measure. */
const MOST_DECIMALS = 4;

interface NumberInColumn {
  cell: NewCell;
  number: number;
  meaning: ColumnMeaning;
  isApart: boolean;
  /** It is made of others in its column. */
  sumsUp: boolean;
}

function numbersIn(cells: Cells, { list, column, isApart, meaningAt }: ColumnOfBook): NumberInColumn[] {
  return cells.slice(list.from, list.to).flatMap((own, index) => {
    const row = list.from + index;
    const cell = own[column];
    const number = cell && row !== list.header ? numberIn(cell) : null;
    if (!cell || number === null) return [];
    const taken = cell.formula ? (cellsIn(cell.formula) ?? []) : [];
    const sumsUp = taken.some(
      ({ sheet, range: { from, to } }) =>
        !sheet && from.row < to.row && from.column <= column + 1 && to.column > column,
    );
    return [{ cell, number, meaning: meaningAt(row), isApart: isApart(row), sumsUp }];
  });
}

const decimalsOf = (value: CellValue) =>
  typeof value === 'number' ? (/\.(\d+)$/.exec(String(roundTo(value, 6)))?.[1]?.length ?? 0) : 0;

export const decimalsIn = (format: string) => /\.(0+)/.exec(format)?.[1]?.length ?? 0;

/** Those that it was written with. The format of an amount without a currency says nothing. */
const writtenDecimals = ({ format }: NewCell) => (format === MONEY ? 0 : decimalsIn(format));

const isPlain = ({ format }: NewCell) => measureOf(format) === 'plain';

const isAmount = ({ cell, meaning }: NumberInColumn) =>
  measureOf(cell.format) === 'money' ||
  cell.format === MONEY ||
  (isPlain(cell) && cell.format !== GENERAL && meaning.isMoney);

const isCount = (each: NumberInColumn) =>
  !isAmount(each) && (isPlain(each.cell) || measureOf(each.cell.format) === 'unit');

/** Those that a number has by itself. A result may have any, of which two tell enough. */
function ownDecimals({ formula }: NewCell, number: number, ofAmount: boolean): number {
  const decimals = decimalsOf(number);
  if (ofAmount && decimals > 0) return Math.max(CENTS, formula ? 0 : Math.min(decimals, MOST_DECIMALS));
  // What is rounded to one place shows one: "87.0" beside "140.7".
  const places = formula?.kind === 'call' && formula.name === 'ROUND' ? formula.taken[1] : undefined;
  const rounded = places?.kind === 'number' ? Math.max(0, Math.min(places.value, MOST_DECIMALS)) : 0;
  return Math.max(rounded, Math.min(decimals, formula ? CENTS : MOST_DECIMALS));
}

/** Of numbers that were given. None where the numbers are whole, or where each has its own. */
function commonDecimals(numbers: readonly NumberInColumn[]): number {
  const most = Math.max(
    0,
    ...numbers.map(({ cell, number }) =>
      cell.formula ? 0 : Math.max(decimalsOf(number), writtenDecimals(cell)),
    ),
  );
  return most >= CENTS && most <= MOST_DECIMALS ? most : 0;
}

/** A small whole number needs no format. */
function showDecimals(cell: NewCell, number: number, decimals: number): void {
  const isSmall = isPlain(cell) && Math.abs(number) < LARGE_NUMBER;
  cell.format = isSmall && decimals === 0 ? '' : withDecimals(cell.format, decimals);
}

export function alignDecimals(draft: DraftBook, columns: readonly ColumnOfBook[]): void {
  for (const [sheet, cells] of draft.sheets.entries()) {
    const own = columns.filter(({ list }) => list.sheet === sheet);
    const numbers = new Map(own.map((column) => [column, numbersIn(cells, column)]));
    const amounts = [...numbers.values()].flat().filter(isAmount);
    const signsOf = (some: readonly NumberInColumn[]) => new Set(some.map(({ cell }) => signOf(cell.format)));
    const parts = {
      inCents: signsOf(amounts.filter(hasCents)),
      inThousandths: signsOf(amounts.filter(hasThousandths)),
    };
    for (const [column, ofColumn] of numbers) {
      alignAmounts(ofColumn.filter(isAmount), parts, namesThreeDecimals(column.heading));
      alignCounts(ofColumn.filter(isCount), column.isCounted);
      alignShares(ofColumn);
    }
  }
  alignLikeFormulas(draft);
  showRatesExactly(draft);
}

const hasCents = ({ cell, number }: NumberInColumn) =>
  writtenDecimals(cell) > 0 || ownDecimals(cell, number, true) > 0;

/** Of "1.250 ريال", which may be Oman's, three decimals say that it is. */
const hasThousandths = ({ cell: { format } }: NumberInColumn) =>
  hasThreeDecimals(signOf(format)) || (decimalsIn(format) === 3 && mayHaveThreeDecimals(signIn(format)));

interface PartsOfCurrencies {
  /** The signs of the currencies in which not all amounts are whole. */
  inCents: ReadonlySet<string>;
  inThousandths: ReadonlySet<string>;
}

function alignAmounts(
  amounts: readonly NumberInColumn[],
  { inCents, inThousandths }: PartsOfCurrencies,
  isOfThousandths: boolean,
): void {
  const listed = amounts.filter(({ isApart }) => !isApart);
  const common = Math.max(commonDecimals(listed), listed.some(hasCents) ? CENTS : 0);
  const isThousandth = ({ format }: NewCell) =>
    signOf(format) ? inThousandths.has(signOf(format)) : isOfThousandths;
  const areMixed = amounts.some(({ cell }) => isThousandth(cell));
  for (const { cell, number, isApart } of amounts) {
    const own = ownDecimals(cell, number, true);
    // A loan of 2400 stays as it was written.
    const isAsWritten = isApart && isPlain(cell) && !cell.formula;
    const least = !isAsWritten && inCents.has(signOf(cell.format)) ? CENTS : 0;
    const decimals = Math.max(least, (!isApart && common) || own);
    const hasThree = isThousandth(cell);
    // Beside dinars, euros still have cents.
    const isOther = areMixed && !hasThree && decimalsOf(number) <= CENTS;
    showDecimals(cell, number, decimals && (hasThree ? Math.max(3, decimals) : isOther ? CENTS : decimals));
  }
}

const areYears = (numbers: readonly NumberInColumn[]) =>
  numbers.every(({ number }) => Number.isInteger(number) && number >= 1900 && number < 2100);

/** Years and names, such as a member's number, stay as they were written. */
function alignCounts(counts: readonly NumberInColumn[], isCounted: boolean): void {
  const areAllYears = !isCounted && areYears(counts);
  const common = commonDecimals(counts.filter(({ isApart }) => !isApart));
  for (const { cell, number, meaning, isApart } of counts) {
    if (!cell.formula && (meaning.isNamed || meaning.isYear || areAllYears)) continue;
    const alike = isApart || givesWhole(cell.formula) ? 0 : common;
    const isSmall = isPlain(cell) && !cell.formula && Math.abs(number) < LARGE_NUMBER;
    if (alike || !isSmall) showDecimals(cell, number, Math.max(alike, ownDecimals(cell, number, false)));
  }
}

/** Results that are parts of a whole have tenths where not all are whole. */
function alignShares(numbers: readonly NumberInColumn[]): void {
  const shares = numbers.filter(({ cell }) => cell.formula && measureOf(cell.format) === 'share');
  if (shares.some(({ number }) => decimalsOf(number * 100) > 0))
    for (const { cell } of shares) atLeast(cell, 1);
}

function atLeast(cell: NewCell, decimals: number): void {
  if (decimals > decimalsIn(cell.format)) cell.format = withDecimals(cell.format, decimals);
}

const AVERAGES = /^(?:AVERAGE|MEDIAN|STDEV|VAR)/;

const isRatio = ({ formula }: PlacedFormula) =>
  formula.kind === 'quotient' || (formula.kind === 'call' && AVERAGES.test(formula.name));

/** Beside "81.17", an average of 77 is "77.00". A sum has all decimals of what it adds. */
function alignLikeFormulas(draft: DraftBook): void {
  const ratios = draft.formulas.filter(isRatio);
  for (const alike of [...alikeAlongRows(ratios), ...alikeDownColumns(draft.formulas)]) {
    const cells = alike.flatMap((placed) => cellAt(draft, placed) ?? []);
    for (const measure of ['plain', 'share', 'unit']) {
      const own = cells.filter((cell) => numberIn(cell) !== null && measureOf(cell.format) === measure);
      const decimals = Math.max(0, ...own.map(({ format }) => decimalsIn(format)));
      for (const cell of own) atLeast(cell, decimals);
    }
  }
  for (const placed of draft.formulas) {
    const cell = cellAt(draft, placed);
    if (!cell || placed.formula.kind !== 'call' || !isPlain(cell) || givesWhole(placed.formula)) continue;
    const added = placed.formula.taken.flatMap((part) =>
      part.kind === 'cells' ? cellsTaken(draft, part, placed.sheet).filter(isPlain) : [],
    );
    if (placed.formula.name === 'SUM')
      atLeast(cell, Math.max(0, ...added.map(({ format }) => decimalsIn(format))));
  }
}

/** Interest is counted by the month, or by a function for loans. */
const COUNTS_INTEREST = /\/ ?12(?!\d)|PMT\(/i;

/** Whoever tries another rate of interest than 6% may well try 6.25%. */
function showRatesExactly(draft: DraftBook): void {
  for (const { sheet, formula, text } of draft.formulas) {
    const taken = COUNTS_INTEREST.test(text) ? (cellsIn(formula) ?? []) : [];
    for (const cell of taken.flatMap((cells) => cellsTaken(draft, cells, sheet)))
      if (!cell.formula && measureOf(cell.format) === 'share') atLeast(cell, CENTS);
  }
}
