// Whether a command line of a POSIX shell only reads. The line is cut into words as the shell would cut it, by a
// grammar that knows harmless things only: a subshell or a redirect into a file does not fit it.
import { resolve } from 'node:path';
import { sum } from '../../../../shared/basics/numbers.ts';
import { homeFolder } from '../../../core/files/known-folders.ts';
import { variableWord } from './environment.ts';
import { movesAllThatFollow } from './moves.ts';
import { climbsFromLink, mayLookAt, matchesOf } from './places.ts';
import { programReads } from './posix-programs.ts';
import { type Allows, type Place, plainWord, UNKNOWN_WORD, type Word } from './words.ts';

const PLAIN = String.raw`[^\s;|&<>()'"\\$\x60]`;
const ESCAPED = String.raw`\\.`;
/** A dollar that begins at most a plain variable: not $(...), $[...] or a ${...} with an operator. */
const DOLLAR = String.raw`\$(?:\{\w+\}|(?![({[\\]))`;
const SINGLE_QUOTED = `'[^']*'`;
const QUOTED_TEXT = String.raw`[^"\\$\x60]|${ESCAPED}|${DOLLAR}`;
/** $(...) with no other in it, nor a comment, which could hide its end. */
const SUBSTITUTED = String.raw`\$\((?:[^()'"\\$\x60#]|${ESCAPED}|${SINGLE_QUOTED}|"(?:${QUOTED_TEXT})*"|${DOLLAR})*\)`;
const DOUBLE_QUOTED = String.raw`"(?:${SUBSTITUTED}|${QUOTED_TEXT})*"`;
/** $'...' has escapes of its own, so it is left out. */
const WORD = String.raw`(?:${PLAIN}|${ESCAPED}|${SINGLE_QUOTED}|${DOUBLE_QUOTED}|${SUBSTITUTED}|(?!\$['"])${DOLLAR})+`;
/** After "{name}" a redirect assigns to a variable. */
const REDIRECT = String.raw`(?<!\})(?:[\d&]?>>?[ \t]*(?:&\d|/dev/null)(?=[ \t\n;|&]|$)|\d?<[ \t]*(?!#)(?<input>${WORD}))`;
const IGNORED = String.raw`[ \t]+(?:\\\n)?|#[^\n]*|${REDIRECT}`;
const TOKEN = new RegExp(String.raw`${IGNORED}|(?<separator>[;|&\n])|(?<word>${WORD})`, 'gy');

