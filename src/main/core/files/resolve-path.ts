// From a path as the model or the user wrote it to the place on the disk that it means.
import { readlinkSync, realpathSync } from 'node:fs';
import { basename, dirname, isAbsolute, join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { isOneOf } from '../../../shared/basics/records.ts';
import { isWindows } from '../machine/os.ts';
import { isNetworkPath } from './normalise-path.ts';
import { homeFolder, KNOWN_FOLDERS, knownFolder, remapKnown } from './known-folders.ts';

/** Links that lead to each other are given up on, as the system does. */
const MAX_LINKS = 40;

/**
 * "Acme Ltd.\offer.docx" means "Acme Ltd\offer.docx": Windows drops dots and blanks at the end of a name. Node keeps them,
 * and makes what no other program can open. Only behind `\\?\` they belong to the name.
 */
export function asSystemReads(path: string): string {
  if (!isWindows() || path.startsWith('\\\\?\\')) return path;
  return path.replace(/(?<=[^\\/. ])[. ]+(?=[\\/]|$)/g, '');
}

/** How cmd, PowerShell and a Unix shell write a path that begins with a folder from the environment. */
const LEADING_VARIABLE = /^(?:%([\w()]+)%|\$env:(\w+)|\$\{?(\w+)\}?)(?=[\\/]|$)/i;

/**
 * What a variable of the environment holds. Windows shortens a folder there ("AHMEDM~1" for "Ahmed Mohamed"), and a short
 * name is refused where it cannot be told from others.
 */
function environmentValue(name: string): string | undefined {
  const value = process.env[name] ?? process.env[name.toUpperCase()];
  return value && isWindows() && isAbsolute(value) && value.includes('~') ? realPath(value) : value;
}

/** "~/x", "%TEMP%\x" and "$HOME/x" with the folder in place of its name. */
function expandFolder(path: string): string {
  if (/^~(?:$|[\\/])/.test(path)) return join(homeFolder(), path.slice(2));
  const [written = '', ...names] = LEADING_VARIABLE.exec(path) ?? [];
  const name = names.find(Boolean) ?? '';
  const folder = name.toUpperCase() === 'HOME' ? homeFolder() : (environmentValue(name) ?? '');
  return isAbsolute(folder) ? join(folder, path.slice(written.length)) : path;
}

/**
 * "C:" and "C:docs" are in the folder where this program happens to work on that drive. Nobody who writes them means that.
 * And a test run that is started in "c:\shop" takes its files for others than those in "C:\shop", and fails.
 */
function fromDrive(path: string): string {
  return isWindows()
    ? path.replace(/^[a-z]:[\\/]?/i, (drive) => `${drive.slice(0, 2).toUpperCase()}\\`)
    : path;
}

/** "file:///C:/My%20papers", as a browser and many a tool write it. */
function pathOfLink(text: string): string {
  return /^file:/i.test(text) ? (attempt(() => fileURLToPath(text, { windows: isWindows() })) ?? text) : text;
}

/** The absolute path meant, or the empty text when none was given. Knows quotes, "~", links and words like "downloads". */
export function resolvePath(text: string): string {
  const written = pathOfLink(text.trim().replace(/^["']|["']$/g, ''));
  if (!written) return '';
  if (written.toLowerCase() === 'home') return homeFolder();
  // OneDrive leaves an empty folder where "~/Desktop" was.
  const folder = written.replace(/^~[\\/]|[\\/]$/g, '').toLowerCase();
  if (isOneOf(folder, KNOWN_FOLDERS)) return knownFolder(folder);
  return remapKnown(asSystemReads(resolve(fromDrive(expandFolder(written)))));
}

/**
 * An absolute path with its links followed, also where its end, or the end of a link, does not exist yet. A network
 * path is left as it is: merely asking about it makes Windows sign in to the computer that it names.
 */
export function realPath(path: string): string {
  if (isWindows() && isNetworkPath(path)) return path;
  let linksLeft = MAX_LINKS;
  const follow = (current: string): string => {
    const real = attempt(() => realpathSync.native(current));
    if (real || dirname(current) === current) return real ?? current;
    const folder = follow(dirname(current));
    const inFolder = join(folder, basename(current));
    const target = attempt(() => readlinkSync(inFolder));
    return target && linksLeft-- > 0 ? follow(resolve(folder, target)) : inFolder;
  };
  return follow(path);
}

function attempt(read: () => string): string | undefined {
  try {
    return read();
  } catch {
    return undefined;
  }
}
