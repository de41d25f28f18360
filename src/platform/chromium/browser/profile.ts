// Chromium's own folder, which holds the pages' local storage and the microphones' ids.
import { mkdir, readFile, readlink, rm, writeFile } from 'node:fs/promises';
import { connect } from 'node:net';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { asRecord, parseJson } from '../../../shared/basics/records.ts';
import { sleep } from '../../../shared/basics/time.ts';

const LEFTOVERS = ['SingletonLock', 'SingletonSocket', 'SingletonCookie', 'DevToolsActivePort'];
const EXIT_POLL_MS = 50;
const EXIT_TRIES = 200;

async function isRunningIn(profile: string): Promise<boolean> {
  const pid = (await readlink(path.join(profile, 'SingletonLock')).catch(() => '')).split('-').at(-1);
  return !!pid && (await readFile(`/proc/${pid}/cmdline`, 'utf8').catch(() => '')).includes(profile);
}

async function setPreferences(file: string): Promise<void> {
  const stored = asRecord(parseJson(await readFile(file, 'utf8').catch(() => '')));
  const preferences = {
    ...stored,
    // The window manager draws the frame, so a window that it does not manage has none. Places are ours to keep.
    browser: { ...asRecord(stored.browser), custom_chrome_frame: false, app_window_placement: {} },
    credentials_enable_service: false,
    autofill: { profile_enabled: false, credit_card_enabled: false },
    translate: { enabled: false },
  };
  await mkdir(path.dirname(file), { recursive: true, mode: 0o700 });
  await writeFile(file, JSON.stringify(preferences));
}

export async function prepareProfile(profile: string): Promise<void> {
  // After a kill or a relaunch, the last run's Chromium may still be on its way out.
  for (let tries = 0; tries < EXIT_TRIES && (await isRunningIn(profile)); tries++) await sleep(EXIT_POLL_MS);
  await Promise.all(LEFTOVERS.map((name) => rm(path.join(profile, name), { force: true })));
  await setPreferences(path.join(profile, 'Default', 'Preferences'));
}

/**
 * Only its command line makes Chromium open a window without tabs and address bar. This hands the running browser
 * such a line as a second Chromium would, without the half second that it takes to start one.
 */
export async function openAppWindow(profile: string, url: string): Promise<void> {
  const socket = connect(await readlink(path.join(profile, 'SingletonSocket')));
  socket.end(['START', profile, 'chromium', '--test-type', `--app=${url}`].join('\0'));
  if ((await text(socket)) !== 'ACK') throw new Error('Chromium would not open a window.');
}
