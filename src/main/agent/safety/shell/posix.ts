// Whether a command line of a POSIX shell only reads. The line is cut into words as the shell would cut it, by a
// grammar that knows harmless things only: a substitution, a subshell or a redirect into a file does not fit it.
import { splitWords } from '../../../../shared/text/strings.ts';
import { repositoryRunsPrograms } from './git-repository.ts';
import { folderAfter, staysPlain } from './named-places.ts';
import { argumentsChange, commandName, type ShellWord } from './changing-arguments.ts';

const READ_WORDS = splitWords(`
  ls cat head tail grep egrep fgrep find du df free uname lsb_release hostname hostnamectl whoami id ps uptime
  date which whereis type file stat wc sort uniq cut tr echo printf env printenv pwd cd lscpu lsblk lsusb lspci
  ip nmcli dpkg dpkg-query rpm apt flatpak snap systemctl gsettings xdg-mime locale timedatectl git basename
  dirname realpath readlink true`);

const PLAIN = String.raw`[^\s;|&<>()'"\\$\x60]`;
const ESCAPED = String.raw`\\.`;
/** A dollar that begins at most a plain variable: not $(...), $[...] or a ${...} with an operator. */
const DOLLAR = String.raw`\$(?:\{\w+\}|(?![({[\\]))`;
const SINGLE_QUOTED = `'[^']*'`;
const DOUBLE_QUOTED = String.raw`"(?:[^"\\$\x60]|${ESCAPED}|${DOLLAR})*"`;
/** $'...' has escapes of its own, so it is left out. */
const WORD = String.raw`(?:${PLAIN}|${ESCAPED}|${SINGLE_QUOTED}|${DOUBLE_QUOTED}|(?!\$['"])${DOLLAR})+`;
/** After "{name}" a redirect assigns to a variable. */
const REDIRECT = String.raw`(?<!\})(?:[\d&]?>>?[ \t]*(?:&\d|/dev/null)(?=[ \t\n;|&]|$)|\d?<[ \t]*(?!#)(?<input>${WORD}))`;
const IGNORED = String.raw`[ \t]+|#[^\n]*|${REDIRECT}`;
const TOKEN = new RegExp(String.raw`${IGNORED}|(?<separator>[;|&\n])|(?<word>${WORD})`, 'gy');

const QUOTING = new RegExp(`${ESCAPED}|${SINGLE_QUOTED}|${DOUBLE_QUOTED}`, 'g');
/** These always begin with a slash, so they cannot turn into an option. */
const LEADING_FOLDER = /^"?\$(?:(?:HOME|PWD)\b|\{(?:HOME|PWD)\})/;

/** `folder` is where the line starts. */
export function posixReadsOnly(line: string, folder: string): boolean {
  const commands = simpleCommands(line);
  let place: string | null = folder;
  for (const { words, inputs } of commands) {
    if (!commandReads(words, inputs, place)) return false;
    place = folderAfter(commandName(words[0] ?? ''), words.slice(1).map(readWord), place);
  }
  return commands.length > 0;
}

interface SimpleCommand {
  words: string[];
  /** The files that it is fed with `<`. */
  inputs: string[];
}

/** The words of each simple command, still quoted; none when something in the line does not fit the grammar. */
function simpleCommands(line: string): SimpleCommand[] {
  const commands: SimpleCommand[] = [{ words: [], inputs: [] }];
  let length = 0;
  for (const match of line.matchAll(TOKEN)) {
    length += match[0].length;
    if (match.groups?.separator) commands.push({ words: [], inputs: [] });
    if (match.groups?.word) commands.at(-1)?.words.push(match.groups.word);
    if (match.groups?.input) commands.at(-1)?.inputs.push(match.groups.input);
  }
  return length === line.length ? commands.filter(({ words }) => words.length > 0) : [];
}

function commandReads([first = '', ...rest]: string[], inputs: string[], folder: string | null): boolean {
  const command = commandName(first);
  const words = rest.map(readWord);
  const isPlain = staysPlain(command, words, folder) && staysPlain('cat', inputs.map(readWord), folder);
  if (!isPlain || (command === 'git' && repositoryRunsPrograms(folder ?? ''))) return false;
  // uniq writes to its second file, and any pattern can stand for two.
  if (command === 'uniq' && rest.some((word) => /[*?[]/.test(word))) return false;
  return READ_WORDS.includes(command) && !argumentsChange(command, words);
}

function readWord(written: string): ShellWord {
  const text = written.replace(QUOTING, (piece) =>
    piece.startsWith('\\') ? piece.slice(1) : piece.slice(1, -1),
  );
  const unquoted = written.replace(QUOTING, '');
  const expanded = written
    .replace(LEADING_FOLDER, '/')
    .replace(QUOTING, (piece) => (piece[0] === '"' ? piece : ''));
  const hasVariable = /\$[\w{@*#?!$-]/.test(expanded);
  const hasBraces = /\{.*(?:,|\.\.).*\}/.test(unquoted);
  const mayMatchAnOption = /[*?[]/.test(unquoted) && /^[-*?[]/.test(text);
  return { text, opaque: hasVariable || hasBraces || mayMatchAnOption };
}
