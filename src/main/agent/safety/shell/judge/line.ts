// Holds the words of a program to its line in the table: which options it may have, and what its other words are. An option
// that is not on the line asks, and so does a word that may not be what it has to be.
import { dirname, basename } from 'node:path';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { mayLookAt, maySearch } from '../may-look.ts';
import { type Call, isTold, plainWord, type Word } from '../words.ts';
import { changes, isChange, isTransfer, transfers } from './effects.ts';
import { isMediaFile, onlyLooks } from './roles.ts';

/**
 * The programs, parted by blanks. Behind a colon stand the commands that they have themselves: "git: log stash+list".
 *
 * Their options: "-abc" are three letters, "--all" is a word, "-#" a number. With "=" an option takes a value, which is held
 * to be the name of a file unless the line says what else it is: "-o=writes", "-e=text". With "?" the value has to be written
 * with it. With ":" it changes what the others do: "-r:searches". A pattern in place of the options is what all words have to
 * be, joined by blanks.
 *
 * The roles of its other words, one after the other. The last one holds for all that follow.
 *
 * - `any`: harmless, also where it is only known when the line runs. `text`: harmless, but it has to stand there.
 * - `sees`: it tells something of what lies there. `reads`: it shows what is in it. `searches`: also in all folders below.
 * - `writes`, `adds`, `creates`, `makes` (a folder), `deletes`.
 * - `copy`, `move`, `rename` and `join`, each with `from` and `to`.
 * - `light`: nothing but what the user can undo in a moment. `look`: a key of the registry that only says how Windows looks.
 *
 * And what all words have to be besides, where that matters.
 */
export type Row = readonly [programs: string, options: string | RegExp, roles?: string, only?: RegExp];

/** How a program writes its options: "-ab --all", "-all", "/a" or, for PowerShell, "-All" and its beginnings. */
export type Style = 'letters' | 'words' | 'slashes' | 'parameters';

export interface Line {
  style: Style;
  options: ReadonlyMap<string, string> | RegExp;
  roles: readonly string[];
  only?: RegExp;
}

/** Other computers, and variables that a command sets. */
const REACHES_OUT = splitWords(
  '-computername -cimsession -credential -outvariable -pipelinevariable -errorvariable -informationvariable',
);
/** They say what to do should something fail, and are the same for all commands of PowerShell. */
const EVERY_CMDLET = ' -ErrorAction=any -ea=any -WarningAction=any -Verbose -WhatIf:tries';

function optionsOf(written: string, style: Style): ReadonlyMap<string, string> {
  return new Map(
    splitWords(style === 'parameters' ? written + EVERY_CMDLET : written).flatMap((entry) => {
      const [, option = '', takes = ''] =
        (style === 'words' ? /^(.+?)(=.*)?$/ : /^([^=:?]+)([=:?].*)?$/).exec(entry) ?? [];
      const isCluster = style === 'letters' && !option.startsWith('--') && option !== '-#';
      const names = isCluster
        ? Array.from(option.slice(1), (letter) => `-${letter}`)
        : [option.toLowerCase()];
      return names.map((name) => [name, takes === '=' ? '=value' : takes] as const);
    }),
  );
}

/** "git: log stash+list" are two commands of git, and "-" is the program without one. */
function namesIn(programs: string): string[] {
  const [, called = programs, commands = '-'] = /^(.*\w): ([^]*)$/.exec(programs) ?? [];
  return splitWords(called).flatMap((name) =>
    splitWords(commands).map((command) => (command === '-' ? name : `${name} ${command.replace('+', ' ')}`)),
  );
}

export type Table = ReadonlyMap<string, readonly Line[]>;

export function tableOf(style: Style, rows: readonly Row[]): Table {
  const lines = rows.flatMap(([programs, options, roles = '', only]) => {
    const line = {
      style,
      options: typeof options === 'string' ? optionsOf(options, style) : options,
      roles: splitWords(roles),
      only,
    };
    const names = programs.split(' | ').flatMap(namesIn);
    return names.map((name) => ({ name, line }));
  });
  return new Map(
    Array.from(
      Map.groupBy(lines, ({ name }) => name),
      ([name, found]) => [name, found.map(({ line }) => line)],
    ),
  );
}

