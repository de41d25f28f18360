// An export's files: the video as it is written, under a name of its own until it has been checked, and then finished.
import { existsSync } from 'node:fs';
import { type FileHandle, mkdir, open, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { plainTrouble } from '../../../../shared/basics/plain-trouble.ts';
import { holdUnfinished } from '../../../core/store/unfinished-files.ts';
import { createUnderFreeName } from '../../../abilities/files/free-name.ts';
import { renameInTime } from '../../../core/store/atomic-file.ts';

const PIECE_BYTES = 4 * 1024 * 1024;

/** Temporary names that running exports hold. */
const held = new Set<string>();

function holdTemporaryName(outPath: string): string {
  for (let copy = 1; ; copy++) {
    const name = copy === 1 ? outPath : `${outPath}.${copy}`;
    if (held.has(name)) continue;
    held.add(name);
    return name;
  }
}

async function onDisk<T>(work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (error) {
    throw new Error(`the video could not be written to disk: ${plainTrouble(errorMessage(error))}`, {
      cause: error,
    });
  }
}

/** A file's bytes in pieces that do not hold anybody up. There is always one, if only an empty one. */
export async function* piecesOf(file: string): AsyncGenerator<Uint8Array> {
  const opened = await open(file);
  try {
    for (let at = 0; ;) {
      const { bytesRead, buffer } = await opened.read(Buffer.allocUnsafe(PIECE_BYTES), 0, PIECE_BYTES, at);
      if (bytesRead > 0 || at === 0) yield buffer.subarray(0, bytesRead);
      if (bytesRead === 0) return;
      at += bytesRead;
    }
  } finally {
    await opened.close();
  }
}

export class OutputFiles {
  readonly #wanted: string;
  readonly #name: string;
  readonly #beside: readonly string[];
  readonly #onFault: (message: string) => void;
  #file: FileHandle | undefined;
  #written: Promise<void> = Promise.resolve();
  #release = () => {};

  /** `beside` has the endings of the files that will be written beside it, under the same name. */
  constructor(outPath: string, onFault: (message: string) => void, beside: readonly string[] = []) {
    this.#wanted = outPath;
    this.#beside = beside;
    this.#name = holdTemporaryName(outPath);
    this.#onFault = onFault;
  }

  /** The video, not yet checked. */
  get partPath(): string {
    return `${this.#name}.part`;
  }

  /** First of all: a folder that cannot be written to is known before anything is drawn. */
  async open(): Promise<void> {
    await onDisk(async () => {
      await mkdir(path.dirname(this.#wanted), { recursive: true });
      this.#release = holdUnfinished(this.partPath);
      this.#file = await open(this.partPath, 'w');
    });
  }

  /** Pieces are written in the order in which they are given, since the last ones go over the first. */
  write(bytes: Uint8Array, position: number): void {
    this.#written = this.#written
      .then(() => onDisk(() => this.#writeAll(bytes, position)))
      .catch((error: unknown) => this.#onFault(errorMessage(error)));
  }

  /** The system may take only a part at a time. */
  async #writeAll(bytes: Uint8Array, position: number): Promise<void> {
    for (let done = 0; this.#file && done < bytes.length;)
      done += (await this.#file.write(bytes, done, bytes.length - done, position + done)).bytesWritten;
  }

  async close(): Promise<void> {
    await this.#written;
    const file = this.#file;
    this.#file = undefined;
    await file?.close();
  }

  /** Gives the checked file its name, under which nothing else may lie. */
  async publish(): Promise<string> {
    const free = await createUnderFreeName(this.#wanted, async (name) => {
      const stem = name.slice(0, name.length - path.extname(name).length);
      // The user may have corrected the captions of a video that is not there any more.
      const isTaken = this.#beside.some((ending) => existsSync(stem + ending));
      if (isTaken) throw Object.assign(new Error('a file beside it has that name'), { code: 'EEXIST' });
      await writeFile(name, '', { flag: 'wx' });
    });
    try {
      await renameInTime(this.partPath, free);
    } catch (error) {
      await rm(free, { force: true });
      throw error;
    }
    return free;
  }

  async cleanUp(): Promise<void> {
    await this.close().catch(() => {});
    await rm(this.partPath, { force: true }).catch(() => {});
    this.#release();
    held.delete(this.#name);
  }
}
