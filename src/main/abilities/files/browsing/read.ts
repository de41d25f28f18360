// Reading a file as text: whole when it is short, else by outline, chunk or question. Documents are converted first.
import fs from 'node:fs/promises';
import { counted } from '../../../../shared/text/strings.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { materialise, type Materialised } from '../../documents/materialise.ts';
import { pdfPageCount } from '../../documents/pdf/read-pdf.ts';
import { binaryReason, looksBinary, SNIFF_BYTES } from '../chunk-index/binary.ts';
import { buildIndex } from '../chunk-index/build.ts';
import { indexCacheDir } from '../chunk-index/cache.ts';
import { describeChunk, describeIndex, readChunkText } from '../chunk-index/file-index.ts';
import { queryFile } from '../chunk-index/query.ts';
import { binarySize, onVetted, turnedOff } from '../operation.ts';
import { isStrict, type FileOpOptions } from '../../../core/files/guard.ts';
import { listFolder } from './list.ts';

const READ_CHARS = 8000;
/** The most that a call can ask for. */
export const MOST_CHARS = 30_000;
/** Outside strict mode there is no reading by chunk. */
const MAX_WHOLE_BYTES = 8 * 1024 * 1024;
const OUTLINED_CHUNKS = 60;
const BY_CHUNK = 'reading a file by chunk';

/** The file that holds the text: the file itself, or a document's converted copy. */
async function asText(path: string, options?: FileOpOptions): Promise<Materialised> {
  const converted = await materialise(path, options?.cacheDir ?? indexCacheDir());
  if (converted.error) throw new Error(converted.error);
  return converted;
}

async function outline(path: string, textFile: string, options?: FileOpOptions): Promise<ToolResult> {
  const built = await buildIndex(textFile, options);
  if (!built.ok) return failed(built.reason);
  const { chunks, summary } = built.index;
  const lines = chunks
    .slice(0, OUTLINED_CHUNKS)
    .map(
      (chunk) => `  ${describeChunk(chunk, chunks.length)} — ${chunk.summary || '(no text worth quoting)'}`,
    );
  if (chunks.length > OUTLINED_CHUNKS) lines.push(`  …and ${chunks.length - OUTLINED_CHUNKS} more chunks`);
  const advice = 'Ask for a chunk by number, or search inside the file with a question.';
  return succeeded([describeIndex(built.index, path), summary, lines.join('\n'), advice].join('\n\n'));
}

async function readText(path: string, maxChars: number, options?: FileOpOptions): Promise<ToolResult> {
  const { size } = await fs.stat(path);
  const whole = (text: string) => succeeded(`${path} (${binarySize(size)})\n\n${text}`);
  if (isStrict(options)) {
    if (size > maxChars) return outline(path, path, options);
    const bytes = await fs.readFile(path);
    return looksBinary(bytes.subarray(0, SNIFF_BYTES))
      ? failed(binaryReason(path, size))
      : whole(bytes.toString());
  }
  if (size > MAX_WHOLE_BYTES) return failed(`${path} is ${binarySize(size)} — too big to read as text`);
  const text = await fs.readFile(path, 'utf8');
  return whole(text.length > maxChars ? `${text.slice(0, maxChars)}\n…(truncated)` : text);
}

function conversionLabel({ extracted }: Materialised): string {
  const parts = extracted?.parts ? `${counted(extracted.parts, 'part')}, ` : '';
  return `${extracted?.kind ?? 'converted'}, ${parts}read as text`;
}

/** Also where the text was there already, which does not tell it. */
async function lengthOf(path: string, { extracted }: Materialised): Promise<string> {
  const pages = /\.pdf$/i.test(path) ? (extracted?.parts ?? (await pdfPageCount(path))) : 0;
  return pages > 0 ? `, ${counted(pages, 'page')}` : '';
}

const WEB_PAGE = /\.x?html?$/i;

/** The text of a web page lacks its scripts and its markup, which whoever changes it needs. */
async function sourceOf(path: string, size: number, maxChars: number): Promise<string> {
  if (!WEB_PAGE.test(path)) return '';
  if (size <= maxChars) return `\n\nAs it is written:\n${await fs.readFile(path, 'utf8')}`;
  return size <= MOST_CHARS ? `\n\n(With "maxChars": ${size} you get it as it is written, too.)` : '';
}

export function readFile(
  written: string,
  maxChars = READ_CHARS,
  options?: FileOpOptions,
): Promise<ToolResult> {
  return onVetted(written, options, async (path) => {
    const stats = await fs.stat(path);
    if (stats.isDirectory()) return listFolder(path, undefined, options);
    // Reading a pipe would wait for ever.
    if (!stats.isFile()) return failed(`${path} is not an ordinary file`);
    // A page can be all script, and then has no text.
    const converted = await asText(path, options).catch((error: unknown): Materialised => {
      if (WEB_PAGE.test(path)) return { path };
      throw error;
    });
    const read = await readText(converted.path, maxChars, options);
    if (converted.path === path) return read;
    const body = read.ok ? read.text.slice(read.text.indexOf('\n\n') + 2) : read.text;
    const length = await lengthOf(path, converted);
    const source = await sourceOf(path, stats.size, maxChars);
    return { ok: read.ok, text: `${path} — ${conversionLabel(converted)}${length}\n\n${body}${source}` };
  });
}

export async function outlineFile(written: string, options?: FileOpOptions): Promise<ToolResult> {
  const read = async (path: string) => outline(path, (await asText(path, options)).path, options);
  return turnedOff(BY_CHUNK, options) ?? onVetted(written, options, read);
}

/** `number` counts from 1. */
export async function readChunkOf(
  written: string,
  number: number,
  options?: FileOpOptions,
): Promise<ToolResult> {
  async function read(path: string): Promise<ToolResult> {
    const textFile = (await asText(path, options)).path;
    const built = await buildIndex(textFile, options);
    if (!built.ok) return failed(built.reason);
    const { chunks } = built.index;
    const chunk = chunks[Math.round(number) - 1];
    if (!chunk) return failed(`${path} has ${chunks.length} chunks; there is no chunk ${Math.round(number)}`);
    return succeeded(
      `${path} — ${describeChunk(chunk, chunks.length)}\n\n${await readChunkText(textFile, chunk)}`,
    );
  }
  return turnedOff(BY_CHUNK, options) ?? onVetted(written, options, read);
}

export async function findInFile(
  written: string,
  question: string,
  limit = 3,
  options?: FileOpOptions,
): Promise<ToolResult> {
  async function find(path: string): Promise<ToolResult> {
    if (!question.trim()) return failed('nothing to look for');
    const found = await queryFile((await asText(path, options)).path, question, {
      limit,
      cacheDir: options?.cacheDir,
    });
    if (!found.ok) return failed(found.reason);
    const quotes = found.quotes.map(
      ({ chunk, matched, text }) =>
        `${describeChunk(chunk, found.index.chunks.length)} (matched ${matched.join(', ')})\n${text}`,
    );
    return succeeded(
      `${describeIndex(found.index, path)}\n\n${quotes.join('\n\n---\n\n') || `Nothing in it mentions "${question}".`}`,
    );
  }
  return turnedOff('searching inside a file', options) ?? onVetted(written, options, find);
}
