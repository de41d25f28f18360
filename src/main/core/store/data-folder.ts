// Where Dorvane keeps what it remembers.
import path from 'node:path';
import { platform } from '../../../platform/current.ts';

const OLD_FOLDER = 'pervik';

/** A path inside the per-user data folder. */
export function dataPath(...names: string[]): string {
  return path.join(platform().app.paths.userData, ...names);
}

/** The same in the data folder of the program's earlier name, which lies beside it. */
export function oldDataPath(...names: string[]): string {
  return path.join(path.dirname(dataPath()), OLD_FOLDER, ...names);
}
