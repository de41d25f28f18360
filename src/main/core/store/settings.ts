// The settings store: every caller gets a complete, current record of its own, and changes are saved at once.
import { Emitter } from '../../../shared/basics/emitter.ts';
import { asRecord, isRecord, type UnknownRecord } from '../../../shared/basics/records.ts';
import { SYSTEM_TROUBLES } from '../../../shared/basics/plain-trouble.ts';
import { chordsGivenUp } from '../../../shared/hotkeys/conflicts.ts';
import { HOTKEY_FIELDS } from '../../../shared/hotkeys/fields.ts';
import { defaultSettingsFor } from '../../../shared/settings/defaults.ts';
import { typeOf } from '../../../shared/settings/read-patch.ts';
import { MERGED_BLOCKS, type Settings, type SettingsPatch } from '../../../shared/settings/settings.ts';
import { logger } from '../log/logger.ts';
import { runningOs } from '../machine/os.ts';
import { sameStamp, stampOf, type FileStamp } from './file-stamp.ts';
import { describeDefaultsOn, migrateEverythingOn } from './migrations/defaults-on.ts';
import { readDefaultsOnEvidence } from './migrations/defaults-on-evidence.ts';
import { applyHotkeyRepairs, applyLinuxKeyRepairs } from './migrations/hotkey-repairs.ts';
import { migrateSettings } from './migrations/migrate.ts';
import {
  hasSettings,
  readSettingsFile,
  settingsBackupPath,
  settingsPath,
  writeSettingsAtomic,
} from './settings-file.ts';

const log = logger('store');

/** File times advance in ticks. Within this long of a change, a second one could leave the same stamp. */
const STAMP_SETTLES_MS = 20;

/** A complete record, with whatever other keys the file held. */
type StoredSettings = Settings & UnknownRecord;

interface Snapshot {
  file: string;
  /** Absent while the file may differ from `settings` without showing it. */
  stamp: FileStamp | undefined;
  settings: StoredSettings;
  /** The file was never read in this run, and cannot be read now. Nothing built on this record may replace it. */
  standsIn: boolean;
  /** The keys that hold a block or a list. */
  nestedKeys: string[];
}

let snapshot: Snapshot | undefined;

const saved = new Emitter<[settings: Settings, patch: SettingsPatch]>();

/** After every successful `setSettings`. The windows and the launch-at-login item follow the settings through this. */
export const onSettingsSaved = saved.on;

/** A new default record for this machine. */
export function defaultSettings(): Settings {
  return defaultSettingsFor(runningOs());
}

/** Cheap enough for the key path: one status call while the file is unchanged. */
export function getSettings(): Settings {
  const file = settingsPath();
  const stamp = stampOf(file);
  if (snapshot?.file !== file || !sameStamp(snapshot.stamp, stamp)) snapshot = takeSnapshot(file, stamp);
  const copy = { ...snapshot.settings };
  for (const key of snapshot.nestedKeys) copy[key] = copyJson(copy[key]);
  return copy;
}

/** Returns the complete record as written. Throws, with the file unchanged, when it cannot be written. */
export function setSettings(patch: SettingsPatch): Settings {
  const current = getSettings();
  if (snapshot?.standsIn) throw new Error(SYSTEM_TROUBLES.own);
  const changed: UnknownRecord = { ...current, ...patch };
  for (const block of MERGED_BLOCKS) changed[block] = { ...current[block], ...asRecord(patch[block]) };
  const next = overDefaults(changed);
  Object.assign(next, chordsGivenUp(current, next));
  applyHotkeyRepairs(next, 'refused a shortcut that could never fire');
  writeSettingsAtomic(next);
  snapshot = undefined;
  saved.emit(next, patch);
  return next;
}

/** Several times faster than `structuredClone`, which alone would use up the time that a read may take. */
function copyJson(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(copyJson);
  if (!isRecord(value)) return value;
  const copy = { ...value };
  for (const key in copy) if (typeof copy[key] === 'object') copy[key] = copyJson(copy[key]);
  return copy;
}

