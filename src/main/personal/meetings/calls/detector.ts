// Looks for calls every few seconds, and tells when one begins, is joined and ends.
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { type DetectedCall, detectCall } from './detect-call.ts';

const DETECT_POLL_MS = 5 * SECOND_MS;
const DETECT_POLL_RECORDING_MS = SECOND_MS;
/** A page that loads again is gone for one reading. */
const MISSES_TO_END = 2;

export interface DetectorHooks {
  onStart(call: DetectedCall): void | Promise<void>;
  /** The user joined a Google Meet call that was held already. */
  onJoin(call: DetectedCall): void | Promise<void>;
  onEnd(): void | Promise<void>;
  isRecording(): boolean;
}

export class CallDetector {
  readonly #hooks: DetectorHooks;
  #held: DetectedCall | null = null;
  #misses = 0;
  #timer: Timer | undefined;
  #started = false;

  constructor(hooks: DetectorHooks) {
    this.#hooks = hooks;
  }

  get call(): DetectedCall | null {
    return this.#held;
  }

  start(): void {
    if (this.#started) return;
    this.#started = true;
    void this.#tick();
  }

  stop(): void {
    this.#started = false;
    clearTimeout(this.#timer);
    this.adopt(null);
  }

  /** A call that is recorded, or that the user declined, is not reported as new again. */
  adopt(call: DetectedCall | null): void {
    this.#held = call;
    this.#misses = 0;
  }

  /** While a meeting is recorded, its end is noticed sooner. */
  async #tick(): Promise<void> {
    try {
      await this.#look();
    } catch (error) {
      logger('meet').error('detection failed:', error);
    }
    if (!this.#started) return;
    const wait = this.#hooks.isRecording() ? DETECT_POLL_RECORDING_MS : DETECT_POLL_MS;
    this.#timer = setTimeout(() => void this.#tick(), wait).unref();
  }

  async #look(): Promise<void> {
    const found = await detectCall();
    if (!this.#started) return;
    const held = this.#held;
    if (!found) {
      if (!held || ++this.#misses < MISSES_TO_END) return;
      this.adopt(null);
      return this.#hooks.onEnd();
    }
    this.#misses = 0;
    if (!held) {
      this.#held = found;
      return this.#hooks.onStart(found);
    }
    // The live meeting shares this record, so later readings reach it.
    held.title ||= found.title;
    held.code ??= found.code;
    held.hwnd = found.hwnd ?? held.hwnd;
    if (!found.joined || held.joined) return;
    held.joined = true;
    await this.#hooks.onJoin(held);
  }
}
