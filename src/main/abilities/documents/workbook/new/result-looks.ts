// What the results of a new workbook look like: as their parts do (see `result-format.ts`), unless a heading names another
// currency.
import { currencySigns } from '../currencies.ts';
import type { PlacedFormula } from '../formulas/dependence.ts';
import type { CellsTaken } from '../formulas/formula.ts';
import { inSeveralCurrencies, resultFormat } from '../formulas/result-format.ts';
import { measureOf, MONEY, SHARE } from '../number-formats.ts';
import { cellAt, cellsTaken, numberIn, textOf, type DraftBook } from './draft-book.ts';
import type { ListOfBook } from './list-columns.ts';

/** A result that is made of more results in a row than that is shown as a plain number. */
const MOST_NESTED = 300;

export function lookLikeParts(draft: DraftBook, lists: readonly ListOfBook[]): void {
  const headingOf = ({ sheet, row, column }: PlacedFormula) =>
    lists.findLast((each) => each.sheet === sheet && each.from < row)?.columns[column - 1]?.heading ?? '';
  /** Of the row's own name, or else of the column's. */
  function currenciesAt(placed: PlacedFormula): string[] {
    const named = currencySigns(textOf(draft.sheets[placed.sheet]?.[placed.row - 1]?.[0]?.value));
    return named.length > 0 ? named : currencySigns(headingOf(placed));
  }

  const open = new Map(draft.formulas.map((placed) => [cellAt(draft, placed), placed]));
  let depth = 0;
  // What a formula takes may be results themselves.
  function formatsIn(taken: CellsTaken, own: number): string[] {
    const cells = cellsTaken(draft, taken, own);
    for (const cell of cells) {
      const placed = open.get(cell);
      if (placed && depth < MOST_NESTED) settle(placed);
    }
    return [
      ...new Set(cells.flatMap((cell) => (numberIn(cell) === null && !cell.format ? [] : cell.format))),
    ];
  }
  function settle(placed: PlacedFormula): void {
    const cell = cellAt(draft, placed);
    open.delete(cell);
    if (!cell || cell.asked) return;
    depth++;
    const format = resultFormat(placed.formula, {
      formatsIn: (taken) => formatsIn(taken, placed.sheet),
      isElsewhere: ({ sheet, range: { from } }) => sheet !== '' || from.row !== placed.row,
      formulaAt: ({ sheet, range: { from } }) =>
        sheet ? undefined : cellAt(draft, { sheet: placed.sheet, ...from })?.formula,
    });
    depth--;
    const currencies = measureOf(format) === 'money' ? currenciesAt(placed) : [];
    const isOther = currencies.length > 0 && !currencies.some((sign) => format.includes(sign));
    const isShare = !format && placed.formula.kind === 'quotient' && headingOf(placed).includes('%');
    cell.format = isShare ? SHARE : isOther ? MONEY : format;
  }
  for (const placed of open.values()) settle(placed);
  const shown = draft.formulas.flatMap((placed) => {
    const cell = cellAt(draft, placed);
    return cell && !cell.asked ? { ...placed, format: cell.format, cell } : [];
  });
  for (const { cell } of inSeveralCurrencies(shown)) cell.format = MONEY;
}
