// One reading of a command line, for all who ask something about it: whether it only reads, what it changes, whether the user
// can undo that by themselves, and what a card says.
import { resolve } from 'node:path';
import type { FileChange } from '../../../../shared/agent/tool-facts.ts';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { runningOs } from '../../../core/machine/os.ts';
import { type Act, Acts, canBeUndone } from './acts.ts';
import { readPosix } from './read/posix.ts';
import { readPowershell } from './read/powershell.ts';
import { readPrompt } from './read/prompt.ts';
import type { ShellLine } from './words.ts';

const READERS = { posix: readPosix, powershell: readPowershell, prompt: readPrompt };

function read({ command, powershell }: ShellLine, cwd: string, platform = runningOs()): Acts {
  const acts = new Acts((into, shell, line, folder) => {
    const at = into.lines.push(line) - 1;
    into.lines[at] = READERS[shell](line, folder, into);
  });
  const shell = powershell ? 'powershell' : platform === 'win32' ? 'prompt' : 'posix';
  acts.read(shell, command.trim(), resolve(cwd));
  return acts;
}

/** What a line does besides looking, judged by the shell that will run it. Empty for one that only reads. */
export const readCommand = (...given: Parameters<typeof read>): readonly Act[] => read(...given).list;

const COMMON_VERBS =
  'Get|Set|New|Remove|Select|Where|Sort|ForEach|Invoke|Start|Stop|Test|Write|Out|Copy|Move|Rename|Measure|Format|' +
  'ConvertTo|ConvertFrom|Import|Export|Add|Clear|Expand|Compress|Resolve|Split|Join|Group|Wait|Push|Pop';
const CMDLET = new RegExp(String.raw`(?:^|[\s|;({&])(?:${COMMON_VERBS})-[A-Z][A-Za-z]+\b`);
const POWERSHELL_NAME = /\$env:|\$(?:HOME|PSScriptRoot|null|_)\b|\[System\.[A-Za-z]|\[Environment\]::/;

/** "python --version; where.exe python": to the command prompt, that semicolon would be one more letter of the option. */
const separatesBySemicolon = (unquoted: string) =>
  /;\s+[a-z]/i.test(unquoted) && !/&&|\|\||%\w/.test(unquoted);

/** What a call of shell.run would run, and in which shell. */
export function shellCall(args: UnknownRecord, platform: string = runningOs()): ShellLine {
  const command = toText(args.command).trim();
  // In quotes it may be what PowerShell is handed by the command prompt.
  const unquoted = command.replace(/"[^"]*"|'[^']*'/g, '""');
  const looksLikeIt =
    CMDLET.test(unquoted) || POWERSHELL_NAME.test(command) || separatesBySemicolon(unquoted);
  const guessed = platform === 'win32' && args.powershell !== false && looksLikeIt;
  return { command, powershell: args.powershell === true || guessed };
}

/** Where a command starts that is given no folder. */
const startOf = ({ cwd }: UnknownRecord) => resolvePath(toText(cwd)) || process.cwd();

export const readCall = (args: UnknownRecord) => readCommand(shellCall(args), startOf(args));

/** What its shells are given, as the model is to read it that puts it into words. */
export function linesOfCall(args: UnknownRecord): readonly string[] {
  const { lines } = read(shellCall(args), startOf(args));
  return args.cwd ? [`cd "${toText(args.cwd)}"`, ...lines] : lines;
}

const MAX_READING_CHARS = 2000;

/** Whether a command only reads. A longer one is more than anybody looks over. */
export function onlyReads(line: ShellLine, cwd: string, platform?: string): boolean {
  return line.command.trim().length <= MAX_READING_CHARS && readCommand(line, cwd, platform).length === 0;
}

/** Judged by the shell that will run it: `echo (Remove-Item x)` only prints in cmd.exe, but goes to PowerShell. */
export function shellCallReadsOnly(args: UnknownRecord, platform: string = runningOs()): boolean {
  return onlyReads(shellCall(args, platform), startOf(args), platform);
}

/** Whether a command only does what the user can undo by themselves. `wrote` says which files may be changed. */
export function onlyUndoable(acts: readonly Act[], wrote?: (path: string) => boolean): boolean {
  return acts.every((act) => canBeUndone(act, wrote));
}

export function changesOf(acts: readonly Act[]): FileChange[] {
  return acts.flatMap((act) => (act.kind === 'file' ? act.change : []));
}
