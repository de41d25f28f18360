// `find` has a language of its own: where to look, what to look for, and what to do with each file.
import { resolve } from 'node:path';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { isFolder } from '../../../../core/store/file-facts.ts';
import { mayLookAt } from '../may-look.ts';
import { type Call, type Found, foundWord, isTold, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';

/** After one of these, a name that is asked for does not hold for every file that is found. */
const OTHERWISE = wordSet('! ( ) , -o -or -not -false');
/** These write, run what nobody sees here, or lead on by links. */
const DOES_MORE = /^-(?:f(?:ls|print|ollow)|ok|execdir|files0-from)/;

interface Reading {
  /** What it finds, by the names that are asked for before anything is done. */
  found: Found;
  /** Whether it only prints their names, one to a line. */
  prints: boolean;
}

/** `run` gets each program that is run on the files. Null where not all can be told. */
export function readFind(
  { words, place }: Call,
  run?: (name: string, words: readonly Word[], via: string) => void,
): Reading | null {
  if (!words.every((word) => isTold(word))) return null;
  const [lead] = words;
  const follows = lead?.text === '-L';
  const rest = words.slice(/^-[HLP]$/.test(lead?.text ?? '') ? 1 : 0);
  const start = rest.findIndex(({ text }) => /^[-!(,]/.test(text));
  const roots = rest.splice(0, start < 0 ? rest.length : start);
  if (!roots.every((root) => mayLookAt(root, place))) return null;
  const found = {
    folders: roots.length > 0 ? roots.map(({ text }) => text) : ['.'],
    names: [] as string[],
    ...(follows && { follows }),
  };
  let [isOpen, prints] = [false, true];
  for (let word = rest.shift(); word; word = rest.shift()) {
    const { text } = word;
    if (OTHERWISE.has(text)) {
      isOpen = true;
      found.names = [];
    } else if (/^-i?name$/.test(text)) {
      const name = rest.shift();
      // It could be the value of what stands in front.
      if (!name || name.text.startsWith('-')) return null;
      if (!isOpen && found.names.length === 0) found.names = [name.text];
    } else if (text === '-exec') {
      const end = rest.findIndex((each) => each.text === ';' || each.text === '+');
      const [program, ...given] = end < 1 ? [] : rest.splice(0, end + 1).slice(0, end);
      if (!program) return null;
      run?.(
        program.text,
        given.map((each) => withFound(each, { ...found })),
        program.text,
      );
      prints = false;
    } else if (text === '-delete') {
      run?.('rm', [plainWord('-r'), foundWord({ ...found })], 'find -delete');
      prints = false;
    } else if (DOES_MORE.test(text) || (!text.startsWith('-') && !mayLookAt(word, place))) return null;
    else if (isFolder(resolve(place.folder, text))) found.folders.push(text);
    else prints &&= !/^-(?:ls|print0|printf)$/.test(text);
    // A name that follows is asked for only after this has been done.
    isOpen ||= text === '-exec' || text === '-delete';
  }
  return { found, prints };
}

function withFound(word: Word, found: Found): Word {
  if (!word.text.includes('{}')) return word;
  return word.text === '{}' ? foundWord(found) : UNKNOWN_WORD;
}
