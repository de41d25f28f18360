// Calculates a workbook's formulas and stores the results, as a spreadsheet program does when it saves. Whoever only shows
// a workbook, such as a preview, shows these. What cannot be calculated for certain is left without one.
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import type { Model } from '@ironcalc/wasm';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { putPart } from '../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { wholeArchive } from '../formats/document-package.ts';
import { attribute, elementsOf } from '../formats/xml.ts';
import { readCell, type CellRead, type CellValue } from './cells.ts';
import { asCalculated } from './calculation-setting.ts';
import { partText, sharedStringsOf, sheetsOf } from './package.ts';
import { columnLetters, columnNumber, parseRef } from './references.ts';

/** More take too long for somebody who waits. */
const MAX_CELLS = 50_000;
/** As the calculator numbers the types of cells. */
const TYPE = { number: 1, text: 2, boolean: 4 };

const loadCalculator = lazy(async () => {
  const calculator = await import('@ironcalc/wasm');
  const folder = dirname(createRequire(import.meta.url).resolve('@ironcalc/wasm'));
  calculator.initSync({ module: await readFile(join(folder, 'wasm_bg.wasm')) });
  return calculator;
});

interface SheetCells {
  name: string;
  path: string;
  cells: CellRead[];
}

const QUOTED = `"[^"]*"|'[^']*'!`;
const SHIFTED = new RegExp(String.raw`${QUOTED}|(?<![\w.$])(\$?)([A-Z]{1,3})(\$?)(\d{1,7})(?![\w(.!])`, 'gi');

/** A formula as it reads some cells further on, where it is written once for a whole range. */
export function movedFormula(formula: string, from: string, to: string): string {
  const [start, end] = [parseRef(from), parseRef(to)];
  if (!start || !end) return formula;
  return formula.replace(
    SHIFTED,
    (written, fixedColumn?: string, letters?: string, fixedRow?: string, digits?: string) => {
      if (!letters) return written;
      const column = fixedColumn ? letters : columnLetters(columnNumber(letters) + end.column - start.column);
      const row = fixedRow ? digits : Number(digits) + end.row - start.row;
      return `${fixedColumn}${column}${fixedRow}${row}`;
    },
  );
}

/** Null where a formula is of a kind that only a spreadsheet program can tell: of a range, or with names and other files. */
function cellsIn(xml: string, sharedStrings: readonly string[]): CellRead[] | null {
  const shared = new Map<string, { formula: string; ref: string }>();
  const cells: CellRead[] = [];
  for (const element of elementsOf(xml, 'c')) {
    const cell = readCell(element, sharedStrings);
    if (!cell) continue;
    const [written] = elementsOf(element.content, 'f');
    const kind = written && attribute(written, 't');
    if (kind && kind !== 'shared') return null;
    const group = written && kind === 'shared' ? attribute(written, 'si') : '';
    if (group && cell.formula) shared.set(group, { formula: cell.formula, ref: cell.ref });
    const first = shared.get(group);
    const formula = cell.formula ?? (first && movedFormula(first.formula, first.ref, cell.ref));
    if (written && !formula) return null;
    if (formula?.includes('[')) return null;
    if (formula || cell.value !== null) cells.push({ ...cell, ...(formula && { formula }) });
  }
  return cells;
}

