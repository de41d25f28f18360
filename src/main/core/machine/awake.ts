// A clock that stands still while the computer sleeps. Neither the date nor the system's own counter does so everywhere.
import { sum } from '../../../shared/basics/numbers.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';

const BEAT_MS = 10 * SECOND_MS;
/** A program that is merely busy never misses so many beats. */
const MISSED_BEATS = 3;

/** In ms since the epoch. */
export interface Sleep {
  from: number;
  to: number;
}

export class AwakeClock {
  readonly sleeps: Sleep[] = [];
  readonly #longestMs: number;
  #readAt = Date.now();
  #awakeMs = 0;

  constructor(beatMs = BEAT_MS) {
    this.#longestMs = MISSED_BEATS * beatMs;
    setInterval(() => this.now(), beatMs).unref();
  }

  /** In ms, from any point on. A date that was put right counts as little as a night. */
  now(): number {
    const now = Date.now();
    const passed = now - this.#readAt;
    this.#readAt = now;
    if (passed > this.#longestMs) this.sleeps.push({ from: now - passed, to: now });
    else if (passed > 0) this.#awakeMs += passed;
    return this.#awakeMs;
  }
}

let clock: AwakeClock | undefined;

/** When the computer slept since this program asked for the first time. */
export function sleepsSoFar(): readonly Sleep[] {
  awakeMs();
  return clock?.sleeps ?? [];
}

/** With the time that was slept: it only does not go back with the date. */
export function passedMs(): number {
  return awakeMs() + sum(sleepsSoFar().map(({ from, to }) => to - from));
}

/** For how long something takes: the difference of two readings leaves out the time that was slept. */
export function awakeMs(): number {
  clock ??= new AwakeClock();
  return clock.now();
}
