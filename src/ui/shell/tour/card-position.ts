// Where the tour's card stands: beside its target, and always inside the window.
import { clamp } from '../../../shared/basics/numbers.ts';
import { physicalSide, type Direction } from '../../../shared/language/interface-text.ts';
import type { TourPlacement } from '../../../shared/onboarding/tour.ts';

export const TOUR_CARD_WIDTH = 340;
export const TOUR_SPOT_MARGIN = 6;
const TOUR_CARD_GAP = 14;
const EDGE_MARGIN = 12;
const CORNER_MARGIN = 24;
/** How far below the target's top the card lies when it does not fit beside it. */
const OVERLAP_OFFSET = 16;
/** In a narrower window it would hide most of the target there, and stands below it instead. */
const NARROW = 2 * TOUR_CARD_WIDTH;

export interface Size {
  width: number;
  height: number;
}

interface Point {
  top: number;
  left: number;
}

export type TargetBox = Point & Size;

type Placement = TourPlacement | 'corner';

function wantedPosition(
  placement: Placement,
  target: TargetBox | null,
  height: number,
  direction: Direction,
  view: Size,
): Point {
  if (placement === 'center')
    return { top: (view.height - height) / 2, left: (view.width - TOUR_CARD_WIDTH) / 2 };
  if (!target) {
    const left = direction === 'rtl' ? CORNER_MARGIN : view.width - TOUR_CARD_WIDTH - CORNER_MARGIN;
    return { top: view.height - height - CORNER_MARGIN, left };
  }

  const clearance = TOUR_SPOT_MARGIN + TOUR_CARD_GAP;
  const below = target.top + target.height + clearance;
  const above = target.top - clearance - height;
  // Where it fits neither below nor above, it covers the target's end: what to look at or to press is at its top.
  const isLow = below + height > view.height && above >= EDGE_MARGIN;
  const belowOrAbove = { top: isLow ? above : below, left: target.left };
  if (placement === 'bottom') return belowOrAbove;
  if (placement === 'top') return { top: above < EDGE_MARGIN ? below : above, left: target.left };

  const onRight = physicalSide(placement, direction) === 'right';
  const left = onRight ? target.left + target.width + clearance : target.left - clearance - TOUR_CARD_WIDTH;
  if (left >= EDGE_MARGIN && left + TOUR_CARD_WIDTH <= view.width - EDGE_MARGIN)
    return { top: target.top, left };
  if (view.width < NARROW) return belowOrAbove;
  return { top: target.top + OVERLAP_OFFSET, left: target.left + (target.width - TOUR_CARD_WIDTH) / 2 };
}

export function tourCardPosition(
  placement: Placement,
  target: TargetBox | null,
  cardHeight: number,
  direction: Direction,
  view: Size,
): Point {
  const { top, left } = wantedPosition(placement, target, cardHeight, direction, view);
  const inside = (value: number, room: number) =>
    clamp(value, EDGE_MARGIN, Math.max(EDGE_MARGIN, room - EDGE_MARGIN));
  return { top: inside(top, view.height - cardHeight), left: inside(left, view.width - TOUR_CARD_WIDTH) };
}
