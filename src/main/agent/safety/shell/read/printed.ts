// What some commands print, mostly the names of files, for the words that are made of them: `find . | xargs wc -l`.
import { readFind } from '../judge/find.ts';
import { type Call, foundWord, isTold, type Word } from '../words.ts';
import { dateIn } from './moments.ts';

/** With these words, they hand on whole lines of what comes down the pipe, and read no file. */
const HANDS_ON =
  /^(?:(?:head|tail)(?: -\d+| -n ?\+?\d+)?|sort(?: -[rufnVh]+)*|uniq|grep(?: -[viEFw]+)* [^\s-]\S*)$/;

/** Undefined where that cannot be told. */
export function printedBy(call: Call): Word | undefined {
  const { name, words, piped = [] } = call;
  const said = [name, ...words.map(({ text }) => text)].join(' ');
  if (!words.every(isTold)) return undefined;
  if (name === 'date' && words.length === 1 && said.startsWith('date +')) return dateIn(said.slice(6));
  const [names] = piped;
  if (names?.found && HANDS_ON.test(said)) return names;
  const search = name === 'find' ? readFind(call) : null;
  return search?.prints ? foundWord(search.found) : undefined;
}
