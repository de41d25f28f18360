// How the windows' Chromium is started.
import { localChromiumFlags } from '../../installed-chromium.ts';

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
  // Shows no bubble with a link's address under the pointer.
  '--force-app-mode',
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
  // With the screen comes what the computer plays.
  '--enable-features=PulseaudioLoopbackForScreenShare',
  '--system-audio-capture-default_checked',
  '--force-device-scale-factor=1',
];

export function chromiumFlags(profile: string, headless: boolean, more: readonly string[] = []): string[] {
  return [
    ...FLAGS,
    ...more,
    `--user-data-dir=${profile}`,
    headless ? '--headless' : '--ozone-platform=x11',
    ...localChromiumFlags(),
  ];
}
