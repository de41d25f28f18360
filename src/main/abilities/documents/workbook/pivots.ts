// Pivot tables hold what they have counted. The spreadsheet program counts anew when it opens a changed workbook.
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { withPartChanged } from '../formats/document-package.ts';

const COUNTED = /pivotCacheDefinition\d*\.xml$/;
/** Not one that counts a database. */
const COUNTS_CELLS = /<(?:\w+:)?worksheetSource\s/;

function withCounted(parts: readonly ArchivePart[], change: (xml: string) => string): ArchivePart[] {
  return parts
    .filter(({ name }) => COUNTED.test(name))
    .reduce((changed, { name }) => withPartChanged(changed, name, change), [...parts]);
}

/** With the cells changed that are counted in one sheet. */
export function withPivotSources(
  parts: readonly ArchivePart[],
  sheet: string,
  change: (xml: string) => string,
): ArchivePart[] {
  const ofSheet = ` sheet="${escapeXml(sheet)}"`;
  return withCounted(parts, (xml) => (xml.includes(ofSheet) ? change(xml) : xml));
}

export function withPivotsRenewed(parts: readonly ArchivePart[]): ArchivePart[] {
  return withCounted(parts, (xml) =>
    COUNTS_CELLS.test(xml)
      ? xml
          .replace(/\srefreshOnLoad="[^"]*"/, '')
          .replace(/<(?:\w+:)?pivotCacheDefinition(?=\s)/, '$& refreshOnLoad="1"')
      : xml,
  );
}
