// Changes cells of a workbook in place. Every part of the package that does not have to change keeps its bytes.
import { findPart, putPart } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { asOutOfDate } from './calculation-setting.ts';
import { isFormula, type CellValue } from './cells.ts';
import { DateCells } from './dates.ts';
import { wholeArchive } from '../formats/document-package.ts';
import { chooseSheet, partText, sharedStringsOf, sheetsOf } from './package.ts';
import { parseRef, toRef } from './references.ts';
import { changeCells } from './sheet-edits.ts';

export interface CellEdit {
  ref: string;
  value: CellValue;
}

export interface AppliedEdit {
  ref: string;
  /** What the cell held before the call. */
  from: CellValue;
  to: CellValue;
}

const CALC_CHAIN = 'xl/calcChain.xml';

function positionOf({ ref, value }: CellEdit) {
  const position = parseRef(ref);
  if (!position) throw new Error(`"${ref}" is not a cell reference`);
  return { ...position, value };
}

function hasFormulas(parts: readonly ArchivePart[]): boolean {
  return parts.some(
    ({ name, data }) =>
      name === CALC_CHAIN ||
      (name.startsWith('xl/worksheets/') && ['<f>', '<f '].some((opening) => data.includes(opening))),
  );
}

function rewrite(parts: ArchivePart[], name: string, change: (text: string) => string): ArchivePart[] {
  const text = findPart(parts, name)?.toString('utf8');
  const changed = text && change(text);
  return changed && changed !== text ? putPart(parts, name, Buffer.from(changed)) : parts;
}

const withoutCalcChain = (element: string) => (text: string) =>
  text.replace(new RegExp(String.raw`<${element}\s[^<>]*calcChain\.xml[^<>]*/>`, 'g'), '');

/** The stored results are out of date, so the spreadsheet program is to calculate them when it opens the file. */
function forgetResults(parts: readonly ArchivePart[]): ArchivePart[] {
  let kept = parts.filter(({ name }) => name !== CALC_CHAIN);
  kept = rewrite(kept, '[Content_Types].xml', withoutCalcChain('Override'));
  kept = rewrite(kept, 'xl/_rels/workbook.xml.rels', withoutCalcChain('Relationship'));
  return rewrite(kept, 'xl/workbook.xml', asOutOfDate);
}

/** Writes no file. Throws a reason that the model can act on. */
export function editWorkbook(
  bytes: Buffer,
  name: string | undefined,
  edits: readonly CellEdit[],
): { bytes: Buffer; applied: AppliedEdit[] } {
  const parts = wholeArchive(bytes);
  const sheet = chooseSheet(sheetsOf(parts), name);
  if (!findPart(parts, sheet.path)) throw new Error(`the sheet "${sheet.name}" is missing from the file`);
  const changes = edits.map(positionOf);
  const dates = new DateCells(partText(parts, 'xl/styles.xml'), partText(parts, 'xl/workbook.xml'));
  const { xml, before } = changeCells(partText(parts, sheet.path), changes, sharedStringsOf(parts), dates);
  const changed = putPart(parts, sheet.path, Buffer.from(xml));
  const applied = changes.map(({ column, row, value }) => {
    const ref = toRef(column, row);
    return { ref, from: before.get(ref) ?? null, to: value };
  });
  const isCalculated = edits.some(({ value }) => isFormula(value)) || hasFormulas(parts);
  return { bytes: writeArchive(isCalculated ? forgetResults(changed) : changed), applied };
}
