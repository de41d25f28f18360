// The parts of a workbook's package: its sheets and the texts that they share.
import { quotedList } from '../../../../shared/text/strings.ts';
import { findPart } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { resolvePart } from '../formats/document-package.ts';
import { attribute, elementsOf, textOfAll } from '../formats/xml.ts';

export interface SheetEntry {
  name: string;
  /** Of its part in the package. */
  path: string;
}

export function partText(parts: readonly ArchivePart[], name: string): string {
  return findPart(parts, name)?.toString('utf8') ?? '';
}

export function sheetsOf(parts: readonly ArchivePart[]): SheetEntry[] {
  const links = [...elementsOf(partText(parts, 'xl/_rels/workbook.xml.rels'), 'Relationship')];
  const paths = new Map(
    links.map((link) => [attribute(link, 'Id'), resolvePart('xl', attribute(link, 'Target'))]),
  );
  return [...elementsOf(partText(parts, 'xl/workbook.xml'), 'sheet')].flatMap((sheet) => {
    const name = attribute(sheet, 'name');
    const path = paths.get(attribute(sheet, String.raw`(?:\w+:)?id`));
    return name && path ? [{ name, path }] : [];
  });
}

export function sharedStringsOf(parts: readonly ArchivePart[]): string[] {
  const strings = elementsOf(partText(parts, 'xl/sharedStrings.xml'), 'si');
  return Array.from(strings, ({ content }) => textOfAll(content, 't'));
}

/** The first sheet, unless one is named. Throws a reason that the model can act on. */
export function chooseSheet(sheets: readonly SheetEntry[], name = ''): SheetEntry {
  const wanted = name.trim().toLowerCase();
  const [first] = sheets;
  if (!first) throw new Error('that file has no sheets in it — it may not be a spreadsheet');
  const chosen = wanted ? sheets.find((sheet) => sheet.name.toLowerCase() === wanted) : first;
  if (chosen) return chosen;
  const names = quotedList(sheets.map((sheet) => sheet.name));
  throw new Error(`there is no sheet called "${name.trim()}" — this workbook has ${names}`);
}
