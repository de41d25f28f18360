// Making media with ffmpeg, and judging videos with it: an outsider's view of what the program wrote.
import { execFileSync } from 'node:child_process';
import { asList, asNumber, asRecord, asString, parseJson } from '../../../src/shared/basics/records.ts';
import { codeBarLayout } from '../../../src/ui/render/sources/test-card.ts';

const MOST_OUTPUT = 1024 ** 3;

export function ffmpeg(...args: string[]): Buffer {
  return execFileSync('ffmpeg', ['-v', 'error', '-y', ...args], { maxBuffer: MOST_OUTPUT });
}

export interface StreamFacts {
  codec: string;
  profile: string;
  width: number;
  height: number;
  rate: string;
  seconds: number;
  /** Counted by decoding them. */
  frames: number;
}

export function probe(file: string): { video: StreamFacts; audio: StreamFacts | undefined } {
  const asked = ['-v', 'error', '-count_frames', '-show_streams', '-of', 'json', file];
  const { streams } = asRecord(parseJson(execFileSync('ffprobe', asked, { encoding: 'utf8' })));
  const factsOf = (type: string): StreamFacts | undefined => {
    const stream = asList(streams)
      .map(asRecord)
      .find(({ codec_type: found }) => found === type);
    return (
      stream && {
        codec: asString(stream.codec_name),
        profile: asString(stream.profile),
        width: asNumber(stream.width),
        height: asNumber(stream.height),
        rate: asString(stream.r_frame_rate),
        seconds: Number(stream.duration),
        frames: Number(stream.nb_read_frames),
      }
    );
  };
  const video = factsOf('video');
  if (!video) throw new Error(`${file} has no picture.`);
  return { video, audio: factsOf('audio') };
}

/** Each frame's pixels, three bytes each. */
export function decodeFrames(file: string): { width: number; height: number; frames: Buffer[] } {
  const { width, height } = probe(file).video;
  const pixels = ffmpeg('-i', file, '-f', 'rawvideo', '-pix_fmt', 'rgb24', '-fps_mode', 'passthrough', '-');
  const bytes = width * height * 3;
  const count = Math.floor(pixels.length / bytes);
  const frames = Array.from({ length: count }, (_, at) => pixels.subarray(at * bytes, (at + 1) * bytes));
  return { width, height, frames };
}

/** What the bar of cells says on each frame of a test card. */
export function cardNumbers(file: string): number[] {
  const { width, height, frames } = decodeFrames(file);
  const { cell, x, y, h } = codeBarLayout(width, height);
  const row = Math.round(y + h / 2);
  return frames.map((pixels) => {
    let number = 0;
    for (let index = 0; index < 12; index++) {
      const column = Math.round(x + (index + 0.5) * cell);
      number = number * 2 + ((pixels[(row * width + column) * 3] ?? 0) > 127 ? 1 : 0);
    }
    return number;
  });
}

const SOUND_RATE = 48_000;

/** One channel of a file's sound. */
export function decodeSound(file: string): Float32Array {
  const bytes = ffmpeg(
    '-i',
    file,
    '-map',
    '0:a',
    '-af',
    'pan=mono|c0=c0',
    '-ar',
    String(SOUND_RATE),
    '-f',
    'f32le',
    '-',
  );
  return new Float32Array(Uint8Array.from(bytes).buffer);
}

/** How strong a tone is between two moments, in decibels of a full sine. */
export function toneLevel(sound: Float32Array, pitch: number, from: number, to: number): number {
  const start = Math.round(from * SOUND_RATE);
  const end = Math.min(sound.length, Math.round(to * SOUND_RATE));
  let [real, imaginary] = [0, 0];
  for (let at = start; at < end; at++) {
    const turn = (2 * Math.PI * pitch * at) / SOUND_RATE;
    real += (sound[at] ?? 0) * Math.cos(turn);
    imaginary += (sound[at] ?? 0) * Math.sin(turn);
  }
  return 20 * Math.log10((2 * Math.hypot(real, imaginary)) / (end - start) + 1e-9);
}
