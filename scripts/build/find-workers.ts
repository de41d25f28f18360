// Every `<name>.worker.ts` is a worker's entry file, found by that name alone.
import { globSync } from 'node:fs';
import path from 'node:path';

const ROOT = path.resolve(import.meta.dirname, '../..');

/** Worker name to the absolute path of its source. */
export function findWorkers(): Record<string, string> {
  const files = globSync(['src/main/**/*.worker.ts', 'server/*.worker.ts'], { cwd: ROOT });
  return Object.fromEntries(files.map((file) => [path.basename(file, '.worker.ts'), path.join(ROOT, file)]));
}
