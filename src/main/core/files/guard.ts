// The one file guard. Every path that comes from a model, a page or a peer is resolved and then put to `refuse`.
import type { Dirent } from 'node:fs';
import { isAbsolute, join, resolve } from 'node:path';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { FLAGS } from '../machine/flags.ts';
import { dataPath } from '../store/data-folder.ts';
import { liesWithin, normalisePath } from './normalise-path.ts';
import { realPath } from './resolve-path.ts';
import { secretCategory } from './secret-files.ts';

/** A change to a file that the person may have to allow. */
export interface FileConfirmRequest {
  action: 'write' | 'move' | 'delete';
  /** Absolute; for a move, where the file is now. */
  path: string;
  /** One sentence that names the operation and its target. */
  detail: string;
}

/** A tool passes its context as it is. */
export interface FileOpOptions {
  /** Asks the person. Without it, a change that must be confirmed is refused. */
  confirmFile?: (request: FileConfirmRequest) => Promise<boolean>;
  /** Refuses secret files, asks before changes and reads by chunk. By default the `fileTools` flag decides. */
  strict?: boolean;
  /** Where chunk indexes and converted documents are kept. */
  cacheDir?: string;
}

interface FolderGuard {
  root: string;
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
/** In the data folder: the keys of the model providers, the local API's own secrets, the browser's pairing code. */
const OWN_SECRETS = ['server.env', 'local-api', 'github.bin', 'browser-bridge-token', 'saved-logins.json'];

const keyOf = (path: string) => normalisePath(path).full;
const closed = (why: string) => (root: string) => ({ root: keyOf(root), except: [], why });

const SYSTEM_GUARDS: readonly FolderGuard[] = [
  ...FORBIDDEN.map(closed('is part of Windows itself and is off limits')),
  ...FORBIDDEN_ON_LINUX.map(closed('is part of Linux itself and is off limits')),
];

const registered = new Map<string, FolderGuard[]>();
let ownGuards: { dataFolder: string; guards: FolderGuard[] } | undefined;

/** A folder can be named as it is written or by where its links lead. */
const bothSpellings = (path: string) => [resolve(path), realPath(resolve(path))];

function guards(): FolderGuard[] {
  const dataFolder = dataPath();
  if (ownGuards?.dataFolder !== dataFolder) {
    const secrets = OWN_SECRETS.flatMap((name) => bothSpellings(join(dataFolder, name)));
    ownGuards = { dataFolder, guards: secrets.map(closed("holds Dorvane's own keys and is off limits")) };
  }
  return [...SYSTEM_GUARDS, ...ownGuards.guards, ...[...registered.values()].flat()];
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
    bothSpellings(root).map((spelling) => ({ root: keyOf(spelling), except: open, why })),
  );
  return () => void registered.delete(key);
}

/** What is wrong with a path by its name alone, as the rest of a sentence. */
function objection(path: string, strict: boolean, folders = guards()): string | null {
  const normal = normalisePath(path);
  const holds = (folder: string) => liesWithin(normal.full, folder);
  const guard = folders.find(({ root, except }) => holds(root) && !except.some(holds));
  if (guard) return guard.why;
  if (/^(?:[a-z]:)?$/.test(normal.full)) return 'is a whole drive — name something inside it';
  if (!strict) return null;
  if (normal.shortened)
    return 'uses a shortened 8.3 name, which could point at anything — give me the full name instead';
  const category = secretCategory(normal);
  if (!category) return null;
  const stream = normal.stream ? ' (and naming an alternate data stream does not change that)' : '';
  return `is ${category}. Dorvane never reads, writes or moves those${stream} — passwords and keys stay out of conversations that go to a model.`;
}

/** Why a resolved path is off limits, by its own name or by where its links lead. Null when it may be used. */
export function refuse(path: string, options?: FileOpOptions): string | null {
  if (!path) return 'no path given';
  const strict = isStrict(options);
  const why = objection(path, strict) ?? (isAbsolute(path) ? objection(realPath(path), strict) : null);
  return why && `${path} ${why}`;
}

/** For moving and deleting: a guarded folder would travel with the one around it, out from under its guard. */
export function refuseAsWhole(path: string, options?: FileOpOptions): string | null {
  const keys = path ? bothSpellings(path).map(keyOf) : [];
  const holdsGuarded = guards().some(({ root }) => keys.some((key) => liesWithin(root, key)));
  return (
    refuse(path, options) ??
    (holdsGuarded ? `${path} holds files that are off limits — name something inside it` : null)
  );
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
