// What some small commands print, for the words that are made of it: `mkdir "$(date +%F)"`, `find . | xargs wc -l`.
import { basename, dirname } from 'node:path';
import type { CommandNode, Pipeline, Statement } from 'unbash';
import { namesFound } from '../programs/found.ts';
import { newScratch } from '../places.ts';
import { type Found, foundWord, type Place, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';
import { expand, type Runs } from './expand.ts';

/** What stands in these words was written down when the line was read. */
const ONLY_WORDS: Runs = {
  substitute: (script, place) => (script && printedBy(script, place)) ?? UNKNOWN_WORD,
  unknown() {},
};

const DATE_PARTS: Readonly<Record<string, (now: Date) => string | number>> = {
  Y: (now) => now.getFullYear(),
  y: (now) => now.getFullYear() % 100,
  m: (now) => now.getMonth() + 1,
  d: (now) => now.getDate(),
};

/** Only days: the time will have gone on by then. */
function dateAs(format: string): string | null {
  const whole = format.replaceAll('%F', '%Y-%m-%d');
  if (/%[^Yymd]|%$/.test(whole)) return null;
  const now = new Date();
  return whole.replace(/%([Yymd])/g, (_, part: string) => String(DATE_PARTS[part]?.(now)).padStart(2, '0'));
}

/** `printf 'trip-%02d.jpg' 3`, with as many values as it has places. */
function printed([format = '', ...values]: readonly string[]): Word | null {
  const places = format.match(/%/g) ?? [];
  if (/\\|%(?!(?:0\d)?[sd])/.test(format) || places.length !== values.length || format.startsWith('-'))
    return null;
  const left = values.values();
  return plainWord(
    format.replace(/%(?:0(\d))?[sd]/g, (_, width = '0') =>
      (left.next().value ?? '').padStart(Number(width), '0'),
    ),
  );
}

/** Of a pipeline, only the names of files that its first program finds, and the others hand on. */
function foundByPipeline(commands: Pipeline['commands'], place: Place): Found | undefined {
  return commands.reduce<Found | undefined>(
    (piped, command) => printedBy({ commands: [command] }, { ...place, piped })?.found,
    undefined,
  );
}

/** Null where that cannot be told. */
export function printedBy(
  { commands }: { commands: readonly (Statement | CommandNode)[] },
  place: Place,
): Word | null {
  const [first, ...more] = commands;
  const command = first?.type === 'Statement' ? first.command : first;
  if (more.length === 0 && command?.type === 'Pipeline') {
    const found = foundByPipeline(command.commands, place);
    return found ? foundWord(found) : null;
  }
  if (more.length > 0 || command?.type !== 'Command' || !command.name || command.redirects.length > 0)
    return null;
  const words = [command.name, ...command.args].flatMap((arg) =>
    arg.type === 'Word' ? expand(arg, place, ONLY_WORDS) : [],
  );
  const [name = '', one = '', second = '', ...others] = words.map(({ text }) => text);
  const found = namesFound(name, words.slice(1), place);
  if (found) return foundWord(found);
  if (words.some(({ unknown, secret }) => unknown || secret)) return null;
  if (name === 'echo' && one && !one.startsWith('-'))
    return plainWord([one, second, ...others].join(' ').trimEnd());
  if (name === 'printf' && one) return printed(words.slice(1).map(({ text }) => text));
  if (others.length > 0) return null;
  if (name === 'pwd' && words.length === 1) return plainWord(place.folder);
  if (name === 'dirname' && words.length === 2) return plainWord(dirname(one));
  if (name === 'basename' && one && !one.startsWith('-')) return plainWord(basename(one, second));
  if (name === 'mktemp' && words.length <= 2 && /^(?:-d|--directory)?$/.test(one))
    return plainWord(newScratch());
  if (name === 'date' && words.length === 2 && one.startsWith('+')) {
    const date = dateAs(one.slice(1));
    return date === null ? null : plainWord(date);
  }
  return null;
}
