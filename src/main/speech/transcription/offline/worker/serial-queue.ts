// Runs jobs one at a time, in the order they came. One that is still waiting can be withdrawn.
import { abortError } from '../../../../../shared/basics/errors.ts';
import { oneAtATime } from '../../../../../shared/basics/in-turn.ts';

export class SerialQueue {
  readonly #waiting = new Set<string>();
  readonly #inTurn = oneAtATime();

  /** Settles as the job does. A withdrawn job is not run, and fails with an abort error when its turn comes. */
  push<T>(id: string, run: () => Promise<T>): Promise<T> {
    this.#waiting.add(id);
    return this.#inTurn(() => (this.#waiting.delete(id) ? run() : Promise.reject(abortError())));
  }

  /** False for a job that is running or over. */
  cancel(id: string): boolean {
    return this.#waiting.delete(id);
  }
}
