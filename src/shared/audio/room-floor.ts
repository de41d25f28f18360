// Follows the room's noise, so that what counts as speech suits a quiet study and a busy office alike.
import { clamp } from '../basics/numbers.ts';
import { positiveOr, smoothing } from './levels.ts';

const VAD_SPEECH_MIN = 0.0025;
const VAD_SPEECH_MAX = 0.012;
const VAD_RESUME_MIN = 0.0016;
const VAD_RESUME_MAX = 0.0072;
const SPEECH_FACTOR = 3.2;
const RESUME_FACTOR = 2;
const RISE_MS = 10_000;
const DIGITAL_SILENCE = 0.00001;

/** The corner of the filter that takes rumble out of the dictation microphone. */
export const DICTATION_HIGHPASS_HZ = 80;

export interface RoomThresholds {
  floor: number;
  speech: number;
  /** The lower level at which a paused recording goes on. */
  resume: number;
}

export class RoomFloor {
  readonly #rise: number;
  #floor = 0;

  constructor(updateIntervalMs = 100) {
    this.#rise = smoothing(updateIntervalMs, RISE_MS);
  }

  /** The floor falls at once, and rises slowly in the logarithmic domain. */
  update(reading: number): RoomThresholds {
    const level = positiveOr(reading, DIGITAL_SILENCE);
    if (this.#floor === 0 || level <= this.#floor) this.#floor = level;
    else this.#floor *= (level / this.#floor) ** this.#rise;
    return this.thresholds();
  }

  thresholds(): RoomThresholds {
    return {
      floor: this.#floor,
      speech: clamp(this.#floor * SPEECH_FACTOR, VAD_SPEECH_MIN, VAD_SPEECH_MAX),
      resume: clamp(this.#floor * RESUME_FACTOR, VAD_RESUME_MIN, VAD_RESUME_MAX),
    };
  }
}
