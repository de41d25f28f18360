// One program as a line starts it, and what its words say of files.
import { isAbsolute, join, resolve } from 'node:path';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { placeOf } from '../../place-names.ts';
import type { FileChange } from '../../../../../shared/agent/tool-facts.ts';
import type { Acts } from '../acts.ts';
import { isElsewhere, matchesOf, withHome } from '../places.ts';
import { type Found, type Place, plainWord, type Word } from '../words.ts';

export interface Call {
  /** As the shell finds it, without ".exe". */
  name: string;
  given: readonly Word[];
  place: Place;
  acts: Acts;
  /** What a person would know the program by, where that is not its name. */
  via?: string;
}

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
  return [isAbsolute(path) || isElsewhere(path) ? path : resolve(folder, path)];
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

/** Hands the paths of all words to `act`, or notes that it cannot be told what is changed. */
export function withPaths(
  { place, acts }: Pick<Call, 'place' | 'acts'>,
  words: readonly Word[],
  { via, action }: { via: string; action: FileChange['action'] },
  act: (paths: string[]) => void,
): void {
  const paths = words.map((word) => pathsOf(word, place));
  if (words.length === 0 || paths.includes(null)) acts.untold(action, via);
  else act(paths.flatMap((each) => each ?? []));
}

const RUN_SCRIPTS = wordSet(
  'python python3 py node deno bun ruby perl php bash sh zsh dash lua rscript julia powershell pwsh',
);
const SCRIPT = /\.(?:ps1|pyw?|[cm]?[jt]s|rb|pl|php|(?:ba|z)?sh|lua|r|jl)$/i;
/** What follows is code, or the name of something that came with the program. */
const TAKES_CODE = /^-(?:[cemrp]|eval|print|command|enc\w*|)$/i;

/** What a card calls a program of which nothing is known: the script that it is given, or its own name. */
function calledProgram({ name, given, place }: Call): { program?: string; path?: string } {
  const isByPath = /[\\/]/.test(name);
  if (!isByPath && !RUN_SCRIPTS.has(name)) return /^[\w.+-]+$/.test(name) ? { program: name } : {};
  if (!isByPath && given.some(({ text }) => TAKES_CODE.test(text))) return {};
  const script = isByPath ? plainWord(name) : (given.find(({ text }) => SCRIPT.test(text)) ?? given[0]);
  const [path, ...others] = (script && !script.text.startsWith('-') && pathsOf(script, place)) || [];
  return path && others.length === 0 ? { program: placeOf(path), path } : {};
}

/** Of a program that no table knows. */
export function noteUnknown(call: Call): void {
  call.acts.note({ kind: 'unknown', what: call.name, ...calledProgram(call) });
}
