// Changes cells of a workbook in place. Every part of the package that does not have to change keeps its bytes.
import { findPart, putPart } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { partText, wholeArchive, withPartChanged } from '../formats/document-package.ts';
import { attribute, decodeEntities, elementsOf } from '../formats/xml.ts';
import { bookOf } from './formulas/book.ts';
import { CellStyles } from './cell-styles.ts';
import { isFormula, type CellValue } from './cells.ts';
import { chartsGrown, withChartValues } from './chart-values.ts';
import { withRoom } from './column-room.ts';
import { DateCells } from './dates.ts';
import { CellSet, spread } from './formulas/dependence.ts';
import { newFailures } from './formulas/failed-results.ts';
import { withNewSheet, type SheetToAdd } from './moving/copy-sheet.ts';
import { withLinesMoved, withoutSharing } from './moving/moved-lines.ts';
import { LOST, movedLine, type LineChange } from './moving/moved-references.ts';
import { withLongerLists } from './formulas/longer-lists.ts';
import { columnLike, withOpening, type Change } from './moving/new-lines.ts';
import { chooseSheet, layoutOf, partsOf, stringsIn, type WorkbookLayout } from './package.ts';
import { withPivotsRenewed } from './pivots.ts';
import { allCells, allRows } from './placed-cells.ts';
import { recalculated } from './formulas/recalculate.ts';
import { contains, parseRef, toRef } from './references.ts';
import { RichTexts } from './rich-text.ts';
import {
  formulasBelow,
  formulasClosed,
  formulasThrough,
  type FormulaNearby,
} from './formulas/running-formulas.ts';
import { changeCells } from './sheet-edits.ts';
import { SheetView } from './sheet-view.ts';
import { withRowsSorted, type SortOrder } from './moving/sorted-rows.ts';
import { withoutUnusedTexts } from './unused-texts.ts';
import { withNewHeadings } from './moving/table-columns.ts';

export interface CellEdit {
  ref: string;
  /** A text counts as the amount or the date that it means, where its column leaves no doubt. */
  value: CellValue;
}

interface AppliedEdit {
  ref: string;
  /** What the cell held before the call. */
  from: CellValue;
  to: CellValue;
  /** What stands in the file for it: a date is a number there. */
  stored: CellValue;
}

interface EditedWorkbook {
  bytes: Buffer;
  applied: AppliedEdit[];
  /** Formulas that now take the next rows of their list too. */
  grown: string[];
  /** Charts that now show new cells too, by their titles. */
  charts: string[];
  /** Formulas that take the cells above new ones, and not these. */
  stopping: string[];
  /** The results that have become errors, each with its cause. */
  failed: string[];
}

const CALC_CHAIN = /calcChain\.xml$/;

function positionOf({ ref, value }: CellEdit) {
  const position = parseRef(ref);
  if (!position) throw new Error(`"${ref}" is not a cell reference`);
  return { ...position, value };
}

const withoutCalcChain = (element: string) => (text: string) =>
  text.replace(new RegExp(String.raw`<(?:\w+:)?${element}\s[^<>]*calcChain\.xml[^<>]*/>`, 'g'), '');

/** It lists the cells with formulas. A program that needs it makes it anew. */
function withoutFormulaList(parts: readonly ArchivePart[], { relationships }: WorkbookLayout): ArchivePart[] {
  const kept = parts.filter(({ name }) => !CALC_CHAIN.test(name));
  return withPartChanged(
    withPartChanged(kept, '[Content_Types].xml', withoutCalcChain('Override')),
    relationships,
    withoutCalcChain('Relationship'),
  );
}

/** What comes before the cells are changed, which are those of the sheet that then results. */
export interface SheetShape {
  /** Rows and columns that come or go. */
  lines?: readonly LineChange[];
  newSheet?: SheetToAdd;
  /** After the lines. */
  sort?: SortOrder;
}

interface ChangedBook extends Pick<EditedWorkbook, 'applied'> {
  parts: readonly ArchivePart[];
}

