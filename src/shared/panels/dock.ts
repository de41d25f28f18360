// Placing a panel beside the button that opens it, and the height that its list needs.
import type { Rect } from '../geometry/rect.ts';

const PANEL_WIDTH = 330;
const PANEL_GAP = 10;
const INSET = 4;

/** To the right of the anchor where there is room, else to its left. A panel that is too tall keeps its bottom in. */
export function dockedRect(anchor: Rect, workArea: Rect, height: number): Rect {
  const right = anchor.x + anchor.width + PANEL_GAP;
  const fitsRight = right + PANEL_WIDTH <= workArea.x + workArea.width - INSET;
  const x = fitsRight ? right : Math.max(anchor.x - PANEL_GAP - PANEL_WIDTH, workArea.x + INSET);
  const y = Math.min(Math.max(anchor.y, workArea.y + INSET), workArea.y + workArea.height - height - INSET);
  return { x: Math.round(x), y: Math.round(y), width: PANEL_WIDTH, height: Math.round(height) };
}

/** From the heights of the whole panel, of the part of its list that shows, and of all that the list holds. */
export function naturalPanelHeight(shell: number, list: number, content: number): number {
  return Math.ceil(Math.max(0, shell - list) + Math.max(0, content));
}
