// The update watcher with real programs: on Windows as it is, and on Linux where a Windows is at hand.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import {
  hasWindows,
  LAYING_OUT_MS,
  onWindows,
  powershellOnWindows,
  useWindows,
} from '../../../../../test/support/windows/at-hand.ts';
import { powerShellFileText } from '../../../core/process/powershell.ts';
import { textOf } from '../../../core/store/file-facts.ts';
import { parseWatcherResult, watcherScript } from './watcher-script.ts';

/** Gives the watcher's result, and how the program was started last. The programs are batch files. */
async function update(newVersion: 'works' | 'does nothing') {
  const folder = mkdtempSync(path.join(tmpdir(), 'dorvane update (x) '));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const inFolder = (name: string) => path.join(folder, name);
  const write = (name: string, ...lines: string[]) => {
    writeFileSync(inFolder(name), ['@echo off', 'cd /d "%~dp0"', ...lines, ''].join('\r\n'));
    return onWindows(inFolder(name));
  };
  writeFileSync(inFolder('confirmed.json'), '{"lastRunVersion":"1.5.0"}');
  write('old.cmd', 'echo old %*>started.txt');
  write(
    'new.cmd',
    ...(newVersion === 'works' ? ['echo new %*>started.txt', 'copy confirmed.json marker.json'] : []),
  );
  const script = watcherScript({
    pid: 999_999,
    installer: write('setup.cmd', 'copy /y new.cmd dorvane.cmd'),
    exe: onWindows(inFolder('dorvane.cmd')),
    version: '1.5.0',
    rollback: write('setup-old.cmd', 'copy /y old.cmd dorvane.cmd'),
    markerPath: onWindows(inFolder('marker.json')),
    resultPath: onWindows(inFolder('result.json')),
    signal: onWindows(inFolder('signal')),
    confirmSeconds: newVersion === 'works' ? 120 : 10,
  });
  writeFileSync(inFolder('install.ps1'), powerShellFileText(script));
  const { program, args } = powershellOnWindows(inFolder('install.ps1'));
  await once(spawn(program, args, { stdio: 'ignore' }), 'exit');
  const started = () => textOf(inFolder('started.txt')).trim();
  await expect.poll(started, { timeout: 60_000 }).not.toBe('');
  return [parseWatcherResult(textOf(inFolder('result.json')))?.outcome, started()];
}

useWindows();

it.skipIf(!hasWindows)(
  'installs a new version, and puts the old one back when that does not report (needs DORVANE_TEST_WINDOWS elsewhere)',
  async () => {
    expect(await update('works')).toEqual(['applied', 'new --updated']);
    expect(await update('does nothing')).toEqual(['rolled-back', 'old --update-failed']);
  },
  LAYING_OUT_MS,
);
