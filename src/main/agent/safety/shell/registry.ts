// Which keys of Windows' registry a line may show. Some programs, and Windows itself, leave passwords there.
import { environmentHoldsSecrets } from './environment.ts';

const HIVES: Readonly<Record<string, string>> = {
  hkey_local_machine: 'hklm',
  hkey_current_user: 'hkcu',
};
const PASSWORDS = [
  String.raw`hklm\sam`,
  String.raw`hklm\security`,
  // Signing in without a password keeps it here.
  String.raw`hklm\software\microsoft\windows nt\currentversion\winlogon`,
  // PuTTY, WinSCP and VNC
  String.raw`hkcu\software\simontatham`,
  String.raw`hkcu\software\martin prikryl`,
  ...['orl', 'realvnc', 'tightvnc'].flatMap((name) => [`hkcu\\software\\${name}`, `hklm\\software\\${name}`]),
];
const VARIABLES = [
  String.raw`hkcu\environment`,
  String.raw`hklm\system\currentcontrolset\control\session manager\environment`,
];

/** PowerShell's whole name for where the keys are. */
const PROVIDER = /^(?:microsoft\.powershell\.core\\)?registry::/i;
/** A key, written for PowerShell or for `reg`. */
const KEY = /^(?:hk(?:lm|cu|u|cr|cc)|hkey_\w+)(?::|\\|$)/i;

export function isRegistryKey(text: string): boolean {
  return KEY.test(text.replace(PROVIDER, ''));
}

function partsOf(text: string): string[] {
  const [hive = '', ...parts] = text
    .replace(PROVIDER, '')
    .toLowerCase()
    .split(/[:\\/]+/)
    .filter((part) => part && part !== 'wow6432node');
  // Every signed-in user lies below hkey_users, the person too.
  const isUser = /^(?:hku|hkey_users)$/.test(hive) && parts[0]?.startsWith('s-');
  return isUser ? ['hkcu', ...parts.slice(1)] : [HIVES[hive] ?? hive, ...parts];
}

/** `levels`: how far below the key it shows what is in others. */
export function mayShowKey(text: string, levels: number): boolean {
  const asked = partsOf(text);
  // It leads on from where it seems to go.
  if (asked.some((part) => /^\.+$/.test(part))) return false;
  const wild = asked.findIndex((part) => /[*?[]/.test(part));
  const key = wild < 0 ? asked : asked.slice(0, wild);
  const reach = wild < 0 ? levels : Infinity;
  const kept = [...PASSWORDS, ...(environmentHoldsSecrets() ? VARIABLES : [])];
  return !kept.some((secret) => {
    const parts = secret.split('\\');
    const shared = Math.min(parts.length, key.length);
    const isOneWay = parts.slice(0, shared).every((part, at) => part === key[at]);
    return isOneWay && parts.length - key.length <= reach;
  });
}
