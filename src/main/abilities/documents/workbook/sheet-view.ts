// A sheet that is to change: where its cells lie, what they hold and look like, and what a column is about.
import { attribute, elementsOf, tagsOf, type XmlTag } from '../formats/xml.ts';
import { readCell, type CellValue } from './cells.ts';
import type { CellsTaken } from './formulas/formula.ts';
import { spansIn } from './moving/column-widths.ts';
import { allRows, localName, type PlacedCell, type PlacedRow } from './placed-cells.ts';
import { parseRange, placesIn, type CellPosition, type CellRange } from './references.ts';

export interface HeldCell {
  value: CellValue;
  /** Without its "="; empty where another cell's formula holds for this one too. */
  formula?: string;
  /** By its number. */
  style: number;
}

interface DataPlace {
  tag: XmlTag;
  /** Where a row goes at the end. */
  end: number;
}

const NO_DATA = 'that sheet has no data section — the file may be damaged';
/** Of a range, to tell what its numbers look like. */
const LOOKED_AT = 5000;
const ROWS_OF_TURNS = 4;
/** What so many rows share is the look of their list, and says nothing of one of them. */
const ROWS_ALIKE = 3;
const NO_CELL = { attributes: '' };

interface RowsAlike {
  /** The one to copy. */
  first: number;
  /** Empty where they are too few to tell. */
  nearest: readonly number[];
  /** With their fills, such as white and grey. */
  takeTurns: boolean;
}

export class SheetView {
  readonly xml: string;
  readonly data: DataPlace;
  /** In the order of the file. */
  readonly rows: readonly PlacedRow[];
  readonly merged: readonly CellRange[];
  readonly #byRow: Map<number, PlacedRow>;
  readonly #sharedStrings: readonly string[];
  readonly #columns: ReturnType<typeof spansIn>;
  /** For each row, the first of the rows right above it that fills several cells; 0 for none. */
  readonly #headings: number[] = [0];
  /** What is written in this change, by row and column. */
  readonly #written = new Map<number, Map<number, HeldCell>>();
  /** For new rows, the last one above them that is none. */
  readonly #lasts = new Map<number, number>();
  readonly #alike = new Map<number, RowsAlike>();

  constructor(xml: string, sharedStrings: readonly string[]) {
    this.xml = xml;
    this.#sharedStrings = sharedStrings;
    this.data = dataPlace(xml);
    this.rows = allRows(xml);
    this.#byRow = new Map(this.rows.map((row) => [row.row, row]));
    this.merged = Array.from(elementsOf(xml.slice(this.data.end), 'mergeCell'), (merged) =>
      parseRange(attribute(merged, 'ref')),
    ).filter((range) => range !== null);
    this.#columns = spansIn(xml.slice(0, this.data.tag.start));
  }

  rowAt(row: number): PlacedRow | undefined {
    return this.#byRow.get(row);
  }

  cellAt({ column, row }: CellPosition): PlacedCell | undefined {
    return this.#byRow.get(row)?.cells.findLast((cell) => cell.column === column);
  }

