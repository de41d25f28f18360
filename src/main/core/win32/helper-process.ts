// The long-lived helper process and its line protocol: "id, tab, command, tab, argument" goes in, and
// "id, tab, JSON" comes back, in any order.
import type { ChildProcessWithoutNullStreams } from 'node:child_process';
import { personsEnvironment } from '../../../platform/own-environment.ts';
import { isRecord, parseJson, type UnknownRecord } from '../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { logger } from '../log/logger.ts';
import { startProgram } from '../process/run-program.ts';
import { fitsHelperLine } from './commands.ts';

const log = logger('win32');

const MAX_RESTARTS = 3;
const RESTART_DELAY_MS = 1500;
const MAX_FAILED_STARTS = 3;
const DEGRADE_STEPS_MS = [MINUTE_MS, 5 * MINUTE_MS, 15 * MINUTE_MS];
/** Killed at once, it could not let go of the modifier keys that it holds down for the whole desktop. */
const STOP_MS = 2000;
/** The longest that a request waits for "ready". A first start compiles the helper's C#, which takes seconds. */
const READY_WAIT_MS = 8000;
const STDERR_LOG_CHARS = 400;

export interface HelperLaunch {
  program: string;
  args: string[];
}

export interface Exchange {
  /** The request was written, so the helper may have acted on it even when no reply came. */
  sent: boolean;
  reply: UnknownRecord | null;
}

export const NOT_SENT: Exchange = { sent: false, reply: null };

export class HelperProcess {
  readonly #launch: () => HelperLaunch | null;
  readonly #whenStarted: () => void;
  readonly #readyWaiters = new Set<(ready: boolean) => void>();
  readonly #pending = new Map<string, (reply: UnknownRecord | null) => void>();
  #child: ChildProcessWithoutNullStreams | undefined;
  #ready = false;
  #seq = 0;
  #restartTimer: Timer | undefined;
  #restartAttempts = 0;
  #failedStarts = 0;
  #degradedUntil = 0;
  #degradeStep = 0;

  /** `launch` answers null when there is nothing to start, and says why itself. */
  constructor(launch: () => HelperLaunch | null, whenStarted = () => {}) {
    this.#launch = launch;
    this.#whenStarted = whenStarted;
  }

  get ready(): boolean {
    return this.#ready;
  }

  /** True during a fail-fast period. */
  get degraded(): boolean {
    return Date.now() < this.#degradedUntil;
  }

  start(): void {
    const launch = this.#child ? null : this.#launch();
    if (!launch) return;
    try {
      this.#child = this.#spawn(launch);
    } catch (error) {
      log.error('could not start context helper:', error);
    }
  }

