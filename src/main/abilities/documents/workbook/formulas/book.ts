// What all sheets of a workbook hold, with formulas that name their cells.
import { lazy } from '../../../../../shared/basics/lazy.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { partText } from '../../formats/document-package.ts';
import { attribute, elementsOf } from '../../formats/xml.ts';
import type { BookSheet } from './calculate.ts';
import { readCell, type CellRead, type CellValue } from '../cells.ts';
import { withReferences } from '../moving/moved-references.ts';
import type { BookPosition, PlacedFormula } from './dependence.ts';
import { linkedName, parseFormula } from './formula.ts';
import { namedCellsIn, withCells } from './named-cells.ts';
import { linksOf, stringsIn, type WorkbookLayout } from '../package.ts';
import { allRows, isHidden } from '../placed-cells.ts';
import { columnLetters, columnNumber, parseRange, parseRef, toRef } from '../references.ts';

export interface Book {
  /** With those of linked workbooks behind its own. */
  sheets: BookSheet[];
  formulas: PlacedFormula[];
  /** What a cell holds, or the stored result of its formula. */
  valueAt(place: BookPosition): CellValue;
}

const HAS_FILTER = /<(?:\w+:)?filterColumn\s/;

const LINE = /\$?(?:[A-Z]+|\d+)/gi;

/** A formula as it reads when it is copied to another cell, or written once for a whole range. */
export function copiedFormula(formula: string, from: string, to: string): string {
  const [start, end] = [parseRef(from), parseRef(to)];
  if (!start || !end) return formula;
  const further = (line: string) => {
    if (line.startsWith('$')) return line;
    const row = Number(line);
    return row
      ? String(row + end.row - start.row)
      : columnLetters(columnNumber(line) + end.column - start.column);
  };
  return withReferences(formula, '', (_, cells) => cells.replace(LINE, further));
}

/** Of other workbooks that formulas take cells of. A file keeps what they held when its links were last brought up to date. */
function linkedSheets(parts: readonly ArchivePart[], { workbook }: WorkbookLayout): BookSheet[] {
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

export function bookOf(parts: readonly ArchivePart[], layout: WorkbookLayout): Book {
  const sharedStrings = stringsIn(partText(parts, layout.sharedStrings));
  const named = namedCellsIn(parts, layout);
  const formulas: PlacedFormula[] = [];
  const sheets = layout.sheets.map(({ name, path }, sheet): BookSheet => {
    const cells: CellRead[] = [];
    const shared = new Map<string, { formula: string; ref: string }>();
    const xml = partText(parts, path);
    const rows = allRows(xml);
    for (const cell of rows.flatMap((row) => row.cells)) {
      const read = readCell(cell, sharedStrings);
      const [written] = cell.content.includes('f') ? elementsOf(cell.content, 'f') : [];
      if (written) {
        const kind = attribute(written, 't');
        const group = kind === 'shared' ? attribute(written, 'si') : '';
        if (group && read.formula) shared.set(group, { formula: read.formula, ref: cell.ref });
        const first = shared.get(group);
        const formula = read.formula ?? (first ? copiedFormula(first.formula, first.ref, cell.ref) : '');
        const { column, row, ref } = cell;
        const text = withCells(formula, named, { sheet, sheetName: name, column, row });
        const fills = kind === 'array' || kind === 'dataTable' ? parseRange(attribute(written, 'ref')) : null;
        formulas.push({
          sheet,
          column,
          row,
          ref,
          text,
          formula: parseFormula(text),
          ...(fills && { fills }),
        });
        read.formula = formula;
      }
      if (written || read.value !== null) cells.push(read);
    }
    const hiddenRows = rows.flatMap(({ tag, row }) => (isHidden(tag) ? row : []));
    return { name, cells, hiddenRows, isFiltered: HAS_FILTER.test(xml) };
  });
  const all = [...sheets, ...linkedSheets(parts, layout)];
  const held = lazy(() => all.map(({ cells }) => new Map(cells.map(({ ref, value }) => [ref, value]))));
  return {
    sheets: all,
    formulas,
    valueAt: ({ sheet, column, row }) => held()[sheet]?.get(toRef(column, row)) ?? null,
  };
}
