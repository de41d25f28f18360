// A folder of files that lasts for one test.
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { onTestFinished } from 'vitest';

/** `emptyFiles` and the keys of `contents` are paths from the folder, which is returned. */
export function makeProject(emptyFiles: readonly string[], contents: Record<string, string> = {}): string {
  const root = fs.mkdtempSync(path.join(os.tmpdir(), 'dorvane-project-'));
  onTestFinished(() => fs.rmSync(root, { recursive: true, force: true }));
  for (const file of [...emptyFiles, ...Object.keys(contents)]) {
    fs.mkdirSync(path.dirname(path.join(root, file)), { recursive: true });
    fs.writeFileSync(path.join(root, file), contents[file] ?? '');
  }
  return root;
}
