// The launch scripts for Windows. They run in Windows PowerShell 5.1 as well as in later ones.
import { cutText, firstLine } from '../../../../shared/text/cut.ts';
import { psQuote } from '../../../core/process/powershell.ts';
import { type LaunchArgument, PROMPT, PROMPT_FILE } from '../catalogue/coding-tools.ts';
import { isCmdShim, safeTitle } from './quoting.ts';
import {
  type AgentScript,
  type CommandScript,
  FINISHED,
  MARKER,
  NO_FOLDER,
  NOT_STARTED,
  type ScriptFacts,
  SHOWN_COMMAND_CHARS,
} from './script-facts.ts';

/** An agent's window stays open. That of a command closes after so many seconds. */
const CLOSES_AFTER = { success: 5, failure: 30 };

/** Prints what a program says, and adds it to the log, as it comes. */
const SHOW_AND_LOG = `ForEach-Object { $line = "$_"; Write-Host $line; Add-Content -LiteralPath $log -Value $line -Encoding UTF8 }`;
const READ_EXIT_CODE = '$code = if ($null -eq $global:LASTEXITCODE) { 0 } else { $global:LASTEXITCODE }';

function addToLog(line: string): string {
  return `Add-Content -LiteralPath $log -Value ${line} -Encoding UTF8`;
}

function say(line: string, colour: string): string {
  return `Write-Host ${line} -ForegroundColor ${colour}`;
}

function psPrologue({ title, logFile, doneFile, pidFile, cwd }: ScriptFacts): string[] {
  return [
    "$ErrorActionPreference = 'Continue'",
    '$utf8 = New-Object System.Text.UTF8Encoding $false',
    'try { [Console]::OutputEncoding = $utf8; [Console]::InputEncoding = $utf8 } catch { }',
    '$OutputEncoding = $utf8',
    `try { $Host.UI.RawUI.WindowTitle = ${psQuote(safeTitle(title))} } catch { }`,
    `$log = ${psQuote(logFile)}`,
    `$done = ${psQuote(doneFile)}`,
    // Held open until the end: that the file cannot be written to shows that this very script still runs.
    `try { $claim = [System.IO.File]::Open(${psQuote(pidFile)}, 'CreateNew', 'Write', 'Read') } catch { [Environment]::Exit(0) }`,
    '$id = [System.Text.Encoding]::ASCII.GetBytes("$PID")',
    '$claim.Write($id, 0, $id.Length)',
    '$claim.Flush()',
    `try { Set-Location -LiteralPath ${psQuote(cwd)} -ErrorAction Stop } catch {`,
    `  ${addToLog(psQuote(NO_FOLDER))}`,
    `  Set-Content -LiteralPath $done -Value ${NOT_STARTED} -Encoding ASCII`,
    `  [Environment]::Exit(${NOT_STARTED})`,
    '}',
  ];
}

function psEpilogue(): string[] {
  return [
    // The window may stay open, and must not be taken for that of a job that still runs.
    "try { $Host.UI.RawUI.WindowTitle += ' (finished)' } catch { }",
    addToLog(`"${MARKER}exit $code"`),
    'Set-Content -LiteralPath $done -Value $code -Encoding ASCII',
    '$claim.Close()',
    "Write-Host ''",
    say(`"Finished (exit $code). ${FINISHED}"`, 'Cyan'),
  ];
}

function psArgs(args: readonly LaunchArgument[]): string {
  const written = (argument: LaunchArgument) => {
    if (argument === PROMPT) return '$promptArg';
    return argument === PROMPT_FILE ? '$promptFile' : psQuote(argument);
  };
  return args.map(written).join(' ');
}

/** PowerShell hands a program its arguments as one line, and quotes only those with white space in them. */
function readPromptArgument(exe: string): string[] {
  const read = '$promptArg = [System.IO.File]::ReadAllText($promptFile, $utf8)';
  if (isCmdShim(exe)) {
    return [
      read,
      // cmd.exe ends the argument at a quote or a line's end, and expands what stands between percent signs.
      `$promptArg = ($promptArg -replace '[\\r\\n]+', ' ').Replace('"', "'").Replace('%', ' percent')`,
      // With the blank it is always quoted. Without quotes, cmd.exe would run what follows an "&".
      "$promptArg += ' '",
    ];
  }
  return [
    read,
    'if ($PSVersionTable.PSVersion.Major * 100 + $PSVersionTable.PSVersion.Minor -lt 703) {',
    String.raw`  $promptArg = $promptArg -replace '(\\*)"', '$1$1\"'`,
    // A backslash before the closing quote would take its meaning away.
    String.raw`  if ($promptArg.EndsWith('\')) { $promptArg += ' ' }`,
    '}',
  ];
}

export function powershellAgentScript(job: AgentScript): string {
  const { label, exe, mode, promptFile, cwd } = job;
  const title = safeTitle(label);
  const input = mode.stdin ? '[System.IO.File]::ReadAllText($promptFile, $utf8) | ' : '';
  return joined([
    `# Dorvane: ${title} job. Generated; safe to delete.`,
    ...psPrologue(job),
    `$promptFile = ${psQuote(promptFile)}`,
    ...(mode.args.includes(PROMPT) ? readPromptArgument(exe) : []),
    say(psQuote(`Dorvane handed this to ${label}:`), 'Cyan'),
    `Get-Content -LiteralPath $promptFile -Encoding UTF8 | ForEach-Object { ${say('"  $_"', 'DarkGray')} }`,
    "Write-Host ''",
    addToLog(psQuote(`${MARKER}${label} started in ${cwd}`)),
    '$code = 1',
    '$global:LASTEXITCODE = $null',
    'try {',
    `  ${input}& ${psQuote(exe)} ${psArgs(mode.args)} 2>&1 | ${SHOW_AND_LOG}`,
    `  ${READ_EXIT_CODE}`,
    '} catch {',
    `  $problem = ${psQuote(`could not start ${label}: `)} + $_.Exception.Message`,
    `  ${say('$problem', 'Red')}`,
    `  ${addToLog('$problem')}`,
    `  $code = ${NOT_STARTED}`,
    '}',
    ...psEpilogue(),
  ]);
}

export function powershellCommandScript(job: CommandScript): string {
  const shown = cutText(firstLine(job.command), SHOWN_COMMAND_CHARS);
  const run = job.powershell ? '' : 'cmd.exe /d /c ';
  return joined([
    '# Dorvane: a command. Generated; safe to delete.',
    ...psPrologue(job),
    ...Object.entries(job.env).map(([name, value]) => `$env:${name} = ${psQuote(value)}`),
    say("'Dorvane is running:'", 'Cyan'),
    say(psQuote(`  ${shown}`), 'DarkGray'),
    "Write-Host ''",
    '$code = 1',
    '$global:LASTEXITCODE = $null',
    'try {',
    `  & ${run}${psQuote(job.commandFile)} 2>&1 | ${SHOW_AND_LOG}`,
    `  ${READ_EXIT_CODE}`,
    '} catch {',
    `  ${addToLog('$_.Exception.Message')}`,
    `  $code = ${NOT_STARTED}`,
    '}',
    ...psEpilogue(),
    `$wait = if ($code -eq 0) { ${CLOSES_AFTER.success} } else { ${CLOSES_AFTER.failure} }`,
    say('"This window closes by itself in $wait seconds."', 'DarkGray'),
    'Start-Sleep -Seconds $wait',
    '[Environment]::Exit($code)',
  ]);
}

function joined(lines: readonly string[]): string {
  return `${lines.join('\r\n')}\r\n`;
}
