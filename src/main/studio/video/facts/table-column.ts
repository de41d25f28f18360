// A column of a table whose cells hold numbers.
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
}

/** Names of shares and averages, which add up to nothing: "marks out of 10", "litres per day". */
const RATIO = /\b(?:out of|per|each|average)\b|متوسط|معدل|لكل/i;

export const addsUp = ({ header, unit }: Pick<Column, 'header' | 'unit'>) =>
  unit !== '%' && !RATIO.test(header);

/** The header gives way where both do not fit on one line. */
export function labelled(header: string, value: string): string {
  return `${cut(header, Math.max(0, FACT_TEXT_MAX - value.length - 2))}: ${value}`;
}
