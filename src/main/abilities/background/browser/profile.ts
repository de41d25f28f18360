// The browser's own profile folder, and which browser is using it. The server says nothing when its browser ends, and
// starts another at the next call; the lock that a browser holds on its profile tells.
import { mkdirSync, readlinkSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { pidAlive } from '../../../core/process/running.ts';
import { dataPath } from '../../../core/store/data-folder.ts';

export function profileFolder(): string {
  const folder = dataPath('background-browser');
  mkdirSync(folder, { recursive: true });
  return folder;
}

/**
 * On Windows the lock file is deleted with the process that made it. A file that takes the place of one that was deleted
 * just before gets its time of birth too, so that says nothing.
 */
function windowsLock(profile: string): string {
  const { ino, mtimeNs } = statSync(join(profile, 'lockfile'), { bigint: true });
  return `${ino} since ${mtimeNs}`;
}

/** Elsewhere it is a link to "host-pid", which a killed browser leaves behind. */
function posixLock(profile: string): string | null {
  const holder = readlinkSync(join(profile, 'SingletonLock'));
  return pidAlive(Number(holder.slice(holder.lastIndexOf('-') + 1))) ? holder : null;
}

/** Names the browser that runs on the profile, a different one each time; null when none does. */
export function browserOn(profile: string): string | null {
  return orElse(() => (isWindows() ? windowsLock(profile) : posixLock(profile)), null);
}
