// Cuts a text into chunks of whole lines. Offsets are counted on the file's own bytes, so that a chunk is found again
// even in a file that has a byte-order mark or is not valid UTF-8.
import { cutText } from '../../../../shared/text/cut.ts';
import { pageOf, type FileChunk } from './file-index.ts';
import { summariseLines } from './summary.ts';

const LINE_FEED = 10;
/** More than any character takes, so a window of this many bytes a character always overfills a chunk. */
const WINDOW_BYTES_PER_CHAR = 4;
const REPLACEMENT_CHARACTER = '\uFFFD';

export class Chunker {
  readonly #maxChars: number;
  #unread = Buffer.alloc(0);
  #open = { lines: [] as string[], chars: 0, bytes: 0 };
  #closedBytes = 0;
  #closedChunks = 0;
  #inLongLine = false;
  /** The lines begun so far. */
  lines = 0;

  constructor(maxChars: number) {
    this.#maxChars = maxChars;
  }

  /** The chunks that this slice completes, each made when it is asked for. Null is the end of the file. */
  *push(slice: Buffer | null): Generator<FileChunk> {
    const bytes = slice ? Buffer.concat([this.#unread, slice]) : this.#unread;
    const windowBytes = this.#maxChars * WINDOW_BYTES_PER_CHAR;
    let at = 0;
    while (at < bytes.length) {
      const lineEnd = bytes.indexOf(LINE_FEED, at) + 1;
      if (slice && !lineEnd && bytes.length - at < windowBytes) break;
      const end = Math.min(lineEnd || bytes.length, at + windowBytes);
      const text = bytes.toString('utf8', at, end);
      const isTooLong = text.length > this.#maxChars;

      if (this.#open.lines.length > 0 && this.#open.chars + text.length > this.#maxChars) yield this.#close();
      if (!this.#inLongLine) this.lines++;
      const taken = isTooLong ? this.#firstPiece(text, bytes.subarray(at, end)) : { text, bytes: end - at };
      this.#open.lines.push(taken.text);
      this.#open.chars += taken.text.length;
      this.#open.bytes += taken.bytes;
      at += taken.bytes;
      // The pieces of a long line are chunks of their own.
      if (isTooLong || this.#inLongLine) yield this.#close();
      this.#inLongLine = isTooLong;
    }
    this.#unread = bytes.subarray(at);
    if (!slice && this.#open.lines.length > 0) yield this.#close();
  }

  #firstPiece(text: string, source: Buffer): { text: string; bytes: number } {
    const piece = cutText(text, this.#maxChars);
    if (!piece.includes(REPLACEMENT_CHARACTER)) return { text: piece, bytes: Buffer.byteLength(piece) };
    // Bytes that are not UTF-8 cannot be counted back from the text.
    return { text: source.toString('utf8', 0, this.#maxChars), bytes: this.#maxChars };
  }

  #close(): FileChunk {
    const { lines, chars, bytes } = this.#open;
    this.#open = { lines: [], chars: 0, bytes: 0 };
    const firstLine = this.lines - lines.length + 1;
    const startByte = this.#closedBytes;
    this.#closedBytes += bytes;
    return {
      index: this.#closedChunks++,
      startByte,
      endByte: this.#closedBytes,
      firstLine,
      lastLine: this.lines,
      firstPage: pageOf(firstLine),
      lastPage: pageOf(this.lines),
      chars,
      ...summariseLines(lines),
    };
  }
}