/** The options that stand in one word, each with the value that is written with it. */
function optionsIn(text: string, known: ReadonlyMap<string, string>, style: Style): [string, string?][] {
  const lower = text.toLowerCase();
  if (style === 'words') return [[lower]];
  if (style === 'parameters') {
    // A beginning could also be that of one which is on no line.
    const isShort = !known.has(lower) && !REACHES_OUT.some((name) => name.startsWith(lower));
    return [[(isShort && [...known.keys()].find((name) => name.startsWith(lower))) || lower]];
  }
  if (style === 'slashes') {
    const named = text
      .replace(/^-/, '/')
      .split(/(?=\/)/)
      .map((part): [string, string?] => {
        const [, name = part, value] = /^([^:]+):([^]*)$/.exec(part) ?? [];
        return [name.toLowerCase(), value];
      });
    const [[first] = ['']] = named;
    return named.length > 1 || known.has(first)
      ? named
      : Array.from(first.slice(1), (letter) => [`/${letter}`]);
  }
  if (/^[-+]\d+$/.test(text) && known.has('-#')) return [['-#']];
  if (text.startsWith('--')) {
    const [, name = text, value] = /^(--[^=]+)=([^]*)$/.exec(text) ?? [];
    return [[name, value]];
  }
  const found: [string, string?][] = [];
  for (let rest = text.slice(1); rest; rest = rest.slice(1)) {
    const name = `-${rest[0]}`;
    if (/^[=?]/.test(known.get(name) ?? '')) return [...found, [name, rest.slice(1) || undefined]];
    found.push([name]);
  }
  return found;
}

const LEADS = { letters: /^[-+]./, words: /^-./, slashes: /^[-/]./, parameters: /^-./ };
const isOption = ({ text, isValue, found }: Word, style: Style) =>
  !(isValue && style === 'parameters') && !found && LEADS[style].test(text);

interface Given {
  role: string;
  word: Word;
}

interface Taken {
  given: Given[];
  marks: Set<string>;
  /** All its options stand on the line, and its other words have a role there. */
  isKnown: boolean;
}

/** Gives each word its role. */
function take(
  { words, piped }: Call,
  options: ReadonlyMap<string, string>,
  { roles: all, style }: Line,
): Taken {
  const taken: Taken = { given: [], marks: new Set(), isKnown: true };
  const put = (role: string | undefined, word: Word | undefined) => {
    if (role && word) taken.given.push({ role, word });
    else taken.isKnown = false;
  };
  const roles = all.filter((role) => !isTransfer(role));
  const operands: Word[] = [];
  const rest = [...words];
  for (let word = rest.shift(); word; word = rest.shift()) {
    if (word.text === '--' && style === 'letters') operands.push(...rest.splice(0));
    else if (!isOption(word, style)) operands.push(word);
    else
      for (const [name, attached] of optionsIn(word.text, options, style)) {
        const [, sign = '', does = ''] = /^([=:?]?)(.*)$/.exec(options.get(name) ?? '!') ?? [];
        if (does === '!' || (attached !== undefined && !/^[=?]$/.test(sign))) taken.isKnown = false;
        if (sign === ':') taken.marks.add(does);
        // What is only known later could be more options.
        if (word.unknown && (word.isSplit || !/[=?]/.test(sign))) taken.isKnown = false;
        if (sign === '?' && attached !== undefined) put('value', { ...word, text: attached });
        if (sign !== '=') continue;
        const isNext = rest[0] && (rest[0].isValue || !/^-[a-z-]/i.test(rest[0].text));
        put(does, attached !== undefined ? { ...word, text: attached } : isNext ? rest.shift() : undefined);
        // What is named here is not due any more among the others.
        const due = roles.indexOf(does);
        if (due >= 0 && (roles.length > 1 || style === 'parameters')) roles.splice(due, 1);
      }
  }
  const isLast = roles.at(-1) === 'to' && style !== 'parameters';
  if (isLast) put(roles.pop(), operands.pop());
  for (const [at, word] of operands.entries())
    put(
      roles[at] ??
        (style === 'parameters' && !/^(?:any|text|property)$/.test(all.at(-1) ?? '')
          ? undefined
          : roles.at(-1)),
      word,
    );
  // Without a word for it, a command of PowerShell works on what comes down the pipe.
  const due = roles.find((role) => /^(?:sees|places|reads|lines|from|deletes)$/.test(role));
  if (due && !taken.given.some(({ role }) => role === due))
    for (const word of style === 'parameters' ? (piped ?? []) : []) put(due, word);
  return taken;
}

