// Keeps built indexes: the latest in memory, and all of them sealed on disk.
//
// A cache file is the index as JSON with one chunk to a line, so that the index of a very large file can be written and
// read without holding the event loop.
import { readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { asRecord, isRecord, parseJson } from '../../../../shared/basics/records.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { shortHash } from '../../../core/store/digest.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { unsealGently, writeSealedGently } from '../../../core/store/sealed.ts';
import type { FileChunk, FileIndex } from './file-index.ts';
import { packTerms, unpackTerms } from './terms.ts';

const MAX_IN_MEMORY = 40;
const LINE_FEED = 10;
const CHUNKS_END = ']}';

/** By cache file, oldest first. */
const inMemory = new Map<string, FileIndex>();

export function indexCacheDir(): string {
  return dataPath('fileindex');
}

/** Raised whenever the words of a text are made otherwise. */
const WORDS_VERSION = 2;

export function cacheKey(path: string, mtimeMs: number, size: number): string {
  return `${path.toLowerCase()}|${Math.round(mtimeMs)}|${size}|${WORDS_VERSION}`;
}

function cacheFile(path: string, cacheDir: string, ending = '.sealed'): string {
  return join(cacheDir, shortHash(path.toLowerCase(), 20) + ending);
}

const remove = (file: string) => rm(file, { force: true }).catch(() => {});
/** Indexes were once kept as plain text. */
const removePlainForm = (path: string, cacheDir: string) => remove(cacheFile(path, cacheDir, '.json'));

type StoredChunk = Omit<FileChunk, 'terms'> & { terms: Record<string, number> };

function toStored(chunk: FileChunk): StoredChunk {
  return { ...chunk, terms: Object.fromEntries(unpackTerms(chunk.terms)) };
}

function fromStored(chunk: StoredChunk): FileChunk {
  return { ...chunk, terms: packTerms(Object.entries(chunk.terms)) };
}

function* indexLines({ chunks, ...head }: FileIndex): Generator<string> {
  yield `${JSON.stringify({ ...head, chunks: [] }).slice(0, -CHUNKS_END.length)}\n`;
  for (const chunk of chunks) yield `${chunk.index > 0 ? ',' : ''}${JSON.stringify(toStored(chunk))}\n`;
  yield CHUNKS_END;
}

const isChunk = (value: unknown): value is StoredChunk => isRecord(asRecord(value).terms);
const isIndex = (value: unknown): value is FileIndex => Array.isArray(asRecord(value).chunks);

/** Null also when the index has another key than the one that is asked for. */
async function parseIndex(json: Buffer, key?: string): Promise<FileIndex | null> {
  let end = json.indexOf(LINE_FEED);
  const index = parseJson(end < 0 ? json.toString() : json.toString('utf8', 0, end) + CHUNKS_END);
  if (!isIndex(index) || (key !== undefined && index.key !== key)) return null;
  const pace = pacer();
  for (let start = end + 1; (end = json.indexOf(LINE_FEED, start)) >= 0; start = end + 1) {
    const chunk = parseJson(json.toString('utf8', start, end).replace(/^,/, ''));
    if (!isChunk(chunk)) return null;
    index.chunks.push(fromStored(chunk));
    await pace();
  }
  return index;
}

/** A damaged, foreign or stale cache file counts as none. */
export async function cachedIndex(path: string, key: string, cacheDir: string): Promise<FileIndex | null> {
  const file = cacheFile(path, cacheDir);
  const held = inMemory.get(file);
  if (held) return held.key === key ? held : null;
  const index = await readIndexFile(file, key);
  if (!index) await removePlainForm(path, cacheDir);
  return index;
}

/** What a cache file holds, for whoever reads the cache as a whole. */
export async function readIndexFile(file: string, key?: string): Promise<FileIndex | null> {
  const json = await readFile(file)
    .then(unsealGently)
    .catch(() => null);
  return json && parseIndex(json, key);
}

/** Where the index cannot or may not be written, it lives in memory only. */
export async function cacheIndex(index: FileIndex, cacheDir: string): Promise<void> {
  const file = cacheFile(index.path, cacheDir);
  inMemory.delete(file);
  inMemory.set(file, index);
  for (const oldest of [...inMemory.keys()].slice(0, -MAX_IN_MEMORY)) inMemory.delete(oldest);
  if (!isIncognito()) await writeSealedGently(file, indexLines(index));
}

export async function forgetIndex(path: string, cacheDir = indexCacheDir()): Promise<void> {
  const file = cacheFile(path, cacheDir);
  inMemory.delete(file);
  await Promise.all([remove(file), removePlainForm(path, cacheDir)]);
}
