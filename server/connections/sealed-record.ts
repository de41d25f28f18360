// What the server keeps of a connected service: one sealed text beside the account, outside of what is exported.
import { existsSync } from 'node:fs';
import { logger } from '../../src/main/core/log/logger.ts';
import { OWNER_ONLY, removePatiently } from '../../src/main/core/store/atomic-file.ts';
import { readKept, writeKept } from '../../src/main/core/store/kept-file.ts';
import { sealBuffer, unsealBuffer } from '../../src/main/core/store/sealed.ts';
import { errorMessage } from '../../src/shared/basics/errors.ts';

const log = logger('server');

export class SealedRecord {
  readonly #file: string;
  readonly #key: Buffer | null;
  /** For the log, such as "Google grants". */
  readonly #what: string;

  constructor(file: string, key: Buffer | null, what: string) {
    this.#file = file;
    this.#key = key;
    this.#what = what;
  }

  /** The empty text when there is none. Throws while it cannot be read; the server then starts again. */
  read(): string {
    // A key that is missing now may be there at the next start.
    const key = this.#key;
    if (!key || !existsSync(this.#file)) return '';
    const content = readKept(this.#file, (bytes) => unsealBuffer(bytes, [key]) ?? undefined);
    if (!content) log.error(`the ${this.#what} cannot be opened`);
    return content?.toString() ?? '';
  }

  /** Null removes it. False when it could not be written now; without a key it lasts until the server ends. */
  write(content: string | null): boolean {
    try {
      if (content === null) {
        removePatiently(this.#file);
        return true;
      }
      const sealed = this.#key && sealBuffer(content, this.#key);
      if (sealed) writeKept(this.#file, sealed, { mode: OWNER_ONLY });
      else log.warn(`no key protects the ${this.#what}, so they last until the program ends`);
      return true;
    } catch (error) {
      log.error(`the ${this.#what} cannot be written: ${errorMessage(error)}`);
      return false;
    }
  }
}
