// How the numbers of a new workbook read, for whoever wrote them and cannot see the page.
import { sum } from '../../../../../shared/basics/numbers.ts';
import { isFormula } from '../cells.ts';
import type { NewCell } from './draft-book.ts';
import type { Grid } from '../read.ts';
import { parseRange, placesIn, rangesOf, toRef } from '../references.ts';
import { shownAs } from '../number-formats.ts';

const TOLD = 16;
const HIDDEN = '####';

interface Look {
  /** Two looks with the same one are alike. */
  format: string;
  /** None where a formula gives nothing as yet. */
  number: number | null;
  text: string;
}

/** Of what a formula gives, and of a number that was given without a look of its own. */
function lookOf({ value, result, format }: NewCell, given: unknown): Look | null {
  if (isFormula(value) && result === '') return format ? { format, number: null, text: '' } : null;
  const number = isFormula(value) ? result : given;
  if (typeof number !== 'number' || !(isFormula(value) || format)) return null;
  const isWhole = !format && Number.isInteger(number);
  return { format: isWhole ? '#,##0' : format, number, text: `"${shownAs(format, number)}"` };
}

/** 'C2:C9 between "0.5" and "85.0"', for each place whose cells are alike. */
function areasIn(cells: readonly (readonly NewCell[])[], rows: Grid): string[] {
  const looks = cells.flatMap((own, row) =>
    own.flatMap((cell, column) => {
      const look = lookOf(cell, rows[row]?.[column]);
      return look ? { ...look, row: row + 1, column: column + 1 } : [];
    }),
  );
  const areas = Array.from(Map.groupBy(looks, ({ format }) => format).values(), (alike) => {
    const byPlace = new Map(alike.map((each) => [toRef(each.column, each.row), each]));
    return rangesOf(alike).map((place) => {
      const range = parseRange(place);
      const own = Array.from(range ? placesIn(range) : [], ({ column, row }) =>
        byPlace.get(toRef(column, row)),
      ).toSorted((one, other) => (one?.number ?? 0) - (other?.number ?? 0));
      const texts = own.flatMap((each) => each?.text || []);
      const [least, greatest] = new Set([texts.at(0), texts.at(-1)]);
      const shown = greatest ? `between ${least} and ${greatest}` : least;
      return { range, text: `${place} ${shown || `nothing yet, later as ${own[0]?.format}`}` };
    });
  });
  return areas
    .flat()
    .toSorted((one, other) => (one.range?.from.column ?? 0) - (other.range?.from.column ?? 0))
    .map(({ text }) => text);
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
    const looks = areas.slice(0, left);
    left -= looks.length;
    return looks.length > 0 ? `${sheets.length > 1 ? `on "${name}" ` : ''}${looks.join(', ')}` : [];
  });
  if (told.length === 0) return '';
  const more = open > 0 ? `; and ${open} more` : '';
  return `Its numbers are shown as: ${told.join('; ')}${more}. Where one should look different, create the workbook again with "formats".${hiddenNote(sheets)}`;
}
