// Scores the microphone, hop by hop, for the wake phrase. Sound becomes mel frames, windows of frames become
// embeddings, and the head scores the latest embeddings. The costly half runs only while somebody speaks.
import { WAKE_HOP_SAMPLES as HOP, WAKE_SAMPLE_RATE, type WakeOptions } from '../../../../shared/wake/wake.ts';
import { VOICE_WINDOW_SAMPLES } from '../../transcription/voice/window.ts';

const FRAME_LEN = 400;
const FRAME_STEP = 160;
/** The last frame of a hop reaches this far into the next. */
const LOOKAHEAD = FRAME_LEN - FRAME_STEP;
export const MEL_IN = HOP + LOOKAHEAD;
const MEL_PER_HOP = HOP / FRAME_STEP;
export const N_MELS = 32;
export const MEL_FRAMES = 76;
export const WIN_EMB = 16;
export const EMB_DIM = 96;
/** The newest frames are left out, so that the windows end where they did in training. */
const END_OFFSET = (MEL_PER_HOP - (MEL_FRAMES % MEL_PER_HOP)) % MEL_PER_HOP;
const MEL_HISTORY = MEL_FRAMES + (WIN_EMB - 1) * MEL_PER_HOP + END_OFFSET;
const HOP_MS = (HOP * 1000) / WAKE_SAMPLE_RATE;

export interface WakeModels {
  mel(audio: Float32Array): Promise<Float32Array>;
  emb(frames: Float32Array): Promise<Float32Array>;
  head(embeddings: Float32Array): Promise<number>;
  /** The probability of a voice. This model remembers what it has heard. */
  vad(samples: Float32Array): Promise<number>;
  resetVad(): void;
}

export interface HopScore {
  score: number;
  fired: boolean;
  speech: boolean;
  vad: number;
  /** Enough has been heard to score. */
  ready: boolean;
}

function shiftIn(ring: Float32Array, values: Float32Array): void {
  ring.copyWithin(0, values.length);
  ring.set(values, ring.length - values.length);
}

const hopsIn = (ms: number) => Math.ceil(ms / HOP_MS);

export class WakeDetector {
  options: WakeOptions;
  readonly #models: WakeModels;
  readonly #frames = new Float32Array(MEL_HISTORY * N_MELS);
  readonly #embeddings = new Float32Array(WIN_EMB * EMB_DIM);
  #previousHop: Float32Array | undefined;
  #framesFilled = 0;
  #primed = false;
  #speechHold = 0;
  #run = 0;
  #hops = 0;
  #lastFireHop = -Infinity;

  constructor(models: WakeModels, options: WakeOptions) {
    this.#models = models;
    this.options = options;
  }

  /** One at a time, in order. */
  async pushHop(samples: Float32Array): Promise<HopScore> {
    if (samples.length !== HOP) throw new Error(`expected ${HOP} samples, got ${samples.length}`);
    this.#hops++;
    await this.#addFrames(samples);
    const { vadGate, vadThreshold, speechTailMs } = this.options;
    const vad = vadGate ? await this.#models.vad(samples.slice(0, VOICE_WINDOW_SAMPLES)) : 1;
    this.#speechHold = vad >= vadThreshold ? hopsIn(speechTailMs) : Math.max(0, this.#speechHold - 1);
    const speech = this.#speechHold > 0;
    const ready = this.#framesFilled === MEL_HISTORY;
    if (!speech) {
      this.#primed = false;
      this.#run = 0;
    }
    if (!speech || !ready) return { score: 0, fired: false, speech, vad, ready };

    await this.#addEmbeddings();
    const score = await this.#models.head(this.#embeddings);
    return { score, fired: this.#fires(score), speech, vad, ready };
  }

  /** Forgets what was heard, but not when it last fired. */
  reset(): void {
    this.#previousHop = undefined;
    this.#frames.fill(0);
    this.#embeddings.fill(0);
    this.#framesFilled = this.#speechHold = this.#run = 0;
    this.#primed = false;
    this.#models.resetVad();
  }

  async #addFrames(samples: Float32Array): Promise<void> {
    const previous = this.#previousHop;
    this.#previousHop = samples.slice();
    if (!previous) return;
    const audio = new Float32Array(MEL_IN);
    audio.set(previous);
    audio.set(samples.subarray(0, LOOKAHEAD), HOP);
    shiftIn(this.#frames, (await this.#models.mel(audio)).subarray(0, MEL_PER_HOP * N_MELS));
    this.#framesFilled = Math.min(MEL_HISTORY, this.#framesFilled + MEL_PER_HOP);
  }

  /** All of them when speech has just begun, and afterwards only the newest. */
  async #addEmbeddings(): Promise<void> {
    for (let slot = this.#primed ? WIN_EMB - 1 : 0; slot < WIN_EMB; slot++) {
      const firstFrame = slot * MEL_PER_HOP;
      const window = this.#frames.slice(firstFrame * N_MELS, (firstFrame + MEL_FRAMES) * N_MELS);
      shiftIn(this.#embeddings, (await this.#models.emb(window)).subarray(0, EMB_DIM));
    }
    this.#primed = true;
  }

  #fires(score: number): boolean {
    const { threshold, consecutive, cooldownMs } = this.options;
    this.#run = score >= threshold ? this.#run + 1 : 0;
    if (this.#run < consecutive || this.#hops - this.#lastFireHop < hopsIn(cooldownMs)) return false;
    this.#lastFireHop = this.#hops;
    this.#run = 0;
    return true;
  }
}
