// Where the agent keeps the earlier versions of files that it overwrites.
import { join } from 'node:path';
import { platform } from '../../../platform/current.ts';

export function backupFolder(): string {
  return join(platform().app.paths.appData, 'Dorvane', 'backups');
}

/** A larger file is not copied there, so nothing brings it back. */
export const MAX_KEPT_BYTES = 200 * 1024 * 1024;
