// The index worker, started once and again after a crash. A request to a `WorkerClient` starts a dead worker, so none is
// sent unless the index is ready.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS, SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { flag } from '../../../../shared/settings/flag.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { deriveKey } from '../../../core/store/sealed.ts';
import { WorkerClient, WorkerError } from '../../../core/workers/client.ts';
import { KEY_LABELS, reviveKeys, type IndexKeys } from '../seal/keys.ts';
import type { GraphStats } from '../store/upkeep.ts';
import type { GraphApi, GraphNotice } from './index.worker.ts';

const log = logger('graph');

const CALL_TIMEOUT_MS = 20 * SECOND_MS;
const RESTART_DELAY_MS = 2 * SECOND_MS;
const MAX_RESTARTS = 3;
const RESTART_WINDOW_MS = 10 * MINUTE_MS;

type GraphState = 'off' | 'starting' | 'ready' | 'failed';

export interface GraphStatus {
  state: GraphState;
  /** Why it is off or has failed. */
  reason: string;
  stats: GraphStats | null;
}

function deriveKeys(): IndexKeys | null {
  const keys = Object.entries(KEY_LABELS).map(([role, label]) => [role, deriveKey(label)]);
  return reviveKeys(Object.fromEntries(keys));
}

export class IndexProcess {
  readonly #worker = new WorkerClient<GraphApi, GraphNotice>('index');
  #status: GraphStatus = { state: 'off', reason: '', stats: null };
  /** Settled once the index is ready, or will not be. */
  #settled = Promise.withResolvers<boolean>();
  #restarts: number[] = [];
  #restartTimer: Timer | undefined;

  constructor() {
    this.#worker.onExit((code) => this.#exited(code));
    this.#worker.onNotice((notice) => notice.event === 'log' && log.info(notice.line));
  }

  get status(): GraphStatus {
    return this.#status;
  }

  /** False when the index is off or cannot be opened. */
  start(): Promise<boolean> {
    const { state } = this.#status;
    if (state === 'off' || state === 'failed') {
      this.#restarts = [];
      this.#settled = Promise.withResolvers();
      if (flag('DORVANE_FF_GRAPH')) this.#launch();
      else this.#end('off', 'turned off (DORVANE_FF_GRAPH=0)');
    }
    return this.#settled.promise;
  }

  /** While it is starting, how that ends. */
  async whenReady(): Promise<boolean> {
    const { state } = this.#status;
    return state === 'starting' ? this.#settled.promise : state === 'ready';
  }

  /** Has the worker close its file, which a killed one leaves to be checked at the next start. */
  async stop(patienceMs: number): Promise<void> {
    const wasReady = this.#status.state === 'ready';
    clearTimeout(this.#restartTimer);
    this.#end('off', '');
    if (wasReady) await this.#worker.request('close', undefined, patienceMs).catch(() => {});
    this.#worker.stop();
  }

  /** Null when the index does not answer, for whatever reason: no feature breaks for want of it. */
  async ask<Operation extends keyof GraphApi>(
    operation: Operation,
    input: Parameters<GraphApi[Operation]>[0],
    timeoutMs = CALL_TIMEOUT_MS,
  ): Promise<Awaited<ReturnType<GraphApi[Operation]>> | null> {
    if (!(await this.whenReady())) return null;
    try {
      return await this.#worker.request(operation, input, timeoutMs);
    } catch (error) {
      if (this.#status.state === 'ready') log.warn(`${operation} failed: ${errorMessage(error)}`);
      return null;
    }
  }

  noteStats(stats: GraphStats): void {
    this.#status = { ...this.#status, stats };
  }

  #launch(): void {
    const keys = deriveKeys();
    if (!keys) {
      this.#end('off', 'this machine cannot protect the index key (no keyring)');
      log.warn(`off: ${this.#status.reason}`);
      return;
    }
    this.#enter('starting', '');
    void this.#open(keys);
  }

  async #open(keys: IndexKeys): Promise<void> {
    try {
      const stats = await this.#worker.request('open', { dir: dataPath('graph'), keys });
      if (this.#status.state !== 'starting') return;
      this.noteStats(stats);
      if (stats.recovered) log.warn(stats.recovered);
      log.info(`ready — ${sum(Object.values(stats.rows))} rows`);
      this.#end('ready', '');
    } catch (error) {
      // One that exited is started again, and one that was stopped is not missed.
      if (error instanceof WorkerError && error.reason !== 'failed') return;
      this.#worker.stop();
      this.#end('failed', errorMessage(error));
      log.warn(`could not open: ${this.#status.reason}`);
    }
  }

  #exited(code: number | null): void {
    if (this.#status.state === 'off') return;
    const now = Date.now();
    this.#restarts = this.#restarts.filter((time) => time > now - RESTART_WINDOW_MS);
    if (this.#restarts.length >= MAX_RESTARTS) {
      this.#end('failed', `the graph process stopped ${MAX_RESTARTS} times (last exit ${code})`);
      log.warn(`off for this session: ${this.#status.reason}`);
      return;
    }
    this.#restarts.push(now);
    if (this.#status.state === 'ready') this.#settled = Promise.withResolvers();
    this.#enter('starting', '');
    log.warn(`the process stopped (exit ${code}); starting it again`);
    this.#restartTimer = setTimeout(() => this.#launch(), RESTART_DELAY_MS);
  }

  #enter(state: GraphState, reason: string): void {
    this.#status = { ...this.#status, state, reason };
  }

  #end(state: Exclude<GraphState, 'starting'>, reason: string): void {
    this.#enter(state, reason);
    this.#settled.resolve(state === 'ready');
  }
}
