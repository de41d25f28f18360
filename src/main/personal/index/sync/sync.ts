// Keeps the index up to date with the user's records while the program runs.
import { setImmediate } from 'node:timers/promises';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { errorMessage, isAbortError } from '../../../../shared/basics/errors.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { DAY_MS, MINUTE_MS, SECOND_MS, sleep, type Timer } from '../../../../shared/basics/time.ts';
import { isActive } from '../../../core/lifecycle/activity.ts';
import { facts, logger } from '../../../core/log/logger.ts';
import { graph, startGraph } from '../process/graph.ts';
import { SOURCES, type Source } from './sources.ts';
import { watchSources } from './watched.ts';

const log = logger('graph');

/** The first minute belongs to the user. */
const BACKFILL_DELAY_MS = 45 * SECOND_MS;
const MAINTENANCE_DELAY_MS = 10 * MINUTE_MS;
const WEEK_MS = 7 * DAY_MS;
const AGAIN_MS = 2500;
const BUSY_POLL_MS = 2 * SECOND_MS;
const BUSY_LIMIT_MS = 10 * MINUTE_MS;

/** What is asked about moments after it was written. Dictations and runs are told of as they are stored. */
const FRESH_SOURCES: readonly Source[] = ['note', 'reminder', 'memory', 'meeting'];

const isBusy = () => isActive('recording', 'handsFree', 'transcribing', 'meeting');

class IndexSync {
  readonly #stopped = new AbortController();
  readonly #timers = new Map<Source, Timer>();
  readonly #running = new Set<Source>();
  /** Those that were compared with the index since the start. */
  readonly #compared = new Set<Source>();
  /** Two questions at once do not do the same work twice. */
  readonly #inTurn = new Map(FRESH_SOURCES.map((source) => [source, oneAtATime()]));
  #unwatch: Unsubscribe = () => {};

  async run(backfillDelayMs: number): Promise<void> {
    const { signal } = this.#stopped;
    if (!(await startGraph()) || signal.aborted) return;
    this.#unwatch = watchSources((source, delay) => this.#schedule(source, delay));
    await sleep(backfillDelayMs, signal);
    for (const source of SOURCES.keys()) {
      await this.sync(source);
      signal.throwIfAborted();
    }
    const stats = await graph.stats();
    if (stats) log.info(`backfill done — ${facts(stats.rows)}`);
    await sleep(MAINTENANCE_DELAY_MS, signal);
    await this.#maintain();
  }

  async sync(source: Source): Promise<void> {
    if (!graph.ready()) return;
    if (this.#running.has(source)) return this.#schedule(source, AGAIN_MS);
    this.#running.add(source);
    await this.#take(source, () => this.#politely());
    this.#running.delete(source);
  }

  /**
   * Takes in what has changed without waiting for a quiet moment, for a question that is being asked. No source waits for
   * another: what was forgotten must leave the index at once, however many notes there are to take in.
   */
  async catchUp(): Promise<void> {
    // A file that was written just now is reported within this turn of the event loop.
    await setImmediate();
    await Promise.all(Array.from(this.#inTurn, ([source, inTurn]) => inTurn(() => this.#takeFresh(source))));
  }

  async #takeFresh(source: Source): Promise<void> {
    const { signal } = this.#stopped;
    const timer = this.#timers.get(source);
    if (!timer && !this.#running.has(source) && this.#compared.has(source)) return;
    await this.#take(source, () => setImmediate(undefined, { signal }));
    // Unless it has changed again meanwhile.
    if (timer && this.#timers.get(source) === timer) this.#unschedule(source);
  }

  async #take(source: Source, pause: () => Promise<void>): Promise<void> {
    try {
      await SOURCES.get(source)?.(pause);
      this.#compared.add(source);
    } catch (error) {
      if (!isAbortError(error)) log.warn(`could not bring ${source} up to date: ${errorMessage(error)}`);
    }
  }

  #unschedule(source: Source): void {
    clearTimeout(this.#timers.get(source));
    this.#timers.delete(source);
  }

  stop(): void {
    this.#stopped.abort();
    this.#unwatch();
    for (const timer of this.#timers.values()) clearTimeout(timer);
    this.#timers.clear();
  }

  /** A burst of changes gives one sync, after the last of them. */
  #schedule(source: Source, delayMs: number): void {
    clearTimeout(this.#timers.get(source));
    const timer = setTimeout(() => {
      this.#timers.delete(source);
      void this.sync(source);
    }, delayMs);
    this.#timers.set(source, timer);
  }

  async #politely(): Promise<void> {
    const { signal } = this.#stopped;
    for (let waited = 0; isBusy() && waited < BUSY_LIMIT_MS; waited += BUSY_POLL_MS)
      await sleep(BUSY_POLL_MS, signal);
    await setImmediate(undefined, { signal });
  }

  /** Once a week the index is checked and copied. */
  async #maintain(): Promise<void> {
    const stats = await graph.stats();
    if (!stats || Date.now() - (stats.lastBackupMs ?? 0) < WEEK_MS) return;
    await this.#politely();
    const check = await graph.checkIntegrity();
    if (check && !check.ok) log.warn(`integrity: ${check.detail}`);
    const backup = await graph.backup();
    if (backup) log.info(`weekly backup written (${Math.round(backup.bytes / 1024)} KB, sealed)`);
  }
}

let sync: IndexSync | undefined;

export function startGraphSync(backfillDelayMs = BACKFILL_DELAY_MS): void {
  if (sync) return;
  const started = new IndexSync();
  sync = started;
  void started.run(backfillDelayMs).catch((error: unknown) => {
    if (!isAbortError(error)) log.warn(`the sync stopped: ${errorMessage(error)}`);
  });
}

/** Resolves once the index has the user's latest notes, reminders, facts and meetings. */
export async function catchUpIndex(): Promise<void> {
  if (graph.ready()) await sync?.catchUp();
}

export function stopGraphSync(): void {
  sync?.stop();
  sync = undefined;
}
