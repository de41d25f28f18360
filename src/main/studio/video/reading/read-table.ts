// Reads a table file into facts.
import { readFile } from 'node:fs/promises';
import { extname } from 'node:path';
import type { Fact } from '../../../../shared/video/fact.ts';
import type { CellValue } from '../../../abilities/documents/workbook/cells.ts';
import { parseCsv } from '../../../abilities/documents/workbook/csv.ts';
import { readWorkbook, type Grid } from '../../../abilities/documents/workbook/read.ts';
import { decodeText } from '../../../core/files/text-encoding.ts';
import { factsFromTable } from '../facts/from-table.ts';
import type { Cell } from '../facts/table-column.ts';

export interface TableToRead {
  file: string;
  title: string;
}

/** The rows of a .csv or .tsv file, or of a workbook's first sheet. */
async function rowsOf(file: string): Promise<{ rows: Grid; sheet?: string }> {
  const bytes = await readFile(file);
  const extension = extname(file).toLowerCase();
  if (extension === '.csv' || extension === '.tsv')
    return { rows: parseCsv(decodeText(bytes), extension === '.tsv') };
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
