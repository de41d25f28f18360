// A part of the user's own footage, in step with the scene.
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { SlotValues } from '../../../../shared/video/scenes/slots.ts';
import { makeBox, numberOf, textOf } from '../../drawing/elements.ts';
import { drawBlurred } from '../../footage/blurred-ground.ts';
import { popIn } from '../moves.ts';
import { layoutBox, settleBoxes } from '../surfaces.ts';
import { defineTemplate, introStart, type Size, type TemplateContext } from '../template.ts';
import { clipCaption } from './clip-caption.ts';
import {
  cardSize,
  makeWide,
  pairOf,
  pictureCard,
  placeOf,
  seenAt,
  type WidePlace,
  type WideRoom,
  wideRoom,
} from './media-place.ts';
import { groundUnder } from './over-picture.ts';
import { UserClip } from './user-clip.ts';
import { closePicture, makeImage, showPicture } from './user-media.ts';

const DEFAULT_SECONDS = 4;
const SHORTEST = 0.1;
/** The last moment of a clip may have no frame. */
const END_MARGIN = 0.04;
/** Where the shape of a clip is not known. */
const USUAL_RATIO = 16 / 9;
const USUAL_SIZE: Size = { width: 1920, height: 1080 };
/** In seconds. */
const CUTAWAY_FADE = 0.2;

/** A card, or something like a phone or a screen, around the whole picture. */
function makeFrame(context: TemplateContext, film: HTMLElement): HTMLElement {
  const { g, slots, variant, assetSize } = context;
  const box = layoutBox(context);
  const isDevice = variant === 'device';
  const size = assetSize(textOf(slots.video));
  const usual = isDevice && g.o === 'portrait' ? 9 / 16 : USUAL_RATIO;
  const ratio = size ? size.width / size.height : usual;
  if (!isDevice) {
    const card = pictureCard(context, box, ratio, g.h);
    card.content.style.background = 'black';
    card.content.append(film);
    return card.el;
  }
  const padding = 22 * g.u;
  // The frame around the picture belongs to the content too.
  const { width, height } = cardSize(ratio, g.w - 2 * padding, g.h - 2 * padding);
  const frame = makeBox(box, '', {
    flex: 'none',
    width: width + 2 * padding,
    height: height + 2 * padding,
    padding,
    border: `${3 * g.u}px solid rgb(255 255 255 / 18%)`,
    borderRadius: 56 * g.u,
    background: 'linear-gradient(to bottom, #2b2e35, #14161a)',
  });
  const screen = { height: '100%', overflow: 'hidden', borderRadius: 36 * g.u, background: 'black' };
  makeBox(frame, '', screen).append(film);
  return frame;
}

/** The second of two clips, and where the first one stands then. */
function makePair(context: TemplateContext, wide: WideRoom, [size, id]: readonly [Size, string]) {
  const { g, assetUrl, assetSize } = context;
  const [place, other] = pairOf(context, wide, [size, assetSize(id) ?? USUAL_SIZE]);
  const film = new UserClip(assetUrl(id), Math.max(g.W, g.H));
  makeWide(context, other, film.el);
  return { places: [place, other], film };
}

/** Which part of the footage is shown, in seconds. */
function stretchOf(slots: SlotValues): { from: number; to: number } {
  const from = Math.max(0, numberOf(slots.from));
  return { from, to: Math.max(from + SHORTEST, numberOf(slots.to, from + DEFAULT_SECONDS)) };
}

/** A picture in place of the clip and its text, for as long as its slots say. */
function makeCutaway(context: TemplateContext, room: WideRoom, id: string) {
  const { g, slots, assetUrl, assetSize } = context;
  const background = 'var(--ground, var(--bg))';
  const layer = makeBox(context.root, 'el', { left: 0, top: 0, width: g.W, height: g.H, background });
  const image = makeImage(assetUrl(id));
  const place = placeOf(room, assetSize(id) ?? USUAL_SIZE);
  const large = makeWide({ ...context, root: layer }, place, image);
  const [from, to] = [numberOf(slots.picture_from, -Infinity), numberOf(slots.picture_to, Infinity)];
  return {
    pose: large.pose,
    async prepare(t: number, moment: number) {
      const shown = Math.min(moment - from, to - moment) / CUTAWAY_FADE;
      layer.style.opacity = clamp(shown, 0, 1).toFixed(3);
      await showPicture(image, t);
    },
    close: () => void closePicture(image),
  };
}

/** Where the picture in a frame stands, once the frame has taken its place. */
function framedPicture({ root, g }: TemplateContext, film: HTMLElement): Pick<WidePlace, 'room' | 'picture'> {
  settleBoxes(root);
  const picture = { x: 0, y: 0, w: film.offsetWidth, h: film.offsetHeight, across: 0.5, push: 0 };
  for (let at: Element | null = film; at instanceof HTMLElement && at !== root; at = at.offsetParent) {
    picture.x += at.offsetLeft;
    picture.y += at.offsetTop;
  }
  return { room: g, picture };
}

export const clip = defineTemplate('clip', (context) => {
  const { g, slots, take, assetUrl, assetSize } = context;
  const { from, to } = stretchOf(slots);
  const momentAt = (t: number) => clamp(from + Math.max(0, t), from, to - END_MARGIN);

  const [text, besideId, pictureId] = [textOf(slots.caption), textOf(slots.beside), textOf(slots.picture)];
  const size = assetSize(textOf(slots.video));
  // What is shown with it needs the room that no frame leaves.
  const isShared = besideId !== '' || take.some(({ picture }) => textOf(picture));
  const room = isShared
    ? wideRoom({ ...context, isPinned: false }, size ?? USUAL_SIZE, 'none')
    : wideRoom(context, size, 'none');
  const film = new UserClip(assetUrl(textOf(slots.video)), Math.max(g.W, g.H));
  const pair = room && besideId ? makePair(context, room, [size ?? USUAL_SIZE, besideId]) : null;
  const place = pair?.places[0] ?? (room && placeOf(room, size));
  const large = place && makeWide(context, place, film.el);
  const frame = place ? null : makeFrame(context, film.el);
  const stands = place ?? framedPicture(context, film.el);
  const face = size?.face && seenAt(stands, size, size.face);
  const named = { x: numberOf(slots.caption_at), y: 0, w: 0, h: 0 };
  const below = size && slots.caption_at !== undefined ? seenAt(stands, size, named).x : undefined;
  const poseCaption = text ? clipCaption(context, text, { ...stands, face, below }) : null;
  // Between clips that fill the stage, a page of the video's own would look like a fault.
  const ground = large?.reaches === 'sides' ? groundUnder(context) : null;
  const cutaway = room && pictureId ? makeCutaway(context, room, pictureId) : null;

  return {
    reaches: ground ? 'everywhere' : large?.reaches,
    at(t) {
      cutaway?.pose(t);
      if (frame) popIn(frame, t, introStart, 0.55, 0.88, { y: 60 * g.u });
      poseCaption?.(t);
    },
    events: () => [{ t: introStart, type: 'whoosh', gain: 0.5 }],
    async prepare(t) {
      await film.show(momentAt(t));
      if (ground) drawBlurred(ground, film.el);
      await pair?.film.show(Math.max(0, t));
      await cutaway?.prepare(t, momentAt(t));
    },
    destroy() {
      void film.close();
      void pair?.film.close();
      cutaway?.close();
    },
  };
});
