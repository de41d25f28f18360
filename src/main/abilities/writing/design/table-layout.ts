// How wide the columns of a table are, and how small its type, so that all of it fits its page.
import { sum, widthOfRows } from '../../../../shared/basics/numbers.ts';
import { readAmount } from '../../../../shared/documents/amount.ts';
import { isCurrencySign } from '../../documents/workbook/currencies.ts';
import { textRoom, type Paper } from './paper.ts';

/** Of a letter's width in its size. One letter more than there are leaves room for bold ones. */
const LETTER = 0.6;
/** Whatever is longer may be broken, as a web address is, and a still longer one is. */
const LONGEST_WORD = { least: 16, whole: 40 };
/** A line may end at any blank but those that hold words together. */
const BETWEEN_WORDS = /(?:[^\S\u00A0\u202F]|[/-])+/u;
/** In letters. A box is as wide as two. */
const widthOf = (text: string) => text.replace(/[☐□]/g, '  ').length;
/** More than this gives a column no more room. */
const LONGEST_TEXT = 60;
/** Of the columns that are filled in by hand, in letters. What is printed beside them comes before more. */
const ROOM_TO_WRITE = 40;
/** Of a column of names to which more are added by hand, in points: 4 cm. */
const ROOM_FOR_NAME = 113;
/** Between two entries of a row, in letters. */
const BETWEEN_ENTRIES = 20;
/** The longest unit that a column of figures may have, such as "USD". */
const LONGEST_UNIT = 4;

export interface TableLayout {
  /** In points. */
  type: number;
  /** On each side of a cell, in points. */
  padding: number;
  /** Each column's part of the whole width. */
  shares: number[];
}

export const USUAL_PADDING = 8;
/** In points. The room in a cell grows with larger letters. */
const USUAL_TYPE = 14;

/** Tried in turn. The last one holds however wide the table is. */
const STEPS = [
  { smaller: 0, padding: USUAL_PADDING },
  { smaller: 1, padding: 5 },
  { smaller: 1, padding: 3 },
  { smaller: 2.2, padding: 3 },
  { smaller: 3.4, padding: 2 },
];
/** Past this step, a table is better off on a page turned to its side. */
const LAST_UPRIGHT_STEP = 2;

/** "EUR 40" is one, and "WE 4" the name of a flat. */
function isFigure(text: string): boolean {
  const amount = readAmount(text);
  const [before] = /^\p{L}+(?=\s*\d)/u.exec(text.trim()) ?? [];
  return (
    amount !== null && amount.unit.length <= LONGEST_UNIT && (before === undefined || isCurrencySign(before))
  );
}

/** By column. Blank cells do not speak against a column, but cannot make it numeric. */
export function numericColumns(rows: readonly (readonly string[])[], columns: number): boolean[] {
  return Array.from({ length: columns }, (_, column) => {
    const filled = rows.map((row) => row[column] ?? '').filter((cell) => cell.trim());
    return filled.length > 0 && filled.every(isFigure);
  });
}

/**
 * How many columns make up one entry, where a table has several beside each other: "Sum | Result | Sum | Result" has two. 0 where
 * each row is one.
 */
function columnsOfEntry(names: readonly string[]): number {
  const width = names.findIndex((name, at) => at > 1 && name.trim() && name === names[0]);
  const isRepeated = width > 1 && names.length % width === 0;
  return isRepeated && names.every((name, at) => name === names[at % width]) ? width : 0;
}

/** Numbers line up at the right, but for those that would then stand beside the next entry of their row. `texts` begin with the header. */
export function numbersAtRight([names = [], ...rows]: readonly (readonly string[])[]): boolean[] {
  return columnsOfEntry(names) > 0 ? names.map(() => false) : numericColumns(rows, names.length);
}

/** In letters. */
export interface Column {
  least: number;
  /** With which no word is broken. */
  whole: number;
  wanted: number;
  /** With which its name stands in one line too. */
  named: number;
  /** Its least width in points, for whoever writes in it. */
  byHand: number;
}

const leastWidth = ({ least, byHand }: Column, type: number, padding: number) =>
  Math.max(least * LETTER * type + 2 * padding, byHand);

function columnsOf(rows: readonly (readonly string[])[]): Column[] {
  const count = Math.max(1, widthOfRows(rows));
  const numeric = numericColumns(rows.slice(1), count);
  const ofEntry = columnsOfEntry(rows[0] ?? []);
  const texts = Array.from({ length: count }, (_, column) => rows.map((row) => row[column] ?? ''));
  const isToWriteIn = texts.map((cells) => cells.length > 1 && cells.slice(1).every((cell) => !cell.trim()));
  const toWriteIn = isToWriteIn.filter(Boolean).length;
  const names = isToFillIn(rows)
    ? texts.findIndex((cells, column) => !isToWriteIn[column] && !numeric[column])
    : -1;
  return texts.map((cells, column) => {
    // Figures are never broken, but what stands above them is.
    const words = cells.flatMap((cell, row) =>
      numeric[column] && row > 0 ? cell.split('\n') : cell.split(BETWEEN_WORDS),
    );
    const longest = (texts: readonly string[], most: number) =>
      Math.min(most, Math.max(2, ...texts.map(widthOf)));
    const least = longest(words, LONGEST_WORD.least) + 1;
    const whole = longest(words, LONGEST_WORD.whole);
    if (isToWriteIn[column]) {
      const wanted = Math.max(whole, ROOM_TO_WRITE / toWriteIn);
      return { least, whole, wanted, named: wanted, byHand: 0 };
    }
    const isLastOfEntry = ofEntry > 0 && (column + 1) % ofEntry === 0;
    const [name = 0, ...below] = cells.map((cell) => longest(cell.split('\n'), LONGEST_TEXT));
    const more = isLastOfEntry ? BETWEEN_ENTRIES : 0;
    // The widest letters need more than was reckoned, where there is room.
    const wanted = Math.max(least + 1, ...(below.length > 0 ? below : [name])) + more;
    const byHand = column === names && !cells.at(-1)?.trim() ? ROOM_FOR_NAME : 0;
    return { least, whole, wanted, named: Math.max(wanted, name + more), byHand };
  });
}

