// The one file guard. Every path that comes from a model, a page or a peer is resolved and then put to `refuse`.
import { existsSync } from 'node:fs';
import type { Dirent } from 'node:fs';
import { dirname, isAbsolute, join, resolve } from 'node:path';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { Said } from '../../../shared/language/said.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { isWindows } from '../machine/os.ts';
import { FLAGS } from '../machine/flags.ts';
import { copyOf } from '../store/second-copy.ts';
import { dataPath } from '../store/data-folder.ts';
import { isOtherNameOf } from './hard-links.ts';
import { homeFolder } from './known-folders.ts';
import { isNetworkPath, liesWithin, normalisePath } from './normalise-path.ts';
import { realPath } from './resolve-path.ts';
import {
  isPrivateByName,
  isSourceCode,
  mayOnlyTellOf,
  SECRET_FOLDERS,
  SECRET_NAMES,
  secretCategory,
} from './secret-files.ts';
import { beginningOf, holdsKey, listsPasswords, onlyTells, writtenIn } from './secret-text.ts';

/** A change to a file that the person may have to allow. */
export interface FileConfirmRequest {
  action: 'write' | 'move' | 'delete';
  /** Absolute; for a move, where the file is now. */
  path: string;
  /** Of a move: where to. */
  to?: string;
  /** Of a copy: what of. */
  from?: string;
  /** Names the operation and its target. */
  detail: Said;
  /** A delete that does not go to the Recycle Bin. */
  permanent?: boolean;
}

/** A tool passes its context as it is. */
export interface FileOpOptions {
  /** Asks the person. Without it, a change that must be confirmed is refused. */
  confirmFile?: (request: FileConfirmRequest) => Promise<boolean>;
  /** Refuses secret files, asks before changes and reads by chunk. By default the `fileTools` flag decides. */
  strict?: boolean;
  /** Where chunk indexes and converted documents are kept. */
  cacheDir?: string;
  /** Ends what takes long, such as a move to another drive. */
  signal?: AbortSignal;
  /** The run that the change belongs to, which needs one copy of a file for all its changes to it. */
  runId?: string;
}

interface FolderGuard {
  /** As it is compared, and as the disk knows it. */
  root: string;
  at: string;
  /** Folders inside it that stay open. */
  except: string[];
  /** The rest of the refusal, after the path. */
  why: string;
}

const FORBIDDEN = [
  String.raw`c:\windows`,
  String.raw`c:\program files\windowsapps`,
  String.raw`c:\$recycle.bin`,
  String.raw`c:\system volume information`,
];
/** /proc also shows every process's environment, with the keys in it. */
const FORBIDDEN_ON_LINUX = splitWords('/bin /boot /dev /etc /lib /lib32 /lib64 /proc /sbin /sys /usr');
/** What a process was started with, the accounts' passwords, and what keyboards, cameras and whole disks give. */
const SYSTEM_SECRETS =
  /^\\dev\\(?!null$|zero$|shm\\)|^\\proc\\[^\\]+\\(?:environ|mem|fd|task|root|cwd|map_files)|^\\etc\\(?:g?shadow|sudoers)|\\system32\\config(?:\\|$)/;
/** Any other drive may be a stick or a card, whose top folder holds the user's files. Linux has one tree. */
const SYSTEM_DRIVE = /^(?:c:)?$/;
const WHOLE_DRIVE = 'is a whole drive — name something inside it';
/** In any folder of Windows, and with any ending. */
const DEVICE_NAME = /^(?:con|prn|aux|nul|com\d|lpt\d)(?:\.|$)/;
/**
 * In the data folder: the keys of the model providers, the local API's secrets, the browser's pairing code, cookies, and
 * what outside assistants may do.
 */
const OWN_SECRETS = [
  'server.env',
  'local-api',
  'github.bin',
  'mcp-connectors.sealed',
  'browser-bridge-token',
  'saved-logins.json',
  'device.json',
  'browser-pairings.json',
  'background-browser',
  'claude-access.json',
];
/** Also there, what would be run: an update that waits to be installed, and the program's compiled code. */
const OWN_PROGRAMS = ['updates', 'update-rollback', 'compiled'];

const keyOf = (path: string) => normalisePath(path).full;
const closed = (why: string) => (at: string) => ({ root: keyOf(at), at, except: [], why });

