// Decides from its text alone whether a shell command only reads. Whatever is in doubt counts as changing, which
// costs no more than a question to the person.
import { resolve } from 'node:path';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { runningOs } from '../../../core/machine/os.ts';
import { commandPromptReadsOnly } from './command-prompt.ts';
import { posixReadsOnly } from './posix.ts';
import { powershellReadsOnly } from './powershell/reads-only.ts';

const MAX_COMMAND_CHARS = 2000;

const COMMON_VERBS =
  'Get|Set|New|Remove|Select|Where|Sort|ForEach|Invoke|Start|Stop|Test|Write|Out|Copy|Move|Rename|Measure|Format|' +
  'ConvertTo|ConvertFrom|Import|Export|Add|Clear|Expand|Compress|Resolve|Split|Join|Group|Wait|Push|Pop';
const CMDLET = new RegExp(String.raw`(?:^|[\s|;({&])(?:${COMMON_VERBS})-[A-Z][A-Za-z]+\b`);
const POWERSHELL_NAME = /\$env:|\$(?:HOME|PSScriptRoot|null|_)\b|\[System\.[A-Za-z]|\[Environment\]::/;

interface ShellPlace {
  powershell?: boolean;
  platform?: string;
  /** The program's own working folder when empty. */
  cwd?: string;
}

export function shellReadOnly(
  command: string,
  { powershell = false, platform = runningOs(), cwd = '' }: ShellPlace = {},
): boolean {
  const folder = resolve(cwd);
  const line = command.trim();
  if (!line || line.length > MAX_COMMAND_CHARS) return false;
  if (powershell) return powershellReadsOnly(line, folder);
  return platform === 'win32' ? commandPromptReadsOnly(line, folder) : posixReadsOnly(line, folder);
}

function looksLikePowerShell(command: string): boolean {
  return CMDLET.test(command) || POWERSHELL_NAME.test(command);
}

/** What a call of shell.run would run, and in which shell. */
export function shellCall(
  args: UnknownRecord,
  platform: string = runningOs(),
): { command: string; powershell: boolean } {
  const command = toText(args.command).trim();
  const guessed = platform === 'win32' && args.powershell !== false && looksLikePowerShell(command);
  return { command, powershell: args.powershell === true || guessed };
}

/** Judged by the shell that will run it: `echo (Remove-Item x)` only prints in cmd.exe, but goes to PowerShell. */
export function shellCallReadsOnly(args: UnknownRecord, platform: string = runningOs()): boolean {
  const { command, powershell } = shellCall(args, platform);
  return shellReadOnly(command, { powershell, platform, cwd: resolvePath(toText(args.cwd)) });
}
