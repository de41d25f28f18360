// The launch scripts for Windows. They run in Windows PowerShell 5.1 as well as in later ones, and also where a company
// leaves scripts nothing but commands and the properties of what those give.
//
// The work writes into the log by itself, through cmd.exe. The script only shows what arrives there, so that neither a
// slow window nor a line without an end holds anything up.
import { cutText, firstLine } from '../../../../shared/text/cut.ts';
import { ONLY_SEARCH_PATH } from '../../../core/process/inherited.ts';
import { psQuote } from '../../../core/process/powershell.ts';
import { folderVariables, inFolder, type WindowsCommand } from '../../../core/process/windows-command.ts';
import { safeTitle } from './quoting.ts';
import {
  type AgentScript,
  type CommandScript,
  FINISHED,
  INTERRUPTED,
  MARKER,
  NO_FOLDER,
  NOT_STARTED,
  type ScriptFacts,
  SHOWN_COMMAND_CHARS,
} from './script-facts.ts';

/** An agent's window stays open. That of a command closes after so many seconds. */
const CLOSES_AFTER = { success: 5, failure: 30 };

interface WindowsJob extends ScriptFacts {
  run: WindowsCommand;
}

type WindowsAgentJob = WindowsJob & Pick<AgentScript, 'label' | 'mode' | 'promptFile'>;

type WindowsCommandJob = WindowsJob & Pick<CommandScript, 'command' | 'env'>;

function addToLog(line: string): string {
  // What the work has left running may still hold the file.
  return `Add-Content -LiteralPath $log -Value ${line} -Encoding UTF8 -ErrorAction SilentlyContinue`;
}

function say(line: string, colour: string): string {
  return `Write-Host ${line} -ForegroundColor ${colour}`;
}

function prologue({ title, logFile, doneFile, pidFile, cwd }: ScriptFacts): string[] {
  return [
    "$ErrorActionPreference = 'Continue'",
    '$null = chcp.com 65001',
    `try { $Host.UI.RawUI.WindowTitle = ${psQuote(safeTitle(title))} } catch { }`,
    `$log = ${psQuote(logFile)}`,
    `$done = ${psQuote(doneFile)}`,
    `$taken = ${psQuote(pidFile)}`,
    "$isFree = $ExecutionContext.SessionState.LanguageMode -eq 'FullLanguage'",
    'try {',
    '  if ($isFree) {',
    // Held open until the end: that the file cannot be written to shows that this very script still runs.
    "    $claim = [System.IO.File]::Open($taken, 'CreateNew', 'Write', 'Read')",
    '    $id = [System.Text.Encoding]::ASCII.GetBytes("$PID")',
    '    $claim.Write($id, 0, $id.Length)',
    '    $claim.Flush()',
    '  } else { $null = New-Item -ItemType File -Path $taken -Value $PID -ErrorAction Stop }',
    '} catch { exit 0 }',
    `try { Set-Location -LiteralPath ${psQuote(cwd)} -ErrorAction Stop } catch {`,
    `  ${addToLog(psQuote(NO_FOLDER))}`,
    `  Set-Content -LiteralPath $done -Value ${NOT_STARTED} -Encoding ASCII`,
    `  exit ${NOT_STARTED}`,
    '}',
  ];
}

/** Shows what has come since the last time. */
const SHOW_NEWS = [
  'function Show-News {',
  '  if ($isFree) { $Host.UI.Write($reader.ReadToEnd()) } else {',
  '    $lines = @(Get-Content -LiteralPath $log -Encoding UTF8)',
  // Line by line, thousands would hold up the end of the job.
  '    $lines | Select-Object -Skip $script:shown | Select-Object -Last 100 | ForEach-Object { Write-Host $_ }',
  '    $script:shown = $lines.Count',
  '  }',
  '}',
];

