// One of the user's pictures.
import { setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { byOrientation, unitsFor } from '../geometry.ts';
import { popIn } from '../moves.ts';
import { layoutBox, makeGhost } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { revealWordBlock, type WordBlock, wordBlock } from '../text.ts';
import {
  cardSize,
  isColumn,
  isLarge,
  makeWide,
  pushIn,
  roomBeside,
  textColumn,
  type WidePlace,
  widePlace,
} from './media-place.ts';
import { closePicture, isCutOut, makeImage, showPicture } from './user-media.ts';

/** Where the shape of a picture is not known. */
const USUAL_SHAPE = { width: 1.6, height: 1 };

interface Texts {
  kicker: WordBlock | null;
  caption: WordBlock | null;
}

function makeTexts(context: TemplateContext, box: Element, wide: WidePlace | null): Texts {
  const { g, slots, fitter, seed } = context;
  const width = wide ? wide.texts.w : g.w * byOrientation(context, 1, 0.8);
  const align = wide ? 'start' : 'center';
  const lines = wide && isColumn(wide.texts) ? 4 : 2;
  const [kicker, caption] = [textOf(slots.kicker), textOf(slots.caption)];
  return {
    kicker: kicker
      ? wordBlock(box, fitter, {
          text: kicker,
          cls: 't-acc',
          slot: 'kicker',
          width,
          max: unitsFor(context, 56, 48, 46),
          min: 26 * g.u,
          lines: 1,
          align,
          uline: false,
        })
      : null,
    caption: caption
      ? wordBlock(box, fitter, {
          text: caption,
          cls: 't-caps',
          slot: 'caption',
          width,
          max: unitsFor(context, 88, 76, 72),
          min: 34 * g.u,
          lines,
          align,
          ulinePx: 7 * g.u,
          seed,
        })
      : null,
  };
}

function makeFrame(
  context: TemplateContext,
  parent: Element,
  highest: number,
): { frame: HTMLElement; inner: HTMLElement } {
  const { g, slots, assetSize } = context;
  const pad = 12 * g.u;
  const { width, height } = assetSize(textOf(slots.image)) ?? USUAL_SHAPE;
  const picture = cardSize(width / height, g.w - 2 * pad, highest - 2 * pad);
  const frame = makeGhost(parent, 'card', '', {
    flex: 'none',
    width: picture.width + 2 * pad,
    height: picture.height + 2 * pad,
    padding: pad,
    '--r': `${30 * g.u}px`,
  });
  setStyles(frame.content, { height: '100%', overflow: 'hidden', borderRadius: 20 * g.u });
  return { frame: frame.el, inner: frame.content };
}

function makeFramed(
  context: TemplateContext,
  box: HTMLElement,
  image: HTMLElement,
  texts: Texts,
): (t: number) => void {
  const { g, variant, ds, dur } = context;
  const highest = roomBeside(context, box);
  const push = pushIn(box, dur);
  const { frame, inner } = makeFrame(context, push.el, highest);
  inner.append(image);
  // A lone kicker is the picture's caption.
  if (!texts.caption && texts.kicker) box.append(texts.kicker.el);
  if (variant !== 'tilted_card') {
    return (t) => {
      push.pose(t);
      popIn(frame, t, introStart, 0.6, 0.86, { y: 60 * g.u });
    };
  }
  push.el.style.perspective = '1800px';
  return (t) => {
    push.pose(t);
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
}

function makeBox(context: TemplateContext, wide: WidePlace | null): HTMLElement {
  const { g } = context;
  return wide
    ? textColumn(context, wide, 14 * g.u)
    : layoutBox(context, { gap: unitsFor(context, 46, 34, 30) });
}

export const imageFocus = defineTemplate('image_focus', (context) => {
  const { slots, assetUrl, assetSize, ds: dir } = context;
  const hasText = Boolean(textOf(slots.caption) || textOf(slots.kicker));
  const size = assetSize(textOf(slots.image));
  const isWide = context.isPinned || (size !== null && isLarge(context, size));
  const wide = isWide ? widePlace(context, size, hasText) : null;
  const box = makeBox(context, wide);
  const texts = makeTexts(context, box, wide);
  const image = makeImage(assetUrl(textOf(slots.image)));
  image.style.transformOrigin = '50% 45%';
  const large = wide && makeWide(context, wide, image);
  const posePicture = large ? large.pose : makeFramed(context, box, image, texts);
  const frame = image.closest('.ghost');

  const textStart = wide ? 0.47 : 0.32;
  return {
    reaches: large?.reaches,
    at(t) {
      posePicture(t);
      if (texts.kicker) revealWordBlock(texts.kicker, t, textStart, { dir });
      if (texts.caption) revealWordBlock(texts.caption, t, textStart + (texts.kicker ? 0.15 : 0), { dir });
    },
    events: () => [{ t: introStart, type: 'whoosh', gain: 0.55 }],
    async prepare(t) {
      if (frame && (await isCutOut(image))) frame.classList.add('bare');
      await showPicture(image, t);
      large?.fillGround();
    },
    destroy: () => void closePicture(image),
  };
});
