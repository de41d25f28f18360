// The last few seconds of the microphone, kept so that a wake can be checked against what was really said.
import { rmsOf } from '../../../shared/audio/levels.ts';
import { pcmToWav } from '../../../shared/audio/wav.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { WAKE_SAMPLE_RATE } from '../../../shared/wake/wake.ts';
import type { DictationClip } from '../transcription/clip.ts';

const WAKE_CLIP_MS = 3200;
const WAKE_MIN_CLIP_SAMPLES = WAKE_SAMPLE_RATE;
/** How long after a wake the sound is worth checking: cut off in the middle of a word, it comes out as something else. */
export const WAKE_AFTERMATH_MS = 800;
/** The phrase itself, and what followed it. */
const PHRASE_SAMPLES = (2 + WAKE_AFTERMATH_MS / SECOND_MS) * WAKE_SAMPLE_RATE;
/** Sound this loud, next to the phrase, is somebody talking. */
const TALK_SHARE = 0.25;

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

/** Talk just before the phrase draws the recogniser away from it. */
function withoutTalkBefore(heard: Float32Array): Float32Array {
  const phrase = heard.subarray(-PHRASE_SAMPLES);
  const before = heard.subarray(0, heard.length - phrase.length);
  return before.length > 0 && rmsOf(before) > TALK_SHARE * rmsOf(phrase) ? phrase.slice() : heard;
}

export function wakeClip(heard: Float32Array): DictationClip {
  if (heard.length < WAKE_MIN_CLIP_SAMPLES) throw new Error('too little audio to check the phrase');
  const samples = withoutTalkBefore(heard);
  return {
    audioBuffer: pcmToWav(samples, WAKE_SAMPLE_RATE),
    mimeType: 'audio/wav',
    durationMs: Math.round((samples.length / WAKE_SAMPLE_RATE) * SECOND_MS),
    heardSpeech: true,
    appContext: 'agent',
    formatMode: 'prose',
    pcm: samples,
    // Pinned to another language, the recogniser never writes the name.
    forceLanguage: 'en',
    // What a small one writes for a name that it does not know is "Norden", "doored in" or nothing at all.
    expected: { opening: 'Okay,', words: 'Dorvane' },
  };
}
