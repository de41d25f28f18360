// Encodes sound as a voice note, with whichever encoder a page offers.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { SECOND_MS, within } from '../../../../shared/basics/time.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { ScriptPage } from '../../../core/windows/script-page.ts';
import { encodeScript, handOver, PREPARE, recordScript } from './encoder-page.ts';
import { oggOf, opusIn, type OpusSound } from './opus-note.ts';
import { type MonoAudio, toPcm16 } from './samples.ts';

const MAX_VOICE_SECONDS = 180;
const RECORDER_MAX_SECONDS = 120;
const ENCODER_LIMIT_MS = 60 * SECOND_MS;
/** Of samples in one script. A multiple of three, so that the pieces join as Base64. */
const PIECE_BYTES = 3 * 32 * 1024;

export interface EncodedNote {
  bytes: Uint8Array;
  format: 'ogg' | 'm4a';
  seconds: number;
}

/** What a page can encode with: its Opus encoder, and what its recorder writes. */
export interface EncoderCapabilities {
  encoder: boolean;
  ogg: boolean;
  webm: boolean;
  mp4: boolean;
}

type EncodingChoice =
  | { path: 'encoder'; container: 'ogg' }
  | { path: 'recorder'; type: string; container: 'ogg' | 'webm' | 'm4a' };

/** Null when no note can be made. */
export function chooseVoiceEncoding(can: EncoderCapabilities, seconds: number): EncodingChoice | null {
  if (!(seconds > 0) || seconds > MAX_VOICE_SECONDS) return null;
  if (can.encoder) return { path: 'encoder', container: 'ogg' };
  // A recorder takes as long as the sound lasts.
  if (seconds > RECORDER_MAX_SECONDS) return null;
  if (can.ogg) return { path: 'recorder', type: 'audio/ogg;codecs=opus', container: 'ogg' };
  if (can.webm) return { path: 'recorder', type: 'audio/webm;codecs=opus', container: 'webm' };
  return can.mp4 ? { path: 'recorder', type: 'audio/mp4', container: 'm4a' } : null;
}

function readCapabilities(value: unknown): EncoderCapabilities {
  const { encoder, ogg, webm, mp4 } = asRecord(value);
  return { encoder: encoder === true, ogg: ogg === true, webm: webm === true, mp4: mp4 === true };
}

const decoded = (base64: unknown) => Buffer.from(asString(base64), 'base64');

/** The packets come as one piece, with the length of each. */
async function encodedSound({ packets, lengths, head }: UnknownRecord): Promise<OpusSound> {
  const { EncodedPacket } = await import('mediabunny');
  const bytes = decoded(packets);
  let end = 0;
  return {
    // They follow each other, and each tells how long it is.
    packets: asList(lengths).map(
      (length) => new EncodedPacket(bytes.subarray(end, (end += asNumber(length))), 'key', 0, 0),
    ),
    head: decoded(head),
  };
}

async function inTime(ms: number, work: Promise<unknown>): Promise<unknown> {
  const late = Symbol('late');
  const result = await within(ms, work, late);
  if (result === late) throw new Error('the voice note took too long to make');
  return result;
}

/** Runs a script in the page, and gives its value. */
type Run = (script: string) => Promise<unknown>;

async function handOverAll(run: Run, samples: Float32Array): Promise<void> {
  const pace = pacer();
  const pieceSamples = PIECE_BYTES / 2;
  for (let at = 0; at < samples.length; at += pieceSamples) {
    const bytes = toPcm16(samples.subarray(at, at + pieceSamples));
    await run(handOver(Buffer.from(bytes).toString('base64')));
    await pace();
  }
}

/** Null when the sound is too long, or the page cannot encode it. */
export async function encodeInPage(run: Run, audio: MonoAudio): Promise<EncodedNote | null> {
  const { samples, rate } = audio;
  const seconds = samples.length / rate;
  const choice = chooseVoiceEncoding(readCapabilities(await run(PREPARE)), seconds);
  if (!choice) return null;
  await handOverAll(run, samples);
  if (choice.path === 'recorder') {
    const limit = (seconds + 30) * SECOND_MS;
    const recording = decoded(await inTime(limit, run(recordScript(rate, choice.type))));
    if (choice.container === 'm4a') return { bytes: recording, format: 'm4a', seconds };
    const sound = await opusIn(recording);
    return sound && { bytes: await oggOf(sound), format: 'ogg', seconds };
  }
  const encoded = asRecord(await inTime(ENCODER_LIMIT_MS, run(encodeScript(rate))));
  return { bytes: await oggOf(await encodedSound(encoded)), format: 'ogg', seconds };
}

export async function encodeVoiceNote(audio: MonoAudio): Promise<EncodedNote | null> {
  const page = new ScriptPage('voice-note');
  try {
    await page.load();
    return await encodeInPage((script) => page.run(script), audio);
  } finally {
    page.close();
  }
}
