// Runs a program on Windows that goes on when this one ends, where our children would otherwise end with us.
import { writeFileSync } from 'node:fs';
import { newId } from '../../../shared/basics/ids.ts';
import { SECOND_MS, sleep } from '../../../shared/basics/time.ts';
import { homeFolder } from '../files/known-folders.ts';
import { scratchPath } from '../files/scratch.ts';
import { textOf } from '../store/file-facts.ts';
import { removeQuietly } from '../store/upkeep.ts';
import { killPid } from './kill-tree.ts';
import { startLastingPowerShell } from './lasting-powershell.ts';
import { powerShellFileText, powershellFileArgs, psQuote } from './powershell.ts';
import { folderVariables, inFolder, type WindowsCommand } from './windows-command.ts';

const LOOK_EVERY_MS = SECOND_MS / 2;

export interface LastingResult {
  /** Null when it did not end in time. */
  code: number | null;
  /** All that it printed. */
  output: string;
}

function lastingScript(command: WindowsCommand, logFile: string, doneFile: string): string {
  const variables = { ...folderVariables(command, homeFolder()), DORVANE_LOG: logFile };
  const line = psQuote(inFolder(' <nul >>"!DORVANE_LOG!" 2>&1'));
  return [
    ...Object.entries(variables).map(([name, value]) => `$env:${name} = ${psQuote(value)}`),
    `$work = Start-Process cmd.exe -ArgumentList ${line} -WorkingDirectory $env:SystemRoot -NoNewWindow -PassThru`,
    '$null = $work.Handle',
    'Wait-Process -InputObject $work',
    `Set-Content -LiteralPath ${psQuote(doneFile)} -Value $work.ExitCode -Encoding ASCII`,
  ].join('\r\n');
}

/** Rejects when it cannot be started. */
export async function runLasting(command: WindowsCommand, timeoutMs: number): Promise<LastingResult> {
  const files = scratchPath(newId('lasting'));
  const [scriptFile, logFile, doneFile] = [`${files}.ps1`, `${files}.log`, `${files}.done`] as const;
  try {
    writeFileSync(scriptFile, powerShellFileText(lastingScript(command, logFile, doneFile)), { mode: 0o600 });
    const pid = await startLastingPowerShell(powershellFileArgs(scriptFile));
    const until = Date.now() + timeoutMs;
    while (!textOf(doneFile).trim() && Date.now() < until) await sleep(LOOK_EVERY_MS);
    const code = textOf(doneFile).trim();
    if (!code) await killPid(pid);
    return { code: code ? Number(code) : null, output: textOf(logFile) };
  } finally {
    for (const file of [scriptFile, logFile, doneFile]) removeQuietly(file);
  }
}
