// Reads a line for the Windows command prompt as it would run. cmd.exe knows double quotes only: to it a single quote is a
// letter like any other, and hides nothing.
import { resolve } from 'node:path';
import { isFolder } from '../../../../core/store/file-facts.ts';
import type { Acts } from '../acts.ts';
import { isVariable, variableWord } from '../environment.ts';
import { redirects } from '../judge/effects.ts';
import { judge } from '../judge/judge.ts';
import { mayLookAt } from '../may-look.ts';
import { foundWord, type Place, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';

const QUOTED = /"[^"]*"/g;
const VARIABLE = /%([^%\s:=]+)%/g;
/** With a colon, a variable is cut or changed: a quote or a second command can come of it. */
const CHANGED_VARIABLE = /%([^%\s:]*):[^%]*%/g;
/** Whoever sets variables may have them put in by a second reading of the line. */
const SETS = /(?:^|[\s&|("@])set(?:local|x)?[\s"]/i;
/** A caret takes the meaning from the next character, a quote among them. A semicolon ends nothing here, but somebody meant it to. */
const ESCAPE = /[\^;]/;
const COMMAND = /((?:"[^"]*"|[^"|&\r\n])+)([|&\r\n\s]*)/g;
const HARMLESS_REDIRECT = /("[^"]*")|(?:(?<= )\d)?>>? *(?:&\d|nul|\/dev\/null)(?=[\s|&)]|$)/gi;
/** What follows a closing bracket is another command. */
const CLOSES = /("[^"]*")|\)(?=\s*(?:$|[\r\n&|)]|else\b))/gi;
const REDIRECT = /("[^"]*")|(?:(?<=[\s)]|^)\d)?(>>?|<)\s*("[^"]*"|[^\s"<>|&]+)/g;
/** What follows runs only then. */
const IN_FRONT =
  /^\s*(?:@|\(|else\b|if\s+(?:\/i\s+)?(?:not\s+)?(?:(?:exist|defined|errorlevel)\s+(?:"[^"]*"|\S+)|(?:"[^"]*"|[^\s="]+)\s*==\s*(?:"[^"]*"|\S+))(?=\s))/i;
/**
 * `for %a in (…) do` goes through names, with "/r" also in all folders below. "/l" counts, and "/f" takes lines apart. With
 * "usebackq" its quotes mean something else.
 */
const LOOP =
  /^\s*for\s+(?!.*usebackq)(?:\/(?<kind>[dlrf])\s+(?<given>"[^"]*"|(?![%"])\S+)?\s*)?%%?(?<name>[a-z])\s+in\s*\((?<set>[^()`]*)\)\s*do(?=[\s(@])/i;
const NAME = /^\s*([a-z][\w-]*?)(?:\.exe)?(?=[\s/,=.]|$)([^]*)$/i;
const WORD = /(?:"[^"]*"|[^\s"])+/g;
/** To programs that are given code, a quote behind a backslash is a letter of it. */
const TAKES_CODE = /^(?:powershell|pwsh|python3?|py)$/i;
const CODE_WORD = /(?:"(?:\\"|[^"])*"|[^\s"])+/g;
const DRIVE = /^[a-z]:/i;

/** cmd.exe puts the values in before it reads the line. Null when one cannot be told. */
function withVariables(line: string, place: Place): string | null {
  // What names no variable stays as it is, such as "%h%x09%s" for git.
  const isLiteral = (name: string) => (!SETS.test(line) && !isVariable(name)) || MOMENT.test(name);
  if ([...line.matchAll(CHANGED_VARIABLE)].some(([, name = '']) => !isLiteral(name))) return null;
  const words = [...line.matchAll(VARIABLE)].map(([written, name = '']) =>
    isLiteral(name) ? plainWord(written) : variableWord(name, place),
  );
  if (words.some(({ unknown }) => unknown)) return null;
  return line.replace(VARIABLE, () => words.shift()?.text ?? '');
}

/** They hold no sign that means something, but nobody knows what they will be. */
const MOMENT = /^(?:date|time)$/i;

/** What the variable of a loop stands for. */
function loopWord({ kind = '', given = '', set = '' }: Partial<Record<string, string>>): Word {
  const names = (set.match(WORD) ?? []).map((word) => word.replaceAll('"', ''));
  const isBelow = /^r$/i.test(kind);
  const isNames = isBelow || /^d?$/i.test(kind);
  if (!isNames || names.length === 0 || names.some((each) => /[\\/%]/.test(each))) return UNKNOWN_WORD;
  return foundWord({ folders: [given.replaceAll('"', '') || '.'], names, ...(!isBelow && { flat: true }) });
}

/** Outside quotes, some signs part the names of files as a blank does. */
function readWord(written: string, name: string, loops: ReadonlyMap<string, Word>): Word {
  // "/f" also fills the letters that follow its own.
  if (loops.size > 0 && /%~?[a-z]/i.test(written))
    return loops.get(/^"?%%?~?([a-z])"?$/i.exec(written)?.[1] ?? '') ?? UNKNOWN_WORD;
  if (TAKES_CODE.test(name))
    return plainWord(written.replace(/(\\?)"/g, (_, before: string) => (before ? '"' : '')));
  const text = written.replaceAll('"', '');
  if (/%(?:date|time)%/i.test(text)) return UNKNOWN_WORD;
  const signs = /^copy$/i.test(name) ? /[,=+]/ : /[,=]/;
  const parts = signs.test(written.replace(QUOTED, '')) ? text.split(signs).filter(Boolean) : [];
  return { text, ...(parts.length > 1 && { list: parts.map(plainWord) }) };
}

/** Notes what is written where, and gives the command without that. */
function withoutRedirects(command: string, place: Place, acts: Acts): string {
  return command.replace(REDIRECT, (all: string, quoted: string | undefined, arrow = '', to = '') => {
    if (quoted) return all;
    const text = to.replaceAll('"', '');
    if (arrow !== '<')
      redirects({ place, acts, shell: 'prompt' }, { text, unknown: /%/.test(text) }, arrow === '>>');
    else if (!mayLookAt({ text }, place)) acts.unknown(`< ${text}`);
    return ' ';
  });
}

const leadOf = (command: string) => LOOP.exec(command) ?? IN_FRONT.exec(command);

/** Null when that cannot be told. Alone, `cd` only says where it is. */
function folderAfter(words: readonly Word[], place: Place): string | null {
  const [to, ...more] = words.filter(({ text }) => !/^\/d$/i.test(text));
  if (!to) return place.folder;
  const [from, drive = from] = [place.folder, to.text].map((path) => DRIVE.exec(path)?.[0].toLowerCase());
  // Without "/d" it goes to no other drive.
  if (from && drive !== from && words.length === 1) return place.folder;
  return more.length === 0 && mayLookAt(to, place) ? resolve(place.folder, to.text) : null;
}

/** `folder` is where the line starts. */
export function readPrompt(written: string, folder: string, acts: Acts): string {
  let place: Place = { folder, windows: true };
  const known = withVariables(written, place);
  if (known === null) acts.unknown('%');
  const line = (known ?? written)
    .replace(HARMLESS_REDIRECT, '$1')
    .replace(CLOSES, (_, quoted?: string) => quoted ?? '\n');
  const unquoted = line.replace(QUOTED, '');
  if (ESCAPE.test(unquoted) || unquoted.includes('"')) acts.strange('^');
  const commands = Array.from(line.matchAll(COMMAND), ([, command = '', sign = '']) => ({
    command,
    sign: sign.trim().replace(/^&$/, ''),
  }));
  if (!commands.some(({ command }) => command.trim())) acts.unknown('nothing');
  const loops = new Map<string, Word>();
  for (const [at, { command }] of commands.entries()) {
    let rest = command;
    for (let lead = leadOf(rest); lead; lead = leadOf(rest)) {
      rest = rest.slice(lead[0].length);
      const { name, kind, set = '' } = lead.groups ?? {};
      if (!name) continue;
      loops.set(name, loopWord(lead.groups ?? {}));
      // Of what stands there it runs the one, and reads the other.
      const [, run] = /^\s*'([^']*)'\s*$/.exec(set) ?? [];
      if (run) acts.read('prompt', run, place.folder);
      else if (/^f$/i.test(kind ?? '') && !/^\s*"[^"]*"\s*$/.test(set))
        judge({ name: 'type', words: (set.match(WORD) ?? []).map(plainWord), place, acts, shell: 'prompt' });
    }
    const isInside = rest !== command.replace(/^\s*@/, '');
    rest = withoutRedirects(rest, place, acts);
    if (!rest.trim() || /^\s*(?:rem\b|::)/i.test(rest)) continue;
    const [, name = '', given = ''] = NAME.exec(rest) ?? [];
    const words = (given.match(TAKES_CODE.test(name) ? CODE_WORD : WORD) ?? []).map((word) =>
      readWord(word, name, loops),
    );
    // Beside a pipe the name of a file is read once more, as a part of the command.
    const isPiped = [commands[at]?.sign, commands[at - 1]?.sign].includes('|');
    if (!name || (loops.size > 0 && isPiped && rest.includes('%'))) acts.unknown(rest.trim());
    else if (/^(?:cd|chdir)$/i.test(name)) {
      const next = folderAfter(words, place);
      const isGuard =
        commands[at]?.sign === '&&' && commands.slice(at, -1).every(({ sign }) => /^(?:&&|\|)$/.test(sign));
      const isSure =
        commands.slice(0, at).every(({ sign }) => sign === '') &&
        !commands[at]?.sign.includes('|') &&
        isFolder(next ?? '');
      if (next === null || (next !== place.folder && (isInside || !(isGuard || isSure)))) acts.unknown('cd');
      if (next !== null) place = { ...place, folder: next };
    } else judge({ name: name.toLowerCase(), words, place, acts, shell: 'prompt' });
  }
  return written;
}
