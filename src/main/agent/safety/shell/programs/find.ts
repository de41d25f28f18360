// `find` has a language of its own: where to look, what to look for, and what to do with each file.
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { mayLookAt } from '../places.ts';
import { type Found, foundWord, type Place, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';

const ALONE = wordSet(`
  ! ( ) , -a -o -and -or -not -print -print0 -ls -empty -prune -quit -daystart -xdev -mount -readable -writable
  -executable -true -false -depth -nouser -nogroup -noleaf -warn -nowarn -follow`);
const WITH_VALUE = wordSet(`
  -name -iname -path -ipath -wholename -iwholename -regex -iregex -regextype -type -xtype -maxdepth -mindepth -size
  -mtime -atime -ctime -mmin -amin -cmin -newer -anewer -cnewer -newermt -newerct -newerat -perm -user -group -uid -gid
  -links -inum -samefile -lname -ilname -fstype -used -printf`);
/** With one of these, a name that is asked for does not hold for every file that is found. */
const OTHERWISE = wordSet('! , -o -or -not');

/** The program of an -exec and its words, up to the ";" or "+" that ends them. */
function takeCommand(rest: Word[]): Word[] | null {
  const end = rest.findIndex(({ text }) => text === ';' || text === '+');
  if (end < 1) return null;
  const command = rest.splice(0, end + 1).slice(0, end);
  return command;
}

interface Parts {
  roots: readonly Word[];
  expression: readonly Word[];
  found: Found;
}

function partsOf(given: readonly Word[]): Parts {
  const options = given.findIndex(({ text }) => !/^-[HLP]$/.test(text));
  const start = given.findIndex(({ text }, at) => at >= options && /^[-!(,]/.test(text));
  const roots = given.slice(Math.max(options, 0), start < 0 ? given.length : start);
  const expression = start < 0 ? [] : given.slice(start);
  const names = expression.flatMap(({ text }, at) =>
    /^-i?name$/.test(expression[at - 1]?.text ?? '') ? text : [],
  );
  const found: Found = {
    folders: roots.length > 0 ? roots.map(({ text }) => text) : ['.'],
    names: expression.some(({ text }) => OTHERWISE.has(text)) ? [] : names.slice(0, 1),
    ...(given.some(({ text }) => /^-(?:L|follow)$/.test(text)) && { follows: true }),
  };
  return { roots, expression, found };
}

/** The files whose names it prints, one to a line. */
export function foundBy(given: readonly Word[]): Found | null {
  const { expression, found } = partsOf(given);
  return expression.some(({ text }) => /^-(?:printf|ls|exec|ok|delete|f)/.test(text)) ? null : found;
}

/** `run` gets each program that is run on the files. False where not all can be told. */
export function findRuns(
  given: readonly Word[],
  place: Place,
  run: (name: string, given: readonly Word[], via: string) => void,
): boolean {
  if (given.some(({ unknown, secret }) => unknown || secret)) return false;
  const { roots, expression, found } = partsOf(given);
  if (!roots.every((root) => root.found || mayLookAt(root, place))) return false;
  const rest = [...expression];
  for (let word = rest.shift(); word; word = rest.shift()) {
    if (word.text === '-exec') {
      const [program, ...args] = takeCommand(rest) ?? [];
      if (!program) return false;
      run(
        program.text,
        args.map((arg) => withFound(arg, found)),
        program.text,
      );
    } else if (word.text === '-delete') {
      run('rm', [plainWord('-r'), foundWord(found)], 'find -delete');
    } else if (/^-f(?:print0?|ls)$/.test(word.text)) {
      run('tee', rest.splice(0, 1), `find ${word.text}`);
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
  return word.text === '{}' ? foundWord(found) : UNKNOWN_WORD;
}
