// Lets the encoding page read ranges of the recordings whose sound a video uses, however large they are.
import { type FileHandle, open, stat } from 'node:fs/promises';
import path from 'node:path';
import type {
  FromEncoder,
  SoundtrackRequest,
  ToEncoder,
} from '../../../../shared/video-render/port-messages.ts';

export class Recordings {
  readonly #paths = new Map<string, string>();
  readonly #opened = new Map<string, Promise<FileHandle>>();

  /** Throws for a recording that is not there. */
  async add(key: string, file: string): Promise<SoundtrackRequest['sources'][number]> {
    const name = path.basename(file);
    const facts = await stat(file).catch(() => undefined);
    if (!facts?.isFile()) throw new Error(`the sound of ${name} could not be read`);
    this.#paths.set(key, file);
    return { key, name, size: facts.size };
  }

  async answer({ id, key, start, end }: Extract<FromEncoder, { t: 'read' }>): Promise<ToEncoder> {
    try {
      const file = await this.#open(key);
      const wanted = end - start;
      const { bytesRead, buffer } = await file.read(Buffer.allocUnsafe(wanted), 0, wanted, start);
      return { t: 'range', id, bytes: buffer.subarray(0, bytesRead) };
    } catch {
      return { t: 'range', id, bytes: null };
    }
  }

  async close(): Promise<void> {
    const files = await Promise.allSettled(this.#opened.values());
    this.#opened.clear();
    for (const file of files) if (file.status === 'fulfilled') await file.value.close();
  }

  #open(key: string): Promise<FileHandle> {
    const file = this.#paths.get(key);
    if (!file) throw new Error(`there is no recording ${key}`);
    const opened = this.#opened.get(key) ?? open(file);
    this.#opened.set(key, opened);
    return opened;
  }
}
