// Where things are on the desktop. The runtime speaks in logical pixels; the input library and UI Automation speak
// in physical ones, which differ only on Windows.
import { platform } from '../../../../platform/current.ts';
import type { ScreenBox } from '../../../../shared/focus/focus-context.ts';
import { containsPoint, type Point, type Rect, roundPoint } from '../../../../shared/geometry/rect.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { toDip } from '../../../shell/panels/floating/work-area.ts';

/** "640,360". */
export function pointText({ x, y }: Point): string {
  return `${x},${y}`;
}

export function distanceBetween(from: Point, to: Point): number {
  return Math.hypot(to.x - from.x, to.y - from.y);
}

/** The point that lies `share` of the way from one point to another, unrounded. */
export function pointBetween(from: Point, to: Point, share: number): Point {
  return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share };
}

export function cursorPosition(): Point {
  return platform().screen.pointer();
}

function displayBounds(): Rect[] {
  return platform()
    .screen.displays()
    .map((display) => display.bounds);
}

export function isOnScreen(point: Point): boolean {
  return displayBounds().some((bounds) => containsPoint(bounds, point));
}

/**
 * The smallest rectangle around every display.
 * @public Nothing calls it yet
 */
export function desktopBounds(): Rect {
  const all = displayBounds();
  if (all.length === 0) return { x: 0, y: 0, width: 0, height: 0 };
  const x = Math.min(...all.map((bounds) => bounds.x));
  const y = Math.min(...all.map((bounds) => bounds.y));
  const right = Math.max(...all.map((bounds) => bounds.x + bounds.width));
  const bottom = Math.max(...all.map((bounds) => bounds.y + bounds.height));
  return { x, y, width: right - x, height: bottom - y };
}

export function physicalToDip(point: Point): Point {
  return roundPoint(toDip(point));
}

export function dipToPhysical(point: Point): Point {
  try {
    return isWindows() ? roundPoint(platform().screen.toPhysical(point)) : point;
  } catch {
    return point;
  }
}

/** The logical point at the centre of a physical rectangle. */
export function rectToPoint({ x, y, w, h }: ScreenBox): Point {
  return physicalToDip(roundPoint({ x: x + w / 2, y: y + h / 2 }));
}
