// Keeps tests from the coding tools of this machine. Dorvane runs every one that it finds, and has it update itself.
import { existsSync, mkdirSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { CODING_TOOLS } from '../../../src/main/abilities/coding/catalogue/coding-tools.ts';
import { lazy } from '../../../src/shared/basics/lazy.ts';

/** Puts a program that only fails under the name of each coding tool, which then counts as not installed. */
export function writeBrokenCodingTools(folder: string): void {
  mkdirSync(folder, { recursive: true });
  const onWindows = process.platform === 'win32';
  for (const name of CODING_TOOLS.flatMap(({ commands }) => commands)) {
    const file = path.join(folder, onWindows ? `${name}.cmd` : name);
    if (existsSync(file)) continue;
    const unfinished = `${file}.${process.pid}`;
    writeFileSync(unfinished, onWindows ? '@exit /b 1\r\n' : '#!/bin/sh\nexit 1\n', { mode: 0o755 });
    renameSync(unfinished, file);
  }
}

const brokenTools = lazy(() => {
  const folder = path.join(import.meta.dirname, '../../../.cache/broken-coding-tools');
  writeBrokenCodingTools(folder);
  return folder;
});

/** For this whole process. `standInProgram` puts a tool of the test's own before them. */
export function hideCodingTools(): void {
  const folder = brokenTools();
  delete process.env.CLAUDE_CONFIG_DIR;
  if (!process.env.PATH?.split(path.delimiter).includes(folder))
    process.env.PATH = `${folder}${path.delimiter}${process.env.PATH}`;
}
