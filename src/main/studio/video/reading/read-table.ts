// Reads a table file into facts.
import { basename } from 'node:path';
import { Slot } from '../../../../shared/basics/slot.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import { factsFromTable, type Cell } from '../facts/from-table.ts';

export interface TableToRead {
  file: string;
  title: string;
}

export interface TableRows {
  rows: readonly (readonly Cell[])[];
  /** The name of a workbook's first sheet. */
  sheet?: string;
}

/**
 * The rows of a .csv or .tsv file, or of a workbook's first sheet. Tables are read in the worker `video-facts`, so it is
 * filled there.
 */
export const tableReader = new Slot<(file: string) => TableRows | Promise<TableRows>>('tableReader');

export async function readTable({ file, title }: TableToRead): Promise<Fact[]> {
  const read = tableReader.current;
  if (!read) throw new Error(`${basename(file)} is a table, and tables cannot be read yet`);
  const { rows, sheet } = await read(file);
  return factsFromTable(rows, { title: sheet ? `${title} (${sheet})` : title });
}
