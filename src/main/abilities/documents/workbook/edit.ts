// Changes cells of a workbook in place. Every part of the package that does not have to change keeps its bytes.
import { listNote } from '../../../../shared/text/strings.ts';
import { findPart, putPart } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { partText, wholeArchive, withPartChanged } from '../formats/document-package.ts';
import { attribute, decodeEntities, elementsOf } from '../formats/xml.ts';
import { CellStyles } from './cell-styles.ts';
import { isFormula, type CellValue } from './cells.ts';
import { chartsNote, withChartValues } from './chart-values.ts';
import { withRoom } from './column-room.ts';
import { DateCells } from './dates.ts';
import type { BookPosition } from './formulas/dependence.ts';
import { failuresNote, newFailures, uncalculatedNote } from './formulas/failed-results.ts';
import { withNewSheet, type SheetToAdd } from './moving/copy-sheet.ts';
import { withLinesMoved, withoutSharing } from './moving/moved-lines.ts';
import { movedLine, type LineChange } from './moving/moved-references.ts';
import { grownNote, stoppingNote, withLongerLists } from './formulas/longer-lists.ts';
import { columnLike, withOpening, type Change } from './moving/new-lines.ts';
import { chooseSheet, layoutOf, partsOf, stringsIn, type WorkbookLayout } from './package.ts';
import { withPivotsRenewed } from './pivots.ts';
import { allCells, allRows } from './placed-cells.ts';
import { recalculated, type Origin } from './formulas/recalculate.ts';
import { contains, filledPlaces, parseRef, rangesOf, toRef, type CellPosition } from './references.ts';
import { RichTexts } from './rich-text.ts';
import {
  formulasBelow,
  formulasClosed,
  formulasThrough,
  type FormulaNearby,
} from './formulas/running-formulas.ts';
import { changeCells } from './sheet-edits.ts';
import { SheetView } from './sheet-view.ts';
import { uncountedNote } from './text-numbers.ts';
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
  /** What changed along with the cells. */
  others: string[];
  /** What somebody should know, or mend. */
  cautions: string[];
}

const TOLD = 12;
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

interface ChangedBook {
  parts: readonly ArchivePart[];
  applied: AppliedEdit[];
  /** Cells that their sheet's protection is to keep as they are. */
  locked: CellPosition[];
}

async function withEdits(
  { parts, layout, sheet }: Change,
  edits: readonly CellEdit[],
  origin: Origin = { parts },
): Promise<ChangedBook> {
  const changes = edits.map(positionOf);
  const stylesXml = partText(parts, layout.styles);
  const styles = new CellStyles(stylesXml);
  const dates = new DateCells(stylesXml, partText(parts, layout.workbook));
  const sharedStrings = partText(parts, layout.sharedStrings);
  const strings = stringsIn(sharedStrings);
  const held = new SheetView(partText(parts, sheet.path), strings);
  const isShared = changes.some((change) => /\st=["']shared/.test(held.cellAt(change)?.content ?? ''));
  const view = isShared ? new SheetView(withoutSharing(held.xml), strings) : held;
  const locked = view.isProtected ? changes.filter((change) => styles.isLocked(view.styleOf(change))) : [];
  const hadFormula = changes.some((change) => view.held(change)?.formula !== undefined);
  const { xml, held: cells } = changeCells(view, changes, styles, dates, new RichTexts(sharedStrings));

  let changed = putPart(parts, sheet.path, Buffer.from(xml));
  const newStyles = styles.xml;
  if (newStyles !== stylesXml) changed = putPart(changed, layout.styles, Buffer.from(newStyles));
  if (hadFormula || edits.some(({ value }) => isFormula(value)))
    changed = withoutFormulaList(changed, layout);
  changed = [...withNewHeadings(changed, sheet.path, (place) => String(view.held(place)?.value ?? ''))];
  const places = changes.map((change) => ({ ...change, sheet: layout.sheets.indexOf(sheet) }));
  const applied = changes.map(({ column, row, value }) => {
    const ref = toRef(column, row);
    return { ref, to: value, from: null, stored: null, ...cells.get(ref) };
  });
  const calculated = await recalculated(origin, changed, layout, places);
  return {
    parts: withRoom(parts, calculated, layout, styles),
    applied,
    locked,
  };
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
  const added = new Set(filledPlaces(edits).flatMap(({ row }) => (filled.has(row) ? [] : row)));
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

/** Where a cell lies once rows or columns of a sheet have come or gone. */
const movedBy = (line: LineChange, sheet: number) => (place: BookPosition) => {
  const at = place.sheet === sheet ? movedLine(place[line.axis], line) : place[line.axis];
  return at === null ? null : { ...place, [line.axis]: at };
};

async function withLines(given: Change, line: LineChange, edits: readonly CellEdit[]): Promise<Change> {
  const { layout, sheet } = given;
  const closed = line.isRemoval ? formulasClosed(formulasNear(given, line), sheet.name, line) : [];
  const { parts } = await withCells(given, closed);
  const isNewColumn = line.axis === 'column' && !line.isRemoval;
  const like = isNewColumn ? columnLike(partText(parts, sheet.path), line, edits) : undefined;
  const moved = withoutFormulaList(withLinesMoved(parts, layout, sheet, line, like), layout);
  if (!line.isRemoval) return { ...given, parts: moved };
  const own = layout.sheets.indexOf(sheet);
  const follow = movedBy(line, own);
  const gone = allCells(partText(parts, sheet.path))
    .map((cell) => ({ ...cell, sheet: own }))
    .filter((cell) => cell.content && !follow(cell));
  return { ...given, parts: await recalculated({ parts, follow, gone }, moved, layout, []) };
}

async function withSorted(change: Change, sort: SortOrder): Promise<Change> {
  const { parts, layout, sheet } = change;
  const changed = withoutFormulaList(withRowsSorted(parts, layout, sheet, sort), layout);
  // Formulas may look for the first row that fits.
  const open = allCells(partText(changed, sheet.path))
    .filter((cell) => contains(sort.range, cell))
    .map((cell) => ({ ...cell, sheet: layout.sheets.indexOf(sheet) }));
  return { ...change, parts: await recalculated({ parts }, changed, layout, open) };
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
  const moves: ReturnType<typeof movedBy>[] = [];
  const follow = (place: BookPosition) =>
    moves.reduce<BookPosition | null>((at, move) => at && move(at), place);
  for (const asked of lines) {
    const before = await withCells(change, links);
    const line = withOpening(before, asked, edits);
    change = await withLines(before, line, edits);
    moves.push(movedBy(line, layout.sheets.indexOf(sheet)));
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
  const done = await withEdits(change, [...edits, ...going], sort ? undefined : { parts, follow });
  const counted = withPivotsRenewed(withChartValues(parts, done.parts, layout));
  return {
    applied: done.applied,
    bytes: writeArchive(withoutUnusedTexts(parts, counted, layout)),
    others: [...grownNote(grown), ...chartsNote(given, done.parts)],
    cautions: [
      ...stoppingNote(stopping),
      ...failuresNote(newFailures(parts, done.parts, layout)),
      ...uncalculatedNote(parts, done.parts, layout),
      ...uncountedNote(done.parts, sheet.name, edits),
      ...listNote(
        `"${sheet.name}" is protected, and these were locked, so say that they changed`,
        rangesOf(done.locked),
        TOLD,
      ),
    ],
  };
}
