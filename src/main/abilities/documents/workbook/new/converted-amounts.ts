// Amounts that may have been brought into another currency lose the sign of the old one, unless a rate with a currency of
// its own, such as "€1.06", or their column tells which it is.
import { GENERAL } from '../cell-styles.ts';
import { currencySigns } from '../currencies.ts';
import { CellSet, spread } from '../formulas/dependence.ts';
import type { Formula } from '../formulas/formula.ts';
import { measureOf, MONEY } from '../number-formats.ts';
import { signOf } from '../formulas/result-format.ts';
import { cellAt, cellsTaken, numberIn, textOf, type DraftBook } from './draft-book.ts';
import { singledOut, type ColumnOfBook } from './number-labels.ts';

/** With all that is made of them. A plain number from another row that they are multiplied with may be a rate of exchange. */
function maybeConverted(draft: DraftBook): CellSet {
  const found = new CellSet();
  for (const placed of draft.formulas) {
    if (measureOf(cellAt(draft, placed)?.format ?? '') !== 'money') continue;
    const measures = singledOut(placed.formula)
      .filter(({ sheet, range }) => sheet || range.from.row !== placed.row)
      .flatMap((taken) => cellsTaken(draft, taken, placed.sheet))
      .map(({ format }) => measureOf(format));
    const hasRate = measures.includes('plain') || hasNumberAsFactor(placed.formula);
    if (hasRate && !measures.includes('money')) found.add(placed);
  }
  return spread(found, draft.formulas, draft.names);
}

function hasNumberAsFactor(formula: Formula): boolean {
  if (formula.kind === 'call') return formula.taken.some(hasNumberAsFactor);
  if (!('left' in formula)) return false;
  const sides = [formula.left, formula.right];
  const numbers = sides.filter(({ kind }) => kind === 'number').length;
  const multiplies = formula.kind === 'product' || formula.kind === 'quotient';
  return (multiplies && numbers === 1) || sides.some(hasNumberAsFactor);
}

/** What a result is made of does not tell all: its column can say which currency it is in, or that it is a time. */
export function lookLikeColumns(draft: DraftBook, columns: readonly ColumnOfBook[]): void {
  const converted = maybeConverted(draft);
  for (const { list, column, heading, isApart } of columns) {
    const rows = draft.sheets[list.sheet] ?? [];
    const numbers = rows.slice(list.from, list.to).flatMap((cells, index) => {
      const row = list.from + index;
      const cell = cells[column];
      if (!cell || row === list.header || numberIn(cell) === null) return [];
      const position = { sheet: list.sheet, column: column + 1, row: row + 1 };
      const ofRow = currencySigns(textOf(cells[0]?.value));
      return {
        cell,
        isApart: isApart(row),
        mayBeConverted: converted.has(position),
        currencies: ofRow.length > 0 || row < list.header ? ofRow : currencySigns(heading),
      };
    });
    const formatsOf = (...measures: string[]) =>
      numbers.flatMap(({ cell: { format } }) => (measures.includes(measureOf(format)) ? format : []));
    const [money, times] = [formatsOf('money'), formatsOf('clock', 'length')];
    const isMixed =
      new Set(money.map(signOf)).size > 1 && numbers.some(({ mayBeConverted }) => mayBeConverted);
    const isMost = (formats: readonly string[]) => formats.length > numbers.length / 2;
    for (const { cell, isApart: isOwn, currencies } of numbers) {
      const isOther = currencies.length > 0 && !currencies.some((sign) => cell.format.includes(sign));
      const mayBeLikeMost = measureOf(cell.format) === 'plain' && cell.format !== GENERAL;
      if (cell.formula && measureOf(cell.format) === 'money') {
        if (isOther || isMixed) cell.format = MONEY;
      } else if (mayBeLikeMost && cell.formula && !isOwn && isMost(money))
        cell.format = isMixed ? MONEY : (money[0] ?? MONEY);
      else if (mayBeLikeMost && numberIn(cell) === 0 && isMost(times)) cell.format = times[0] ?? '';
    }
  }
}
