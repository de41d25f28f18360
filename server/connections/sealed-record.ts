// What the server keeps of a connected service: one sealed text beside the account, outside of what is exported.
import { logger } from '../../src/main/core/log/logger.ts';
import {
  markDamaged,
  OWNER_ONLY,
  readWhole,
  removePatiently,
  writeFileAtomic,
} from '../../src/main/core/store/atomic-file.ts';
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
    const bytes = this.#key && readWhole(this.#file);
    if (!this.#key || !bytes) return '';
    const content = unsealBuffer(bytes, this.#key);
    if (content) return content.toString();
    markDamaged(this.#file);
    log.error(`the ${this.#what} cannot be opened`);
    return '';
  }

  /** Null removes it. False when it could not be written now; without a key it lasts until the server ends. */
  write(content: string | null): boolean {
    try {
      if (content === null) {
        removePatiently(this.#file);
        return true;
      }
      const sealed = this.#key && sealBuffer(content, this.#key);
      if (sealed) writeFileAtomic(this.#file, sealed, { mode: OWNER_ONLY });
      else log.warn(`no key protects the ${this.#what}, so they last until the program ends`);
      return true;
    } catch (error) {
      log.error(`the ${this.#what} cannot be written: ${errorMessage(error)}`);
      return false;
    }
  }
}
