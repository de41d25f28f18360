// The Chromium browsers of this computer: where they are, which one the DevTools server drives, and starting one.
import { statSync } from 'node:fs';
import path from 'node:path';
import { findChromium, localChromiumFlags } from '../../../../platform/installed-chromium.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { type BrowserId, isBrowserId } from '../../../../shared/browser/browsers.ts';
import { launchableAddress } from '../../../../shared/browser/launchable-address.ts';
import { logger } from '../../../core/log/logger.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { startDetached } from '../../../core/process/run-program.ts';

const log = logger('browser');

export const NO_BROWSER_REASON =
  'neither Google Chrome nor Microsoft Edge nor Brave is installed on this PC, so Dorvane has no browser it can open in the background';

type Root = 'ProgramFiles' | 'ProgramFiles(x86)' | 'LOCALAPPDATA';

const ROOT_DEFAULTS: Record<Root, string> = {
  ProgramFiles: String.raw`C:\Program Files`,
  'ProgramFiles(x86)': String.raw`C:\Program Files (x86)`,
  LOCALAPPDATA: '',
};

interface BrowserProgram {
  name: string;
  /** Each a root, and the way from there. */
  places: readonly (readonly [Root, string])[];
}

const under = (program: string, ...roots: Root[]) => roots.map((root) => [root, program] as const);

const PROGRAMS: Record<BrowserId, BrowserProgram> = {
  chrome: {
    name: 'Google Chrome',
    places: under(
      String.raw`Google\Chrome\Application\chrome.exe`,
      'ProgramFiles',
      'ProgramFiles(x86)',
      'LOCALAPPDATA',
    ),
  },
  msedge: {
    name: 'Microsoft Edge',
    places: under(
      String.raw`Microsoft\Edge\Application\msedge.exe`,
      'ProgramFiles(x86)',
      'ProgramFiles',
      'LOCALAPPDATA',
    ),
  },
  brave: {
    name: 'Brave',
    places: under(
      String.raw`BraveSoftware\Brave-Browser\Application\brave.exe`,
      'ProgramFiles',
      'ProgramFiles(x86)',
      'LOCALAPPDATA',
    ),
  },
  vivaldi: {
    name: 'Vivaldi',
    places: under(String.raw`Vivaldi\Application\vivaldi.exe`, 'LOCALAPPDATA', 'ProgramFiles'),
  },
  opera: {
    name: 'Opera',
    places: [
      ['LOCALAPPDATA', String.raw`Programs\Opera\opera.exe`],
      ['LOCALAPPDATA', String.raw`Programs\Opera GX\opera.exe`],
      ['ProgramFiles', String.raw`Opera\opera.exe`],
    ],
  },
  chromium: {
    name: 'Chromium',
    places: under(String.raw`Chromium\Application\chrome.exe`, 'LOCALAPPDATA', 'ProgramFiles'),
  },
};

/** Those that the DevTools server can drive. Opera is not among them. */
const DEVTOOLS_ORDER: readonly BrowserId[] = ['chrome', 'msedge', 'brave', 'vivaldi', 'chromium'];

/** Where a browser's program may be on Windows, the likeliest first. */
export function browserExePaths(browser: BrowserId, environment: NodeJS.ProcessEnv = process.env): string[] {
  return PROGRAMS[browser].places.flatMap(([root, program]) => {
    const folder = environment[root] ?? ROOT_DEFAULTS[root];
    return folder ? [path.win32.join(folder, program)] : [];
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
    return installed ? { kind: 'other', path: installed, name: PROGRAMS.chromium.name } : { kind: 'chrome' };
  }
  const first = DEVTOOLS_ORDER.filter((browser) => browser === preferred);
  for (const browser of new Set([...first, ...DEVTOOLS_ORDER])) {
    const program = findBrowserExe(browser, environment);
    if (!program) continue;
    return browser === 'chrome'
      ? { kind: 'chrome' }
      : { kind: 'other', path: program, name: PROGRAMS[browser].name };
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
