// Reads a recording's sound in pieces, for speech-to-text or to tell how loud it is. Each is decoded only when it is
// asked for.
import { resample } from '../../../shared/audio/resample.ts';
import { pcmToWav } from '../../../shared/audio/wav.ts';
import { roundTo } from '../../../shared/basics/numbers.ts';
import { oneAtATime } from '../../../shared/basics/in-turn.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { toBase64 } from '../../../shared/basics/base64.ts';
import { meanOf } from '../../../shared/audio/mean.ts';
import { grantedFile } from '../footage/granted-file.ts';
import { RecordingSound } from '../sound/recording.ts';

const SPEECH_RATE = 16_000;
const QUIETEST_DB = -100;
/** Divisible by three, so that each part is whole base64. */
const PART_BYTES = 600_000;

let sound: RecordingSound | null = null;
const made = new Map<number, Uint8Array>();
let lastMade = 0;
/** Two pieces at once would take twice the memory, and be no faster. */
const inTurn = oneAtATime();

/** How long the sound is, in milliseconds: 0 for a recording without any. */
export async function openSound(address: string): Promise<number> {
  sound = await RecordingSound.open(grantedFile(address));
  return Math.round((sound?.duration ?? 0) * SECOND_MS);
}

/** One channel at the rate of speech. */
function samplesOf(fromMs: number, toMs: number): Promise<Float32Array> {
  return inTurn(async () => {
    const cut = await sound?.cut(fromMs / SECOND_MS, toMs / SECOND_MS);
    return cut
      ? resample(meanOf(cut), cut.sampleRate, SPEECH_RATE)
      : new Float32Array(((toMs - fromMs) * SPEECH_RATE) / SECOND_MS);
  });
}

/** Makes a WAV file of a stretch, and gives the number under which `takeBytes` hands it over. */
export async function cutSound(fromMs: number, toMs: number): Promise<number> {
  const wav = pcmToWav(await samplesOf(fromMs, toMs), SPEECH_RATE);
  made.set(++lastMade, wav);
  return lastMade;
}

/** How loud each hop is, in decibels of full scale to a tenth. */
export async function measureSound(fromMs: number, toMs: number, hopMs: number): Promise<number[]> {
  if (sound?.breaksOff) throw new Error('the file breaks off before its end');
  const samples = await samplesOf(fromMs, toMs);
  const hop = Math.round((SPEECH_RATE * hopMs) / SECOND_MS);
  return Array.from({ length: Math.ceil(samples.length / hop) }, (_, at) => {
    const heard = samples.subarray(at * hop, (at + 1) * hop);
    let power = 0;
    for (const sample of heard) power += sample * sample;
    const level = 20 * Math.log10(Math.sqrt(power / heard.length) + 1e-9);
    return roundTo(Math.max(QUIETEST_DB, level), 1);
  });
}

/** The next bytes of a file in base64, and nothing after its end. A whole one would hold the main process up. */
export async function takeBytes(piece: number): Promise<string> {
  const left = made.get(piece) ?? new Uint8Array();
  if (left.length > PART_BYTES) made.set(piece, left.subarray(PART_BYTES));
  else made.delete(piece);
  return toBase64(left.subarray(0, PART_BYTES));
}
