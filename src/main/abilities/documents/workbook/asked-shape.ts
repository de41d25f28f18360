// Rows, columns and sheets that a model wants to come or go, before the cells are written. sheet.edit and office.excel ask for
// them with the same arguments.
import { isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { str } from '../../../agent/tools/arguments.ts';
import type { SheetToAdd } from './moving/copy-sheet.ts';
import type { SheetShape } from './edit.ts';
import type { LineChange } from './moving/moved-references.ts';
import { columnLetters, columnNumber, parseRange } from './references.ts';
import { sortNote, type SortOrder } from './moving/sorted-rows.ts';

const MOST_LINES = 1000;
const LINES = {
  insertRows: { axis: 'row' },
  deleteRows: { axis: 'row', isRemoval: true },
  insertColumns: { axis: 'column' },
  deleteColumns: { axis: 'column', isRemoval: true },
} as const;

/** "13" or "13:15" of rows, and "F" or "F:H" of columns. Throws for what is neither. */
function linesIn(args: UnknownRecord): LineChange[] {
  return Object.entries(LINES).flatMap(([name, kind]): LineChange[] => {
    const written = str(args[name]).trim();
    if (!written) return [];
    const isRow = kind.axis === 'row';
    const form = isRow ? /^(\d{1,7})(?::(\d{1,7}))?$/ : /^([A-Z]{1,3})(?::([A-Z]{1,3}))?$/i;
    const [, from = '', to = from] = form.exec(written) ?? [];
    const [first, last] = [from, to].map((line) => (isRow ? Number(line) : columnNumber(line)));
    const count = Number(last) - Number(first) + 1;
    if (first && count > 0 && count <= MOST_LINES) return [{ ...kind, first, count }];
    const example = isRow
      ? 'a row such as "13", or some such as "13:15"'
      : 'a column such as "F", or some such as "F:H"';
    throw new Error(`"${name}" is ${example}, at most ${MOST_LINES}`);
  });
}

/** "rows 5 to 6", as the model named them. */
function named({ axis, first, count }: LineChange): string {
  const nameOf = (line: number) => (axis === 'row' ? String(line) : columnLetters(line));
  return count === 1
    ? `${axis} ${nameOf(first)}`
    : `${axis}s ${nameOf(first)} to ${nameOf(first + count - 1)}`;
}

function whatMoved(lines: readonly LineChange[]): string[] {
  return lines.map((change) => {
    const way = { row: ['up', 'down'], column: ['left', 'right'] }[change.axis][change.isRemoval ? 0 : 1];
    const place = change.isRemoval ? 'behind' : 'there and behind';
    return `${change.isRemoval ? 'Took out' : 'Put in'} ${named(change)}. What stood ${place} moved ${way} by ${change.count}, and all formulas follow it.`;
  });
}

function newSheetIn(args: UnknownRecord): SheetToAdd | undefined {
  const [name, like] = [str(args.newSheet).trim(), str(args.like).trim()];
  if (like && !name) throw new Error('"like" goes with "newSheet", the name of the sheet to add');
  if (name && str(args.sheet).trim())
    throw new Error(
      'the cells are those of "newSheet", so leave "sheet" out; "like" names the sheet to copy',
    );
  return name ? { name, ...(like && { like }) } : undefined;
}

function sortIn({ sort }: UnknownRecord): SortOrder | undefined {
  if (sort == null || sort === '') return undefined;
  const { range, by } = isRecord(sort) ? sort : {};
  const area = parseRange(str(range).replaceAll('$', ''));
  const columns = str(by)
    .split(',')
    .map((each) => /^([A-Z]{1,3})(?:\s+(asc|desc)\w*)?$/i.exec(each.trim()));
  if (!area || columns.includes(null))
    throw new Error(
      '"sort" is { "range": "A5:G10", "by": "D" }: the rows without their heading and totals, and the column to sort by, such as "D" or "D desc"',
    );
  return {
    range: area,
    by: columns.map((found) => ({
      column: columnNumber(found?.[1] ?? ''),
      isDescending: /^desc/i.test(found?.[2] ?? ''),
    })),
  };
}

/** Throws for what cannot be meant. */
export function shapeIn(args: UnknownRecord): Required<Pick<SheetShape, 'lines'>> & SheetShape {
  return { lines: linesIn(args), newSheet: newSheetIn(args), sort: sortIn(args) };
}

/** What has changed besides the cells, a sentence each. */
export function shapeNotes({ lines = [], newSheet, sort }: SheetShape): string[] {
  const like = newSheet?.like ? ` like "${newSheet.like}"` : '';
  return [
    ...(newSheet ? [`Added the sheet "${newSheet.name}"${like}.`] : []),
    ...whatMoved(lines),
    ...(sort ? [sortNote(sort)] : []),
  ];
}
