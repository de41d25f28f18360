// Adds a sheet to a workbook: an empty one, or one like another, with its look, formulas, drawings, tables and notes.
import { posix } from 'node:path';
import { escapeXml } from '../../../../../shared/text/escape-xml.ts';
import { escapeRegExp } from '../../../../../shared/text/strings.ts';
import { findPart, putPart } from '../../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { DECLARATION, OFFICE_RELATIONS, partText, resolvePart } from '../../formats/document-package.ts';
import { attribute, elementsOf, type XmlElement } from '../../formats/xml.ts';
import { withFormulas } from './moved-references.ts';
import {
  chooseSheet,
  MAX_NAME,
  relationshipsOf,
  SPREADSHEET,
  tablesOf,
  type SheetEntry,
  type WorkbookLayout,
} from '../package.ts';
import { inSheet } from '../references.ts';

export interface SheetToAdd {
  name: string;
  /** The sheet that it is to be like. Left out, it is empty. */
  like?: string;
}

const FORBIDDEN = /[[\]:*?/\\]|^'|'$/;
const SHEET_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.worksheet+xml';
const EMPTY_SHEET = `${DECLARATION}\n<worksheet xmlns="${SPREADSHEET}"><sheetData/></worksheet>`;

/** What a copy takes along; the last word of a relationship's type. Pictures and links are shared, not copied. */
const COPIED =
  /^(?:drawing|vmlDrawing|comments|threadedComment|table|chart|chartStyle|chartColorStyle|chartUserShapes)$/;
const SHARED = /^(?:image|hyperlink|printerSettings)$/;
/** A copy does without it: its cells are there as they are shown. */
const LEFT_OUT = /^pivotTable$/;

/** "xl/charts/chart3.xml", where two charts are there. */
function freeName(parts: readonly ArchivePart[], part: string): string {
  const [, stem = part, ending = ''] = /^(.*?)\d*(\.\w+)$/.exec(part) ?? [];
  for (let number = 1; ; number++) {
    const name = `${stem}${number}${ending}`;
    if (!findPart(parts, name)) return name;
  }
}

function withContentType(parts: readonly ArchivePart[], part: string, like: string | null): ArchivePart[] {
  const name = '[Content_Types].xml';
  const types = partText(parts, name);
  const own =
    like &&
    Array.from(elementsOf(types, 'Override')).find((each) => attribute(each, 'PartName') === `/${like}`);
  const type = like === null ? SHEET_TYPE : own ? attribute(own, 'ContentType') : '';
  if (!type) return [...parts];
  const written = `<Override PartName="/${escapeXml(part)}" ContentType="${escapeXml(type)}"/>`;
  return putPart(parts, name, Buffer.from(types.replace(/<\/(?:\w+:)?Types>\s*$/, (end) => written + end)));
}

interface Copying {
  parts: readonly ArchivePart[];
  /** Changes the text of each part. */
  adapt(xml: string, type: string): string;
}

/** Copies a part with all that belongs to it, and gives its new name. */
function copyPart(copying: Copying, part: string, type: string): string {
  const name = freeName(copying.parts, part);
  const data = findPart(copying.parts, part);
  if (!data) throw new Error(`${part} is missing from the file`);
  const isText = /\.(?:xml|vml)$/i.test(part);
  const text = isText ? copying.adapt(data.toString('utf8'), type) : '';
  copying.parts = withContentType(
    putPart(copying.parts, name, isText ? Buffer.from(text) : data),
    name,
    part,
  );
  const links = partText(copying.parts, relationshipsOf(part));
  if (!links) return name;
  const folder = posix.dirname(part);
  const copied = links.replace(/<(?:\w+:)?Relationship\s[^<>]*\/>/g, (written) => {
    const [link] = elementsOf(written, 'Relationship');
    const kind = link ? posix.basename(attribute(link, 'Type')) : '';
    if (!link || LEFT_OUT.test(kind)) return '';
    if (SHARED.test(kind)) return written;
    if (!COPIED.test(kind))
      throw new Error(`that sheet holds a ${kind}, which only Excel can copy — copy the sheet there`);
    const target = copyPart(copying, resolvePart(folder, attribute(link, 'Target')), kind);
    return written.replace(
      /(\sTarget=)(?:"[^"]*"|'[^']*')/,
      (_, before: string) => `${before}"/${escapeXml(target)}"`,
    );
  });
  copying.parts = putPart(copying.parts, relationshipsOf(name), Buffer.from(copied));
  return name;
}