  /** Ends the helper alone, not its tree: the programs it launched belong to the user. */
  stop(): void {
    clearTimeout(this.#restartTimer);
    const child = this.#child;
    this.#forgetChild();
    for (const waiter of this.#readyWaiters) waiter(false);
    if (!child) return;
    child.stdin.end();
    const timer = setTimeout(() => child.kill(), STOP_MS).unref();
    child.on('exit', () => clearTimeout(timer));
  }

  /** Never rejects, and never takes longer than `timeoutMs`, the wait for a starting helper included. */
  async request(command: string, argument: string, timeoutMs: number): Promise<Exchange> {
    if (!fitsHelperLine(argument)) {
      log.error(`refused ${command}: its argument holds a tab or a line break`);
      return NOT_SENT;
    }
    if (this.#ready) return this.#exchange(command, argument, timeoutMs);
    if (!this.#child && this.degraded) return NOT_SENT;

    const deadline = performance.now() + timeoutMs;
    this.start();
    if (!(await this.#whenReady(Math.min(timeoutMs, READY_WAIT_MS)))) return NOT_SENT;
    return this.#exchange(command, argument, deadline - performance.now());
  }

  #spawn({ program, args }: HelperLaunch): ChildProcessWithoutNullStreams {
    const child = startProgram(program, args, { endsByItself: true, env: personsEnvironment() });
    child.on('error', (error) => {
      log.error('could not start context helper:', error);
      if (child.pid === undefined && child === this.#child) this.#forgetChild();
    });
    child.on('exit', (code) => child === this.#child && this.#onExit(code));

    let unfinished = '';
    child.stdout.setEncoding('utf8').on('data', (chunk: string) => {
      const lines = (unfinished + chunk).split('\n');
      unfinished = lines.pop() ?? '';
      // Trimming also drops the byte-order mark that PowerShell may put before its first line.
      if (child === this.#child) for (const line of lines) this.#handleLine(line.trim());
    });
    child.stderr.setEncoding('utf8').on('data', (chunk: string) => {
      if (chunk.trim()) log.error('helper stderr:', chunk.trim().slice(0, STDERR_LOG_CHARS));
    });
    return child;
  }

  #handleLine(line: string): void {
    if (!this.#ready) {
      if (line === 'ready') this.#onReady();
      return;
    }
    const tab = line.indexOf('\t');
    if (tab < 0) return;
    const reply = parseJson(line.slice(tab + 1));
    this.#pending.get(line.slice(0, tab))?.(isRecord(reply) ? reply : null);
  }

  #onReady(): void {
    if (this.#failedStarts > 0 || this.#degradedUntil > 0) log.info('context helper is back');
    this.#ready = true;
    this.#restartAttempts = this.#failedStarts = this.#degradedUntil = this.#degradeStep = 0;
    log.info('context helper ready');
    for (const waiter of this.#readyWaiters) waiter(true);
    this.#whenStarted();
  }

  #onExit(code: number | null): void {
    log.error(`context helper exited (code ${code})`);
    this.#forgetChild();
    if (this.#restartAttempts >= MAX_RESTARTS) return;
    this.#restartAttempts++;
    clearTimeout(this.#restartTimer);
    this.#restartTimer = setTimeout(() => this.start(), RESTART_DELAY_MS * this.#restartAttempts).unref();
  }

  #forgetChild(): void {
    this.#child = undefined;
    this.#ready = false;
    for (const settle of this.#pending.values()) settle(null);
  }

  #whenReady(waitMs: number): Promise<boolean> {
    return new Promise((resolve) => {
      const waiter = (ready: boolean) => {
        clearTimeout(timer);
        this.#readyWaiters.delete(waiter);
        resolve(ready);
      };
      const timer = setTimeout(() => {
        this.#countFailedStart();
        waiter(false);
      }, waitMs);
      this.#readyWaiters.add(waiter);
    });
  }

  #countFailedStart(): void {
    this.#failedStarts++;
    if (this.#failedStarts < MAX_FAILED_STARTS || this.degraded) return;
    const periodMs = DEGRADE_STEPS_MS[Math.min(this.#degradeStep++, DEGRADE_STEPS_MS.length - 1)] ?? 0;
    this.#degradedUntil = Date.now() + periodMs;
    log.error(
      `the context helper has failed to start ${this.#failedStarts} times — answering immediately for the next ${periodMs / SECOND_MS}s instead of waiting on it. Anything needing Windows UI Automation, window focus or real cursor input will fail fast until it comes back.`,
    );
  }

  #exchange(command: string, argument: string, timeoutMs: number): Promise<Exchange> {
    const child = this.#child;
    if (!child) return Promise.resolve(NOT_SENT);
    const id = `r${++this.#seq}`;
    return new Promise((resolve) => {
      const settle = (reply: UnknownRecord | null, sent = true) => {
        clearTimeout(timer);
        this.#pending.delete(id);
        resolve({ sent, reply });
      };
      // After a pause of our own, the replies that have come meanwhile are read before the immediate.
      const timer = setTimeout(() => setImmediate(() => settle(null)), timeoutMs);
      this.#pending.set(id, settle);
      child.stdin.write(`${id}\t${command}\t${argument}\n`, (error) => {
        if (!error) return;
        log.error(`write failed for ${command}:`, error);
        settle(null, false);
      });
    });
  }
}
