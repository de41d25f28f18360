// Reads a machine's facts from its environment, and words them for the agent and for the log. All pure.
import type { DisplayServer, LinuxTools, MachineFacts } from '../../../shared/machine/facts.ts';
import { isLinux, isWindows, osName } from './os.ts';

export interface AgentShell {
  /** For the process runner; true is the system's own. */
  shell: string | true;
  name: string;
}

export interface WaylandLimits {
  /** Global shortcuts only reach X11 windows. */
  shortcuts: true;
  paste: 'ydotool' | 'xwayland-only';
  suggest: '' | 'ydotool';
}

/** By prefix; the first match wins. */
const DESKTOPS: readonly [prefix: string, name: string][] = [
  ['kde', 'KDE Plasma'],
  ['plasma', 'KDE Plasma'],
  ['x-cinnamon', 'Cinnamon'],
  ['cinnamon', 'Cinnamon'],
  ['xfce', 'Xfce'],
  ['mate', 'MATE'],
  ['lxqt', 'LXQt'],
  ['lxde', 'LXDE'],
  ['budgie', 'Budgie'],
  ['pantheon', 'Pantheon'],
  ['unity', 'Unity'],
  ['cosmic', 'COSMIC'],
  ['hyprland', 'Hyprland'],
  ['sway', 'Sway'],
  ['deepin', 'Deepin'],
  ['dde', 'Deepin'],
  ['gnome', 'GNOME'],
];

const DESKTOP_VARIABLES = ['XDG_CURRENT_DESKTOP', 'XDG_SESSION_DESKTOP', 'DESKTOP_SESSION', 'GDMSESSION'];

/** An unknown desktop's name goes into the agent's prompt, so it must look like a name. */
const PLAIN_NAME = /^[A-Za-z][\w .-]{0,29}$/;

const SESSION_NAMES: Record<DisplayServer, string> = {
  wayland: 'Wayland session',
  x11: 'X11 session',
  unknown: '',
};

function displayServerOf(env = process.env): DisplayServer {
  const stated = env.XDG_SESSION_TYPE?.trim().toLowerCase();
  if (stated === 'wayland' || stated === 'x11') return stated;
  if (env.WAYLAND_DISPLAY) return 'wayland';
  return env.DISPLAY ? 'x11' : 'unknown';
}

export function desktopOf(env = process.env): string {
  const tokensOf = (variable: string) => (env[variable] ?? '').split(':').map((token) => token.trim());
  for (const token of DESKTOP_VARIABLES.flatMap(tokensOf)) {
    const known = DESKTOPS.find(([prefix]) => token.toLowerCase().startsWith(prefix));
    if (known) return known[1];
  }
  if (env.KDE_FULL_SESSION) return 'KDE Plasma';
  if (env.GNOME_DESKTOP_SESSION_ID) return 'GNOME';
  const [stated = ''] = tokensOf('XDG_CURRENT_DESKTOP');
  return PLAIN_NAME.test(stated) ? stated : '';
}

export function agentShell(os: string, hasBash: boolean): AgentShell {
  if (isWindows(os)) return { shell: true, name: 'cmd.exe' };
  return hasBash ? { shell: '/bin/bash', name: 'bash' } : { shell: '/bin/sh', name: 'sh' };
}

export function machineFacts(
  os: string,
  env: NodeJS.ProcessEnv,
  tools: LinuxTools,
  hasBash: boolean,
): MachineFacts {
  const common = { os, osName: osName(os), shell: agentShell(os, hasBash).name };
  if (!isLinux(os)) return { ...common, displayServer: 'unknown', desktop: '', tools: {} };
  return { ...common, displayServer: displayServerOf(env), desktop: desktopOf(env), tools: { ...tools } };
}

/** Null anywhere but in a Linux Wayland session. */
export function waylandLimits({ os, displayServer, tools }: MachineFacts): WaylandLimits | null {
  if (!isLinux(os) || displayServer !== 'wayland') return null;
  return tools.ydotool
    ? { shortcuts: true, paste: 'ydotool', suggest: '' }
    : { shortcuts: true, paste: 'xwayland-only', suggest: 'ydotool' };
}

/** What the agent is told about the computer that it works on. */
export function machineLine(facts: MachineFacts): string {
  if (!isLinux(facts.os)) {
    const ownScripts = isWindows(facts.os)
      ? String.raw`, where a script of the folder is started as .\build.bat`
      : '';
    return `This computer runs ${facts.osName}; shell.run uses ${facts.shell}${ownScripts}.`;
  }
  const details = [facts.desktop && `${facts.desktop} desktop`, SESSION_NAMES[facts.displayServer]]
    .filter(Boolean)
    .join(', ');
  const sentences = [`This computer runs Linux${details && ` (${details})`}; shell.run uses ${facts.shell}.`];
  if (waylandLimits(facts)) {
    sentences.push(
      'On Wayland, clicks and keystrokes outside the browser may not reach other apps, so do the work in the browser wherever you can.',
    );
  }
  return sentences.join(' ');
}

/** The start-up line of the log, with its tag. */
export function machineLogLine(facts: MachineFacts): string {
  if (!isLinux(facts.os)) return `[platform] ${facts.osName}; shell.run uses ${facts.shell}`;
  const helpers = Object.entries(facts.tools)
    .filter(([, found]) => found)
    .map(([name]) => name);
  const line = `[platform] Linux — ${facts.desktop || 'unknown desktop'}, ${facts.displayServer}; shell.run uses ${facts.shell}; helpers: ${helpers.join(', ') || 'none'}`;
  const limits = waylandLimits(facts);
  if (!limits) return line;
  const pasting =
    limits.paste === 'ydotool' ? 'goes through ydotool' : 'only reaches X11 apps (install ydotool)';
  return `${line}. Wayland: global shortcuts only reach X11 windows; pasting ${pasting}`;
}