/** Its formulas and charts mean its own cells, also where they name the sheet. */
function withOwnName(from: string, to: string): (formula: string) => string {
  const bare = /^[\p{L}_][\p{L}\p{N}_.]*$/u.test(from)
    ? `|(?<![\\p{L}\\p{N}_.:'\\]])${escapeRegExp(from)}!`
    : '';
  const named = new RegExp(`"(?:[^"]|"")*"|(?<own>${escapeRegExp(inSheet(from))}${bare})`, 'giu');
  return (formula) =>
    formula.replace(named, (written: string, ...found: unknown[]) =>
      (found.at(-1) as Record<string, string | undefined>).own ? inSheet(to) : written,
    );
}

/** Tables have names and numbers that are free in the whole workbook. */
function tableNames(parts: readonly ArchivePart[], sheet: string): Map<string, string> {
  const nameOf = (table: XmlElement) => attribute(table, 'displayName');
  const all = parts.flatMap(({ name }) =>
    /\/tables\//.test(name) ? [...elementsOf(partText(parts, name), 'table')] : [],
  );
  const taken = new Set(all.map((table) => nameOf(table).toLowerCase()));
  const names = new Map<string, string>();
  for (const table of tablesOf(parts, sheet).map((each) => nameOf(each.table))) {
    const stem = table.replace(/_\d+$/, '');
    let number = 2;
    while (taken.has(`${stem}_${number}`.toLowerCase())) number++;
    taken.add(`${stem}_${number}`.toLowerCase());
    names.set(table, `${stem}_${number}`);
  }
  return names;
}

const OWN_IDS = /\s(?:xr\d*:uid|codeName)="[^"]*"/g;

