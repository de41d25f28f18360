// Which Chromium is started, and how.
import { accessSync, constants } from 'node:fs';
import path from 'node:path';

const PROGRAM_NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

const DISABLED_FEATURES = [
  'Translate',
  'MediaRouter',
  'OptimizationHints',
  'AutofillServerCommunication',
  'NetworkTimeServiceQuerying',
  'HardwareMediaKeyHandling',
  'BackForwardCache',
  // One page's crash must not take the other windows along.
  'ProcessPerSiteUpToMainFrameThreshold',
  // These keep whole renderers ready for an address bar that our windows do not have.
  'PreloadTopChromeWebUI',
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
];

/** What a page of the studio plays is for the program, never for the user's ears. */
export const STUDIO_FLAGS = ['--mute-audio'];

const FLAGS = [
  // Controlled over a pipe that only we hold. Chromium exits when it closes, however we ended.
  '--remote-debugging-pipe',
  // Runs without a window, and without bars that warn of these flags.
  '--no-startup-window',
  '--keep-alive-for-test',
  '--test-type',
  // It is a page engine here, not somebody's browser: it calls nobody and asks nothing.
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-component-extensions-with-background-pages',
  '--disable-default-apps',
  '--disable-extensions',
  '--disable-sync',
  '--disable-breakpad',
  '--disable-domain-reliability',
  '--disable-hang-monitor',
  '--hide-crash-restore-bubble',
  '--password-store=basic',
  '--no-proxy-server',
  `--disable-features=${DISABLED_FEATURES.join()}`,
  // Hidden pages record and play, so they are never slowed down.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  '--autoplay-policy=no-user-gesture-required',
  // A page records the screen only when the program has told it to; Chromium is not to ask again.
  '--auto-select-screen-capture-source',
  '--force-device-scale-factor=1',
];

function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** The path of the Chromium to use. Throws, saying what to do, when there is none. */
export function findChromium(): string {
  const chosen = process.env.DORVANE_CHROMIUM;
  const folders = (process.env.PATH ?? '').split(path.delimiter).filter(Boolean);
  const placesOf = (name: string) =>
    name.includes(path.sep) ? [name] : folders.map((folder) => path.join(folder, name));
  const found = (chosen ? [chosen] : PROGRAM_NAMES).flatMap(placesOf).find(isExecutable);
  if (found) return found;
  throw new Error(
    chosen
      ? `DORVANE_CHROMIUM names "${chosen}", which cannot be run.`
      : 'Chromium was not found. Install it, or set DORVANE_CHROMIUM to its path.',
  );
}

export function chromiumFlags(profile: string, headless: boolean, more: readonly string[] = []): string[] {
  // Split only before a flag, so that a value may hold blanks.
  const extra = (process.env.DORVANE_CHROMIUM_ARGS ?? '')
    .trim()
    .split(/\s+(?=--)/)
    .filter(Boolean);
  return [
    ...FLAGS,
    ...more,
    `--user-data-dir=${profile}`,
    headless ? '--headless' : '--ozone-platform=x11',
    // Chromium refuses to run its sandbox as root.
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    ...extra,
  ];
}
