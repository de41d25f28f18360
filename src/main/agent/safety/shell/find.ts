// `find` has a language of its own: where to look, what to look for, and what to do with each file.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { mayLookAt } from './places.ts';
import type { Found, Place, Word } from './words.ts';

type Reads = (name: string, given: readonly Word[], place: Place) => boolean;

const ALONE = wordSet(`
  ! ( ) , -a -o -and -or -not -print -print0 -ls -empty -prune -quit -daystart -xdev -mount -readable -writable
  -executable -true -false -depth -nouser -nogroup`);
const WITH_VALUE = wordSet(`
  -name -iname -path -ipath -wholename -regex -iregex -regextype -type -xtype -maxdepth -mindepth -size -mtime -atime
  -ctime -mmin -amin -cmin -newer -newermt -perm -user -group -links -inum -printf`);
/** With one of these, a name that is asked for does not hold for every file that is found. */
const OTHERWISE = wordSet('! , -o -or -not');

/** The program of an -exec and its words, up to the ";" or "+" that ends them. */
function takeCommand(rest: Word[]): Word[] | null {
  const end = rest.findIndex(({ text }) => text === ';' || text === '+');
  if (end < 1) return null;
  const command = rest.splice(0, end + 1).slice(0, end);
  return command;
}

/** `reads` judges the program that is run on each file. */
export function findReads(given: readonly Word[], place: Place, reads: Reads): boolean {
  if (given.some(({ unknown }) => unknown)) return false;
  const options = given.findIndex(({ text }) => !/^-[HP]$/.test(text));
  const expression = given.findIndex(({ text }, at) => at >= options && /^[-!(,]/.test(text));
  const roots = given.slice(Math.max(options, 0), expression < 0 ? given.length : expression);
  if (!roots.every((root) => mayLookAt(root, place))) return false;

  const rest = expression < 0 ? [] : given.slice(expression);
  const names = rest.flatMap(({ text }, at) => (/^-i?name$/.test(rest[at - 1]?.text ?? '') ? text : []));
  const found: Found = {
    folders: roots.length > 0 ? roots.map(({ text }) => text) : ['.'],
    names: rest.some(({ text }) => OTHERWISE.has(text)) ? [] : names.slice(0, 1),
  };
  for (let word = rest.shift(); word; word = rest.shift()) {
    if (word.text === '-exec') {
      const [program, ...args] = takeCommand(rest) ?? [];
      if (
        !program ||
        !reads(
          program.text,
          args.map((arg) => withFound(arg, found)),
          place,
        )
      )
        return false;
    } else if (WITH_VALUE.has(word.text)) {
      rest.shift();
    } else if (!ALONE.has(word.text)) {
      return false;
    }
  }
  return true;
}

function withFound(word: Word, found: Found): Word {
  if (!word.text.includes('{}')) return word;
  return word.text === '{}' ? { text: './found', found } : { text: '', unknown: true };
}
