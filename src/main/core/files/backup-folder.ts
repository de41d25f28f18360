// Where the agent keeps the earlier versions of files that it overwrites.
import { join } from 'node:path';
import { platform } from '../../../platform/current.ts';

export function backupFolder(): string {
  return join(platform().app.paths.appData, 'Dorvane', 'backups');
}