const FUNCTION = /([A-Z_][\w.]*)\s*\(/gi;

/** Inside IFERROR, a function that the calculator lacks would give a wrong result and no error. */
function knowsAll(model: Model, sheet: number, formulas: readonly string[]): boolean {
  const names = formulas.flatMap((formula) =>
    Array.from(formula.replace(/"[^"]*"/g, '').matchAll(FUNCTION), ([, name = '']) => name),
  );
  return [...new Set(names)].every((name) => {
    model.setUserInput(sheet, 1, 2, `=${name}()`);
    return model.getFormattedCellValue(sheet, 1, 2) !== '#NAME?';
  });
}

function inputOf({ value, formula }: CellRead): string {
  if (formula) return `=${formula}`;
  if (typeof value === 'string') return `'${value}`;
  return typeof value === 'boolean' ? String(value).toUpperCase() : String(value);
}

/** Null for an error, which a spreadsheet program shows in its own words. */
function resultOf(type: number, text: string): CellValue {
  if (type === TYPE.boolean) return text === 'TRUE';
  if (type === TYPE.number) return Number.isFinite(Number(text)) ? Number(text) : null;
  return type === TYPE.text ? text : null;
}

/** The results by sheet and cell; null when they would not be certain. */
async function calculate(sheets: readonly SheetCells[]): Promise<Map<string, CellValue>[] | null> {
  const { Model, quoteName } = await loadCalculator();
  const model = new Model('workbook', 'en', Intl.DateTimeFormat().resolvedOptions().timeZone, 'en');
  try {
    const formulas = sheets.flatMap(({ cells }) => cells.flatMap(({ formula }) => formula ?? []));
    // Formatted, a number loses digits. Joined to an empty text, on a sheet of its own, it keeps them all.
    const exact = sheets.length;
    for (let index = 0; index <= exact; index++) {
      if (index > 0) model.newSheet();
      model.renameSheet(index, `calculated ${index}`);
    }
    for (const [index, { name }] of sheets.entries()) model.renameSheet(index, name);
    if (!knowsAll(model, exact, formulas)) return null;
    model.pauseEvaluation();
    let line = 0;
    const asked: { index: number; ref: string; column: number; row: number; line: number }[] = [];
    for (const [index, { name, cells }] of sheets.entries()) {
      for (const cell of cells) {
        const position = parseRef(cell.ref);
        if (!position) return null;
        model.setUserInput(index, position.row, position.column, inputOf(cell));
        if (!cell.formula) continue;
        line++;
        model.setUserInput(exact, line, 1, `=${quoteName(name)}!${cell.ref}&""`);
        asked.push({ index, ref: cell.ref, ...position, line });
      }
    }
    model.resumeEvaluation();
    model.evaluate();
    const results = sheets.map(() => new Map<string, CellValue>());
    for (const { index, ref, column, row, line } of asked) {
      const type = model.getCellType(index, row, column);
      const text = model.getFormattedCellValue(exact, line, 1);
      const isSingle = model.getCellArrayStructure(index, row, column) === 'SingleCell';
      const value = isSingle ? resultOf(type, text) : null;
      if (value !== null) results[index]?.set(ref, value);
    }
    return results;
  } finally {
    model.free();
  }
}

const CELL = /<((?:\w+:)?)c(\s[^<>]*[^/<>])>((?:[^<]|<(?!\/?(?:\w+:)?c[\s>]))*)<\/\1c>/g;
const STORED = /<(?:\w+:)?v(?:\s[^<>]*)?(?:\/>|>[^<]*<\/(?:\w+:)?v>)/g;

/** Puts the results in the place of those that the formulas had. */
function withResults(xml: string, results: ReadonlyMap<string, CellValue>): string {
  return xml.replace(CELL, (written, prefix: string, attributes: string, content: string) => {
    if (!/<(?:\w+:)?f[\s/>]/.test(content)) return written;
    const value = results.get(attribute({ attributes }, 'r')) ?? null;
    const type = typeof value === 'string' ? ' t="str"' : typeof value === 'boolean' ? ' t="b"' : '';
    const stored =
      value === null
        ? ''
        : `<${prefix}v>${escapeXml(String(typeof value === 'boolean' ? Number(value) : value))}</${prefix}v>`;
    const others = attributes.replace(/\st="[^"]*"/, '');
    return `<${prefix}c${others}${type}>${content.replace(STORED, '')}${stored}</${prefix}c>`;
  });
}

const WORKBOOK = 'xl/workbook.xml';
const NAMES = /<(?:\w+:)?definedName\s(?![^<>]*name="_xlnm\.)/;

/** Null when the results cannot be told for certain. */
async function partsWithResults(parts: readonly ArchivePart[]): Promise<ArchivePart[] | null> {
  const sharedStrings = sharedStringsOf(parts);
  const sheets: SheetCells[] = [];
  for (const { name, path } of sheetsOf(parts)) {
    const cells = cellsIn(partText(parts, path), sharedStrings);
    if (!cells) return null;
    sheets.push({ name, path, cells });
  }
  const cells = sheets.flatMap((sheet) => sheet.cells);
  if (!cells.some(({ formula }) => formula) || cells.length > MAX_CELLS) return null;
  if (NAMES.test(partText(parts, WORKBOOK))) return null;
  const results = await calculate(sheets);
  if (!results) return null;
  let kept = putPart(parts, WORKBOOK, Buffer.from(asCalculated(partText(parts, WORKBOOK))));
  for (const [index, { path }] of sheets.entries()) {
    const xml = withResults(partText(parts, path), results[index] ?? new Map());
    kept = putPart(kept, path, Buffer.from(xml));
  }
  return kept;
}

/** The workbook with the results of its formulas, or as it was where they cannot be told for certain. */
export async function withStoredResults(bytes: Buffer): Promise<Buffer> {
  const parts = await partsWithResults(wholeArchive(bytes)).catch(() => null);
  return parts ? writeArchive(parts) : bytes;
}
