// Hands over what has been recorded so far, again and again, so that a power cut costs no more than the last seconds.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { dorvane } from '../../../kit/bridge.ts';
import type { Tape } from '../../../kit/sound/tape.ts';

export const COPY_EVERY_MS = 3 * SECOND_MS;

export class RunningCopy {
  readonly #sessionId: string;
  readonly #tape: Tape;
  #sent = 0;

  constructor(sessionId: string, tape: Tape) {
    this.#sessionId = sessionId;
    this.#tape = tape;
  }

  /** What has come since the last time. */
  async send(): Promise<void> {
    try {
      const recorded = await this.#tape.bytes();
      const offset = this.#sent;
      if (recorded.length <= offset) return;
      this.#sent = recorded.length;
      await dorvane.recording.copy(this.#sessionId, offset, recorded.slice(offset), this.#tape.mimeType);
    } catch (error) {
      console.warn('[dictation] no copy of the recording under way:', error);
    }
  }
}
