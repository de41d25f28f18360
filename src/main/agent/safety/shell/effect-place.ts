// Where on the disk the file lies that a shell command would change.
import { isAbsolute, resolve } from 'node:path';
import { resolvePath } from '../../../core/files/resolve-path.ts';

/** Null when that cannot be told before the command runs. `folder` is where it starts. */
export function effectPlace(target: string, folder: string): string | null {
  const isWhole = isAbsolute(target) || /^[~%$]/.test(target);
  const path = isWhole ? resolvePath(target) : resolve(folder, target);
  return target && !/[$%*?]/.test(path) ? path : null;
}