const SYSTEM_GUARDS: readonly FolderGuard[] = [
  ...FORBIDDEN.map(closed('is part of Windows itself and is off limits')),
  ...FORBIDDEN_ON_LINUX.map(closed('is part of Linux itself and is off limits')),
];

const registered = new Map<string, FolderGuard[]>();
let ownGuards: { dataFolder: string; spellings: string[]; guards: FolderGuard[] } | undefined;

/** A folder can be named as it is written or by where its links lead. */
const bothSpellings = (path: string) => [resolve(path), realPath(resolve(path))];

function own(): NonNullable<typeof ownGuards> {
  const dataFolder = dataPath();
  if (ownGuards?.dataFolder === dataFolder) return ownGuards;
  const secrets = OWN_SECRETS.flatMap((name) => [name, copyOf(name)]).flatMap((name) =>
    bothSpellings(join(dataFolder, name)),
  );
  const why = "holds Dorvane's own keys and is off limits";
  const spellings = bothSpellings(dataFolder).map(keyOf);
  return (ownGuards = { dataFolder, spellings, guards: secrets.map(closed(why)) });
}

function guards(): FolderGuard[] {
  return [...SYSTEM_GUARDS, ...own().guards, ...[...registered.values()].flat()];
}

/** Whoever changes these changes what the agent may do: the settings, the routines, the accounts, the program. */
function runsDorvane(path: string): boolean {
  const { full, parts } = normalisePath(path);
  return own().spellings.some(
    (folder) =>
      parts.slice(0, -1).join('\\') === folder ||
      OWN_PROGRAMS.some((name) => liesWithin(full, `${folder}\\${name}`)),
  );
}

export function isStrict({ strict }: FileOpOptions = {}): boolean {
  return strict ?? FLAGS.fileTools;
}

/** Closes a folder to every file operation. `why` follows the path in the refusal: "is Dorvane's own memory…". */
export function guardFolder(root: string, why: string, except: readonly string[] = []): Unsubscribe {
  const key = keyOf(resolve(root));
  const open = except.flatMap(bothSpellings).map(keyOf);
  registered.set(
    key,
    bothSpellings(root).map((at) => ({ root: keyOf(at), at, except: open, why })),
  );
  return () => void registered.delete(key);
}

/** What is wrong with a path by its name alone, as the rest of a sentence. */
function objection(path: string, strict: boolean, folders = guards()): string | null {
  const normal = normalisePath(path);
  if (normal.device || (isWindows() && DEVICE_NAME.test(normal.base))) return 'is a device, not a file';
  const holds = (folder: string) => liesWithin(normal.full, folder);
  const guard = folders.find(({ root, except }) => holds(root) && !except.some(holds));
  if (guard) return guard.why;
  if (SYSTEM_DRIVE.test(normal.full)) return WHOLE_DRIVE;
  if (!strict) return null;
  if (normal.shortened)
    return 'uses a shortened 8.3 name, which could point at anything — give me the full name instead';
  const category = secretCategory(normal);
  if (!category) return null;
  const stream = normal.stream ? ' (and naming an alternate data stream does not change that)' : '';
  return `is ${category}. Dorvane never reads, writes or moves those${stream} — passwords and keys stay out of conversations that go to a model.`;
}

/** Where the files lie whose other names are known: the closed folders, the keys at home, and those beside it. */
function linkedPlaces(path: string): string[] {
  const closedFolders = [...own().guards, ...[...registered.values()].flat()].map(({ at }) => at);
  const keys = (folder: string) => [...SECRET_FOLDERS, ...SECRET_NAMES].map((name) => join(folder, name));
  return [...new Set([...closedFolders, ...keys(homeFolder()), ...keys(dirname(path))])];
}

/** A network path is never asked about: that alone makes Windows sign in to the computer that it names. */
function isGuardedByOtherName(path: string): boolean {
  return !(isWindows() && isNetworkPath(path)) && isOtherNameOf(path, () => linkedPlaces(path));
}

const KEY_INSIDE =
  'holds a private key, or the words that open a wallet. Dorvane never reads, writes or moves those — passwords and keys stay out of conversations that go to a model.';

/** A key can have any name, and looks like nothing else. */
function holdsKeyInside(path: string): boolean {
  const isElsewhere = isWindows() && isNetworkPath(path);
  return (
    isAbsolute(path) && !isElsewhere && !isSourceCode(normalisePath(path)) && holdsKey(beginningOf(path))
  );
}

