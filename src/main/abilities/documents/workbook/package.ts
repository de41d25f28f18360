// The parts of a workbook's package: its sheets, and the texts and styles that they share. Only the relationships say where
// they lie: their names are each program's own.
import { posix } from 'node:path';
import { isSameName, meantBy } from '../../../../shared/language/names.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { isInContainer, partText, refuseLocked, resolvePart } from '../formats/document-package.ts';
import { oldFormat } from '../formats/old-formats.ts';
import { attribute, elementsOf, textOfAll, type XmlElement } from '../formats/xml.ts';
import { parseRange, type CellRange } from './references.ts';

export const SPREADSHEET = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main';
/** The most characters of a sheet's name. */
export const MAX_NAME = 31;

/** Gives the text of a part, and an empty one where it is missing. */
type ReadPart = (name: string) => string;

export interface SheetEntry {
  name: string;
  /** Of its part in the package. */
  path: string;
  /** A chart that fills a sheet has no cells. */
  hasCells: boolean;
}

export interface WorkbookLayout {
  /** The names of the parts that all sheets share. */
  workbook: string;
  relationships: string;
  styles: string;
  sharedStrings: string;
  sheets: SheetEntry[];
}

interface Relationship {
  id: string;
  /** The last word of its type, such as "worksheet". */
  type: string;
  target: string;
}

export function relationshipsIn(xml: string, folder: string): Relationship[] {
  return Array.from(elementsOf(xml, 'Relationship'), (link) => ({
    id: attribute(link, 'Id'),
    type: posix.basename(attribute(link, 'Type')),
    target: resolvePart(folder, attribute(link, 'Target')),
  }));
}

/** The part that says what belongs to another. */
export const relationshipsOf = (part: string) =>
  posix.join(posix.dirname(part), '_rels', `${posix.basename(part)}.rels`);

export const linksOf = (parts: readonly ArchivePart[], part: string) =>
  relationshipsIn(partText(parts, relationshipsOf(part)), posix.dirname(part));

export const linkedParts = (parts: readonly ArchivePart[], part: string) =>
  linksOf(parts, part).map(({ target }) => target);

interface SheetTable {
  /** Of its part. */
  path: string;
  xml: string;
  table: XmlElement;
  range: CellRange;
}

/** Excel's own tables in a sheet. */
export const tablesOf = (parts: readonly ArchivePart[], sheet: string): SheetTable[] =>
  linksOf(parts, sheet).flatMap(({ type, target }) => {
    const xml = partText(parts, target);
    const [table] = type === 'table' ? elementsOf(xml, 'table') : [];
    const range = table && parseRange(attribute(table, 'ref'));
    return range ? [{ path: target, xml, table, range }] : [];
  });

export function workbookLayout(read: ReadPart): WorkbookLayout {
  const root = relationshipsIn(read('_rels/.rels'), '');
  const workbook = root.find(({ type }) => type === 'officeDocument')?.target ?? 'xl/workbook.xml';
  const folder = posix.dirname(workbook);
  const relationships = relationshipsOf(workbook);
  const links = relationshipsIn(read(relationships), folder);
  const partOf = (wanted: string) =>
    links.find(({ type }) => type === wanted)?.target ?? posix.join(folder, `${wanted}.xml`);
  const sheets = Array.from(elementsOf(read(workbook), 'sheet')).flatMap((sheet): SheetEntry[] => {
    const name = attribute(sheet, 'name');
    const link = links.find(({ id }) => id === attribute(sheet, String.raw`(?:\w+:)?id`));
    return name && link ? [{ name, path: link.target, hasCells: link.type !== 'chartsheet' }] : [];
  });
  return {
    workbook,
    relationships,
    styles: partOf('styles'),
    sharedStrings: partOf('sharedStrings'),
    sheets,
  };
}

export function layoutOf(parts: readonly ArchivePart[]): WorkbookLayout {
  return workbookLayout((name) => partText(parts, name));
}

export function stringsIn(sharedStrings: string): string[] {
  return Array.from(elementsOf(sharedStrings, 'si'), ({ content }) => textOfAll(content, 't'));
}

/** All parts of a workbook's file. Throws what it is instead. */
export function partsOf(bytes: Buffer, read: (bytes: Buffer) => ArchivePart[]): ArchivePart[] {
  refuseLocked(bytes);
  if (isInContainer(bytes))
    throw new Error(`that file has no sheets in it — it is ${oldFormat('workbook.xls')}`);
  return read(bytes);
}

/** The first sheet, unless one is named. Throws a reason that the model can act on. */
export function chooseSheet(sheets: readonly SheetEntry[], name = ''): SheetEntry {
  const wanted = name.trim();
  const [first] = sheets;
  if (!first) throw new Error('that file has no sheets in it — it may not be a spreadsheet');
  const [meant] = meantBy(sheets, wanted, (sheet) => [sheet.name]);
  const chosen = !wanted ? first : meant && isSameName(meant.name, wanted) ? meant : undefined;
  if (chosen) return chosen;
  const names = quotedList(sheets.map((sheet) => sheet.name));
  throw new Error(`there is no sheet called "${name.trim()}" — this workbook has ${names}`);
}
