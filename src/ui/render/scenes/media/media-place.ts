// Where the user's own pictures and clips stand: over the whole width of the stage with the texts beneath, or in a frame.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import type { Box } from '../../../../shared/video/footage/edl.ts';
import { applyPose, makeBox, type Pose, setStyles, textOf } from '../../drawing/elements.ts';
import { easeInOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { bottomOf, byOrientation, overlap, type Rect, rightOf, unitsFor } from '../geometry.ts';
import { type Align, flexBox, type Ghost, layoutBox, makeGhost } from '../surfaces.ts';
import type { Size, TemplateBody, TemplateContext } from '../template.ts';

/** How much of the stage's height a picture has at least, however long its texts are. */
const LEAST_ROOM = 0.35;
/** How much of a picture's height may lie outside the place that it fills, and how much of that place may stay free. */
const MAY_BE_CUT = 0.12;
/** No strip as thin as this share of a picture is left beside it. */
const HAIRLINE = 0.005;
/** How many times as large as in its own pixels a picture may be shown without a frame. */
const MOST_ENLARGED = 1.5;
/** How much of a wide stage a picture has at most until its texts are made, which stand beside it. */
const BESIDE_SHARE = 0.6;
/** How much a picture grows while its scene lasts, and how little where that would cut off what matters at its sides. */
const [PUSH, LEAST_PUSH] = [0.06, 0.02];
/** What matters of a picture keeps this much around it, as a share of the picture's width. */
const SUBJECT_MARGIN = 0.03;

/** How much of it is seen at least in a picture that was asked to fill its place. */
const LEAST_OF_SUBJECT = 2 / 3;

/** What is cut off of a tall picture is rather its foot than a head. */
const DOWN = 0.25;

interface PicturePlace extends Rect {
  /** Which part of the picture is seen where some of its width is cut off: 0 is its left end, and 1 its right. */
  across: number;
  /** How much it grows. */
  push: number;
}

/** Where a picture from edge to edge may stand, and its texts, which lie on it only where that was asked for. */
export interface WideRoom {
  room: Rect;
  texts: Rect;
  /** The picture was asked to fill its room, whatever is cut off but most of its subject. */
  isFilled: boolean;
}

export interface WidePlace extends WideRoom {
  picture: PicturePlace;
}

/**
 * All of the room where that cuts off little of the height, and at the sides nothing that matters: of a picture of which
 * the plan names no part, all does. Otherwise that is shown whole.
 */
function placeIn(
  { room, isFilled }: Pick<WideRoom, 'room' | 'isFilled'>,
  { width, height, subject: named, isHeightKept }: Size,
): PicturePlace {
  const subject = named ?? [0, 1];
  const [from, to] = [Math.max(0, subject[0] - SUBJECT_MARGIN), Math.min(1, subject[1] + SUBJECT_MARGIN)];
  const [across, down] = [room.w / width, room.h / height];
  const [whole, filling] = [Math.min(across, down), Math.max(across, down)];
  const largest = Math.max(whole, Math.min(down, across / (to - from)));
  // What fills the room needs none of the space around its subject.
  const seenOfSubject = across / (subject[1] - subject[0]) / filling;
  const mayFill =
    across > down ? whole >= (isHeightKept ? 1 : 1 - MAY_BE_CUT) * filling : seenOfSubject >= 1 - HAIRLINE;
  // Of two people it would show a half each.
  const isTorn = named !== undefined && across < down && seenOfSubject < LEAST_OF_SUBJECT;
  const mustFill = isFilled && !isTorn;
  const scale = mayFill || mustFill ? filling : largest;
  const [w, h] = [Math.min(room.w, scale * width), Math.min(room.h, scale * height)];
  const seen = w / (scale * width);
  const start = clamp((from + to - seen) / 2, 0, 1 - seen);
  const middle = start + seen / 2;
  const reach = Math.max(middle - subject[0], subject[1] - middle);
  return {
    x: room.x + (room.w - w) / 2,
    y: room.y + (room.h - h) / 2,
    w,
    h,
    across: seen < 1 ? start / (1 - seen) : 0.5,
    push: mustFill ? PUSH : clamp(seen / 2 / reach - 1, LEAST_PUSH, PUSH),
  };
}

/** A picture such as a logo would only be blurred. */
export const isLarge = ({ g }: Pick<TemplateContext, 'g'>, { width, height, isCutOut = false }: Size) =>
  !isCutOut && MOST_ENLARGED * Math.min(width, height) >= Math.min(g.W, g.H);

type Rooms = Pick<WideRoom, 'room' | 'texts'>;

/** The room of a picture, and of the texts below it, until these are made. */
function above(context: TemplateContext): Rooms {
  const { g } = context;
  const height = Math.round(g.H * byOrientation(context, 0.7, 0.76, 0.74));
  const top = height + gapBelow(context);
  const texts = { x: g.x, y: top, w: g.w, h: Math.max(1, g.y + g.h - top) };
  return { room: { x: 0, y: 0, w: g.W, h: height }, texts };
}

const gapBelow = (context: TemplateContext) => unitsFor(context, 40, 34);

/** The same with the texts beside it, where reading ends. They have all that a tall picture leaves. */
function beside({ g, rtl }: TemplateContext, size: Size): Rooms {
  const width = Math.round(Math.min(BESIDE_SHARE * g.W, (g.H * size.width) / size.height));
  const room = { x: rtl ? g.W - width : 0, y: 0, w: width, h: g.H };
  const gap = g.x / 2;
  const texts = { x: rtl ? g.x : width + gap, y: g.y, w: g.W - width - g.x - gap, h: g.h };
  return { room, texts };
}

/**
 * The texts stand below the picture. On a wide stage they stand beside one that is tall, and where they are `large`. A
 * picture without texts has the whole stage, and so has one that was asked to fill it and is not tall on a wide one. Null for
 * one in a frame, which may be asked for.
 */
export function wideRoom(
  context: TemplateContext,
  size: Size | null,
  texts: 'none' | 'short' | 'large',
): WideRoom | null {
  const { g, variant, isPinned } = context;
  if (isPinned ? variant !== 'full_bleed' : !size) return null;
  const isAside = g.o === 'landscape' && size !== null && (size.height > size.width || texts === 'large');
  if (texts === 'none' || !size || (isPinned && !isAside))
    return { room: { x: 0, y: 0, w: g.W, h: g.H }, texts: g, isFilled: isPinned };
  return { ...(isAside ? beside(context, size) : above(context)), isFilled: false };
}

/**
 * A picture beside its texts takes what these leave of their column, up to its full height. They stand in the middle of
 * the rest.
 */
export function growAside({ room, texts, ...place }: WideRoom, widest: number, size: Size | null): WideRoom {
  const whole = size ? (room.h * size.width) / size.height : room.w;
  const free = Math.max(0, texts.w - widest);
  const more = clamp(free, 0, Math.max(0, whole - room.w));
  const isFirst = room.x < texts.x;
  return {
    ...place,
    room: { ...room, x: isFirst ? room.x : room.x - more, w: room.w + more },
    texts: { ...texts, x: texts.x + (isFirst ? more : 0) + (free - more) / 2, w: texts.w - free },
  };
}

/** Of a picture's height: a logo that reaches no further covers sky or wall as a rule, and else what is shown. */
const AT_EDGE = 0.42;

/** Whether a logo would stand partly on a picture, or in the midst of it. */
function disturbs(logo: Rect, picture: Rect): boolean {
  const { w, h } = overlap(picture, logo);
  const reach = Math.min(bottomOf(logo) - picture.y, bottomOf(picture) - logo.y);
  return w > 0 && h > 0 && (w < logo.w - 1 || h < logo.h - 1 || reach > AT_EDGE * picture.h);
}

/** How much larger than below a logo a picture is to be beside it, where it is not in the middle. */
const WORTH_MOVING = 1.45;

/** A picture that a logo would disturb keeps above or below it, or beside it where it is much larger. */
function keepOffLogo({ g }: TemplateContext, place: WideRoom, size: Size | null, lowest = g.H): WideRoom {
  const { corner } = g;
  if (!corner || place.isFilled || !disturbs(corner, placeOf(place, size).picture)) return place;
  const { room, texts } = place;
  const isLeft = corner.x < g.W - rightOf(corner);
  const beside = isLeft
    ? { ...room, x: rightOf(corner), w: g.W - rightOf(corner) }
    : { ...room, x: 0, w: corner.x };
  const isAbove = corner.y < g.H - bottomOf(corner);
  const top = isAbove ? bottomOf(corner) : room.y;
  const end = isAbove ? lowest : Math.min(lowest, corner.y);
  const apart = { ...room, y: top, h: Math.min(room.h, end - top) };
  const pictureIn = (free: Rect) => placeOf({ ...place, room: free }, size).picture;
  const [aside, off] = [pictureIn(beside), pictureIn(apart)] as const;
  if (aside.w * aside.h < WORTH_MOVING * off.w * off.h) {
    // Rather none than a thin strip at the edge of the stage.
    const isTight = end === g.H && apart.h - off.h < g.x;
    return { ...place, room: isTight ? { ...apart, y: end - off.h, h: off.h } : apart };
  }
  // As near to the middle as it may be, and its texts with it.
  const x = clamp((g.W - aside.w) / 2, beside.x, rightOf(beside) - aside.w);
  return {
    ...place,
    room: { ...beside, x, w: aside.w },
    texts: { ...texts, x: texts.x + x + (aside.w - g.W) / 2 },
  };
}

/** A picture that does not reach from edge to edge keeps off the one that it would touch, and off a logo in its corner. */
function standFree(
  context: TemplateContext,
  place: WideRoom,
  size: Size | null,
  lowest = context.g.H,
): WideRoom {
  const { g } = context;
  const { room, texts } = place;
  const { picture } = placeOf(place, size);
  const gap = g.x / 2;
  if (!isBeside(context, place)) {
    const top = picture.w >= room.w - 1 ? 0 : gap;
    const free = { ...place, room: { ...room, y: top, h: Math.min(room.h, lowest - top) } };
    return keepOffLogo(context, free, size, lowest);
  }
  if (picture.h >= room.h - 1) return place;
  return { ...place, room: { ...room, x: room.x < texts.x ? room.x + gap : room.x, w: room.w - gap } };
}

/**
 * Gives the picture all the room that its texts leave, now that these are made. One that is as wide as the stage begins at
 * its upper edge.
 */
export function growRoom(
  context: TemplateContext,
  place: WideRoom,
  column: HTMLElement,
  size: Size | null,
): WideRoom {
  const { g } = context;
  if (isBeside(context, place)) return standFree(context, growAside(place, widthOfTexts(column), size), size);
  if (place.room.h === g.H) return keepOffLogo(context, place, size);
  const most = Math.max(LEAST_ROOM * g.H, g.y + g.h - heightOfTexts(column) - gapBelow(context));
  const whole = size ? (place.room.w * size.height) / size.width : most;
  return standFree(context, { ...place, room: { ...place.room, h: Math.min(whole, most) } }, size, most);
}

/** Has texts begin right beside or below their picture. */
export function moveTexts(
  context: TemplateContext,
  column: HTMLElement,
  { room, texts, picture }: WidePlace,
): void {
  const { g } = context;
  if (room.w < g.W) {
    const spare = room.h === g.H ? Infinity : Math.max(0, (texts.w - widthOfTexts(column)) / 2);
    setStyles(column, { left: clamp(texts.x, g.x - spare, g.x + spare), width: texts.w });
  }
  if (room.h === g.H) return;
  const top = picture.y + picture.h + gapBelow(context);
  setStyles(column, { top, height: g.y + g.h - top });
}

const textsIn = (column: HTMLElement) => [...column.children].filter((child) => child instanceof HTMLElement);

/** Of the words themselves, where a text has a wider box than it needs. */
function widthOfTexts(column: HTMLElement): number {
  const widths = textsIn(column).map((text) => {
    if (!text.classList.contains('k')) return text.offsetWidth;
    const words = document.createTreeWalker(text, NodeFilter.SHOW_TEXT);
    const ends: number[] = [];
    const range = document.createRange();
    while (words.nextNode()) {
      range.selectNodeContents(words.currentNode);
      for (const { left, right, width } of range.getClientRects()) if (width > 0) ends.push(left, right);
    }
    // The whole stage may be shown at another size.
    const scale = text.getBoundingClientRect().width / Math.max(1, text.offsetWidth) || 1;
    return ends.length > 0 ? (Math.max(...ends) - Math.min(...ends)) / scale : 0;
  });
  return Math.ceil(Math.max(0, ...widths));
}

export function heightOfTexts(column: HTMLElement): number {
  const texts = textsIn(column);
  const gap = Number.parseFloat(column.style.gap) || 0;
  return sum(texts.map(({ offsetHeight }) => offsetHeight + gap)) - gap;
}

export const placeOf = (place: WideRoom, size: Size | null): WidePlace => ({
  ...place,
  picture: size ? placeIn(place, size) : { ...place.room, across: 0.5, push: PUSH },
});

const areaOf = ({ picture }: WidePlace) => picture.w * picture.h;

/** Puts two pictures close to each other, in the middle of the room that both have. `first` is the upper one, or the left. */
function join(
  room: Rect,
  gap: number,
  [first, second]: readonly [WidePlace, WidePlace],
  [start, length]: readonly ['x', 'w'] | readonly ['y', 'h'],
): [WidePlace, WidePlace] {
  const [one, other] = [first.picture, second.picture];
  const from = room[start] + (room[length] - one[length] - gap - other[length]) / 2;
  const end = from + one[length];
  return [
    {
      ...first,
      room: { ...room, [length]: end - room[start] },
      picture: { ...one, [start]: from },
    },
    {
      ...second,
      room: { ...room, [start]: end + gap, [length]: room[start] + room[length] - end - gap },
      picture: { ...other, [start]: end + gap },
    },
  ];
}

/** Two pictures side by side and equally high, or one above the other and equally wide where they are larger so. */
export function pairOf(
  { g, rtl }: TemplateContext,
  place: WideRoom,
  sizes: readonly [Size, Size],
): readonly [WidePlace, WidePlace] {
  const { room } = place;
  const gap = 8 * g.u;
  const [ratio, otherRatio] = sizes.map(({ width, height }) => width / height);
  const share = (ratio ?? 1) / ((ratio ?? 1) + (otherRatio ?? 1));
  const placed = (at: 0 | 1, size: Partial<Rect>) =>
    placeOf({ ...place, room: { ...room, ...size } }, sizes[at]);
  const [w, h] = [room.w - gap, room.h - gap];
  const [one, other] = [placed(0, { w: share * w }), placed(1, { w: (1 - share) * w })];
  const [left, right] = join(room, gap, rtl ? [other, one] : [one, other], ['x', 'w']);
  const across = rtl ? ([right, left] as const) : ([left, right] as const);
  const down = join(room, gap, [placed(0, { h: (1 - share) * h }), placed(1, { h: share * h })], ['y', 'h']);
  return sum(across.map(areaOf)) >= sum(down.map(areaOf)) ? across : down;
}

/** Where a part of the picture, in shares of it, is seen on the stage. */
export function seenAt({ picture }: Pick<WidePlace, 'picture'>, { width, height }: Size, part: Box): Rect {
  const scale = Math.max(picture.w / width, picture.h / height);
  const [w, h] = [scale * width, scale * height];
  return {
    x: picture.x + picture.across * (picture.w - w) + part.x * w,
    y: picture.y + DOWN * (picture.h - h) + part.y * h,
    w: part.w * w,
    h: part.h * h,
  };
}

/** Whether texts stand beside their picture. */
export const isBeside = ({ g }: Pick<TemplateContext, 'g'>, { room }: WideRoom) => room.w < g.W;

export function textColumn(
  context: TemplateContext,
  place: WideRoom,
  { align, gap }: { align: Align; gap: number },
): HTMLElement {
  return layoutBox(context, {
    rect: place.texts,
    align,
    gap,
  });
}

interface WidePicture {
  reaches: NonNullable<TemplateBody['reaches']>;
  /** For a moment of the scene. */
  pose(t: number): void;
}

/** What the picture leaves of the stage is that of every other scene. */
export function makeWide(
  { root, dur, g }: TemplateContext,
  { picture: { x: left, y: top, w: width, h: height, across, push } }: WidePlace,
  media: HTMLImageElement | HTMLCanvasElement,
  poseAt = (t: number): Pose => ({ s: 1 + push * pushed(t, dur) }),
): WidePicture {
  const stage = makeBox(root, 'el', { left, top, width, height, overflow: 'hidden' });
  media.style.objectPosition = `${(100 * across).toFixed(1)}% ${100 * DOWN}%`;
  stage.append(media);
  root.prepend(stage);
  const isWhole = width >= g.W && height >= g.H;
  return { reaches: isWhole ? 'everywhere' : 'sides', pose: (t) => applyPose(media, poseAt(t)) };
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
  return g.h - sum(textsIn(column).map(({ offsetHeight }) => offsetHeight + gap));
}

/** Of the scene's picture: its size, or a usual shape where that is not known. */
export function shapeOf({ slots, assetSize }: TemplateContext): Size {
  return assetSize(textOf(slots.image)) ?? { width: 1.6, height: 1 };
}

/** The largest card of the picture's own shape within the room, so that nothing of it is cut off. */
export function cardSize(ratio: number, widest: number, highest: number): { width: number; height: number } {
  const width = Math.min(widest, highest * ratio);
  return { width, height: width / ratio };
}

/** With a picture of that shape in it, all of which is seen. */
export function pictureCard({ g }: TemplateContext, parent: Element, ratio: number, highest: number): Ghost {
  const padding = 12 * g.u;
  const { width, height } = cardSize(ratio, g.w - 2 * padding, highest - 2 * padding);
  const size = { width: width + 2 * padding, height: height + 2 * padding };
  const card = makeGhost(parent, 'card', '', { flex: 'none', ...size, padding, '--r': `${30 * g.u}px` });
  setStyles(card.content, { height: '100%', overflow: 'hidden', borderRadius: 20 * g.u });
  return card;
}