const isOutOfReach = (path: string) => !path || (isWindows() && isNetworkPath(path));

/** Whether a file may hold passwords by its name, under which alone it is known for that. */
export function isNamedPrivate(path: string): boolean {
  if (isOutOfReach(path)) return false;
  const byName = [path, realPath(path)].map(normalisePath).filter(isPrivateByName);
  return byName.length > 0 && !(byName.every(mayOnlyTellOf) && onlyTells(writtenIn(path)));
}

/** Whether a file may hold passwords, by its name or by its content. Showing it is asked about. */
export function isPrivate(path: string): boolean {
  return isNamedPrivate(path) || (!isOutOfReach(path) && listsPasswords(beginningOf(path)));
}

/** Why a resolved path is off limits, by its own name or by where its links lead. Null when it may be used. */
export function refuse(path: string, options?: FileOpOptions): string | null {
  if (!path) return 'no path given';
  const strict = isStrict(options);
  const why = objection(path, strict) ?? (isAbsolute(path) ? objection(realPath(path), strict) : null);
  if (why) return `${path} ${why}`;
  if (strict && holdsKeyInside(path)) return `${path} ${KEY_INSIDE}`;
  return isGuardedByOtherName(path) ? `${path} is another name of a file that is off limits` : null;
}

/** After a colon, Windows would hide the content in a stream of an empty file that has the rest of the name. */
function cannotBeNamed(path: string): boolean {
  const named = path.replace(/^(?:\\\\[?.]\\)?(?:[a-z]:)?/i, '');
  return isWindows() && /[<>:"|?*\p{Cc}]/u.test(named);
}

/** For writing, and for where a file is moved to. */
export function refuseChange(path: string, options?: FileOpOptions): string | null {
  const refusal = refuse(path, options);
  if (!refusal && cannotBeNamed(path))
    return `${path} has a character that Windows allows in no name (< > : " | ? *) — leave it out`;
  if (refusal || !bothSpellings(path).some(runsDorvane)) return refusal;
  return `${path} is one of the files that Dorvane itself runs on, which the agent never changes`;
}

/** For moving and deleting: a guarded folder would travel with the one around it, out from under its guard. */
export function refuseAsWhole(path: string, options?: FileOpOptions): string | null {
  const keys = path ? bothSpellings(path).map(keyOf) : [];
  if ([keyOf(path), ...keys].some((key) => /^[a-z]:$/.test(key))) return `${path} ${WHOLE_DRIVE}`;
  const holdsGuarded = guards().some(({ root }) => keys.some((key) => liesWithin(root, key)));
  return (
    refuseChange(path, options) ??
    (holdsGuarded ? `${path} holds files that are off limits — name something inside it` : null)
  );
}

/**
 * Whether a command that only looks may show what lies at a path. The system's own files may be looked at, also those
 * that no tool touches, unless they hold secrets. `followed` says that the path has no links in it.
 */
export function mayBeShown(path: string, { followed = false } = {}): boolean {
  const spellings = followed ? [path] : bothSpellings(path);
  // A search through many files goes by their names, and what it prints is shown without keys.
  if (!followed && (isPrivate(path) || holdsKeyInside(path))) return false;
  return spellings.every(hasPlainName) && !isGuardedByOtherName(path);
}

function hasPlainName(path: string): boolean {
  const normal = normalisePath(path);
  const isClosed = [...own().guards, ...[...registered.values()].flat()].some(
    ({ root, except }) =>
      liesWithin(normal.full, root) && !except.some((open) => liesWithin(normal.full, open)),
  );
  // "HEAD~5" is only short for something where there is a file of that name.
  const isUnsure = isWindows() && ((normal.shortened && existsSync(path)) || normal.device);
  return !isClosed && !isUnsure && !SYSTEM_SECRETS.test(normal.full) && !secretCategory(normal);
}

/** `refuse` for the entries of one folder, which asks the disk only about the links among them. */
export function entryFilter(folder: string, options?: FileOpOptions): (entry: Dirent) => boolean {
  const strict = isStrict(options);
  const folders = guards();
  const spellings = [...new Set(bothSpellings(folder))];
  return (entry) =>
    entry.isSymbolicLink()
      ? refuse(join(folder, entry.name), options) === null
      : spellings.every((spelling) => objection(join(spelling, entry.name), strict, folders) === null);
}
