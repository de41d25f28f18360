import { spawnSync } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';

/** A clone with `npm` as the only program on the PATH, so that no system package is looked for. */
function newClone(npm: string): string {
  const clone = mkdtempSync(path.join(tmpdir(), 'dorvane-setup-'));
  onTestFinished(() => rmSync(clone, { recursive: true }));
  cpSync(path.join(import.meta.dirname, 'setup.mjs'), path.join(clone, 'scripts/setup.mjs'));
  writeFileSync(path.join(clone, 'npm'), `#!/bin/sh\n${npm}\n`, { mode: 0o755 });
  writeFileSync(path.join(clone, 'package-lock.json'), 'one');
  return clone;
}

// The stand-in for npm is a shell script.
const onPosix = test.skipIf(process.platform === 'win32');

onPosix('on Windows moves the Node that it runs on out of the way of `npm ci`', () => {
  const clone = newClone('/bin/ls node_modules/node/bin .cache/replaced-node');
  const node = path.join(clone, 'node_modules/node/bin/node');
  mkdirSync(path.dirname(node), { recursive: true });
  cpSync(process.execPath, node);
  const onWindows = 'data:text/javascript,Object.defineProperty(process,"platform",{value:"win32"})';
  const { stdout, status } = spawnSync(node, ['--import', onWindows, path.join(clone, 'scripts/setup.mjs')], {
    env: { PATH: clone, comspec: '/bin/sh' },
    encoding: 'utf8',
  });
  expect([status, stdout]).toEqual([
    0,
    expect.stringMatching(/replaced-node:\n\d+\.exe\n\nnode_modules.*:\n$/),
  ]);
});

onPosix('installs packages when the lock file has changed, and never through a linked folder', () => {
  const clone = newClone('/bin/mkdir -p node_modules');
  const inside = (name: string) => path.join(clone, name);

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
