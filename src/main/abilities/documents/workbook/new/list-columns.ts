// The lists of a new workbook, and what their columns are about.
import { widthOfRows } from '../../../../../shared/basics/numbers.ts';
import { meaningOf, type ColumnMeaning } from '../column-headings.ts';
import { sheetsTaken, type PlacedFormula } from '../formulas/dependence.ts';
import { countedIn } from '../formulas/formula.ts';
import { listsIn, type SheetList } from '../list-header.ts';
import { textOf, type SheetToFill } from './draft-book.ts';

export interface ListOfBook extends SheetList {
  sheet: number;
  columns: ListColumn[];
}

interface ListColumn extends ColumnMeaning {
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
    const width = widthOfRows(rows);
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
