// Leaves each piece of a dictation only the sound that is its own, so that no word is heard twice.
import type { RecorderSettings } from './recording.ts';
import { cutRecording } from './cut-recording.ts';
import { decodeToPcm16k, needsSamples } from './local-decoding.ts';
import { SampleParter } from './part-samples.ts';

export interface PartedPiece {
  audio: Uint8Array;
  /** For the offline recogniser, where that may be used. */
  samples: Float32Array | undefined;
  /** How much of its sound the next piece has too. */
  overlapMs: number;
}

/** Takes the pieces in their order. */
export class PieceParter {
  readonly #settings: () => RecorderSettings;
  readonly #sounds = new SampleParter();

  constructor(settings: () => RecorderSettings) {
    this.#settings = settings;
  }

  /** `overlapMs` is what the next piece has recorded too. `label` names the piece in the log. */
  async part(index: number, audio: Uint8Array, overlapMs: number, label: string): Promise<PartedPiece> {
    const isForRecogniser = await needsSamples(this.#settings().transcription);
    const isAlone = index === 0 && overlapMs === 0;
    const samples = isAlone && !isForRecogniser ? undefined : await decodeToPcm16k(audio, label);
    if (!samples) return { audio, samples, overlapMs };
    const { start, end } = this.#sounds.part(index, samples, overlapMs);
    const isWhole = start === 0 && end === samples.length;
    const own = isWhole ? audio : await this.#cut(audio, start / samples.length, end / samples.length);
    return {
      audio: own ?? audio,
      samples: isForRecogniser ? samples.slice(own ? start : 0, own ? end : samples.length) : undefined,
      overlapMs: own && end < samples.length ? 0 : overlapMs,
    };
  }

  async #cut(audio: Uint8Array, from: number, to: number): Promise<Uint8Array | undefined> {
    try {
      return await cutRecording(audio, from, to);
    } catch (error) {
      console.warn('[dictation] a piece keeps the sound that its neighbour has too:', error);
      return undefined;
    }
  }
}
