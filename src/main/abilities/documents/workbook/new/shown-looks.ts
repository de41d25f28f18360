// How the numbers of a new workbook read, for whoever wrote them and cannot see the page.
import { sum } from '../../../../../shared/basics/numbers.ts';
import { isFormula } from '../cells.ts';
import type { NewCell } from './draft-book.ts';
import type { Grid } from '../read.ts';
import { toRef } from '../references.ts';
import { shownAs } from '../shown-numbers.ts';

const TOLD = 16;

interface Look {
  /** Two looks with the same one are alike. */
  format: string;
  /** Empty where the formula gives nothing as yet. */
  shown: string;
}

/** Cells beside each other that are alike, with one of them as an example. */
interface Area extends Look {
  from: { column: number; row: number };
  to: { column: number; row: number };
}

/** Of what a formula gives, and of a number that was given without a look of its own. */
function lookOf({ value, result, format }: NewCell, given: unknown): Look | null {
  if (isFormula(value) && result === '') return format ? { format, shown: '' } : null;
  const number = isFormula(value) ? result : given;
  if (typeof number !== 'number') return null;
  const shown = shownAs(format, number);
  const isWhole = !format && Number.isInteger(number);
  return isFormula(value) || format ? { format: isWhole ? '#,##0' : format, shown } : null;
}

/** The longer of two examples says more, such as "0.3333" beside "0.5". */
const withExample = (area: Area, { shown }: Look, to: Area['to']): Area => ({
  ...area,
  to,
  shown: shown.length > area.shown.length ? shown : area.shown,
});

function areasIn(cells: readonly (readonly NewCell[])[], rows: Grid): Area[] {
  const width = cells.reduce((widest, row) => Math.max(widest, row.length), 0);
  const areas: Area[] = [];
  for (let column = 1; column <= width; column++) {
    const own: Area[] = [];
    for (const [index, row] of cells.entries()) {
      const cell = row[column - 1];
      const look = cell && lookOf(cell, rows[index]?.[column - 1]);
      if (!look) continue;
      const at = { column, row: index + 1 };
      const last = own.at(-1);
      if (last?.format === look.format && last.to.row === index)
        own.splice(-1, 1, withExample(last, look, at));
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
      if (before) areas[beside] = withExample(before, area, area.to);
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

/** 'Reads: C2:C9 "85.0", B12 "€41.20".' Empty where nothing is calculated or looks otherwise than it was written. */
export function looksNote(sheets: readonly ShownSheet[]): string {
  const all = sheets.map(({ name, rows, cells }) => ({ name, areas: areasIn(cells, rows) }));
  const open = sum(all.map(({ areas }) => areas.length)) - TOLD;
  let left = TOLD;
  const told = all.flatMap(({ name, areas }) => {
    const looks = areas.slice(0, left).map(({ from, to, shown, format }) => {
      const [first, last] = [toRef(from.column, from.row), toRef(to.column, to.row)];
      const place = first === last ? first : `${first}:${last}`;
      return shown ? `${place} "${shown}"` : `${place} nothing yet, later as ${format}`;
    });
    left -= looks.length;
    return looks.length > 0 ? `${sheets.length > 1 ? `on "${name}" ` : ''}${looks.join(', ')}` : [];
  });
  if (told.length === 0) return '';
  const more = open > 0 ? `; and ${open} more` : '';
  return `Reads: ${told.join('; ')}${more}. Where a number should look different, create the workbook again with "formats".`;
}
