// Changes cells in a sheet's XML and leaves every other character of it as it was.
import { attribute, elementsOf, type Splice, spliced } from '../formats/xml.ts';
import { formatOfResult, lookOfColumn, settled, type CellChange } from './cell-change.ts';
import { appended, type CellStyles } from './cell-styles.ts';
import { cellElement, isFormula, type CellValue } from './cells.ts';
import type { DateCells } from './dates.ts';
import { inSeveralCurrencies } from './formulas/result-format.ts';
import { MONEY } from './number-formats.ts';
import { prefixOf, type PlacedRow } from './placed-cells.ts';
import {
  contains,
  overlap,
  parseRange,
  placesIn,
  toRef,
  type CellPosition,
  type CellRange,
} from './references.ts';
import { inOldLook, type RichTexts } from './rich-text.ts';
import type { SheetView } from './sheet-view.ts';

interface FittedCell extends CellPosition {
  value: CellValue;
  style: number;
  /** A text with words that look different, as it is written. */
  runs?: string;
}

const written = ({ from, to }: CellRange) => `${toRef(from.column, from.row)}:${toRef(to.column, to.row)}`;

/** Of joined cells only the first is seen. */
function refuseCovered(changes: readonly CellChange[], { merged }: SheetView): void {
  for (const change of changes) {
    const area =
      change.value === null || change.value === ''
        ? undefined
        : merged.find((range) => contains(range, change));
    if (!area || (change.column === area.from.column && change.row === area.from.row)) continue;
    const first = toRef(area.from.column, area.from.row);
    throw new Error(
      `${toRef(change.column, change.row)} lies in the merged cells ${written(area)}, which show ${first} alone — change ${first}, or a cell outside them`,
    );
  }
}

/** A formula may fill several cells, which then change together. */
function refuseInArrays(changed: ReadonlySet<string>, { rows }: SheetView): void {
  for (const { ref: first, content } of rows.flatMap(({ cells }) => cells)) {
    const [formula] = content.includes('array') ? elementsOf(content, 'f') : [];
    const range = formula && parseRange(attribute(formula, 'ref'));
    if (!range) continue;
    const refs = Array.from(placesIn(range), ({ column, row }) => toRef(column, row));
    const inside = refs.filter((ref) => changed.has(ref));
    if (inside.length === 0 || inside.length === refs.length) continue;
    throw new Error(
      `${inside[0]} is filled by the formula in ${first}, which gives all of ${written(range)} — change all of these cells in the same call`,
    );
  }
}

function elementOf({ column, row, value, style, runs }: FittedCell, prefix: string): string {
  const plain = cellElement(toRef(column, row), style > 0 ? ` s="${style}"` : '', value);
  const element = runs ? plain.replace(/(?<=<is>)[^]*(?=<\/is>)/, () => runs) : plain;
  return prefix ? element.replace(/<(\/?)/g, `<$1${prefix}`) : element;
}

/** What changes in a row that is there. `cells` run from left to right. */
function rowSplices(place: PlacedRow, cells: readonly FittedCell[]): Splice[] {
  const { tag, start, end, contentEnd } = place;
  const prefix = prefixOf(tag);
  if (tag.kind === 'empty') {
    const inside = cells.map((cell) => elementOf(cell, prefix)).join('');
    return [
      { start, end, text: `<${tag.name}${tag.attributes && ` ${tag.attributes}`}>${inside}</${tag.name}>` },
    ];
  }
  return cells.flatMap((cell) => {
    const text = elementOf(cell, prefix);
    const old = place.cells.filter(({ column }) => column === cell.column);
    // Should a place be taken twice, the last one is what is shown.
    if (old.length > 0)
      return old.map((each, index) => ({ start: each.start, end: each.end, text: index === 0 ? text : '' }));
    const at = place.cells.find(({ column }) => column > cell.column)?.start ?? contentEnd;
    return [{ start: at, end: at, text }];
  });
}

/** A row that goes on a list has its height, and the look of its empty cells too. */
function newRow(
  row: number,
  cells: readonly FittedCell[],
  sheet: SheetView,
  styles: CellStyles,
): { attributes: string; cells: FittedCell[] } {
  const like = sheet.rowAt(sheet.modelRow(row) ?? 0);
  if (!like) return { attributes: '', cells: [...cells] };
  const kept = ['ht', 'customHeight'].flatMap((name) => {
    const value = attribute(like.tag, name);
    return value ? ` ${name}="${value}"` : [];
  });
  const others = like.cells
    .filter(({ column }) => !cells.some((cell) => cell.column === column))
    .map(({ column }) => ({
      column,
      row,
      value: null,
      style: lookOfColumn({ column, row }, sheet, styles) ?? 0,
    }))
    .filter(({ style }) => style > 0);
  return {
    attributes: kept.join(''),
    cells: [...cells, ...others].toSorted((one, other) => one.column - other.column),
  };
}

/**
 * A heavier line below a list, or a block of it, stays below its last row. So where new rows go on behind that one, it and all
 * of them but the last have the line of the row before it.
 */
