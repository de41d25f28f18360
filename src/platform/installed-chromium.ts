// The Chromium that is installed on this computer, and the flags that it is always given.
import { accessSync, constants } from 'node:fs';
import path from 'node:path';

const PROGRAM_NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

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

/** What this computer needs, and what `DORVANE_CHROMIUM_ARGS` adds. */
export function localChromiumFlags(): string[] {
  // Split only before a flag, so that a value may hold blanks.
  const extra = (process.env.DORVANE_CHROMIUM_ARGS ?? '')
    .trim()
    .split(/\s+(?=--)/)
    .filter(Boolean);
  // Chromium refuses to run its sandbox as root.
  return [...(process.getuid?.() === 0 ? ['--no-sandbox'] : []), ...extra];
}
