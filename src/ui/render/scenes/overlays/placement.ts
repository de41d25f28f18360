// Where graphics stand over the user's footage.
import { isOneOf } from '../../../../shared/basics/records.ts';
import { makeBox, setStyles, type Styles, textOf } from '../../drawing/elements.ts';
import type { TemplateContext } from '../template.ts';

const POSITIONS = [
  'top',
  'bottom',
  'left',
  'right',
  'center',
  'top_left',
  'top_right',
  'bottom_left',
  'bottom_right',
] as const;
export type OverlayPosition = (typeof POSITIONS)[number];

export function overlayPosition(
  { slots }: Pick<TemplateContext, 'slots'>,
  fallback: OverlayPosition,
): OverlayPosition {
  const wanted = textOf(slots.pos)
    .toLowerCase()
    .replace(/[\s-]+/g, '_');
  return isOneOf(wanted, POSITIONS) ? wanted : fallback;
}

/** The top left of a box of that size, inside the content's rectangle. Sides are the reader's. */
function placeOverlay(
  { g, rtl }: Pick<TemplateContext, 'g' | 'rtl'>,
  position: OverlayPosition,
  width: number,
  height: number,
): { x: number; y: number } {
  const [near, far] = rtl ? ['right', 'left'] : ['left', 'right'];
  const spare = { x: g.w - width, y: g.h - height };
  const across = position.includes(near) ? 0 : position.includes(far) ? 1 : 0.5;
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
