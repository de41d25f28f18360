// Calculates the formulas of a workbook, as a spreadsheet program does when it saves, so that whoever only shows it, such as
// a preview, shows results. What cannot be calculated for certain is left without one.
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import type { Model } from '@ironcalc/wasm';
import { lazy } from '../../../../../shared/basics/lazy.ts';
import { asList, isRecord } from '../../../../../shared/basics/records.ts';
import { ERROR, type CellRead, type CellValue } from '../cells.ts';
import { cellsOf, spread, type PlacedFormula } from './dependence.ts';
import { cellsNamed, partsOf, type Formula } from './formula.ts';
import { parseRef } from '../references.ts';
import { withNotes, worksThroughLists } from './row-by-row.ts';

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

export interface BookSheet {
  name: string;
  /** With a formula, the value is its stored result. */
  cells: readonly CellRead[];
  hiddenRows?: readonly number[];
  isFiltered?: boolean;
}

/** By sheet and cell. */
export type Results = ReadonlyMap<string, CellValue>[];

/** Not an error of a spreadsheet's. Whatever takes it is not sure either, also where only the calculator finds the cell. */
const UNSURE = '#N/IMPL!';

/** A function that it lacks gives no error inside IFERROR. */
class KnownFunctions {
  readonly #known = new Map<string, boolean>();
  readonly #model: Model;
  readonly #sheet: number;

  constructor(model: Model, sheet: number) {
    this.#model = model;
    this.#sheet = sheet;
  }

  #knows(name: string): boolean {
    const known = this.#known.get(name);
    if (known !== undefined) return known;
    this.#model.setUserInput(this.#sheet, 1, 2, `=${name}()`);
    const isKnown = this.#model.getFormattedCellValue(this.#sheet, 1, 2) !== '#NAME?';
    this.#known.set(name, isKnown);
    return isKnown;
  }

  areAllIn = (formula: Formula): boolean =>
    (formula.kind !== 'call' || this.#knows(formula.name)) && partsOf(formula).every(this.areAllIn);
}

function inputOf({ value, formula }: CellRead): string {
  if (typeof value === 'string') return formula && ERROR.test(value) ? value : `'${value}`;
  return typeof value === 'boolean' ? String(value).toUpperCase() : String(value);
}

/** INDEX may give several cells, so the calculator says of each how many they are. */
function fillsOneCell(structure: unknown): boolean {
  if (structure === 'SingleCell') return true;
  const [width, height] = asList(isRecord(structure) ? structure.DynamicAnchor : undefined);
  return width === 1 && height === 1;
}

/** An error is a text such as "#VALUE!". Null for one that no spreadsheet program has. */
function resultOf(type: number, text: string): CellValue {
  if (type === TYPE.boolean) return text === 'TRUE';
  if (type === TYPE.number) return Number.isFinite(Number(text)) ? Number(text) : null;
  return type === TYPE.text || ERROR.test(text) ? text : null;
}

/** One that works through lists is only sure where it is marked so, with its own cell as what it fills. */
function fillsItself({ formula, fills }: PlacedFormula): boolean {
  if (!fills) return !worksThroughLists(formula);
  return fills.from.row === fills.to.row && fills.from.column === fills.to.column;
}

/**
 * The results of `formulas`; every other cell counts as the value that it has. A formula without an entry cannot be
 * calculated for certain.
 */
export async function calculate(
  sheets: readonly BookSheet[],
  formulas: readonly PlacedFormula[],
): Promise<Results> {
  const results = sheets.map(() => new Map<string, CellValue>());
  const count = sheets.reduce((cells, sheet) => cells + sheet.cells.length, 0);
  if (formulas.length === 0 || count > MAX_CELLS) return results;
  const { Model, quoteName } = await loadCalculator();
  const model = new Model('workbook', 'en', Intl.DateTimeFormat().resolvedOptions().timeZone, 'en');
  try {
    // Formatted, a number loses digits. Joined to an empty text, on a sheet of its own, it keeps them all.
    const exact = sheets.length;
    const notes = exact + 1;
    const names = [...sheets.map(({ name }) => name), `calculated ${exact}`, `calculated ${notes}`];
    for (const index of names.keys()) {
      if (index > 0) model.newSheet();
      model.renameSheet(index, `calculated ${index}`);
    }
    for (const [index, name] of names.entries()) model.renameSheet(index, name);

    let noted = 0;
    const written: string[][] = [];
    function write(rows: readonly (readonly string[])[]): number | null {
      noted += rows.length * (rows[0]?.length ?? 0);
      return noted > MAX_CELLS ? null : written.push(...rows.map((row) => [...row])) - rows.length + 1;
    }
    const ends = sheets.map(({ cells }) => parseRef(cells.at(-1)?.ref ?? '')?.row ?? 1);
    const lastRow = formulas.reduce((last, { row }) => Math.max(last, row), Math.max(...ends));
    const isFiltered = sheets.some((sheet) => sheet.isFiltered);
    const taken = { names, quote: quoteName, write, lastRow, isFiltered };
    const texts = new Map(formulas.map((formula) => [formula, withNotes(formula, taken)]));
    const known = new KnownFunctions(model, exact);
    const isSure = (formula: PlacedFormula) =>
      texts.get(formula) && fillsItself(formula) && known.areAllIn(formula.formula);
    const unsure = cellsOf(formulas.filter((formula) => !isSure(formula)));
    spread(unsure, formulas, names, cellsNamed);

    model.pauseEvaluation();
    const wanted = formulas.filter((formula) => !unsure.has(formula));
    const calculated = sheets.map(() => new Set<string>());
    for (const { sheet, ref, row, column } of formulas.filter((formula) => unsure.has(formula))) {
      calculated[sheet]?.add(ref);
      model.setUserInput(sheet, row, column, UNSURE);
    }
    for (const [row, cells] of written.entries())
      for (const [column, text] of cells.entries())
        model.setUserInput(notes, row + 1, column + 1, `=${text}`);
    for (const [index, formula] of wanted.entries()) {
      const { sheet, ref, row, column } = formula;
      calculated[sheet]?.add(ref);
      model.setUserInput(sheet, row, column, `=${texts.get(formula)}`);
      model.setUserInput(exact, index + 1, 1, `=${quoteName(names[sheet] ?? '')}!${ref}&""`);
    }
    for (const [index, { cells, hiddenRows = [] }] of sheets.entries()) {
      for (const row of hiddenRows) model.setRowsHidden(index, row, row, true);
      for (const cell of cells) {
        const position = parseRef(cell.ref);
        if (position && cell.value !== null && !calculated[index]?.has(cell.ref))
          model.setUserInput(index, position.row, position.column, inputOf(cell));
      }
    }
    model.resumeEvaluation();
    model.evaluate();
    for (const [index, { sheet, ref, row, column }] of wanted.entries()) {
      const type = model.getCellType(sheet, row, column);
      const text = model.getFormattedCellValue(exact, index + 1, 1);
      const value = fillsOneCell(model.getCellArrayStructure(sheet, row, column))
        ? resultOf(type, text)
        : null;
      if (value !== null) results[sheet]?.set(ref, value);
    }
    return results;
  } finally {
    model.free();
  }
}
