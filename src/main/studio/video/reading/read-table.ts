// Reads a table file into facts.
import { readFile } from 'node:fs/promises';
import { extname } from 'node:path';
import type { Fact } from '../../../../shared/video/fact.ts';
import type { CellValue } from '../../../abilities/documents/workbook/cells.ts';
import { parseCsv } from '../../../abilities/documents/workbook/csv.ts';
import { readWorkbook, type Grid } from '../../../abilities/documents/workbook/read.ts';
import { factsFromTable, type Cell } from '../facts/from-table.ts';

export interface TableToRead {
  file: string;
  title: string;
}

const SEPARATORS = new Map([
  ['.csv', ','],
  ['.tsv', '\t'],
]);

/** The rows of a .csv or .tsv file, or of a workbook's first sheet. */
async function rowsOf(file: string): Promise<{ rows: Grid; sheet?: string }> {
  const bytes = await readFile(file);
  const separator = SEPARATORS.get(extname(file).toLowerCase());
  if (separator) return { rows: parseCsv(bytes.toString(), separator) };
  const { sheet } = readWorkbook(bytes);
  return { rows: sheet.rows, sheet: sheet.name };
}

const asCell = (value: CellValue | undefined): Cell =>
  typeof value === 'boolean' ? String(value) : (value ?? null);

export async function readTable({ file, title }: TableToRead): Promise<Fact[]> {
  const { rows, sheet } = await rowsOf(file);
  // A far-off cell leaves holes in its row.
  const cells = rows.map((row) => Array.from(row, asCell));
  return factsFromTable(cells, { title: sheet ? `${title} (${sheet})` : title });
}
