// JSON files that survive crashes and damage. A missing file reads as nothing, one that cannot be used is
// set aside and never overwritten, and a failed write reaches the caller.
//
//   const notes = readStoredJson(dataPath('notes.json'), isRecord) ?? {};
//   writeStoredJson(dataPath('notes.json'), notes);
import fs from 'node:fs';
import path from 'node:path';
import { errorCode, errorMessage } from '../../../shared/basics/errors.ts';
import { asNumber, asRecord } from '../../../shared/basics/records.ts';
import { logger } from '../log/logger.ts';
import { setAside, writeFileAtomic } from './atomic-file.ts';

const log = logger('store');

/** Notepad and Windows PowerShell put one in front of what they save. */
const BYTE_ORDER_MARK = /^\uFEFF/;

/** "damaged" is about the content. "unreadable" is about this attempt: the content may well be sound. */
export type JsonReading<T> =
  | { state: 'ok'; value: T }
  | { state: 'missing' }
  | { state: 'damaged' | 'unreadable'; problem: string };

export interface StoredJsonOptions {
  indent?: number;
  mode?: number;
  /** Ends the file with a line feed, as text editors do. */
  endLine?: boolean;
}

/** Files whose last reading failed. Whoever writes one now has not seen what it holds. */
const unusable = new Set<string>();

/** The version of each file that names one. A program that was rolled back may know only part of what it holds. */
const versions = new Map<string, number>();

function versionOf(value: unknown): number {
  const { version, v } = asRecord(value);
  return asNumber(version) || asNumber(v);
}

function examine<T>(file: string, accepts: (value: unknown) => value is T): JsonReading<T> {
  let text: string;
  try {
    text = fs.readFileSync(file, 'utf8');
  } catch (error) {
    return errorCode(error) === 'ENOENT'
      ? { state: 'missing' }
      : { state: 'unreadable', problem: errorMessage(error) };
  }
  try {
    const value: unknown = JSON.parse(text.replace(BYTE_ORDER_MARK, ''));
    return accepts(value)
      ? { state: 'ok', value }
      : { state: 'damaged', problem: 'it holds the wrong kind of value' };
  } catch {
    // The parser's own message quotes the file, which must not reach the log.
    return { state: 'damaged', problem: 'it is not valid JSON' };
  }
}

/** Reads and changes nothing on disk: for stores that keep a backup and recover by themselves. */
export function readJsonFile<T>(file: string, accepts: (value: unknown) => value is T): JsonReading<T> {
  const reading = examine(file, accepts);
  if ('problem' in reading) unusable.add(file);
  else unusable.delete(file);
  if (reading.state === 'ok') noteVersion(file, reading.value);
  return reading;
}

function noteVersion(file: string, value: unknown): void {
  const version = versionOf(value);
  if (version > 0) versions.set(file, version);
  else versions.delete(file);
}

/**
 * Call before replacing a file. Sets it aside when its last reading failed, or when it was of a later version than what
 * takes its place; throws when that is not possible.
 */
export function setAsideIfUnusable(file: string, nextVersion = Infinity): void {
  if (!unusable.has(file) && (versions.get(file) ?? 0) <= nextVersion) return;
  setAside(file);
  unusable.delete(file);
  versions.delete(file);
}

/** The same, where a failure can wait: the next write of the file tries again. */
export function trySetAside(file: string): void {
  try {
    setAsideIfUnusable(file);
  } catch (error) {
    log.warn(`could not set ${path.basename(file)} aside: ${errorMessage(error)}`);
  }
}

/** The file's value, or undefined when it is missing or cannot be used. Never throws. */
export function readStoredJson<T>(file: string, accepts: (value: unknown) => value is T): T | undefined {
  const reading = readJsonFile(file, accepts);
  if (reading.state === 'ok') return reading.value;
  if (reading.state !== 'missing') log.error(`could not read ${path.basename(file)}: ${reading.problem}`);
  // An unreadable file stays until it is written: its lock may be gone by the next reading.
  if (reading.state === 'damaged') trySetAside(file);
  return undefined;
}

export function writeStoredJson(
  file: string,
  value: unknown,
  { indent, mode, endLine = false }: StoredJsonOptions = {},
): void {
  const json = JSON.stringify(value, null, indent);
  // In two pieces, because joining a large text with one character copies it.
  writeFileAtomic(file, endLine ? [Buffer.from(json), Buffer.from('\n')] : json, {
    mode,
    beforeReplace() {
      setAsideIfUnusable(file, versionOf(value));
      noteVersion(file, value);
    },
  });
}
