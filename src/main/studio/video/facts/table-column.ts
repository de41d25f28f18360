// A column of a table whose cells hold numbers.
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { isPeriod } from '../../../../shared/times/periods.ts';
import { cut, FACT_TEXT_MAX } from './one-line.ts';

export type Cell = string | number | null;

export const isBlank = (cell: Cell | undefined) =>
  cell === null || cell === undefined || String(cell).trim() === '';

export interface Column {
  header: string;
  unit: '%' | '';
  /** What its numbers are measured in, as its heading or its cells say: "km", "£", or nothing. */
  measure: string;
  /** One for each row, in order. */
  numbers: (number | null)[];
  /** Whether a row only sums up the others. */
  isTotal: (row: number) => boolean;
  labelOf: (row: number) => string;
  /** Whether its rows are measured in different units, so that nothing follows from all of them together. */
  isMixed: boolean;
  /** It adds up other columns, row by row. */
  isSum?: true;
}

/** Names of shares and averages, which add up to nothing: "marks out of 10", "litres per day". */
const RATIO = /\b(?:out of|per|each|average)\b|متوسط|معدل|لكل/i;

export const addsUp = ({ header, unit }: Pick<Column, 'header' | 'unit'>) =>
  unit !== '%' && !RATIO.test(header);

/** "2025 (kWh)", "Q1 (forecast)". */
export const isTime = ({ header }: Pick<Column, 'header'>) =>
  isPeriod(header.replace(/\([^)]*\)|\[[^\]]*\]/g, ' '));

const YEAR = /(?<!\d)(?:19|20)\d\d(?!\d)/;

const withoutYear = ({ header }: Pick<Column, 'header'>) => westernDigits(header).replace(YEAR, '');

/** "Sales 2025" and "Sales 2026" are compared, and not added up. */
export const areYears = (one: Pick<Column, 'header'>, other: Pick<Column, 'header'>) =>
  one.header !== other.header && withoutYear(one) === withoutYear(other);

/** The header gives way where both do not fit on one line. */
export function labelled(header: string, value: string): string {
  return `${cut(header, Math.max(0, FACT_TEXT_MAX - value.length - 2))}: ${value}`;
}
