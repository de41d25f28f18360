// Where the browsers are installed on Windows, and what their programs are called on Linux.
import type { BrowserId } from './browsers.ts';

/** The folders that programs are installed in. */
export interface InstallRoots {
  /** The user's own. */
  local?: string;
  programs?: string;
  programsX86?: string;
}

type Places = readonly (readonly [program: string, ...roots: (keyof InstallRoots)[]])[];

const PLACES: Readonly<Record<BrowserId, Places>> = {
  chrome: [[String.raw`Google\Chrome\Application\chrome.exe`, 'programs', 'programsX86', 'local']],
  msedge: [[String.raw`Microsoft\Edge\Application\msedge.exe`, 'programsX86', 'programs', 'local']],
  brave: [
    [String.raw`BraveSoftware\Brave-Browser\Application\brave.exe`, 'programs', 'programsX86', 'local'],
  ],
  opera: [
    [String.raw`Programs\Opera\opera.exe`, 'local'],
    [String.raw`Programs\Opera GX\opera.exe`, 'local'],
    [String.raw`Opera\opera.exe`, 'programs'],
  ],
  vivaldi: [[String.raw`Vivaldi\Application\vivaldi.exe`, 'local', 'programs']],
  chromium: [[String.raw`Chromium\Application\chrome.exe`, 'local', 'programs']],
};

export const LINUX_PROGRAMS: Readonly<Record<BrowserId, readonly string[]>> = {
  chrome: ['google-chrome', 'google-chrome-stable'],
  msedge: ['microsoft-edge', 'microsoft-edge-stable'],
  brave: ['brave-browser', 'brave'],
  opera: ['opera'],
  vivaldi: ['vivaldi', 'vivaldi-stable'],
  chromium: ['chromium', 'chromium-browser'],
};

/** Where the browser's program may be, the likeliest place first. */
export function programPaths(browser: BrowserId, roots: InstallRoots): string[] {
  return PLACES[browser].flatMap(([program, ...names]) =>
    names.flatMap((name) => {
      const root = roots[name]?.replace(/[\\/]+$/, '');
      return root ? [`${root}\\${program}`] : [];
    }),
  );
}
