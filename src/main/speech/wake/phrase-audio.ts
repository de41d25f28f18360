// The last few seconds of the microphone, kept so that a wake can be checked against what was really said.
import { pcmToWav } from '../../../shared/audio/wav.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { WAKE_SAMPLE_RATE } from '../../../shared/wake/wake.ts';
import type { DictationClip } from '../transcription/clip.ts';

const WAKE_CLIP_MS = 3200;
const WAKE_MIN_CLIP_SAMPLES = WAKE_SAMPLE_RATE;

export class PhraseRing {
  readonly #samples = new Float32Array(Math.round((WAKE_CLIP_MS / SECOND_MS) * WAKE_SAMPLE_RATE));
  #filled = 0;

  push(hop: Float32Array): void {
    const capacity = this.#samples.length;
    const newest = hop.subarray(-capacity);
    this.#samples.copyWithin(0, newest.length);
    this.#samples.set(newest, capacity - newest.length);
    this.#filled = Math.min(capacity, this.#filled + newest.length);
  }

  /** Oldest first. */
  snapshot(): Float32Array {
    return this.#samples.slice(this.#samples.length - this.#filled);
  }

  clear(): void {
    this.#filled = 0;
  }
}

export function wakeClip(samples: Float32Array): DictationClip {
  if (samples.length < WAKE_MIN_CLIP_SAMPLES) throw new Error('too little audio to check the phrase');
  return {
    audioBuffer: pcmToWav(samples, WAKE_SAMPLE_RATE),
    mimeType: 'audio/wav',
    durationMs: Math.round((samples.length / WAKE_SAMPLE_RATE) * SECOND_MS),
    heardSpeech: true,
    appContext: 'agent',
    formatMode: 'prose',
    pcm: samples,
  };
}
