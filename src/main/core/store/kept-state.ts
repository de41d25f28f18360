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
import {
  isLateChanges,
  lateFileOf,
  removeLateChanges,
  withLateChanges,
  type LateChanges,
} from './late-changes.ts';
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
  #hasLateFile = false;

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
    const late = this.#readLate(file);
    const readFile = () => this.#read(file);
    let state = this.#clean(late ? withLateChanges(late, readFile) : readFile());
    if (this.#waiting?.file === file) for (const next of this.#waiting.changes) state = next(state);
    this.#waiting = undefined;
    this.#loaded = { file, state };
    this.#hasLateFile = late !== undefined;
    if (this.#hasLateFile) this.#saveInTime(file);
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
    this.#saveInTime(file);
  }

  #saveInTime(file: string): void {
    // Another data folder may be in use by then, as in tests.
    const isOurs = () => this.#file === file;
    untilWritten(
      file,
      () => isOurs() && this.#write(file, this.current),
      () => isOurs() && this.#store(lateFileOf(file), this.#lateChanges(file)),
    );
  }

  #lateChanges(file: string): LateChanges {
    const { toStored = (all) => all } = this.#form;
    if (this.#loaded?.file === file) return { after: toStored(this.#loaded.state) };
    const earlier = this.#readLate(file);
    let state = this.#clean(earlier?.after);
    const before = earlier ? earlier.before : structuredClone(toStored(state));
    for (const next of this.#waiting?.changes ?? []) state = next(state);
    return { before, after: toStored(state) };
  }

  /** Goes back to the state of a file that is not there. One that cannot be removed now is emptied when it can. */
  remove(): void {
    const file = this.#file;
    this.forget();
    this.#loaded = { file, state: this.#clean(undefined) };
    try {
      removePatiently(file);
      removePatiently(lateFileOf(file));
    } catch {
      this.#hasLateFile = true;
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

  #read(file: string, accepts = this.#form.accepts ?? isRecord): unknown {
    if (!this.#form.sealed) return readStoredJson(file, accepts);
    // Only this program can have sealed it.
    return parseJson(readSealedText(file) ?? '');
  }

  #readLate(file: string): LateChanges | undefined {
    const late = this.#read(lateFileOf(file), isLateChanges);
    return isLateChanges(late) ? late : undefined;
  }

  #store(file: string, content: unknown): void {
    const { sealed, ...format } = this.#form;
    if (sealed) replaceSealedFile(file, JSON.stringify(content));
    else writeStoredJson(file, content, format);
  }

  #write(file: string, state: State): void {
    const { toStored = (all) => all } = this.#form;
    this.#store(file, toStored(state));
    if (this.#hasLateFile) this.#hasLateFile = !removeLateChanges(file);
    this.#loaded = { file, state };
    forgetLateWrite(file);
  }
}
