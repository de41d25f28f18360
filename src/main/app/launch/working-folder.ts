// Where a file goes and a command runs that names no folder.
import type { Platform } from '../../../platform/platform.ts';
import { logger } from '../../core/log/logger.ts';

/** Windows starts us in the installation folder, which every update deletes, or in its own. */
export function workInHomeFolder({ app }: Platform): void {
  try {
    process.chdir(app.paths.home);
  } catch (error) {
    logger('app').warn('the home folder cannot be reached:', error);
  }
}
