// How many decimals the numbers of a new workbook have, and which have thousands commas. Equal decimals have the numbers that are
// added up, the results of one formula that was copied, and amounts in one currency.
import { roundTo } from '../../../../../shared/basics/numbers.ts';
import { hasThreeDecimals, mayHaveThreeDecimals } from '../currencies.ts';
import { copiedFormula } from '../formulas/book.ts';
import { FAR_AWAY } from '../formulas/result-format.ts';
import { partsOf, type CellsTaken, type Formula } from '../formulas/formula.ts';
import { measureOf, MONEY, signIn, signOf, withDecimals } from '../number-formats.ts';
import { cellAt, cellsTaken, numberIn, type DraftBook, type NewCell } from './draft-book.ts';
import type { ListOfBook } from './list-columns.ts';

const LARGE_NUMBER = 1000;
const CENTS = 2;
/** As a unit's price may have. Of more, the last ones are no money and no measure. A result's first ones tell enough. */
const MOST_DECIMALS = { given: 4, result: CENTS, share: 1 };

interface ShownNumber {
  cell: NewCell;
  number: number;
  decimals: number;
  /** "€", or the place of a column that is called an amount. */
  currency: string;
}

const decimalsOf = (number: number) => /\.(\d+)$/.exec(String(roundTo(number, 6)))?.[1]?.length ?? 0;
const decimalsIn = (format: string) => /\.(0+)/.exec(format)?.[1]?.length ?? 0;

/** As many as it needs, and a number that was given as many as it was written with. */
function ownDecimals({ format, formula }: NewCell, number: number): number {
  const isShare = measureOf(format) === 'share';
  const most = MOST_DECIMALS[formula ? (isShare ? 'share' : 'result') : 'given'];
  return Math.max(
    Math.min(most, decimalsOf(isShare ? number * 100 : number)),
    formula ? 0 : decimalsIn(format),
  );
}

const isYear = (number: number) => Number.isInteger(number) && number >= 1900 && number < 2100;

/** Without times, and without what is no quantity: years, and names such as a member's number. */
function numbersOf(cells: readonly (readonly NewCell[])[], lists: readonly ListOfBook[]): ShownNumber[] {
  return lists.flatMap(({ header, from, to, columns }) =>
    columns.flatMap((meaning, column) => {
      const own = cells.slice(from, to).flatMap((row, index) => {
        const cell = row[column];
        const number = cell && from + index !== header ? numberIn(cell) : null;
        const isCounted = ['plain', 'money', 'unit', 'share'].includes(measureOf(cell?.format ?? ''));
        return cell && number !== null && isCounted && !cell.asked ? { cell, number } : [];
      });
      const given = own.filter(({ cell }) => !cell.formula && measureOf(cell.format) === 'plain');
      const isMoney = meaning.isMoney && !own.some(({ cell }) => measureOf(cell.format) === 'money');
      const isNamed =
        meaning.isNamed ||
        meaning.isYear ||
        (!meaning.isCounted && given.every(({ number }) => isYear(number)));
      return own.flatMap(({ cell, number }) => {
        if (isNamed && given.some((each) => each.cell === cell)) return [];
        const isAmount = measureOf(cell.format) === 'money';
        const currency = isAmount
          ? signOf(cell.format)
          : isMoney || cell.format === MONEY
            ? `${from} ${column}`
            : '';
        return { cell, number, decimals: ownDecimals(cell, number), currency };
      });
    }),
  );
}

/** The cells that a formula adds up, or takes from each other. */
function addedIn(formula: Formula): CellsTaken[] {
  if (formula.kind === 'cells') return [formula];
  if (formula.kind === 'call' && formula.name === 'SUM') return formula.taken.flatMap(addedIn);
  const isSum = formula.kind === 'sum' || formula.kind === 'difference';
  return isSum ? [formula.left, formula.right].flatMap(addedIn) : [];
}

