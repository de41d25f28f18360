// Sets variables in `server.env`, and leaves everything else that the user wrote there as it is.
import path from 'node:path';
import { isDeepStrictEqual, parseEnv } from 'node:util';
import { OWNER_ONLY, readWhole, writeFileAtomic } from '../../store/atomic-file.ts';
import { SERVER_ENV_FILE } from './files.ts';
import { decodeSettings, isServerVariable } from './providers.ts';

const BY_HAND = `Dorvane could not change ${SERVER_ENV_FILE}. Open the data folder and change it there.`;

/** The file's format has no escapes, so a value is put between quotes that it does not hold itself. */
function written(value: string): string {
  if (!/[\s#'"`]/.test(value)) return value;
  const quote = ["'", '`', '"'].find((mark) => !value.includes(mark)) ?? '';
  return quote + value + quote;
}

/** An empty value leaves the name in place, as in the file that a new user finds. */
export function withVariables(text: string, changes: Readonly<Record<string, string>>): string {
  const before = parseEnv(text);
  let changed = text;
  for (const [name, value] of Object.entries(changes)) {
    const line = new RegExp(`^[ \\t]*(?:export[ \\t]+)?${name}[ \\t]*=.*$`, 'gm');
    const setting = `${name}=${written(value)}`;
    if (line.test(changed)) changed = changed.replace(line, () => setting);
    else changed = `${changed.replace(/(?<=[^\n])$/, '\n')}${setting}\n`;
  }
  // A value over several lines, or one that holds every kind of quote, would take its neighbours with it.
  if (!isDeepStrictEqual({ ...parseEnv(changed) }, { ...before, ...changes })) throw new Error(BY_HAND);
  return changed;
}

export function saveVariables(dataFolder: string, changes: Readonly<Record<string, string>>): void {
  const unknown = Object.keys(changes).find((name) => !isServerVariable(name));
  if (unknown !== undefined) throw new Error(`"${unknown}" is not a setting of Dorvane's providers.`);
  const file = path.join(dataFolder, SERVER_ENV_FILE);
  const trimmed = Object.fromEntries(Object.entries(changes).map(([name, value]) => [name, value.trim()]));
  const text = withVariables(decodeSettings(readWhole(file)), trimmed);
  writeFileAtomic(file, text, { mode: OWNER_ONLY });
}
