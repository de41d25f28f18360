import { spawnSync } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';

test('installs packages when the lock file has changed, and never through a linked folder', () => {
  const clone = mkdtempSync(path.join(tmpdir(), 'dorvane-setup-'));
  onTestFinished(() => rmSync(clone, { recursive: true }));
  const inside = (name: string) => path.join(clone, name);
  cpSync(path.join(import.meta.dirname, 'setup.mjs'), inside('scripts/setup.mjs'));
  // The only program on the PATH, so that no system package is looked for.
  writeFileSync(inside('npm'), '#!/bin/sh\n/bin/mkdir -p node_modules\n', { mode: 0o755 });

  function installsFor(lock: string): boolean {
    writeFileSync(inside('package-lock.json'), lock);
    const { status, stdout } = spawnSync(process.execPath, [inside('scripts/setup.mjs')], {
      env: { PATH: clone },
      encoding: 'utf8',
    });
    expect(status).toBe(0);
    return stdout.includes('npm ci');
  }

  expect(['one', 'one', 'two'].map(installsFor)).toEqual([true, false, true]);
  rmSync(inside('node_modules'), { recursive: true });
  mkdirSync(inside('elsewhere'));
  symlinkSync(inside('elsewhere'), inside('node_modules'));
  expect(installsFor('three')).toBe(false);
});
