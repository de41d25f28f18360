// A part of the user's own footage, in step with the scene.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { makeBox, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { byOrientation, unitsFor } from '../geometry.ts';
import { popIn } from '../moves.ts';
import { layoutBox, makeGhost } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { revealWordBlock, type WordBlock, wordBlock } from '../text.ts';
import { makeClipWords } from './clip-words.ts';
import {
  cardSize,
  isColumn,
  makeWide,
  roomBeside,
  textColumn,
  type WidePlace,
  widePlace,
} from './media-place.ts';
import { UserClip } from './user-clip.ts';

const DEFAULT_SECONDS = 4;
const SHORTEST = 0.1;
/** The last moment of a clip may have no frame. */
const END_MARGIN = 0.04;
/** Where the shape of a clip is not known. */
const USUAL_RATIO = 16 / 9;
/** How much of the texts' width the name of a speaker has. */
const NAME_SHARE = 0.36;

function captionBlock(
  context: TemplateContext,
  box: Element,
  text: string,
  wide: WidePlace | null,
): WordBlock {
  const { g, fitter, seed } = context;
  return wordBlock(box, fitter, {
    text,
    cls: 't-caps',
    slot: 'caption',
    width: wide ? wide.texts.w : g.w * byOrientation(context, 1, 0.8),
    max: unitsFor(context, 80, 70, 66),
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
  wide: WidePlace,
  isSpoken: boolean,
): { caption: WidePlace; words: WidePlace } {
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

export const clip = defineTemplate('clip', (context) => {
  const { g, slots, assetUrl, assetSize, assetWords, ds: dir } = context;
  const from = Math.max(0, numberOf(slots.from));
  const to = Math.max(from + SHORTEST, numberOf(slots.to, from + DEFAULT_SECONDS));
  const momentAt = (t: number) => clamp(from + Math.max(0, t), from, to - END_MARGIN);

  const text = textOf(slots.caption);
  const wide = widePlace(context, assetSize(textOf(slots.video)), text !== '');
  const film = new UserClip(assetUrl(textOf(slots.video)), Math.max(g.W, g.H));
  // A caption names who speaks. Without one it is only watched.
  const said = text ? assetWords(textOf(slots.video)) : [];
  const places = wide && textPlaces(context, wide, said.length > 0);
  const box = places ? textColumn(context, places.caption, 10 * g.u) : layoutBox(context, { gap: 36 * g.u });
  const caption = text ? captionBlock(context, box, text, places?.caption ?? null) : null;
  const column = places && places.words !== places.caption ? textColumn(context, places.words) : box;
  const words = makeClipWords(context, column, said, {
    from,
    to,
    width: places?.words.texts.w ?? g.w,
    align: places ? 'start' : 'center',
  });
  const large = wide && makeWide(context, wide, film.el);
  const frame = wide ? null : makeFrame(context, box, film.el);

  return {
    reaches: large?.reaches,
    at(t) {
      large?.pose(t);
      if (frame) popIn(frame, t, introStart, 0.55, 0.88, { y: 60 * g.u });
      if (caption) revealWordBlock(caption, t, 0.37, { dir });
    },
    events: () => [{ t: introStart, type: 'whoosh', gain: 0.5 }],
    async prepare(t) {
      await film.show(momentAt(t));
      words?.show(momentAt(t));
      large?.fillGround();
    },
    destroy: () => void film.close(),
  };
});
