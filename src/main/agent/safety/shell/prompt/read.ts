// Reads a line for the Windows command prompt as it would run. cmd.exe knows double quotes only: to it a single quote is a
// letter like any other, and hides nothing.
import { resolve } from 'node:path';
import type { Acts } from '../acts.ts';
import { isVariable, variableWord } from '../environment.ts';
import { movesAllThatFollow } from '../moves.ts';
import { isElsewhere, mayLookAt } from '../places.ts';
import type { CmdletArgument } from '../programs/cmdlets.ts';
import { isEverywhere } from '../programs/looking.ts';
import { runWindowsProgram } from '../programs/run-windows.ts';
import { type Place, plainWord, type Word } from '../words.ts';

const QUOTED = /"[^"]*"/g;
const HARMLESS_REDIRECT = String.raw`(?:(?<= )\d)?>>? *(?:&\d|nul|/dev/null)(?=[\s|&]|$)`;
const QUOTED_OR_HARMLESS = new RegExp(`(${QUOTED.source})|${HARMLESS_REDIRECT}`, 'gi');
const VARIABLE = /%([^%\s:=]+)%/g;
/** With a colon, a variable is cut or changed: a quote or a second command can come of it. */
const CHANGED_VARIABLE = /%([^%\s:]*):[^%]*%/g;
/** Whoever sets variables may have them put in by a second reading of the line. */
const SETS = /(?:^|[\s&|("@])set(?:local|x)?[\s"]/i;
/** A caret takes the meaning from the next character, a quote among them. A semicolon ends nothing here, but somebody meant it to. */
const ESCAPE = /[\^;]/;
const SIMPLE_COMMAND = /(?:"[^"]*"|[^"|&\r\n])+/g;
const REDIRECT = /\d?(>>?|<)\s*("[^"]*"|[^\s"<>|&]+)/g;
/** What follows runs only then. */
const CONDITION =
  /\s*@?if\s+(?:\/i\s+)?(?:not\s+)?(?:(?:exist|defined|errorlevel)\s+(?:"[^"]*"|\S+)|(?:"[^"]*"|[^\s="]+)\s*==\s*(?:"[^"]*"|\S+))\s+/iy;
const ELSE = /\s*else\s+/iy;
const COMMENT = /^\s*@?(?:rem(?=\s|$)|::)/i;
const STEERS = /^(?:exit|setlocal|endlocal|pause|echo|title|color|cls)$/i;
const DRIVE = /^[a-z]:/i;
const NAME = /^\s*@?([a-z][\w-]*?)(?:\.exe)?(?=[\s/,=]|\.?$|\.\s)\.?([^]*)$/i;
/** It takes the rest of the line with it. */
const LOOP = /^((?:"[^"]*"|[^"|])*&)?\s*@?for\s+(?:\/d\s+)?(%[a-z])\s+in\s*\(([^()]*)\)\s*do\s+([^]+)$/i;
const ECHOED = /\becho\b[^&|]*/gi;
const WORD = /(?:"[^"]*"|[^\s"])+/g;
/** Outside quotes, these part the names of files as a blank does. */
const PARTS_NAMES = /[,=]/;

/** cmd.exe puts the values in before it reads the line. Null when one cannot be told. */
function withVariables(line: string, place: Place): string | null {
  // What names no variable stays as it is, such as "%h%x09%s" for git.
  const isLiteral = (name: string) => !SETS.test(line) && !isVariable(name);
  if ([...line.matchAll(CHANGED_VARIABLE)].some(([, name = '']) => !isLiteral(name))) return null;
  const words = [...line.matchAll(VARIABLE)].map(([written, name = '']) =>
    isLiteral(name) ? plainWord(written) : variableWord(name, place),
  );
  if (words.some(({ unknown }) => unknown)) return null;
  return line.replace(VARIABLE, () => words.shift()?.text ?? '');
}

/** `folder` is where the line starts. */
export function readPrompt(written: string, folder: string, acts: Acts): void {
  const place: Place = { folder, windows: true };
  const known = withVariables(written, place);
  if (known === null) acts.unknown('%');
  const line = (known ?? written).replace(QUOTED_OR_HARMLESS, '$1').trim();
  if (!line) return acts.unknown('nothing');
  const unquoted = line.replace(QUOTED, '');
  if (ESCAPE.test(unquoted) || unquoted.includes('"')) acts.unknown('^');
  const [loop, before = '', name = '', list = '', body = ''] = LOOP.exec(line) ?? [];
  if (!loop) return void readCommands(line, place, acts);
  const start = before ? readCommands(before, place, acts) : place;
  const rounds = roundsOf(name, list, body);
  if (!rounds) acts.unknown('for');
  for (const round of rounds ?? [body]) {
    const end = readCommands(round, start, acts);
    // Each round would begin where the last one went.
    if (end.folder !== start.folder) acts.unknown('cd');
  }
}

