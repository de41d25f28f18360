// Builds a file's index, slice by slice, or finds it in the cache.
import { createHash } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { plainTrouble } from '../../../../shared/basics/plain-trouble.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { readRange } from '../../../core/files/read-range.ts';
import { binarySize, measure } from '../operation.ts';
import { binaryReason, looksBinary, SNIFF_BYTES } from './binary.ts';
import { cachedIndex, cacheIndex, cacheKey, indexCacheDir } from './cache.ts';
import { Chunker } from './chunker.ts';
import { pageOf, type FileChunk, type FileIndex } from './file-index.ts';
import { summariseFile } from './summary.ts';

const CHUNK_CHARS = 4000;
const SLICE_BYTES = 256 * 1024;
export const MAX_INDEXABLE_BYTES = 64 * 1024 * 1024;

export interface BuildOptions {
  cacheDir?: string;
}

export interface BuildFailure {
  ok: false;
  kind: 'missing' | 'directory' | 'empty' | 'oversize' | 'binary';
  /** A sentence for the model. */
  reason: string;
  size?: number;
}

export type BuildResult = { ok: true; index: FileIndex; cached: boolean } | BuildFailure;

function slicesOf(path: string): AsyncIterable<Buffer> {
  return createReadStream(path, { highWaterMark: SLICE_BYTES });
}

async function chunkFile(path: string): Promise<Pick<FileIndex, 'lines' | 'pages' | 'chunks' | 'summary'>> {
  const chunker = new Chunker(CHUNK_CHARS);
  const chunks: FileChunk[] = [];
  const pace = pacer();
  for await (const slice of slicesOf(path)) {
    for (const chunk of chunker.push(slice)) {
      chunks.push(chunk);
      await pace();
    }
  }
  chunks.push(...chunker.push(null));
  return { lines: chunker.lines, pages: pageOf(chunker.lines), chunks, summary: summariseFile(chunks) };
}

/** Never throws. It does not vet the path: that is its caller's to do. */
export async function buildIndex(path: string, options: BuildOptions = {}): Promise<BuildResult> {
  const stats = await measure(path);
  if (!stats) return { ok: false, kind: 'missing', reason: `${path} does not exist` };
  if (stats.isDirectory())
    return { ok: false, kind: 'directory', reason: `${path} is a folder, so there is nothing to index` };
  const { size, mtimeMs } = stats;
  if (size === 0) return { ok: false, kind: 'empty', reason: `${path} is empty`, size };
  if (size > MAX_INDEXABLE_BYTES) {
    const reason = `${path} is ${binarySize(size)}, over the ${binarySize(MAX_INDEXABLE_BYTES)} limit for indexing — nothing that size can be read as text`;
    return { ok: false, kind: 'oversize', reason, size };
  }

  const key = cacheKey(path, mtimeMs, size);
  const cacheDir = options.cacheDir ?? indexCacheDir();
  const cached = await cachedIndex(path, key, cacheDir);
  if (cached) return { ok: true, index: cached, cached: true };
  try {
    if (looksBinary(await readRange(path, 0, SNIFF_BYTES)))
      return { ok: false, kind: 'binary', reason: binaryReason(path, size), size };
    const content = await chunkFile(path);
    const index = {
      path,
      size,
      mtimeMs,
      key,
      ...content,
      builtAt: Date.now(),
      exact: content.chunks.at(-1)?.endByte === size,
    };
    await cacheIndex(index, cacheDir);
    return { ok: true, index, cached: false };
  } catch (error) {
    const why = plainTrouble(errorMessage(error));
    return { ok: false, kind: 'missing', reason: `${path} could not be read: ${why}` };
  }
}

export async function hashFile(path: string): Promise<string> {
  const hash = createHash('sha256');
  for await (const slice of slicesOf(path)) hash.update(slice);
  return hash.digest('hex');
}
