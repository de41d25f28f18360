// The key of this installation, kept in "sealing.key" under the operating system's protection. What was sealed is lost
// without it, so a key that does not open now is waited for, as any file that cannot be read: a keyring may be locked, or
// Windows out of reach of what it needs. Should it stay shut, another key in a file beside it seals what is new.
import { randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import { platform } from '../../../platform/current.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import { Emitter } from '../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { DAY_MS, MINUTE_MS, SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { logger } from '../log/logger.ts';
import {
  KeyShutNow,
  OWNER_ONLY,
  readWhole,
  recoverFile,
  removePatiently,
  renamePatiently,
  setAside,
  writeFileAtomic,
} from './atomic-file.ts';
import { dataPath } from './data-folder.ts';
import { statOrNull } from './file-facts.ts';
import { keyShut } from './file-troubles.ts';
import { copyOf, copyStored } from './second-copy.ts';
import { isFinishingWrites } from './until-written.ts';
import { fileNamesIn } from './upkeep.ts';

const log = logger('sealed');

export const KEY_BYTES = 32;

const FIRST = 'sealing.key';
/** Seals while the first stays shut, and opens what it sealed from then on. */
const SUBSTITUTE = 'sealing.key.substitute';
/** Keys that gave way to others. What they sealed may still be there. */
const FORMER = /^sealing\.key\.damaged-\w+$/;

const LOOK_AGAIN_MS = SECOND_MS;
/** A keyring that is unlocked at once is not worth a word. */
const TELL_AFTER_MS = 5 * SECOND_MS;
/** Long enough to answer a keyring that asks at the start. */
const PATIENCE_MS = MINUTE_MS;
/** The key of another account never opens. */
const GIVE_UP_AFTER_MS = 30 * DAY_MS;

const opened = new Emitter();

/** A key that was shut at the start has opened: what waited for it can be read now. */
export const onKeyOpened = opened.on;

export function canEncrypt(): boolean {
  return orElse(() => platform().encryption.isAvailable(), false);
}

class KeyRing {
  readonly folder = dataPath();
  #first: Buffer | undefined;
  #substitute: Buffer | undefined;
  #shut: { since: number; watch: Timer; isTold: boolean } | undefined;
  readonly #warned = new Set<string>();

  /** Null while there can be none. That is not remembered: the next call tries again. */
  get first(): Buffer | null {
    if (this.#first) return this.#first;
    this.#first = this.#open(FIRST);
    if (this.#first) this.#noteOpened();
    else if (this.#isThere(FIRST)) this.#noteShut();
    else if (canEncrypt()) this.#first = this.#make(FIRST);
    return this.#first ?? null;
  }

  get sealing(): Buffer | null {
    if (this.first || !this.#shut || !canEncrypt()) return this.first;
    this.#substitute ??= this.#open(SUBSTITUTE);
    const isOverdue = isFinishingWrites() || performance.now() - this.#shut.since >= PATIENCE_MS;
    if (isOverdue && !this.#isThere(SUBSTITUTE)) this.#substitute = this.#make(SUBSTITUTE);
    return this.#substitute ?? null;
  }

  get isShut(): boolean {
    return !this.first && this.#shut !== undefined;
  }

  /** Any of them may have sealed a file, the first most likely. */
  *opening(): Generator<Buffer> {
    if (this.first) yield this.first;
    this.#substitute ??= this.#open(SUBSTITUTE);
    if (this.#substitute) yield this.#substitute;
    for (const name of fileNamesIn(this.folder)) {
      const former = FORMER.test(name) && this.#decrypt(dataPath(name));
      if (former) yield former;
    }
  }

  /** The substitute takes the place of a key that has been shut for so long that it will not open again. */
  giveUpFirst(): void {
    const substituted = statOrNull(dataPath(SUBSTITUTE))?.mtimeMs ?? Infinity;
    if (!this.isShut || !this.sealing || Date.now() - substituted < GIVE_UP_AFTER_MS) return;
    log.warn('the install key has not opened for a month — its substitute takes its place');
    setAside(dataPath(FIRST));
    renamePatiently(dataPath(SUBSTITUTE), dataPath(FIRST));
    copyStored(dataPath(FIRST));
    removePatiently(dataPath(SUBSTITUTE));
    this.#substitute = undefined;
  }

  leave(): void {
    clearInterval(this.#shut?.watch);
  }

  #isThere(name: string): boolean {
    return [dataPath(name), copyOf(dataPath(name))].some((file) => existsSync(file));
  }

  #warnOnce(message: string): void {
    if (!this.#warned.has(message)) log.warn(message);
    this.#warned.add(message);
  }

  /** From its file or the second copy, whichever opens. */
  #open(name: string): Buffer | undefined {
    const file = dataPath(name);
    const key = this.#decrypt(file);
    if (key && !existsSync(copyOf(file))) copyStored(file);
    if (key) return key;
    const copied = this.#decrypt(copyOf(file));
    if (copied) recoverFile(file);
    return copied;
  }

  #decrypt(file: string): Buffer | undefined {
    try {
      const stored = readWhole(file);
      const key =
        stored && orElse(() => Buffer.from(platform().encryption.decrypt(stored), 'base64'), undefined);
      return key?.length === KEY_BYTES ? key : undefined;
    } catch (error) {
      this.#warnOnce(`the install key cannot be read at the moment: ${errorMessage(error)}`);
      return undefined;
    }
  }

  #make(name: string): Buffer | undefined {
    const key = randomBytes(KEY_BYTES);
    return this.#store(name, key) ? key : undefined;
  }

  #store(name: string, key: Buffer): boolean {
    try {
      const stored = platform().encryption.encrypt(key.toString('base64'));
      const file = dataPath(name);
      writeFileAtomic(file, stored, { mode: OWNER_ONLY, temporary: `${file}.tmp` });
      copyStored(file);
      return true;
    } catch (error) {
      log.warn(`could not create the install key: ${errorMessage(error)}`);
      return false;
    }
  }

  #noteShut(): void {
    if (this.#shut) return;
    this.#warnOnce('the install key does not open now — waiting for it');
    const watch = setInterval(() => this.#lookAgain(), LOOK_AGAIN_MS).unref();
    this.#shut = { since: performance.now(), watch, isTold: false };
  }

  #lookAgain(): void {
    if (this.first || !this.#shut || this.#shut.isTold) return;
    if (performance.now() - this.#shut.since < TELL_AFTER_MS) return;
    this.#shut.isTold = true;
    keyShut.emit();
  }

  #noteOpened(): void {
    // The system may protect it better by now. The time of its file tells how long the first has been shut.
    this.#substitute ??= this.#open(SUBSTITUTE);
    if (this.#substitute) this.#store(SUBSTITUTE, this.#substitute);
    if (!this.#shut) return;
    clearInterval(this.#shut.watch);
    this.#shut = undefined;
    log.info('the install key has opened');
    opened.emit();
  }
}

let ring: KeyRing | undefined;

function keyRing(): KeyRing {
  if (ring?.folder === dataPath()) return ring;
  ring?.leave();
  return (ring = new KeyRing());
}

/** What is sealed now is sealed with this. Null while there can be none: the next call tries again. */
export const sealingKey = (): Buffer | null => keyRing().sealing;

/** The key that stays the same for as long as the installation lasts. Null while it is shut. */
export const installKey = (): Buffer | null => keyRing().first;

export const openingKeys = (): Iterable<Buffer> => keyRing().opening();

/** What does not open may be sound then. */
export const isKeyShut = (): boolean => keyRing().isShut;

/** For what the system itself encrypted. Throws, and says so, while that is only locked. */
export function decryptBySystem(bytes: Buffer): string {
  try {
    return platform().encryption.decrypt(bytes);
  } catch (error) {
    throw isKeyShut() ? new KeyShutNow() : error;
  }
}

/** For a time at which the date is sure. */
export const giveUpShutKey = (): void => keyRing().giveUpFirst();
