// How long a sound file is, as its header tells. Nothing is decoded.
import { type FileHandle, open } from 'node:fs/promises';
import { extname } from 'node:path';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { readAt } from '../../../core/files/read-range.ts';
import { wavSeconds } from '../../video-render/voice/wav-seconds.ts';

const HEAD_BYTES = 256 * 1024;
const MOOV_BYTES = 1024 * 1024;
/** A counter of an MP3's frames stands this close to the start of its first one. */
const COUNTER_WITHIN = 64;

interface SoundFile {
  handle: FileHandle;
  bytes: number;
  head: Buffer;
}

type Reader = (file: SoundFile) => number | null | Promise<number | null>;

const textAt = (bytes: Buffer, at: number, length = 4) => bytes.toString('latin1', at, at + length);

function wavDuration({ head, bytes }: SoundFile): number | null {
  if (textAt(head, 8) !== 'WAVE') return null;
  return wavSeconds(head, bytes) * SECOND_MS || null;
}

function flacDuration({ head }: SoundFile): number | null {
  if (textAt(head, 0) !== 'fLaC') return null;
  const facts = head.subarray(8);
  const rate = facts.readUIntBE(10, 3) >> 4;
  const samples = ((facts[13] ?? 0) & 0x0f) * 2 ** 32 + facts.readUInt32BE(14);
  return rate ? (samples / rate) * 1000 : null;
}

function movieDuration(moov: Buffer): number | null {
  const at = moov.indexOf('mvhd', 0, 'latin1');
  if (at === -1) return null;
  const isLong = moov[at + 4] === 1;
  const scale = moov.readUInt32BE(at + (isLong ? 24 : 16));
  const duration = isLong ? Number(moov.readBigUInt64BE(at + 28)) : moov.readUInt32BE(at + 20);
  return scale ? (duration / scale) * 1000 : null;
}

async function mp4Duration({ handle, bytes }: SoundFile): Promise<number | null> {
  for (let at = 0; at + 8 <= bytes;) {
    const header = await readAt(handle, at, 16);
    const [short, type] = [header.readUInt32BE(0), textAt(header, 4)];
    const size = short === 1 ? Number(header.readBigUInt64BE(8)) : short || bytes - at;
    if (size < 8) return null;
    if (type === 'moov') return movieDuration(await readAt(handle, at, Math.min(size, MOOV_BYTES)));
    at += size;
  }
  return null;
}

/** Layer III's, in kbit/s. The first means a rate of the encoder's own, the last is no rate. */
const BIT_RATES = {
  mpeg1: [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 0],
  mpeg2: [0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160, 0],
};
/** By the two bits of the version: 2.5, none, 2 and 1. */
const SAMPLE_RATES = [[11_025, 12_000, 8000], [], [22_050, 24_000, 16_000], [44_100, 48_000, 32_000]];
const MPEG_1 = 3;
const LAYER_3 = 1;

function mp3Frame(head: Buffer, at: number) {
  const [sync = 0, kind = 0, rates = 0] = head.subarray(at, at + 3);
  if (sync !== 0xff || kind >> 5 !== 7 || ((kind >> 1) & 3) !== LAYER_3) return null;
  const version = (kind >> 3) & 3;
  const sampleRate = SAMPLE_RATES[version]?.[(rates >> 2) & 3];
  const bitRate = (version === MPEG_1 ? BIT_RATES.mpeg1 : BIT_RATES.mpeg2)[rates >> 4];
  return sampleRate && bitRate ? { sampleRate, bitRate, samples: version === MPEG_1 ? 1152 : 576 } : null;
}

/** How many frames the encoder says that there are. */
function countedFrames(frame: Buffer): number | null {
  const placeOf = (mark: string) => {
    const at = frame.subarray(0, COUNTER_WITHIN + mark.length).indexOf(mark, 0, 'latin1');
    return at === -1 ? Infinity : at;
  };
  const own = Math.min(placeOf('Xing'), placeOf('Info'));
  if (own !== Infinity && frame.readUInt32BE(own + 4) & 1) return frame.readUInt32BE(own + 8);
  const fraunhofer = placeOf('VBRI');
  return fraunhofer === Infinity ? null : frame.readUInt32BE(fraunhofer + 14);
}

function tagBytes(head: Buffer): number {
  if (textAt(head, 0, 3) !== 'ID3') return 0;
  return 10 + [...head.subarray(6, 10)].reduce((size, byte) => size * 128 + (byte & 127), 0);
}

async function mp3Duration({ handle, bytes, head }: SoundFile): Promise<number | null> {
  // The picture in a tag can be larger than the head.
  const start = tagBytes(head);
  const sound = start > 0 ? await readAt(handle, start, HEAD_BYTES) : head;
  for (let at = sound.indexOf(0xff); at !== -1; at = sound.indexOf(0xff, at + 1)) {
    const frame = mp3Frame(sound, at);
    if (!frame) continue;
    const frames = countedFrames(sound.subarray(at));
    if (frames !== null) return ((frames * frame.samples) / frame.sampleRate) * 1000;
    return ((bytes - start - at) * 8) / frame.bitRate;
  }
  return null;
}

const MP4_KINDS = ['mp4', 'm4a', 'mov', 'aac', 'm4v'].map((kind) => [`.${kind}`, mp4Duration] as const);
const READERS = new Map<string, Reader>([
  ...MP4_KINDS,
  ['.wav', wavDuration],
  ['.flac', flacDuration],
  ['.mp3', mp3Duration],
]);

/** In milliseconds; null when it cannot be told. Never throws. */
export async function audioDurationMs(path: string): Promise<number | null> {
  let handle: FileHandle | undefined;
  try {
    handle = await open(path);
    const { size: bytes } = await handle.stat();
    const file = { handle, bytes, head: await readAt(handle, 0, HEAD_BYTES) };
    const read = READERS.get(extname(path).toLowerCase());
    return read ? await read(file) : (wavDuration(file) ?? flacDuration(file));
  } catch {
    return null;
  } finally {
    await handle?.close().catch(() => {});
  }
}
