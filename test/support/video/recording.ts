// Recordings as a user's camera might write them, with each frame's number in a bar of cells.
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { ffmpeg } from './ffmpeg.ts';
import { rawFrame } from './raw-painter.ts';

export interface RecordingOptions {
  frames: number;
  fps: number;
  width: number;
  height: number;
  /** Stored lying on its side, with a note to turn it. */
  isTurned?: boolean;
  codec?: string[];
  isSilent?: boolean;
}

const USUAL_CODEC = ['-c:v', 'libx264', '-bf', '3', '-g', '50'];

/** Beeps for the first half of every second. */
const BEEPS = "aevalsrc='if(lt(mod(t,1),0.5),0.3*sin(2*PI*900*t),0)':s=48000";

/** The note to turn the picture, in the header of its track. Not every version of ffmpeg writes it. */
function noteTurn(file: string): void {
  const bytes = readFileSync(file);
  const matrix = bytes.indexOf('tkhd', bytes.lastIndexOf('moov')) + 44;
  const one = 0x10000;
  for (const [index, value] of [0, -one, 0, one, 0].entries()) bytes.writeInt32BE(value, matrix + index * 4);
  writeFileSync(file, bytes);
}

export function makeRecording(
  file: string,
  { frames, fps, width, height, isTurned = false, codec = USUAL_CODEC, isSilent = false }: RecordingOptions,
): void {
  const raw = `${file}.raw`;
  const pixels = width * height * 4;
  const pictures = Array.from({ length: frames }, (_, frame) =>
    rawFrame(frame, width, height).subarray(0, pixels),
  );
  writeFileSync(raw, Buffer.concat(pictures));
  const picture = [
    '-f',
    'rawvideo',
    '-pix_fmt',
    'bgra',
    '-s',
    `${width}x${height}`,
    '-r',
    String(fps),
    '-i',
    raw,
  ];
  const sound = isSilent ? [] : ['-f', 'lavfi', '-t', String(frames / fps), '-i', BEEPS];
  ffmpeg(
    ...picture,
    ...sound,
    ...(isTurned ? ['-vf', 'transpose=1'] : []),
    ...codec,
    '-pix_fmt',
    'yuv420p',
    file,
  );
  if (isTurned) noteTurn(file);
  rmSync(raw);
}
