// The H.264 level, bitrate and encoder configuration for a picture of a given size and rate.

/** Levels with the most macroblocks in a frame and in a second: the standard's table, from 3.1. */
const LEVELS: readonly (readonly [level: number, frameBlocks: number, blocksPerSecond: number])[] = [
  [31, 3600, 108_000],
  [32, 5120, 216_000],
  [40, 8192, 245_760],
  [42, 8704, 522_240],
  [50, 22_080, 589_824],
  [51, 36_864, 983_040],
  [52, 36_864, 2_073_600],
  [60, 139_264, 4_177_920],
  [61, 139_264, 8_355_840],
  [62, 139_264, 16_711_680],
];
const HIGHEST_LEVEL = 62;
const BLOCK = 16;

const LEAST_BITRATE = 3_000_000;
const MOST_BITRATE = 60_000_000;

export type H264Profile = 'high' | 'main' | 'baseline';

/** The profile and constraint bytes of the codec string, in the order in which they are tried. */
export const PROFILES: readonly (readonly [H264Profile, codecPrefix: string])[] = [
  ['high', 'avc1.6400'],
  ['main', 'avc1.4D40'],
  ['baseline', 'avc1.42E0'],
];

/** 31 stands for level 3.1. */
export function h264Level(width: number, height: number, fps: number): number {
  const blocks = Math.ceil(width / BLOCK) * Math.ceil(height / BLOCK);
  const fits = LEVELS.find(([, frameBlocks, blocksPerSecond]) => {
    const longestSide = Math.sqrt(8 * frameBlocks) * BLOCK;
    return blocks <= frameBlocks && blocks * fps <= blocksPerSecond && Math.max(width, height) <= longestSide;
  });
  return fits?.[0] ?? HIGHEST_LEVEL;
}

export function levelDigits(level: number): string {
  return level.toString(16).toUpperCase().padStart(2, '0');
}

export function videoBitrate(width: number, height: number, fps: number): number {
  const bitsPerPixel = fps > 30 ? 0.13 : 0.2;
  const wanted = width * height * fps * bitsPerPixel;
  return Math.round(Math.min(MOST_BITRATE, Math.max(LEAST_BITRATE, wanted)));
}

export function videoEncoderConfig(
  width: number,
  height: number,
  fps: number,
  codec: string,
  hardware: boolean,
  mostBitrate = Infinity,
): VideoEncoderConfig {
  return {
    codec,
    width,
    height,
    displayWidth: width,
    displayHeight: height,
    framerate: fps,
    bitrate: Math.min(mostBitrate, videoBitrate(width, height, fps)),
    bitrateMode: 'variable',
    hardwareAcceleration: hardware ? 'prefer-hardware' : 'prefer-software',
    latencyMode: 'quality',
    avc: { format: 'avc' },
  };
}
