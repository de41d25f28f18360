// Cells of other workbooks that formulas take. A file keeps what they held when its links were last brought up to date.
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { partText } from '../../formats/document-package.ts';
import { attribute, elementsOf } from '../../formats/xml.ts';
import { readCell } from '../cells.ts';
import { linksOf, type WorkbookLayout } from '../package.ts';
import type { BookSheet } from './calculate.ts';
import { linkedName } from './formula.ts';

export function linkedSheets(parts: readonly ArchivePart[], { workbook }: WorkbookLayout): BookSheet[] {
  const links = linksOf(parts, workbook);
  return [...elementsOf(partText(parts, workbook), 'externalReference')].flatMap((reference, index) => {
    const id = attribute(reference, String.raw`(?:\w+:)?id`);
    const xml = partText(parts, links.find((link) => link.id === id)?.target ?? '');
    const kept = [...elementsOf(xml, 'sheetData')];
    return Array.from(elementsOf(xml, 'sheetName'), (sheet, number) => {
      const own = kept.find((each) => Number(attribute(each, 'sheetId')) === number);
      const cells = Array.from(elementsOf(own?.content ?? '', 'cell'), (cell) =>
        readCell({ ...cell, ref: attribute(cell, 'r') }, []),
      );
      return { name: linkedName(`[${index + 1}]${attribute(sheet, 'val')}`), cells };
    });
  });
}
