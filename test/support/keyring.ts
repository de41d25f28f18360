// A real keyring on a session bus of its own, which a test can lock and unlock as the user would.
import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { createInterface } from 'node:readline';

const CALL = ['call', '--session', '--dest'];
const ON_BUS = ['org.freedesktop.DBus', '--object-path', '/org/freedesktop/DBus', '--method'];
const OWNER = ['org.freedesktop.DBus.GetConnectionUnixProcessID', 'org.freedesktop.secrets'];
const AT_SERVICE = ['org.freedesktop.secrets', '--object-path', '/org/freedesktop/secrets', '--method'];
const LOCK = ['org.freedesktop.Secret.Service.Lock', "['/org/freedesktop/secrets/collection/login']"];

/** It starts nothing by itself: a keyring that it starts while this one begins again would answer in its place, locked. */
const BUS = `<busconfig>
  <listen>unix:tmpdir=/tmp</listen>
  <policy context="default"><allow send_destination="*"/><allow receive_sender="*"/><allow own="*"/></policy>
</busconfig>`;

export interface Keyring {
  /** For the programs that are to find it. */
  readonly env: Record<string, string>;
  lock(): void;
  unlock(): void;
  stop(): void;
}

/** It is unlocked. Nobody is there to answer when it asks for its password. */
export async function startKeyring(): Promise<Keyring> {
  const home = mkdtempSync(path.join(tmpdir(), 'dorvane-keyring-'));
  const runtime = path.join(home, 'run');
  mkdirSync(runtime, { mode: 0o700 });
  const config = path.join(home, 'bus.conf');
  writeFileSync(config, BUS);
  const bus = spawn('dbus-daemon', [`--config-file=${config}`, '--nofork', '--print-address'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  const [address] = await once(createInterface(bus.stdout), 'line');
  const env = { DBUS_SESSION_BUS_ADDRESS: String(address) };
  const options = {
    env: { ...process.env, ...env, XDG_DATA_HOME: home, XDG_RUNTIME_DIR: runtime, DISPLAY: '' },
  };
  let daemon: number | undefined;

  /** Only one that begins again can be unlocked without a window. */
  function unlock(): void {
    if (daemon) {
      process.kill(daemon);
      execFileSync('tail', ['-f', '/dev/null', '-s', '0.05', '--pid', String(daemon)]);
    }
    execFileSync('gnome-keyring-daemon', ['--unlock', '--components=secrets'], {
      ...options,
      input: 'password',
      stdio: ['pipe', 'ignore', 'ignore'],
    });
    execFileSync('gdbus', ['wait', '--session', 'org.freedesktop.secrets'], options);
    const owner = execFileSync('gdbus', [...CALL, ...ON_BUS, ...OWNER], options).toString();
    daemon = Number(/uint32 (\d+)/.exec(owner)?.[1]);
  }

  unlock();
  return {
    env,
    unlock,
    lock: () => void execFileSync('gdbus', [...CALL, ...AT_SERVICE, ...LOCK], options),
    stop() {
      if (daemon) process.kill(daemon);
      bus.kill();
      rmSync(home, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}
