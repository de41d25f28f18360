// Reads facts out of a table: its cells, and the totals, extremes and changes of its columns.
import { roundTo, sum } from '../../../../shared/basics/numbers.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { lowerFirst, splitWords } from '../../../../shared/text/strings.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import { isTotalRow } from '../../../abilities/documents/workbook/list-header.ts';
import { namedUnit } from '../checks/counting.ts';
import { renumber } from './fact-lists.ts';
import { formatPlain, numbersIn } from './numbers.ts';
import { clean, shortLines } from './one-line.ts';
import { isPeriod } from '../../../../shared/times/periods.ts';
import { addsUp, areYears, type Cell, type Column, isBlank, isTime, labelled } from './table-column.ts';
import { comparedRows, countedWords, sumsOfColumns } from './table-counts.ts';

export interface TableOptions {
  title?: string;
  /** How many rows are read cell by cell. The rest only counts in totals. */
  maxRows?: number;
}

const MAX_ROWS = 24;
/** A column with fewer numbers than this share of its cells is no column of numbers. */
const MIN_NUMERIC_SHARE = 0.6;
const NUMBER_CELL = /^[-−]?[$€£¥]?\s*[\d.,]+\s*%?\s*[kmbt]?$/i;

/** "1,75" and "1.234,56". */
const DECIMAL_COMMA = /^([^\d]*[\d.]+),(\d{1,2}|\d{4,})(?![\d,])/;

/** The amount with a decimal point, and without the marks that group its digits. */
function withDecimalPoint(amount: string): string {
  return amount
    .replace(DECIMAL_COMMA, (_, whole: string, part: string) => `${whole.replaceAll('.', '')}.${part}`)
    .replaceAll(',', '');
}

/** Words, dates and amounts in brackets are no numbers. */
function cellNumber(cell: Cell | undefined): number | null {
  if (typeof cell !== 'string') return isFiniteNumber(cell) ? cell : null;
  const text = westernDigits(cell.trim());
  if (!NUMBER_CELL.test(text)) return null;
  return numbersIn(withDecimalPoint(text.replace(/[$€£¥%\s]/g, '')))[0] ?? null;
}

/** A sign may stand in the first row only, but two signs, or percentages among amounts, are different units. */
function areMixed(labels: readonly string[], cells: readonly (Cell | undefined)[]): boolean {
  const filled = cells.filter((cell) => cellNumber(cell) !== null).map(String);
  const signs = new Set(filled.flatMap((cell) => /[$€£¥%]/.exec(cell)?.[0] ?? []));
  const isPartlyShare = signs.has('%') && !filled.every((cell) => cell.includes('%'));
  return isPartlyShare || signs.size > 1 || new Set(labels.map(namedUnit)).size > 1;
}

interface Entry {
  row: number;
  number: number;
}

const signed = (change: number) => `${change > 0 ? '+' : ''}${formatPlain(change)}`;
const signedPercent = (change: number) => `${signed(change)}%`;

function computedFacts(column: Column): Fact[] {
  const { header, unit, numbers, isTotal, labelOf, isMixed, isSum } = column;
  if (isMixed) return [];
  const entries = numbers.flatMap((number, row): Entry[] =>
    number === null || isTotal(row) ? [] : [{ row, number }],
  );
  const [first, ...others] = entries;
  const last = entries.at(-1);
  if (!first || !last || others.length === 0) return [];

  const fact = (entity: string, text: string, value: number, more: Partial<Fact> = {}): Fact => ({
    id: '',
    entity,
    kind: 'num',
    text,
    value,
    ...more,
    tags: ['computed', `series:${header}`, ...(more.tags ?? [])],
  });
  const pick = (isBetter: (number: number, best: number) => boolean) =>
    others.reduce((best, entry) => (isBetter(entry.number, best.number) ? entry : best), first);
  const extreme = (name: string, { row, number }: Entry) =>
    fact(labelOf(row), labelled(`${name} ${header}`, `${formatPlain(number)}${unit}`), number);

  const facts: Fact[] = [];
  // Such as the evenings that took place, of all that were planned.
  const hasGaps = numbers.some((number, row) => number === null && !isTotal(row));
  if (hasGaps) facts.push(fact('-', labelled(`Rows with ${header}`, String(entries.length)), entries.length));
  if (addsUp(column)) {
    const total = roundTo(sum(entries.map(({ number }) => number)), 2);
    facts.push(fact('-', labelled(`Total ${header}`, formatPlain(total)), total));
  }
  facts.push(
    extreme(
      'Highest',
      pick((number, best) => number > best),
    ),
    extreme(
      'Lowest',
      pick((number, best) => number < best),
    ),
  );
  if (first.number !== 0 && !isSum) {
    const change = roundTo(((last.number - first.number) / Math.abs(first.number)) * 100, 2);
    const text = labelled(`${header} change first to last row`, signedPercent(change));
    const onlyIf = 'the rows follow each other in time';
    facts.push(fact('-', text, change, { unit: '%', onlyIf, tags: ['summary'] }));
  }
  return facts;
}

