// How a command that somebody wrote runs on Windows, hidden or in a window: through cmd.exe, or through PowerShell.
import { existsSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { win32 } from 'node:path';
import { IN_UTF8 } from './cmd-quote.ts';
import { ONLY_SEARCH_PATH } from './inherited.ts';
import { powerShellFileText, powershellFileArgs, UTF8_OUTPUT, windowsPowerShell } from './powershell.ts';

/** A program and its arguments as one line, which Windows hands over as it stands. */
export interface WindowsCommand {
  program: string;
  line: string;
}

export interface WrittenCommand {
  command: string;
  powershell: boolean;
  /** The folder that it starts in. */
  cwd: string;
}

const QUOTED_OR_WORD = String.raw`(?:"[^"\r\n]*"|[^\s"&|<>()=]+)`;
const COMPARISON = String.raw`(?:\s*==\s*|\s+(?:equ|neq|lss|leq|gtr|geq)\s+)`;
const CONDITION = String.raw`if\s+(?:/i\s+)?(?:not\s+)?(?:(?:exist|defined|errorlevel)\s+${QUOTED_OR_WORD}|${QUOTED_OR_WORD}${COMPARISON}${QUOTED_OR_WORD})\s+`;
/** Where a command can begin, and its first word. */
const COMMAND = new RegExp(
  String.raw`((?:^|(?<!\^)[&|(]|\b(?:do|else)\s)[ \t@(]*(?:${CONDITION}[(\s]*)*)(${QUOTED_OR_WORD})|"[^"\r\n]*"?`,
  'gim',
);

/** Whether cmd.exe finds a batch file by that name. One that is named with a folder may only be there by then. */
export function namesBatchFile(word: string, cwd: string, env = process.env, exists = existsSync): boolean {
  const name = word.replaceAll('"', '');
  if (/[%!]/.test(name)) return false;
  if (win32.extname(name)) return /\.(?:bat|cmd)$/i.test(name);
  const endings = (env.PATHEXT || '.COM;.EXE;.BAT;.CMD').toLowerCase().split(';');
  const isPath = /[\\/]/.test(name);
  const folders = isPath ? [cwd] : (env.PATH ?? '').split(';').filter(Boolean);
  for (const folder of folders)
    for (const ending of endings)
      if (exists(win32.resolve(folder, name + ending))) return /^\.(?:bat|cmd)$/.test(ending);
  return isPath;
}

/**
 * Several lines run as a batch file. There, another batch file, such as npm, never comes back to the lines after it unless
 * it is called.
 */
export function batchFileText(command: string, isBatchFile: (word: string) => boolean): string {
  const called = command.replace(COMMAND, (found, before?: string, word?: string) =>
    word && isBatchFile(word) ? `${before}call ${word}` : found,
  );
  return ['@echo off', ...called.split(/\r?\n/), ''].join('\r\n');
}

/** What PowerShell pipes into a program is plain ASCII otherwise, with a question mark for each Arabic letter. */
const UTF8_PIPES = 'try { $OutputEncoding = New-Object System.Text.UTF8Encoding $false } catch { }';
/** PowerShell cuts the names in its tables to fit its hidden console, which is 120 characters wide or less. */
const WIDE_TABLES =
  'try { $Host.UI.RawUI.BufferSize = [System.Management.Automation.Host.Size]::new(240, 3000) } catch { }';
/**
 * Left to itself, PowerShell answers 1 for every failure, and counts a program as failed that wrote to its error stream. What
 * has not been printed yet would be lost by "exit", which is all that some companies leave to a script.
 */
const EXIT_CODE = `
$dorvaneCode = if ($?) { 0 }
  elseif ($LASTEXITCODE) { $LASTEXITCODE }
  elseif ($Error.Count -gt 0 -and "$($Error[0].FullyQualifiedErrorId)" -notlike 'NativeCommandError*') { 1 }
  else { 0 }
try { $Host.SetShouldExit($dorvaneCode) } catch { if ($dorvaneCode) { exit $dorvaneCode } }`;

const BLANKS_AND_COMMENTS = String.raw`(?:\s|#(?!>)[^\n]*(?:\n|$)|<#[^]*?#>)*`;
/** PowerShell takes these at the very beginning alone. */
const USINGS = new RegExp(
  String.raw`^(?:${BLANKS_AND_COMMENTS}using\s+(?:namespace|module|assembly)\s[^\n;]*(?:[\n;]|$))+`,
  'i',
);
/** And these at the beginning of a script or a block. */
const PARAMETERS = new RegExp(String.raw`^${BLANKS_AND_COMMENTS}(?:\[[^\n]*?\]\s*)*param\s*\(`, 'i');

export function powerShellCommandText(command: string): string {
  const usings = USINGS.exec(command)?.[0] ?? '';
  const work = command.slice(usings.length) + EXIT_CODE;
  const block = PARAMETERS.test(work) ? `. {\n${work}\n}` : work;
  return [...(usings ? [usings.trimEnd()] : []), UTF8_OUTPUT, UTF8_PIPES, WIDE_TABLES, block].join('\n');
}

/** The command's text goes into a file with this beginning where it needs one. It can be private. */
export async function windowsCommand(
  { command, powershell, cwd }: WrittenCommand,
  filePath: string,
): Promise<WindowsCommand> {
  const write = async (ending: string, text: string) => {
    await writeFile(filePath + ending, text, { mode: 0o600 });
    return filePath + ending;
  };
  if (powershell) {
    const file = await write('.ps1', powerShellFileText(powerShellCommandText(command)));
    return { program: windowsPowerShell(), line: powershellFileArgs(file).join(' ') };
  }
  const isBatchFile = (word: string) => namesBatchFile(word, cwd);
  const line = /[\r\n]/.test(command.trim())
    ? `"${await write('.cmd', batchFileText(command.trim(), isBatchFile))}"`
    : command.trim();
  return { program: 'cmd.exe', line: `/d /s /c "${IN_UTF8}${line}"` };
}

/** What `IN_FOLDER` reads. Values that come in variables are never taken for commands, whatever is in them. */
export function folderVariables({ program, line }: WindowsCommand, folder: string): Record<string, string> {
  const [name, value] = ONLY_SEARCH_PATH;
  return { DORVANE_FOLDER: folder, DORVANE_PROGRAM: program, DORVANE_ARGUMENTS: line, [name]: value };
}

/**
 * The arguments with which cmd.exe runs a program in a folder, and answers with its exit code. A folder on the network
 * gets a drive letter meanwhile: cmd.exe and every batch file would work in C:\Windows instead.
 */
export function inFolder(redirections = ''): string {
  const steps = [
    `"!DORVANE_PROGRAM!" !DORVANE_ARGUMENTS!${redirections}`,
    'set "DORVANE_CODE=!ERRORLEVEL!"',
    'popd',
    'exit !DORVANE_CODE!',
  ];
  return `/d /v:on /s /c "pushd "!DORVANE_FOLDER!" && (${steps.join(' & ')})"`;
}

export function onNetwork(folder: string): boolean {
  return /^[\\/]{2}/.test(folder);
}
