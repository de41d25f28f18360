// What names a number of a new workbook: the heading of its column, or the text before it where it is a thing of its own,
// such as a loan's amount, its rate and its years.
import { isFormula } from '../cells.ts';
import { meaningOf, type ColumnMeaning } from '../column-headings.ts';
import { sheetsTaken, type PlacedFormula } from '../formulas/dependence.ts';
import { countedIn, type CellsTaken, type Formula } from '../formulas/formula.ts';
import { listsIn, type SheetList } from '../list-header.ts';
import { isLikePart } from '../formulas/result-format.ts';
import { textOf, type Cells, type SheetToFill } from './draft-book.ts';

export interface ListOfBook extends SheetList {
  sheet: number;
  columns: CountedColumn[];
}

interface CountedColumn extends ColumnMeaning {
  heading: string;
  /** A formula counts with it. */
  isCounted: boolean;
}

export function listsOf(sheets: readonly SheetToFill[], formulas: readonly PlacedFormula[]): ListOfBook[] {
  const names = sheets.map(({ name }) => name);
  const counted = formulas.flatMap(({ formula, sheet }) =>
    countedIn(formula).map((taken) => ({ ...taken.range, sheets: sheetsTaken(taken, sheet, names) ?? [] })),
  );
  return sheets.flatMap(({ rows }, sheet) => {
    const width = rows.reduce((widest, row) => Math.max(widest, row.length), 0);
    return listsIn(rows).map((list) => {
      const own = counted.filter(
        ({ sheets: taken, from, to }) => taken.includes(sheet) && from.row <= list.to && to.row > list.from,
      );
      const columns = Array.from({ length: width }, (_, column) => {
        const heading = textOf(rows[list.header]?.[column]);
        const isCounted = own.some(({ from, to }) => from.column <= column + 1 && to.column > column);
        const meaning = meaningOf(heading);
        // What a formula counts with is no name.
        return { ...meaning, heading, isCounted, isNamed: meaning.isNamed && !isCounted };
      });
      return { ...list, sheet, columns };
    });
  });
}

/** Single cells that a formula multiplies with or divides by, or hands to a function whose result is not like them. */
export function singledOut(formula: Formula, isFactor = false): CellsTaken[] {
  if (formula.kind === 'cells')
    return isFactor && formula.range.from.row === formula.range.to.row ? [formula] : [];
  if (formula.kind === 'call')
    return formula.taken.flatMap((taken, index) =>
      singledOut(taken, isFactor || !isLikePart(formula.name, index)),
    );
  if (!('left' in formula) || formula.kind === 'compared') return [];
  const multiplies = isFactor || formula.kind === 'product' || formula.kind === 'quotient';
  return [...singledOut(formula.left, multiplies), ...singledOut(formula.right, multiplies)];
}

/** The text that stands before a cell. Row and column count from 0. */
export const labelOf = (cells: Cells, row: number, column: number) =>
  textOf(cells[row]?.slice(0, column).findLast(({ value }) => textOf(value) && !isFormula(value))?.value);

export interface ColumnOfBook extends CountedColumn {
  list: ListOfBook;
  column: number;
  /** Whether a number is a thing of its own in its column. */
  isApart(row: number): boolean;
  /** What names a number says of it. */
  meaningAt(row: number): ColumnMeaning;
}

/**
 * Formulas in other rows single out what is a thing of its own, while a price is multiplied in its own row. Above a list, all
 * numbers are.
 */
export function columnsOf(lists: readonly ListOfBook[], sheets: readonly Cells[]): ColumnOfBook[] {
  const places = sheets.map((cells) => {
    const [own, others] = [new Set<string>(), new Set<string>()];
    for (const [index, row] of cells.entries())
      for (const { formula } of row)
        for (const { sheet, range } of formula ? singledOut(formula) : [])
          if (!sheet)
            (range.from.row === index + 1 ? own : others).add(`${range.from.column} ${range.from.row}`);
    return others.difference(own);
  });
  return lists.flatMap((list) =>
    list.columns.map((described, column) => {
      const cells = sheets[list.sheet] ?? [];
      const isApart = (row: number) =>
        row < list.header ||
        (places[list.sheet]?.has(`${column + 1} ${row + 1}`) === true && !cells[row]?.[column]?.formula);
      return {
        ...described,
        list,
        column,
        isApart,
        meaningAt: (row) => (isApart(row) ? meaningOf(labelOf(cells, row, column)) : described),
      };
    }),
  );
}
