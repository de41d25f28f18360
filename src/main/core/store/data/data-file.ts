// "flow-data.json": read from memory, checked against the file, and written in the background.
import fs from 'node:fs';
import path from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import { errorCode } from '../../../../shared/basics/errors.ts';
import { asList, asRecord, asString } from '../../../../shared/basics/records.ts';
import type { AppData } from '../../../../shared/data/app-data.ts';
import { logger } from '../../log/logger.ts';
import { awakeMs } from '../../machine/awake.ts';
import { unsaved } from '../file-troubles.ts';
import { markSound, noteFailedWrite, renamePatiently, writeDurably } from '../atomic-file.ts';
import { dataPath } from '../data-folder.ts';
import { loadData, type LoadedData } from './data-recovery.ts';
import { sameStamp, stampOf, type FileStamp } from '../file-stamp.ts';
import { jsonPieces } from '../json-pieces.ts';
import {
  isLateChanges,
  lateFileOf,
  removeLateChanges,
  withLateChanges,
  type LateChanges,
} from '../late-changes.ts';
import { rebase } from '../rebase.ts';
import { copyOf, copyStored } from '../second-copy.ts';
import { makeRoomForVersion, readStoredJson, writeStoredJson } from '../stored-json.ts';
import { nextTryIn } from '../until-written.ts';
import { removeQuietly } from '../upkeep.ts';
import { normalForm } from './data-form.ts';

const log = logger('store');

/** One dictation changes history, lexicon and counters in quick succession; they become one write. */
const FLUSH_DEBOUNCE_MS = 400;

/** The file has never named a version. One that does was written by a later program. */
const OWN_VERSION = 0;

/** Its rows, by the ids that they keep. */
function rowsOf(data: AppData | undefined): ReadonlySet<string> {
  return new Set(
    Object.values(data ?? {}).flatMap((rows) => asList(rows).map((row) => asString(asRecord(row).id))),
  );
}

class DataFile {
  readonly file: string;
  #data: AppData | undefined;
  #stamp: FileStamp | undefined;
  /** What the file had when it was last read or written. */
  #savedRows: ReadonlySet<string> = new Set();
  /** What stood in for the file when it could not be read, as it was before anything changed in it. */
  #standIn: AppData | undefined;
  /** What the last run could not save. It belongs on top of whatever the file holds. */
  #late: LateChanges | undefined;
  #hasLateFile: boolean;
  /** Counts changes. The record is dirty while the file holds an earlier one. */
  #revision = 0;
  #savedRevision = 0;
  #timer: Timer | undefined;
  #writing = false;
  /** In awake time: when the first of the background writes failed that have been failing since. */
  #failingSince: number | undefined;

  constructor(file: string) {
    this.file = file;
    this.#late = orElse(() => readStoredJson(lateFileOf(file), isLateChanges), undefined);
    this.#hasLateFile = this.#late !== undefined;
  }

