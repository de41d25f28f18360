// The user's own folders, where the system really keeps them. OneDrive and others move them out of the home folder.
import { existsSync } from 'node:fs';
import { join, resolve, sep } from 'node:path';
import { platform } from '../../../platform/current.ts';
import { upperFirst } from '../../../shared/text/strings.ts';

export const KNOWN_FOLDERS = ['desktop', 'documents', 'downloads', 'pictures', 'videos', 'music'] as const;
export type KnownFolder = (typeof KNOWN_FOLDERS)[number];

export function homeFolder(): string {
  return platform().app.paths.home;
}

export function knownFolder(name: KnownFolder): string {
  return platform().app.paths[name] || join(homeFolder(), upperFirst(name));
}

/** For a command, which unlike the file tools does not look for a moved folder at its real place. */
export function foldersLine(): string {
  const home = homeFolder();
  const named = KNOWN_FOLDERS.map((name) => ({ name: upperFirst(name), path: knownFolder(name) }));
  const moved = named.filter(({ name, path }) => resolve(path) !== resolve(home, name));
  const usual = named.filter((folder) => !moved.includes(folder)).map(({ name }) => name);
  return [
    'Their folders for commands:',
    [
      ...moved.map(({ name, path }) => `${name} is ${path}`),
      ...(usual.length > 0 ? [`${usual.join(', ')} ${usual.length > 1 ? 'lie' : 'lies'} in ${home}`] : []),
    ].join('; '),
  ]
    .join(' ')
    .concat('.');
}

/**
 * Moves a path from a known folder's usual place, however its name is spelt, to its real one, unless the path exists as
 * written. A folder of the user's that differs only by its letters' case stays another one.
 */
export function remapKnown(path: string): string {
  const lower = path.toLowerCase();
  for (const name of KNOWN_FOLDERS) {
    const usual = join(homeFolder(), upperFirst(name)).toLowerCase();
    if (lower !== usual && !lower.startsWith(usual + sep) && !lower.startsWith(`${usual}/`)) continue;
    const real = knownFolder(name);
    const moved = resolve(real).toLowerCase() !== resolve(usual).toLowerCase();
    const isThere = existsSync(moved ? path : path.slice(0, usual.length));
    return isThere ? path : join(real, path.slice(usual.length));
  }
  return path;
}
