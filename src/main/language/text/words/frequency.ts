// How often English words are used. Every function takes the word exactly as given: pass a normalised one.
import { readFileSync } from 'node:fs';
import { logger } from '../../../core/log/logger.ts';
import { eachLine, SlicedLoad, type Slices } from './sliced-load.ts';
import { wordFilePath } from './word-files.ts';

export interface FrequencyTable {
  /** Most frequent first, so a word's position is its rank. */
  words: string[];
  counts: number[];
  ids: Map<string, number>;
  total: number;
}

/** The rank of a word that the table does not list. */
export const UNRANKED = Number.MAX_SAFE_INTEGER;

const log = logger('frequency');

/** A line is a word, one space and its count. Any other line is skipped. */
function addLine(table: FrequencyTable, line: string): void {
  const space = line.indexOf(' ');
  const count = Number(line.slice(space + 1));
  if (space < 1 || !Number.isFinite(count) || count <= 0) return;
  const word = line.slice(0, space);
  table.ids.set(word, table.words.length);
  table.words.push(word);
  table.counts.push(count);
  table.total += count;
}

function* loadTable(): Slices<FrequencyTable | undefined> {
  const started = Date.now();
  const path = wordFilePath('frequency-en.txt');
  const table: FrequencyTable = { words: [], counts: [], ids: new Map(), total: 0 };
  try {
    yield* eachLine(readFileSync(path, 'utf8'), (line) => addLine(table, line));
    if (table.words.length === 0) throw new Error('the frequency list is empty');
  } catch (error) {
    log.error(`could not read ${path} — correction falls back to unranked:`, error);
    return undefined;
  }
  log.info(`${table.words.length} words loaded in ${Date.now() - started}ms`);
  return table;
}

const frequencyTable = new SlicedLoad(loadTable);

/** Loads the table on first use. Absent for good when the one attempt failed. */
export function frequencies(): FrequencyTable | undefined {
  return frequencyTable.now();
}

export function warmFrequencies(): Promise<FrequencyTable | undefined> {
  return frequencyTable.inSlices();
}

export function frequenciesLoaded(): boolean {
  return frequencyTable.current !== undefined;
}

export function frequencyRank(word: string): number {
  return frequencies()?.ids.get(word) ?? UNRANKED;
}

export function isFrequentWord(word: string): boolean {
  return frequencyRank(word) !== UNRANKED;
}

function wordCount(word: string): number {
  return frequencies()?.counts[frequencyRank(word)] ?? 0;
}

/** An unlisted word is taken to be ten times less likely with every letter. */
export function logProbability(word: string): number {
  const table = frequencies();
  if (!table) return -Infinity;
  const count = wordCount(word);
  return count > 0 ? Math.log(count / table.total) : Math.log(10 / table.total) - word.length * Math.LN10;
}
