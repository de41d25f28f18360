// Where Dorvane keeps what it remembers.
import path from 'node:path';
import { platform } from '../../../platform/current.ts';

/** A path inside the per-user data folder. */
export function dataPath(...names: string[]): string {
  return path.join(platform().app.paths.userData, ...names);
}
