// What the log is told of the stream of scores: near misses, deaf spells and, when asked for, a running line.
import { SECOND_MS } from '../../../shared/basics/time.ts';
import type { WakeOptions } from '../../../shared/wake/wake.ts';
import { logger } from '../../core/log/logger.ts';
import type { ScoreMessage } from './detector/messages.ts';

const log = logger('wake');

const NEAR_MISS_SCORE = 0.95;
const DEBUG_EVERY_HOPS = 25;
const BACKLOG_WORTH_TELLING = 8;
const BACKLOG_WARNING_GAP_MS = 2000;
const HOP_SECONDS = 0.08;

export class ScoreLog {
  #hops = 0;
  #peak = 0;
  #burstPeak = 0;
  #warnedAt = -Infinity;
  /** The hop at which the cool-down of the last wake ends. */
  #coolAt = 0;

  note(
    { score, speech, fired, level, backlog, dropped }: ScoreMessage,
    { threshold, cooldownMs }: WakeOptions,
  ): void {
    if (++this.#hops % DEBUG_EVERY_HOPS === 0 && process.env.WAKE_DEBUG) {
      log.info(
        `hops ${this.#hops}  mic ${level.toFixed(4)}  score ${score.toFixed(6)}  ${speech ? 'voice' : 'quiet'}  peak ${this.#peak.toFixed(6)}`,
      );
    }
    this.#peak = Math.max(this.#peak, score);

    if (
      dropped > 0 &&
      backlog > BACKLOG_WORTH_TELLING &&
      Date.now() - this.#warnedAt >= BACKLOG_WARNING_GAP_MS
    ) {
      this.#warnedAt = Date.now();
      log.warn(
        `deaf for about ${(backlog * HOP_SECONDS).toFixed(1)}s — ${backlog} hops had queued up. Something blocked the machine; the wake word could not be heard while it did.`,
      );
    }

    if (!speech && this.#burstPeak >= NEAR_MISS_SCORE) {
      log.info(`near miss — peak ${this.#burstPeak.toFixed(6)}, needed ${threshold}`);
    }
    // What is left of the phrase scores high too, and is no miss.
    if (fired) this.#coolAt = this.#hops + Math.ceil(cooldownMs / SECOND_MS / HOP_SECONDS);
    const counts = speech && this.#hops > this.#coolAt;
    this.#burstPeak = counts ? Math.max(this.#burstPeak, score) : 0;
  }
}