async function withEdits({ parts, layout, sheet }: Change, edits: readonly CellEdit[]): Promise<ChangedBook> {
  const changes = edits.map(positionOf);
  const stylesXml = partText(parts, layout.styles);
  const styles = new CellStyles(stylesXml);
  const dates = new DateCells(stylesXml, partText(parts, layout.workbook));
  const sharedStrings = partText(parts, layout.sharedStrings);
  const view = new SheetView(partText(parts, sheet.path), stringsIn(sharedStrings));
  const hadFormula = changes.some((change) => view.held(change)?.formula !== undefined);
  const { xml, before, after } = changeCells(view, changes, styles, dates, new RichTexts(sharedStrings));

  let changed = putPart(parts, sheet.path, Buffer.from(xml));
  const newStyles = styles.xml;
  if (newStyles !== stylesXml) changed = putPart(changed, layout.styles, Buffer.from(newStyles));
  if (hadFormula || edits.some(({ value }) => isFormula(value)))
    changed = withoutFormulaList(changed, layout);
  changed = [...withNewHeadings(changed, sheet.path, (place) => String(view.held(place)?.value ?? ''))];
  const places = changes.map((change) => ({ ...change, sheet: layout.sheets.indexOf(sheet) }));
  const applied = changes.map(({ column, row, value }) => {
    const ref = toRef(column, row);
    return { ref, from: before.get(ref) ?? null, to: value, stored: after.get(ref) ?? null };
  });
  const calculated = await recalculated(parts, changed, layout, places);
  return {
    parts: withRoom(parts, calculated, layout, styles),
    applied,
  };
}

/** What stands in rows or columns that go. Emptied first, they no longer count in any result. */
function filledIn({ parts, sheet }: Change, { axis, first, count }: LineChange): CellEdit[] {
  return allCells(partText(parts, sheet.path))
    .filter((cell) => cell[axis] >= first && cell[axis] < first + count && cell.content)
    .map(({ ref }) => ({ ref, value: null }));
}

/** Of the rows around those that come or go. One that fills several cells is none. */
function formulasNear({ parts, sheet }: Change, { first, count, isRemoval }: LineChange): FormulaNearby[] {
  const last = first + (isRemoval ? count : 1) + 1;
  return allRows(withoutSharing(partText(parts, sheet.path)))
    .filter(({ row }) => row >= first - 2 && row <= last)
    .flatMap(({ cells }) => cells)
    .flatMap(({ column, row, content }) => {
      const [formula] = elementsOf(content, 'f');
      const runs = formula?.content && !attribute(formula, 't');
      return runs ? { column, row, formula: decodeEntities(formula.content) } : [];
    });
}

/** Rows right below a list that are filled for the first time go on with its formulas. */
function formulasOfNext(change: Change, edits: readonly CellEdit[]): CellEdit[] {
  const cells = allCells(partText(change.parts, change.sheet.path));
  const filled = new Set(cells.flatMap(({ row, content }) => (content === '' ? [] : row)));
  const rows = edits.flatMap(({ ref, value }) =>
    value === null || value === '' ? [] : (parseRef(ref)?.row ?? []),
  );
  const added = new Set(rows.filter((row) => !filled.has(row)));
  return [...added].flatMap((first) => {
    if (!filled.has(first - 1)) return [];
    let count = 1;
    while (added.has(first + count)) count++;
    const line = { axis: 'row', first, count } as const;
    return formulasBelow(formulasNear(change, line), change.sheet.name, line, edits);
  });
}

async function withCells(change: Change, cells: readonly CellEdit[]): Promise<Change> {
  return cells.length > 0 ? { ...change, parts: (await withEdits(change, cells)).parts } : change;
}

/**
 * Where formulas stand afterwards whose results were worked out with the cells of `line` empty: ROWS and MONTH tell an empty
 * cell from one that is gone. A formula without a result keeps to that.
 */