function copyOfSheet(
  parts: readonly ArchivePart[],
  source: SheetEntry,
  name: string,
): { parts: readonly ArchivePart[]; path: string } {
  const tables = tableNames(parts, source.path);
  const withTables = (formula: string) =>
    formula.replace(/"(?:[^"]|"")*"|([\p{L}_\\][\p{L}\p{N}_.\\]*)(?=\[)/gu, (written, table?: string) =>
      table ? (tables.get(table) ?? written) : written,
    );
  const ownName = withOwnName(source.name, name);
  const numbers = parts
    .filter((part) => /\/tables\//.test(part.name))
    .flatMap(({ data }) =>
      Array.from(elementsOf(data.toString('utf8'), 'table'), (each) => Number(attribute(each, 'id'))),
    );
  let last = Math.max(0, ...numbers);
  const marks = new Map<string, string>();
  const copying: Copying = {
    parts,
    adapt(xml, type) {
      const plain = withFormulas(xml.replace(OWN_IDS, ''), (formula) => withTables(ownName(formula)));
      if (type === 'worksheet') return plain.replace(/\stabSelected="[^"]*"/g, '');
      if (type === 'table')
        return plain.replace(/<((?:\w+:)?table)\s[^<>]*>/, (opening) => {
          const table = attribute({ attributes: opening }, 'displayName');
          const written = escapeXml(tables.get(table) ?? table);
          return opening
            .replace(/\sid="\d+"/, ` id="${++last}"`)
            .replace(/\s(name|displayName)="[^"]*"/g, (_, key: string) => ` ${key}="${written}"`);
        });
      // A note and its answers know each other by marks that no other sheet may have.
      if (/omment/.test(type))
        return plain.replace(
          /((?:\bid|\bparentId)="|tc=)\{([^{}]*)\}/gi,
          (_, before: string, mark: string) => {
            if (!marks.has(mark)) marks.set(mark, crypto.randomUUID().toUpperCase());
            return `${before}{${marks.get(mark)}}`;
          },
        );
      return plain;
    },
  };
  const path = copyPart(copying, source.path, 'worksheet');
  return { parts: copying.parts, path };
}

/** What the workbook says of sheets by their place: names that hold on one alone, and the one that is open. */
function withPlaceFor(workbook: string, place: number): string {
  const shifted = (_: string, before: string, at: string) =>
    before + (Number(at) >= place ? Number(at) + 1 : Number(at));
  return workbook.replace(/(\s(?:localSheetId|activeTab|firstSheet)=")(\d+)/g, shifted);
}

/** Names that hold on one sheet alone, such as what of it is printed, for its copy. */
function withLocalNames(
  workbook: string,
  from: number,
  to: number,
  change: (formula: string) => string,
): string {
  const own = Array.from(
    workbook.matchAll(/<((?:\w+:)?definedName)\s[^<>]*localSheetId="(\d+)"[^<>]*>[^<]*<\/\1>/g),
    ([written, , sheet]) => (Number(sheet) === from ? written : ''),
  );
  const copies = own.map((written) =>
    withFormulas(written.replace(/localSheetId="\d+"/, `localSheetId="${to}"`), change),
  );
  return workbook.replace(/<\/(?:\w+:)?definedNames>/, (end) => copies.join('') + end);
}

/** It stands behind the sheet that it is like, or else at the end. Throws for a name that cannot be given. */
export function withNewSheet(
  given: readonly ArchivePart[],
  { sheets, workbook, relationships }: WorkbookLayout,
  { name, like }: SheetToAdd,
): readonly ArchivePart[] {
  if (!name || name.length > MAX_NAME || FORBIDDEN.test(name))
    throw new Error(`"${name}" cannot name a sheet: at most ${MAX_NAME} characters, and none of []:*?/\\`);
  if (sheets.some((sheet) => sheet.name.toLowerCase() === name.toLowerCase()))
    throw new Error(`there is a sheet called "${name}" already`);
  const source = like ? chooseSheet(sheets, like) : undefined;
  if (source && !source.hasCells)
    throw new Error(`"${source.name}" is a chart without cells, which only Excel can copy`);
  const from = source ? sheets.indexOf(source) : -1;
  const to = source ? from + 1 : sheets.length;
  let parts = given;
  let path: string;
  if (source) ({ parts, path } = copyOfSheet(parts, source, name));
  else {
    path = freeName(parts, posix.join(posix.dirname(workbook), 'worksheets', 'sheet1.xml'));
    parts = withContentType(putPart(parts, path, Buffer.from(EMPTY_SHEET)), path, null);
  }

  const links = partText(parts, relationships);
  const taken = Array.from(elementsOf(links, 'Relationship'), (link) => attribute(link, 'Id'));
  let number = taken.length + 1;
  while (taken.includes(`rId${number}`)) number++;
  const link = `<Relationship Id="rId${number}" Type="${OFFICE_RELATIONS}/worksheet" Target="/${escapeXml(path)}"/>`;
  parts = putPart(
    parts,
    relationships,
    Buffer.from(
      links.replace(
        /<\/((?:\w+:)?)Relationships>\s*$/,
        (end, prefix: string) => link.replace('<', `<${prefix}`) + end,
      ),
    ),
  );

  const book = withPlaceFor(partText(parts, workbook), to);
  const written = Array.from(book.matchAll(/<((?:\w+:)?)sheet\s[^<>]*\/>/g));
  const before = written[to - 1];
  if (!before) throw new Error('that file has no list of its sheets');
  const ids = written.map(([sheet]) => Number(/\ssheetId="(\d+)"/.exec(sheet)?.[1]));
  const entry = `<${before[1]}sheet xmlns:r="${OFFICE_RELATIONS}" name="${escapeXml(name)}" sheetId="${Math.max(...ids) + 1}" r:id="rId${number}"/>`;
  const at = before.index + before[0].length;
  const listed = book.slice(0, at) + entry + book.slice(at);
  const named = source ? withLocalNames(listed, from, to, withOwnName(source.name, name)) : listed;
  return putPart(parts, workbook, Buffer.from(named));
}