function runAndFinish({ run, cwd }: WindowsJob, input: string, env: Readonly<Record<string, string>>) {
  const variables = { ...env, ...folderVariables(run, cwd) };
  // The handle shows that the job runs where the script cannot hold the file itself.
  const redirections = `${input} >>"!DORVANE_LOG!" 2>&1`;
  const [free, bound] = ['', ' 3>>"!DORVANE_TAKEN!"'].map((claim) => psQuote(inFolder(redirections + claim)));
  return [
    ...Object.entries(variables).map(([name, value]) => `$env:${name} = ${psQuote(value)}`),
    '$env:DORVANE_LOG = $log',
    // By which a stop finds all that the job has started.
    '$env:DORVANE_TREE = $log',
    '$env:DORVANE_TAKEN = $taken',
    ...SHOW_NEWS,
    '$shown = @(Get-Content -LiteralPath $log -Encoding UTF8).Count',
    'if ($isFree) {',
    "  $stream = [System.IO.File]::Open($log, 'Open', 'Read', 'ReadWrite, Delete')",
    "  $null = $stream.Seek(0, 'End')",
    '  $reader = New-Object System.IO.StreamReader $stream',
    '}',
    `$code = ${INTERRUPTED}`,
    'try {',
    `  $line = if ($isFree) { ${free} } else { ${bound} }`,
    '  $work = Start-Process cmd.exe -ArgumentList $line -WorkingDirectory $env:SystemRoot -NoNewWindow -PassThru -ErrorAction Stop',
    // Without it, the exit code would be gone with the process.
    '  $null = $work.Handle',
    '  do {',
    '    $hasEnded = $work.HasExited',
    '    Show-News',
    '    if (-not $hasEnded) { Start-Sleep -Milliseconds $(if ($isFree) { 100 } else { 1000 }) }',
    '  } until ($hasEnded)',
    '  $code = $work.ExitCode',
    '} catch {',
    `  ${say('$_.Exception.Message', 'Red')}`,
    `  ${addToLog('$_.Exception.Message')}`,
    `  $code = ${NOT_STARTED}`,
    // Also after Ctrl+C.
    '} finally {',
    '  if ($work -and -not $work.HasExited) { $null = taskkill.exe /T /F /PID $work.Id }',
    // The window may stay open, and must not be taken for that of a job that still runs.
    "  try { $Host.UI.RawUI.WindowTitle += ' (finished)' } catch { }",
    // The person may go on in it.
    `  $env:${ONLY_SEARCH_PATH[0]} = $null`,
    // On a line of its own, even after a question that has no end.
    `  ${addToLog(`"\`n${MARKER}exit $code"`)}`,
    '  Set-Content -LiteralPath $done -Value $code -Encoding ASCII',
    '  if ($claim) { $claim.Close() }',
    "  Write-Host ''",
    `  ${say(`"Finished (exit $code). ${FINISHED}"`, 'Cyan')}`,
    '}',
  ];
}

export function powershellAgentScript(job: WindowsAgentJob): string {
  const { label, mode, promptFile, cwd } = job;
  return joined([
    `# Dorvane: ${safeTitle(label)} job. Generated; safe to delete.`,
    ...prologue(job),
    say(psQuote(`Dorvane handed this to ${label}:`), 'Cyan'),
    `Get-Content -LiteralPath ${psQuote(promptFile)} -Encoding UTF8 | ForEach-Object { ${say('"  $_"', 'DarkGray')} }`,
    "Write-Host ''",
    addToLog(psQuote(`${MARKER}${label} started in ${cwd}`)),
    // An agent that needs no input can ask in its window.
    ...runAndFinish(job, mode.stdin ? ' <"!DORVANE_INPUT!"' : '', { DORVANE_INPUT: promptFile }),
  ]);
}

export function powershellCommandScript(job: WindowsCommandJob): string {
  const shown = cutText(firstLine(job.command), SHOWN_COMMAND_CHARS);
  return joined([
    '# Dorvane: a command. Generated; safe to delete.',
    ...prologue(job),
    say("'Dorvane is running:'", 'Cyan'),
    say(psQuote(`  ${shown}`), 'DarkGray'),
    "Write-Host ''",
    // With a console to read from, test runners wait for changes.
    ...runAndFinish(job, ' <nul', job.env),
    `$wait = if ($code -eq 0) { ${CLOSES_AFTER.success} } else { ${CLOSES_AFTER.failure} }`,
    say('"This window closes by itself in $wait seconds."', 'DarkGray'),
    'Start-Sleep -Seconds $wait',
    'exit $code',
  ]);
}

function joined(lines: readonly string[]): string {
  return `${lines.join('\r\n')}\r\n`;
}
