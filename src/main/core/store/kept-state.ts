// A state that is read from its file once, lives in memory, and is saved whole. What the program keeps is kept like this,
// unless it is too large to be written at every change.
//
//   const songs = new KeptState('songs.json', readSongs);
//   songs.change((before) => [...before, song]); // the user asked for it: it is saved, or it throws and nothing changed
//   counts.note((before) => before + 1);         // it happened: it is saved as soon as that is possible
import { orElse } from '../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { isRecord, parseJson } from '../../../shared/basics/records.ts';
import { backOff, MINUTE_MS, SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { logger } from '../log/logger.ts';
import { removePatiently } from './atomic-file.ts';
import { dataPath } from './data-folder.ts';
import { readSealedText, replaceSealedFile } from './sealed.ts';
import { readStoredJson, type StoredJsonOptions, writeStoredJson } from './stored-json.ts';

const log = logger('store');

/** A file that another program holds open is free again soon, a full disk perhaps later. */
const FIRST_RETRY_MS = SECOND_MS;
const MAX_RETRY_MS = 5 * MINUTE_MS;

export interface KeptForm<State> extends StoredJsonOptions {
  /** Encrypts the file. Where the system protects no key, the state lasts until the program ends. */
  sealed?: boolean;
  /** Whether a file that holds this is sound. Any record is, when nothing is said. */
  accepts?: (stored: unknown) => stored is object;
  /** What is stored of the state; by default all of it. */
  toStored?: (state: State) => unknown;
}

/** For a file that is damaged when it lacks its list. */
export function holdsList(name: string): (stored: unknown) => stored is object {
  return (stored): stored is object => isRecord(stored) && Array.isArray(stored[name]);
}

type Change<State> = (state: State) => State;

/** Those that hold something that is not on disk yet. */
const unsaved = new Set<{ saveNow(): void }>();

/** For quitting: a last attempt for everything that could not be saved so far. */
export function saveKeptStates(): void {
  for (const state of unsaved) state.saveNow();
}

export class KeptState<State> {
  readonly #name: string;
  readonly #clean: (stored: unknown) => State;
  readonly #form: KeptForm<State>;
  #loaded: { file: string; state: State } | undefined;
  /** What happened while the file could not be read. It goes on top of what the file holds. */
  #waiting: Change<State>[] = [];
  /** The file that lacks something. */
  #behind: string | undefined;
  #retry: Timer | undefined;
  #failures = 0;

  /** `clean` also makes the state of a file that is not there yet, out of `undefined`. */
  constructor(name: string, clean: (stored: unknown) => State, form: KeptForm<State> = {}) {
    this.#name = name;
    this.#clean = clean;
    this.#form = form;
  }

  get #file(): string {
    return dataPath(this.#name);
  }

  /** Throws, in words for the user, while the file cannot be read. */
  get current(): State {
    const file = this.#file;
    if (this.#loaded?.file === file) return this.#loaded.state;
    const stored = this.#clean(this.#read(file));
    const waiting = this.#behind === file ? this.#waiting : [];
    this.#waiting = [];
    const state = waiting.reduce((before, next) => next(before), stored);
    this.#loaded = { file, state };
    return state;
  }

  /** For what somebody asked for. Throws when it cannot be saved; the state is then as it was. */
  change(next: Change<State>): State {
    const state = next(this.current);
    this.#write(state);
    return state;
  }

  /** For what has happened, whether it can be saved now or not. A file that fails for a moment is tried again. */
  note(next: Change<State>): void {
    const file = this.#file;
    if (this.#behind !== file) this.#waiting = [];
    const known = orElse(() => ({ state: this.current }), undefined);
    if (known) this.#loaded = { file, state: next(known.state) };
    else this.#waiting.push(next);
    this.#behind = file;
    this.saveNow();
  }

  /** Saves what `note` has gathered. */
  saveNow(): void {
    clearTimeout(this.#retry);
    unsaved.delete(this);
    // Another data folder is in use by now, as in tests.
    if (this.#behind !== this.#file) return;
    try {
      this.#write(this.current);
    } catch (error) {
      if (this.#failures === 0) log.warn(`${this.#name} is saved later: ${errorMessage(error)}`);
      unsaved.add(this);
      const delay = backOff(this.#failures++, FIRST_RETRY_MS, MAX_RETRY_MS);
      this.#retry = setTimeout(() => this.saveNow(), delay).unref();
    }
  }

  /** Goes back to the state of a file that is not there. One that cannot be removed now is emptied when it can. */
  remove(): void {
    const file = this.#file;
    this.forget();
    this.#loaded = { file, state: this.#clean(undefined) };
    try {
      removePatiently(file);
    } catch {
      this.note((state) => state);
    }
  }

  /** The next reading goes to the file again. What could not be saved yet is lost. */
  forget(): void {
    this.#loaded = undefined;
    this.#settled();
  }

  #read(file: string): unknown {
    const { sealed, accepts = isRecord } = this.#form;
    if (!sealed) return readStoredJson(file, accepts);
    // Only this program can have sealed it.
    return parseJson(readSealedText(file) ?? '');
  }

  #write(state: State): void {
    const { sealed, toStored = (all) => all, ...format } = this.#form;
    const file = this.#file;
    if (sealed) replaceSealedFile(file, JSON.stringify(toStored(state)));
    else writeStoredJson(file, toStored(state), format);
    this.#loaded = { file, state };
    this.#settled();
  }

  #settled(): void {
    clearTimeout(this.#retry);
    unsaved.delete(this);
    this.#waiting = [];
    this.#behind = undefined;
    this.#failures = 0;
  }
}
