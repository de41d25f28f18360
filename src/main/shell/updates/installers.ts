// The installers on disk: the one staged for the next update, and the one kept to roll back to.
import fs from 'node:fs';
import path from 'node:path';
import type { UpdateOffer } from '../../../shared/updates/update-state.ts';
import { logger } from '../../core/log/logger.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { sizeOf } from '../../core/store/file-facts.ts';
import { fileNamesIn } from '../../core/store/upkeep.ts';
import { changeMarker, readMarker, type StagedRecord } from './marker.ts';
import { installerName, isVersion } from './versions.ts';

const log = logger('update');

const STAGING_FOLDER = 'updates';
const ROLLBACK_FOLDER = 'update-rollback';

export function stagedPath(version: string): string {
  return dataPath(STAGING_FOLDER, installerName(version));
}

export function isStaged({ version, size }: Pick<UpdateOffer, 'version' | 'size'>): boolean {
  const onDisk = isVersion(version) ? sizeOf(stagedPath(version)) : 0;
  return onDisk > 0 && (size === 0 || onDisk === size);
}

/** The marker's staged record, while its file is still what it says. */
export function stagedFromMarker(): StagedRecord | undefined {
  const { staged } = readMarker();
  return staged && staged.size > 0 && isStaged(staged) ? staged : undefined;
}

export function recordStaged({ version, url }: UpdateOffer, size: number): void {
  const source = url ? 'feed' : 'folder';
  const { staged } = readMarker();
  if (staged?.version === version && staged.size === size && staged.source === source) return;
  changeMarker({ staged: { version, size, source } });
}

function emptyFolder(folder: string, except?: string): void {
  for (const name of fileNamesIn(folder).filter((found) => found !== except)) {
    try {
      fs.rmSync(path.join(folder, name));
    } catch {
      // A virus scanner may have it open. The next sweep takes it.
    }
  }
}

/** Leaves only the installer of `keep` staged; without one, nothing. */
export function sweepStaged(keep?: string): void {
  emptyFolder(dataPath(STAGING_FOLDER), keep && installerName(keep));
}

export function rollbackInstaller(version: string): string | null {
  const file = dataPath(ROLLBACK_FOLDER, installerName(version));
  return sizeOf(file) > 0 ? file : null;
}

/** The installer that brought `version` is the way back, should the next one not start. */
export function keepForRollback(version: string): void {
  try {
    if (!fs.existsSync(stagedPath(version))) return;
    fs.mkdirSync(dataPath(ROLLBACK_FOLDER), { recursive: true });
    emptyFolder(dataPath(ROLLBACK_FOLDER));
    fs.renameSync(stagedPath(version), dataPath(ROLLBACK_FOLDER, installerName(version)));
    log.info(`kept the ${version} installer to roll back to`);
  } catch (error) {
    log.warn('could not keep the installer for rollback:', error);
  }
}
