// Types an answer into a job's terminal. Whatever is typed goes to the window in front, and a window that is not the
// job's could run it as a command, so nothing is typed unless the job's own window is in front.
import { readFileSync } from 'node:fs';
import { orElse } from '../../../../../shared/basics/attempt.ts';
import { SECOND_MS } from '../../../../../shared/basics/time.ts';
import { isLinux, isWindows } from '../../../../core/machine/os.ts';
import { psQuote, runPowerShell } from '../../../../core/process/powershell.ts';
import { runProgram } from '../../../../core/process/run-program.ts';
import { attemptTyping } from '../../../../core/win32/keys.ts';
import { exitCodeIn, folderOf, runsScript } from '../../jobs/job-folder.ts';
import { isLive, listProcesses, type TerminalJob } from '../../records/processes.ts';

const STEP_MS = 10 * SECOND_MS;
const MAX_ANCESTORS = 20;

/** Whether there is a way to type into the job's terminal at all. */
export function canTypeInto({ visible, via }: TerminalJob): boolean {
  return visible && via !== 'hidden' && (isWindows() || (isLinux() && Boolean(process.env.DISPLAY)));
}

interface JobWindow {
  title: string;
  pid: number;
  /** No other running job's window has the title. */
  titleIsOwn: boolean;
}

/** Brings the job's window to the front, and prints its handle; 0 when it is not there. */
export function raisingScript({ title, pid, titleIsOwn }: JobWindow): string {
  // A console window belongs to its shell. In Windows Terminal only the title tells one tab from another.
  const byTitle = titleIsOwn
    ? `(Get-Process -Id $owner).ProcessName -eq 'WindowsTerminal' -and $text.ToString() -ceq ${psQuote(title)}`
    : '$false';
  const members = [
    '[DllImport("user32.dll")] public static extern IntPtr GetForegroundWindow();',
    '[DllImport("user32.dll")] public static extern bool ShowWindowAsync(IntPtr window, int command);',
    '[DllImport("user32.dll")] public static extern uint GetWindowThreadProcessId(IntPtr window, out uint owner);',
    '[DllImport("user32.dll", CharSet = CharSet.Unicode)] public static extern int GetWindowText(IntPtr window, System.Text.StringBuilder text, int length);',
  ];
  return [
    `Add-Type -Namespace Dorvane -Name DvFront -MemberDefinition '${members.join(' ')}'`,
    // With nothing running in it, the shell itself would take the keys.
    `if (-not (Get-CimInstance Win32_Process -Filter "ParentProcessId = ${pid} AND Name <> 'conhost.exe'")) { 0; exit }`,
    // Most jobs open minimised. 9 restores the window.
    `$own = (Get-Process -Id ${pid}).MainWindowHandle`,
    'if ($own -ne [IntPtr]::Zero) { [void][Dorvane.DvFront]::ShowWindowAsync($own, 9) }',
    '$shell = New-Object -ComObject WScript.Shell',
    `if (-not $shell.AppActivate(${pid})) { [void]$shell.AppActivate(${psQuote(title)}) }`,
    'Start-Sleep -Milliseconds 350',
    '$window = [Dorvane.DvFront]::GetForegroundWindow()',
    '$owner = [uint32]0',
    '[void][Dorvane.DvFront]::GetWindowThreadProcessId($window, [ref]$owner)',
    '$text = New-Object System.Text.StringBuilder 512',
    '[void][Dorvane.DvFront]::GetWindowText($window, $text, 512)',
    `if (($owner -eq ${pid}) -or (${byTitle})) { $window.ToInt64() } else { 0 }`,
  ].join('\n');
}

async function typeOnWindows(job: TerminalJob, pid: number, keys: string): Promise<boolean> {
  const { id, title } = job;
  const titleIsOwn = !listProcesses().some(
    (other) => other.id !== id && isLive(other) && other.title === title,
  );
  const { stdout } = await runPowerShell(raisingScript({ title, pid, titleIsOwn }), { timeoutMs: STEP_MS });
  const hwnd = Number(stdout.trim()) || 0;
  // As characters, since the window's keyboard layout may be an Arabic one.
  return hwnd !== 0 && (await attemptTyping(`${keys}\n`, hwnd)) === 'typed';
}

function parentOf(pid: number): number {
  // The name stands in parentheses, and may hold anything.
  const stat = orElse(() => readFileSync(`/proc/${pid}/stat`, 'latin1'), '');
  return Number(stat.slice(stat.lastIndexOf(')') + 2).split(' ')[1] ?? 0);
}

function descendsFrom(pid: number, ancestor: number): boolean {
  let parent = pid;
  for (let step = 0; parent > 1 && step < MAX_ANCESTORS; step++) {
    parent = parentOf(parent);
    if (parent === ancestor) return true;
  }
  return false;
}

async function xdotool(...args: string[]): Promise<string | null> {
  const { ok, stdout } = await runProgram('xdotool', args, { timeoutMs: STEP_MS });
  return ok ? stdout.trim() : null;
}

/** The terminal names its window to the script. The name can be inherited from another, which started neither. */
async function windowOf(pid: number): Promise<string | null> {
  const environment = orElse(() => readFileSync(`/proc/${pid}/environ`, 'latin1'), '');
  const [, window] = /(?:^|\0)WINDOWID=(\d+)(?:\0|$)/.exec(environment) ?? [];
  const owner = window ? Number(await xdotool('getwindowpid', window)) : 0;
  return window && owner > 1 && descendsFrom(pid, owner) ? window : null;
}

async function typeOnLinux(pid: number, keys: string): Promise<boolean> {
  const window = await windowOf(pid);
  if (!window || (await xdotool('windowactivate', '--sync', window)) === null) return false;
  const inFront = async () => (await xdotool('getactivewindow')) === window;
  if (!(await inFront())) return false;
  if (keys && (await xdotool('type', '--delay', '20', '--', keys)) === null) return false;
  return (await inFront()) && (await xdotool('key', 'Return')) !== null;
}

/** Followed by Enter. False when they did not all reach the job. */
export async function typeKeys(job: TerminalJob, keys: string): Promise<boolean> {
  const folder = folderOf(job);
  const { pid } = job;
  if (!folder || !pid || !canTypeInto(job)) return false;
  // In the window of a job that has ended, a shell may be waiting for its next command.
  if (exitCodeIn(folder) !== undefined || !orElse(() => runsScript(folder, pid), false)) return false;
  return isWindows() ? typeOnWindows(job, pid, keys) : typeOnLinux(pid, keys);
}
