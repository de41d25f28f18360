// A row may be set off on purpose, such as a subtotal in grey or a booking that is marked. A new row beside it is not: where all
// others of its kind are alike, it has their colours and letters.
import type { CellStyles } from './cell-styles.ts';
import { isFormula, type CellValue } from './cells.ts';
import type { CellPosition } from './references.ts';
import { addsUp, isCounted } from './formulas/running-formulas.ts';
import type { SheetView } from './sheet-view.ts';

interface StyledCell extends CellPosition {
  value: CellValue;
  style: number;
}

/** Of the same list, before and after a row. */
const ROWS_LOOKED_AT = 50;

/** Where a row has numbers, and where formulas. Words may be missing in any. */
const kindOf = (cells: readonly Pick<StyledCell, 'column' | 'value'>[]) =>
  cells
    .flatMap(({ column, value }) => (isCounted(value) ? `${column}${isFormula(value) ? '=' : ''}` : []))
    .join();

export class UsualLook {
  readonly #sheet: SheetView;
  readonly #styles: CellStyles;
  /** By the row that is copied, what is new, and the column. */
  readonly #known = new Map<string, number | null>();

  constructor(sheet: SheetView, styles: CellStyles) {
    this.#sheet = sheet;
    this.#styles = styles;
  }

  /** The cells of a new row, from left to right, which look like those around them. */
  givenTo<Cell extends StyledCell>(cells: readonly Cell[]): Cell[] {
    const kind = kindOf(cells);
    const first = cells.find(({ value }) => value !== null && value !== '');
    return cells.map((cell) => {
      const copied = this.#sheet.rowToCopy(cell);
      // What begins alike belongs together, such as the shifts of a day.
      if (copied === null || !first || this.#valueAt(first.column, copied) === first.value) return cell;
      const key = `${copied} ${kind} ${cell.column}`;
      const known = this.#known.get(key);
      const usual = known === undefined ? this.#usual(cell.column, copied, kind) : known;
      this.#known.set(key, usual);
      return usual === null ? cell : { ...cell, style: this.#styles.withInkOf(cell.style, usual) };
    });
  }

  #valueAt(column: number, row: number): CellValue {
    const { formula, value = null } = this.#sheet.held({ column, row }) ?? {};
    return formula === undefined ? value : `=${formula}`;
  }

  #valuesIn = (row: number) =>
    (this.#sheet.rowAt(row)?.cells ?? []).map(({ column }) => ({
      column,
      value: this.#valueAt(column, row),
    }));

  #styleAt = (column: number, row: number) => this.#sheet.held({ column, row })?.style ?? 0;

  /** The style that all other rows of that kind have in a column, where that of `row` alone differs. */
  #usual(column: number, row: number, kind: string): number | null {
    const alike = this.#rowsAround(row).filter((each) => kindOf(this.#valuesIn(each)) === kind);
    // A total is none of the rows that it adds up, though these may be formulas too.
    if (alike.includes(row - 1) && this.#valuesIn(row).some(({ value }) => addsUp(value, row))) return null;
    const others = alike.filter((each) => each !== row).map((each) => this.#styleAt(column, each));
    const [usual = 0] = others;
    const inkOf = (style: number) => this.#styles.inkOf(style);
    const isSetOff =
      alike.includes(row) &&
      others.length > 1 &&
      others.every((style) => inkOf(style) === inkOf(usual)) &&
      inkOf(this.#styleAt(column, row)) !== inkOf(usual);
    return isSetOff ? usual : null;
  }

  /** Those of its list that were there before. */
  #rowsAround(row: number): number[] {
    const heading = this.#sheet.headingRow(row);
    const first = Math.max(heading + 1, row - ROWS_LOOKED_AT);
    return Array.from({ length: row + ROWS_LOOKED_AT - first }, (_, index) => first + index).filter(
      (each) => this.#sheet.rowAt(each) && this.#sheet.headingRow(each) === heading,
    );
  }
}
