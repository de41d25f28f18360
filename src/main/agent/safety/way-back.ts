// Which changes to the user's files they can undo by themselves, so that nobody need be asked about them first.
import { existsSync } from 'node:fs';
import { basename, parse } from 'node:path';
import { isInside } from '../../core/files/inside-folder.ts';
import { homeFolder, KNOWN_FOLDERS, knownFolder } from '../../core/files/known-folders.ts';
import { isNetworkPath, normalisePath } from '../../core/files/normalise-path.ts';
import { realPath } from '../../core/files/resolve-path.ts';
import { isExecutable } from './executables.ts';
import type { FileChange } from '../../../shared/agent/tool-facts.ts';

/** Programs look there for what they are to do, so a new file takes effect without being opened. */
const READ_BY_PROGRAMS = /^(?:\..+|appdata|library|programdata)$/;

/** Where people keep their own files: in their folders, or on another drive. */
function isOwnPlace(path: string): boolean {
  if (isNetworkPath(path)) return false;
  const real = realPath(path);
  const home = realPath(homeFolder());
  const folder = [...KNOWN_FOLDERS.map((name) => realPath(knownFolder(name))), home].find((own) =>
    isInside(own, real),
  );
  if (!folder && parse(real).root === parse(home).root) return false;
  return !normalisePath(real.slice(folder?.length ?? 0)).parts.some((part) => READ_BY_PROGRAMS.test(part));
}

/**
 * A new document, a file that the run may change (`wrote`), which is copied aside first, or a move, which never replaces
 * anything. A program is no document, and a new name does not make it one.
 */
export function hasWayBack(
  { action, path, to = '', from = path }: FileChange,
  wrote: (path: string) => boolean = () => false,
): boolean {
  if (action === 'write')
    return [path, from].every(isOwnPlace) && (existsSync(path) ? wrote(path) : !isExecutable(path));
  if (action !== 'move' || !to || ![path, to].every(isOwnPlace)) return false;
  return !isExecutable(to) || basename(to).toLowerCase() === basename(path).toLowerCase();
}
