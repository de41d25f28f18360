// Where the user's own pictures and clips stand: over the whole width of the stage with the texts beneath, or in a frame.
import { sum } from '../../../../shared/basics/numbers.ts';
import { applyPose, makeBox, makeEl, setStyles } from '../../drawing/elements.ts';
import { easeInOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { byOrientation, type Rect, unitsFor } from '../geometry.ts';
import { flexBox, layoutBox } from '../surfaces.ts';
import type { Size, TemplateBody, TemplateContext } from '../template.ts';

/** How much of a picture may lie outside the place that it fills. */
const MAY_BE_CUT = 0.12;
/** How many times as large as in its own pixels a picture may be shown without a frame. */
const MOST_ENLARGED = 1.5;
/** How much of a wide stage a picture has that stands beside its texts. */
const BESIDE_SHARE = 0.6;
/** How much a picture grows while its scene lasts. */
const PUSH = 0.06;

/** In pixels. It is out of focus, so a few are enough, and they cost no time. */
const GROUND_SIDE = 96;
const GROUND_LOOK = 'blur(4px) brightness(0.8)';
/** So that the blur's clear edge lies outside. */
const GROUND_ENLARGED = 1.25;

export interface WidePlace {
  picture: Rect;
  /** From edge to edge. What the picture leaves of it shows the same picture, large and out of focus. */
  room: Rect;
  texts: Rect;
}

/** All of the room where the picture nearly fills it. Otherwise it is shown whole: what is cut may be a chin. */
function placeIn(room: Rect, { width, height }: Size): Rect {
  const [across, down] = [room.w / width, room.h / height];
  const [whole, filling] = [Math.min(across, down), Math.max(across, down)];
  const cut = whole / (1 - MAY_BE_CUT);
  const scale = cut >= filling ? filling : whole;
  const [w, h] = [Math.min(room.w, scale * width), Math.min(room.h, scale * height)];
  return { x: room.x + (room.w - w) / 2, y: room.y + (room.h - h) / 2, w, h };
}

/** A picture such as a logo would only be blurred. */
export const isLarge = ({ g }: TemplateContext, { width, height }: Size) =>
  MOST_ENLARGED * Math.min(width, height) >= Math.min(g.W, g.H);

/** The room of a picture, and of the texts below it. */
function above(context: TemplateContext): Omit<WidePlace, 'picture'> {
  const { g } = context;
  const height = Math.round(g.H * byOrientation(context, 0.7, 0.76, 0.74));
  const top = height + unitsFor(context, 40, 34);
  const texts = { x: g.x, y: top, w: g.w, h: Math.max(1, g.y + g.h - top) };
  return { room: { x: 0, y: 0, w: g.W, h: height }, texts };
}

/** The same with the texts beside it, where reading ends. */
function beside({ g, rtl }: TemplateContext): Omit<WidePlace, 'picture'> {
  const width = Math.round(BESIDE_SHARE * g.W);
  const room = { x: rtl ? g.W - width : 0, y: 0, w: width, h: g.H };
  const gap = g.x / 2;
  const texts = { x: rtl ? g.x : width + gap, y: g.y, w: g.W - width - g.x - gap, h: g.h };
  return { room, texts };
}

/**
 * The places of a picture from edge to edge and of its texts, which never lie on it, since there may be a face. They
 * stand below it, or beside one that is tall on a wide stage. One without texts has the whole stage. Null for a picture
 * in a frame, which the brand kit may ask for.
 */
export function widePlace(context: TemplateContext, size: Size | null, hasText: boolean): WidePlace | null {
  const { g, variant, isPinned } = context;
  if (isPinned ? variant !== 'full_bleed' : !size) return null;
  const whole = { room: { x: 0, y: 0, w: g.W, h: g.H }, texts: g };
  const isTall = !isPinned && size !== null && size.height > size.width;
  const place = !hasText ? whole : isTall && g.o === 'landscape' ? beside(context) : above(context);
  return { ...place, picture: isPinned || !size ? place.room : placeIn(place.room, size) };
}

/** The same place for another picture. */
export const placeOf = (place: WidePlace, size: Size): WidePlace => {
  return { ...place, picture: placeIn(place.room, size) };
};

const areaOf = ({ picture }: WidePlace) => picture.w * picture.h;

/** Two pictures side by side, or one above the other where they are larger so. */
export function pairOf(
  { g, rtl }: TemplateContext,
  place: WidePlace,
  sizes: readonly [Size, Size],
): readonly [WidePlace, WidePlace] {
  const { room } = place;
  const gap = 8 * g.u;
  const [w, h] = [(room.w - gap) / 2, (room.h - gap) / 2];
  const [start, end] = rtl ? [room.x + w + gap, room.x] : [room.x, room.x + w + gap];
  const pair = (first: Rect, second: Rect) =>
    [placeOf({ ...place, room: first }, sizes[0]), placeOf({ ...place, room: second }, sizes[1])] as const;
  const across = pair({ ...room, x: start, w }, { ...room, x: end, w });
  const down = pair({ ...room, h }, { ...room, y: room.y + h + gap, h });
  return sum(across.map(areaOf)) >= sum(down.map(areaOf)) ? across : down;
}

/** Whether texts stand beside their picture. */
export const isColumn = ({ w, h }: Rect) => h > w;

export function textColumn(context: TemplateContext, { texts }: WidePlace, gap = 0): HTMLElement {
  return layoutBox(context, {
    rect: texts,
    align: 'start',
    justify: isColumn(texts) ? 'center' : 'start',
    gap,
  });
}

interface WidePicture {
  reaches: NonNullable<TemplateBody['reaches']>;
  /** For a moment of the scene. */
  pose(t: number): void;
  /** Once the media shows that moment. */
  fillGround(): void;
}

export function makeWide(
  { root, dur, g }: TemplateContext,
  { picture: { x: left, y: top, w: width, h: height }, room }: WidePlace,
  media: HTMLImageElement | HTMLCanvasElement,
): WidePicture {
  const stage = makeBox(root, 'el', { left, top, width, height, overflow: 'hidden' });
  // What is cut off of a tall picture is rather its foot than a head.
  media.style.objectPosition = '50% 25%';
  stage.append(media);
  root.prepend(stage);
  const ground = width < room.w || height < room.h ? makeEl('canvas', 'el') : null;
  if (ground) {
    Object.assign(ground, groundPixels(room));
    setStyles(ground, { left: room.x, top: room.y, width: room.w, height: room.h });
    root.prepend(ground);
  }
  return {
    reaches: room.h < g.H || room.w < g.W ? 'sides' : 'everywhere',
    pose(t) {
      applyPose(media, { s: 1 + PUSH * pushed(t, dur) });
    },
    fillGround: () => ground && drawBlurred(ground, media),
  };
}

const groundPixels = ({ w, h }: Rect) => ({
  width: Math.round((GROUND_SIDE * w) / Math.max(w, h)),
  height: Math.round((GROUND_SIDE * h) / Math.max(w, h)),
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