function withLineAtFoot(
  added: readonly FittedCell[],
  changed: ReadonlySet<string>,
  sheet: SheetView,
  styles: CellStyles,
): { cells: FittedCell[]; splices: Splice[] } {
  const rows = new Set(added.map(({ row }) => row));
  const splices: Splice[] = [];
  const lineOf = new Map<number, (column: number) => number>();
  for (const row of rows) {
    const before = lineOf.get(row - 1);
    const last = before ? undefined : sheet.rowAt(row - 1);
    if (!before && (!last || sheet.modelRow(row) !== row - 1 || sheet.headingRow(row) >= row - 2)) continue;
    const like = (column: number) => sheet.held({ column, row: row - 2 })?.style ?? 0;
    lineOf.set(row, before ?? like);
    for (const { column, ref, tag } of last?.cells ?? []) {
      if (!styles.differInBorders(Number(attribute(tag, 's')), like(column)) || changed.has(ref)) continue;
      const text = sheet.xml.slice(tag.start, tag.end).replace(/(\ss\s*=\s*["'])\d+/, `$1${like(column)}`);
      splices.push({ start: tag.start, end: tag.end, text });
    }
  }
  const cells = added.map((cell) => {
    const inner = rows.has(cell.row + 1) ? (lineOf.get(cell.row)?.(cell.column) ?? 0) : cell.style;
    return styles.differInBorders(cell.style, inner) ? { ...cell, style: inner } : cell;
  });
  return { cells, splices };
}

/** What a new row joins, as the one that it goes on does: a label across several columns, say. It may fill the first of them alone. */
function joinedInNew(row: number, cells: readonly FittedCell[], sheet: SheetView): string[] {
  const model = sheet.modelRow(row);
  return sheet.merged
    .filter(({ from, to }) => from.row === model && to.row === model)
    .map(({ from, to }): CellRange => ({ from: { ...from, row }, to: { ...to, row } }))
    .filter(
      (range) =>
        !sheet.merged.some((other) => overlap(other, range)) &&
        cells.every(
          (cell) =>
            !contains(range, cell) ||
            cell.column === range.from.column ||
            cell.value === null ||
            cell.value === '',
        ),
    )
    .map(written);
}

interface ChangedSheet {
  xml: string;
  /** What the changed cells held, and what they hold now, by reference. */
  held: ReadonlyMap<string, { from: CellValue; stored: CellValue }>;
}

export function changeCells(
  sheet: SheetView,
  changes: readonly CellChange[],
  styles: CellStyles,
  dates: DateCells,
  texts: RichTexts,
): ChangedSheet {
  // The last change of a cell counts.
  const latest = new Map(changes.map((change) => [toRef(change.column, change.row), change]));
  refuseCovered([...latest.values()], sheet);
  refuseInArrays(new Set(latest.keys()), sheet);
  const splices: Splice[] = [];

  const cells = new Map<string, { from: CellValue; stored: CellValue }>();
  const inOrder = [...latest.values()].toSorted(
    (one, other) => one.row - other.row || one.column - other.column,
  );
  const results: (CellPosition & Record<'ref' | 'text' | 'format', string>)[] = [];
  const given = inOrder.map((change): FittedCell => {
    const old = sheet.cellAt(change);
    const held = sheet.held(change);
    const ref = toRef(change.column, change.row);
    const from = held?.value ?? null;
    const { value, style } = settled(change, sheet, styles, dates);
    if (isFormula(value) && style !== held?.style)
      results.push({ ...change, ref, text: value, format: formatOfResult(value, change.row, sheet, styles) });
    cells.set(ref, { from: old ? dates.shown(old, from) : from, stored: value });
    sheet.write(
      change,
      isFormula(value) ? { value: null, style, formula: value.slice(1) } : { value, style },
    );
    const runs = old && typeof value === 'string' ? inOldLook(texts.runsOf(old), value) : '';
    return { column: change.column, row: change.row, value, style, runs };
  });

  const several = new Map(inSeveralCurrencies(results).map(({ ref, format }) => [ref, format]));
  const looks = new Set(several.values());
  const fitted = given.map((cell) =>
    several.has(toRef(cell.column, cell.row)) && looks.has(styles.formatOf(cell.style))
      ? { ...cell, style: styles.withFormat(cell.style, MONEY) }
      : cell,
  );

  const { tag, end } = sheet.data;
  const prefix = prefixOf(tag);
  const newRows = new Map<number, ReturnType<typeof newRow>>();
  for (const [row, cells] of Map.groupBy(fitted, (cell) => cell.row)) {
    const place = sheet.rowAt(row);
    if (place) splices.push(...rowSplices(place, cells));
    else newRows.set(row, newRow(row, cells, sheet, styles));
  }
  const added = [...newRows.values()].flatMap(({ cells }) => cells);
  const atFoot = withLineAtFoot(added, new Set(latest.keys()), sheet, styles);
  splices.push(...atFoot.splices);
  for (const [row, made] of newRows) {
    const inside = atFoot.cells
      .filter((cell) => cell.row === row)
      .map((cell) => elementOf(cell, prefix))
      .join('');
    const at = sheet.rows.find((other) => other.row > row)?.start ?? end;
    splices.push({
      start: at,
      end: at,
      text: `<${prefix}row r="${row}"${made.attributes}>${inside}</${prefix}row>`,
    });
  }
  const joined = [...newRows].flatMap(([row, { cells }]) => joinedInNew(row, cells, sheet));
  const merges = joined.map((cells) => `<${prefix}mergeCell ref="${cells}"/>`);
  const inside = splices.map(({ text }) => text).join('');
  const whole = { start: tag.start, end: tag.end, text: `<${tag.name}>${inside}</${tag.name}>` };
  const xml = spliced(sheet.xml, tag.kind === 'empty' ? [whole] : splices);
  return { xml: appended(xml, 'mergeCells', merges), held: cells };
}
