import { expect, it } from 'vitest';
import { h264Level, levelDigits, videoBitrate } from './h264.ts';

it.each([
  [1080, 1920, 30, '28', 12_441_600],
  [1080, 1080, 30, '20', 6_998_400],
  [1920, 1080, 60, '2A', 16_174_080],
  [3840, 2160, 60, '34', 60_000_000],
  [240, 240, 30, '1F', 3_000_000],
])('encodes %i×%i at %i with level %s', (width, height, fps, digits, bitrate) => {
  expect([levelDigits(h264Level(width, height, fps)), videoBitrate(width, height, fps)]).toEqual([
    digits,
    bitrate,
  ]);
});
