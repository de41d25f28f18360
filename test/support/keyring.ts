// A real keyring on a session bus of its own, which a test can lock and unlock as the user would.
import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { createInterface } from 'node:readline';
import { onTestFinished, vi } from 'vitest';

const BUS_NAME = 'org.freedesktop.DBus';
const BUS = ['call', '--session', '--dest', BUS_NAME, '--object-path', '/org/freedesktop/DBus', '--method'];
const SERVICE = ['--dest', 'org.freedesktop.secrets', '--object-path', '/org/freedesktop/secrets'];
const LOCK = ['--method', 'org.freedesktop.Secret.Service.Lock'];
const LOGIN = "['/org/freedesktop/secrets/collection/login']";

export interface Keyring {
  lock(): void;
  unlock(): void;
}

/** Every program that the test starts finds it. It is unlocked, and goes with the test. */
export async function useKeyring(): Promise<Keyring> {
  const home = mkdtempSync(path.join(tmpdir(), 'dorvane-keyring-'));
  mkdirSync(path.join(home, 'run'), { mode: 0o700 });
  const bus = spawn('dbus-daemon', ['--session', '--nofork', '--print-address'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  let daemon: number | undefined;
  onTestFinished(() => {
    if (daemon) process.kill(daemon);
    bus.kill();
    rmSync(home, { recursive: true, force: true, maxRetries: 5 });
  });
  const [address] = await once(createInterface(bus.stdout), 'line');
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', String(address));
  vi.stubEnv('XDG_DATA_HOME', home);
  vi.stubEnv('XDG_RUNTIME_DIR', path.join(home, 'run'));
  // Nobody is there to answer a prompt.
  vi.stubEnv('DISPLAY', '');

  function unlock(): void {
    if (daemon) process.kill(daemon);
    execFileSync('gnome-keyring-daemon', ['--replace', '--unlock', '--components=secrets'], {
      input: 'password',
      stdio: ['pipe', 'ignore', 'ignore'],
    });
    const owner = execFileSync('gdbus', [
      ...BUS,
      'org.freedesktop.DBus.GetConnectionUnixProcessID',
      'org.freedesktop.secrets',
    ]);
    daemon = Number(/uint32 (\d+)/.exec(owner.toString())?.[1]);
  }
  unlock();
  return {
    lock: () => void execFileSync('gdbus', ['call', '--session', ...SERVICE, ...LOCK, LOGIN]),
    unlock,
  };
}
