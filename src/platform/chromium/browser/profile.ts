// Chromium's own folder, which holds the pages' local storage and the microphones' ids.
import { mkdirSync, readFileSync, readlinkSync, rmSync, writeFileSync } from 'node:fs';
import { readlink } from 'node:fs/promises';
import { connect } from 'node:net';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { orElse } from '../../../shared/basics/attempt.ts';
import { asRecord, parseJson } from '../../../shared/basics/records.ts';
import { sleep } from '../../../shared/basics/time.ts';

const LEFTOVERS = ['SingletonLock', 'SingletonSocket', 'SingletonCookie', 'DevToolsActivePort'];
const EXIT_POLL_MS = 50;
const EXIT_TRIES = 200;

const textOf = (file: string) => orElse(() => readFileSync(file, 'utf8'), '');

function isRunningIn(profile: string): boolean {
  const pid = orElse(() => readlinkSync(path.join(profile, 'SingletonLock')), '')
    .split('-')
    .at(-1);
  return !!pid && textOf(`/proc/${pid}/cmdline`).includes(profile);
}

function setPreferences(file: string): void {
  const stored = asRecord(parseJson(textOf(file)));
  const preferences = {
    ...stored,
    // The window manager draws the frame, so a window that it does not manage has none. Places are ours to keep.
    browser: { ...asRecord(stored.browser), custom_chrome_frame: false, app_window_placement: {} },
    credentials_enable_service: false,
    autofill: { profile_enabled: false, credit_card_enabled: false },
    translate: { enabled: false },
  };
  mkdirSync(path.dirname(file), { recursive: true, mode: 0o700 });
  writeFileSync(file, JSON.stringify(preferences));
}

/** In one go unless it has to wait: at the start, each step's answer would queue behind much else. */
export async function prepareProfile(profile: string): Promise<void> {
  // After a kill or a relaunch, the last run's Chromium may still be on its way out.
  for (let tries = 0; tries < EXIT_TRIES && isRunningIn(profile); tries++) await sleep(EXIT_POLL_MS);
  for (const name of LEFTOVERS) rmSync(path.join(profile, name), { force: true });
  setPreferences(path.join(profile, 'Default', 'Preferences'));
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
