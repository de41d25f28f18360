// A workbook keeps the texts of its cells in a list of its own. What is taken out of the cells goes from there as well, since
// whoever is sent the file could read it. The places of all others stay.
import { findPart, putPart } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { partText } from '../formats/document-package.ts';
import { attribute, elementsOf } from '../formats/xml.ts';
import { type WorkbookLayout } from './package.ts';
import { placedCells } from './placed-cells.ts';

const TEXT = /<((?:\w+:)?)si(?:\s[^<>]*)?(?:\/>|>[^]*?<\/\1si>)/g;

function textsUsed(parts: readonly ArchivePart[], { sheets }: WorkbookLayout): Set<number> {
  const used = new Set<number>();
  for (const { path } of sheets)
    for (const cell of placedCells(partText(parts, path))) {
      if (attribute(cell.tag, 't') !== 's') continue;
      for (const { content } of elementsOf(cell.content, 'v')) used.add(Number(content));
    }
  return used;
}

export function withoutUnusedTexts(
  before: readonly ArchivePart[],
  after: readonly ArchivePart[],
  layout: WorkbookLayout,
): readonly ArchivePart[] {
  const texts = findPart(after, layout.sharedStrings)?.toString('utf8');
  if (!texts) return after;
  const gone = textsUsed(before, layout).difference(textsUsed(after, layout));
  if (gone.size === 0) return after;
  let place = 0;
  const kept = texts.replace(TEXT, (written, prefix: string) =>
    gone.has(place++) ? `<${prefix}si><${prefix}t/></${prefix}si>` : written,
  );
  return putPart(after, layout.sharedStrings, Buffer.from(kept));
}