  get #dirty(): boolean {
    return this.#savedRevision < this.#revision;
  }

  #load(lastKnown?: AppData): LoadedData {
    const loaded = loadData(this.file, lastKnown);
    if (!this.#late) return loaded;
    const data = normalForm(asRecord(withLateChanges(this.#late, () => loaded.data)));
    return { ...loaded, data, matchesFile: false };
  }

  read(): AppData {
    if (this.#data && this.#dirty) return this.#data;
    const stamp = stampOf(this.file);
    if (this.#data && sameStamp(this.#stamp, stamp)) return this.#data;
    // Its folder was deleted while the program runs, which still knows what was in the file.
    const isThere = [this.file, copyOf(this.file)].some((file) => fs.existsSync(file));
    if (this.#data && !this.#standIn && !isThere) {
      this.write(this.#data);
      return this.#data;
    }
    const { data, matchesFile, standsIn } = this.#load(this.#data);
    this.#data = data;
    this.#savedRows = rowsOf(data);
    this.#standIn = standsIn ? structuredClone(data) : undefined;
    this.#stamp = matchesFile ? (stamp ?? stampOf(this.file)) : undefined;
    // A stand-in gathers what changes, until the writing finds that the file can be read.
    if (this.#late || standsIn) this.write(data);
    return data;
  }

  /** What it holds is not known yet. */
  get standsIn(): boolean {
    return this.#standIn !== undefined;
  }

  write(data: AppData): void {
    this.#data = data;
    this.#revision++;
    if (!this.#writing) this.#schedule();
  }

  /** Brings what was changed in a stand-in over to the file's own content. Throws while that cannot be read. */
  #leaveStandIn(): void {
    if (!this.#standIn || !this.#data) return;
    const { data, standsIn } = this.#load();
    if (standsIn) throw new Error('what it holds cannot be read now');
    this.#data = normalForm(asRecord(rebase(this.#standIn, this.#data, data)));
    this.#standIn = undefined;
    // It was held as well, and has nothing that the file lacks.
    markSound(copyOf(this.file));
  }

  flushNow(): void {
    this.cancelFlush();
    if (!this.#dirty) return;
    // Not the background write's name: that one may still have its file open.
    const temporary = `${this.file}.now.tmp`;
    try {
      this.#leaveStandIn();
      writeDurably(temporary, JSON.stringify(this.#data));
      this.#replaceWith(temporary, this.#revision, renamePatiently);
      // The program may end before the background write has removed its own.
      if (this.#writing) removeQuietly(`${this.file}.tmp`);
    } catch (error) {
      log.error('could not save the data file on the way out:', error);
      this.#keepForNextStart();
    }
  }

  #keepForNextStart(): void {
    if (!this.#data) return;
    const { before } = this.#late ?? { before: this.#standIn };
    try {
      writeStoredJson(lateFileOf(this.file), { before, after: this.#data }, { hasNoCopy: true });
      this.#hasLateFile = true;
    } catch (error) {
      log.error('could not keep the changes beside the data file:', error);
      unsaved.emit('lost');
    }
  }

  cancelFlush(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }

  #schedule(): void {
    if (this.#timer) return;
    const delay = this.#failingSince === undefined ? FLUSH_DEBOUNCE_MS : nextTryIn(this.#failingSince);
    this.#timer = setTimeout(() => void this.#flushData(), delay);
  }

  async #flushData(): Promise<void> {
    this.#timer = undefined;
    this.#writing = true;
    const revision = this.#revision;
    const temporary = `${this.file}.tmp`;
    try {
      this.#leaveStandIn();
      const content = jsonPieces(asRecord(this.read()), 'transcripts');
      await fs.promises.mkdir(path.dirname(this.file), { recursive: true });
      await fs.promises.writeFile(temporary, content, { flush: true });
      // `flushNow` may have saved this revision, or a later one, in the meantime.
      if (this.#savedRevision < revision) this.#replaceWith(temporary, revision, fs.renameSync);
      else await fs.promises.rm(temporary, { force: true });
      this.#failingSince = undefined;
    } catch (error) {
      // Half of it would keep a full disk full.
      await fs.promises.rm(temporary, { force: true }).catch(() => {});
      noteFailedWrite(error);
      if (this.#failingSince === undefined) log.error('could not save the data file:', error);
      this.#failingSince ??= awakeMs();
    }
    this.#writing = false;
    if (this.#dirty) this.#schedule();
  }

  #replaceWith(temporary: string, revision: number, rename: (from: string, to: string) => void): void {
    makeRoomForVersion(this.file, OWN_VERSION);
    try {
      makeRoomForVersion(copyOf(this.file));
      fs.renameSync(this.file, copyOf(this.file));
    } catch (error) {
      if (errorCode(error) !== 'ENOENT') log.warn('could not refresh the backup of the data file:', error);
    }
    rename(temporary, this.file);
    // The backup is the version before, unless that still has what was deleted since.
    const rows = rowsOf(this.#data);
    if (!this.#savedRows.isSubsetOf(rows)) copyStored(this.file);
    this.#savedRows = rows;
    this.#savedRevision = revision;
    this.#stamp = stampOf(this.file);
    this.#late = undefined;
    if (this.#hasLateFile) this.#hasLateFile = !removeLateChanges(this.file);
  }
}

let open: DataFile | undefined;

function dataFile(): DataFile {
  const file = dataPath('flow-data.json');
  if (open?.file !== file) {
    open?.cancelFlush();
    open = new DataFile(file);
  }
  return open;
}

/** The store's own record: change it and hand it to `writeData` without awaiting in between, and do not keep it. */
export function readData(): AppData {
  return dataFile().read();
}

export function writeData(data: AppData): void {
  dataFile().write(data);
}

/** The record stands in for a file that cannot be read now, so what it lacks may well be there. */
export function dataStandsIn(): boolean {
  readData();
  return dataFile().standsIn;
}

/** Saves pending changes before returning. For quitting. */
export function flushDataNow(): void {
  open?.flushNow();
}
