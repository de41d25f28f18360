// Sleep, shutdown and the screen lock, as systemd's login manager announces them on the system bus.
import { type ChildProcess, spawn } from 'node:child_process';
import { existsSync } from 'node:fs';
import { createInterface } from 'node:readline';
import { Emitter, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { Power, PowerEvent } from '../../power.ts';

const SYSTEM_BUS = '/run/dbus/system_bus_socket';
const MONITOR = ['gdbus', 'monitor', '--system', '--dest', 'org.freedesktop.login1'];

const SIGNALS: readonly [RegExp, PowerEvent][] = [
  [/\.PrepareForSleep \(true/, 'suspend'],
  [/\.PrepareForSleep \(false/, 'resume'],
  [/\.PrepareForShutdown \(true/, 'shutdown'],
  [/\.Session\.Lock |'LockedHint': <true>/, 'lock-screen'],
  [/\.Session\.Unlock |'LockedHint': <false>/, 'unlock-screen'],
];

/** Shorter than any delay after which a desktop turns the display off. */
const WAKE_EVERY_MS = 30_000;

/** The bus spells a session's id with a leading digit as "_3" and that digit. */
function isOtherSession(line: string): boolean {
  const session = /\/login1\/session\/(\w+):/.exec(line)?.[1];
  const ours = process.env.XDG_SESSION_ID?.replace(/^\d/, '_3$&');
  return session !== undefined && ours !== undefined && session !== ours;
}

export class SessionPower implements Power {
  readonly idleSeconds: () => number;
  readonly #wakeDisplay: () => void;
  readonly #events = new Emitter<[PowerEvent]>();
  #monitor: ChildProcess | undefined;
  #isLocked = false;

  constructor(idleSeconds: () => number, wakeDisplay = () => {}) {
    this.idleSeconds = idleSeconds;
    this.#wakeDisplay = wakeDisplay;
  }

  on = (event: PowerEvent, listener: () => void): Unsubscribe =>
    this.#events.on((name) => name === event && listener());
  isLocked = () => this.#isLocked;

  keepDisplayOn(): Unsubscribe {
    this.#wakeDisplay();
    const timer = setInterval(this.#wakeDisplay, WAKE_EVERY_MS);
    return () => clearInterval(timer);
  }

  /** Without the bus or the tools, no event ever comes. */
  start(): void {
    if (!existsSync(SYSTEM_BUS)) return;
    const monitor = spawn('setpriv', ['--pdeathsig', 'TERM', ...MONITOR], {
      stdio: ['ignore', 'pipe', 'ignore'],
    });
    monitor.on('error', () => {});
    createInterface(monitor.stdout).on('line', (line) => this.hear(line));
    this.#monitor = monitor;
  }

  stop(): void {
    this.#monitor?.kill();
  }

  /** Takes one line of the monitor's output. */
  hear(line: string): void {
    const event = SIGNALS.find(([pattern]) => pattern.test(line))?.[1];
    if (!event || isOtherSession(line)) return;
    if (event === 'lock-screen' || event === 'unlock-screen') {
      // A desktop may announce one lock in both ways.
      if (this.#isLocked === (event === 'lock-screen')) return;
      this.#isLocked = !this.#isLocked;
    }
    this.#events.emit(event);
  }
}
