// One of the user's pictures with its texts below it, or beside it where there is more room, or on it if that was asked for.
import { applyPose, textOf } from '../../drawing/elements.ts';
import { breathe, easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { type Rect, unitsFor } from '../geometry.ts';
import { popIn } from '../moves.ts';
import { type Align, layoutBox } from '../surfaces.ts';
import { introStart, type Size, type TemplateBody, type TemplateContext } from '../template.ts';
import { closeUp, partOf } from './close-up.ts';
import {
  growRoom,
  isBeside,
  isLarge,
  makeWide,
  moveTexts,
  pictureCard,
  placeOf,
  pushIn,
  roomBeside,
  seenAt,
  shapeOf,
  textColumn,
  wideRoom,
} from './media-place.ts';
import { fillAround, layOver } from './over-picture.ts';
import { isCutOut } from './picture-ground.ts';
import { closePicture, makeImage, showPicture } from './user-media.ts';

/** Texts are as large as usual below a picture that is no higher than this share of the stage. */
const MUCH_LEFT = { short: 2 / 3, large: 0.6, none: 1 };
/** Most pictures need the room themselves. */
const SHARED_SCALE = 0.75;
/** A caption is short, and may fill what the picture leaves. */
const CAPTION_SCALE = 1.3;
/** On a picture that is not wide, more lines would hide much of it. */
const OVER_SCALE = 1.15;

type Picture = Required<Pick<TemplateBody, 'prepare' | 'destroy'>> & Pick<TemplateBody, 'at' | 'reaches'>;

export interface PictureColumn {
  /** For the texts. */
  box: HTMLElement;
  width: number;
  align: Align;
  isNarrow: boolean;
  /** With room for more lines. */
  isHigh: boolean;
  /** How large the texts may be, as a share of the usual. */
  scale: number;
  /** When the texts may enter: the picture comes first. */
  textStart: number;
  /** Shows the picture in the room that the texts leave, once they are made. */
  place(): Picture;
}

/** Of a headline, which leaves its picture most of the room. */
export const besidePicture = (context: TemplateContext, { width, scale }: PictureColumn) => ({
  width,
  max: unitsFor(context, 158, 150, 128) * scale,
  min: 48 * context.g.u,
});

/** A page that is to be full may lose the sides of its picture, but for the part that is to be seen closely. */
function withPart(size: Size | null, part: Rect | null, isToBeFull: boolean): Size | null {
  if (!size || !part) return size;
  const kept = { ...size, isHeightKept: true };
  if (!size.subject && !isToBeFull) return kept;
  const [from, to] = [part.x, part.x + part.w];
  const [first, last] = size.subject ?? [from, to];
  return { ...kept, subject: [Math.min(first, from), Math.max(last, to)] };
}

/** `texts` tells how much room they want: a caption is short, a headline is large. */
export function pictureColumn(context: TemplateContext, texts: 'none' | 'short' | 'large'): PictureColumn {
  const { g, slots, assetUrl, assetSize } = context;
  const id = textOf(slots.image);
  const part = partOf(slots.closer);
  const isToBeFull = context.isPinned && context.variant === 'full_bleed';
  const size = withPart(assetSize(id), part, isToBeFull);
  // Whoever asks for a layout of a headline means its words.
  const isPinned = context.isPinned && texts !== 'large' && !size?.isCutOut;
  const isWide = isPinned || (size !== null && isLarge(context, size));
  // On a part that is to be seen closely lies no text.
  const isBare = isToBeFull && part !== null && texts === 'short';
  const room = isWide ? wideRoom({ ...context, isPinned: isPinned && !isBare }, size, texts) : null;
  const image = makeImage(assetUrl(id));
  const shape = shapeOf(context);
  image.style.transformOrigin = part ? 'center' : '50% 45%';
  const destroy = () => void closePicture(image);
  const isNarrow = room !== null && isBeside(context, room);
  // Below a picture that may be narrower than the stage, a text at the side would look lost.
  const align: Align = isNarrow ? 'start' : 'center';
  const box = room
    ? textColumn(context, room, { align, gap: (texts === 'large' ? 34 : 14) * g.u })
    : layoutBox(context, { gap: unitsFor(context, 46, 34, 30) });
  // As wide as the stage, a picture may leave much of it.
  const isRoomy = room !== null && size !== null && (g.W * size.height) / size.width < MUCH_LEFT[texts] * g.H;
  const isOverTall = room?.isFilled && g.o !== 'landscape';
  const roomy = texts === 'large' ? 1 : isOverTall ? OVER_SCALE : CAPTION_SCALE;
  const column = {
    box,
    width: room?.texts.w ?? g.w,
    align,
    isNarrow,
    isHigh: isNarrow || isRoomy,
    scale: isRoomy || isNarrow || room?.isFilled ? roomy : SHARED_SCALE,
  };
  if (!room) {
    const place = () => {
      const { pose, frame } = makeFramed(context, box, image);
      // A headline or an ending belongs to the picture above it.
      if (texts === 'large' && frame.parentElement) box.prepend(frame.parentElement);
      frame.classList.toggle('bare', isCutOut(assetUrl(id)));
      const prepare = (t: number) => showPicture(image, t);
      return { at: pose, prepare, destroy };
    };
    return { ...column, textStart: 0.32, place };
  }
  const place = () => {
    // Its sides may be cut off to fill the page, but for what the plan says that matters.
    const isFilled = room.isFilled && !size?.subject && shape.width * g.H >= shape.height * g.W;
    const grown = placeOf({ ...growRoom(context, room, box, size), isFilled }, size);
    const isOver = room.isFilled && texts !== 'none';
    const placed = isOver ? layOver(context, box, grown, { url: assetUrl(id), size }) : grown;
    moveTexts(context, box, placed);
    const { picture } = placed;
    const seen = part && size && seenAt(placed, size, part);
    const nearing =
      seen && closeUp({ ...seen, x: seen.x - picture.x, y: seen.y - picture.y }, picture, context.dur);
    const { reaches, pose } = makeWide(context, placed, image, nearing ?? undefined);
    if (room.isFilled) fillAround(context, placed, assetUrl(id));
    return { at: pose, reaches, prepare: (t: number) => showPicture(image, t), destroy };
  };
  return { ...column, textStart: 0.47, place };
}

function makeFramed(
  context: TemplateContext,
  box: HTMLElement,
  image: HTMLElement,
): { frame: HTMLElement; pose: (t: number) => void } {
  const { g, variant, ds, dur } = context;
  const highest = roomBeside(context, box);
  const push = pushIn(box, dur);
  const { width, height } = shapeOf(context);
  const { el: frame, content: inner } = pictureCard(context, push.el, width / height, highest);
  inner.append(image);
  const part = partOf(context.slots.closer);
  const [w, h] = [inner.offsetWidth, inner.offsetHeight];
  const nearing =
    part && closeUp({ x: part.x * w, y: part.y * h, w: part.w * w, h: part.h * h }, { w, h }, dur);
  const go = (t: number) => nearing && applyPose(image, nearing(t));
  if (variant !== 'tilted_card') {
    const pose = (t: number) => {
      push.pose(t);
      go(t);
      popIn(frame, t, introStart, 0.6, 0.86, { y: 60 * g.u });
    };
    return { frame, pose };
  }
  push.el.style.perspective = '1800px';
  const pose = (t: number) => {
    push.pose(t);
    go(t);
    const progress = progressAt(t, introStart, 0.9);
    const turned = easeOutCubic(progress);
    const parts = [
      `translateY(${((1 - turned) * 80 * g.u).toFixed(2)}px)`,
      `rotateY(${(lerp(-24, -4, turned) * ds).toFixed(3)}deg)`,
      `rotateX(${lerp(10, 3, turned).toFixed(3)}deg)`,
      `scale(${breathe(Math.max(0, t - 1.2), 0.006, 3.6).toFixed(4)})`,
    ];
    frame.style.transform = parts.join(' ');
    frame.style.opacity = easeOutCubic(Math.min(1, 2 * progress)).toFixed(3);
  };
  return { frame, pose };
}
