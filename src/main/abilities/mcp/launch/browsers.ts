// The Chromium browsers of this computer: where they are, which one the DevTools server drives, and starting one.
import { statSync } from 'node:fs';
import { findChromium, localChromiumFlags } from '../../../../platform/installed-chromium.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { type BrowserId, isBrowserId } from '../../../../shared/browser/browsers.ts';
import { programPaths } from '../../../../shared/browser/install-places.ts';
import { launchableAddress } from '../../../../shared/browser/launchable-address.ts';
import { logger } from '../../../core/log/logger.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { startDetached } from '../../../core/process/run-program.ts';

const log = logger('browser');

export const NO_BROWSER_REASON =
  'neither Google Chrome nor Microsoft Edge nor Brave is installed on this PC, so Dorvane has no browser it can open in the background';

const NAMES: Record<BrowserId, string> = {
  chrome: 'Google Chrome',
  msedge: 'Microsoft Edge',
  brave: 'Brave',
  opera: 'Opera',
  vivaldi: 'Vivaldi',
  chromium: 'Chromium',
};

/** Those that the DevTools server can drive. Opera is not among them. */
const DEVTOOLS_ORDER: readonly BrowserId[] = ['chrome', 'msedge', 'brave', 'vivaldi', 'chromium'];

/** On Windows, the likeliest first. */
export function browserExePaths(browser: BrowserId, environment: NodeJS.ProcessEnv = process.env): string[] {
  return programPaths(browser, {
    local: environment.LOCALAPPDATA,
    programs: environment.ProgramFiles ?? String.raw`C:\Program Files`,
    programsX86: environment['ProgramFiles(x86)'] ?? String.raw`C:\Program Files (x86)`,
  });
}

export function isFile(file: string): boolean {
  return orElse(() => statSync(file).isFile(), false);
}

function findBrowserExe(browser: BrowserId, environment?: NodeJS.ProcessEnv): string | null {
  return browserExePaths(browser, environment).find(isFile) ?? null;
}

let preferred: BrowserId | null = null;

export function setPreferredAgentBrowser(browser: unknown): void {
  preferred = isBrowserId(browser) ? browser : null;
}

/** "chrome" is Google Chrome, which the DevTools server finds by itself. */
export type BrowserChoice =
  | { kind: 'chrome' }
  | { kind: 'other'; path: string; name: string }
  | { kind: 'none' };

/** The browser of its own that the DevTools server starts. */
export function chooseBrowser(environment?: NodeJS.ProcessEnv): BrowserChoice {
  if (!isWindows()) {
    const installed = orElse(findChromium, null);
    return installed ? { kind: 'other', path: installed, name: NAMES.chromium } : { kind: 'chrome' };
  }
  const first = DEVTOOLS_ORDER.filter((browser) => browser === preferred);
  for (const browser of new Set([...first, ...DEVTOOLS_ORDER])) {
    const program = findBrowserExe(browser, environment);
    if (!program) continue;
    return browser === 'chrome' ? { kind: 'chrome' } : { kind: 'other', path: program, name: NAMES[browser] };
  }
  return { kind: 'none' };
}

/** The choice as arguments of the DevTools server; null when there is no browser. */
export function browserArgs(choice: BrowserChoice): string[] | null {
  if (choice.kind === 'none') return null;
  const flags = isWindows() ? [] : localChromiumFlags().map((flag) => `--chromeArg=${flag}`);
  return choice.kind === 'other' ? [`--executablePath=${choice.path}`, ...flags] : flags;
}

/** Starts an installed browser at an address. False when another way must be tried. */
export async function launchBrowserAt(browser: unknown, address: string): Promise<boolean> {
  const program = isBrowserId(browser) && launchableAddress(address) && findBrowserExe(browser);
  if (!program) return false;
  try {
    await startDetached(program, [address.trim()], { visible: true });
    return true;
  } catch (error) {
    log.warn(`could not start ${program}:`, error);
    return false;
  }
}
