// A logo over footage, whole and at rest.
import { makeLogo } from '../logo.ts';
import { bottomOf, BUTTONS, isTall, type Rect, type SceneGeometry, unitsFor } from '../geometry.ts';
import { textOf } from '../../drawing/elements.ts';
import { defineTemplate } from '../template.ts';
import { overlayPosition, overlayRoot, settleOverlay } from './placement.ts';

/** Of the content's margins, how much a logo keeps from the edge of a frame. */
const MARGIN = 0.5;

/** Of the frame's width. On a phone the letters of a smaller one can hardly be read. */
const LEGIBLE = 1 / 7;
const SIZES: Readonly<Record<string, number>> = { small: 0.6, large: 1.5 };

/** Nearer to the edge than texts, but below what players draw over the top of a tall video. */
export function logoArea(g: SceneGeometry): Rect {
  const { W, H, x, y } = g;
  const [side, top] = [MARGIN * x, isTall({ g }) ? BUTTONS * H : MARGIN * y];
  const bottom = isTall({ g }) ? bottomOf(g) : H - MARGIN * (H - bottomOf(g));
  return { x: side, y: top, w: W - 2 * side, h: bottom - top };
}

export const logoOverlay = defineTemplate('logo', (context) => {
  const { g, slots, assetUrl } = context;
  const root = overlayRoot(context);
  const scale = SIZES[textOf(slots.size)] ?? 1;
  const size = {
    height: scale * unitsFor(context, 150, 140, 140),
    width: scale * 0.26 * g.W,
    least: scale * LEGIBLE * g.W,
    isOnMany: true,
  };
  makeLogo(root, assetUrl(textOf(slots.image)) ?? '', size);
  settleOverlay({ ...context, g: { ...g, ...logoArea(g) } }, root, overlayPosition(context, 'top_right'));
  return { at: () => undefined, events: () => [] };
});
