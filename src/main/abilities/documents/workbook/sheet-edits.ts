// Changes cells in a sheet's XML and leaves every other character of it as it was.
import { attribute, tagsOf, type XmlTag } from '../formats/xml.ts';
import { cellElement, readCell, type CellValue } from './cells.ts';
import type { DateCells } from './dates.ts';
import { parseRef, toRef, type CellPosition } from './references.ts';

export interface CellChange extends CellPosition {
  value: CellValue;
}

interface Span {
  start: number;
  end: number;
}

interface CellPlace extends Span {
  column: number;
  tag: XmlTag;
  /** Empty for a cell that closes itself. */
  content: string;
}

interface RowPlace extends Span {
  row: number;
  tag: XmlTag;
  /** Where another cell goes at the end. */
  contentEnd: number;
  cells: CellPlace[];
}

/** A formula that is written once, for its first cell, and holds for others too. */
interface SharedFormula {
  first: string;
  others: string[];
}

interface SheetMap {
  data: Span & { isEmpty: boolean };
  rows: RowPlace[];
  shared: SharedFormula[];
}

interface Splice extends Span {
  text: string;
}

const NO_DATA = 'that sheet has no data section — the file may be damaged';

/** One pass over the sheet. The cells are kept only of the rows that are to change. */
function mapSheet(xml: string, changedRows: ReadonlySet<number>): SheetMap {
  const rows: RowPlace[] = [];
  const shared = new Map<string, SharedFormula>();
  let data: SheetMap['data'] | undefined;
  let row: RowPlace | undefined;
  let cell: XmlTag | undefined;

  function endCell(opening: XmlTag, closing: XmlTag): void {
    cell = undefined;
    if (!row || !changedRows.has(row.row)) return;
    const column = parseRef(attribute(opening, 'r'))?.column ?? 0;
    const content = opening === closing ? '' : xml.slice(opening.end, closing.start);
    row.cells.push({ column, tag: opening, content, start: opening.start, end: closing.end });
  }

  function noteFormula(formula: XmlTag): void {
    const group = attribute(formula, 'si');
    if (!cell || !group || attribute(formula, 't') !== 'shared') return;
    const ref = attribute(cell, 'r').toUpperCase();
    const known = shared.get(group);
    if (known) known.others.push(ref);
    else shared.set(group, { first: ref, others: [] });
  }

  for (const tag of tagsOf(xml)) {
    const { name, kind, start, end } = tag;
    if (name === 'c') {
      if (kind === 'empty') endCell(tag, tag);
      else if (kind === 'open') cell = tag;
      else if (cell) endCell(cell, tag);
    } else if (name === 'f' && kind !== 'close') noteFormula(tag);
    else if (name === 'row' && kind === 'close') {
      if (row) Object.assign(row, { end, contentEnd: start });
      row = undefined;
    } else if (name === 'row') {
      const place = { row: Number(attribute(tag, 'r')) || 0, tag, start, end, contentEnd: end, cells: [] };
      rows.push(place);
      row = kind === 'open' ? place : undefined;
    } else if (name === 'sheetData') {
      if (kind === 'close' && data) data.end = start;
      else data ??= { start, end: kind === 'empty' ? end : xml.length, isEmpty: kind === 'empty' };
    }
  }
  if (!data) throw new Error(NO_DATA);
  return { data, rows, shared: [...shared.values()] };
}

/** Without its first cell, the others of a shared formula would lose theirs. */
function keepSharedFormulas(shared: readonly SharedFormula[], changed: ReadonlySet<string>): void {
  for (const { first, others } of shared) {
    const orphans = changed.has(first) ? others.filter((ref) => !changed.has(ref)) : [];
    if (orphans.length === 0) continue;
    const range = orphans.length > 1 ? `${orphans[0]} to ${orphans.at(-1)}` : orphans[0];
    throw new Error(
      `${first} holds the formula that ${range} share with it, and changing it alone would erase theirs — give those cells their formulas in the same call`,
    );
  }
}

const newCell = ({ column, row, value }: CellChange) => cellElement(toRef(column, row), '', value);

/** What changes in one row. `changes` run from left to right. */
function rowSplices(
  { tag, cells, contentEnd, end, start }: RowPlace,
  changes: readonly CellChange[],
  dates: DateCells,
): Splice[] {
  if (tag.kind === 'empty') {
    const attributes = tag.attributes && ` ${tag.attributes}`;
    return [{ start, end, text: `<row${attributes}>${changes.map(newCell).join('')}</row>` }];
  }
  return changes.map((change) => {
    const old = cells.find(({ column }) => column === change.column);
    if (old) {
      const style = /\ss="[^"]*"/.exec(` ${old.tag.attributes}`)?.[0] ?? '';
      const text = cellElement(toRef(change.column, change.row), style, dates.stored(old.tag, change.value));
      return { start: old.start, end: old.end, text };
    }
    const at = cells.find(({ column }) => column > change.column)?.start ?? contentEnd;
    return { start: at, end: at, text: newCell(change) };
  });
}

/** Gives the new text, and what the changed cells held before, by reference. */
export function changeCells(
  xml: string,
  changes: readonly CellChange[],
  sharedStrings: readonly string[],
  dates: DateCells,
): { xml: string; before: Map<string, CellValue> } {
  // The last change of a cell counts.
  const latest = new Map(changes.map((change) => [toRef(change.column, change.row), change]));
  const byRow = Map.groupBy(
    [...latest.values()].toSorted((one, other) => one.row - other.row || one.column - other.column),
    ({ row }) => row,
  );
  const { data, rows, shared } = mapSheet(xml, new Set(byRow.keys()));
  keepSharedFormulas(shared, new Set(latest.keys()));

  const places = new Map(rows.map((place) => [place.row, place]));
  const before = new Map<string, CellValue>();
  const splices: Splice[] = [];
  let next = 0;
  for (const [row, changed] of byRow) {
    const place = places.get(row);
    if (place) {
      for (const { column, tag, content } of place.cells) {
        const { value = null } = readCell({ ...tag, content }, sharedStrings) ?? {};
        before.set(toRef(column, row), dates.shown(tag, value));
      }
      splices.push(...rowSplices(place, changed, dates));
      continue;
    }
    while ((rows[next]?.row ?? Infinity) <= row) next++;
    const at = data.isEmpty ? data.start : (rows[next]?.start ?? data.end);
    splices.push({ start: at, end: at, text: `<row r="${row}">${changed.map(newCell).join('')}</row>` });
  }
  if (data.isEmpty) {
    const written = splices.map(({ text }) => text).join('');
    return { xml: spliced(xml, [{ ...data, text: `<sheetData>${written}</sheetData>` }]), before };
  }
  return { xml: spliced(xml, splices), before };
}

function spliced(xml: string, splices: readonly Splice[]): string {
  const pieces: string[] = [];
  let from = 0;
  // Sorting keeps the order of those that go into the same place.
  for (const { start, end, text } of splices.toSorted((one, other) => one.start - other.start)) {
    pieces.push(xml.slice(from, start), text);
    from = end;
  }
  return pieces.join('') + xml.slice(from);
}
