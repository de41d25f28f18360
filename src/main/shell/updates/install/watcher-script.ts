// The update watcher: a PowerShell script that outlives the program, runs the installer, and puts the previous
// version back unless the new one confirms that it runs: through the marker, or by a signal that needs no disk.
import { asRecord, asString, isOneOf, parseJson } from '../../../../shared/basics/records.ts';
import { psQuote } from '../../../core/process/powershell.ts';
import { isVersion } from '../versions.ts';
import { RUNS } from './launch-signal.ts';

const EXIT_WAIT_SECONDS = 60;
const INSTALLER_WAIT_SECONDS = 900;
const CONFIRM_SECONDS = 120;
const LEAST_CONFIRM_SECONDS = 10;

export interface WatcherInput {
  pid: number;
  installer: string;
  exe: string;
  version: string;
  rollback: string | null;
  markerPath: string;
  /** Its first lines are there as soon as the watcher runs. */
  resultPath: string;
  /** Where a new version says that it runs when it cannot write the marker. */
  signal: string;
  confirmSeconds?: number;
}

// Only what a company's strictest rule for scripts leaves them: commands, and the properties of what they give.
const FUNCTIONS = `
function Write-Result($outcome, $code) {
  $result = @{ version = $version; outcome = $outcome; exitCode = $code; at = [DateTime]::UtcNow.ToString('o') }
  $result | ConvertTo-Json -Compress | Set-Content -LiteralPath $resultPath -Encoding UTF8
}
function Invoke-Installer($file) {
  $process = Start-Process -FilePath $file -ArgumentList '/S --updated' -PassThru
  if (-not $process) { return -3 }
  $null = $process.Handle
  Wait-Process -InputObject $process -Timeout ${INSTALLER_WAIT_SECONDS}
  if (-not $process.HasExited) { return -1 }
  if ($null -eq $process.ExitCode) { return -2 }
  return $process.ExitCode
}
function Start-Dorvane($switches) {
  if (Test-Path -LiteralPath $exe) { Start-Process -FilePath $exe -ArgumentList $switches }
}
function Test-Confirmed {
  if ((cmd.exe /d /c "type ""$signal"" 2>nul") -eq '${RUNS}') { return $true }
  try { $marker = Get-Content -LiteralPath $markerPath -Raw -Encoding UTF8 | ConvertFrom-Json } catch { return $false }
  return ($marker.lastRunVersion -eq $version) -and (-not $marker.installingTo)
}`;

const STEPS = `
Write-Result 'waiting' $null
Wait-Process -Id $programId -Timeout ${EXIT_WAIT_SECONDS}
Start-Sleep -Milliseconds 800
$code = Invoke-Installer $installer
Start-Sleep -Milliseconds 2500
$canRollBack = $rollback -and (Test-Path -LiteralPath $rollback)
if (($code -eq 0) -and (Test-Path -LiteralPath $exe)) {
  Start-Dorvane '--updated'
  for ($second = 0; $second -lt $confirmSeconds; $second++) {
    Start-Sleep -Seconds 1
    if (Test-Confirmed) { Write-Result 'applied' $code; exit 0 }
  }
  Get-Process | Where-Object { $_.Path -eq $exe } | Stop-Process -Force
  Start-Sleep -Seconds 2
  if (-not $canRollBack) { Write-Result 'no-start' $code; exit 1 }
  Write-Result 'rolled-back' (Invoke-Installer $rollback)
  Start-Sleep -Milliseconds 2500
} else {
  Write-Result 'installer-failed' $code
  if ($canRollBack -and -not (Test-Path -LiteralPath $exe)) {
    $null = Invoke-Installer $rollback
    Start-Sleep -Milliseconds 2500
  }
}
Start-Dorvane '--update-failed'
exit 1`;

export function watcherScript(input: WatcherInput): string {
  const { pid, version, rollback, confirmSeconds = CONFIRM_SECONDS } = input;
  if (!isVersion(version)) throw new Error(`not a version: ${input.version}`);
  if (!Number.isSafeInteger(pid) || pid <= 0) throw new Error(`not a pid: ${pid}`);
  const values = [
    "$ErrorActionPreference = 'SilentlyContinue'",
    `$programId = ${pid}`,
    `$version = '${version}'`,
    `$installer = ${psQuote(input.installer)}`,
    `$exe = ${psQuote(input.exe)}`,
    `$rollback = ${rollback ? psQuote(rollback) : '$null'}`,
    `$markerPath = ${psQuote(input.markerPath)}`,
    `$resultPath = ${psQuote(input.resultPath)}`,
    `$signal = ${psQuote(input.signal)}`,
    `$confirmSeconds = ${Math.max(LEAST_CONFIRM_SECONDS, Math.round(confirmSeconds))}`,
  ];
  return [...values, ...(FUNCTIONS + STEPS).trim().split('\n')].join('\r\n');
}

const OUTCOMES = ['applied', 'rolled-back', 'no-start', 'installer-failed'] as const;

export interface WatcherResult {
  version: string;
  outcome: (typeof OUTCOMES)[number];
  /** -1: the installer did not end in time; -2: it ended without a code; -3: it did not start. */
  exitCode: number | null;
  at: string;
}

export function parseWatcherResult(text: string | undefined): WatcherResult | null {
  // Trimming drops the byte-order mark that PowerShell writes.
  const { version, outcome, exitCode, at } = asRecord(parseJson(text?.trim() ?? ''));
  if (typeof version !== 'string' || !isOneOf(outcome, OUTCOMES)) return null;
  return { version, outcome, exitCode: typeof exitCode === 'number' ? exitCode : null, at: asString(at) };
}
