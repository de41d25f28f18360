// The arithmetic of the agent card's window.
import { containsPoint, type Point, type Rect } from '../../../../shared/geometry/rect.ts';
import type { CardRegions } from '../../../../shared/panels/card.ts';
import { clampInto } from '../floating/work-area.ts';

const DRAG_INSET = 4;

export function cardMaxHeight(limit: number, available: number, margin: number, minimum: number): number {
  return Math.max(minimum, Math.min(limit, Math.floor(available - 2 * margin)));
}

export function regionAt(point: Point, bounds: Rect, { bar, shell }: CardRegions): 'bar' | 'card' | null {
  if (!containsPoint(bounds, point)) return null;
  const inWindow = { x: point.x - bounds.x, y: point.y - bounds.y };
  if (bar && containsPoint(bar, inWindow)) return 'bar';
  return shell && containsPoint(shell, inWindow) ? 'card' : null;
}

interface MouseFacts {
  /** The pointer is over one of the card's regions. */
  pointer: boolean;
  keyboard: boolean;
  dragging: boolean;
  rendererHold: boolean;
  /** The page has said where the card lies. */
  measured: boolean;
}

export function cardTakesMouse({ pointer, keyboard, dragging, rendererHold, measured }: MouseFacts): boolean {
  return dragging || keyboard || (measured ? pointer : rendererHold);
}

/** Where the window goes so that the place where it was grabbed stays under the pointer. */
export function dragTarget(point: Point, grab: Point, bounds: Rect, area: Rect): Point {
  const { x, y } = clampInto(area, { ...bounds, x: point.x - grab.x, y: point.y - grab.y }, DRAG_INSET);
  return { x, y };
}
