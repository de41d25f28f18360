// A state that is read from its file once, lives in memory, and is saved whole. What the program keeps is kept like this.
// Of a large list only the changed rows are saved at once, and the whole once nothing has changed for a while.
//
//   const songs = new KeptState('songs.json', readSongs);
//   songs.change((before) => [...before, song]); // the user asked for it: it is saved, or it throws and nothing changed
//   counts.note((before) => before + 1);         // it happened: it is saved as soon as that is possible
import fs from 'node:fs';
import { orElse } from '../../../shared/basics/attempt.ts';
import { oneAtATime } from '../../../shared/basics/in-turn.ts';
import { asRecord, isRecord, parseJson } from '../../../shared/basics/records.ts';
import { removePatiently } from './atomic-file.ts';
import { dataPath } from './data-folder.ts';
import { sizeOf } from './file-facts.ts';
import { type FileStamp, sameStamp, stampOf } from './file-stamp.ts';
import {
  isLateChanges,
  lateFileOf,
  removeLateChanges,
  withLateChanges,
  type LateChanges,
} from './late-changes.ts';
import { rebase } from './rebase.ts';
import { rowChanges, withRowChanges } from './row-changes.ts';
import { readSealedText, replaceSealedFile } from './sealed.ts';
import {
  gentlyWrittenFileOf,
  readJsonFile,
  readListGently,
  readStoredJson,
  type StoredJsonOptions,
  writeListGently,
  writeStoredJson,
} from './stored-json.ts';
import { forgetLateWrite, lookBeforeEnd, untilWritten, writeInQuiet } from './until-written.ts';
import { removeQuietly } from './upkeep.ts';

export interface KeptForm<State> extends StoredJsonOptions {
  /** Encrypts the file. Where the system protects no key, the state lasts until the program ends. */
  sealed?: boolean;
  /** Whether a file that holds this is sound. Any record is, when nothing is said. */
  accepts?: (stored: unknown) => stored is object;
  /** What is stored of the state; by default all of it. */
  toStored?: (state: State) => unknown;
  /**
   * The list that can make the file large: records with ids, which are replaced and never changed in place. Not for a
   * sealed file.
   */
  rows?: string;
}

