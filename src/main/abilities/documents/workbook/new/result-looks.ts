// What the results of a new workbook are, and the plain numbers beside them: amounts, shares, times or counts. Each is
// reckoned from what it is made of (see `result-format.ts`), and what that leaves open is told by the numbers and the
// words around it.
import { GENERAL } from '../cell-styles.ts';
import { meaningOf } from '../column-headings.ts';
import type { PlacedFormula } from '../formulas/dependence.ts';
import type { CellsTaken } from '../formulas/formula.ts';
import { measureOf, MONEY, SHARE } from '../number-formats.ts';
import { isWeighted, resultFormat } from '../formulas/result-format.ts';
import { alikeAlongRows, alikeDownColumns, downColumn } from './alike-formulas.ts';
import {
  cellAt,
  cellsTaken,
  isOpen,
  numberIn,
  type Cells,
  type DraftBook,
  type NewCell,
} from './draft-book.ts';
import { labelOf, type ColumnOfBook } from './number-labels.ts';

/** A change or a quota may be more than a whole, and what four people pay each is no share of it. */
const MOST_OF_WHOLE = 2;
/** A result that is made of more results in a row than that is shown as a plain number. */
const MOST_NESTED = 300;

const isShare = (cell: NewCell | undefined) => measureOf(cell?.format ?? '') === 'share';

/** What stands before a formula. */
const meaningBefore = ({ sheets }: DraftBook, { sheet, row, column }: PlacedFormula) =>
  meaningOf(labelOf(sheets[sheet] ?? [], row - 1, column - 1));

export function lookLikeParts(draft: DraftBook, columns: readonly ColumnOfBook[]): void {
  const shares = sharesIn(draft, columns);
  for (const column of columns) tellAmounts(column, draft.sheets[column.list.sheet] ?? []);
  addFormats(draft, draft.formulas, shares);
  markAddedToMoney(draft);
  // What is made of those is money too.
  addFormats(draft, draft.formulas, shares);
  showSharesAlike(draft);
}

/** A plain number is an amount where its name says so. Beside amounts with a currency, any other is a count. */
function tellAmounts({ list: { header, from, to }, column, meaningAt }: ColumnOfBook, cells: Cells): void {
  const rows = Array.from({ length: to - from }, (_, index) => from + index);
  for (const part of [rows.filter((row) => row < header), rows.filter((row) => row > header)]) {
    const given = part.flatMap((row) => {
      const cell = cells[row]?.[column];
      return typeof cell?.value === 'number' ? { row, cell } : [];
    });
    const hasCurrency = given.some(({ cell }) => measureOf(cell.format) === 'money');
    for (const { row, cell } of given)
      if (!cell.format) cell.format = meaningAt(row).isMoney ? MONEY : hasCurrency ? GENERAL : '';
  }
}

/** What a formula takes may be results themselves. */
export function addFormats(
  draft: DraftBook,
  formulas: readonly PlacedFormula[],
  shares: ReadonlySet<NewCell> = new Set(),
): void {
  const open = new Map(
    formulas.flatMap((formula) => {
      const cell = cellAt(draft, formula);
      return cell && isOpen(cell) ? [[cell, formula]] : [];
    }),
  );
  // The like results of a column are shown alike.
  const many = new Set(
    formulas.flatMap((formula) => {
      const result = cellAt(draft, formula)?.result;
      return typeof result === 'number' && Math.abs(result) > MOST_OF_WHOLE ? downColumn(formula) : [];
    }),
  );
  let depth = 0;
  const settle = (cell: NewCell): void => {
    const placed = open.get(cell);
    if (!placed || depth > MOST_NESTED) return;
    open.delete(cell);
    depth++;
    const made = resultFormat(placed.formula, {
      isMany: many.has(downColumn(placed)),
      isCalledAmount: meaningBefore(draft, placed).isMoney,
      formatsIn: (taken) => formatsIn(taken, placed.sheet),
      isElsewhere: ({ sheet, range: { from } }) => sheet !== '' || from.row !== placed.row,
      formulaAt: ({ sheet, range: { from } }) =>
        sheet ? undefined : cellAt(draft, { sheet: placed.sheet, ...from })?.formula,
    });
    cell.format = shares.has(cell) && measureOf(made) === 'plain' ? SHARE : made;
    depth--;
  };
  const formatsIn = (taken: CellsTaken, own: number): string[] => {
    const formats = new Set<string>();
    for (const cell of cellsTaken(draft, taken, own)) {
      settle(cell);
      if (numberIn(cell) !== null || cell.formula || cell.format) formats.add(cell.format);
    }
    return [...formats];
  };
  for (const cell of open.keys()) settle(cell);
}

