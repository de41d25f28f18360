// Amounts that may have been brought into another currency lose the sign of the old one, unless a rate with a currency of
// its own, such as "€1.06", or their column tells which it is.
import { GENERAL } from '../cell-styles.ts';
import { currencySigns } from '../currencies.ts';
import { CellSet, spread, type BookPosition } from '../formulas/dependence.ts';
import { cellsIn, type Formula } from '../formulas/formula.ts';
import { measureOf, MONEY } from '../number-formats.ts';
import { signOf } from '../formulas/result-format.ts';
import { cellAt, cellsTaken, numberIn, textOf, type DraftBook, type NewCell } from './draft-book.ts';
import { singledOut, type ColumnOfBook } from './number-labels.ts';
import { addFormats } from './result-looks.ts';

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
  const unsigned = new CellSet();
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
        position,
        isApart: isApart(row),
        mayBeConverted: converted.has(position),
        currencies: ofRow.length > 0 || row < list.header ? ofRow : currencySigns(heading),
      };
    });
    const formatsOf = (...measures: string[]) =>
      numbers.flatMap(({ cell: { format } }) => (measures.includes(measureOf(format)) ? format : []));
    const [money, times] = [formatsOf('money'), formatsOf('clock', 'length')];
    const isMixed = new Set(money.map(signOf)).size > 1;
    const hasConverted = numbers.some(({ mayBeConverted }) => mayBeConverted);
    const isMost = (formats: readonly string[]) => formats.length > numbers.length / 2;
    for (const { cell, position, isApart: isOwn, mayBeConverted, currencies } of numbers) {
      const isOther = currencies.length > 0 && !currencies.some((sign) => cell.format.includes(sign));
      const mayBeLikeMost = measureOf(cell.format) === 'plain' && cell.format !== GENERAL;
      const isUnsure = mayBeConverted || (hasConverted && takesFromRow(cell, position));
      const isReckoned = cell.formula && !cell.asked && measureOf(cell.format) === 'money';
      if (isReckoned && (isOther || (isMixed && isUnsure))) {
        cell.format = MONEY;
        unsigned.add(position);
      } else if (mayBeLikeMost && cell.formula && !isOwn && isMost(money))
        cell.format = isMixed ? MONEY : (money[0] ?? MONEY);
      else if (mayBeLikeMost && numberIn(cell) === 0 && isMost(times)) cell.format = times[0] ?? '';
    }
  }
  signAgain(draft, unsigned);
}

/** Such a result is one of a list, which are all alike. A total takes other rows, and has the sign of what it adds up. */
const takesFromRow = ({ formula }: NewCell, { row }: BookPosition) =>
  (formula ? (cellsIn(formula) ?? []) : []).some(
    ({ sheet, range: { from, to } }) => !sheet && from.row === row && to.row === row,
  );

/** What is made of amounts that lost their sign may have had its own from them. */
function signAgain(draft: DraftBook, unsigned: CellSet): void {
  const isUnsigned = new Set(draft.formulas.filter((placed) => unsigned.has(placed)));
  const made = spread(unsigned, draft.formulas, draft.names);
  const results = draft.formulas.flatMap((placed) => {
    const cell = made.has(placed) && !isUnsigned.has(placed) ? cellAt(draft, placed) : undefined;
    return cell && !cell.asked && measureOf(cell.format) === 'money' ? { placed, cell } : [];
  });
  for (const { cell } of results) cell.format = '';
  addFormats(
    draft,
    results.map(({ placed }) => placed),
  );
  for (const { cell } of results) cell.format ||= MONEY;
}
