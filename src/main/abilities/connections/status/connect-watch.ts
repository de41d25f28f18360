// While a consent page is open in the browser, the status is read until the connection shows up.
import { MINUTE_MS, SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { integrationStatus, type IntegrationStatus } from './status.ts';

const WATCH_EVERY_MS = 3 * SECOND_MS;
const WATCH_FOR_MS = 5 * MINUTE_MS;

export type OnConnected = (status: IntegrationStatus) => void;

/** One connect at a time: a new one takes the place of the last, which then tells nobody. */
export class ConnectWatch {
  #timer: Timer | undefined;

  get isRunning(): boolean {
    return this.#timer !== undefined;
  }

  start(isDone: (status: IntegrationStatus) => boolean, onDone: OnConnected): void {
    this.stop();
    const startedAt = Date.now();
    const look = async () => {
      const status = await integrationStatus();
      if (this.#timer !== timer) return;
      if (!isDone(status) && Date.now() - startedAt <= WATCH_FOR_MS) return;
      this.stop();
      onDone(status);
    };
    const timer = setInterval(() => void look(), WATCH_EVERY_MS).unref();
    this.#timer = timer;
  }

  stop(): void {
    clearInterval(this.#timer);
    this.#timer = undefined;
  }
}