function countedAnew({ parts, layout, sheet }: Change, line: LineChange, gone: readonly CellEdit[]) {
  const { sheets, formulas } = bookOf(parts, layout);
  const own = layout.sheets.indexOf(sheet);
  const cells = new CellSet();
  for (const edit of gone) cells.add({ ...positionOf(edit), sheet: own });
  const names = sheets.map(({ name }) => name);
  const reached = spread(cells, formulas, names);
  const results = sheets.map((each) => new Map(each.cells.map(({ ref, value }) => [ref, value])));
  return formulas.flatMap((formula) => {
    if (!reached.has(formula) || (results[formula.sheet]?.get(formula.ref) ?? null) === null) return [];
    const at = formula.sheet === own ? movedLine(formula[line.axis], line) : formula[line.axis];
    return at === null ? [] : { ...formula, [line.axis]: at };
  });
}

async function withLines(change: Change, line: LineChange, edits: readonly CellEdit[]): Promise<Change> {
  const { layout, sheet } = change;
  const gone = line.isRemoval ? filledIn(change, line) : [];
  const { parts: emptied } = line.isRemoval
    ? await withCells(change, [
        ...gone,
        ...formulasClosed(formulasNear(change, line), change.sheet.name, line),
      ])
    : change;
  const isNewColumn = line.axis === 'column' && !line.isRemoval;
  const like = isNewColumn ? columnLike(partText(emptied, sheet.path), line, edits) : undefined;
  const moved = withoutFormulaList(withLinesMoved(emptied, layout, sheet, line, like), layout);
  if (!line.isRemoval) return { ...change, parts: moved };
  const withoutCells = bookOf(moved, layout).formulas.filter(({ text }) => text.includes(LOST));
  const anew = countedAnew({ ...change, parts: emptied }, line, gone);
  return { ...change, parts: await recalculated(moved, moved, layout, [...withoutCells, ...anew]) };
}

async function withSorted(change: Change, sort: SortOrder): Promise<Change> {
  const { parts, layout, sheet } = change;
  const changed = withoutFormulaList(withRowsSorted(parts, layout, sheet, sort), layout);
  // Formulas may look for the first row that fits.
  const open = allCells(partText(changed, sheet.path))
    .filter((cell) => contains(sort.range, cell))
    .map((cell) => ({ ...cell, sheet: layout.sheets.indexOf(sheet) }));
  return { ...change, parts: await recalculated(parts, changed, layout, open) };
}

/** Writes no file. Throws a reason that the model can act on. */
export async function editWorkbook(
  bytes: Buffer,
  name: string | undefined,
  edits: readonly CellEdit[],
  { lines = [], newSheet, sort }: SheetShape = {},
): Promise<EditedWorkbook> {
  const given = partsOf(bytes, wholeArchive);
  const parts = newSheet ? withNewSheet(given, layoutOf(given), newSheet) : given;
  const layout = layoutOf(parts);
  const sheet = chooseSheet(layout.sheets, newSheet?.name ?? name);
  if (!findPart(parts, sheet.path)) throw new Error(`the sheet "${sheet.name}" is missing from the file`);
  let change: Change = { parts, layout, sheet };
  // Written with the other cells of their rows, unless these move on before.
  let links: CellEdit[] = [];
  for (const asked of lines) {
    const before = await withCells(change, links);
    const line = withOpening(before, asked, edits);
    change = await withLines(before, line, edits);
    links = formulasThrough(formulasNear(before, line), before.sheet.name, line, edits);
  }
  if (sort) {
    change = await withSorted(await withCells(change, links), sort);
    links = [];
  }
  // Before they are written, so that formulas copied there count them too.
  const { parts: longer, grown, stopping } = withLongerLists(change.parts, layout, sheet, edits);
  change = { ...change, parts: longer };
  const going = [...links, ...formulasOfNext(change, [...edits, ...links])];
  const done = await withEdits(change, [...edits, ...going]);
  const counted = withPivotsRenewed(withChartValues(parts, done.parts, layout));
  return {
    ...done,
    grown,
    stopping,
    charts: chartsGrown(parts, done.parts),
    bytes: writeArchive(withoutUnusedTexts(parts, counted, layout)),
    failed: newFailures(parts, done.parts, layout),
  };
}
