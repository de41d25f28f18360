// What some commands print, for the words that are made of it: `find . | xargs wc -l`, `mkdir "$(date +%F)"`.
import { readdirSync } from 'node:fs';
import { orElse } from '../../../../../shared/basics/attempt.ts';
import { readFind } from '../judge/find.ts';
import { type Call, foundWord, isTold, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';

/** Of a loop. */
export const MAX_ROUNDS = 100;
/** With these words, they hand on whole lines of what comes down the pipe, and read no file. */
const HANDS_ON =
  /^(?:(?:head|tail)(?: -\d+| -n ?\+?\d+)?|sort(?: -[rufnVh]+)*|uniq|grep(?: -[viEFw]+)* [^\s-]\S*)$/;

/** To a program, a name that begins with a dash is an option. */
const hasDashes = (folder: string) =>
  orElse(() => readdirSync(folder), ['-']).some((name) => name.startsWith('-'));

/** Undefined where that cannot be told. */
export function printedBy(call: Call): Word | undefined {
  const { name, words, place, piped = [] } = call;
  if (name === 'date')
    return (
      dayWord(words) ?? {
        ...UNKNOWN_WORD,
        isName: !/[/\\]/.test(
          words
            .map(({ text }) => text)
            .filter((text) => text.startsWith('+'))
            .join(''),
        ),
      }
    );
  if (!words.every(isTold)) return undefined;
  const said = [name, ...words.map(({ text }) => text)].join(' ');
  if (/^seq(?: \d{1,4}){1,2}$/.test(said)) return numbersTo(words.map(({ text }) => Number(text)));
  const [names] = piped;
  if (names?.found && HANDS_ON.test(said)) return names;
  if (/^git ls-files(?: [^ -][^ ]*)*$/.test(said) && !hasDashes(place.folder))
    return foundWord({ folders: ['.'], names: words.slice(1).map(({ text }) => text) });
  const search = name === 'find' ? readFind(call) : null;
  return search?.prints ? foundWord(search.found) : undefined;
}

/** More of them than a loop is followed through are no use. */
function numbersTo(given: readonly number[]): Word | undefined {
  const [last = 0, first = 1] = given.toReversed();
  const count = last - first + 1;
  const list = Array.from({ length: Math.min(Math.max(count, 0), MAX_ROUNDS) }, (_, at) =>
    plainWord(String(first + at)),
  );
  return list.length === count ? { text: '', list } : undefined;
}

/** Only days: the time will have gone on by then. */
function dayWord(words: readonly Word[]): Word | undefined {
  const [, form] = /^\+((?:%[FYmd]|[._-])+)$/.exec(words.map(({ text }) => text).join(' ')) ?? [];
  const now = new Date();
  const day = [now.getFullYear(), now.getMonth() + 1, now.getDate()].map((part) =>
    String(part).padStart(2, '0'),
  );
  return form
    ? plainWord(
        form
          .replace('%F', day.join('-'))
          .replace(/%([Ymd])/g, (_, part: string) => day['Ymd'.indexOf(part)] ?? ''),
      )
    : undefined;
}
