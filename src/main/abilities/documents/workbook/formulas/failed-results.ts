// Results that are errors, such as "#VALUE!". Whoever wrote the formulas is told of them, and of what caused each.
import { cutText } from '../../../../../shared/text/cut.ts';
import { readArchive } from '../../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { bookOf, type Book } from './book.ts';
import { ERROR, type CellValue } from '../cells.ts';
import { sheetsTaken, type PlacedFormula } from './dependence.ts';
import { cellsIn } from './formula.ts';
import { layoutOf, partsOf, type WorkbookLayout } from '../package.ts';
import { toRef } from '../references.ts';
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
function failedResults({ sheets, formulas }: Book): string[] {
  const names = sheets.map(({ name }) => name);
  const held = sheets.map(({ cells }) => new Map(cells.map(({ ref, value }) => [ref, value])));
  const valueOf = ({ sheet, ref }: PlacedFormula) => held[sheet]?.get(ref) ?? null;
  const takenBy = ({ formula, sheet }: PlacedFormula): TakenCell[] =>
    (cellsIn(formula) ?? []).flatMap((cells) =>
      (sheetsTaken(cells, sheet, names) ?? []).flatMap((of) => {
        const { from, to } = cells.range;
        const found: TakenCell[] = [];
        for (let { column } = from; column <= to.column && found.length < LOOKED_AT; column++)
          for (let { row } = from; row <= to.row && found.length < LOOKED_AT; row++) {
            const ref = toRef(column, row);
            found.push({
              name: of === sheet ? ref : `${names[of]}!${ref}`,
              value: held[of]?.get(ref) ?? null,
            });
          }
        return found;
      }),
    );
  return formulas
    .filter((formula) => isError(valueOf(formula)))
    .flatMap((formula) => {
      const taken = takenBy(formula);
      if (taken.some(({ value }) => isError(value))) return [];
      const error = valueOf(formula);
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

export function failuresNote(failed: readonly string[]): string[] {
  if (failed.length === 0) return [];
  const more = failed.length > TOLD ? `; and ${failed.length - TOLD} more` : '';
  return [`These formulas give errors, so mend them: ${failed.slice(0, TOLD).join('; ')}${more}.`];
}