/** The largest is the first. Equal ones share their place. */
function placeAmong(numbers: readonly (number | null)[], number: number): number {
  return 1 + numbers.filter((other) => other !== null && other > number).length;
}

function cellFacts({ header, unit, numbers, isTotal, labelOf, isMixed }: Column, maxRows: number): Fact[] {
  const ranked = numbers.filter((_, row) => !isTotal(row));
  return numbers.slice(0, maxRows).flatMap((number, row): Fact[] => {
    if (number === null) return [];
    return [
      {
        id: '',
        entity: labelOf(row),
        kind: 'num',
        text: labelled(header, `${formatPlain(number)}${unit}`),
        value: number,
        ...(unit && { unit }),
        ...(!isTotal(row) && !isMixed && { place: placeAmong(ranked, number) }),
        tags: [`series:${header}`],
      },
    ];
  });
}

/** What a row says in words, such as who or what its numbers are about. */
function wordFacts(header: string, cells: readonly (Cell | undefined)[], labelOf: Column['labelOf']): Fact[] {
  return cells.flatMap((cell, row) =>
    isBlank(cell) || !/[\p{L}\p{N}]/u.test(String(cell))
      ? []
      : shortLines(`${header}: ${clean(cell)}`).map((text): Fact => ({
          id: '',
          entity: labelOf(row),
          kind: 'claim',
          text,
        })),
  );
}

/** How one column of numbers differs from an earlier one, in all and in each row. */
function changeFacts(from: Column, to: Column, maxRows: number): Fact[] {
  const between = `Change, ${from.header} to ${to.header}`;
  const fact = (entity: string, name: string, before: number, after: number, tags: string[] = []): Fact[] => {
    if (before === 0) return [];
    const difference = roundTo(after - before, 2);
    const change = roundTo((difference / Math.abs(before)) * 100, 2);
    const share = signedPercent(change);
    // Among other units, a cell may be a percentage itself.
    const text = labelled(name, from.isMixed ? share : `${signed(difference)} (${share})`);
    return [{ id: '', entity, kind: 'num', text, value: change, unit: '%', tags: ['computed', ...tags] }];
  };
  const pairs = from.numbers.flatMap((before, row) => {
    const after = to.numbers[row] ?? null;
    return before === null || after === null || from.isTotal(row) ? [] : [{ row, before, after }];
  });
  const inRows = pairs
    .slice(0, maxRows)
    .flatMap(({ row, before, after }) => fact(from.labelOf(row), between, before, after));
  if (pairs.length < 2 || from.isMixed || to.isMixed) return inRows;
  const inAll = (side: 'before' | 'after') => sum(pairs.map((pair) => pair[side]));
  const isWholePeriod = pairs.every(({ row }) => isPeriod(from.labelOf(row)));
  const total = fact(
    '-',
    `Total ${lowerFirst(between)}`,
    inAll('before'),
    inAll('after'),
    isWholePeriod ? ['summary'] : [],
  );
  return [...inRows, ...total];
}

/** Columns that follow each other in time, such as two years, are compared: the last with the one before it. */
function comparedColumns(columns: readonly Column[], maxRows: number): Fact[] {
  const follows = (column: Column) => isTime(column) || columns.some((other) => areYears(column, other));
  const [before, last] = columns.filter((column) => column.unit !== '%' && follows(column)).slice(-2);
  return before && last ? changeFacts(before, last, maxRows) : [];
}

