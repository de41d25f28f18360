// Brings the window of a job's terminal to the front.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { isWindows, runningOs } from '../../../core/machine/os.ts';
import { psQuote, runPowerShell } from '../../../core/process/powershell.ts';
import { runProgram } from '../../../core/process/run-program.ts';

const WINDOWS_MS = 8 * SECOND_MS;
const OTHERS_MS = 5 * SECOND_MS;

interface TerminalWindow {
  title: string;
  /** Of the shell in it. */
  pid?: number;
}

export function focusScript({ title, pid }: TerminalWindow): string {
  const activate = (target: string) => `if ($shell.AppActivate(${target})) { 'ok'; exit }`;
  const titled = (text: string) => `Where-Object { $_.MainWindowTitle -like ${psQuote(`*${text}*`)} }`;
  return [
    `Add-Type -Namespace Dorvane -Name DvWin -MemberDefinition '[DllImport("user32.dll")] public static extern bool ShowWindowAsync(IntPtr window, int command);'`,
    '$shell = New-Object -ComObject WScript.Shell',
    `$owner = Get-Process | ${titled(title.replace(/[*?[\]]/g, ''))} | Select-Object -First 1`,
    // 9 restores a minimised window.
    'if ($owner) { [void][Dorvane.DvWin]::ShowWindowAsync($owner.MainWindowHandle, 9) }',
    activate(psQuote(title)),
    ...(pid ? [activate(String(pid))] : []),
    `$terminal = Get-Process -Name WindowsTerminal -ErrorAction SilentlyContinue | ${titled('Dorvane')} | Select-Object -First 1`,
    `if ($terminal) { ${activate('$terminal.Id')} }`,
    "'no'",
  ].join('\n');
}

export async function focusTerminal(window: TerminalWindow): Promise<boolean> {
  if (isWindows()) {
    const { stdout } = await runPowerShell(focusScript(window), { timeoutMs: WINDOWS_MS });
    return /\bok\b/.test(stdout);
  }
  const [program, ...args] =
    runningOs() === 'darwin'
      ? (['osascript', '-e', 'tell application "Terminal" to activate'] as const)
      : (['wmctrl', '-a', window.title] as const);
  return (await runProgram(program, args, { timeoutMs: OTHERS_MS })).ok;
}
