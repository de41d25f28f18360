// Makes a video fit into a file of a given size: at a lower rate first, then in a smaller picture. What nobody could
// watch any more is refused.
import { describeSize } from '../../../../shared/text/file-size.ts';
import type { EncodingRates } from '../../../../shared/video-render/port-messages.ts';
import type { SizeLimit } from './request.ts';

const MEGABYTE = 1_000_000;
/** Encoders only aim at a rate. */
const AIMED_SHARE = 0.92;
const SOUND_BITRATE = 96_000;
/** The room that is kept for the index. */
const INDEX_BITRATE = 25_000;
/** For a pixel of a frame. With fewer, a picture falls into blocks. */
const LEAST_BITS = 0.03;
/** The shorter sides of the pictures that are tried. */
const SIDES = [1080, 720, 540, 360];

interface Picture {
  width: number;
  height: number;
  fps: number;
}

export interface FittedPicture {
  width: number;
  height: number;
  limit: SizeLimit;
}

const even = (length: number) => 2 * Math.round(length / 2);

/** The picture's own size, and the smaller ones that it may get. */
function sizesOf({ width, height }: Picture): { width: number; height: number }[] {
  const own = Math.min(width, height);
  const smaller = SIDES.filter((side) => side < own).map((side) => {
    return { width: even((width * side) / own), height: even((height * side) / own) };
  });
  return [{ width, height }, ...smaller];
}

const leastRate = ({ width, height }: { width: number; height: number }, fps: number) =>
  LEAST_BITS * width * height * fps;

function ratesFor(seconds: number, maxBytes: number): EncodingRates {
  const video =
    Math.floor((AIMED_SHARE * 8 * maxBytes) / Math.max(1, seconds)) - SOUND_BITRATE - INDEX_BITRATE;
  return { video, sound: SOUND_BITRATE };
}

/** A sentence for the user where the video is too long for that size. */
export function fitWithin(picture: Picture, seconds: number, maxMb: number): FittedPicture | string {
  const maxBytes = maxMb * MEGABYTE;
  const rates = ratesFor(seconds, maxBytes);
  const sizes = sizesOf(picture);
  const fitted = sizes.find((size) => rates.video >= leastRate(size, picture.fps));
  if (fitted) return { ...fitted, limit: { maxBytes, rates } };
  const least =
    Math.min(...sizes.map((size) => leastRate(size, picture.fps))) + SOUND_BITRATE + INDEX_BITRATE;
  const needed = describeSize((least * Math.max(1, seconds)) / 8 / AIMED_SHARE);
  return `a video of ${Math.round(seconds)} s cannot be made smaller than about ${needed} and still be watched. It would have to be shorter`;
}

/** Below it a picture that is encoded a second time loses too much. */
const LEAST_COPIED = 3_000_000;
const USUAL_SOUND = 192_000;

/** So that an edit is not larger than the recording that it was made from. */
export function rateOf({ bytes, durationMs }: { bytes: number; durationMs: number }): SizeLimit {
  const video = Math.max(LEAST_COPIED, Math.round((8 * bytes * 1000) / Math.max(1, durationMs)));
  return { maxBytes: Infinity, rates: { video, sound: USUAL_SOUND } };
}

/** After a file that came out too large. */
export function lowered({ maxBytes, rates }: SizeLimit, bytes: number): SizeLimit {
  return {
    maxBytes,
    rates: { ...rates, video: Math.floor((AIMED_SHARE * rates.video * maxBytes) / bytes) },
  };
}
