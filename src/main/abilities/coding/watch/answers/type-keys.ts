// Types an answer into a job's terminal. Whatever is typed goes to the window in front, and a window that is not the
// job's could run it as a command, so nothing is typed unless the job's own window is in front.
import { readFileSync } from 'node:fs';
import { orElse } from '../../../../../shared/basics/attempt.ts';
import { SECOND_MS, sleep } from '../../../../../shared/basics/time.ts';
import { isLinux, isWindows } from '../../../../core/machine/os.ts';
import { psQuote, runPowerShell } from '../../../../core/process/powershell.ts';
import { runProgram } from '../../../../core/process/run-program.ts';
import { activateWindow, getForegroundWindow } from '../../../../core/win32/focus.ts';
import { attemptTyping } from '../../../../core/win32/keys.ts';
import { exitCodeIn, folderOf, runsScript } from '../../jobs/job-folder.ts';
import { isLive, listProcesses, type TerminalJob } from '../../records/processes.ts';

const STEP_MS = 10 * SECOND_MS;
/** A window that has just come to the front, or been restored, would miss the first keys. */
const SETTLE_MS = 350;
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

/** Prints the handle of the job's window; nothing when it cannot be told for sure. */
export function jobWindowScript({ title, pid, titleIsOwn }: JobWindow): string {
  // A console window belongs to its shell. In Windows Terminal only the title tells one tab from another.
  const terminal = `Get-Process -Name WindowsTerminal -ErrorAction SilentlyContinue | Where-Object { $_.MainWindowTitle -ceq ${psQuote(title)} } | Select-Object -First 1`;
  return [
    // With nothing running in it, the shell itself would take the keys.
    `if (-not (Get-CimInstance Win32_Process -Filter "ParentProcessId = ${pid} AND Name <> 'conhost.exe'")) { exit }`,
    `$owner = Get-Process -Id ${pid}`,
    ...(titleIsOwn ? [`if ($owner.MainWindowHandle -eq [IntPtr]::Zero) { $owner = ${terminal} }`] : []),
    'if ($owner) { $owner.MainWindowHandle.ToInt64() }',
  ].join('\n');
}

async function typeOnWindows(job: TerminalJob, pid: number, keys: string): Promise<boolean> {
  const { id, title } = job;
  const titleIsOwn = !listProcesses().some(
    (other) => other.id !== id && isLive(other) && other.title === title,
  );
  const { stdout } = await runPowerShell(jobWindowScript({ title, pid, titleIsOwn }), { timeoutMs: STEP_MS });
  const hwnd = Number(stdout.trim());
  if (!(hwnd > 0 && (await activateWindow(hwnd)))) return false;
  await sleep(SETTLE_MS);
  const front = await getForegroundWindow();
  if (front?.pid !== pid && front?.title !== title) return false;
  // As characters, since the window's keyboard layout may be an Arabic one.
  return (await attemptTyping(`${keys}\n`, hwnd)) === 'typed';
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
