// The card's size and place. What is stored is the corner of a card at its least height, from which it grows
// towards the middle of the screen.
import { platform } from '../../../../platform/current.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import type { Point, Rect } from '../../../../shared/geometry/rect.ts';
import type { CardSide } from '../../../../shared/panels/card.ts';
import { clampBarScale } from '../../../../shared/settings/bar-scale.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { dockPosition } from '../bar/placement.ts';
import { clampInto, workAreaNear } from '../floating/work-area.ts';
import { cardMaxHeight } from './geometry.ts';

const WIDTH = 460;
const MIN_HEIGHT = 76;
const MAX_HEIGHT = 620;
const EDGE_MARGIN = 8;

export const cardScale = () => clampBarScale(getSettings().agentScale);
export const cardWidth = () => Math.round(WIDTH * cardScale());
export const minHeight = () => Math.round(MIN_HEIGHT * cardScale());

function storedCorner(): Point | undefined {
  const { x, y } = getSettings().agentPosition;
  return x === 0 && y === 0 ? undefined : { x, y };
}

function areaOf(corner: Point | undefined): Rect {
  if (!corner) return platform().screen.primaryDisplay().workArea;
  return workAreaNear({ x: corner.x + cardWidth() / 2, y: corner.y });
}

function isInLowerHalf(corner: Point, height: number): boolean {
  const area = areaOf(corner);
  return corner.y + height / 2 > area.y + area.height / 2;
}

export function growthSide(): CardSide {
  const corner = storedCorner();
  return corner && isInLowerHalf(corner, minHeight()) ? 'bottom' : 'top';
}

/** For the display of a card at `corner`. */
export function maxHeight(corner = storedCorner()): number {
  const limit = Math.round(MAX_HEIGHT * cardScale());
  return orElse(() => cardMaxHeight(limit, areaOf(corner).height, EDGE_MARGIN, minHeight()), limit);
}

export function positionFor(height: number): Rect {
  const width = cardWidth();
  const corner = storedCorner();
  if (!corner) return dockPosition('top-center', { width, height });
  const area = areaOf(corner);
  const y = growthSide() === 'bottom' ? corner.y - (height - minHeight()) : corner.y;
  const place = clampInto(area, { x: corner.x, y, width, height }, EDGE_MARGIN);
  // A card that is taller than the area keeps its top in sight.
  return { ...place, y: Math.max(place.y, area.y + EDGE_MARGIN) };
}

/** The corner to store for a dock spot. Unlike the bar, the card keeps the same margin at the bottom. */
export function dockedCorner(spot: string): Point {
  const place = dockPosition(spot, { width: cardWidth(), height: minHeight() });
  const { x, y } = clampInto(areaOf(undefined), place, EDGE_MARGIN);
  return { x, y };
}

/** The corner to store for a card that was dropped with these bounds. */
export function droppedCorner(bounds: Rect): Point {
  const { x, y, height } = bounds;
  return { x, y: Math.round(isInLowerHalf(bounds, height) ? y + height - minHeight() : y) };
}