const PIECE = new RegExp(
  String.raw`\\(?<escaped>.)|'(?<single>[^']*)'|"(?<double>(?:${SUBSTITUTED}|[^"\\]|\\.)*)"|` +
    String.raw`(?<substituted>${SUBSTITUTED})|\$\{(?<braced>\w+)\}|` +
    String.raw`\$(?<name>[A-Za-z_]\w*)|(?<special>\$[\d@*#?$!-])|(?<plain>[^\\'"$]+|\$)`,
  'gs',
);
/** Within double quotes. */
const INNER_PIECE = new RegExp(
  String.raw`\\(?<escaped>["\\$\x60])|(?<substituted>${SUBSTITUTED})|\$\{(?<braced>\w+)\}|` +
    String.raw`\$(?<name>[A-Za-z_]\w*)|(?<special>\$[\d@*#?$!-])|(?<plain>[^\\$]+|[\\$])`,
  'gs',
);
/** The shell makes several words of it. */
const BRACES = /\{.*(?:,|\.\.).*\}/s;
const PATTERN = /[*?[]/;

/** Of a variable that no program knows: not one that the shell inherited, and so hands on changed. */
const OWN_VARIABLE = /^(?:[a-z]\w*|[A-Z])$/;
const ASSIGNMENT = /^(\w+)=([^]*)$/;
/** Of all loops that lie in each other, together. */
const MAX_ROUNDS = 500;
/** Variables that are made of each other could grow without end. */
const MAX_WORD_CHARS = 10_000;

/** `folder` is where the line starts. */
export function posixReadsOnly(line: string, folder: string, allows: Allows = programReads): boolean {
  return readsOnly(line, { folder, windows: false }, allows);
}

function readsOnly(line: string, place: Place, allows: Allows = programReads): boolean {
  const commands = simpleCommands(line);
  return commands.length > 0 && placeAfterAll(commands, place, allows) !== null;
}

/** Null when one of them may do more than is allowed. */
function placeAfterAll(commands: readonly SimpleCommand[], start: Place, allows: Allows): Place | null {
  const set = commands.findIndex((command) => !setsVariables(command));
  const first = set < 0 ? commands.length : set;
  let place = withValues(commands.slice(0, first), start);
  let end = first - 1;
  for (const [at, command] of commands.entries()) {
    if (!place) return null;
    // Part of a loop that has been gone through, or of the variables that the line begins with.
    if (at <= end) continue;
    const isLoop = command.words[0] === 'for';
    end = isLoop ? endOfLoop(commands, at) : at;
    const next = isLoop
      ? placeAfterLoop(commands.slice(at, end + 1), place, allows)
      : placeAfter(command, place, allows);
    if (!next) return null;
    if (next.folder !== place.folder) {
      const inLoop = place.rounds !== undefined;
      const move = {
        folder: next.folder,
        before: joint(commands[at - 1]),
        // In a loop, the next round follows.
        after: commands.slice(end, inLoop ? undefined : -1).map(joint),
        mayBeGone: allows !== programReads && (inLoop || at !== first),
      };
      if (!movesAllThatFollow(move)) return null;
    }
    place = next;
  }
  return place;
}

/** What parts a command from the next, but for line breaks. */
const joint = (command?: SimpleCommand) => command?.ending.replaceAll('\n', '') ?? '';

/** In a pipeline it would set them for itself only, and after a command that fails "&&" skips the next. */
function setsVariables({ words, inputs, ending }: SimpleCommand): boolean {
  const isAlone = inputs.length === 0 && words.every((word) => ASSIGNMENT.test(word));
  return isAlone && (/^;?\n*$/.test(ending) || (/^&&\n*$/.test(ending) && !words.join('').includes('$(')));
}

/** Null where one may mean something to a program, or to the shell itself. */
function withValues(commands: readonly SimpleCommand[], place: Place): Place | null {
  const variables = new Map(place.variables);
  for (const written of commands.flatMap(({ words }) => words)) {
    const [, name = '', value = ''] = ASSIGNMENT.exec(written) ?? [];
    const [word = plainWord(''), ...others] = value ? readWord(value, { ...place, variables }) : [];
    if (!OWN_VARIABLE.test(name) || name in process.env || word.acts) return null;
    variables.set(name, others.length > 0 || PATTERN.test(value) ? UNKNOWN_WORD : word);
  }
  return { ...place, variables };
}

function placeAfter({ words, inputs }: SimpleCommand, place: Place, allows: Allows): Place | null {
  const [name, ...given] = words.flatMap((word) => readWord(word, place));
  const fed = inputs.flatMap((word) => readWord(word, place));
  if (!name || name.unknown || !fed.every((word) => mayLookAt(word, place))) return null;
  if (given.some(({ acts }) => acts)) return null;
  if (name.text !== 'cd') return allows(name.text, given, place) ? place : null;
  const folder = folderAfter(given, place);
  return folder === null ? null : { ...place, folder };
}

/** The place of its "done", or -1. */
function endOfLoop(commands: readonly SimpleCommand[], start: number): number {
  let depth = 0;
  return commands.findIndex(({ words: [first, second] }, at) => {
    if (at < start) return false;
    if (first === 'for' || (first === 'do' && second === 'for')) depth++;
    if (first === 'done') depth--;
    return depth === 0;
  });
}

/** `for name in words; do …; done`, gone through round by round. */
function placeAfterLoop(
  [head, first, ...others]: readonly SimpleCommand[],
  start: Place,
  allows: Allows,
): Place | null {
  const [, name = '', is, ...list] = head?.words ?? [];
  const isPlain = is === 'in' && OWN_VARIABLE.test(name) && !(name in process.env);
  const done = others.pop();
  if (!isPlain || first?.words[0] !== 'do' || done?.words.length !== 1) return null;
  // What the loop is fed with would reach the commands in it.
  if ([head, done].some((command) => command?.inputs.length)) return null;
  const body = [{ ...first, words: first.words.slice(1) }, ...others].filter(({ words }) => words.length > 0);
  const values = list.flatMap((word) => readWord(word, start));
  const rounds = values.length * (start.rounds ?? 1);
  if (body.length === 0 || rounds > MAX_ROUNDS || values.some(({ unknown }) => unknown)) return null;
  let place = start;
  for (const value of values) {
    const variables = new Map(place.variables).set(name, value);
    const next = placeAfterAll(body, { ...place, variables, rounds }, allows);
    if (!next) return null;
    place = next;
  }
  // In a pipeline it would still have the value from before.
  return { ...place, variables: new Map(place.variables).set(name, UNKNOWN_WORD), rounds: start.rounds };
}

interface SimpleCommand {
  words: string[];
  /** What parts it from the next. */
  ending: string;
  /** The files that it is fed with `<`. */
  inputs: string[];
}

/** The words of each simple command, still quoted; none when something in the line does not fit the grammar. */
function simpleCommands(line: string): SimpleCommand[] {
  const commands: SimpleCommand[] = [{ words: [], inputs: [], ending: '' }];
  let length = 0;
  for (const match of line.matchAll(TOKEN)) {
    length += match[0].length;
    if (match.groups?.separator) {
      const ended = commands.findLast(({ words }) => words.length > 0);
      if (ended) ended.ending += match.groups.separator;
      commands.push({ words: [], inputs: [], ending: '' });
    }
    if (match.groups?.word) commands.at(-1)?.words.push(match.groups.word);
    if (match.groups?.input) commands.at(-1)?.inputs.push(match.groups.input);
  }
  return length === line.length ? commands.filter(({ words }) => words.length > 0) : [];
}

/** Null when that cannot be told. */
function folderAfter([to, ...more]: readonly Word[], place: Place): string | null {
  if (!to) return homeFolder();
  if (more.length > 0 || to.text.startsWith('-') || !mayLookAt(to, place)) return null;
  return resolve(place.folder, to.text);
}

/** The words that the program receives for one that is written: several where it is a pattern for names of files. */
function readWord(written: string, place: Place): Word[] {
  const pieces = [...written.matchAll(PIECE)].map(({ groups = {} }): Word & { bare?: true } => {
    const { escaped, single, double, substituted, braced, name, special, plain } = groups;
    if (double !== undefined) return readQuoted(double, place);
    if (substituted) return printedBy(substituted, place);
    if (special) return UNKNOWN_WORD;
    const variable = braced ?? name;
    if (!variable)
      return plain === undefined ? plainWord(escaped ?? single ?? '') : { text: plain, bare: true };
    const value = variableWord(variable, place);
    // Outside quotes, the shell takes the value apart and looks for patterns in it.
    return /\s|[*?[]/.test(value.text) ? UNKNOWN_WORD : value;
  });
  const bare = pieces.flatMap((piece) => (piece.bare ? piece.text : [])).join('\0');
  const word = joined(pieces);
  const home = /^~(?=\/|$)/.test(written);
  if (word.unknown || BRACES.test(bare) || (written.startsWith('~') && !home))
    return [{ ...word, unknown: true }];
  const text = home ? homeFolder() + word.text.slice(1) : word.text;
  if (climbsFromLink(text, place)) return [UNKNOWN_WORD];
  if (!PATTERN.test(bare)) return [plainWord(text)];
  // A quoted star is no pattern, and next to a real one they cannot be told apart.
  const mixed = pieces.some((piece) => !piece.bare && PATTERN.test(piece.text));
  const matches = mixed ? null : matchesOf(text, place);
  if (matches === null) return [UNKNOWN_WORD];
  return (matches.length > 0 ? matches : [text]).map(plainWord);
}

function readQuoted(inner: string, place: Place): Word {
  const pieces = [...inner.matchAll(INNER_PIECE)].map(({ groups = {} }) => {
    const { escaped, substituted, braced, name, special, plain } = groups;
    const variable = braced ?? name;
    if (substituted) return printedBy(substituted, place);
    if (special) return UNKNOWN_WORD;
    return variable ? variableWord(variable, place) : plainWord(escaped ?? plain ?? '');
  });
  return joined(pieces);
}

/** What a command prints cannot be told, even where it only reads. */
function printedBy(substituted: string, place: Place): Word {
  return readsOnly(substituted.slice(2, -1), place) ? UNKNOWN_WORD : { ...UNKNOWN_WORD, acts: true };
}

function joined(pieces: readonly Word[]): Word {
  const isTooLong = sum(pieces.map(({ text }) => text.length)) > MAX_WORD_CHARS;
  return {
    text: isTooLong ? '' : pieces.map(({ text }) => text).join(''),
    ...((isTooLong || pieces.some(({ unknown }) => unknown)) && { unknown: true }),
    ...(pieces.some(({ secret }) => secret) && { secret: true }),
    ...(pieces.some(({ acts }) => acts) && { acts: true }),
  };
}
