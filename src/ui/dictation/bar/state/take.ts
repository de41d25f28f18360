// One dictation on the bar. The next may begin at any moment, but the main process gets them in their order.
import type { Recording } from '../recorder/recording.ts';

export class Take {
  readonly recording: Recording;
  /** Settles once those before it are handed in, or are known to hold nothing. */
  readonly turn: Promise<unknown>;
  /** The latest request that the bar had heard of when this one began. */
  request: number | undefined;
  /** Its microphone is open, and what is said is kept. */
  hears = false;
  /** Whatever the main process says from then on may be about it. */
  isHandedIn = false;
  readonly #passed = Promise.withResolvers<void>();

  constructor(recording: Recording, request: number | undefined, earlier: Iterable<Take>) {
    this.recording = recording;
    this.request = request;
    this.turn = Promise.all(Array.from(earlier, (take) => take.#passed.promise));
  }

  handedIn(): void {
    this.isHandedIn = true;
    this.letNextPass();
  }

  letNextPass(): void {
    this.#passed.resolve();
  }

  drop(): void {
    this.recording.drop();
    this.letNextPass();
  }
}
