// Results that are errors, such as "#VALUE!". Whoever wrote the formulas is told of them, and of what caused each.
import { cutText } from '../../../../../shared/text/cut.ts';
import { listNote } from '../../../../../shared/text/strings.ts';
import { readArchive } from '../../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { bookOf, type Book } from './book.ts';
import { ERROR, type CellValue } from '../cells.ts';
import { sheetsTaken, type PlacedFormula } from './dependence.ts';
import { cellsIn } from './formula.ts';
import { layoutOf, partsOf, type WorkbookLayout } from '../package.ts';
import { parseRef, placesIn, rangesOf, toRef } from '../references.ts';
import { partText } from '../../formats/document-package.ts';

const TOLD = 8;
/** Of a range, to find what is wrong in it. */
const LOOKED_AT = 200;
const TEXT_CHARS = 30;

const isError = (value: CellValue) => typeof value === 'string' && ERROR.test(value);

interface TakenCell {
  /** With its sheet, when that is another than the formula's. */
  name: string;
  value: CellValue;
}

/** What a formula takes that can make it fail. */
function causeIn(error: CellValue, taken: readonly TakenCell[]): string {
  const text = taken.find(({ value }) => typeof value === 'string' && value !== '');
  const nothing = taken.find(({ value }) => value === null || value === '' || value === 0);
  if (error === '#VALUE!' && text)
    return `${text.name} is the text "${cutText(String(text.value), TEXT_CHARS)}"`;
  if (error === '#DIV/0!' && nothing) return `${nothing.name} is ${nothing.value === 0 ? '0' : 'empty'}`;
  return error === '#N/A' ? 'what it looks for is not there' : '';
}

/** "C2 is #VALUE! (B2 is the text "n/a")", for those that do not only pass on the error of another. */
function failedResults({ sheets, formulas, valueAt }: Book): string[] {
  const names = sheets.map(({ name }) => name);
  const takenBy = ({ formula, sheet }: PlacedFormula): TakenCell[] =>
    (cellsIn(formula) ?? []).flatMap((cells) =>
      (sheetsTaken(cells, sheet, names) ?? []).flatMap((of) =>
        Array.from(placesIn(cells.range).take(LOOKED_AT), (place) => {
          const ref = toRef(place.column, place.row);
          return {
            name: of === sheet ? ref : `${names[of]}!${ref}`,
            value: valueAt({ ...place, sheet: of }),
          };
        }),
      ),
    );
  return formulas
    .filter((formula) => isError(valueAt(formula)))
    .flatMap((formula) => {
      const taken = takenBy(formula);
      if (taken.some(({ value }) => isError(value))) return [];
      const error = valueAt(formula);
      const cause = causeIn(error, taken);
      const place = names.length > 1 ? `${names[formula.sheet]}!${formula.ref}` : formula.ref;
      return `${place} is ${error}${cause && ` (${cause})`}`;
    });
}

export function failedResultsIn(bytes: Buffer): string[] {
  const parts = partsOf(bytes, readArchive);
  return failedResults(bookOf(parts, layoutOf(parts)));
}

/** Those that a change has brought about. */
export function newFailures(
  before: readonly ArchivePart[],
  after: readonly ArchivePart[],
  layout: WorkbookLayout,
): string[] {
  const hasErrors = layout.sheets.some(({ path }) => /\st=["']e["']/.test(partText(after, path)));
  if (!hasErrors) return [];
  const old = new Set(failedResults(bookOf(before, layout)));
  return failedResults(bookOf(after, layout)).filter((failed) => !old.has(failed));
}

export const failuresNote = (failed: readonly string[]) =>
  listNote('These formulas give errors, so mend them', failed, TOLD, '; ');

const WITHOUT_RESULT =
  /<(?:\w+:)?c\s(?=[^<>]*?\br="([A-Z]+\d+)")[^<>]*><(?:\w+:)?f(?:\s[^<>]*)?(?:\/>|>[^<]*<\/(?:\w+:)?f>)<\//g;

/** Formulas that had results before a change, and whose new ones cannot be told for certain. */
export function uncalculatedNote(
  before: readonly ArchivePart[],
  after: readonly ArchivePart[],
  { sheets }: WorkbookLayout,
): string[] {
  const openIn = (parts: readonly ArchivePart[]) =>
    sheets.flatMap(({ name, path }) => {
      const places = Array.from(partText(parts, path).matchAll(WITHOUT_RESULT), ([, ref = '']) =>
        parseRef(ref),
      );
      return rangesOf(places.filter((place) => place !== null)).map((cells) => `${name}!${cells}`);
    });
  const open = openIn(before).length > 0 ? [] : openIn(after);
  return listNote(
    'These formulas have no result until Excel opens the file, and calculates them',
    open,
    TOLD,
  );
}
