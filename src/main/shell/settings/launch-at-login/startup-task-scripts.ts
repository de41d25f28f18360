// The PowerShell that switches a Store package's startup task, and the reading of its answer. Windows shows the
// task only to a process inside the package, so a launcher starts the script there and the answer comes in a file.
import { oneOf } from '../../../../shared/basics/records.ts';
import { STARTUP_TASK_ID, STORE_APP_ID } from '../../../core/machine/store-package.ts';
import { encodePowerShell, psQuote } from '../../../core/process/powershell.ts';

const STATES = ['Enabled', 'EnabledByPolicy', 'Disabled', 'DisabledByUser', 'DisabledByPolicy'] as const;

export type StartupTaskState = (typeof STATES)[number];
export type StartupTaskResult = { state: StartupTaskState } | { error: string };

const STOP_ON_ERROR = "$ErrorActionPreference = 'Stop'";
const ERROR_MARK = 'ERR:';
const QUOTED_ANSWER_CHARS = 60;

/** Leaves the task in `$task`. One that the user disabled is not touched. */
function switchingStatements(enable: boolean): string[] {
  const takesOneOperation =
    "$_.Name -eq 'AsTask' -and $_.GetParameters().Count -eq 1 -and $_.GetParameters()[0].ParameterType.Name -eq 'IAsyncOperation`1'";
  return [
    STOP_ON_ERROR,
    'Add-Type -AssemblyName System.Runtime.WindowsRuntime',
    `$asTask = [System.WindowsRuntimeSystemExtensions].GetMethods() | Where-Object { ${takesOneOperation} } | Select-Object -First 1`,
    'function Wait-Operation($operation, $type) { $work = $asTask.MakeGenericMethod($type).Invoke($null, @($operation)); $null = $work.Wait(-1); $work.Result }',
    '$null = [Windows.ApplicationModel.StartupTask, Windows.ApplicationModel, ContentType = WindowsRuntime]',
    `$task = Wait-Operation ([Windows.ApplicationModel.StartupTask]::GetAsync('${STARTUP_TASK_ID}')) ([Windows.ApplicationModel.StartupTask])`,
    enable
      ? "if ($task.State -eq 'Disabled') { $null = Wait-Operation ($task.RequestEnableAsync()) ([Windows.ApplicationModel.StartupTaskState]) }"
      : "if ($task.State -eq 'Enabled') { $task.Disable() }",
  ];
}

export function startupTaskScriptToFile(enable: boolean, resultPath: string): string {
  const write = (text: string) => `[System.IO.File]::WriteAllText(${psQuote(resultPath)}, ${text})`;
  return [
    'try {',
    switchingStatements(enable).join('; '),
    write('[string]$task.State'),
    '} catch {',
    '$cause = $_.Exception',
    'while ($cause.InnerException) { $cause = $cause.InnerException }',
    write(`('${ERROR_MARK}0x{0:X8} {1}' -f $cause.HResult, $cause.Message)`),
    '}',
  ].join('\n');
}

export function startupTaskLauncher(familyName: string, script: string): string {
  if (!/^[\w.-]+_[a-z0-9]+$/.test(familyName)) throw new Error(`not a package family name: ${familyName}`);
  const switches = `-NoProfile -NonInteractive -ExecutionPolicy Bypass -WindowStyle Hidden -EncodedCommand ${encodePowerShell(script)}`;
  return [
    STOP_ON_ERROR,
    String.raw`$powershell = Join-Path $env:SystemRoot 'System32\WindowsPowerShell\v1.0\powershell.exe'`,
    `Invoke-CommandInDesktopPackage -PackageFamilyName '${familyName}' -AppId '${STORE_APP_ID}' -Command $powershell -Args '${switches}' -PreventBreakaway`,
    "Write-Output 'LAUNCHED'",
  ].join('; ');
}

function parseStartupTaskState(text: string): StartupTaskState | null {
  return oneOf(text.trim().split('\n').at(-1)?.trim(), STATES, null);
}

/** Null while there is no answer yet. */
export function parseStartupTaskResult(text: string | undefined): StartupTaskResult | null {
  // Trimming drops a byte-order mark too.
  const answer = text?.trim();
  if (!answer) return null;
  if (answer.startsWith(ERROR_MARK)) return { error: answer.slice(ERROR_MARK.length) };
  const state = parseStartupTaskState(answer);
  return state ? { state } : { error: `unexpected answer: ${answer.slice(0, QUOTED_ANSWER_CHARS)}` };
}
