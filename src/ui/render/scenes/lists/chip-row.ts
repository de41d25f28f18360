// A headline and a few short tags.
import { asList } from '../../../../shared/basics/records.ts';
import { applyPose, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeOutBack, easeOutCubic, hashUnit, lerp, progressAt } from '../../drawing/motion.ts';
import { unitsFor } from '../geometry.ts';
import { popPeakAt, shineSweep, staggerStep } from '../moves.ts';
import { type Chip, makeChip, matchChips } from '../parts.ts';
import { flexBox, layoutBox } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { headlineBlock, revealWordBlock } from '../text.ts';

const MOST_CHIPS = 5;
const FIRST_CHIP = 0.54;

function chipsIn(context: TemplateContext, box: Element, texts: readonly string[], width: number): Chip[] {
  const { g, variant } = context;
  const isColumn = variant === 'column';
  const gap = unitsFor(context, 26, 26, 22);
  const holder = flexBox(
    box,
    {
      width,
      flexDirection: isColumn ? 'column' : 'row',
      flexWrap: isColumn ? 'nowrap' : 'wrap',
      alignItems: isColumn ? 'flex-start' : 'center',
      justifyContent: 'center',
      gap: `${gap}px ${0.9 * gap}px`,
    },
    'chips',
  );
  const font = isColumn ? unitsFor(context, 60, 48, 44) : unitsFor(context, 54, 44);
  const chips = texts.map((text, index) => {
    const indent = isColumn ? index * 34 * g.u : 0;
    // A label must leave room for its own chip and for the step before it.
    const maxW = Math.min(0.9 * width, width - indent - 2.2 * context.fitter.grown(font));
    const chip = makeChip(context, holder, text, `chips.${index}`, font, { maxW });
    if (isColumn) chip.el.style.marginInlineStart = `${indent}px`;
    return chip;
  });
  matchChips(context, chips, font);
  return chips;
}

/** First scattered over the stage, then in its place. */
function poseScattered(
  context: TemplateContext,
  { el }: Chip,
  t: number,
  index: number,
  snapAt: number,
): void {
  const { g, seed } = context;
  const shown = easeOutCubic(progressAt(t, introStart + 0.05 * index, 0.35));
  const progress = progressAt(t, snapAt, 0.6);
  const snapped = easeOutBack(progress, 1.4);
  const eased = easeOutCubic(progress);
  applyPose(el, {
    x: (hashUnit(seed, 3 * index) - 0.5) * 0.7 * g.W * (1 - snapped),
    y: (hashUnit(seed, 3 * index + 1) - 0.5) * 0.5 * g.H * (1 - snapped),
    r: (hashUnit(seed, 3 * index + 2) - 0.5) * 40 * (1 - eased),
    s: lerp(0.55, 1, snapped) * lerp(0.4, 1, shown),
    o: shown * lerp(0.45, 1, eased),
  });
}

export const chipRow = defineTemplate('chip_row', (context) => {
  const { g, slots, variant, rtl, ds: dir } = context;
  const isColumn = variant === 'column';
  const isHalved = isColumn && g.o === 'landscape';
  const isScattered = variant === 'scatter_snap';
  const half = { y: g.y, w: 0.46 * g.w, h: g.h };
  const box = layoutBox(context, {
    align: isColumn ? 'start' : 'center',
    gap: unitsFor(context, 64, 56, 52),
    ...(isHalved && { rect: { ...half, x: rtl ? g.x + 0.54 * g.w : g.x } }),
  });
  const width = isHalved ? half.w : g.w;
  const headline = headlineBlock(context, box, textOf(slots.headline), {
    isTitle: true,
    slot: 'headline',
    width: isColumn ? width : 0.94 * width,
    max: unitsFor(context, 132, 112, 104),
    lines: 3,
    align: isColumn ? 'start' : 'center',
  });
  const texts = asList(slots.chips).map(textOf).filter(Boolean).slice(0, MOST_CHIPS);
  const chipBox = isHalved
    ? layoutBox(context, { rect: { ...half, x: rtl ? g.x : g.x + 0.54 * g.w }, align: 'start' })
    : box;
  const chips = chipsIn(context, chipBox, texts, width);
  if (isScattered) setStyles(box, { zIndex: '1' });

  const step = staggerStep(context, chips.length);
  const settled = FIRST_CHIP + step * (chips.length - 1) + 0.5;
  return {
    at(t) {
      revealWordBlock(headline, t, introStart);
      chips.forEach((chip, index) => {
        const start = FIRST_CHIP + index * step;
        shineSweep(chip.shine, t, settled + 0.12 * index, 2.6);
        if (isScattered) {
          poseScattered(context, chip, t, index, start);
          return;
        }
        const progress = progressAt(t, start, 0.45);
        const eased = easeOutBack(progress);
        applyPose(chip.el, {
          x: isColumn ? -60 * g.u * dir * (1 - eased) : 0,
          y: isColumn ? 0 : 40 * g.u * (1 - eased),
          s: lerp(0.6, 1, eased) * breathe(Math.max(0, t - settled), 0.016, 2.6, 0.9 * index),
          o: easeOutCubic(Math.min(1, 2.2 * progress)),
        });
      });
    },
    events: () =>
      chips.length === 0
        ? []
        : [{ t: popPeakAt(FIRST_CHIP, isScattered ? 0.6 : 0.45), type: 'pop', gain: 0.75 }],
  };
});