/** The only cell of a row that is filled, where that holds words. */
function loneText(row: readonly Cell[]): string | null {
  const [only, ...others] = row.filter((cell) => !isBlank(cell));
  return others.length === 0 && typeof only === 'string' && cellNumber(only) === null ? clean(only) : null;
}

/** A column of numbers may be the only one with a name. */
const isHeading = (row: readonly Cell[], below: readonly Cell[] = []) =>
  row.some((cell, at) => !isBlank(cell) && cellNumber(below[at]) !== null);

/** A lone word may still be the label of a row without numbers. */
const NOTE_WORDS = 3;

/** What stands above and below the table in words, such as its title and its unit, is none of its rows. */
function withoutNotes(table: readonly (readonly Cell[])[]): { rows: (readonly Cell[])[]; notes: string[] } {
  const rows = table.filter((row) => !row.every(isBlank));
  const isWide = rows.some((row) => row.filter((cell) => !isBlank(cell)).length > 1);
  if (!isWide) return { rows, notes: [] };
  const from = rows.findIndex((row, at) => loneText(row) === null || isHeading(row, rows[at + 1]));
  const to = rows.findLastIndex((row) => splitWords(loneText(row) ?? '').length < NOTE_WORDS) + 1;
  const notes = [...rows.slice(0, from), ...rows.slice(to)].flatMap((row) => loneText(row) ?? []);
  return { rows: rows.slice(from, to), notes };
}

/** The first row names the columns, and the first column the rows. */
export function factsFromTable(
  table: readonly (readonly Cell[])[],
  { title, maxRows = MAX_ROWS }: TableOptions = {},
): Fact[] {
  const { rows: all, notes } = withoutNotes(table);
  const [names, ...rows] = all;
  if (!names || rows.length === 0) return [];
  const headers = names.map((name, at) => clean(name) || `Column ${at + 1}`);
  const labelOf = (row: number) => clean(rows[row]?.[0]) || '-';
  const isTotal = (row: number) => isTotalRow(rows[row] ?? []);
  const columns = headers.slice(1).map((header, at): Column => {
    const numbers = rows.map((row) => cellNumber(row[at + 1]));
    const unit = String(rows[0]?.[at + 1]).includes('%') ? '%' : '';
    const parts = rows.flatMap((row, index) => (isTotal(index) ? [] : [row]));
    const isMixed = areMixed(
      parts.map(([label]) => clean(label)),
      parts.map((row) => row[at + 1]),
    );
    const sign = /[$€£¥]/.exec(parts.map((row) => row[at + 1]).join(' '))?.[0];
    return { header, unit, measure: sign ?? namedUnit(header), numbers, isTotal, labelOf, isMixed };
  });
  const enough = Math.max(1, MIN_NUMERIC_SHARE * rows.length);
  const numeric = columns.filter(
    ({ numbers }) => numbers.filter((number) => number !== null).length >= enough,
  );

  const sums = sumsOfColumns(numeric);

  const named = numeric.length > 0 ? numeric.map(({ header }) => header) : headers;
  const meta = (text: string): Fact => ({ id: '', entity: '-', kind: 'meta', text });
  return renumber([
    ...(title ? [meta(clean(title))] : []),
    meta(`Table: ${rows.length} rows of ${named.join(', ')}`),
    ...notes.flatMap((note) => shortLines(note)).map(meta),
    ...[...numeric, ...sums].flatMap((column) => [...cellFacts(column, maxRows), ...computedFacts(column)]),
    ...comparedColumns(numeric, maxRows),
    ...comparedRows(numeric),
    ...headers.flatMap((header, at) => {
      const column = columns[at - 1];
      const numbers = column && numeric.includes(column) ? column.numbers : null;
      const cells = rows.map((row, index) => (isFiniteNumber(numbers?.[index]) ? null : row[at]));
      const said = column ? wordFacts(header, cells.slice(0, maxRows), labelOf) : [];
      const options = { isTotal, most: maxRows };
      return [...said, ...(numbers ? [] : countedWords(header, cells, [...numeric, ...sums], options))];
    }),
  ]);
}
