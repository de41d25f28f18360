// Where things are on the desktop. The runtime speaks in logical pixels; the input library and UI Automation speak
// in physical ones, which differ only on Windows.
import { platform } from '../../../../platform/current.ts';
import type { ScreenBox } from '../../../../shared/focus/focus-context.ts';
import { containsPoint, type Point, roundPoint } from '../../../../shared/geometry/rect.ts';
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

export function isOnScreen(point: Point): boolean {
  return platform()
    .screen.displays()
    .some(({ bounds }) => containsPoint(bounds, point));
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
