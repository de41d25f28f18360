// Which changes to the user's files they can undo by themselves, so that nobody need be asked about them first.
import { existsSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, delimiter, dirname, isAbsolute, join, parse, relative } from 'node:path';
import { isNamedPrivate } from '../../core/files/guard.ts';
import { isInside } from '../../core/files/inside-folder.ts';
import { homeFolder, KNOWN_FOLDERS, knownFolder } from '../../core/files/known-folders.ts';
import { isNetworkPath, normalisePath } from '../../core/files/normalise-path.ts';
import { realPath } from '../../core/files/resolve-path.ts';
import { isExecutable } from './executables.ts';
import type { FileChange } from '../../../shared/agent/tool-facts.ts';

/** Programs look there for what they are to do, so a new file takes effect without being opened. */
const READ_BY_PROGRAMS = /^(?:\..+|appdata|library|programdata)$/;

/** What stands in these is done by coding agents, and by Windows as soon as a folder is opened. */
const INSTRUCTS = /^(?:(?:agents|claude|gemini|skill|copilot-instructions)\.md|desktop\.ini|autorun\.inf)$/i;

/** Whatever lies there is started by its name alone, in place of the program that is meant. */
function isOnPath(real: string): boolean {
  const folders = (process.env.PATH ?? '').split(delimiter).filter(isAbsolute);
  const home = realPath(homeFolder());
  const startsFrom = [join(home, 'bin'), ...folders].filter((folder) => relative(folder, home) !== '');
  return startsFrom.some((folder) => [real, dirname(real)].some((place) => relative(folder, place) === ''));
}

/** The folders that programs expect, and everything in them. */
function isSystemsOwn(path: string): boolean {
  return [homeFolder(), ...KNOWN_FOLDERS.map(knownFolder)].some(
    (folder) => realPath(folder) === realPath(path),
  );
}

const isReadByPrograms = (place: string) =>
  normalisePath(place).parts.some((part) => READ_BY_PROGRAMS.test(part));

/** The home folder, and first the one for temporary files, which Windows has in a folder that programs go by. */
const homes = () => [tmpdir(), homeFolder()].filter((folder) => isInside(homeFolder(), folder));

/** Whether programs use a file there without anybody opening it. */
export function takesEffect(path: string): boolean {
  const home = homes().find((folder) => isInside(folder, path));
  return (
    isReadByPrograms(home ? relative(home, path) : path) || INSTRUCTS.test(basename(path)) || isOnPath(path)
  );
}

/** What lies there can be read by everybody who uses the computer, or has a link to it: "~/Public", "~/Dropbox/Public". */
const FOR_EVERYBODY = /^(?:[a-z]:\/)?(?:(?:users|dropbox|onedrive[^/]*)\/)?public(?:\/|$)/;

/** Where people keep their own files, and nobody else reads them: in their folders, or on another drive. */
function isOwnPlace(path: string): boolean {
  if (isNetworkPath(path)) return false;
  const { parts } = normalisePath(isInside(homeFolder(), path) ? relative(homeFolder(), path) : path);
  if (FOR_EVERYBODY.test(parts.join('/'))) return false;
  const real = realPath(path);
  const home = realPath(homeFolder());
  if (isOnPath(real)) return false;
  const folder = [...KNOWN_FOLDERS.map(knownFolder), ...homes()]
    .map(realPath)
    .find((own) => isInside(own, real));
  if (!folder && parse(real).root === parse(home).root) return false;
  return !isReadByPrograms(real.slice(folder?.length ?? 0));
}

const isSameName = (one: string, other: string) =>
  basename(one).toLowerCase() === basename(other).toLowerCase();

/**
 * A new document, a file that the run may change (`wrote`), which is copied aside first, or a move, which never replaces
 * anything. A program is no document, and a new name does not make it one. Nor does it make known what may hold passwords:
 * nobody would be asked any more before that is read.
 */
export function hasWayBack(
  { action, path, to = '', from = path }: FileChange,
  wrote: (path: string) => boolean = () => false,
): boolean {
  const isKnownAs = (name: string, old: string) =>
    isSameName(name, old) || !isNamedPrivate(old) || wrote(old);
  if (action === 'write')
    return (
      [path, from].every(isOwnPlace) &&
      isKnownAs(path, from) &&
      (existsSync(path) ? wrote(path) : !isExecutable(path) && !INSTRUCTS.test(basename(path)))
    );
  if (action !== 'move' || !to || isSystemsOwn(path) || ![path, to].every(isOwnPlace)) return false;
  return isSameName(to, path) || (!isExecutable(to) && !INSTRUCTS.test(basename(to)) && isKnownAs(to, path));
}
