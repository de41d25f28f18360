// Judges a program by its row in the table, which says in one word what it does with the files that it is given. A word is a file
// wherever it stands: nobody has to know which option takes a value, but for the few that write or run something.
import { existsSync } from 'node:fs';
import { basename, dirname, resolve } from 'node:path';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { placeOf } from '../../place-names.ts';
import { hasWayBack } from '../../way-back.ts';
import {
  isElsewhere,
  keptBelow,
  mayLookAt,
  maySearch,
  OTHER_DRIVE,
  placesIn,
  withHome,
} from '../may-look.ts';
import { isRegistryKey, mayShowKey } from '../registry.ts';
import { type Call, isTold, type Place, plainWord, UNKNOWN_WORD, valuesOf, type Word } from '../words.ts';
import { type Change, changes, isTransfer, pathsOf, type Transfer, transfers } from './effects.ts';

/**
 * - `says`: its words are only texts to it. `tells`: names, sizes and sums of files. `reads`: what is in them. `filters`: also
 *   texts that come down PowerShell's pipe. `searches`: all folders below, too.
 * - `writes`, `adds`, `creates`, `makes` (folders), `deletes`: every file that it names. `fills`: one, with a text.
 * - `copy`, `move`, `rename`, `join`, `unpack`: to the last. `pack`: to the first. `last`: with two files it writes the last.
 * - `light`: nothing but what the user can undo in a moment.
 */
type Look = 'says' | 'tells' | 'reads' | 'filters' | 'searches' | 'last';
export type Does = Look | Change | Transfer | 'fills' | 'pack' | 'light';
const isLook = (does: Does): does is Look => /^(?:says|tells|reads|filters|searches|last)$/.test(does);

/**
 * What the programs do that follow, parted by blanks. Behind a colon stand the commands that they have themselves: "git: log
 * stash+list".
 *
 * Then the few options that matter, each with a sign in front: `>-o` writes what it names, `!-f` asks, `*-r` goes through all
 * folders below, `+-a` adds to what is there, and `0-n` leaves it, unless there is a `1-f`. One letter also counts among others,
 * and a word when it is cut short. Last, where a program acts by its words, what they all have to be, joined by blanks.
 */
export type Row = readonly [does: Does, programs: string, options?: string | RegExp, only?: RegExp];

interface Option {
  sign: string;
  name: string;
}

export interface Line {
  does: Does;
  options: readonly Option[];
  only?: RegExp;
  /** Of PowerShell, which hands it what comes down the pipe. */
  isCmdlet?: boolean;
  /** Its options begin with a slash. */
  isSlashed?: boolean;
}

/** Other computers, and variables that a command sets, for all commands of PowerShell. */
const REACHES_OUT = `!-computername !-cn !-cimsession !-credential !-outvariable !-ov !-pipelinevariable !-pv !-errorvariable !-ev
  !-warningvariable !-wv !-informationvariable !-iv`;

const optionsOf = (written: string): Option[] =>
  splitWords(written).map((option) => ({ sign: option.slice(0, 1), name: option.slice(1) }));

/** "git: log stash+list" are two commands of git. */
function namesIn(programs: string): string[] {
  const [, called, commands = ''] = /^([\w-]+): ([^]*)$/.exec(programs) ?? [];
  return called
    ? splitWords(commands).map((command) => `${called} ${command.replace('+', ' ')}`)
    : splitWords(programs);
}

export type Table = ReadonlyMap<string, readonly Line[]>;

export function tableOf(rows: readonly Row[], kind: Pick<Line, 'isCmdlet' | 'isSlashed'> = {}): Table {
  const lines = rows.flatMap(([does, programs, options = '', only]) => {
    const isPattern = options instanceof RegExp;
    const listed = (isPattern ? '' : options) + (kind.isCmdlet ? ` ${REACHES_OUT}` : '');
    const line = { ...kind, does, options: optionsOf(listed), only: isPattern ? options : only };
    return namesIn(programs).map((name) => ({ name, line }));
  });
  const named = Map.groupBy(lines, ({ name }) => name);
  return new Map(Array.from(named, ([name, found]) => [name, found.map(({ line }) => line)]));
}

