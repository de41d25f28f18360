// Puts together the files that came in pieces. Blobs, because the browser keeps large ones out of memory.
import type { SentFile } from '../../../shared/video-render/port-messages.ts';

export class SentFiles {
  readonly #pieces = new Map<SentFile, Blob[]>();

  add(file: SentFile, bytes: Uint8Array<ArrayBuffer>): void {
    const pieces = this.#pieces.get(file) ?? [];
    pieces.push(new Blob([bytes]));
    this.#pieces.set(file, pieces);
  }

  /** Each file is taken once. */
  take(file: SentFile): Blob {
    const pieces = this.#pieces.get(file);
    if (!pieces) throw new Error('a file of the video did not arrive');
    this.#pieces.delete(file);
    return new Blob(pieces);
  }

  clear(): void {
    this.#pieces.clear();
  }
}
