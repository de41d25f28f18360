// The one picture of the screen that the model's coordinates refer to, and the mapping between it and the desktop.
import { platform } from '../../../../platform/current.ts';
import type { Display } from '../../../../platform/screen.ts';
import type { Point, Rect, Size } from '../../../../shared/geometry/rect.ts';
import { roundPoint } from '../../../../shared/geometry/rect.ts';

/** A picture of `width` by `height` pixels that shows the display at `bounds`. */
export interface DisplayPicture extends Size {
  bounds: Rect;
}

export interface ScreenFrame extends DisplayPicture {
  dataUrl: string;
}

/** How one picture coordinate became a desktop point. */
export interface CoordinateTrace {
  frame: Point;
  frameSize: Size;
  frameBounds: Rect;
  desktop: Point;
  display: Pick<Display, 'id' | 'scaleFactor'>;
}

export class StaleFrameError extends Error {
  constructor() {
    super('the screen has changed since that screenshot was taken');
  }
}

let held: ScreenFrame | null = null;
let stale = false;

export function holdFrame(frame: ScreenFrame | null): void {
  held = frame;
  stale = false;
}

export function lastScreenFrame(): ScreenFrame | null {
  return held;
}

/** Until the next capture, nothing may be aimed by the held frame. */
export function markFrameStale(): void {
  stale = true;
}

export function frameIsStale(): boolean {
  return stale && held !== null;
}

function mapFrameToDesktop(x: number, y: number, { width, height, bounds }: DisplayPicture): Point {
  return roundPoint({ x: bounds.x + (x / width) * bounds.width, y: bounds.y + (y / height) * bounds.height });
}

export function mapDesktopToFrame({ x, y }: Point, { width, height, bounds }: DisplayPicture): Point {
  return { x: ((x - bounds.x) / bounds.width) * width, y: ((y - bounds.y) / bounds.height) * height };
}

function usableFrame(): ScreenFrame | null {
  return held?.width && held.height ? held : null;
}

/** By the held frame, stale or not; without one, the numbers themselves. */
export function frameToDesktop(x: number, y: number): Point {
  const frame = usableFrame();
  return frame ? mapFrameToDesktop(x, y, frame) : roundPoint({ x, y });
}

/** Null without a frame. Throws `StaleFrameError` when the screen has changed since it was taken. */
export function traceCoordinate(x: number, y: number): CoordinateTrace | null {
  const frame = usableFrame();
  if (!frame) return null;
  if (frameIsStale()) throw new StaleFrameError();
  const desktop = mapFrameToDesktop(x, y, frame);
  const { id, scaleFactor } = platform().screen.displayNearest(desktop);
  return {
    frame: roundPoint({ x, y }),
    frameSize: { width: frame.width, height: frame.height },
    frameBounds: frame.bounds,
    desktop,
    display: { id, scaleFactor },
  };
}