/** What is written with an option in one word, if anything; undefined for any other word. */
function valueIn(text: string, name: string, isSlashed?: boolean): string | undefined {
  if (name.length > 2) {
    const [, option = text, value = ''] = /^([^=]+)=([^]*)$/.exec(text) ?? [];
    return option.length > (name.startsWith('--') ? 2 : 1) && name.startsWith(option.toLowerCase())
      ? value
      : undefined;
  }
  const letters = (isSlashed ? /^[-/][^:]+/ : /^-[^-][^]*/).exec(text)?.[0] ?? '';
  const at = (isSlashed ? letters.toLowerCase() : letters).indexOf(name.slice(1), 1);
  return at < 0 ? undefined : text.slice(at + 1).replace(/^[:=]/, '');
}

const isOption = ({ text, isValue, found }: Word, { isSlashed, isCmdlet }: Line) =>
  !(isValue && isCmdlet) && !found && (isSlashed ? /^[-/]./ : /^[-+]./).test(text);

interface Taken {
  signs: Set<string>;
  /** What it is told to write. */
  targets: Word[];
  others: Word[];
}

/** Parts what an option writes from the other words. */
function take(line: Line, words: readonly Word[]): Taken {
  const taken: Taken = { signs: new Set(), targets: [], others: [] };
  const rest = [...words];
  for (let word = rest.shift(); word; word = rest.shift()) {
    const { text } = word;
    const given = isOption(word, line)
      ? line.options.flatMap(({ sign, name }) => {
          const value = valueIn(text, name, line.isSlashed);
          return value === undefined ? [] : { sign, value };
        })
      : [];
    for (const { sign } of given) taken.signs.add(sign);
    const target = given.find(({ sign }) => sign === '>');
    if (!target) taken.others.push(word);
    else taken.targets.push(target.value ? { ...word, text: target.value } : (rest.shift() ?? UNKNOWN_WORD));
  }
  return taken;
}

/** Whether somebody may see of a word's files what is shown of them. `deep`: also of all that lies below. */
export function isShown(word: Word, does: Does, call: Call, deep = false): boolean {
  if (word.list) return word.list.every((each) => isShown(each, does, call, deep));
  const { place, acts, shell } = call;
  const { text, found, isText } = word;
  if (word.secret) return false;
  if (does === 'says') return !(shell === 'powershell' && /^[\\/]{2}/.test(text));
  if (does === 'filters' && isText) return true;
  // `--since="$(…)"`: whatever that gives, it is the value of this option.
  if (does === 'tells' && word.unknown && !word.isSplit && /^--[\w-]+=/.test(text)) return true;
  const keys = [text, ...(found?.folders ?? [])].filter((each) => place.windows && isRegistryKey(each));
  if (keys.length > 0)
    return !word.unknown && keys.every((key) => mayShowKey(key, deep || found !== undefined));
  if (shell === 'powershell' && OTHER_DRIVE.test(text)) return false;
  if (found) return does === 'tells' || maySearch(found, place);
  // A word that names nothing is one to look for.
  const isPlain = isTold(word) && /^[^./\\~:*?]*$/.test(text) && acts.list.length === 0;
  if (isPlain && !isThere(text, place)) return true;
  return mayLookAt(word, place);
}