/** The first step at which the table's longest words fit into a width. */
function stepFor(columns: readonly Column[], width: number, type: number): number {
  const needed = ({ smaller, padding }: (typeof STEPS)[number]) =>
    sum(columns.map((column) => leastWidth(column, type - smaller, padding)));
  const step = STEPS.findIndex((each) => needed(each) <= width);
  return step === -1 ? STEPS.length - 1 : step;
}

/** `rows` are plain texts, the header first. */
export function needsLandscape(
  rows: readonly (readonly string[])[],
  type: number,
  paper: Paper = 'A4',
): boolean {
  const { width } = textRoom({ paper, landscape: false });
  return stepFor(columnsOf(rows), width, type) > LAST_UPRIGHT_STEP;
}

/** Of tables with equally many columns, each as wide as the widest in its place. */
export function sharedColumns(tables: readonly (readonly (readonly string[])[])[]): Column[][] {
  const own = tables.map(columnsOf);
  const shared = new Map<number, Column[]>();
  for (const columns of own) {
    const before = shared.get(columns.length) ?? columns;
    const widest = columns.map(({ least, whole, wanted, named, byHand }, at) => ({
      least: Math.max(least, before[at]?.least ?? 0),
      whole: Math.max(whole, before[at]?.whole ?? 0),
      wanted: Math.max(wanted, before[at]?.wanted ?? 0),
      named: Math.max(named, before[at]?.named ?? 0),
      byHand: Math.max(byHand, before[at]?.byHand ?? 0),
    }));
    shared.set(columns.length, widest);
  }
  return own.map((columns) => shared.get(columns.length) ?? columns);
}

/** Where there is too little for all, those that want least get it, so that the fewest columns have lines that go on in a second one. */
function sharedOut(spare: number, wishes: readonly number[]): number[] {
  const wish = sum(wishes);
  if (wish <= spare) return [...wishes];
  const isModest = (wanted: number) => wanted > 0 && wanted <= spare / wishes.filter(Boolean).length;
  if (!wishes.some(isModest)) return wishes.map((wanted) => (spare * wanted) / wish);
  const modest = wishes.map((wanted) => (isModest(wanted) ? wanted : 0));
  const others = sharedOut(
    spare - sum(modest),
    wishes.map((wanted, at) => wanted - (modest[at] ?? 0)),
  );
  return modest.map((points, at) => points + (others[at] ?? 0));
}

/** What columns get in turn, while there is room: their words whole, their cells in one line, then their names, and both in a wide font. */
const TURNS = [
  { letters: 'whole', width: 0.56 },
  { letters: 'wanted', width: 0.52 },
  { letters: 'named', width: 0.56 },
  { letters: 'wanted', width: LETTER },
  { letters: 'named', width: LETTER },
] as const;

/** `shared` are the columns that line up with those of other tables. They do not where that took very small letters. */
export function layOutTable(
  rows: readonly (readonly string[])[],
  width: number,
  type: number,
  shared?: readonly Column[],
): TableLayout {
  const isShared = shared && stepFor(shared, width, type) <= LAST_UPRIGHT_STEP;
  const columns = isShared ? shared : columnsOf(rows);
  const { smaller, padding: usual } = STEPS[stepFor(columns, width, type)] ?? { smaller: 0, padding: 0 };
  const size = type - smaller;
  const padding = usual * Math.max(1, size / USUAL_TYPE);
  let widths = columns.map((column) => leastWidth(column, size, padding));
  for (const turn of TURNS) {
    const wishes = columns.map((column, at) =>
      Math.max(0, column[turn.letters] * turn.width * size + 2 * padding - (widths[at] ?? 0)),
    );
    const added = sharedOut(Math.max(0, width - sum(widths)), wishes);
    widths = widths.map((points, at) => points + (added[at] ?? 0));
  }
  const total = sum(widths);
  return { type: size, padding, shares: widths.map((points) => points / total) };
}

/** Lines to write on above nothing but names are no heads of columns. */
export const isBlank = (text: string) => !/[\p{L}\p{N}]/u.test(text);

/** A box alone in its cell is ticked by hand. */
export const isBox = (text: string) => /^\s*(?:[☐□]|\[ ?\])\s*$/.test(text);

/** Then its boxes are drawn, as large as their rows. Beside cells with several, or with words, all are signs of the text. */
export const hasLoneBoxes = (texts: readonly (readonly string[])[]) =>
  texts.flat().every((text) => isBox(text) || !/[☐□]/.test(text));

/** A column or a row with nothing in it, or with boxes to tick, waits for a pen. `texts` begin with the header. */
export function isToFillIn([head = [], ...below]: readonly (readonly string[])[]): boolean {
  const rows = below.length > 0 ? below : [head];
  const width = widthOfRows(rows);
  const isEmpty = (cells: readonly string[]) =>
    cells.length > 0 && cells.every((cell) => !cell.trim() || isBox(cell));
  const columns = Array.from({ length: width }, (_, column) => rows.map((row) => row[column] ?? ''));
  return rows.some(isEmpty) || columns.some(isEmpty);
}
