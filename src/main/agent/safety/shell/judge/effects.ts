// What a program does to the files that its words name.
import { basename, dirname, extname, join, resolve } from 'node:path';
import { isElsewhere, matchesOf, maySearch, withHome } from '../may-look.ts';
import { isRegistryKey } from '../registry.ts';
import { unpacks } from './packing.ts';
import { type Call, type Found, isTold, type Place, plainWord, type Word } from '../words.ts';

/** The whole paths that a word stands for. Null where they cannot be told. */
export function pathsOf(word: Word, place: Place): string[] | null {
  const { folder, windows } = place;
  const { text, unknown, secret, found, matched } = word;
  if (found) return pathsFound(found, place);
  if (unknown || secret || matched === 'not yet' || !text) return null;
  const path = windows ? withHome(text) : text;
  // On Windows the programs put in names for `*` themselves.
  if (windows && /[*?]/.test(path) && !isElsewhere(path)) {
    const matches = matchesOf(path, place)?.map((match) => resolve(folder, match)) ?? [];
    return matches.length > 0 ? matches : null;
  }
  return [isElsewhere(path) ? path.replace(/(?<=[^:])[\\/]+$/, '') : resolve(folder, path)];
}

/** Each file where they lie in one folder, and else the folders. */
function pathsFound({ folders, names, flat, follows }: Found, place: Place): string[] | null {
  if (follows || folders.some(isElsewhere)) return null;
  const patterns = names.length > 0 ? names : ['*'];
  const paths = folders.flatMap((each) =>
    flat
      ? patterns.flatMap((name) => matchesOf(join(withHome(each), name), { ...place, windows: true }) ?? [])
      : [withHome(each)],
  );
  return paths.length > 0 ? [...new Set(paths.map((path) => resolve(place.folder, path)))] : null;
}

/** What a program does with files, and what each is to the file guard. */
const CHANGES = {
  writes: 'write',
  adds: 'write',
  creates: 'write',
  makes: 'write',
  deletes: 'delete',
} as const;
const TRANSFERS = { copy: 'write', join: 'write', unpack: 'write', move: 'move', rename: 'move' } as const;
const ACTIONS = { ...CHANGES, ...TRANSFERS };

export type Change = keyof typeof CHANGES;
export type Transfer = keyof typeof TRANSFERS;
export const isChange = (role: string): role is Change => role in CHANGES;
export const isTransfer = (role: string): role is Transfer => role in TRANSFERS;

/** PowerShell also has drives for variables, certificates and more. */
const OTHER_DRIVE = /^\w{2,}:|::/;

/** Notes that it cannot be told which files are changed, unless it can. */
function withPaths(
  call: Call,
  does: keyof typeof ACTIONS,
  words: readonly Word[],
  act: (paths: string[]) => void,
): void {
  const { acts, place, shell, via = call.name } = call;
  if (shell === 'powershell' && words.some(({ text }) => isRegistryKey(text))) return acts.unknown(via);
  const paths = words.map((word) => pathsOf(word, place));
  const isFile = shell !== 'powershell' || words.every(({ text }) => !OTHER_DRIVE.test(text));
  if (words.length === 0 || paths.includes(null) || !isFile) acts.untold(ACTIONS[does], via);
  else act(paths.flatMap((each) => each ?? []));
}

const isNowhere = (text: string, { windows }: Place) =>
  /^\/dev\/(?:null|stdout|stderr|tty)$/.test(text) || (windows && /^(?:nul|con)$/i.test(text));

/** What a shell writes itself: `echo x > file`. */
export function redirects(call: Omit<Call, 'name' | 'words'>, to: Word, appends: boolean): void {
  const via = appends ? 'appending with >>' : 'writing with >';
  changes({ ...call, name: '', words: [], via }, appends ? 'adds' : 'writes', [to]);
}

