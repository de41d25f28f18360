// The commands with which Windows' shells copy, move and rename files and make folders, as the POSIX programs that do
// the same.
import { dirname, join } from 'node:path';
import { splitWords } from '../../../../shared/text/strings.ts';
import { matchesOf, withHome } from './places.ts';
import { type Place, plainWord, type Word } from './words.ts';

const PROGRAMS = new Map(
  Object.entries({
    cp: 'copy-item cpi copy cp',
    mv: 'move-item mi move mv',
    rename: 'rename-item rni ren rename',
    mkdir: 'new-item ni mkdir md',
  }).flatMap(([program, names]) => splitWords(names).map((name) => [name, program] as const)),
);
const NAMES_TARGET = /^-(?:destination|newname)$/i;
/** PowerShell also copies keys of the registry, and what else lies on a drive with a longer name. */
const NO_FILE = /^\w{2,}:|::/;
const NAMES_KIND = /^-(?:itemtype|type)$/i;
/** Whether anything is replaced is told from what is there. */
const CHANGES_NOTHING = /^(?:-(?:path|literalpath|recurse|force|passthru)|\/y)$/i;

/** Null for any other command, and for one of which not everything can be told. */
export function asFileProgram(
  name: string,
  given: readonly Word[],
  place: Place,
): { name: string; given: Word[] } | null {
  const program = PROGRAMS.get(name);
  if (!program || given.some(({ unknown, secret, found }) => unknown || secret || found)) return null;
  const operands: string[] = [];
  const targets: string[] = [];
  let isFolder = !name.startsWith('n');
  const words = given.map(({ text }) => withHome(text)).values();
  for (const word of words) {
    if (NAMES_TARGET.test(word)) targets.push(words.next().value ?? '');
    else if (NAMES_KIND.test(word)) isFolder = /^directory$/i.test(words.next().value ?? '');
    else if (CHANGES_NOTHING.test(word)) continue;
    else if (word.startsWith('-') || NO_FILE.test(word)) return null;
    else operands.push(word);
  }
  if (!isFolder || targets.some((text) => NO_FILE.test(text))) return null;
  const all = [...operands, ...targets].map((text) => (/[*?[]/.test(text) ? matchesOf(text, place) : [text]));
  const paths = all.flatMap((found) => found ?? []);
  if (all.includes(null)) return null;
  if (program !== 'rename') return { name: program, given: paths.map(plainWord) };
  const [from = '', to = '', ...more] = paths;
  return more.length === 0 && to
    ? { name: 'mv', given: [from, join(dirname(from), to)].map(plainWord) }
    : null;
}
