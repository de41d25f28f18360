// Where graphics stand over the user's footage.
import { isOneOf } from '../../../../shared/basics/records.ts';
import {
  OVERLAY_POSITIONS,
  type OverlayPosition,
  positionNamed,
} from '../../../../shared/video/footage/overlay-positions.ts';
import { makeBox, setStyles, type Styles, textOf } from '../../drawing/elements.ts';
import type { TemplateContext } from '../template.ts';

const MIRRORED: Partial<Record<OverlayPosition, OverlayPosition>> = {
  top_left: 'top_right',
  top_right: 'top_left',
  bottom_left: 'bottom_right',
  bottom_right: 'bottom_left',
};

/** A place that was asked for is the picture's; the usual one mirrors with the text. */
export function overlayPosition(
  { slots, rtl }: Pick<TemplateContext, 'slots' | 'rtl'>,
  fallback: OverlayPosition,
): OverlayPosition {
  const wanted = positionNamed(textOf(slots.pos));
  if (isOneOf(wanted, OVERLAY_POSITIONS)) return wanted;
  return rtl ? (MIRRORED[fallback] ?? fallback) : fallback;
}

/** The top left of a box of that size, inside the content's rectangle. */
function placeOverlay(
  { g }: Pick<TemplateContext, 'g'>,
  position: OverlayPosition,
  width: number,
  height: number,
): { x: number; y: number } {
  const spare = { x: g.w - width, y: g.h - height };
  const across = position.includes('left') ? 0 : position.includes('right') ? 1 : 0.5;
  const down = position.includes('top') ? 0 : position.includes('bottom') ? 1 : 0.5;
  return { x: g.x + spare.x * across, y: g.y + spare.y * down };
}

export function overlayRoot({ root }: TemplateContext, styles: Styles = {}): HTMLDivElement {
  return makeBox(root, 'el ov', { left: 0, top: 0, width: 'max-content', ...styles });
}

/** Measures a finished overlay and puts it in its place. */
export function settleOverlay(context: TemplateContext, root: HTMLElement, position: OverlayPosition): void {
  const { x, y } = placeOverlay(context, position, root.offsetWidth, root.offsetHeight);
  setStyles(root, { left: x, top: y });
}
