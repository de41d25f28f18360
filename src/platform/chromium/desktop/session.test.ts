import { mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startKeyring } from '../../../../test/support/keyring.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import { createEncryption } from './encryption.ts';
import { sessionNetwork } from './network.ts';
import { SessionPower } from './power.ts';

test("hears sleep, and each lock of the user's own session once", () => {
  vi.stubEnv('XDG_SESSION_ID', '2');
  const power = new SessionPower(() => 0);
  const heard: string[] = [];
  for (const event of ['suspend', 'resume', 'lock-screen', 'unlock-screen'] as const)
    power.on(event, () => heard.push(event));
  const base = '/org/freedesktop/login1';
  power.hear(`${base}/session/_32: org.freedesktop.login1.Session.Lock ()`);
  power.hear(
    `${base}/session/_32: org.freedesktop.DBus.Properties.PropertiesChanged ('org.freedesktop.login1.Session', {'LockedHint': <true>}, @as [])`,
  );
  power.hear(`${base}: org.freedesktop.login1.Manager.PrepareForSleep (true,)`);
  power.hear(`${base}: org.freedesktop.login1.Manager.PrepareForSleep (false,)`);
  power.hear(`${base}/session/c1: org.freedesktop.login1.Session.Unlock ()`);
  expect([heard, power.isLocked()]).toEqual([['lock-screen', 'suspend', 'resume'], true]);
});

test.each([
  ['https://example.com/', 'PROXY proxy.test:3128'],
  ['https://notinside.test/', 'PROXY proxy.test:3128'],
  ['https://files.inside.test/', 'DIRECT'],
  ['https://127.0.0.1:8000/', 'DIRECT'],
])('the proxy for %s is %s', async (url, proxy) => {
  vi.stubEnv('https_proxy', 'http://user:word@proxy.test:3128');
  vi.stubEnv('no_proxy', 'other.test, .inside.test');
  expect(await sessionNetwork.resolveProxy(url)).toBe(proxy);
});

test('the key lies in the keyring, and one that is locked neither costs it nor keeps the program waiting', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'dorvane-keyring-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const keyring = await startKeyring();
  onTestFinished(keyring.stop);
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', keyring.env.DBUS_SESSION_BUS_ADDRESS);
  const first = createEncryption(folder).encrypt('first');
  expect(readdirSync(folder)).not.toContain('encryption.key');

  keyring.lock();
  const whileLocked = createEncryption(folder);
  expect(() => whileLocked.decrypt(first)).toThrow('not available');
  const second = whileLocked.encrypt('second');
  keyring.unlock();
  await expect.poll(() => orElse(() => whileLocked.decrypt(first), ''), { timeout: 10_000 }).toBe('first');
  expect([first, second].map(createEncryption(folder).decrypt)).toEqual(['first', 'second']);
});

test('a key file that a crash cut short is replaced', () => {
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'disabled:');
  const folder = mkdtempSync(path.join(tmpdir(), 'dorvane-key-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  writeFileSync(path.join(folder, 'encryption.key'), '');
  const sealed = createEncryption(folder).encrypt('after the crash');
  expect(createEncryption(folder).decrypt(sealed)).toBe('after the crash');
});
