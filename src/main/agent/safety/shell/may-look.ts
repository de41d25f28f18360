// Whether a line that only reads may read there: every place that it names, or searches through, has to be one that
// the file guard shows.
import { type Dirent, readdirSync, realpathSync } from 'node:fs';
import { isAbsolute, join, parse, resolve } from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { escapeRegExp } from '../../../../shared/text/strings.ts';
import { mayBeShown } from '../../../core/files/guard.ts';
import { homeFolder } from '../../../core/files/known-folders.ts';
import { realPath } from '../../../core/files/resolve-path.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import type { Found, Place, Word } from './words.ts';

/** A network path, however Windows lets it be written, and what bash and awk connect to. */
const OTHER_COMPUTER = /^[\\/]{2}|^[\\/]\?\?[\\/]|^\/(?:dev\/(?:tcp|udp)|inet\d?)\//i;
/** PowerShell's drives. Any other, and a provider that is named in full, can lead to another computer. */
export const OTHER_DRIVE = /^(?!(?:hklm|hkcu|hkcr|hku|hkcc):)\w{2,}:|::/i;
const PATTERN = /[*?[]/;
/** Nobody could tell what is among more files than these. */
const MANY_FILES = 500;
/** As many entries are looked at in a moment. */
const MAX_SEARCHED = 10_000;

/** Nobody writes so many letters behind a dash, and each could be followed by a file. */
const ENDLESS_OPTION = /^[-/+][A-Za-z\d]{50}/;

/** Programs leave this to their shell. */
export const withHome = (text: string) => text.replace(/^~(?=$|[\\/])/, homeFolder);

/** Merely going there makes Windows sign in to that computer. */
export function isElsewhere(text: string): boolean {
  return OTHER_COMPUTER.test(text);
}

/** A file may also be named behind a sign, "@list", "name=list" or "here;there", and behind the letters of an option: "-flist". */
export function placesIn(text: string): string[] {
  const [letters = ''] = /^[-/+][A-Za-z\d]{1,50}/.exec(text) ?? [];
  const starts = [
    ...Array.from(text.matchAll(/[@=;,]|:(?!\/\/)/g), ({ index }) => index + 1),
    ...Array.from(letters.slice(1), (_, at) => at + 2),
  ];
  return [text, ...starts.map((start) => text.slice(start)).filter(Boolean)];
}

/** Except on Windows, ".." behind a link leads on from where that points, and not back as it reads. */
export function climbsFromLink(text: string, { folder }: Place): boolean {
  const [up] = /^(?:.*\/)?\.\.(?=\/|$)/s.exec(text) ?? [];
  if (up === undefined) return false;
  const written = isAbsolute(up) ? up : `${folder}/${up}`;
  return orElse(() => realpathSync.native(written), '') !== realPath(resolve(written));
}

/** More than the shell itself would match: a list of characters counts as any character. */
function namePattern(pattern: string, { windows }: Pick<Place, 'windows'>): RegExp {
  const source = pattern
    .split(/(\*+|\?|\[[^\]]+\])/)
    .map((piece, at) => (at % 2 === 0 ? escapeRegExp(piece) : piece.startsWith('*') ? '.*' : '.'))
    .join('');
  const hidden = windows || pattern.startsWith('.') ? '' : String.raw`(?!\.)`;
  return new RegExp(`^${hidden}${source}$`, windows ? 'is' : 's');
}

function entriesOf(folder: string): Dirent[] {
  try {
    return readdirSync(folder, { withFileTypes: true });
  } catch {
    return [];
  }
}

/** The paths that a pattern stands for, as they would be written. Null when there are too many to tell. */
export function matchesOf(pattern: string, place: Place): string[] | null {
  const { root } = parse(pattern);
  let found = [root];
  for (const part of pattern.slice(root.length).split(place.windows ? /[\\/]+/ : /\/+/)) {
    const name = PATTERN.test(part) ? namePattern(part, place) : null;
    const folder = place.folder;
    found = found.flatMap((parent) =>
      name
        ? entriesOf(resolve(folder, parent)).flatMap((entry) =>
            name.test(entry.name) ? join(parent, entry.name) : [],
          )
        : join(parent, part),
    );
    if (found.length > MANY_FILES) return null;
  }
  return found;
}

/** Whether a line may show what lies at a place that it names. */
export function mayLookAt({ text, unknown, found }: Word, place: Place): boolean {
  if (unknown) return false;
  if (found) return true;
  if (ENDLESS_OPTION.test(text)) return false;
  return placesIn(text).every((named) => {
    if (isElsewhere(named)) return false;
    const written = withHome(named);
    const paths = place.windows && PATTERN.test(written) ? matchesOf(written, place) : [written];
    return paths?.every((path) => mayBeShown(resolve(place.folder, path))) ?? false;
  });
}

export interface Search extends Found {
  /** Names of folders that it passes by. */
  without?: readonly string[];
}

/** The first file below some folders whose content a line may not show, or the folder where nobody could tell. */
export function keptBelow(
  { folders, names, without = [], follows }: Search,
  place: Place,
): string | undefined {
  const { folder } = place;
  const closed = folders.find((text) => !mayLookAt({ text }, place));
  if (closed !== undefined) return resolve(folder, withHome(closed));
  const wanted = names.map((name) => namePattern(name, { windows: true }));
  const isWanted = (name: string) => wanted.length === 0 || wanted.some((pattern) => pattern.test(name));
  const left = folders.map((path) => realPath(resolve(folder, withHome(path))));
  // Links can lead back to where they lie.
  const seen = new Set<string>();
  let searched = 0;
  for (let path = left.pop(); path !== undefined; path = left.pop()) {
    if (seen.has(path)) continue;
    seen.add(path);
    for (const entry of entriesOf(path)) {
      if (++searched > MAX_SEARCHED) return path;
      const inside = join(path, entry.name);
      const isLink = entry.isSymbolicLink();
      const isEntered = entry.isDirectory() || (isLink && follows && isFolder(inside));
      if (isEntered && !without.includes(entry.name)) left.push(isLink ? realPath(inside) : inside);
      if (!isEntered && isWanted(entry.name) && !mayBeShown(inside, { followed: !isLink })) return inside;
    }
  }
  return undefined;
}

export const maySearch = (search: Search, place: Place): boolean => keptBelow(search, place) === undefined;