/** Whoever reads a setting counts on its type. One of another type, which only a hand can have written, gives way. */
function ofRightType(value: unknown, fallback: unknown): unknown {
  if (fallback !== null && typeOf(value) !== typeOf(fallback)) return fallback;
  if (!isRecord(value) || !isRecord(fallback)) return value;
  const block = { ...value };
  for (const key in fallback)
    if (block[key] !== undefined) block[key] = ofRightType(block[key], fallback[key]);
  return block;
}

/** Stored keys win, and blocks are not merged. */
function overDefaults(record: UnknownRecord): StoredSettings {
  const defaults = defaultSettings();
  const settings: StoredSettings = { ...defaults, ...record };
  for (const [key, fallback] of Object.entries(defaults)) {
    settings[key] = settings[key] === undefined ? fallback : ofRightType(settings[key], fallback);
  }
  return settings;
}

function takeSnapshot(file: string, stamp: FileStamp | undefined): Snapshot {
  const settled = stamp !== undefined && Math.abs(Date.now() - stamp.mtimeMs) > STAMP_SETTLES_MS;
  const { settings, matchesFile, standsIn = false } = loadSettings(file);
  const nestedKeys = Object.keys(settings).filter((key) => typeof settings[key] === 'object');
  return { file, stamp: settled && matchesFile ? stamp : undefined, settings, standsIn, nestedKeys };
}

function loadSettings(
  file: string,
): Pick<Snapshot, 'settings'> & { matchesFile: boolean; standsIn?: boolean } {
  const reading = readSettingsFile(file);
  if (reading.state === 'ok') {
    const { settings, changed } = upgrade(reading.value);
    if (changed) persist(settings, 'could not persist the migrated settings:');
    return { settings, matchesFile: !changed };
  }
  const known = snapshot?.file === file ? snapshot : undefined;
  // The file may be sound and only locked, so what was read before stands in for it and nothing is written.
  if (reading.state === 'unreadable' && known)
    return { settings: known.settings, matchesFile: false, standsIn: known.standsIn };
  // The first start; or it was deleted or spoilt while the program runs, which knows what an earlier hand has changed in it.
  const held = known?.standsIn || reading.state === 'unreadable' ? undefined : known?.settings;
  if (held || (reading.state === 'missing' && !hasSettings())) {
    const settings = held ?? overDefaults({});
    persist(settings, 'could not create settings.json:');
    return { settings, matchesFile: false };
  }
  const backup = readBackup();
  const { settings } = upgrade(backup.value);
  if (reading.state === 'unreadable' || !backup.readable)
    return { settings, matchesFile: false, standsIn: true };
  persist(settings, 'could not rewrite settings from the backup:');
  return { settings, matchesFile: false };
}

function readBackup(): { value: UnknownRecord; readable: boolean } {
  const backup = readSettingsFile(settingsBackupPath());
  if (backup.state === 'ok') {
    log.error('settings.json was unreadable — restored from settings.json.bak');
    return { value: backup.value, readable: true };
  }
  log.error('settings.json and its backup are both unreadable — starting from defaults');
  return { value: {}, readable: backup.state !== 'unreadable' };
}

/** Brings a record of any age up to date. */
function upgrade(stored: UnknownRecord): { settings: StoredSettings; changed: boolean } {
  const defaults = defaultSettings();
  // Every release has stored push-to-talk. A record without it has lost its bindings, and the migrations
  // would take them for unassigned.
  const lostBindings = 'hotkey' in stored ? [] : HOTKEY_FIELDS.map((field) => [field, defaults[field]]);
  const { settings: record, changed: migrated } = migrateSettings({
    ...Object.fromEntries(lostBindings),
    ...stored,
  });
  const needsDefaultsOn = !('defaultsOn' in record);
  if (needsDefaultsOn) {
    console.log(
      describeDefaultsOn(migrateEverythingOn(record, defaults, readDefaultsOnEvidence(), runningOs())),
    );
  }
  const settings = overDefaults(record);
  const movedChords = applyLinuxKeyRepairs(settings);
  return { settings, changed: migrated || needsDefaultsOn || movedChords };
}

function persist(settings: Settings, failure: string): void {
  try {
    writeSettingsAtomic(settings);
  } catch (error) {
    log.error(failure, error);
  }
}
