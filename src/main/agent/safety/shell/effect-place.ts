// Where on the disk the file lies that a shell command would change.
import { isAbsolute, resolve } from 'node:path';
import { homeFolder } from '../../../core/files/known-folders.ts';
import { environmentValue, resolvePath } from '../../../core/files/resolve-path.ts';

const VARIABLE = /\$env:([A-Za-z_]\w*)|%([A-Za-z_]\w*)%|\$HOME\b/gi;
const STILL_UNKNOWN = /[$%*?]/;

function expandVariables(target: string): string {
  return target.replace(VARIABLE, (written, inPowerShell?: string, inCmd?: string) => {
    const name = inPowerShell ?? inCmd;
    // Each shell sets this one by itself.
    if (!name) return homeFolder();
    return environmentValue(name) ?? written;
  });
}

/** Null when that cannot be told before the command runs. `folder` is where it starts. */
export function effectPlace(target: string, folder: string): string | null {
  const expanded = expandVariables(target);
  if (!expanded || STILL_UNKNOWN.test(expanded)) return null;
  return isAbsolute(expanded) || expanded.startsWith('~') ? resolvePath(expanded) : resolve(folder, expanded);
}
