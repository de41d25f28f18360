// Electron's package comes without its binary, and downloads it on first use.
import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { DAY_MS, MINUTE_MS } from '../../src/shared/basics/time.ts';
import { ROOT } from './configs.ts';

const PACKAGE = path.join(ROOT, 'node_modules/electron');
const FAILURE_NOTE = path.join(ROOT, '.cache/electron-download-failed');
const DOWNLOAD_TIMEOUT_MS = 5 * MINUTE_MS;

function installedBinary(): string | undefined {
  const pointer = path.join(PACKAGE, 'path.txt');
  if (!existsSync(pointer)) return undefined;
  const binary = path.join(PACKAGE, 'dist', readFileSync(pointer, 'utf8').trim());
  return existsSync(binary) ? binary : undefined;
}

function failedLately(): boolean {
  return Date.now() - (statSync(FAILURE_NOTE, { throwIfNoEntry: false })?.mtimeMs ?? 0) < DAY_MS;
}

/** The binary's path, or undefined where it cannot be had or cannot run. */
export function findElectron(): string | undefined {
  const hasOtherHost = process.platform === 'linux' && process.env.DORVANE_HOST !== 'electron';
  // Electron needs a display, and its sandbox refuses root.
  const cannotRun = !(process.env.DISPLAY || process.env.WAYLAND_DISPLAY) || process.getuid?.() === 0;
  if (hasOtherHost && cannotRun) return undefined;
  if (installedBinary() || (hasOtherHost && failedLately())) return installedBinary();

  console.log('Downloading Electron…');
  const { error, stderr } = spawnSync(process.execPath, [path.join(PACKAGE, 'install.js')], {
    stdio: ['ignore', 'ignore', 'pipe'],
    encoding: 'utf8',
    timeout: DOWNLOAD_TIMEOUT_MS,
  });
  if (installedBinary()) return installedBinary();
  const reason = error?.message ?? stderr.trim().split('\n')[0];
  console.error(`Electron's binary could not be downloaded: ${reason}`);
  mkdirSync(path.dirname(FAILURE_NOTE), { recursive: true });
  writeFileSync(FAILURE_NOTE, '');
  if (hasOtherHost) console.log("Electron cannot be had here, so the system's Chromium shows the windows.");
  return undefined;
}