/** A line break and a single "&" both go on in any case. */
const jointIn = (signs: string) =>
  signs
    .replace(/\s*[\r\n]\s*/g, ';')
    .trim()
    .replace(/^&$/, ';');

/** Each command on a line of its own, out of the brackets around it and from behind the "if" that it depends on. */
function ungrouped(line: string): { flat: string; isGrouped: boolean } {
  let [flat, depth, isStart, isGrouped] = ['', 0, true, false];
  for (let at = 0; at < line.length;) {
    const condition = isStart && (matchAt(CONDITION, line, at) || (depth >= 0 && matchAt(ELSE, line, at)));
    const [quoted] = line[at] === '"' ? (/^"[^"]*"?/.exec(line.slice(at)) ?? []) : [];
    const sign = quoted ?? line[at] ?? '';
    const opens = isStart && sign === '(';
    const closes = depth > 0 && sign === ')';
    if (condition || opens || closes) {
      isGrouped = true;
      flat += '\n';
      depth += opens ? 1 : closes ? -1 : 0;
      at += condition ? condition : 1;
      isStart = true;
      continue;
    }
    flat += sign;
    at += sign.length;
    isStart = /[&|\r\n]/.test(sign) || (isStart && /[\s@]/.test(sign));
  }
  return { flat, isGrouped };
}

function matchAt(pattern: RegExp, text: string, at: number): number {
  pattern.lastIndex = at;
  return pattern.exec(text)?.[0].length ?? 0;
}

function readCommands(written: string, start: Place, acts: Acts): Place {
  const { flat: line, isGrouped } = ungrouped(written);
  let place = start;
  const commands = [...line.matchAll(SIMPLE_COMMAND)].filter(([command]) => command.trim());
  const joints = commands.map(({ index, 0: command }, at) =>
    jointIn(line.slice(index + command.length, commands[at + 1]?.index)),
  );
  if (commands.length === 0) acts.unknown('nothing');
  for (const [at, [part]] of commands.entries()) {
    if (COMMENT.test(part)) continue;
    const command = withoutRedirects(part, place, acts);
    const [, name = '', rest = ''] = NAME.exec(command) ?? [];
    const words = (rest.match(WORD) ?? []).flatMap((word) => readWord(word, name.toLowerCase()));
    if (!name) {
      acts.unknown(command.trim());
    } else if (/^(?:cd|chdir)$/i.test(name)) {
      const folder = folderAfter(words, place);
      const move = {
        folder: folder ?? '',
        before: joints[at - 1] ?? '',
        after: joints.slice(at).filter(Boolean),
      };
      const isFollowed = folder === place.folder || (!isGrouped && movesAllThatFollow(move));
      if (folder === null || !isFollowed) acts.unknown('cd');
      if (folder !== null) place = { ...place, folder };
    } else if (!STEERS.test(name)) {
      runWindowsProgram({
        name: name.toLowerCase(),
        words,
        given: words.flatMap((word): CmdletArgument[] =>
          /^\/[a-z]/i.test(word.text)
            ? word.text
                .slice(1)
                .split('/')
                .map((parameter) => ({ parameter: parameter.toLowerCase() }))
            : [{ values: [word] }],
        ),
        place,
        acts,
        builtIns: true,
      });
    }
  }
  return place;
}

/** Notes what is written where, and gives the command without that. */
function withoutRedirects(command: string, place: Place, acts: Acts): string {
  return command.replace(
    new RegExp(`(${QUOTED.source})|${REDIRECT.source}`, 'g'),
    (all, quoted, arrow, to) => {
      if (quoted) return all;
      const text = String(to).replaceAll('"', '');
      if (arrow === '<') {
        if (!mayLookAt({ text }, place)) acts.unknown(`< ${text}`);
      } else if (!/^(?:nul:?|&\d|con)$/i.test(text)) {
        const via = arrow === '>>' ? 'appending with >>' : 'writing with >';
        if (/[%*?]/.test(text) || isElsewhere(text)) acts.untold('write', via);
        else acts.write(resolve(place.folder, text), via, { edits: arrow === '>>' });
      }
      return ' ';
    },
  );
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

/**
 * Windows' own programs take "a,b" for one name or for two, and either has to be harmless. Those that other systems have too
 * take each word as it stands.
 */
function readWord(written: string, program: string): Word[] {
  const whole = written.replaceAll('"', '');
  if (isEverywhere(program)) return [{ text: whole }];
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
