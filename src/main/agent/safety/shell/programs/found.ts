// Programs that print the names of files, for what a line does with each of them.
import { readdirSync } from 'node:fs';
import { resolve } from 'node:path';
import { orElse } from '../../../../../shared/basics/attempt.ts';
import { foundBy } from './find.ts';
import type { Found, Place, Word } from '../words.ts';

/** To a program, a name that begins with a dash is an option. */
function hasDashes(folder: string): boolean {
  return orElse(() => readdirSync(folder), ['-']).some((name) => name.startsWith('-'));
}

function below(folders: readonly string[], place: Place): Found | null {
  return folders.some((folder) => hasDashes(resolve(place.folder, folder))) ? null : { folders, names: [] };
}

/** With these words, the programs hand on whole lines of what comes down the pipe, and read no file. */
const HANDS_ON: Readonly<Record<string, RegExp>> = {
  head: /^(?:-\d+|-n ?\d+)?$/,
  tail: /^(?:-\d+|-n ?\+?\d+)?$/,
  sort: /^(?:-[rufnVh]+ ?)*$/,
  uniq: /^$/,
  grep: /^(?:-[viEFw]+ )*[^\s-]\S*$/,
};

/** Null for a program that prints anything else. */
export function namesFound(name: string, given: readonly Word[], place: Place): Found | null {
  if (given.some(({ unknown, secret, found }) => unknown || secret || found)) return null;
  const texts = given.map(({ text }) => text);
  if (place.piped && HANDS_ON[name]?.test(texts.join(' '))) return place.piped;
  const operands = texts.filter((text) => !text.startsWith('-'));
  const options = texts.filter((text) => text.startsWith('-')).join(' ');
  if (name === 'find') return foundBy(given);
  if (name === 'ls' && /^(?:-[1aArSt]+ ?)*$/.test(options))
    return below(operands.length > 0 ? operands : ['.'], place);
  if (name === 'git' && texts[0] === 'ls-files')
    return below(operands.length > 1 ? operands.slice(1) : ['.'], place);
  const listsMatches = /(?:^|\s)(?:-\w*l\w*|--files-with-matches|--files)(?=\s|$)/.test(options);
  const skipped = options.includes('--files') && !options.includes('--files-with') ? 0 : 1;
  if (/^(?:grep|rg|egrep|fgrep)$/.test(name) && listsMatches)
    return below(operands.length > skipped ? operands.slice(skipped) : ['.'], place);
  return null;
}
