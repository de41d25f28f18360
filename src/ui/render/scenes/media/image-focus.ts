// One of the user's pictures.
import { textOf } from '../../drawing/elements.ts';
import { unitsFor } from '../geometry.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { kickerBlock, revealWordBlock, wordBlock } from '../text.ts';
import { type PictureColumn, pictureColumn } from './picture-column.ts';

function makeTexts(context: TemplateContext, { box, width, align, isHigh, scale }: PictureColumn) {
  const { g, slots, fitter } = context;
  const [kickerText, captionText] = [textOf(slots.kicker), textOf(slots.caption)];
  if (!kickerText && !captionText) return { kicker: null, caption: null };
  // A lone kicker is the picture's caption.
  const caption = wordBlock(box, fitter, {
    text: captionText || kickerText,
    cls: 't-caps',
    slot: captionText ? 'caption' : 'kicker',
    width,
    max: unitsFor(context, 117, 101, 96) * scale,
    min: 34 * g.u,
    lines: isHigh ? 4 : 2,
    align,
  });
  const hasBoth = kickerText && captionText;
  return { kicker: hasBoth ? kickerBlock(context, kickerText, caption, { width, align }) : null, caption };
}

export const imageFocus = defineTemplate('image_focus', (context) => {
  const { slots } = context;
  const hasText = Boolean(textOf(slots.caption) || textOf(slots.kicker));
  const column = pictureColumn(context, hasText ? 'short' : 'none');
  const { kicker, caption } = makeTexts(context, column);
  const picture = column.place();
  const { textStart } = column;
  return {
    ...picture,
    at(t) {
      picture.at(t);
      if (kicker) revealWordBlock(kicker, t, textStart);
      if (caption) revealWordBlock(caption, t, textStart + (kicker ? 0.15 : 0));
    },
    events: () => [{ t: introStart, type: 'whoosh', gain: 0.55 }],
  };
});
