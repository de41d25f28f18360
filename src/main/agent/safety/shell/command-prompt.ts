// Whether a line for the Windows command prompt only reads. cmd.exe knows double quotes only: to it a single quote
// is a letter like any other, and hides nothing.
import { repositoryRunsPrograms } from './git-repository.ts';
import { folderAfter, isElsewhere, staysPlain } from './named-places.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { argumentsChange, commandName, type ShellWord } from './changing-arguments.ts';
import { powershellReadsOnly } from './powershell.ts';
import { segments } from './segments.ts';

const READ_WORDS = splitWords(`
  dir type where whoami hostname systeminfo ver vol ipconfig tasklist echo findstr find sort more tree netstat
  getmac driverquery wmic reg sc winget git date time set path cd chdir`);

const QUOTED = /"[^"]*"/g;
const HARMLESS_REDIRECT = String.raw`(?:(?<= )\d)?>>? *(?:&\d|nul|/dev/null)(?=[\s|&]|$)`;
const QUOTED_OR_HARMLESS = new RegExp(`(${QUOTED.source})|${HARMLESS_REDIRECT}`, 'gi');
/** Variables are put in before the line is read; these can bring a quote or a second command with them. */
const RISKY_VARIABLE = /%(?:comspec|cmdcmdline)[%:]|%\w+:[^%]*[~=][^%]*%/i;
const SUBSTITUTION = /\$\(|`|<\(/;
/** A caret takes the meaning from the next character, a quote among them. */
const REDIRECT_OR_ESCAPE = /[>^]/;
const SIMPLE_COMMAND = /(?:"[^"]*"|[^"|&\r\n])+/g;
const WORD = /(?:"[^"]*"|[^\s"])+/g;

const WRAPPER_SWITCH = String.raw`-(?:noprofile|nop|noninteractive|nologo|(?:executionpolicy|ep)\s+\w+)`;
const WRAPPER = new RegExp(
  String.raw`^(?:powershell|pwsh)(?:\.exe)?(?:\s+${WRAPPER_SWITCH})*\s+-(?:command|c)\s+([^]+)$`,
  'i',
);

/** The inner command of `powershell -Command ...`, or null. */
function wrappedPowershell(command: string): string | null {
  const inner = WRAPPER.exec(command.trim())?.[1]?.trim();
  if (inner === undefined) return null;
  return /^(?:"[^"]*"|'[^']*')$/.test(inner) ? inner.slice(1, -1) : inner;
}

/** `folder` is where the line starts. */
export function commandPromptReadsOnly(written: string, folder: string): boolean {
  const line = written.replace(QUOTED_OR_HARMLESS, '$1').trim();
  const unquoted = line.replace(QUOTED, '');
  if (RISKY_VARIABLE.test(line) || REDIRECT_OR_ESCAPE.test(unquoted) || /"[^"]*$/.test(unquoted))
    return false;

  const commands = line.match(SIMPLE_COMMAND) ?? [];
  const inner = wrappedPowershell(line);
  // cmd.exe reads the line first, and PowerShell then drops double quotes from what it is handed.
  if (inner !== null)
    return commands.length === 1 && !inner.includes('"') && powershellReadsOnly(inner, folder);

  // A semicolon separates nothing here, but whoever wrote one meant it to: both readings must be harmless.
  const meant = segments(line);
  const both = [...meant, ...commands].filter((command) => command.trim());
  const moves = both.some((command) => /^\s*(?:cd|chdir)\b/i.test(command));
  const place = moves ? movedTo(commands, folder) : folder;
  return (
    !SUBSTITUTION.test(line) && meant.length > 0 && both.every((command) => commandReads(command, place))
  );
}

/** After a first `cd`, which is where people put it. A later one leaves the place unknown. */
function movedTo([first = '', ...rest]: string[], folder: string): string | null {
  if (rest.some((command) => /^\s*(?:cd|chdir)\b/i.test(command))) return null;
  const { name, args } = wordsOf(first);
  return folderAfter(name, args, folder);
}

function wordsOf(command: string): { name: string; args: ShellWord[] } {
  const [, first = '', rest = ''] = /^\s*([^\s(;]*)([^]*)$/.exec(command) ?? [];
  const name = commandName(first);
  const args = (rest.match(WORD) ?? []).map((word) => ({ text: word.replaceAll('"', '') }));
  return { name, args };
}

function commandReads(command: string, folder: string | null): boolean {
  const { name, args } = wordsOf(command);
  if (name === 'cd' || name === 'chdir') return !args.some(({ text }) => isElsewhere(text));
  if (!READ_WORDS.includes(name) || argumentsChange(name, args)) return false;
  return staysPlain(name, args, folder) && !(name === 'git' && repositoryRunsPrograms(folder ?? ''));
}
