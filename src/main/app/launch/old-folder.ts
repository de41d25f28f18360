// Brings the user's data across from the folder of the program's earlier name.
import fs from 'node:fs';
import path from 'node:path';
import { logger } from '../../core/log/logger.ts';
import { dataPath, oldDataPath } from '../../core/store/data-folder.ts';

const log = logger('migrate');

/** Large, and made again on demand. */
const NOT_COPIED = 'voice-cache';

function holdsSettings(folder: string): boolean {
  return fs.existsSync(path.join(folder, 'settings.json'));
}

/** Must come before the first read of the settings, which creates the file that says there is nothing to do. */
export function migrateFromOldName(): void {
  const ours = dataPath();
  const old = oldDataPath();
  if (holdsSettings(ours) || !holdsSettings(old)) return;
  try {
    fs.cpSync(old, ours, {
      recursive: true,
      force: false,
      filter: (source) => path.basename(source) !== NOT_COPIED,
    });
    log.info(`brought your settings across from ${old}`);
  } catch (error) {
    log.error(`could not copy ${old} to ${ours}:`, error);
  }
}