/**
 * The results that are parts of a whole, though nothing that they are made of says so: of weighing such parts, or where
 * their name speaks of shares. Where a result of the column is far more than a whole, none is.
 */
function sharesIn(draft: DraftBook, columns: readonly ColumnOfBook[]): ReadonlySet<NewCell> {
  const shares = new Set<NewCell>();
  for (const formulas of Map.groupBy(draft.formulas, ({ sheet, column }) => `${sheet} ${column}`).values()) {
    const found = formulas.flatMap((placed) => {
      const { sheet, row, column, formula } = placed;
      const cell = cellAt(draft, placed);
      const isNamed =
        formula.kind === 'quotient' &&
        (meaningBefore(draft, placed).isShare ||
          columns.some(
            ({ list, column: at, isShare: isOfShares }) =>
              isOfShares && list.sheet === sheet && at === column - 1 && row > list.from && row <= list.to,
          ));
      const takesShare = (taken: CellsTaken) => cellsTaken(draft, taken, sheet).some(isShare);
      const most = isNamed ? MOST_OF_WHOLE : isWeighted(formula, takesShare) ? 1 : 0;
      return cell && most > 0 ? { cell, most } : [];
    });
    const isWithin = ({ cell: { result }, most }: (typeof found)[number]) =>
      typeof result !== 'number' || (result >= -most && result <= most);
    if (found.every(isWithin)) for (const { cell } of found) shares.add(cell);
  }
  return shares;
}

/** Nothing but money is added to money or taken from it. */
function markAddedToMoney(draft: DraftBook): void {
  const placed = new Map(draft.formulas.map((formula) => [cellAt(draft, formula), formula]));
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
    for (const part of parts)
      for (const each of part.kind === 'cells' ? cellsTaken(draft, part, sheet) : []) {
        const isCounted = each.formula && each.format === GENERAL;
        const mayBeMoney = isOpen(each) || (each.format === MONEY && format !== MONEY);
        if (isCounted || !mayBeMoney || numberIn(each) === null) continue;
        each.format = format;
        open.push(each);
      }
  }
}

/**
 * Quotients that go along a row or down a column are all parts of a whole where another result of that row or column is one,
 * and none of them is more than a whole.
 */
function showSharesAlike(draft: DraftBook): void {
  const isPart = (cell: NewCell | undefined) =>
    cell?.format === '' && typeof cell.result === 'number' && cell.result >= 0 && cell.result <= 1;
  const ratios = draft.formulas.filter(({ formula }) => formula.kind === 'quotient');
  for (const alike of [...alikeAlongRows(ratios), ...alikeDownColumns(ratios)]) {
    const [first, second] = alike;
    if (!first || !second) continue;
    const isBeside = (other: PlacedFormula) =>
      other.sheet === first.sheet &&
      (first.row === second.row ? other.row === first.row : other.column === first.column);
    const cells = alike.flatMap((placed) => cellAt(draft, placed) ?? []);
    if (
      cells.every(isPart) &&
      draft.formulas.some((other) => isBeside(other) && isShare(cellAt(draft, other)))
    )
      for (const cell of cells) cell.format = SHARE;
  }
}
