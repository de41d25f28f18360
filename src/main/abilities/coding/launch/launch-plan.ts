// Decides which terminal opens a job's script, and whether the person sees it. Pure.
import { posix } from 'node:path';
import { powershellFileSwitches } from '../../../core/process/powershell.ts';
import { safeTitle, wtEscape } from './quoting.ts';

/** The one Windows Terminal window in which every job opens as a new tab. */
const WT_WINDOW = 'dorvane';

export const LAUNCHERS = [
  'wt',
  'powershell-window',
  'powershell-minimized',
  'hidden',
  'terminal-app',
  'x-terminal',
] as const;
export type LaunchVia = (typeof LAUNCHERS)[number];

export interface LaunchPlan {
  via: LaunchVia;
  command: string;
  args: readonly string[];
  /** The person will see the job's window. */
  visible: boolean;
  /** The arguments are one raw command line. */
  verbatim?: true;
}

export interface LaunchRequest {
  platform: string;
  /** The script's path. */
  script: string;
  title: string;
  show: boolean;
  /** Opens the window minimised. */
  quiet: boolean;
  /** The path of wt.exe; empty without one. */
  wt: string;
  /** The path of a terminal emulator; empty without one. */
  linuxTerminal: string;
}

function powershellArgs(script: string, visible: boolean): string[] {
  const stay = visible ? '-NoExit' : '-NonInteractive';
  return ['-NoLogo', '-NoProfile', stay, '-ExecutionPolicy', 'Bypass', ...powershellFileSwitches(script)];
}

function windowsPlan({ script, show, quiet, wt }: LaunchRequest, title: string): LaunchPlan {
  const command = 'powershell.exe';
  const args = powershellArgs(script, show);
  if (!show) return { via: 'hidden', command, args, visible: false };
  if (quiet) {
    const line = `"start "${title}" /min ${command} ${args.join(' ')}"`;
    return {
      via: 'powershell-minimized',
      command: 'cmd.exe',
      args: ['/d', '/s', '/c', line],
      visible: true,
      verbatim: true,
    };
  }
  if (!wt) return { via: 'powershell-window', command, args, visible: true };
  const tab = ['-w', WT_WINDOW, 'new-tab', '--title', title, command, ...args];
  return { via: 'wt', command: wt, args: tab.map(wtEscape), visible: true };
}

function emulatorArgs(emulator: string, title: string, script: string): string[] {
  const run = ['sh', script];
  if (posix.basename(emulator) === 'gnome-terminal') return ['--title', title, '--', ...run];
  if (posix.basename(emulator) === 'konsole') return ['-p', `tabtitle=${title}`, '-e', ...run];
  return ['-T', title, '-e', ...run];
}

function visibleLaunchPlan(request: LaunchRequest): LaunchPlan {
  const { platform, script, show, linuxTerminal } = request;
  const title = safeTitle(request.title);
  if (platform === 'win32') return windowsPlan(request, title);
  if (show && platform === 'darwin')
    return { via: 'terminal-app', command: 'open', args: ['-a', 'Terminal', script], visible: true };
  if (show && linuxTerminal) {
    const args = emulatorArgs(linuxTerminal, title, script);
    return { via: 'x-terminal', command: linuxTerminal, args, visible: true };
  }
  return { via: 'hidden', command: 'sh', args: [script], visible: false };
}

/** What is tried in turn: a terminal that opens nothing is followed by a plainer one. */
export function launchPlans(request: LaunchRequest): [LaunchPlan, ...LaunchPlan[]] {
  const first = visibleLaunchPlan(request);
  if (first.via === 'wt') return [first, visibleLaunchPlan({ ...request, wt: '', quiet: false })];
  if (first.via === 'powershell-minimized') return [first, visibleLaunchPlan({ ...request, show: false })];
  return [first];
}
