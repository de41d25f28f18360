// Tells who talks when, and what each voice is like, with two neural networks.
import type { InferenceSession, Tensor } from 'onnxruntime-node';
import { concatFloat32 } from '../../../../../shared/basics/typed-arrays.ts';
import type { MeetChannel } from '../../../../../shared/meetings/segments.ts';
import {
  type AnalysedWindow,
  type EnrolmentPrints,
  SAMPLE_RATE,
  SAMPLES_PER_MS,
  type SpeakerRun,
} from '../records.ts';
import { fbank, FBANK_BINS } from './fbank.ts';
import {
  decodePowerset,
  findRuns,
  frameCentre,
  FRAMES_PER_WINDOW,
  LOCAL_SPEAKERS,
  planWindows,
  type Range,
  rangesLength,
  speakerRanges,
  WINDOW_SAMPLES,
} from './windows.ts';

const SESSION_OPTIONS = {
  intraOpNumThreads: 2,
  interOpNumThreads: 1,
  graphOptimizationLevel: 'all',
} as const;

/** The least speech that a voice is taken from. */
const MIN_EMBED_MS = 250;
const MIN_EMBED_FRAMES = 10;

const PRINT_SAMPLES = 3 * SAMPLE_RATE;
const MIN_PRINT_SAMPLES = 1.5 * SAMPLE_RATE;

export interface ModelPaths {
  segmentation: string;
  embedding: string;
}

/** What is used of the package, which is loaded only when a meeting needs it. */
export type OnnxRuntime = Pick<typeof import('onnxruntime-node'), 'InferenceSession' | 'Tensor'>;

export class DiarizeEngine {
  readonly #runtime: OnnxRuntime;
  readonly #segmentation: InferenceSession;
  readonly #embedding: InferenceSession;

  private constructor(runtime: OnnxRuntime, segmentation: InferenceSession, embedding: InferenceSession) {
    this.#runtime = runtime;
    this.#segmentation = segmentation;
    this.#embedding = embedding;
  }

  static async load(runtime: OnnxRuntime, paths: ModelPaths): Promise<DiarizeEngine> {
    const [segmentation, embedding] = await Promise.all([
      runtime.InferenceSession.create(paths.segmentation, SESSION_OPTIONS),
      runtime.InferenceSession.create(paths.embedding, SESSION_OPTIONS),
    ]);
    return new DiarizeEngine(runtime, segmentation, embedding);
  }

  /** Null for too little sound. */
  async embed(samples: Float32Array): Promise<Float32Array | null> {
    const { data, frames } = fbank(samples);
    return frames < MIN_EMBED_FRAMES ? null : this.#run(this.#embedding, data, [1, frames, FBANK_BINS]);
  }

  /** Who talks in each frame of a whole window. */
  async segment(window: Float32Array): Promise<Uint8Array> {
    return decodePowerset(
      await this.#run(this.#segmentation, window, [1, 1, WINDOW_SAMPLES]),
      FRAMES_PER_WINDOW,
    );
  }

  async analyse(pcm: Float32Array, offsetMs: number, channel: MeetChannel): Promise<AnalysedWindow[]> {
    const windows: AnalysedWindow[] = [];
    for (const start of planWindows(pcm.length)) {
      const sound = pcm.subarray(start, start + WINDOW_SAMPLES);
      const window = new Float32Array(WINDOW_SAMPLES);
      window.set(sound);
      const activity = await this.segment(window);
      let validFrames = FRAMES_PER_WINDOW;
      while (validFrames > 0 && frameCentre(validFrames - 1) >= sound.length) validFrames--;
      activity.fill(0, validFrames * LOCAL_SPEAKERS);
      const runs = await this.#runsIn(activity, validFrames, sound);
      windows.push({ channel, startMs: offsetMs + start / SAMPLES_PER_MS, validFrames, activity, runs });
    }
    return windows;
  }

  /** The voice of somebody who reads alone, in pieces of three seconds. */
  async enrolmentPrints(pcm: Float32Array): Promise<EnrolmentPrints> {
    const pieces: Float32Array[] = [];
    // Windows overlap, and each sample counts once.
    let heardTo = 0;
    for (const { startMs, activity } of await this.analyse(pcm, 0, 'mic')) {
      const windowStart = Math.round(startMs * SAMPLES_PER_MS);
      const limit = Math.min(WINDOW_SAMPLES, pcm.length - windowStart);
      for (let speaker = 0; speaker < LOCAL_SPEAKERS; speaker++) {
        for (const [start, end] of speakerRanges(activity, {
          speaker,
          alone: true,
          to: FRAMES_PER_WINDOW,
          limit,
        })) {
          if (windowStart + end <= heardTo) continue;
          pieces.push(pcm.subarray(Math.max(windowStart + start, heardTo), windowStart + end));
          heardTo = windowStart + end;
        }
      }
    }
    const speech = concatFloat32(pieces);
    const prints: Float32Array[] = [];
    for (let start = 0; speech.length - start >= MIN_PRINT_SAMPLES; start += PRINT_SAMPLES) {
      const print = await this.embed(speech.subarray(start, start + PRINT_SAMPLES));
      if (print) prints.push(print);
    }
    return { prints, speechMs: speech.length / SAMPLES_PER_MS };
  }

  async #runsIn(activity: Uint8Array, validFrames: number, sound: Float32Array): Promise<SpeakerRun[]> {
    const runs: SpeakerRun[] = [];
    for (let speaker = 0; speaker < LOCAL_SPEAKERS; speaker++) {
      for (const [from, to] of findRuns(activity, validFrames, speaker)) {
        const within = { speaker, from, to, limit: sound.length };
        const alone = speakerRanges(activity, { ...within, alone: true });
        const enough = rangesLength(alone) >= MIN_EMBED_MS * SAMPLES_PER_MS;
        // Talk over others blurs the voice.
        const ranges = enough ? alone : speakerRanges(activity, { ...within, alone: false });
        runs.push({ speaker, from, to, ...(await this.#voiceIn(sound, ranges)) });
      }
    }
    return runs;
  }

  async #voiceIn(
    sound: Float32Array,
    ranges: readonly Range[],
  ): Promise<Pick<SpeakerRun, 'embedding' | 'embeddedMs'>> {
    const ms = rangesLength(ranges) / SAMPLES_PER_MS;
    const pieces = ranges.map(([start, end]) => sound.subarray(start, end));
    const embedding = ms >= MIN_EMBED_MS ? await this.embed(concatFloat32(pieces)) : null;
    return { embedding, embeddedMs: embedding ? ms : 0 };
  }

  /** Models are addressed by the place of their input and output, whatever these are called. */
  async #run(session: InferenceSession, data: Float32Array, shape: number[]): Promise<Float32Array> {
    const input: Tensor = new this.#runtime.Tensor('float32', data, shape);
    const outputs = await session.run({ [session.inputNames[0] ?? '']: input });
    const output = outputs[session.outputNames[0] ?? '']?.data;
    if (!(output instanceof Float32Array)) throw new Error('the model answered something else than numbers');
    return output.slice();
  }
}
