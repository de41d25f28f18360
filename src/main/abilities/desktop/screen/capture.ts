// Takes the agent's pictures of the screen: the frame that it aims by, and a close-up around a point.
import { platform } from '../../../../platform/current.ts';
import type { Picture } from '../../../../platform/images.ts';
import type { CaptureSource, Display } from '../../../../platform/screen.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import type { Point, Rect, Size } from '../../../../shared/geometry/rect.ts';
import { logger } from '../../../core/log/logger.ts';
import { penAway } from '../../overlay/bridge.ts';
import { hideOwnChrome, SETTLE_MS } from '../../../shell/panels/floating/opacity.ts';
import { cursorPosition } from '../pointer/coordinates.ts';
import { holdFrame, lastScreenFrame, type ScreenFrame } from './frame.ts';

const log = logger('screen');

const FRAME_WIDTH = 1280;
const FRAME_QUALITY = 82;
/** The side of a close-up, in desktop pixels. */
const POINTER_CROP_PX = 560;
const CLOSE_UP_QUALITY = 72;

export interface CloseUp {
  dataUrl: string;
  /** In pixels of the frame. */
  box: Rect;
}

export function pictureUrl(type: 'jpeg' | 'png', bytes: Buffer): string {
  return `data:image/${type};base64,${bytes.toString('base64')}`;
}

export function displayUnderPointer(): Display {
  return platform().screen.displayNearest(cursorPosition());
}

export async function screenSourceOf(display: Display, thumbnail?: Size): Promise<CaptureSource | undefined> {
  const sources = await platform().screen.captureSources(['screen'], thumbnail);
  return sources.find((source) => source.displayId === display.id) ?? sources[0];
}

/** The display under the pointer, scaled to that width. */
export async function lookAtDisplay(width: number): Promise<{ picture: Picture; bounds: Rect } | null> {
  const display = displayUnderPointer();
  const { bounds } = display;
  const height = Math.max(1, Math.round((bounds.height / bounds.width) * width));
  const picture = (await screenSourceOf(display, { width, height }))?.thumbnail;
  return picture?.size.width && picture.size.height ? { picture, bounds } : null;
}

/** A picture without Dorvane's own floating windows, which becomes the held frame. */
export async function captureScreenFrame(): Promise<ScreenFrame | null> {
  penAway();
  const showOwnChrome = hideOwnChrome();
  try {
    await sleep(SETTLE_MS);
    const look = await lookAtDisplay(FRAME_WIDTH);
    if (!look) return null;
    const dataUrl = pictureUrl('jpeg', await look.picture.toJpeg(FRAME_QUALITY));
    const frame = { dataUrl, ...look.picture.size, bounds: look.bounds };
    holdFrame(frame);
    return frame;
  } catch (error) {
    log.error('could not capture the screen:', error);
    return null;
  } finally {
    showOwnChrome();
  }
}

export async function captureScreen(): Promise<string | null> {
  return (await captureScreenFrame())?.dataUrl ?? null;
}

/** Where a close-up starts along one side of the frame, and how long it is. */
function cropSpan(offset: number, desktopSide: number, frameSide: number): [start: number, length: number] {
  const scale = frameSide / (desktopSide || frameSide);
  const length = Math.round(Math.min(POINTER_CROP_PX * scale, frameSide));
  return [Math.round(clamp((offset - POINTER_CROP_PX / 2) * scale, 0, frameSide - length)), length];
}

/** Cut from the held frame, even a stale one. */
export async function captureAroundPointer(point: Point): Promise<CloseUp | null> {
  try {
    const frame = lastScreenFrame() ?? (await captureScreenFrame());
    if (!frame) return null;
    const [x, width] = cropSpan(point.x - frame.bounds.x, frame.bounds.width, frame.width);
    const [y, height] = cropSpan(point.y - frame.bounds.y, frame.bounds.height, frame.height);
    const picture = await platform().images.decode(Buffer.from(frame.dataUrl.split(',')[1] ?? '', 'base64'));
    if (!picture || !width || !height) return null;
    const box = { x, y, width, height };
    return { dataUrl: pictureUrl('jpeg', await picture.crop(box).toJpeg(CLOSE_UP_QUALITY)), box };
  } catch (error) {
    log.error('could not crop around the pointer:', error);
    return null;
  }
}
