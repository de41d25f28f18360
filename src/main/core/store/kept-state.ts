// A state that is read from its file once, lives in memory, and is saved whole. What the program keeps is kept like this,
// unless it is too large to be written at every change.
//
//   const songs = new KeptState('songs.json', readSongs);
//   songs.change((before) => [...before, song]); // the user asked for it: it is saved, or it throws and nothing changed
//   counts.note((before) => before + 1);         // it happened: it is saved as soon as that is possible
import { orElse } from '../../../shared/basics/attempt.ts';
import { isRecord, parseJson } from '../../../shared/basics/records.ts';
import { removePatiently } from './atomic-file.ts';
import { dataPath } from './data-folder.ts';
import { readSealedText, replaceSealedFile } from './sealed.ts';
import { readStoredJson, type StoredJsonOptions, writeStoredJson } from './stored-json.ts';
import { forgetLateWrite, untilWritten } from './until-written.ts';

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

export class KeptState<State> {
  readonly #name: string;
  readonly #clean: (stored: unknown) => State;
  readonly #form: KeptForm<State>;
  #loaded: { file: string; state: State } | undefined;
  /** What happened while the file could not be read. It goes on top of what the file holds. */
  #waiting: { file: string; changes: Change<State>[] } | undefined;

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
    let state = this.#clean(this.#read(file));
    if (this.#waiting?.file === file) for (const next of this.#waiting.changes) state = next(state);
    this.#waiting = undefined;
    this.#loaded = { file, state };
    return state;
  }

  /** For what somebody asked for. Throws when it cannot be saved; the state is then as it was. */
  change(next: Change<State>): State {
    const state = next(this.current);
    this.#write(this.#file, state);
    return state;
  }

  /** For what has happened, whether it can be saved now or not. A file that fails for a moment is tried again. */
  note(next: Change<State>): void {
    const file = this.#file;
    const known = orElse(() => ({ state: this.current }), undefined);
    if (known) this.#loaded = { file, state: next(known.state) };
    else if (this.#waiting?.file === file) this.#waiting.changes.push(next);
    else this.#waiting = { file, changes: [next] };
    untilWritten(file, () => {
      // Another data folder may be in use by then, as in tests.
      if (this.#file === file) this.#write(file, this.current);
    });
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
    if (this.#loaded) forgetLateWrite(this.#loaded.file);
    if (this.#waiting) forgetLateWrite(this.#waiting.file);
    this.#loaded = undefined;
    this.#waiting = undefined;
  }

  #read(file: string): unknown {
    const { sealed, accepts = isRecord } = this.#form;
    if (!sealed) return readStoredJson(file, accepts);
    // Only this program can have sealed it.
    return parseJson(readSealedText(file) ?? '');
  }

  #write(file: string, state: State): void {
    const { sealed, toStored = (all) => all, ...format } = this.#form;
    if (sealed) replaceSealedFile(file, JSON.stringify(toStored(state)));
    else writeStoredJson(file, toStored(state), format);
    this.#loaded = { file, state };
    forgetLateWrite(file);
  }
}
