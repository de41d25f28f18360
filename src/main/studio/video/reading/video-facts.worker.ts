// Reads long texts and tables into facts, so that the main process stays free.
import { serveWorker } from '../../../core/workers/serve.ts';
import { readTable, type TableToRead } from './read-table.ts';
import { readText, type TextToRead } from './read-text.ts';

const api = {
  ready: (_: undefined) => true as const,
  readText: (input: TextToRead) => readText(input),
  readTable: (input: TableToRead) => readTable(input),
};

export type VideoFactsApi = typeof api;

serveWorker(api);
