// Keeps the program's code as V8 has compiled it, so that a start need not compile it again.
import fs from 'node:fs';
import module from 'node:module';
import path from 'node:path';
import type { AppPaths } from '../../../platform/app.ts';
import { DAY_MS } from '../../../shared/basics/time.ts';

/** Whoever can write here can have code run, so the file guard knows this folder. */
const FOLDER = 'compiled';
/** Each version leaves its own. What is still in use goes with it, and is compiled once more. */
const KEPT_MS = 30 * DAY_MS;

/** For all that is loaded from now on. */
export function startFromCompiled({ userData }: Pick<AppPaths, 'userData'>): void {
  module.enableCompileCache(path.join(userData, FOLDER));
}

/** Once the start is over, when the functions that it needed are compiled as well. Holds the event loop meanwhile. */
export function keepCompiled({ userData }: Pick<AppPaths, 'userData'>): void {
  if (!module.getCompileCacheDir()) return;
  const folder = path.join(userData, FOLDER);
  for (const name of fs.readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
    const file = path.join(folder, name);
    const facts = fs.statSync(file);
    if (facts.isFile() && Date.now() - facts.mtimeMs > KEPT_MS) fs.rmSync(file);
  }
  module.flushCompileCache();
}
