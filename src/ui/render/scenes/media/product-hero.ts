// A product or a service: its name, its promise and what it offers.
import { asList } from '../../../../shared/basics/records.ts';
import { applyPose, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe } from '../../drawing/motion.ts';
import { unitsFor } from '../geometry.ts';
import { iconBox } from '../icons.ts';
import { popIn, popPeakAt, shineSweep, staggerStep } from '../moves.ts';
import { type Chip, makeChip, matchChips } from '../parts.ts';
import { type Align, flexBox, layoutBox, textCard } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { revealWordBlock, wordBlock } from '../text.ts';
import { pictureColumn } from './picture-column.ts';

const MOST_FEATURES = 3;
interface Column {
  parent: HTMLElement;
  width: number;
  align: Align;
  card: HTMLElement | null;
}

/** Where the texts stand without a picture: on a card or not. */
function makeColumn(context: TemplateContext): Column {
  const { g, variant } = context;
  const box = layoutBox(context, { gap: unitsFor(context, 30, 26, 24) });
  if (variant !== 'card') return { parent: box, width: g.w, align: 'center', card: null };
  const { el, content, width } = textCard(context, box);
  return { parent: content, width, align: 'center', card: el };
}

function makeTexts(context: TemplateContext, { parent, width, align }: Column) {
  const { g, slots, fitter, rtl } = context;
  const name = wordBlock(parent, fitter, {
    text: textOf(slots.name) || ' ',
    cls: 't-caps',
    slot: 'name',
    width,
    max: unitsFor(context, 170, 150, 130),
    min: 56 * g.u,
    lines: 2,
    align,
  });
  const text = textOf(slots.tagline);
  if (!text) return { name, tagline: null };
  const tagline = wordBlock(parent, fitter, {
    text,
    cls: 't-acc',
    slot: 'tagline',
    width: 0.96 * width,
    max: unitsFor(context, 90, 96, 74),
    min: 30 * g.u,
    lines: 2,
    align,
  });
  if (!rtl) tagline.el.style.lineHeight = '1.05';
  return { name, tagline };
}

function makeFeatures(context: TemplateContext, { parent, width, align }: Column): Chip[] {
  const { g, slots } = context;
  const texts = asList(slots.features).map(textOf).filter(Boolean).slice(0, MOST_FEATURES);
  if (texts.length === 0) return [];
  const row = flexBox(parent, {
    flexWrap: 'wrap',
    justifyContent: align === 'center' ? 'center' : 'flex-start',
    gap: 16 * g.u,
    width,
    marginTop: 10 * g.u,
  });
  const font = unitsFor(context, 42, 46, 36);
  // The icon and the chip's padding take their part of the row.
  const maxW = Math.min(0.9 * width, width - 3.4 * context.fitter.grown(font));
  const chips = texts.map((text, index) => {
    const chip = makeChip(context, row, text, `features.${index}`, font, { maxW, padX: 0.9 });
    setStyles(chip.content, { display: 'flex', alignItems: 'center', gap: 0.35 * font });
    const icon = iconBox(chip.content, 'check', 1.05 * font, 3);
    icon.style.color = 'var(--acc-ink, white)';
    chip.content.prepend(icon);
    return chip;
  });
  matchChips(context, chips, font);
  return chips;
}

export const productHero = defineTemplate('product_hero', (context) => {
  const { g, slots } = context;
  const pictured = textOf(slots.image) ? pictureColumn(context, 'large') : null;
  const column = pictured ? { ...pictured, parent: pictured.box, card: null } : makeColumn(context);
  const { name, tagline } = makeTexts(context, column);
  const chips = makeFeatures(context, column);
  const picture = pictured?.place();

  const nameStart = pictured?.textStart ?? 0.17;
  const taglineStart = nameStart + name.doneAt - 0.1;
  const featuresStart = taglineStart + 0.4;
  const step = staggerStep(context, chips.length);
  const settled = featuresStart + step * chips.length + 0.4;
  return {
    ...picture,
    at(t) {
      picture?.at(t);
      if (column.card) popIn(column.card, t, introStart, 0.55, 0.88, { y: 60 * g.u });
      revealWordBlock(name, t, nameStart);
      if (tagline) revealWordBlock(tagline, t, taglineStart);
      chips.forEach(({ el, shine }, index) => {
        if (t > settled) applyPose(el, { s: breathe(t - settled, 0.014, 2.6, index), o: 1 });
        else popIn(el, t, featuresStart + step * index, 0.45, 0.6, { y: 30 * g.u });
        shineSweep(shine, t, settled + 0.12 * index, 2.6);
      });
    },
    events: () => [
      { t: introStart, type: 'whoosh', gain: 0.55 },
      ...(chips.length > 0 ? [{ t: popPeakAt(featuresStart), type: 'pop' as const, gain: 0.6 }] : []),
    ],
  };
});
