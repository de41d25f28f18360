// Tells a Microsoft Store (MSIX) package from other installs, and gives the facts that follow from it.
import { platform } from '../../../platform/current.ts';

export const STARTUP_TASK_ID = 'DorvaneStartup';
export const STORE_APP_ID = 'Dorvane';
export const STORE_PROTOCOL = 'dorvane';

export interface StoreProbe {
  os: string;
  /** What the runtime itself reports. */
  windowsStore: boolean;
  exe: string;
  /** `DORVANE_STORE_MODE`: "1" and "0" overrule the rest. */
  storeMode: string | undefined;
}

const PACKAGE_FOLDER = /[\\/]WindowsApps[\\/]([^\\/]+)[\\/]/i;

function runningProbe(): StoreProbe {
  const { os, paths } = platform().app;
  const windowsStore = Reflect.get(process, 'windowsStore') === true;
  return { os, windowsStore, exe: paths.exe, storeMode: process.env.DORVANE_STORE_MODE };
}

export function isStorePackage(probe = runningProbe()): boolean {
  if (probe.os !== 'win32' || probe.storeMode === '0') return false;
  return probe.storeMode === '1' || probe.windowsStore || PACKAGE_FOLDER.test(probe.exe);
}

export function packageFullNameFrom(exe: string): string | null {
  return PACKAGE_FOLDER.exec(exe)?.[1] ?? null;
}

/** A full name is name_version_architecture_resource_publisher; the family keeps the first and the last. */
export function packageFamilyName(fullName: string | null): string | null {
  const parts = fullName?.split('_') ?? [];
  const [name, publisher] = [parts.at(0), parts.at(-1)];
  return parts.length >= 5 && name && publisher ? `${name}_${publisher}` : null;
}

export function selfUpdates(): boolean {
  return !isStorePackage();
}

/** Windows gives a package its identity, and another one would part it from its taskbar entry. */
export function setsOwnAppUserModelId(): boolean {
  return !isStorePackage();
}

export type LoginItemRoute = 'startup-task' | 'run-key' | 'xdg-autostart' | 'login-items';

export function loginItemRoute(): LoginItemRoute {
  const { os } = platform().app;
  if (os === 'win32') return isStorePackage() ? 'startup-task' : 'run-key';
  return os === 'linux' ? 'xdg-autostart' : 'login-items';
}

export function protocolRoute(
  os: string,
  isStore: boolean,
  packaged: boolean,
): 'manifest' | 'registry' | 'none' {
  if (os === 'win32') return isStore ? 'manifest' : 'registry';
  return packaged ? 'registry' : 'none';
}

export interface AppDataFolders {
  appData?: string | null;
  localAppData?: string | null;
  familyName?: string | null;
}

const TRAILING_SEPARATORS = /[\\/]+$/;

/** What follows `folder` in `path`, or null when the path is neither that folder nor under it. */
function restUnder(path: string, folder: string): string | null {
  const plain = (text: string) => text.replaceAll('/', '\\').toLowerCase();
  const base = folder.replace(TRAILING_SEPARATORS, '');
  const isUnder = base !== '' && `${plain(path)}\\`.startsWith(`${plain(base)}\\`);
  return isUnder ? path.slice(base.length).replace(/^[\\/]+/, '') : null;
}

/** Where a package really keeps a file that it believes to be under AppData. Other programs need this path. */
export function redirectedAppDataPath(
  path: string,
  { appData, localAppData, familyName }: AppDataFolders,
): string | null {
  if (!familyName || !localAppData) return null;
  const cache = `${localAppData.replace(TRAILING_SEPARATORS, '')}\\Packages\\${familyName}\\LocalCache`;
  const within = (area: string, rest: string) => [cache, area, rest].filter(Boolean).join('\\');

  const roaming = restUnder(path, appData ?? '');
  if (roaming !== null) return within('Roaming', roaming);
  const local = restUnder(path, localAppData);
  return local === null || /^Packages[\\/]/i.test(local) ? null : within('Local', local);
}