export function changes(call: Call, does: Change, given: readonly Word[]): void {
  const { acts, via = call.name } = call;
  let words = given.filter(({ text }) => !isNowhere(text, call.place));
  if (given.length > words.length && words.length === 0) return;
  // By the time that it runs a pattern may fit more, and none of that comes back.
  const isOpen = words.some(({ text, matched }) => matched || (call.place.windows && /[*?]/.test(text)));
  if (does === 'deletes' && isOpen) return acts.untold('delete', via);
  // An empty folder replaces nothing, whatever it will be called.
  const { windows } = call.place;
  const isOpenFolder = ({ unknown, text }: Word) => unknown && (!windows || /^[a-z]:[\\/]/i.test(text));
  if (does === 'makes' && words.some(isOpenFolder)) {
    acts.note({ kind: 'light' });
    words = words.filter((word) => !isOpenFolder(word));
    if (words.length === 0) return;
  }
  const search = words.find(({ found }) => found && !found.flat)?.found;
  const part = search && words.length > 1 ? [] : search?.names;
  withPaths(call, does, words, (paths) => {
    for (const path of paths) {
      if (does === 'writes' || does === 'adds') acts.write(path, via, { edits: does === 'adds' });
      else if (does === 'creates') acts.create(path, via);
      else if (does === 'makes') acts.folder(path);
      else acts.delete(path, via, part);
    }
  });
}

interface Way {
  does: Transfer;
  from: readonly Word[];
  to: readonly Word[];
  keeps: boolean;
}

/** From these places to that one. */
export function transfers(call: Call, { does, from, to, keeps }: Way): void {
  const { acts, place, name, via = name } = call;
  // Where it says nothing else, an archive is unpacked on the spot, or by PowerShell into a folder of its own name.
  const ownFolder =
    call.shell === 'powershell' ? (from[0]?.text.replace(/^.*[\\/]|\.zip$/gi, '') ?? '') : '.';
  const [target = does === 'unpack' ? plainWord(ownFolder) : undefined, ...more] = to;
  if (does === 'rename') return renames(call, from, target);
  const paths = target && more.length === 0 ? pathsOf(target, place) : null;
  const [path, ...others] = paths ?? [];
  if (!path || others.length > 0) return acts.untold(ACTIONS[does], via);
  // "folder/." is what lies in it, which may replace what is there.
  const asContent =
    /^(?:robocopy|xcopy)$/.test(name) || from.some(({ text }) => /(?:^|[\\/])\.{1,2}[\\/]*$/.test(text));
  // Files of several folders can have one name.
  if (from.some(({ found }) => found && !found.flat)) acts.unknown(via);
  if (does === 'join' && from.length === 0) return acts.write(path, via);
  // A folder stands for all that is in it. Out of an archive, that could be read under any name.
  const sourcesOf = (word: Word) =>
    does === 'join' ? { ...word, text: word.text.replace(/[\\/]\*$/, '') } : word;
  withPaths(call, does, from.map(sourcesOf), (sources) => {
    if (does === 'join' && !maySearch({ folders: sources, names: [] }, place)) acts.unknown(via);
    if (does === 'join') acts.join(sources, path, via);
    else if (does === 'unpack') for (const archive of sources) unpacks(call, archive, path);
    else
      acts[does === 'move' ? 'move' : 'copy'](sources, path, { via, keeps: keeps && !asContent, asContent });
  });
}

/** It replaces nothing, and keeps each file in its folder. */
function renames(call: Call, from: readonly Word[], to: Word | undefined): void {
  const { acts, via = call.name } = call;
  withPaths(call, 'rename', from, (paths) => {
    const [path, ...others] = paths;
    const isOne = path && others.length === 0 && to && isTold(to) && !/[*?]/.test(to.text);
    if (isOne) return acts.move([path], join(dirname(path), basename(to.text)), { via });
    const ending = to?.ending ?? (to && isTold(to) ? extname(to.text) : undefined);
    for (const each of paths) acts.rename(each, ending, via);
  });
}
