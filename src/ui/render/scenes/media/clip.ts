// A part of the user's own footage, in step with the scene.
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { SlotValues } from '../../../../shared/video/scenes/slots.ts';
import { makeBox, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { byOrientation, isTall, unitsFor } from '../geometry.ts';
import { popIn } from '../moves.ts';
import { layoutBox, makeGhost } from '../surfaces.ts';
import { defineTemplate, introStart, type Size, type TemplateContext } from '../template.ts';
import { revealWordBlock, type WordBlock, wordBlock } from '../text.ts';
import { makeClipWords } from './clip-words.ts';
import {
  cardSize,
  growRoom,
  isColumn,
  makeWide,
  moveBelow,
  pairOf,
  placeOf,
  roomBeside,
  textColumn,
  type WideRoom,
  wideRoom,
} from './media-place.ts';
import { UserClip } from './user-clip.ts';
import { closePicture, makeImage, showPicture } from './user-media.ts';

const DEFAULT_SECONDS = 4;
const SHORTEST = 0.1;
/** The last moment of a clip may have no frame. */
const END_MARGIN = 0.04;
/** Where the shape of a clip is not known. */
const USUAL_RATIO = 16 / 9;
const USUAL_SIZE: Size = { width: 1920, height: 1080 };
/** How much larger its texts may be there. */
const ROOMY_SCALE = 1.3;
/** In seconds. */
const CUTAWAY_FADE = 0.2;
/** How much of the texts' width the name of a speaker has. */
const NAME_SHARE = 0.36;

function captionBlock(
  context: TemplateContext,
  box: Element,
  text: string,
  wide: WideRoom | null,
  scale: number,
): WordBlock {
  const { g, fitter, seed } = context;
  return wordBlock(box, fitter, {
    text,
    cls: 't-caps',
    slot: 'caption',
    width: wide ? wide.texts.w : g.w * byOrientation(context, 1, 0.8),
    max: unitsFor(context, 80, 70, 66) * scale,
    min: 32 * g.u,
    lines: wide && isColumn(wide.texts) ? 4 : 2,
    align: wide ? 'start' : 'center',
    ulinePx: 7 * g.u,
    seed,
  });
}

/** Under a wide picture is little room, so there what is said stands beside the name and not below it. */
function textPlaces(
  { g, rtl }: TemplateContext,
  wide: WideRoom,
  isSpoken: boolean,
): { caption: WideRoom; words: WideRoom } {
  const { texts } = wide;
  if (!isSpoken || g.o !== 'landscape' || isColumn(texts)) return { caption: wide, words: wide };
  const name = NAME_SHARE * texts.w;
  const rest = texts.w - name;
  const [nameAt, restAt] = rtl ? [texts.x + rest, texts.x] : [texts.x, texts.x + name];
  return {
    caption: { ...wide, texts: { ...texts, x: nameAt, w: name } },
    words: { ...wide, texts: { ...texts, x: restAt, w: rest } },
  };
}

/** A card, or something like a phone or a screen, around the whole picture. */
function makeFrame(context: TemplateContext, box: HTMLElement, film: HTMLElement): HTMLElement {
  const { g, slots, variant, assetSize } = context;
  const isDevice = variant === 'device';
  const size = assetSize(textOf(slots.video));
  const usual = isDevice && g.o === 'portrait' ? 9 / 16 : USUAL_RATIO;
  const ratio = size ? size.width / size.height : usual;
  const pad = (isDevice ? 22 : 12) * g.u;
  const highest = roomBeside(context, box);
  // The frame around the picture belongs to the content too.
  const picture = cardSize(ratio, g.w - 2 * pad, highest - 2 * pad);
  const placed = {
    flex: 'none',
    width: picture.width + 2 * pad,
    height: picture.height + 2 * pad,
    padding: pad,
  };
  const inside = { height: '100%', overflow: 'hidden', background: 'black' };
  if (isDevice) {
    const frame = makeBox(box, '', {
      ...placed,
      border: `${3 * g.u}px solid rgb(255 255 255 / 18%)`,
      borderRadius: 56 * g.u,
      background: 'linear-gradient(to bottom, #2b2e35, #14161a)',
    });
    makeBox(frame, '', { ...inside, borderRadius: 36 * g.u }).append(film);
    return frame;
  }
  const frame = makeGhost(box, 'card', '', { ...placed, '--r': `${30 * g.u}px` });
  setStyles(frame.content, { ...inside, borderRadius: 20 * g.u });
  frame.content.append(film);
  return frame.el;
}

/** The second of two clips, and where the first one stands then. */
function makePair(context: TemplateContext, wide: WideRoom, [size, id]: readonly [Size, string]) {
  const { g, assetUrl, assetSize } = context;
  const [place, other] = pairOf(context, wide, [size, assetSize(id) ?? USUAL_SIZE]);
  const film = new UserClip(assetUrl(id), Math.max(g.W, g.H));
  return { places: [place, other], film, large: makeWide(context, other, film.el) };
}

/** Which part of the footage is shown, in seconds. */
function stretchOf(slots: SlotValues): { from: number; to: number } {
  const from = Math.max(0, numberOf(slots.from));
  return { from, to: Math.max(from + SHORTEST, numberOf(slots.to, from + DEFAULT_SECONDS)) };
}

/** A picture over the clip, for as long as its slots say. */
function makeCutaway(context: TemplateContext, wide: WideRoom, id: string) {
  const { g, slots, assetUrl, assetSize } = context;
  const layer = makeBox(context.root, 'el', { left: 0, top: 0, width: g.W, height: g.H });
  context.root.prepend(layer);
  const image = makeImage(assetUrl(id));
  const place = placeOf(wide, assetSize(id) ?? USUAL_SIZE);
  const large = makeWide({ ...context, root: layer }, place, image);
  const [from, to] = [numberOf(slots.picture_from, -Infinity), numberOf(slots.picture_to, Infinity)];
  return {
    pose: large.pose,
    async prepare(t: number, moment: number) {
      const shown = Math.min(moment - from, to - moment) / CUTAWAY_FADE;
      layer.style.opacity = clamp(shown, 0, 1).toFixed(3);
      await showPicture(image, t);
      large.fillGround();
    },
    close: () => void closePicture(image),
  };
}

export const clip = defineTemplate('clip', (context) => {
  const { g, slots, take, assetUrl, assetSize, assetWords, ds: dir } = context;
  const { from, to } = stretchOf(slots);
  const momentAt = (t: number) => clamp(from + Math.max(0, t), from, to - END_MARGIN);

  const text = textOf(slots.caption);
  const [besideId, pictureId] = [textOf(slots.beside), textOf(slots.picture)];
  const pictures = take.map(({ picture }) => textOf(picture)).filter(Boolean);
  const size = assetSize(textOf(slots.video));
  // What is shown with it needs the room that no frame leaves.
  const texts = text === '' ? 'none' : 'short';
  const room =
    besideId || pictures.length > 0
      ? wideRoom({ ...context, isPinned: false }, size ?? USUAL_SIZE, texts)
      : wideRoom(context, size, texts);
  const film = new UserClip(assetUrl(textOf(slots.video)), Math.max(g.W, g.H));
  // A caption names who speaks. Without one it is only watched.
  const said = text ? assetWords(textOf(slots.video)) : [];
  const places = room && textPlaces(context, room, said.length > 0);
  const box = places ? textColumn(context, places.caption, 10 * g.u) : layoutBox(context, { gap: 36 * g.u });
  // A wide clip leaves much of a tall stage.
  const scale = places && size && isTall(context) && size.width > size.height ? ROOMY_SCALE : 1;
  const caption = text ? captionBlock(context, box, text, places?.caption ?? null, scale) : null;
  const column = places && places.words !== places.caption ? textColumn(context, places.words) : box;
  const words = makeClipWords(context, column, said, {
    from: Math.min(...take.map((part) => stretchOf(part).from)),
    to: Math.max(...take.map((part) => stretchOf(part).to)),
    width: places?.words.texts.w ?? g.w,
    align: places ? 'start' : 'center',
    scale,
  });
  const columns = [...new Set([box, column])];
  const wide = room && growRoom(context, room, columns);
  const cutaway = wide && pictureId ? makeCutaway(context, wide, pictureId) : null;
  const pair = wide && besideId ? makePair(context, wide, [size ?? USUAL_SIZE, besideId]) : null;
  const place = pair?.places[0] ?? (wide && placeOf(wide, size));
  const large = place && makeWide(context, place, film.el);
  if (wide && place) {
    const cutaways = pictures.map((id) => placeOf(wide, assetSize(id) ?? USUAL_SIZE));
    moveBelow(context, columns, [place, ...(pair?.places ?? []), ...cutaways]);
  }
  const frame = wide ? null : makeFrame(context, box, film.el);

  return {
    reaches: large?.reaches,
    at(t) {
      cutaway?.pose(t);
      if (frame) popIn(frame, t, introStart, 0.55, 0.88, { y: 60 * g.u });
      if (caption) revealWordBlock(caption, t, 0.37, { dir });
    },
    events: () => [{ t: introStart, type: 'whoosh', gain: 0.5 }],
    async prepare(t) {
      await film.show(momentAt(t));
      words?.show(momentAt(t));
      large?.fillGround();
      await pair?.film.show(Math.max(0, t));
      pair?.large.fillGround();
      await cutaway?.prepare(t, momentAt(t));
    },
    destroy() {
      void film.close();
      void pair?.film.close();
      cutaway?.close();
    },
  };
});
