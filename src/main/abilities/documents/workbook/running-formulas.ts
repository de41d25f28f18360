// Formulas that run down a column, each counting from the cell right above it, such as a balance. They go on through new rows,
// and close up where rows are taken out, as if someone had copied them down again.
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { attribute, decodeEntities, elementsOf } from '../formats/xml.ts';
import { movedFormula } from './book.ts';
import type { CellEdit } from './edit.ts';
import { withoutSharing } from './moved-lines.ts';
import { withReferences, type LineChange } from './moved-references.ts';
import { partText, type SheetEntry } from './package.ts';
import { placedRows } from './placed-cells.ts';
import { parseRef, toRef, type CellPosition } from './references.ts';
import { looksLikeNumber, typedDate } from './typed-text.ts';

interface Place {
  parts: readonly ArchivePart[];
  sheet: SheetEntry;
}

/** Of the rows from one to another, by the cells that they stand in. */
function formulasIn({ parts, sheet }: Place, from: number, to: number): Map<string, string> {
  const cells = Array.from(placedRows(withoutSharing(partText(parts, sheet.path))))
    .filter(({ row }) => row >= from && row <= to)
    .flatMap((row) => row.cells);
  return new Map(
    cells.flatMap(({ ref, content }) => {
      const [formula] = elementsOf(content, 'f');
      // One that fills several cells is no link.
      return formula?.content && !attribute(formula, 't') ? [[ref, decodeEntities(formula.content)]] : [];
    }),
  );
}

/** The formula with the cells of another row in the place of those that it takes from `old`. */
const countingFrom = (formula: string, own: string, old: number, row: number) =>
  withReferences(formula, own, (sheet, cells) =>
    sheet.toLowerCase() === own.toLowerCase() && /^\$?[A-Z]+(\d+)$/i.exec(cells)?.[1] === String(old)
      ? cells.replace(/\d+$/, String(row))
      : cells,
  );

function takesAbove(formula: string | undefined, { column, row }: CellPosition, own: string): boolean {
  let isTaken = false;
  withReferences(formula ?? '', own, (sheet, cells) => {
    isTaken ||=
      sheet.toLowerCase() === own.toLowerCase() &&
      cells.replace(/^\$/, '').toUpperCase() === toRef(column, row - 1);
    return cells;
  });
  return isTaken;
}

/**
 * The links that can be copied on, for each formula of `row` that counts from one above. Two that read alike make a chain: a tax
 * below a price is none. What counts from its last link, such as the closing balance, goes with it.
 */
function linksAt(formulas: ReadonlyMap<string, string>, row: number, own: string): CellPosition[] {
  const columns = [...formulas.keys()].map(parseRef).flatMap((at) => (at?.row === row ? at.column : []));
  return columns.flatMap((column) => {
    const takes = (at: number) => takesAbove(formulas.get(toRef(column, at)), { column, row: at }, own);
    const areAlike = (at: number, other: number) => {
      const [from, to] = [toRef(column, at), toRef(column, other)];
      return takes(at) && movedFormula(formulas.get(from) ?? '', from, to) === formulas.get(to);
    };
    if (!takes(row)) return [];
    if (areAlike(row, row - 1) || areAlike(row, row + 1)) return [{ column, row }];
    return areAlike(row - 1, row - 2) ? [{ column, row: row - 1 }] : [];
  });
}

/** In these the new row has nothing of its own to count. */
const TAKES_ELSEWHERE = /!\$?[A-Z]{1,3}\d/i;

const isCounted = (value: CellEdit['value'] | undefined) =>
  typeof value === 'number' ||
  (typeof value === 'string' &&
    (value.startsWith('=') || looksLikeNumber(value) || typedDate(value) !== null));

/** The links of new rows, where `edits` give none, and those right behind, which count from them. */
export function linksThrough(
  before: Place,
  after: Place,
  { axis, first, count, isRemoval }: LineChange,
  edits: readonly CellEdit[],
): CellEdit[] {
  if (axis === 'column' || isRemoval) return [];
  const own = before.sheet.name;
  const behind = first + count;
  const moved = formulasIn(after, first - 1, behind);
  const given = new Map(
    edits.map(({ ref, value }) => {
      const place = parseRef(ref);
      return [place ? toRef(place.column, place.row) : ref, value];
    }),
  );
  return linksAt(formulasIn(before, first - 2, first + 1), first, own).flatMap(({ column, row }) => {
    const next = toRef(column, behind);
    const following = countingFrom(moved.get(next) ?? '', own, first - 1, behind - 1);
    const above = toRef(column, first - 1);
    const [link, place] = row === first ? [following, next] : [moved.get(above) ?? '', above];
    const added = Array.from({ length: count }, (_, index) => toRef(column, first + index));
    const goesOn = added.every((ref) =>
      given.has(ref) ? isCounted(given.get(ref)) : !TAKES_ELSEWHERE.test(link),
    );
    const links = added.map((ref) => ({ ref, value: `=${movedFormula(link, place, ref)}` }));
    return goesOn
      ? [...links, { ref: next, value: `=${following}` }].filter(({ ref }) => !given.has(ref))
      : [];
  });
}

/** The links behind rows that are to go, which then count from the row above those. */
export function linksClosed(place: Place, { axis, first, count }: LineChange): CellEdit[] {
  if (axis === 'column') return [];
  const own = place.sheet.name;
  const behind = first + count;
  const formulas = formulasIn(place, Math.min(first - 1, behind - 2), behind + 1);
  return linksAt(formulas, behind, own).flatMap(({ column }) => {
    // Behind the first number of all there is nothing to count from.
    const goesOn =
      formulas.has(toRef(column, first - 1)) ||
      takesAbove(formulas.get(toRef(column, first)), { column, row: first }, own);
    const ref = toRef(column, behind);
    const closed = countingFrom(formulas.get(ref) ?? '', own, behind - 1, first - 1);
    return goesOn ? [{ ref, value: `=${closed}` }] : [];
  });
}
