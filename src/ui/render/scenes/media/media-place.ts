// Where the user's own pictures and clips stand: over the whole width of the stage with the texts beneath, or in a frame.
import { sum } from '../../../../shared/basics/numbers.ts';
import { applyPose, makeBox, makeEl, setStyles } from '../../drawing/elements.ts';
import { easeInOutCubic, easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { byOrientation, type Rect, type SceneGeometry, unitsFor } from '../geometry.ts';
import { flexBox } from '../surfaces.ts';
import type { Size, TemplateContext } from '../template.ts';

/** How much of a picture may lie outside the place that it fills. */
const MAY_BE_CUT = 0.12;
/** How many times as large as in its own pixels a picture may be shown without a frame. */
const MOST_ENLARGED = 1.5;
/** How much a picture grows while its scene lasts. */
const PUSH = 0.06;

/** In pixels. It is out of focus, so a few are enough, and they cost no time. */
const GROUND_SIDE = 96;
const GROUND_LOOK = 'blur(4px) brightness(0.8)';
/** So that the blur's clear edge lies outside. */
const GROUND_ENLARGED = 1.25;

export interface WidePlace {
  picture: Rect;
  texts: Rect;
  /** It has the whole stage, and no texts. */
  isAlone: boolean;
}

const fits = (shape: number, { width, height }: Size) =>
  Math.min(shape / (width / height), width / height / shape) >= 1 - MAY_BE_CUT;

/** The whole stage, or as much of it as a picture of another shape can fill. */
function wholeStage({ W, H }: SceneGeometry, size: Size): Rect {
  if (fits(W / H, size)) return { x: 0, y: 0, w: W, h: H };
  const { width, height } = cardSize(size.width / size.height, W, H);
  return { x: (W - width) / 2, y: (H - height) / 2, w: width, h: height };
}

/** A picture such as a logo would only be blurred. */
export const isLarge = ({ g }: TemplateContext, { width, height }: Size) =>
  MOST_ENLARGED * Math.min(width, height) >= Math.min(g.W, g.H);

/**
 * The places of a picture that reaches the edges and of its texts, which never lie on it, since there may be a face.
 * One without texts has the whole stage. Null for a picture in a frame: where too much of it would be cut off beside its
 * texts, and where the brand kit asks for another layout.
 */
export function widePlace(context: TemplateContext, size: Size | null, hasText: boolean): WidePlace | null {
  const { g, variant, isPinned } = context;
  const isWide = variant === 'full_bleed';
  if (isPinned && !isWide) return null;
  const none = { x: g.x, y: g.y + g.h, w: g.w, h: 1 };
  if (!hasText && size && !isPinned) return { picture: wholeStage(g, size), texts: none, isAlone: true };
  const height = hasText ? Math.round(g.H * byOrientation(context, 0.7, 0.76, 0.74)) : g.H;
  if (!isWide || !(isPinned || (size && fits(g.W / height, size)))) return null;
  const top = height + unitsFor(context, 40, 34);
  return {
    picture: { x: 0, y: 0, w: g.W, h: height },
    texts: hasText ? { x: g.x, y: top, w: g.w, h: Math.max(1, g.y + g.h - top) } : none,
    isAlone: !hasText,
  };
}

interface WidePicture {
  /** For a moment of the scene. */
  pose(t: number): void;
  /** Once the media shows that moment. */
  fillGround(): void;
}

/** Puts a picture there. What it leaves of a stage without texts shows the same picture, large and out of focus. */
export function makeWide(
  { root, dur, g }: TemplateContext,
  { picture: { x: left, y: top, w: width, h: height }, isAlone }: WidePlace,
  media: HTMLImageElement | HTMLCanvasElement,
): WidePicture {
  const stage = makeBox(root, 'el', { left, top, width, height, overflow: 'hidden' });
  stage.append(media);
  root.prepend(stage);
  const hasGround = isAlone && (width < g.W || height < g.H);
  const ground = hasGround ? makeEl('canvas', 'el') : null;
  if (ground) {
    Object.assign(ground, groundPixels(g));
    setStyles(ground, { left: 0, top: 0, width: g.W, height: g.H });
    root.prepend(ground);
  }
  return {
    pose(t) {
      const shown = easeOutCubic(progressAt(t, 0, 0.6)).toFixed(3);
      stage.style.opacity = shown;
      if (ground) ground.style.opacity = shown;
      applyPose(media, { s: 1 + PUSH * pushed(t, dur) });
    },
    fillGround: () => ground && drawBlurred(ground, media),
  };
}

const groundPixels = ({ W, H }: SceneGeometry) => ({
  width: Math.round((GROUND_SIDE * W) / Math.max(W, H)),
  height: Math.round((GROUND_SIDE * H) / Math.max(W, H)),
});

function drawBlurred(ground: HTMLCanvasElement, media: HTMLImageElement | HTMLCanvasElement): void {
  const [across, down] =
    media instanceof HTMLImageElement
      ? [media.naturalWidth, media.naturalHeight]
      : [media.width, media.height];
  const brush = ground.getContext('2d');
  if (!brush || !across || !down) return;
  const { width, height } = ground;
  const scale = GROUND_ENLARGED * Math.max(width / across, height / down);
  const [w, h] = [scale * across, scale * down];
  brush.filter = GROUND_LOOK;
  brush.drawImage(media, (width - w) / 2, (height - h) / 2, w, h);
}

const pushed = (t: number, dur: number) => easeInOutCubic(progressAt(t, 0, Math.max(1, dur)));

/** What stands in it grows up to its full size while the scene lasts, so that nothing of it is ever cut off. */
export function pushIn(parent: Element, dur: number): { el: HTMLElement; pose: (t: number) => void } {
  const el = flexBox(parent, { justifyContent: 'center' });
  return { el, pose: (t) => applyPose(el, { s: lerp(1 / (1 + PUSH), 1, pushed(t, dur)) }) };
}

/** How high a card may be in a column that has its texts already. */
export function roomBeside({ g }: TemplateContext, column: HTMLElement): number {
  const gap = Number.parseFloat(column.style.gap) || 0;
  const texts = [...column.children].filter((child) => child instanceof HTMLElement);
  return g.h - sum(texts.map(({ offsetHeight }) => offsetHeight + gap));
}

/** The largest card of the picture's own shape within the room, so that nothing of it is cut off. */
export function cardSize(ratio: number, widest: number, highest: number): { width: number; height: number } {
  const width = Math.min(widest, highest * ratio);
  return { width, height: width / ratio };
}
