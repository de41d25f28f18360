// Whether a line for the Windows command prompt only reads. cmd.exe knows double quotes only: to it a single quote
// is a letter like any other, and hides nothing.
import { resolve } from 'node:path';
import { variableWord } from './environment.ts';
import { movesAllThatFollow } from './moves.ts';
import { mayLookAt } from './places.ts';
import { powershellReadsOnly } from './powershell/reads-only.ts';
import { windowsProgramReads } from './windows-programs.ts';
import type { Place, Word } from './words.ts';

const QUOTED = /"[^"]*"/g;
const HARMLESS_REDIRECT = String.raw`(?:(?<= )\d)?>>? *(?:&\d|nul|/dev/null)(?=[\s|&]|$)`;
const QUOTED_OR_HARMLESS = new RegExp(`(${QUOTED.source})|${HARMLESS_REDIRECT}`, 'gi');
const VARIABLE = /%([^%\s:=]+)%/g;
/** With a colon, a variable is cut or changed: a quote or a second command can come of it. */
const CHANGED_VARIABLE = /%[^%\s]*:[^%]*%/;
/** A caret takes the meaning from the next character, a quote among them. A semicolon ends nothing here, but somebody meant it to. */
const REDIRECT_OR_ESCAPE = /[<>^;]/;
const SIMPLE_COMMAND = /(?:"[^"]*"|[^"|&\r\n])+/g;
const DRIVE = /^[a-z]:/i;
const NAME = /^\s*@?([a-z][\w-]*?)(?:\.exe)?(?=[\s/,=]|\.?$|\.\s)\.?([^]*)$/i;
/** It takes the rest of the line with it. */
const LOOP = /^((?:"[^"]*"|[^"|])*&)?\s*@?for\s+(?:\/d\s+)?(%[a-z])\s+in\s*\(([^()]*)\)\s*do\s+([^]+)$/i;
const ECHOED = /\becho\b[^&|]*/gi;
const WORD = /(?:"[^"]*"|[^\s"])+/g;
/** Outside quotes, these part the names of files as a blank does. */
const PARTS_NAMES = /[,=]/;

const WRAPPER_SWITCH = String.raw`-(?:noprofile|nop|noninteractive|nologo|(?:executionpolicy|ep)\s+\w+)`;
const WRAPPER = new RegExp(
  String.raw`^(?:powershell|pwsh)(?:\.exe)?(?:\s+${WRAPPER_SWITCH})*(?:\s+-(?:command|c))?\s+([^]+)$`,
  'i',
);

/** The inner command of `powershell -Command ...`, or null. */
function wrappedPowershell(command: string): string | null {
  const inner = WRAPPER.exec(command.trim())?.[1]?.trim();
  if (inner === undefined) return null;
  return /^(?:"[^"]*"|'[^']*')$/.test(inner) ? inner.slice(1, -1) : inner;
}

/** cmd.exe puts the values in before it reads the line. Null when one cannot be told. */
export function withVariables(line: string, place: Place): string | null {
  const words = [...line.matchAll(VARIABLE)].map(([, name = '']) => variableWord(name, place));
  if (CHANGED_VARIABLE.test(line) || words.some(({ unknown }) => unknown)) return null;
  return line.replace(VARIABLE, () => words.shift()?.text ?? '');
}

/** `folder` is where the line starts. */
export function commandPromptReadsOnly(written: string, folder: string): boolean {
  const place: Place = { folder, windows: true };
  const line = withVariables(written, place)?.replace(QUOTED_OR_HARMLESS, '$1').trim();
  if (!line) return false;
  const inner = wrappedPowershell(line);
  // cmd.exe reads the line first, and PowerShell then drops double quotes from what it is handed.
  if (inner !== null)
    return (
      line.match(SIMPLE_COMMAND)?.length === 1 && !inner.includes('"') && powershellReadsOnly(inner, folder)
    );

  const unquoted = line.replace(QUOTED, '');
  if (REDIRECT_OR_ESCAPE.test(unquoted) || unquoted.includes('"')) return false;
  const [loop, before = '', name = '', list = '', body = ''] = LOOP.exec(line) ?? [];
  if (!loop) return placeAfter(line, place) !== null;
  const start = before ? placeAfter(before, place) : place;
  // Each round would begin where the last one went.
  return roundsOf(name, list, body)?.every((round) => start && placeAfter(round, start) === start) ?? false;
}

/** A line break and a single "&" both go on in any case. */
const jointIn = (signs: string) =>
  signs
    .replace(/\s*[\r\n]\s*/g, ';')
    .trim()
    .replace(/^&$/, ';');

/** Null when one of the commands may do more than read. */
function placeAfter(line: string, start: Place): Place | null {
  let place = start;
  const commands = [...line.matchAll(SIMPLE_COMMAND)].filter(([command]) => command.trim());
  const joints = commands.map(({ index, 0: command }, at) =>
    jointIn(line.slice(index + command.length, commands[at + 1]?.index)),
  );
  for (const [at, [command]] of commands.entries()) {
    const [, name = '', rest = ''] = NAME.exec(command) ?? [];
    const words = (rest.match(WORD) ?? []).flatMap(readWord);
    if (/^(?:cd|chdir)$/i.test(name)) {
      const folder = folderAfter(words, place);
      if (folder === null) return null;
      const move = { folder, before: joints[at - 1] ?? '', after: joints.slice(at).filter(Boolean) };
      if (folder !== place.folder && !movesAllThatFollow(move)) return null;
      place = { ...place, folder };
    } else if (!windowsProgramReads(name.toLowerCase(), words, place, { builtIns: true })) return null;
  }
  return commands.length > 0 ? place : null;
}

/**
 * What a loop runs, with each word of its list in place of the variable. A pattern stands for all files that fit it, so it
 * has to be in quotes: outside them, the name of a file could read as two, or as a switch. Null where that cannot be told.
 */
function roundsOf(name: string, list: string, body: string): string[] | null {
  const commands = body.trim().replace(/^@?\(([^]*)\)$/, '$1');
  const words = list.match(WORD) ?? [];
  const isOpen = commands
    .replace(QUOTED, '')
    .split('&')
    .some((command) => command.includes(name) && !/^\s*@?echo\b/i.test(command));
  const isUnsure = /[*?]/.test(list) && isOpen;
  // Either side of a pipe reads the names of the files as a part of its line.
  if (words.length === 0 || isUnsure || /[|,;=]/.test(list + commands.replace(ECHOED, ''))) return null;
  return words.map((word) => commands.replaceAll(name, () => word));
}

/** Some programs take "a,b" for one name, and others for two. Either has to be harmless. */
function readWord(written: string): Word[] {
  const whole = written.replaceAll('"', '');
  const parts = PARTS_NAMES.test(written.replace(QUOTED, '')) ? whole.split(PARTS_NAMES) : [];
  return [whole, ...parts].filter(Boolean).map((text) => ({ text }));
}

/** Null when that cannot be told. Alone, `cd` only says where it is. */
function folderAfter(words: readonly Word[], place: Place): string | null {
  const [to, ...more] = words.filter(({ text }) => !/^\/d$/i.test(text));
  if (!to) return place.folder;
  const [from, drive = from] = [place.folder, to.text].map((path) => DRIVE.exec(path)?.[0].toLowerCase());
  // Without "/d" it goes to no other drive.
  if (from && drive !== from && words.length === 1) return place.folder;
  return more.length === 0 && mayLookAt(to, place) ? resolve(place.folder, to.text) : null;
}
