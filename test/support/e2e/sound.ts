// Making sound for the microphone, and measuring what was recorded.
import { execFileSync } from 'node:child_process';
import { rmsOf } from '../../../src/shared/audio/levels.ts';

export const RATE = 16_000;
const WINDOW = RATE / 50;
const RAW = ['-f', 'f32le', '-ar', String(RATE), '-ac', '1'];

function ffmpeg(args: string[], input?: Uint8Array): Buffer {
  return execFileSync('ffmpeg', ['-v', 'error', '-y', ...args], { input, maxBuffer: 2 ** 26 });
}

export function decode(audio: Uint8Array): Float32Array {
  return new Float32Array(Uint8Array.from(ffmpeg(['-i', '-', ...RAW, '-'], audio)).buffer);
}

/** What a source of ffmpeg's lavfi device sounds like. */
export function soundOf(source: string): Float32Array {
  return new Float32Array(Uint8Array.from(ffmpeg(['-f', 'lavfi', '-i', source, ...RAW, '-'])).buffer);
}

/** "slt" is a woman, "rms" and "awb" are men. */
export function spoken(sentence: string, voice = 'slt'): Float32Array {
  return soundOf(`flite=voice=${voice}:text='${sentence}'`);
}

export function silence(seconds: number): Float32Array {
  return new Float32Array(seconds * RATE);
}

export function joined(parts: Float32Array[]): Float32Array {
  return Float32Array.from(parts.flatMap((part) => Array.from(part)));
}

export function writeWav(file: string, samples: Float32Array): string {
  ffmpeg([...RAW, '-i', '-', file], new Uint8Array(samples.buffer));
  return file;
}

/** As a phone records a voice note. */
export function oggOpus(samples: Float32Array): Buffer {
  return ffmpeg([...RAW, '-i', '-', '-c:a', 'libopus', '-f', 'ogg', '-'], new Uint8Array(samples.buffer));
}

export function codecOf(audio: Uint8Array): string {
  const args = ['-v', 'error', '-show_entries', 'stream=codec_name', '-of', 'csv=p=0', '-'];
  return execFileSync('ffprobe', args, { input: audio, encoding: 'utf8' }).trim();
}

function windowLevels(samples: Float32Array): number[] {
  return Array.from({ length: samples.length / WINDOW }, (_, index) =>
    rmsOf(samples.subarray(index * WINDOW, (index + 1) * WINDOW)),
  );
}

export function loudestLevel(samples: Float32Array): number {
  return Math.max(...windowLevels(samples));
}

/** The time for which the sound is within 26 dB of its loudest. */
export function voicedSeconds(samples: Float32Array): number {
  const least = loudestLevel(samples) / 20;
  return (windowLevels(samples).filter((level) => level > least).length * WINDOW) / RATE;
}
