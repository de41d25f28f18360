// update-state.json: what one launch tells the next about updates. The watcher reads it too.
import { answerOr } from '../../../shared/basics/attempt.ts';
import { asList, asRecord, isFiniteNumber, isRecord, oneOf } from '../../../shared/basics/records.ts';
import { type Said } from '../../../shared/language/said.ts';
import { logger } from '../../core/log/logger.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { readStoredJson, writeStoredJson } from '../../core/store/stored-json.ts';

const log = logger('update');

const INSTALL_WAYS = ['launch', 'idle', 'manual'] as const;

export type InstallHow = (typeof INSTALL_WAYS)[number];

export interface StagedRecord {
  version: string;
  size: number;
  source: 'feed' | 'folder';
}

export interface UpdateFailure {
  version: string;
  from: string;
  at: string;
  how: InstallHow;
  reason: Said;
  rolledBack: boolean;
}

export interface UpdateMarker {
  lastRunVersion?: string;
  appliedVersion?: string;
  appliedAt?: string;
  appliedFrom?: string | null;
  /** The last installs, oldest first. Only ever added to, for whoever looks into a broken machine. */
  history?: unknown[];
  /** Failed attempts by version. */
  attempts?: Record<string, number>;
  /** An `UpdateFailure`, kept for the same reader as the history. */
  lastFailure?: unknown;
  staged?: StagedRecord;
  /** The newest version that the feed offered when it last answered. */
  requiredVersion?: string;
  /** These four describe an install that was handed to the watcher and is not confirmed yet. */
  installingTo?: string;
  installingFrom?: string;
  installingHow?: InstallHow;
  installingAt?: string;
}

export function markerPath(): string {
  return dataPath('update-state.json');
}

function text(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}

function stagedOf(value: unknown): StagedRecord | undefined {
  const { version, size, source } = asRecord(value);
  if (typeof version !== 'string' || !isFiniteNumber(size)) return undefined;
  return { version, size, source: source === 'feed' ? 'feed' : 'folder' };
}

/** Empty also while it cannot be read; it is not written over then. */
export function readMarker(): UpdateMarker {
  const stored = answerOr(() => readStoredJson(markerPath(), isRecord), {});
  const attempts = Object.entries(asRecord(stored.attempts)).map(([version, count]) => [
    version,
    Number(count) || 0,
  ]);
  return {
    lastRunVersion: text(stored.lastRunVersion),
    appliedVersion: text(stored.appliedVersion),
    appliedAt: text(stored.appliedAt),
    appliedFrom: stored.appliedFrom === null ? null : text(stored.appliedFrom),
    history: asList(stored.history),
    attempts: Object.fromEntries(attempts),
    lastFailure: stored.lastFailure,
    staged: stagedOf(stored.staged),
    requiredVersion: text(stored.requiredVersion),
    installingTo: text(stored.installingTo),
    installingFrom: text(stored.installingFrom),
    installingHow: oneOf(stored.installingHow, INSTALL_WAYS, undefined),
    installingAt: text(stored.installingAt),
  };
}

/** False when it could not be written. */
export function writeMarker(marker: UpdateMarker): boolean {
  try {
    writeStoredJson(markerPath(), marker);
    return true;
  } catch (error) {
    log.error('could not write the state of the updates:', error);
    return false;
  }
}

/** A field that is set to undefined is removed. */
export function changeMarker(change: UpdateMarker): boolean {
  return writeMarker({ ...readMarker(), ...change });
}
