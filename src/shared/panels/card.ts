// What the agent card's page and its window tell each other.
import type { Rect } from '../geometry/rect.ts';

/** The edge that stays in place when the card changes height. */
export type CardSide = 'top' | 'bottom';

export interface CardAppearance {
  scale: number;
  side: CardSide;
  maxHeight: number;
}

/** In the window's coordinates: the card that shows, and the strip by which it is dragged. */
export interface CardRegions {
  shell: Rect | null;
  bar: Rect | null;
}

/** A press on the card's bar becomes a drag after moving this far. */
export const DRAG_THRESHOLD = 4;
