// Opening, revealing and trashing through the desktop's own tools.
import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { access } from 'node:fs/promises';
import path from 'node:path';
import { promisify } from 'node:util';
import { within } from '../../../shared/basics/time.ts';
import type { Shell } from '../../shell.ts';

/** On some desktops xdg-open lives as long as what it opened. One that has not failed by now has succeeded. */
const REFUSAL_WAIT_MS = 3000;
/** Without a display it looks for a browser in vain, which takes a busy computer a while, and nothing stays open. */
const REFUSAL_WAIT_WITHOUT_DISPLAY_MS = 30_000;

async function open(target: string): Promise<void> {
  const opener = spawn('xdg-open', [target], { detached: true, stdio: 'ignore' });
  opener.unref();
  const hasDisplay = process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
  const waitMs = hasDisplay ? REFUSAL_WAIT_MS : REFUSAL_WAIT_WITHOUT_DISPLAY_MS;
  const [code] = await within(waitMs, once(opener, 'exit'), [0]);
  if (code !== 0) throw new Error('The desktop has no program that opens it.');
}

/** Absolute, so that no name is taken for an option or an address. */
async function existing(file: string): Promise<string> {
  await access(file);
  return path.resolve(file);
}

export const xdgShell: Shell = {
  async openExternal(url) {
    if (!URL.canParse(url)) throw new Error('That is not an address.');
    await open(url);
  },
  openPath: async (file) => open(await existing(file)),
  showInFolder: async (file) => open(path.dirname(await existing(file))),
  async trash(file) {
    await promisify(execFile)('gio', ['trash', await existing(file)]);
  },
};
