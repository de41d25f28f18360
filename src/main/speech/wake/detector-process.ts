// Keeps the wake worker alive: it is started again after each exit, until it keeps dying right after its start.
import { platform } from '../../../platform/current.ts';
import type { WorkerProcess } from '../../../platform/workers.ts';
import { backOff, SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { quotedList } from '../../../shared/text/strings.ts';
import { WAKE_PHRASES, type WakeOptions } from '../../../shared/wake/wake.ts';
import { logger } from '../../core/log/logger.ts';
import type { FromWakeWorker, ScoreMessage, ToWakeWorker } from './detector/messages.ts';
import { modelPaths } from './model-files.ts';

const log = logger('wake');

const QUICK_EXIT_MS = 10_000;
const MAX_QUICK_EXITS = 5;
const LONGEST_RESTART_WAIT_MS = 30_000;

interface Owner {
  options(): WakeOptions;
  onScore(message: ScoreMessage): void;
  onGaveUp(): void;
}

export class DetectorProcess {
  readonly #owner: Owner;
  #worker: WorkerProcess | undefined;
  #restart: Timer | undefined;
  #quickExits = 0;

  constructor(owner: Owner) {
    this.#owner = owner;
    this.#start();
  }

  /** Dropped between an exit and the next start. */
  post(message: ToWakeWorker): void {
    this.#worker?.post(message);
  }

  stop(): void {
    clearTimeout(this.#restart);
    const worker = this.#worker;
    this.#worker = undefined;
    worker?.kill();
  }

  #start(): void {
    const startedAt = Date.now();
    const worker = platform().workers.spawn('wake');
    this.#worker = worker;
    // Only our own worker holds the other end.
    worker.onMessage((message) => worker === this.#worker && this.#receive(message as FromWakeWorker));
    worker.onExit((code) => worker === this.#worker && this.#exited(code, Date.now() - startedAt));
    this.post({ type: 'models', paths: modelPaths() });
    this.post({ type: 'opts', opts: this.#owner.options() });
  }

  #receive(message: FromWakeWorker): void {
    if (message.type === 'score') return this.#owner.onScore(message);
    if (message.type === 'error') {
      log.error(`worker: ${message.message}`);
      log.warn('restarting the detector after that error');
      return this.#worker?.kill();
    }
    // Being ready does not clear the quick exits: a model of the wrong shape loads, and fails on its first hop.
    const { threshold, consecutive } = this.#owner.options();
    const phrases = quotedList(WAKE_PHRASES, ' / ');
    log.info(`listening — ${phrases} (threshold ${threshold}, ${consecutive} consecutive)`);
  }

  #exited(code: number | null, livedMs: number): void {
    this.#worker = undefined;
    this.#quickExits = livedMs < QUICK_EXIT_MS ? this.#quickExits + 1 : 0;
    if (this.#quickExits >= MAX_QUICK_EXITS) {
      log.error(
        `worker exited (${code}) ${this.#quickExits} times in a row right after starting — giving up until the wake word is switched off and on again`,
      );
      return this.#owner.onGaveUp();
    }
    log.warn(`worker exited (${code})`);
    const waitMs = backOff(this.#quickExits, SECOND_MS, LONGEST_RESTART_WAIT_MS);
    this.#restart = setTimeout(() => this.#start(), waitMs).unref();
  }
}
