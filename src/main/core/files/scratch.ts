// Files that must not outlive the work that needs them, in the system's temporary folder. Whoever makes one removes it;
// what a killed program has left there, which can be private, goes at the next start.
import { readdirSync } from 'node:fs';
import path from 'node:path';
import { platform } from '../../../platform/current.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import { dataPath } from '../store/data-folder.ts';
import { shortHash } from '../store/digest.ts';
import { removeQuietly } from '../store/upkeep.ts';

/** Another copy of the program, with a data folder of its own, has its own. */
const prefix = () => `dorvane-${shortHash(dataPath(), 8)}-`;

/** The name is the caller's to make unique, as `mkdtemp` does. */
export function scratchPath(name: string): string {
  return path.join(platform().app.paths.temp, prefix() + name);
}

/** Before anything new is made. With a beginning, only what was named so. */
export function removeScratch(beginning = ''): void {
  const { temp } = platform().app.paths;
  const left = orElse(() => readdirSync(temp), []).filter((name) => name.startsWith(prefix() + beginning));
  for (const name of left) removeQuietly(path.join(temp, name));
}
