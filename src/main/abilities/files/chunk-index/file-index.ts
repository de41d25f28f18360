// The index of a text file that is too large to read whole, and how the model is told of it.
import { counted } from '../../../../shared/text/strings.ts';
import { readRange } from '../../../core/files/read-range.ts';
import { binarySize } from '../operation.ts';
import type { PackedTerms } from './terms.ts';

const LINES_PER_PAGE = 50;

export interface FileChunk {
  index: number;
  startByte: number;
  /** Exclusive. */
  endByte: number;
  firstLine: number;
  lastLine: number;
  firstPage: number;
  lastPage: number;
  chars: number;
  /** Its two most telling lines. */
  summary: string;
  /** Its weightiest words, each with how often it occurs. */
  terms: PackedTerms;
}

export interface FileIndex {
  path: string;
  size: number;
  mtimeMs: number;
  /** Changes when the file does. */
  key: string;
  lines: number;
  pages: number;
  chunks: FileChunk[];
  summary: string;
  builtAt: number;
  /** The chunks end where the file does. */
  exact: boolean;
}

export function pageOf(line: number): number {
  return Math.max(1, Math.ceil(line / LINES_PER_PAGE));
}

export async function readChunkText(path: string, { startByte, endByte }: FileChunk): Promise<string> {
  return (await readRange(path, startByte, endByte - startByte)).toString();
}

export function describeChunk(
  { index, firstLine, lastLine, firstPage, lastPage }: FileChunk,
  total: number,
): string {
  const pages = firstPage === lastPage ? `page ${firstPage}` : `pages ${firstPage}-${lastPage}`;
  return `chunk ${index + 1} of ${total} · lines ${firstLine}-${lastLine} · ${pages}`;
}

/** `path` is the file that the person knows, and not the text that was read out of it. */
export function describeIndex({ size, lines, pages, chunks }: FileIndex, path: string): string {
  return `${path} — ${binarySize(size)}, ${counted(lines, 'line')}, ${counted(pages, 'page')}, ${counted(chunks.length, 'chunk')}`;
}
