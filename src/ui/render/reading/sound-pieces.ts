// Cuts a recording's sound into pieces for speech-to-text, each decoded only when it is asked for.
import { resample } from '../../../shared/audio/resample.ts';
import { pcmToWav } from '../../../shared/audio/wav.ts';
import { oneAtATime } from '../../../shared/basics/in-turn.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { toBase64 } from '../../../shared/basics/base64.ts';
import { meanOf } from '../../../shared/audio/mean.ts';
import { RecordingSound } from '../sound/recording.ts';

const SPEECH_RATE = 16_000;

let sound: RecordingSound | null = null;
/** Two pieces at once would take twice the memory, and be no faster. */
const inTurn = oneAtATime();

/** How long the sound is, in milliseconds: 0 for a recording without any. */
export async function openSound(address: string): Promise<number> {
  // The file lies on this computer, so a failed read will not get better.
  sound = await RecordingSound.open(({ UrlSource }) => new UrlSource(address, { getRetryDelay: () => null }));
  return Math.round((sound?.duration ?? 0) * SECOND_MS);
}

/** A WAV file in base64. */
export function cutSound(fromMs: number, toMs: number): Promise<string> {
  return inTurn(async () => {
    const cut = await sound?.cut(fromMs / SECOND_MS, toMs / SECOND_MS);
    const samples = cut
      ? resample(meanOf(cut), cut.sampleRate, SPEECH_RATE)
      : new Float32Array(((toMs - fromMs) * SPEECH_RATE) / SECOND_MS);
    return toBase64(pcmToWav(samples, SPEECH_RATE));
  });
}
