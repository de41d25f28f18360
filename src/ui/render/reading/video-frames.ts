// Looks at the pictures of a recording: how much moves in it, and single frames.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { clamp, sum } from '../../../shared/basics/numbers.ts';
import type { Box } from '../../../shared/video/footage/edl.ts';
import type { FrameFit } from '../../../shared/video/footage/pieces.ts';
import { rgbToHex } from '../../../shared/video/colour/oklch.ts';
import { openMedia } from '../../../shared/media/open-media.ts';
import { frameDifference } from '../../../shared/media/frame-difference.ts';
import { type FootageDecoder, type Rotation, uprightSize } from '../footage/decoder.ts';
import { drawSegmentFrame } from '../footage/draw-segment.ts';
import { grantedFile } from '../footage/granted-file.ts';
import { openDecoder } from '../footage/open-decoder.ts';
import { CELL, detailOf, fullestPlace, greyLevels } from './detail.ts';
import { cutPatch, findPatch, findZoom, type GreyPicture, type Patch } from './find-patch.ts';

const WHOLE = { x: 0, y: 0, w: 1, h: 1 };
/** The last moment of a video may have no frame. */
const END_MARGIN_MS = 50;
const THUMBNAIL = 32;
const JPEG_QUALITY = 0.82;
/** The longest side of a picture in which faces are looked for. */
const FACE_SIDE = 480;
/** Of 255. Less is only noise. */
const LEAST_CHANGE = 12;
/** A face as wide as this share of the largest one is no passer-by. */
const LARGE_FACE = 0.6;
/** Looking for faces takes half a second or more each time; in between, the face that was found is found again. */
const USUAL_SEARCHES = 5;
const MOST_SEARCHES = 15;
const TRACKING_SIDE = 160;
/** How much alike the face is from one moment to the next. */
const SAME_FACE = 0.75;

let video: FootageDecoder | undefined;

function opened(): FootageDecoder {
  if (!video) throw new Error('no video has been opened');
  return video;
}

/** A recording that was written as it came, as a browser's are, does not say how long it is. */
async function measuredMs(address: string): Promise<number> {
  using input = await openMedia(grantedFile(address));
  return 1000 * (await input.computeDuration());
}

function brushOf(width: number, height: number, willReadFrequently = false): CanvasRenderingContext2D {
  const brush = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d', {
    alpha: false,
    willReadFrequently,
  });
  if (!brush) throw new Error('the page has no canvas to draw on');
  return brush;
}

async function drawMoment(
  brush: CanvasRenderingContext2D,
  ms: number,
  crop = WHOLE,
  dest = { x: 0, y: 0, w: brush.canvas.width, h: brush.canvas.height },
): Promise<void> {
  const { durationMs, rotation } = opened();
  const lastMs = durationMs > 0 ? durationMs - END_MARGIN_MS : Infinity;
  const picture = await opened().frameAt(Math.max(0, Math.min(lastMs, ms)));
  drawSegmentFrame(brush, picture, rotation, crop, dest);
}

export async function openVideo(address: string, turn?: Rotation): Promise<void> {
  video = await openDecoder(address, { turn });
  if (!video.width || !video.height) throw new Error('there are no pictures in that file, only sound');
  video.durationMs ||= await measuredMs(address);
}

/** The grey levels of small pictures, from 0 to 255. */
export async function thumbnails(times: readonly number[]): Promise<number[][]> {
  const brush = brushOf(THUMBNAIL, THUMBNAIL, true);
  const pictures: number[][] = [];
  for (const ms of times) {
    await drawMoment(brush, ms);
    pictures.push(Array.from(greyLevels(brush), Math.round));
  }
  return pictures;
}

/** How much each of some moments, evenly spread, differs from the one before. */
export async function skimMotion(samples: number) {
  const count = clamp(samples, 8, 240);
  const { durationMs } = opened();
  const brush = brushOf(THUMBNAIL, THUMBNAIL, true);
  const times: number[] = [];
  const motion: number[] = [];
  let before: Float32Array | undefined;
  for (let at = 0; at < count; at++) {
    const ms = Math.max(0, Math.min(durationMs - END_MARGIN_MS, (durationMs * at) / (count - 1)));
    await drawMoment(brush, ms);
    const levels = greyLevels(brush);
    times.push(Math.round(ms));
    motion.push(before ? frameDifference(levels, before) : 0);
    before = levels;
  }
  return { durationMs: Math.round(durationMs), times, motion };
}

/** The middle of what changed between two thumbnails; null where next to nothing did. */
function movedPlace(levels: Float32Array, before: Float32Array): { x: number; y: number } | null {
  let [changed, across, down] = [0, 0, 0];
  for (const [at, level] of levels.entries()) {
    const change = Math.abs(level - (before[at] ?? 0));
    if (change < LEAST_CHANGE) continue;
    changed += change;
    across += change * ((at % THUMBNAIL) + 0.5);
    down += change * (Math.floor(at / THUMBNAIL) + 0.5);
  }
  return changed > 0 ? { x: across / changed / THUMBNAIL, y: down / changed / THUMBNAIL } : null;
}

/** Of several people of about the same size, it stays with the one that it has looked at. */
function mainFace(large: readonly Box[], last: Box | null): Box | null {
  const [largest] = large;
  if (!largest || !last) return largest ?? null;
  const away = ({ x, y, w, h }: Box) =>
    Math.hypot(x + w / 2 - last.x - last.w / 2, y + h / 2 - last.y - last.h / 2);
  return large.reduce((best, face) => (away(face) < away(best) ? face : best), largest);
}

interface Found {
  face: Box | null;
  /** Those of other people. Absent where only the one face was found again. */
  others?: Box[];
}

