// Reads facts out of a table: its cells, and the totals, extremes and changes of its columns.
import { roundTo, sum } from '../../../../shared/basics/numbers.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { westernDigits } from '../../../../shared/language/arabic.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import { isTotalRow, withDecimalPoint } from '../../../abilities/documents/workbook/amounts.ts';
import { renumber } from './fact-lists.ts';
import { formatPlain, numbersIn } from './numbers.ts';
import { clean, cut, FACT_TEXT_MAX } from './one-line.ts';
import { isPeriod } from './periods.ts';

export type Cell = string | number | null;

export interface TableOptions {
  title?: string;
  /** How many rows are read cell by cell. The rest only counts in totals. */
  maxRows?: number;
}

const MAX_ROWS = 24;
/** A column with fewer numbers than this share of its cells is no column of numbers. */
const MIN_NUMERIC_SHARE = 0.6;
const NUMBER_CELL = /^[-−]?[$€£¥]?\s*[\d.,]+\s*%?\s*[kmbt]?$/i;

const isBlank = (cell: Cell | undefined) => cell === null || cell === undefined || String(cell).trim() === '';

/** Words, dates and amounts in brackets are no numbers. */
function cellNumber(cell: Cell | undefined): number | null {
  if (typeof cell !== 'string') return isFiniteNumber(cell) ? cell : null;
  const text = westernDigits(cell.trim());
  if (!NUMBER_CELL.test(text)) return null;
  return numbersIn(withDecimalPoint(text.replace(/[$€£¥%\s]/g, '')))[0] ?? null;
}

interface Column {
  header: string;
  unit: '%' | '';
  /** One for each row, in order. */
  numbers: (number | null)[];
  /** Whether a row only sums up the others. */
  isTotal: (row: number) => boolean;
  labelOf: (row: number) => string;
}

interface Entry {
  row: number;
  number: number;
}

/** The header gives way where both do not fit on one line. */
function labelled(header: string, value: string): string {
  return `${cut(header, Math.max(0, FACT_TEXT_MAX - value.length - 2))}: ${value}`;
}

function computedFacts({ header, unit, numbers, isTotal, labelOf }: Column): Fact[] {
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
  if (unit !== '%') {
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
  const follows = entries.every(({ row }) => isPeriod(labelOf(row)));
  if (follows && first.number !== 0) {
    const change = roundTo(((last.number - first.number) / Math.abs(first.number)) * 100, 2);
    const signed = `${change > 0 ? '+' : ''}${formatPlain(change)}%`;
    const text = labelled(`${header} change, ${labelOf(first.row)} to ${labelOf(last.row)}`, signed);
    facts.push(fact('-', text, change, { unit: '%', tags: ['summary'] }));
  }
  return facts;
}

function cellFacts({ header, unit, numbers, labelOf }: Column, maxRows: number): Fact[] {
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
        tags: [`series:${header}`],
      },
    ];
  });
}

/** The first row names the columns, and the first column the rows. */
export function factsFromTable(
  table: readonly (readonly Cell[])[],
  { title, maxRows = MAX_ROWS }: TableOptions = {},
): Fact[] {
  const [names, ...rows] = table.filter((row) => !row.every(isBlank));
  if (!names || rows.length === 0) return [];
  const headers = names.map((name, at) => clean(name) || `Column ${at + 1}`);
  const labelOf = (row: number) => clean(rows[row]?.[0]) || '-';
  const isTotal = (row: number) => isTotalRow(rows[row] ?? []);
  const columns = headers.slice(1).map((header, at): Column => {
    const numbers = rows.map((row) => cellNumber(row[at + 1]));
    const unit = String(rows[0]?.[at + 1]).includes('%') ? '%' : '';
    return { header, unit, numbers, isTotal, labelOf };
  });
  const enough = Math.max(1, MIN_NUMERIC_SHARE * rows.length);
  const numeric = columns.filter(
    ({ numbers }) => numbers.filter((number) => number !== null).length >= enough,
  );

  const named = numeric.length > 0 ? numeric.map(({ header }) => header) : headers;
  const meta = (text: string): Fact => ({ id: '', entity: '-', kind: 'meta', text });
  return renumber([
    ...(title ? [meta(clean(title))] : []),
    meta(`Table: ${rows.length} rows of ${named.join(', ')}`),
    ...numeric.flatMap((column) => [...cellFacts(column, maxRows), ...computedFacts(column)]),
  ]);
}
