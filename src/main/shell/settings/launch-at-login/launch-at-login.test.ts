import fs from 'node:fs';
import path from 'node:path';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { powerShellFaults } from '../../../../../test/support/processes/powershell-syntax.ts';
import { standInProgram } from '../../../../../test/support/processes/stand-in-program.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { startLaunchAtLogin } from '../register.ts';
import { applyLoginItem, launchAtLoginStatus } from './login-item.ts';
import { startupTaskLauncher, startupTaskScriptToFile } from './startup-task-scripts.ts';
import { StartupTask } from './startup-task.ts';

const host = useFakeHost({ os: 'win32' });

// On Windows the folder's name is no whole path of Linux', and is passed over.
it.skipIf(process.platform === 'win32')('writes an autostart entry for the AppImage on Linux', () => {
  const { app } = host();
  Object.assign(app, { os: 'linux', isPackaged: true });
  vi.stubEnv('XDG_CONFIG_HOME', app.paths.appData);
  vi.stubEnv('APPIMAGE', '/opt/Dorvane.AppImage');
  expect(launchAtLoginStatus()).toBe('off');
  applyLoginItem(true);
  expect(launchAtLoginStatus()).toBe('on');
  expect(fs.readFileSync(path.join(app.paths.appData, 'autostart/dorvane.desktop'), 'utf8')).toContain(
    'Exec="/opt/Dorvane.AppImage" --background',
  );
});

describe("a Store package's startup task", () => {
  const answering = (answer: string) =>
    standInProgram(
      'powershell.exe',
      `printf '${answer}' > '${dataPath('startup-task-result.txt')}'; echo LAUNCHED`,
    );

  beforeEach(() => {
    host().app.paths.exe = String.raw`C:\Program Files\WindowsApps\Dorvane_1.2.3.0_x64__abc123\app\Dorvane.exe`;
  });

  it('is switched once, which the next week of launches takes on trust', async () => {
    const runs = answering(String.raw`noise\r\nDisabledByUser\r\n`);
    const task = new StartupTask();
    await Promise.all([task.apply(true), task.apply(false), task.apply(true)]);
    await new StartupTask().apply(true);
    expect(runs()).toHaveLength(1);
    expect(runs()[0]!.at(-1)).toContain("-PackageFamilyName 'Dorvane_abc123'");
    expect(task.status()).toBe('blocked');

    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 8 * 86_400_000);
    await new StartupTask().apply(true);
    expect(runs()).toHaveLength(2);
  });

  it('is not tried again after a failure until the user asks', async () => {
    const lines = consoleLines();
    const runs = answering('ERR:0x80070490 Element not found.');
    const task = new StartupTask();
    await task.apply(true);
    await task.apply(true);
    expect([task.status(), runs().length]).toEqual(['failed', 1]);
    expect(lines).toEqual(['[store] could not set the Store startup task: 0x80070490 Element not found.']);

    answering('Enabled');
    task.forgetFailure();
    await task.apply(true);
    expect(task.status()).toBe('on');
  });

  it('has sound scripts, which refuse what could break out of them', async () => {
    const [on, off] = [true, false].map((enable) =>
      startupTaskScriptToFile(enable, String.raw`C:\result.txt`),
    ) as [string, string];
    for (const script of [on, off, startupTaskLauncher('Dorvane_abc', on)]) {
      expect(await powerShellFaults(script)).toEqual([]);
    }
    expect(() => startupTaskLauncher("a'_b", '')).toThrow('not a package family name');
  });
});

it('registers an installed copy on Windows whatever the setting says, and a development run never', () => {
  const { app } = host();
  startLaunchAtLogin();
  expect([app.login.openAtLogin, launchAtLoginStatus()]).toEqual([false, 'not installed']);

  app.isPackaged = true;
  setSettings({ launchAtLogin: false, backgroundWorker: true });
  expect([app.login, launchAtLoginStatus()]).toEqual([{ openAtLogin: true, args: ['--background'] }, 'on']);
  app.login.blocked = true;
  expect(launchAtLoginStatus()).toBe('blocked');
});
