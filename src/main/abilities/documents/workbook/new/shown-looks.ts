// How the numbers of a new workbook read, for whoever wrote them and cannot see the page.
import { sum, widthOfRows } from '../../../../../shared/basics/numbers.ts';
import { isFormula } from '../cells.ts';
import type { NewCell } from './draft-book.ts';
import type { Grid } from '../read.ts';
import { toRef } from '../references.ts';
import { shownAs } from '../shown-numbers.ts';

const TOLD = 16;
const HIDDEN = '####';

interface Look {
  /** Two looks with the same one are alike. */
  format: string;
  /** The least number and the greatest. Empty where the formulas give nothing as yet. */
  shown: readonly { number: number; text: string }[];
}

/** Cells beside each other that are alike. */
interface Area extends Look {
  from: { column: number; row: number };
  to: { column: number; row: number };
}

/** Of what a formula gives, and of a number that was given without a look of its own. */
function lookOf({ value, result, format }: NewCell, given: unknown): Look | null {
  if (isFormula(value) && result === '') return format ? { format, shown: [] } : null;
  const number = isFormula(value) ? result : given;
  if (typeof number !== 'number') return null;
  const shown = [{ number, text: shownAs(format, number) }];
  const isWhole = !format && Number.isInteger(number);
  return isFormula(value) || format ? { format: isWhole ? '#,##0' : format, shown } : null;
}

function widened(area: Area, look: Look, to: Area['to']): Area {
  const shown = [...area.shown, ...look.shown].toSorted((one, other) => one.number - other.number);
  return { ...area, to, shown: [shown.at(0), shown.at(-1)].filter((one) => one !== undefined) };
}

function areasIn(cells: readonly (readonly NewCell[])[], rows: Grid): Area[] {
  const width = widthOfRows(cells);
  const areas: Area[] = [];
  for (let column = 1; column <= width; column++) {
    const own: Area[] = [];
    for (const [index, row] of cells.entries()) {
      const cell = row[column - 1];
      const look = cell && lookOf(cell, rows[index]?.[column - 1]);
      if (!look) continue;
      const at = { column, row: index + 1 };
      const last = own.at(-1);
      if (last?.format === look.format && last.to.row === index) own.splice(-1, 1, widened(last, look, at));
      else own.push({ ...look, from: at, to: at });
    }
    for (const area of own) {
      const beside = areas.findIndex(
        ({ format, from, to }) =>
          format === area.format &&
          to.column === column - 1 &&
          from.row === area.from.row &&
          to.row === area.to.row,
      );
      const before = areas[beside];
      if (before) areas[beside] = widened(before, area, area.to);
      else areas.push(area);
    }
  }
  return areas;
}

export interface ShownSheet {
  name: string;
  rows: Grid;
  cells: readonly (readonly NewCell[])[];
}

/** Excel shows none, unless the whole workbook counts its days from 1904; dates that are copied out of such a one are years off. */
function hiddenNote(sheets: readonly ShownSheet[]): string {
  for (const { cells } of sheets)
    for (const [row, own] of cells.entries())
      for (const [column, { result, format }] of own.entries())
        if (typeof result === 'number' && shownAs(format, result) === HIDDEN)
          return ` Excel shows "${HIDDEN}" for a time below zero, such as ${toRef(column + 1, row + 1)}: give such differences in hours, as "=ROUND((D2-E2)*24,2)", with all that is made of them.`;
  return '';
}

/** 'Its numbers are shown as: C2:C9 between "0.5" and "85.0", B12 "€41.20".' Empty where nothing is calculated or looks otherwise than it was written. */
export function looksNote(sheets: readonly ShownSheet[]): string {
  const all = sheets.map(({ name, rows, cells }) => ({ name, areas: areasIn(cells, rows) }));
  const open = sum(all.map(({ areas }) => areas.length)) - TOLD;
  let left = TOLD;
  const told = all.flatMap(({ name, areas }) => {
    const looks = areas.slice(0, left).map(({ from, to, shown, format }) => {
      const [first, last] = [toRef(from.column, from.row), toRef(to.column, to.row)];
      const place = first === last ? first : `${first}:${last}`;
      const [least, greatest] = new Set(shown.map(({ text }) => `"${text}"`));
      if (!least) return `${place} nothing yet, later as ${format}`;
      return greatest ? `${place} between ${least} and ${greatest}` : `${place} ${least}`;
    });
    left -= looks.length;
    return looks.length > 0 ? `${sheets.length > 1 ? `on "${name}" ` : ''}${looks.join(', ')}` : [];
  });
  if (told.length === 0) return '';
  const more = open > 0 ? `; and ${open} more` : '';
  return `Its numbers are shown as: ${told.join('; ')}${more}. Where one should look different, create the workbook again with "formats".${hiddenNote(sheets)}`;
}
