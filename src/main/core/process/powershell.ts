// The one way to run Windows PowerShell, and the one way to put a value into a script.
import { existsSync } from 'node:fs';
import { win32 } from 'node:path';
import { runProgram, type ProgramResult, type RunOptions } from './run-program.ts';

export const POWERSHELL_SWITCHES = ['-NoProfile', '-NonInteractive', '-ExecutionPolicy', 'Bypass'] as const;

/** A company can keep scripts from setting this themselves. The console's own switch does then. */
export const UTF8_OUTPUT =
  'try { [Console]::OutputEncoding = [System.Text.Encoding]::UTF8 } catch { $null = chcp.com 65001 }';
/** Unasked, it writes the errors of an encoded command as XML. */
const AS_TEXT = ['-OutputFormat', 'Text'];

/** PowerShell ends a literal at a typographic single quote just as it does at the plain one. */
const SINGLE_QUOTES = /['\u2018-\u201B]/g;

/** A single-quoted literal, quotes included, in which nothing is expanded or run. */
export function psQuote(text: string): string {
  return `'${text.replace(SINGLE_QUOTES, '$&$&')}'`;
}

/** The PowerShell that ships with Windows, by its full path, so that nothing on the search path stands in for it. */
export function windowsPowerShell(
  env: NodeJS.ProcessEnv = process.env,
  exists: (path: string) => boolean = existsSync,
): string {
  const windows = env.SystemRoot || env.SYSTEMROOT || env.windir || env.WINDIR || 'C:\\Windows';
  const path = win32.join(windows, 'System32', 'WindowsPowerShell', 'v1.0', 'powershell.exe');
  return exists(path) ? path : 'powershell.exe';
}

/** A script as -EncodedCommand takes it. */
export function encodePowerShell(script: string): string {
  return Buffer.from(script, 'utf16le').toString('base64');
}

/** A script as a file holds it. Without the mark, Windows PowerShell reads it in the system's old code page. */
export function powerShellFileText(script: string): string {
  return `\uFEFF${script}`;
}

/** The arguments that run `command` and have its output come back as UTF-8. */
export function powershellArgs(command: string): string[] {
  const script = encodePowerShell(`${UTF8_OUTPUT}\n${command}`);
  return [...POWERSHELL_SWITCHES, ...AS_TEXT, '-EncodedCommand', script];
}

/**
 * The last arguments of a PowerShell that runs a script file. It runs the file's text: where a company allows signed
 * script files alone, that overrules the execution policy of the command line. So the script has no $PSScriptRoot.
 */
export function powershellFileSwitches(file: string, args: readonly string[] = []): string[] {
  const text = `(Get-Content -LiteralPath ${psQuote(file)} -Raw -Encoding UTF8 -ErrorAction Stop)`;
  const call = psQuote(`} ${args.map(psQuote).join(' ')}`);
  const command = `Invoke-Expression ${args.length > 0 ? `('. {' + ${text} + "\`n" + ${call})` : text}`;
  // What comes in belongs to the script, and PowerShell would read it as well.
  return ['-InputFormat', 'None', ...AS_TEXT, '-EncodedCommand', encodePowerShell(command)];
}

export function powershellFileArgs(file: string, args?: readonly string[]): string[] {
  return [...POWERSHELL_SWITCHES, ...powershellFileSwitches(file, args)];
}

/** A script's text (Windows' command line holds about 12,000 characters of it), or a script file and its arguments. */
export type PowerShellScript = string | { file: string; args?: readonly string[] };

export function runPowerShell(script: PowerShellScript, options: RunOptions): Promise<ProgramResult> {
  const args =
    typeof script === 'string' ? powershellArgs(script) : powershellFileArgs(script.file, script.args);
  return runProgram(windowsPowerShell(), args, options);
}
