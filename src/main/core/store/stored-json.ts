// JSON files that survive crashes, damage and locks. A missing file reads as nothing, a damaged one is set aside and
// reads as nothing too. One that cannot be read now is neither: reading it throws, and so does writing it unseen.
//
//   const notes = readStoredJson(dataPath('notes.json'), isRecord) ?? {};
//   writeStoredJson(dataPath('notes.json'), notes);
import { writeFile } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { asNumber, asRecord, type UnknownRecord } from '../../../shared/basics/records.ts';
import { logger } from '../log/logger.ts';
import {
  makeRoom,
  markDamaged,
  markSound,
  noteFailedWrite,
  readWhole,
  readWholeInTime,
  recoverFile,
  renamePatiently,
  setAside,
  writeFileAtomic,
} from './atomic-file.ts';
import { jsonPieces, readJsonPieces } from './json-pieces.ts';
import { copyOf, copyStored, copyStoredGently } from './second-copy.ts';
import { removeQuietly } from './upkeep.ts';

const log = logger('store');

/** Notepad and Windows PowerShell put one in front of what they save. */
const BYTE_ORDER_MARK = /^\uFEFF/;

/** "damaged" is about the content. "unreadable" is about this attempt: the content may well be sound. */
export type JsonReading<T> =
  | { state: 'ok'; value: T }
  | { state: 'missing' }
  | { state: 'damaged'; problem: string }
  | { state: 'unreadable'; problem: string; error: unknown };

export interface StoredJsonOptions {
  indent?: number;
  mode?: number;
  /** Ends the file with a line feed, as text editors do. */
  endLine?: boolean;
  /** For a file that is itself a copy, or lasts for a moment. */
  hasNoCopy?: boolean;
}

/** The version of each file that names one. A program that was rolled back may know only part of what it holds. */
const versions = new Map<string, number>();

function versionOf(value: unknown): number {
  const { version, v } = asRecord(value);
  return asNumber(version) || asNumber(v);
}

function examine<T>(file: string, accepts: (value: unknown) => value is T): JsonReading<T> {
  let content: Buffer | undefined;
  try {
    content = readWhole(file);
  } catch (error) {
    return { state: 'unreadable', problem: errorMessage(error), error };
  }
  if (!content) return { state: 'missing' };
  try {
    const value: unknown = JSON.parse(content.toString().replace(BYTE_ORDER_MARK, ''));
    return accepts(value)
      ? { state: 'ok', value }
      : { state: 'damaged', problem: 'it holds the wrong kind of value' };
  } catch {
    // The parser's own message quotes the file, which must not reach the log.
    return { state: 'damaged', problem: 'it is not valid JSON' };
  }
}

/** Changes nothing on disk and never throws: for stores that keep a backup and recover by themselves. */
export function readJsonFile<T>(file: string, accepts: (value: unknown) => value is T): JsonReading<T> {
  const reading = examine(file, accepts);
  if (reading.state === 'damaged') markDamaged(file);
  if (reading.state === 'ok') noteVersion(file, reading.value);
  return reading;
}

function noteVersion(file: string, value: unknown): void {
  const version = versionOf(value);
  if (version > 0) versions.set(file, version);
  else versions.delete(file);
}

/**
 * Call before replacing a file by other means than `writeStoredJson`. Sets it aside when it is damaged, or of a later
 * version than what takes its place; throws when that is not possible, or when it could not be read.
 */
export function makeRoomForVersion(file: string, nextVersion = Infinity): void {
  makeRoom(file);
  if ((versions.get(file) ?? 0) <= nextVersion) return;
  setAside(file, 'newer');
  versions.delete(file);
}

/** For a damaged file, whose renaming can wait: the next write of the file tries again. */
export function trySetAside(file: string): void {
  try {
    makeRoom(file);
  } catch (error) {
    log.warn(`could not set ${path.basename(file)} aside: ${errorMessage(error)}`);
  }
}

/** Undefined when `readStoredJson` has to look at the file. */
export async function readListGently(file: string, list: string): Promise<UnknownRecord | undefined> {
  try {
    const bytes = await readWholeInTime(file);
    if (!bytes) return undefined;
    const record = await readJsonPieces(bytes, list);
    markSound(file);
    noteVersion(file, record);
    return record;
  } catch {
    return undefined;
  }
}

/** `readJsonFile`, where a second copy that is sound takes the place of a damaged file. */
export function readJsonOrCopy<T>(file: string, accepts: (value: unknown) => value is T): JsonReading<T> {
  const reading = readJsonFile(file, accepts);
  if (reading.state !== 'damaged') return reading;
  const copy = examine(copyOf(file), accepts);
  if (copy.state === 'unreadable') return copy;
  if (copy.state !== 'ok') return reading;
  log.warn(`${path.basename(file)} was damaged (${reading.problem}): its second copy takes its place`);
  noteVersion(file, copy.value);
  recoverFile(file);
  return copy;
}

/** The file's value, or undefined when it is missing or damaged. Throws, in words for the user, while it cannot be read. */
export function readStoredJson<T>(file: string, accepts: (value: unknown) => value is T): T | undefined {
  const reading = readJsonOrCopy(file, accepts);
  if (reading.state === 'unreadable') throw reading.error;
  if (reading.state === 'ok') return reading.value;
  if (reading.state === 'damaged') {
    log.error(`could not read ${path.basename(file)}: ${reading.problem}`);
    trySetAside(file);
  }
  return undefined;
}

/** Throws when it could not be written; the file is then as it was. */
export function writeStoredJson(
  file: string,
  value: unknown,
  { indent, mode, endLine = false, hasNoCopy = false }: StoredJsonOptions = {},
): void {
  const json = JSON.stringify(value, null, indent);
  // In two pieces, because joining a large text with one character copies it.
  writeFileAtomic(file, endLine ? [Buffer.from(json), Buffer.from('\n')] : json, {
    mode,
    beforeReplace() {
      makeRoomForVersion(file, versionOf(value));
      noteVersion(file, value);
    },
  });
  if (!hasNoCopy) copyStored(file);
}

/** Where `writeListGently` gathers the new content. */
export function gentlyWrittenFileOf(file: string): string {
  return `${file}.tmp`;
}

/**
 * `writeStoredJson` for a record that one list makes large: it never holds the event loop for long. False, and the file
 * is as it was, when the record is no longer wanted once it has been written.
 */
export async function writeListGently(
  file: string,
  record: UnknownRecord,
  list: string,
  { indent, mode }: StoredJsonOptions,
  isWanted: () => boolean,
): Promise<boolean> {
  const temporary = gentlyWrittenFileOf(file);
  try {
    await writeFile(temporary, jsonPieces(record, list, indent), { mode, flush: true });
    if (!isWanted()) return false;
    makeRoomForVersion(file, versionOf(record));
    noteVersion(file, record);
    renamePatiently(temporary, file);
    await copyStoredGently(file);
    return true;
  } catch (error) {
    noteFailedWrite(error);
    throw error;
  } finally {
    removeQuietly(temporary);
  }
}