/** What may not be shown below the folders that a search names, or else where the line runs. */
function keptInSearch(words: readonly Word[], { place }: Call): string | undefined {
  const named = words.flatMap(valuesOf).map(({ text }) => text);
  const names = named.flatMap((text) => /^--include=(.+)$/.exec(text)?.[1] ?? []);
  const follows = words.some(({ text }) => /^-\w*R|^--deref/.test(text));
  const searches = named.flatMap((text) => {
    // Windows' programs look for such a name in all folders below.
    if (place.windows && /[*?]/.test(basename(text)))
      return { folders: [dirname(text)], names: [basename(text)] };
    return !text.startsWith('-') && isThere(text, place) ? { folders: [text], names } : [];
  });
  const all = searches.length > 0 ? searches : [{ folders: ['.'], names }];
  return all.flatMap((search) => keptBelow({ ...search, follows }, place) ?? [])[0];
}

/** What may not be shown of the files that a word stands for. */
function keptIn(word: Word, place: Place): string[] {
  if (word.found) return [keptBelow(word.found, place) ?? []].flat();
  const isKept = isTold(word) && !isElsewhere(word.text) && !mayLookAt(word, place);
  return isKept ? (pathsOf(word, place) ?? []).filter((path) => existsSync(path)) : [];
}

/** PowerShell's that take no value, or the name of a file. Where one is missing, a file behind it counts as soon as that matters. */
const LEADS_TO_FILE =
  /^-(?:force|recurse|append|no\w+|passthru|useculture|update|(?:literal|file|ps)?path|lp)$/i;
const TAKE_NO_VALUES = /^(?:makes|deletes|copy|move|rename|unpack)$/;

export const isThere = (text: string, { folder }: Place) =>
  text !== '' && existsSync(resolve(folder, withHome(text)));

/**
 * The files that a program changes. Behind an option that may take a value stands one if there is such a file, or if one that is
 * made there would matter: so `-resize 50%` is none.
 */
function filesIn(words: readonly Word[], line: Line, { place }: Call): Word[] {
  const matters = (text: string) =>
    isThere(text, place) ||
    (/[./\\]/.test(text) && !hasWayBack({ action: 'write', path: resolve(place.folder, withHome(text)) }));
  const takesValue = (before: Word | undefined) =>
    before !== undefined &&
    isOption(before, line) &&
    !/[=:]/.test(before.text) &&
    !(line.isCmdlet ? LEADS_TO_FILE : TAKE_NO_VALUES).test(line.isCmdlet ? before.text : line.does);
  let free = 0;
  return words.flatMap((word, at) => {
    if (isOption(word, line)) {
      const parts = line.isSlashed && !word.text.includes(':') ? [] : placesIn(word.text).slice(1);
      return word.unknown ? word : parts.filter(matters).map(plainWord);
    }
    const isValue = takesValue(words[at - 1]);
    // The second is the text.
    if (!isValue && line.does === 'fills' && ++free > 1) return [];
    const isFile = !isValue || !isTold(word) || word.list || word.text === '-' || matters(word.text);
    return isFile ? valuesOf(word) : [];
  });
}

/** What all words have to be that a pattern is held to. Blanks part them, and what is not known could be any. */
function saidBy(words: readonly Word[]): string {
  const said = words.map(({ text, found, unknown, isSplit }) => {
    const [ending] = /\.\w+$/.exec(found?.names[0] ?? '') ?? [];
    if (found ? ending : !unknown) return found ? `found${ending}` : text.replace(/\s/g, '\u00a0');
    return isSplit ? '\uFFFD \uFFFD' : '\uFFFD';
  });
  return said.join(' ');
}

/** What comes down PowerShell's pipe, as if it stood in the line. */
const pipedTo = ({ isCmdlet }: Line, { piped = [] }: Call): Word[] =>
  isCmdlet ? piped.flatMap(valuesOf) : [];

/** Notes what may not be shown of some files, so that a card says what is asked about. False where all may be shown. */
export function noteKept({ acts, place }: Call, words: readonly Word[], found?: string): boolean {
  const [path = found] = words.flatMap(valuesOf).flatMap((word) => keptIn(word, place));
  if (path)
    acts.note({
      kind: 'does',
      text: 'read what may hold passwords or keys: {path}',
      values: { path: placeOf(path) },
    });
  return path !== undefined;
}