/** Looks through all that lies below what is named, or else below where the line runs. */
function maySearchAll({ given, marks }: Taken, { place }: Call): boolean {
  const wordsOf = (...roles: string[]) =>
    given.flatMap(({ role, word }) => (roles.includes(role) ? (word.list ?? [word]) : []));
  const [names, without] = [wordsOf('names'), wordsOf('without')].map((words) =>
    words.map(({ text }) => text),
  );
  const named = wordsOf('reads', 'searches', 'lines');
  return (named.length > 0 ? named : [plainWord('.')]).every(({ text, found }) => {
    // Windows' programs look for such a name in all folders below.
    const isPattern = place.windows && /[*?]/.test(basename(text));
    const search = {
      folders: [isPattern ? dirname(text) : text],
      names: isPattern ? [basename(text)] : (names ?? []),
    };
    return maySearch({ ...(found ?? search), without, follows: marks.has('follows') }, place);
  });
}

/** Notes what the program does besides looking. False where its words may do more. */
export function holdsTo(line: Line, call: Call): boolean {
  const { words, acts, place } = call;
  const { options, roles, only, style } = line;
  const said = words
    .map((word) =>
      isTold(word) ? word.text.replace(/\s/g, '\u00a0') : word.isSplit ? '\uFFFD \uFFFD' : '\uFFFD',
    )
    .join(' ');
  if (only && !only.test(said)) return false;
  if (options instanceof RegExp) {
    if (!options.test(said) || words.some(({ secret }) => secret)) return false;
    if (roles.includes('light')) acts.note({ kind: 'light' });
    return roles.length > 0 || words.every((word) => mayLookAt(word, place));
  }
  const taken = take(call, options, line);
  const { given, marks, isKnown } = taken;
  // It only says what would be changed.
  if (marks.has('tries')) return isKnown && given.every(({ word }) => onlyLooks('any', word, call, false));
  if (isKnown && given.some(({ role }) => role === 'look')) acts.note({ kind: 'light' });
  const changed = given.filter(({ role }) => isChange(role) || role === 'from' || role === 'to');
  const looks = given.filter((each) => !changed.includes(each));
  const isHeld = isKnown && looks.every(({ role, word }) => onlyLooks(role, word, call, marks.has('deep')));
  const isSearch = marks.has('searches') || marks.has('follows') || roles.includes('searches');
  // Keys lie below, or nobody can tell what does.
  if (isHeld && isSearch && !maySearchAll(taken, call)) {
    acts.note({ kind: 'unknown', what: call.name, program: call.name });
    return true;
  }
  // Without a name, it is about where the line runs.
  if (/^(?:sees|places|reads|searches)$/.test(roles.at(-1) ?? '') && !mayLookAt(plainWord('.'), place))
    return false;
  if (style === 'words' && !changed.every(({ word }) => isMediaFile(word))) return false;

  const wordsAs = (role: string) =>
    changed.flatMap((each) => (each.role === role ? (each.word.list ?? [each.word]) : []));
  const does = roles.find(isTransfer);
  const [from, to] = [wordsAs('from'), wordsAs('to')];
  if (does && (to.length > 0 || does === 'unpack' || roles.includes('to')))
    transfers(call, { does, from, to, keeps: marks.has('keeps') && !marks.has('replaces') });
  else if (!from.every((word) => onlyLooks('reads', word, call, false))) return false;
  for (const role of new Set(changed.map((each) => each.role)))
    if (isChange(role)) changes(call, marks.has('adds') ? 'adds' : role, wordsAs(role));
  // It changes something, and nothing says what.
  const due = roles.find(isChange);
  if (due && due !== 'writes' && wordsAs(due).length === 0) changes(call, due, []);
  return isHeld;
}
