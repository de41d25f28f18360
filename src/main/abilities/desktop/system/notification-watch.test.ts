import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { powerShellFaults } from '../../../../../test/support/processes/powershell-syntax.ts';
import { encodedCommand } from '../../../../../test/support/processes/encoded-command.ts';
import { standInProgram } from '../../../../../test/support/processes/stand-in-program.ts';
import {
  notificationWatchState,
  startNotificationWatch,
  stopNotificationWatch,
} from './notification-watch.ts';

const host = useFakeHost({ os: 'win32' });
afterEach(() => {
  stopNotificationWatch();
  vi.useRealTimers();
});

const printing = (...lines: string[]) => `cat <<'END'\n${lines.join('\n')}\nEND`;

/** Without the timers, which a test may have taken over. */
async function listenerEnded(): Promise<void> {
  while (notificationWatchState().running) await new Promise(setImmediate);
}

it('hands over each notification, whatever lies between them', async () => {
  const lines = printing(
    '\uFEFF{"type":"status","access":"Allowed"}',
    'noise',
    '{"type":"toast","id":"x"}',
    '{"type":"toast","id":"17","app":"WhatsApp","title":"سارة"}',
    '{"type":"toast","id":18}',
  );
  const runs = standInProgram('powershell.exe', `${lines}\nexec sleep 600`);
  const handler = vi.fn(() => {
    throw new Error('a faulty handler');
  });
  startNotificationWatch(() => {});
  startNotificationWatch(handler);
  await expect
    .poll(() => handler.mock.calls)
    .toEqual([
      [{ id: 17, app: 'WhatsApp', title: 'سارة', body: '', at: '' }],
      [expect.objectContaining({ id: 18 })],
    ]);
  expect(notificationWatchState()).toEqual({ enabled: true, running: true, access: 'Allowed', error: '' });
  expect(runs().map(encodedCommand)).toEqual([expect.stringContaining(`} ''${process.pid}''`)]);
});

it('does not start again a listener that was denied, and gives up on one that keeps stopping', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  standInProgram('powershell.exe', `${printing('{"type":"status","access":"Denied"}')}\nexit 2`);
  startNotificationWatch(() => {});
  await listenerEnded();
  expect([notificationWatchState().error, vi.getTimerCount()]).toEqual([
    expect.stringContaining('turned off'),
    0,
  ]);
  // The job host starts the watch at every tick.
  startNotificationWatch(() => {});
  expect(notificationWatchState()).toMatchObject({
    running: false,
    error: expect.stringContaining('turned off'),
  });

  stopNotificationWatch();
  standInProgram('powershell.exe', 'exit 1');
  startNotificationWatch(() => {});
  for (const wait of [5000, 10_000, 15_000]) {
    await listenerEnded();
    vi.advanceTimersByTime(wait - 1);
    expect(notificationWatchState().running).toBe(false);
    vi.advanceTimersByTime(1);
    expect(notificationWatchState().running).toBe(true);
  }
  await listenerEnded();
  startNotificationWatch(() => {});
  expect(notificationWatchState()).toMatchObject({
    running: false,
    error: expect.stringContaining('kept stopping'),
  });
});

it('says why it cannot watch on Linux', () => {
  host().app.os = 'linux';
  startNotificationWatch(() => {});
  expect(notificationWatchState()).toMatchObject({
    running: false,
    error: expect.stringContaining('not on Linux'),
  });
});

it('ships a listener that PowerShell can parse', async () => {
  const script = readFileSync(join(host().app.paths.root, 'resources/notify-listen.ps1'), 'utf8');
  expect(await powerShellFaults(script)).toEqual([]);
});