  /** What a cell holds, with this change in it. */
  held(place: CellPosition): HeldCell | undefined {
    const written = this.#written.get(place.row)?.get(place.column);
    const cell = written ? undefined : this.cellAt(place);
    if (!cell) return written;
    const { value, formula } = readCell(cell, this.#sharedStrings);
    const hasFormula = formula !== undefined || /<(?:\w+:)?f[\s/>]/.test(cell.content);
    return { value, style: Number(attribute(cell, 's')), ...(hasFormula && { formula: formula ?? '' }) };
  }

  write({ column, row }: CellPosition, cell: HeldCell): void {
    const filled = this.#filledIn(row);
    const cells = this.#written.get(row) ?? new Map<number, HeldCell>();
    this.#written.set(row, cells.set(column, cell));
    if (this.#filledIn(row) !== filled) this.#headings.length = Math.min(this.#headings.length, row + 1);
  }

  isFilled(place: CellPosition): boolean {
    const cell = this.held(place);
    return cell !== undefined && (cell.formula !== undefined || (cell.value !== null && cell.value !== ''));
  }

  /** How many cells of a row are filled, up to two. */
  #filledIn(row: number): number {
    const columns = new Set([
      ...(this.#byRow.get(row)?.cells.map(({ column }) => column) ?? []),
      ...(this.#written.get(row)?.keys() ?? []),
    ]);
    let filled = 0;
    for (const column of columns) if (this.isFilled({ column, row }) && ++filled > 1) break;
    return filled;
  }

  /** The row that names the columns of the list that `row` is in, or goes on. The row itself when it begins one. */
  headingRow(row: number): number {
    if (row < 2 || this.#filledIn(row - 1) === 0) return row;
    for (let { length } = this.#headings; length <= row; length++) {
      const filled = length > 1 ? this.#filledIn(length - 1) : 0;
      // A title above a list stands alone.
      const own = filled > 1 ? length - 1 : 0;
      this.#headings.push(filled === 0 ? 0 : this.#headings[length - 1] || own);
    }
    return this.#headings[row] || row - 1;
  }

  /** Whether a list begins at a place: right below a heading, or where no number stands above. */
  beginsList({ column, row }: CellPosition): boolean {
    const { formula, value } = this.held({ column, row: row - 1 }) ?? {};
    return (formula === undefined && typeof value !== 'number') || this.headingRow(row) === row - 1;
  }

  /** The row of the same list that a new one looks like: the last one there was, unless that is the heading. */
  modelRow(row: number): number | null {
    const heading = this.headingRow(row);
    const last = this.#lastBefore(row);
    if (heading < row - 1) return last > heading ? last : row - 1;
    return heading === row - 1 && this.#filledIn(row + 1) > 0 ? row + 1 : null;
  }

  /** The last row above that was there before this change. */
  #lastBefore(row: number): number {
    const last = this.#byRow.has(row - 1) ? row - 1 : (this.#lasts.get(row - 1) ?? 0);
    this.#lasts.set(row, last);
    return last;
  }

  /** The rows whose look a new one goes on with. `fillOf` tells the fill of a style. */
  rowsLike(row: number, fillOf: (style: number) => string): RowsAlike | null {
    const known = this.#alike.get(row);
    const model = known ? null : this.modelRow(row);
    if (model === null) return known ?? null;
    const heading = this.headingRow(row);
    const above = Array.from({ length: ROWS_OF_TURNS }, (_, up) => model - up).filter(
      (each) => each < row && each > heading && this.#byRow.has(each),
    );
    const styleAt = (place: CellPosition) => Number(attribute(this.cellAt(place) ?? NO_CELL, 's'));
    const columns = this.#byRow.get(model)?.cells.map(({ column }) => column) ?? [];
    const [one, two, three, four] = above.map((each) =>
      columns.map((column) => fillOf(styleAt({ column, row: each }))).join(),
    );
    const takeTurns = four !== undefined && one !== two && one === three && two === four;
    const below = above.length < ROWS_ALIKE ? this.rows.filter((each) => each.row > row) : [];
    const nearest = [...above, ...below.map((each) => each.row)].slice(0, ROWS_ALIKE);
    const first = takeTurns && (row - model) % 2 === 1 ? model - 1 : model;
    const alike = { first, nearest: nearest.length === ROWS_ALIKE ? nearest : [], takeTurns };
    this.#alike.set(row, alike);
    return alike;
  }

  get isProtected(): boolean {
    const [protection] = elementsOf(this.xml.slice(this.data.end), 'sheetProtection');
    return protection !== undefined && /^(?:1|true)$/.test(attribute(protection, 'sheet'));
  }

  /** Of a cell as it stands in the file. */
  styleOf(place: CellPosition): number {
    const cell = this.cellAt(place);
    return cell ? Number(attribute(cell, 's')) : this.styleBehind(place);
  }

  /** The style that an empty cell has from its row or its column. */
  styleBehind({ column, row }: CellPosition): number {
    const own = this.#byRow.get(row)?.tag;
    if (own && /^(?:1|true)$/.test(attribute(own, 'customFormat'))) return Number(attribute(own, 's'));
    const span = this.#columns.find(({ from, to }) => column >= from && column <= to);
    return Number(attribute(span ?? NO_CELL, 'style'));
  }

  /** The styles of the numbers in some cells of this sheet. */
  stylesIn({ sheet, range }: CellsTaken): Set<number> {
    const styles = new Set<number>();
    if (sheet) return styles;
    for (const place of placesIn(range).take(LOOKED_AT)) {
      const cell = this.held(place);
      if (cell && (cell.formula !== undefined || typeof cell.value === 'number')) styles.add(cell.style);
    }
    return styles;
  }
}

function dataPlace(xml: string): DataPlace {
  for (const tag of tagsOf(xml)) {
    if (localName(tag) !== 'sheetData') continue;
    const closing = xml.lastIndexOf(`</${tag.name}`);
    return { tag, end: tag.kind === 'empty' ? tag.end : closing < 0 ? xml.length : closing };
  }
  throw new Error(NO_DATA);
}
