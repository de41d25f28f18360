// One of the user's pictures.
import { textOf } from '../../drawing/elements.ts';
import { unitsFor } from '../geometry.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { lineType, revealWordBlock, type WordBlock, wordBlock } from '../text.ts';
import { type PictureColumn, pictureColumn } from './picture-column.ts';

interface Texts {
  kicker: WordBlock | null;
  caption: WordBlock | null;
}

function makeTexts(context: TemplateContext, { box, width, align, isNarrow, scale }: PictureColumn): Texts {
  const { g, slots, fitter, seed } = context;
  const [kicker, caption] = [textOf(slots.kicker), textOf(slots.caption)];
  return {
    kicker: kicker
      ? wordBlock(box, fitter, {
          text: kicker,
          ...lineType(context, kicker, { cls: 't-acc', max: unitsFor(context, 75, 64, 61) * scale }, scale),
          slot: 'kicker',
          width,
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
          max: unitsFor(context, 117, 101, 96) * scale,
          min: 34 * g.u,
          lines: isNarrow ? 4 : 2,
          align,
          ulinePx: 7 * g.u,
          seed,
        })
      : null,
  };
}

export const imageFocus = defineTemplate('image_focus', (context) => {
  const { slots, ds: dir } = context;
  const hasText = Boolean(textOf(slots.caption) || textOf(slots.kicker));
  const column = pictureColumn(context, hasText ? 'short' : 'none');
  const { kicker, caption } = makeTexts(context, column);
  const picture = column.place();
  // A lone kicker is the picture's caption.
  if (kicker && !caption) column.box.append(kicker.el);

  const { textStart } = column;
  return {
    ...picture,
    at(t) {
      picture.at(t);
      if (kicker) revealWordBlock(kicker, t, textStart, { dir });
      if (caption) revealWordBlock(caption, t, textStart + (kicker ? 0.15 : 0), { dir });
    },
    events: () => [{ t: introStart, type: 'whoosh', gain: 0.55 }],
  };
});
