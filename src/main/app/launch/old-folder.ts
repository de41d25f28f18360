// Brings the user's data across from the folder of the program's earlier name.
import fs from 'node:fs';
import path from 'node:path';
import { logger } from '../../core/log/logger.ts';
import { dataPath, oldDataPath } from '../../core/store/data-folder.ts';
import { hasSettings } from '../../core/store/settings-file.ts';

const log = logger('migrate');

/** Large, and made again on demand. */
const NOT_COPIED = 'voice-cache';

/** They come last: once they are here, a program that was killed meanwhile would not go on with the rest. */
const isOfSettings = (name: string) => name.startsWith('settings.json');

/** Must come before the first read of the settings, which creates the file that says there is nothing to do. */
export function migrateFromOldName(): void {
  const ours = dataPath();
  const old = oldDataPath();
  if (hasSettings() || !fs.existsSync(path.join(old, 'settings.json'))) return;
  const names = fs.readdirSync(old);
  for (const name of [...names.filter((each) => !isOfSettings(each)), ...names.filter(isOfSettings)]) {
    try {
      fs.cpSync(path.join(old, name), path.join(ours, name), {
        recursive: true,
        force: false,
        filter: (source) => path.basename(source) !== NOT_COPIED,
      });
    } catch (error) {
      // One file that is held or damaged keeps no other back.
      log.error(`could not copy ${path.join(old, name)} to ${ours}:`, error);
    }
  }
  if (hasSettings()) log.info(`brought your settings across from ${old}`);
}
