// The offline recogniser needs plain samples, and only a page can decode a recording into them.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { decodeMono } from '../../../kit/sound/mono.ts';

type Engine = Settings['transcription'];

const SAMPLE_RATE = 16_000;
const AVAILABILITY_KEPT_MS = 15 * SECOND_MS;

const decoder = lazy(() => new OfflineAudioContext({ length: 1, sampleRate: SAMPLE_RATE }));
let availability: { askedAt: number; answer: Promise<boolean> } | undefined;

function recogniserAvailable(): Promise<boolean> {
  if (!availability || Date.now() - availability.askedAt >= AVAILABILITY_KEPT_MS) {
    const answer = dorvane.local.status().then(
      ({ ready, downloaded }) => ready || downloaded.length > 0,
      () => false,
    );
    availability = { askedAt: Date.now(), answer };
  }
  return availability.answer;
}

export async function needsSamples(engine: Engine): Promise<boolean> {
  if (engine !== 'auto') return engine === 'local';
  return !navigator.onLine || recogniserAvailable();
}

/** 16 kHz mono. `label` names the audio in the log. */
export async function decodeToPcm16k(audio: Uint8Array, label: string): Promise<Float32Array | undefined> {
  if (audio.length === 0) return undefined;
  try {
    return await decodeMono(decoder(), audio);
  } catch (error) {
    console.warn(`[pcm] could not decode ${label} for the local recogniser:`, error);
    return undefined;
  }
}

/** Undefined where the offline recogniser will not be used. */
export async function samplesFor(engine: Engine, audio: Uint8Array, label: string) {
  return (await needsSamples(engine)) ? decodeToPcm16k(audio, label) : undefined;
}
