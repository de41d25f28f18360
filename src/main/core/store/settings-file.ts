// "settings.json" and its backup on disk.
import fs from 'node:fs';
import path from 'node:path';
import { errorCode } from '../../../shared/basics/errors.ts';
import { isRecord, type UnknownRecord } from '../../../shared/basics/records.ts';
import { logger } from '../log/logger.ts';
import { isLockedError, renamePatiently, writeDurably } from './atomic-file.ts';
import { dataPath } from './data-folder.ts';
import { copyOf, copyStored } from './second-copy.ts';
import { readJsonFile, makeRoomForVersion, trySetAside, type JsonReading } from './stored-json.ts';

const log = logger('store');

/** People read and edit this file. */
const INDENT = 2;

export function settingsPath(): string {
  return dataPath('settings.json');
}

export function settingsBackupPath(): string {
  return copyOf(settingsPath());
}

/** False before the first start. The backup alone is enough to bring the settings back. */
export function hasSettings(): boolean {
  return [settingsPath(), settingsBackupPath()].some((file) => fs.existsSync(file));
}

export function readSettingsFile(file: string): JsonReading<UnknownRecord> {
  const reading = readJsonFile(file, isRecord);
  if ('problem' in reading) log.error(`could not read ${path.basename(file)}:`, reading.problem);
  return reading;
}

/** A change is worth more than atomicity here: the backup covers a crash during the copy. */
function renameWithRetry(from: string, to: string): void {
  try {
    renamePatiently(from, to);
  } catch (error) {
    if (!isLockedError(error)) throw error;
    log.warn(`settings.json stayed locked (${errorCode(error)}); writing it in place instead`);
    fs.copyFileSync(from, to);
    fs.rmSync(from, { force: true });
  }
}

/** A file that is damaged is set aside. The backup is a copy of the new one, for a slip of the hand in that. */
export function writeSettingsAtomic(record: object): void {
  const file = settingsPath();
  const temporary = dataPath('settings.json.tmp');
  writeDurably(temporary, JSON.stringify(record, null, INDENT));
  if (readJsonFile(file, isRecord).state !== 'ok') makeRoomForVersion(file);
  renameWithRetry(temporary, file);
  trySetAside(settingsBackupPath());
  copyStored(file);
}