/** Follows one face through moments that come one after the other. */
class FaceFinder {
  readonly #every: number;
  #looks = 0;
  #searches = 0;
  #last: Box | null = null;
  #patch: Patch | null = null;

  constructor(moments: number) {
    this.#every = Math.ceil(moments / USUAL_SEARCHES);
  }

  async find(picture: ImageData, grey: GreyPicture): Promise<Found> {
    const again = this.#patch && findPatch(grey, this.#patch);
    const isDue = this.#looks++ % this.#every === 0;
    const isLost = again !== null && again.likeness < SAME_FACE;
    let face = isLost ? null : (again?.box ?? null);
    let others: Box[] | undefined;
    if (isDue || (isLost && this.#searches < MOST_SEARCHES)) {
      const findsAll = this.#searches++ % 2 === 0;
      const faces = await (await import('./faces.ts')).facesIn(picture, findsAll);
      const large = faces.filter(({ w }) => w > LARGE_FACE * (faces[0]?.w ?? 0));
      face = mainFace(large, this.#last);
      if (findsAll) others = large.filter((other) => other !== face);
    }
    this.#last = face ?? this.#last;
    this.#patch = face && cutPatch(grey, face);
    return { face, ...(others && { others }) };
  }
}

/** Where a face is that was seen in an earlier picture, also when a zoom leaves only a part of it in this one. */
function faceAfterZoom(seen: { picture: GreyPicture; face: Box }, picture: GreyPicture): Box | null {
  const part = findZoom(seen.picture, picture);
  if (!part) return null;
  const { x, y, w, h } = seen.face;
  return { x: (x - part.x) / part.w, y: (y - part.y) / part.h, w: w / part.w, h: h / part.h };
}

/**
 * What there is to look at in some moments: the largest face, and where the picture has moved since the one before. One
 * that cannot be shown is passed over, as long as another can.
 */
export async function findFocus(times: readonly number[]) {
  const [width, height] = uprightSize(opened());
  const sized = (side: number) => {
    const scale = Math.min(1, side / Math.max(width, height));
    return brushOf(Math.round(width * scale), Math.round(height * scale), true);
  };
  const [brush, tracking, small] = [
    sized(FACE_SIDE),
    sized(TRACKING_SIDE),
    brushOf(THUMBNAIL, THUMBNAIL, true),
  ];
  const faces = new FaceFinder(times.length);
  const looks = [];
  let before: Float32Array | undefined;
  let seen: Parameters<typeof faceAfterZoom>[0] | undefined;
  let failure: unknown;
  for (const ms of times) {
    try {
      await drawMoment(brush, ms);
    } catch (error) {
      failure = error;
      continue;
    }
    for (const smaller of [tracking, small])
      smaller.drawImage(brush.canvas, 0, 0, smaller.canvas.width, smaller.canvas.height);
    const levels = greyLevels(small);
    const picture = brush.getImageData(0, 0, brush.canvas.width, brush.canvas.height);
    const { width: wide, height: high } = tracking.canvas;
    const grey = { levels: greyLevels(tracking), width: wide, height: high };
    const found = await faces.find(picture, grey);
    if (found.face) seen = { picture: grey, face: found.face };
    const partly = found.face || !seen ? null : faceAfterZoom(seen, grey);
    looks.push({
      ms,
      ...found,
      ...(partly && { partly }),
      ...(!found.face && { fullest: fullestPlace(grey) }),
      moved: before ? movedPlace(levels, before) : null,
    });
    before = levels;
  }
  if (looks.length === 0) throw new Error(errorMessage(failure));
  return looks;
}

/** Of the frame's longer side, in parts. */
const DETAIL_PARTS = 20;

/** How much there is to see in each part of an edit's frame, at moments of the recording as the edit shows them. */
export async function measureDetail(shots: readonly (FrameFit & { ms: number })[], aspect: number) {
  const side = DETAIL_PARTS * CELL;
  const brush = brushOf(Math.round(side * Math.min(1, aspect)), Math.round(side / Math.max(1, aspect)), true);
  const { width, height } = brush.canvas;
  const details = [];
  for (const { ms, crop, dest } of shots) {
    brush.fillRect(0, 0, width, height);
    const placed = { x: dest.x * width, y: dest.y * height, w: dest.w * width, h: dest.h * height };
    await drawMoment(brush, ms, crop, placed);
    details.push(detailOf({ levels: greyLevels(brush), width, height }));
  }
  return details;
}

/** What a moment looks like from far away, as "#rrggbb". */
export async function averageColour(ms: number): Promise<string> {
  const brush = brushOf(THUMBNAIL, THUMBNAIL, true);
  await drawMoment(brush, ms);
  const { data } = brush.getImageData(0, 0, THUMBNAIL, THUMBNAIL);
  const shareOf = (channel: number) =>
    sum(Array.from(data.filter((_, at) => at % 4 === channel))) / (255 * THUMBNAIL ** 2);
  return rgbToHex([shareOf(0), shareOf(1), shareOf(2)]);
}

/** JPEG pictures as data addresses, in the order asked. */
export async function grabStills(times: readonly number[], longestSide: number) {
  const [width, height] = uprightSize(opened());
  const scale = Math.min(1, longestSide / Math.max(width, height));
  const brush = brushOf(Math.round(width * scale), Math.round(height * scale));
  brush.imageSmoothingQuality = 'high';
  const stills = [];
  for (const ms of times) {
    await drawMoment(brush, ms);
    stills.push({ ms, dataUrl: brush.canvas.toDataURL('image/jpeg', JPEG_QUALITY) });
  }
  return stills;
}
