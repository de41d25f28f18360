// Brings the window of a job's terminal to the front.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { isWindows, runningOs } from '../../../core/machine/os.ts';
import { psQuote, runPowerShell } from '../../../core/process/powershell.ts';
import { runProgram } from '../../../core/process/run-program.ts';
import { activateWindow } from '../../../core/win32/focus.ts';

const WINDOWS_MS = 8 * SECOND_MS;
const OTHERS_MS = 5 * SECOND_MS;

interface TerminalWindow {
  title: string;
  /** Of the shell in it. */
  pid?: number;
}

/** Prints the handle of the window with the title, else of the shell's own, else of the Windows Terminal with our tabs. */
export function windowScript({ title, pid }: TerminalWindow): string {
  const pattern = title.replace(/[*?[\]]/g, '');
  const wanted = [
    ...(pattern ? [`$_.MainWindowTitle -like ${psQuote(`*${pattern}*`)}`] : []),
    ...(pid ? [`$_.Id -eq ${pid}`] : []),
    `$_.ProcessName -eq 'WindowsTerminal' -and $_.MainWindowTitle -like '*Dorvane*'`,
  ];
  return [
    '$all = Get-Process | Where-Object { $_.MainWindowHandle -ne [IntPtr]::Zero }',
    `$found = @(${wanted.map((rule) => `$all | Where-Object { ${rule} }`).join('; ')})`,
    'if ($found) { $found[0].MainWindowHandle.ToInt64() }',
  ].join('\n');
}

export async function focusTerminal(window: TerminalWindow): Promise<boolean> {
  if (isWindows()) {
    const { stdout } = await runPowerShell(windowScript(window), { timeoutMs: WINDOWS_MS });
    const hwnd = Number(stdout.trim());
    return hwnd > 0 && activateWindow(hwnd);
  }
  const [program, ...args] =
    runningOs() === 'darwin'
      ? (['osascript', '-e', 'tell application "Terminal" to activate'] as const)
      : (['wmctrl', '-a', window.title] as const);
  return (await runProgram(program, args, { timeoutMs: OTHERS_MS })).ok;
}
