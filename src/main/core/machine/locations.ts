// Where a system keeps a program's files. Paths follow the named system's rules, not this process's.
import type { DataLocations } from '../../../shared/machine/facts.ts';
import { isLinux, isWindows, runningOs } from './os.ts';

function withoutTrailingSeparators(folder: string): string {
  return folder.replace(/[\\/]+$/, '');
}

/** Empty when there is no home folder. */
export function xdgConfigHome(env = process.env, home?: string): string {
  const stated = env.XDG_CONFIG_HOME?.trim();
  if (stated?.startsWith('/')) return withoutTrailingSeparators(stated) || '/';
  const homeFolder = home || env.HOME;
  return homeFolder ? `${withoutTrailingSeparators(homeFolder)}/.config` : '';
}

export function dataLocations(
  dataFolder: string,
  os = runningOs(),
  env = process.env,
  home?: string,
): DataLocations {
  const data = withoutTrailingSeparators(dataFolder);
  const inData = (name: string) => `${data}${isWindows(os) ? '\\' : '/'}${name}`;
  const configHome = isLinux(os) ? xdgConfigHome(env, home) : '';
  return {
    data,
    settings: inData('settings.json'),
    log: inData('dorvane.log'),
    memory: inData('memory'),
    jobs: inData('jobs'),
    runs: inData('agent-runs'),
    configHome,
    xdg: !isLinux(os) || (configHome !== '' && data.startsWith(`${configHome}/`)),
  };
}

export function autostartPath(configHome: string): string {
  return `${withoutTrailingSeparators(configHome)}/autostart/dorvane.desktop`;
}

/** The desktop entry that starts Dorvane with a Linux session. */
export function autostartEntry(executable: string, background: boolean): string {
  // A desktop entry is unescaped twice: once as a string, and once as a quoted argument.
  const quoted = executable.replaceAll('\\', '\\\\\\\\').replace(/["`$]/g, '\\$&').replaceAll('%', '%%');
  const lines = [
    '[Desktop Entry]',
    'Type=Application',
    'Name=Dorvane',
    'Comment=Hold a key, speak, and finished text lands in any program',
    `Exec="${quoted}"${background ? ' --background' : ''}`,
    'Icon=dorvane',
    'Terminal=false',
    'X-GNOME-Autostart-enabled=true',
  ];
  return `${lines.join('\n')}\n`;
}