/** A larger file takes too long to be written whole while somebody waits. */
const LARGE_BYTES = 256 * 1024;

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
  #ahead: Promise<void> | undefined;
  /** What the file itself holds, where that is known. */
  #inFile: State | undefined;
  /** The file as it was last read or written. */
  #stamp: FileStamp | undefined;
  #isWritingGently = false;
  /** A slow disk may still be at one gentle writing when the next is due. */
  readonly #inTurn = oneAtATime();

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
    if (this.#loaded?.file === file) return this.#withEdits(this.#loaded);
    this.#stamp = stampOf(file);
    const late = this.#readLate(file);
    const readFile = () => this.#read(file);
    let state = this.#clean(late ? withLateChanges(late, readFile) : readFile());
    this.#inFile = late ? undefined : state;
    if (this.#waiting?.file === file) for (const next of this.#waiting.changes) state = next(state);
    this.#waiting = undefined;
    this.#loaded = { file, state };
    this.#hasLateFile = late !== undefined;
    if (this.#hasLateFile) this.#saveInTime(file);
    return state;
  }

  /**
   * Somebody may have edited the file while the program runs. What it did not have yet goes on top. An earlier file, which
   * a sync program puts back, is no edit.
   */
  #withEdits({ file, state }: { file: string; state: State }): State {
    const found = this.#form.sealed || this.#isWritingGently ? undefined : stampOf(file);
    if (!found || !this.#stamp || found.mtimeMs <= this.#stamp.mtimeMs) return state;
    const reading = readJsonFile(file, this.#form.accepts ?? isRecord);
    if (reading.state === 'unreadable') return state;
    this.#stamp = found;
    if (reading.state !== 'ok') {
      // The writing sets it aside.
      this.#saveInTime(file);
      return state;
    }
    const edited = this.#clean(reading.value);
    const next = this.#inFile === state ? edited : this.#clean(this.#withUnsaved(state, reading.value));
    this.#inFile = edited;
    this.#loaded = { file, state: next };
    return next;
  }

  #withUnsaved(state: State, stored: unknown): unknown {
    const { rows } = this.#form;
    const before = this.#inFile && this.#toStored(this.#inFile);
    const after = this.#toStored(state);
    return rows ? withRowChanges(rowChanges(rows, before, after), stored) : rebase(before, after, stored);
  }

  /** Reads a large file before its first use, which would have to wait for all of it. */
  readAhead(): Promise<void> {
    this.#ahead ??= this.#readGently().finally(() => (this.#ahead = undefined));
    return this.#ahead;
  }

  async #readGently(): Promise<void> {
    const { rows } = this.#form;
    const file = this.#file;
    const isUnread = () => this.#loaded?.file !== file && !this.#waiting && !fs.existsSync(lateFileOf(file));
    if (!rows || sizeOf(file) < LARGE_BYTES || !isUnread()) return;
    const record = await readListGently(file, rows);
    if (!record || !isUnread() || this.#file !== file) return;
    const state = this.#clean(record);
    this.#inFile = state;
    this.#stamp = stampOf(file);
    this.#loaded = { file, state };
  }

  /** For what somebody asked for. Throws when it cannot be saved; the state is then as it was. */
  change(next: Change<State>): State {
    const state = next(this.current);
    this.#save(this.#file, state);
    return state;
  }

  /** For what has happened, whether it can be saved now or not. False when that is still to come. */
  note(next: Change<State>): boolean {
    const file = this.#file;
    const known = orElse(() => ({ state: this.current }), undefined);
    if (known) this.#loaded = { file, state: next(known.state) };
    else if (this.#waiting?.file === file) this.#waiting.changes.push(next);
    else this.#waiting = { file, changes: [next] };
    return this.#saveInTime(file);
  }

  /** A file that fails for a moment is tried again. */
  #saveInTime(file: string): boolean {
    // Another data folder may be in use by then, as in tests.
    const isOurs = () => this.#file === file;
    return untilWritten(
      file,
      () => isOurs() && this.#save(file, this.current),
      () => isOurs() && this.#storeLate(file, this.#lateChanges(file)),
    );
  }

  #lateChanges(file: string): LateChanges {
    if (this.#loaded?.file === file) return { after: this.#toStored(this.#loaded.state) };
    const earlier = this.#readLate(file);
    let state = this.#clean(earlier?.after);
    const before = earlier?.after === undefined ? structuredClone(this.#toStored(state)) : earlier.before;
    for (const next of this.#waiting?.changes ?? []) state = next(state);
    return { rows: earlier?.rows, before, after: this.#toStored(state) };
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
    for (const known of [this.#loaded, this.#waiting]) if (known) this.#forgetWrites(known.file);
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

  #store(file: string, content: unknown, hasNoCopy = false): void {
    const { sealed, ...format } = this.#form;
    if (sealed) replaceSealedFile(file, JSON.stringify(content), { hasNoCopy });
    else writeStoredJson(file, content, { ...format, hasNoCopy });
  }

  #storeLate(file: string, changes: LateChanges): void {
    this.#store(lateFileOf(file), changes, true);
  }

  #toStored(state: State): unknown {
    return this.#form.toStored ? this.#form.toStored(state) : state;
  }

  /** On disk, but perhaps not all of it in its own file yet. */
  #save(file: string, state: State): void {
    const { rows } = this.#form;
    if (!rows || !this.#inFile || sizeOf(file) < LARGE_BYTES) return this.#write(file, state);
    const changes = rowChanges(rows, this.#toStored(this.#inFile), this.#toStored(state));
    this.#storeLate(file, { rows: changes });
    this.#hasLateFile = true;
    this.#loaded = { file, state };
    writeInQuiet(
      lateFileOf(file),
      () => this.#file === file && this.#write(file, this.current),
      () => this.#inTurn(() => this.#writeGently(file, rows)),
    );
  }

  #write(file: string, state: State): void {
    this.#store(file, this.#toStored(state));
    this.#loaded = { file, state };
    // The program may end before a gentle writing has removed its own.
    if (this.#hasLateFile) removeQuietly(gentlyWrittenFileOf(file));
    this.#noteWritten(file, state);
  }

  async #writeGently(file: string, rows: string): Promise<void> {
    const loaded = this.#loaded;
    if (this.#file !== file || loaded?.file !== file) return;
    const record = asRecord(this.#toStored(loaded.state));
    // What changes meanwhile brings a writing of its own.
    const isLatest = () => this.#loaded === loaded;
    this.#isWritingGently = true;
    try {
      if (await writeListGently(file, record, rows, this.#form, isLatest))
        this.#noteWritten(file, loaded.state);
    } finally {
      this.#isWritingGently = false;
    }
  }

  #noteWritten(file: string, state: State): void {
    this.#inFile = state;
    this.#stamp = stampOf(file);
    this.#watch(file);
    if (this.#hasLateFile) this.#hasLateFile = !removeLateChanges(file);
    this.#forgetWrites(file);
  }

  /** A sync program may put an earlier file in its place, which would be what the next start reads. */
  #watch(file: string): void {
    lookBeforeEnd(file, () => {
      if (this.#file !== file || this.#loaded?.file !== file) return;
      const state = this.current;
      const found = stampOf(file);
      if (found && !sameStamp(found, this.#stamp)) this.#write(file, state);
    });
  }

  #forgetWrites(file: string): void {
    forgetLateWrite(file);
    forgetLateWrite(lateFileOf(file));
  }
}
