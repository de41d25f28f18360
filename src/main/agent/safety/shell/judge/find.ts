// `find` has a language of its own: where to look, what to look for, and what to do with each file.
import { resolve } from 'node:path';
import { isFolder } from '../../../../core/store/file-facts.ts';
import { mayLookAt } from '../may-look.ts';
import { type Call, type Found, foundWord, isTold, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';

const OR = /^(?:-or?|,)$/;
const NOT = /^(?:!|-not)$/;
/** In front of a bracket, any other option could take it for its value. */
const JOINS = /^(?:[^-]|-(?:or?|a|and|not)$)/;
/** These write, run what nobody sees here, or lead on by links. */
const DOES_MORE = /^-(?:f(?:ls|print|ollow)|ok|execdir|files0-from)/;

interface Reading {
  /** What it finds, by the names that are asked for. */
  found: Found;
  /** Whether it only prints their names, one to a line. */
  prints: boolean;
}

/** Patterns of which a file's name fits one. Empty for any name. */
type Names = readonly string[];
const anyOf = (all: readonly Names[]): Names => (all.some((names) => names.length === 0) ? [] : all.flat());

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
  const deletesAll = !follows && rest.length === 1;
  const folders = roots.length > 0 ? roots.map(({ text }) => text) : ['.'];
  const foundBy = (names: Names): Found => ({ folders: [...folders], names, ...(follows && { follows }) });
  const printed: Names[] = [];
  let prints = true;

  /** Up to the end, or to the bracket that closes: the names of what passes, of those with the names `around` it. Null as above. */
  const read = (around: Names): Names | null => {
    const passed: Names[] = [];
    let names = around;
    let before = '(';
    for (let word = rest.shift(); word && word.text !== ')'; word = rest.shift()) {
      const { text } = word;
      const [isNot, isJoined] = [NOT.test(before), JOINS.test(before)];
      before = text;
      if (OR.test(text)) {
        passed.push(names);
        names = around;
      } else if (text === '(') {
        const inner = isJoined ? read(names) : null;
        if (!inner) return null;
        if (!isNot) names = inner;
      } else if (/^-i?name$/.test(text)) {
        const name = rest.shift();
        // It could be the value of what stands in front.
        if (!name || name.text.startsWith('-')) return null;
        if (!isNot && names.length === 0) names = [name.text];
        before = name.text;
      } else if (text === '-exec') {
        const end = rest.findIndex((each) => each.text === ';' || each.text === '+');
        const [program, ...given] = end < 1 ? [] : rest.splice(0, end + 1).slice(0, end);
        if (!program) return null;
        const found = given.map((each) => withFound(each, foundBy(names)));
        run?.(program.text, found, program.text);
        prints = false;
        before = ';';
      } else if (text === '-delete') {
        const all = deletesAll && roots.length > 0 ? roots : [foundWord(foundBy(names))];
        run?.('rm', [plainWord('-r'), ...all], 'find -delete');
        prints = false;
      } else if (text === '-print') printed.push(names);
      else if (DOES_MORE.test(text) || (!text.startsWith('-') && !NOT.test(text) && !mayLookAt(word, place)))
        return null;
      else if (isFolder(resolve(place.folder, text))) folders.push(text);
      else prints &&= !/^-(?:ls|print0|printf)$/.test(text);
    }
    return anyOf([...passed, names]);
  };

  const names = read([]);
  // A bracket that closes nothing is the value of an option.
  if (!names || rest.length > 0) return null;
  return { found: foundBy(printed.length > 0 ? anyOf(printed) : names), prints };
}

function withFound(word: Word, found: Found): Word {
  if (!word.text.includes('{}')) return word;
  return word.text === '{}' ? foundWord(found) : UNKNOWN_WORD;
}
