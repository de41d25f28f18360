// How often English words are used. Every function takes the word exactly as given: pass a normalised one.
import { readFileSync } from 'node:fs';
import { fnv1a } from '../../../../shared/text/hash.ts';
import { logger } from '../../../core/log/logger.ts';
import { firstCell, nextCell } from './hash-cells.ts';
import { eachLine, SlicedLoad, type Slices } from './sliced-load.ts';
import { wordFilePath } from './word-files.ts';

/** The rank of a word that the table does not list. */
export const UNRANKED = Number.MAX_SAFE_INTEGER;
const OFTEN_WRITTEN = 30_000;
/** Leaves the table of ranks at most two thirds full. */
const CELLS_PER_WORD = 1.5;
const LINES_PER_SLICE = 2000;

class FrequencyTable {
  /** Most frequent first, so a word's position is its rank. */
  readonly words: string[] = [];
  readonly counts: number[] = [];
  total = 0;
  /** One more than each word's rank. A `Map` of so many words holds the event loop each time that it grows. */
  readonly #ranks: Int32Array;

  constructor(mostWords: number) {
    this.#ranks = new Int32Array(2 ** Math.ceil(Math.log2(mostWords * CELLS_PER_WORD)));
  }

  add(word: string, count: number): void {
    this.#ranks[this.#cellFor(word)] = this.words.push(word);
    this.counts.push(count);
    this.total += count;
  }

  rankOf(word: string): number {
    const next = this.#ranks[this.#cellFor(word)];
    return next ? next - 1 : UNRANKED;
  }

  /** The cell that holds the word's rank, or else the free one that would. */
  #cellFor(word: string): number {
    for (let cell = firstCell(fnv1a(word), this.#ranks); ; cell = nextCell(cell, this.#ranks)) {
      const next = this.#ranks[cell];
      if (!next || this.words[next - 1] === word) return cell;
    }
  }
}

const log = logger('frequency');

/** A line is a word, one space and its count. Any other line is skipped. */
function addLine(table: FrequencyTable, line: string): void {
  const space = line.indexOf(' ');
  const count = Number(line.slice(space + 1));
  if (space < 1 || !Number.isFinite(count) || count <= 0) return;
  table.add(line.slice(0, space), count);
}

function* countLines(text: string): Slices<number> {
  let count = 1;
  for (let at = text.indexOf('\n'); at >= 0; at = text.indexOf('\n', at + 1)) {
    if (++count % LINES_PER_SLICE === 0) yield;
  }
  return count;
}

function* loadTable(): Slices<FrequencyTable | undefined> {
  const started = Date.now();
  const path = wordFilePath('frequency-en.txt');
  try {
    const lines = readFileSync(path, 'utf8');
    yield;
    const table = new FrequencyTable(yield* countLines(lines));
    yield* eachLine(lines, (line) => addLine(table, line));
    if (table.words.length === 0) throw new Error('the frequency list is empty');
    log.info(`${table.words.length} words loaded in ${Date.now() - started}ms`);
    return table;
  } catch (error) {
    log.error(`could not read ${path} — correction falls back to unranked:`, error);
    return undefined;
  }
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
  return frequencies()?.rankOf(word) ?? UNRANKED;
}

export function isFrequentWord(word: string): boolean {
  return frequencyRank(word) !== UNRANKED;
}

/** "Charles", "gracias", "innings": nobody writes a slip this often. */
export function isOftenWritten(word: string): boolean {
  return frequencyRank(word) < OFTEN_WRITTEN;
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