/** The cells of which a formula takes a part, as a month's interest is of a year's. */
function dividedIn(formula: Formula, isDivided = false): CellsTaken[] {
  if (formula.kind === 'cells') return isDivided ? [formula] : [];
  const divides = formula.kind === 'quotient' && formula.right.kind === 'number';
  return partsOf(formula).flatMap((part) =>
    dividedIn(part, divides || (isDivided && formula.kind === 'product')),
  );
}

/** Among amounts in different currencies, each keeps to its own. */
function align(numbers: readonly ShownNumber[]): void {
  for (const alike of Map.groupBy(numbers, ({ cell }) => signOf(cell.format)).values()) {
    const most = alike.reduce((highest, { decimals }) => Math.max(highest, decimals), 0);
    for (const each of alike) each.decimals = most;
  }
}

/** Where one has cents, all have. */
function alignCurrencies(numbers: readonly ShownNumber[]): void {
  for (const [currency, alike] of Map.groupBy(numbers, (each) => each.currency)) {
    const areThousandths = alike.some(
      ({ cell: { format } }) => decimalsIn(format) === 3 && mayHaveThreeDecimals(signIn(format)),
    );
    const cents = areThousandths || hasThreeDecimals(currency) ? 3 : CENTS;
    // A unit's price may have more than other amounts of its currency.
    const least = alike
      .filter(({ cell }) => measureOf(cell.format) !== 'money')
      .reduce((highest, { decimals }) => Math.max(highest, decimals), cents);
    if (currency && alike.some(({ decimals }) => decimals > 0))
      for (const each of alike) each.decimals = Math.max(least, each.decimals);
  }
}

export function alignDecimals(draft: DraftBook, lists: readonly ListOfBook[]): void {
  const sheets = draft.sheets.map((cells, sheet) =>
    numbersOf(
      cells,
      lists.filter((list) => list.sheet === sheet),
    ),
  );
  const shown = new Map(sheets.flat().map((each) => [each.cell, each]));
  const numbersIn = (cells: readonly (NewCell | undefined)[]) =>
    cells.flatMap((cell) => (cell && shown.get(cell)) ?? []);
  // The sums of a row are each like what they add up.
  const copies = Map.groupBy(draft.formulas, ({ sheet, column, ref, text }) =>
    [sheet, /^SUM\(/i.test(text) && column, copiedFormula(text, ref, FAR_AWAY)].join(' '),
  );
  const copied = Array.from(copies.values(), (alike) => alike.map((placed) => cellAt(draft, placed)));
  const sums = draft.formulas.map((placed) => [
    cellAt(draft, placed),
    ...addedIn(placed.formula).flatMap((part) => cellsTaken(draft, part, placed.sheet)),
  ]);
  for (const numbers of sheets) alignCurrencies(numbers);
  for (const group of [...copied, ...sums, ...copied]) align(numbersIn(group));
  // Whoever tries another interest, such as "6.25%", sees it as it was typed.
  for (const { sheet, formula } of draft.formulas)
    for (const each of numbersIn(dividedIn(formula).flatMap((part) => cellsTaken(draft, part, sheet))))
      if (!each.cell.formula && measureOf(each.cell.format) === 'share')
        each.decimals = Math.max(CENTS, each.decimals);
  const asked = new Set(
    draft.sheets.flat(2).flatMap(({ asked: format = '' }) => (decimalsIn(format) > 0 ? format : [])),
  );
  for (const { cell, number, decimals } of shown.values()) {
    // A result that has it from its parts keeps a format that was asked for.
    if (asked.has(cell.format)) continue;
    // A small whole number needs no format.
    const isSmall = measureOf(cell.format) === 'plain' && Math.abs(number) < LARGE_NUMBER;
    cell.format = isSmall && decimals === 0 ? '' : withDecimals(cell.format, decimals);
  }
  // Where a formula shows nothing as yet, it will look like its copies.
  for (const alike of copied) {
    const like = alike.findLast((cell) => typeof cell?.result === 'number');
    for (const cell of alike) if (cell?.result === '' && like) cell.format = like.format;
  }
}
