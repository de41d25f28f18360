// An export's files: the media data as it streams in, the whole file while it is checked, and the finished video.
import { existsSync } from 'node:fs';
import { type FileHandle, mkdir, open, rm, stat, writeFile } from 'node:fs/promises';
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
  #data: FileHandle | undefined;
  #written: Promise<void> = Promise.resolve();
  #release = () => {};

  /** `beside` has the endings of the files that will be written beside it, under the same name. */
  constructor(outPath: string, onFault: (message: string) => void, beside: readonly string[] = []) {
    this.#wanted = outPath;
    this.#beside = beside;
    this.#name = holdTemporaryName(outPath);
    this.#onFault = onFault;
  }

  get #dataPath(): string {
    return `${this.#name}.data.part`;
  }

  /** The whole file, not yet checked. */
  get partPath(): string {
    return `${this.#name}.part`;
  }

  /** First of all: a folder that cannot be written to is known before anything is drawn. */
  async openData(): Promise<void> {
    await onDisk(async () => {
      await mkdir(path.dirname(this.#wanted), { recursive: true });
      this.#release = holdUnfinished(this.#dataPath, this.partPath);
      this.#data = await open(this.#dataPath, 'w');
    });
  }

  /** Pieces land in the order in which they are given. */
  append(bytes: Uint8Array): void {
    this.#written = this.#written
      .then(() => onDisk(async () => this.#data?.appendFile(bytes)))
      .catch((error: unknown) => this.#onFault(errorMessage(error)));
  }

  async closeData(): Promise<void> {
    await this.#written;
    const data = this.#data;
    this.#data = undefined;
    await data?.close();
  }

  /** The header comes first, so that the video plays before it has been read to its end. */
  async assemble(header: Uint8Array): Promise<void> {
    await onDisk(async () => {
      const whole = await open(this.partPath, 'w');
      try {
        await whole.appendFile(header);
        for await (const piece of piecesOf(this.#dataPath)) await whole.appendFile(piece);
      } finally {
        await whole.close();
      }
    });
    await rm(this.#dataPath, { force: true });
  }

  /** Gives the checked file its name, under which nothing else may lie. */
  async publish(): Promise<{ path: string; bytes: number }> {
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
    return { path: free, bytes: (await stat(free)).size };
  }

  async cleanUp(): Promise<void> {
    await this.closeData().catch(() => {});
    await Promise.all(
      [this.#dataPath, this.partPath].map((file) => rm(file, { force: true }).catch(() => {})),
    );
    this.#release();
    held.delete(this.#name);
  }
}