/** Whether it only shows what somebody may see, or is noted for what else it shows. What it is told to write is made of what it reads. */
function looks(line: Line, call: Call, { signs, targets, others }: Taken): boolean {
  const { does } = line;
  const deep = signs.has('*');
  const seen = does === 'says' ? others : [...others, ...pipedTo(line, call)];
  const isSearch = does === 'searches' || (deep && does !== 'tells');
  const hidden = seen.filter((word) => !isShown(word, does, call, deep));
  // Without a name, it is about where the line runs.
  if (does !== 'says' && !mayLookAt(plainWord('.'), call.place)) return false;
  const found = isSearch && hidden.length === 0 ? keptInSearch(seen, call) : undefined;
  if (noteKept(call, hidden, found)) return true;
  // What is not known could be an option, too.
  const isReading = does !== 'says' && (line.isCmdlet || !line.options.some(({ sign }) => /[>!]/.test(sign)));
  if (isReading && hidden.some(({ unknown, secret }) => unknown && !secret)) {
    call.acts.note({ kind: 'does', text: 'read files without knowing which' });
    return true;
  }
  if (hidden.length > 0) return false;
  const from = does === 'reads' ? filesIn(others, line, call) : [];
  const to = does === 'last' && filesIn(others, line, call).length > 1 ? others.slice(-1) : targets;
  if (to.length > 0) transfers(call, { does: 'join', from, to, keeps: false });
  return true;
}

/** From some files to the last that is named, unless an option says where. Null where that cannot be told. */
function placesOf(line: Line, call: Call, { targets, others }: Taken): [from: Word[], to: Word[]] | null {
  const files = filesIn(others, line, call);
  const piped = pipedTo(line, call);
  if (targets.length > 0 || (line.does === 'unpack' && files.length < 2))
    return [files.length > 0 ? files : piped, targets];
  const free = others.filter((word) => !isOption(word, line));
  const last = (line.does === 'pack' ? free[0] : free.at(-1)) ?? UNKNOWN_WORD;
  const before = others[others.indexOf(last) - 1];
  const isValue =
    !line.isCmdlet && TAKE_NO_VALUES.test(line.does) && before && isOption(before, line) && free.length > 2;
  const to = valuesOf(last);
  return isValue ? null : [files.filter((file) => !to.includes(file)), [...to]];
}

/** Notes what the program does besides looking. False where it may do more. */
export function holdsTo(line: Line, call: Call): boolean {
  const { does, only, isCmdlet } = line;
  const { words, acts } = call;
  if ((only && !only.test(saidBy(words))) || words.some(({ secret }) => secret)) return false;
  const taken = take(line, words);
  const { signs, targets, others } = taken;
  // What is only known later could be an option, too.
  const mayBeOption = !isCmdlet && others.some(({ unknown, isSplit }) => unknown && isSplit);
  if (signs.has('!') || (mayBeOption && line.options.length > 0)) return false;
  if (does === 'light') return (acts.note({ kind: 'light' }), true);
  if (isLook(does)) return looks(line, call, taken);
  if (isTransfer(does) || does === 'pack') {
    const places = placesOf(line, call, taken);
    const [from, to] = places ?? [[], []];
    if (places)
      transfers(call, {
        does: does === 'pack' ? 'join' : does,
        from,
        to,
        keeps: signs.has('0') && !signs.has('1'),
      });
    return places !== null;
  }
  const named = [...filesIn(others, line, call), ...targets];
  const files = named.length > 0 ? named : pipedTo(line, call);
  const last = isCmdlet ? [] : others.filter((word) => !isOption(word, line)).slice(-1);
  const changed = files.length > 0 ? files : last;
  // Without a name, a program only hands on what it gets. A command of PowerShell takes what comes down the pipe for names.
  if (changed.length > 0 || isCmdlet || does !== 'writes')
    changes(call, signs.has('+') ? 'adds' : does === 'fills' ? 'writes' : does, changed);
  return true;
}
