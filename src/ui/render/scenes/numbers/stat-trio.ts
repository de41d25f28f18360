// Three numbers side by side, or stacked.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { applyPose, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe } from '../../drawing/motion.ts';
import { readable, unitsFor } from '../geometry.ts';
import { popIn, shineSweep, slideIn, staggerStep } from '../moves.ts';
import { matchNumbers, numberBlock } from '../parts.ts';
import { flexBox, type Ghost, type Glossy, layoutBox, makeGhost, makeGlossy } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { fittedText, matchTexts } from '../text.ts';

const COUNT = 3;
const MIDDLE = 1;
const ON_ACCENT = 'var(--acc-ink, white)';

interface Layout {
  isStacked: boolean;
  gap: number;
  cardWidth: number;
  /** Of what the numbers are of. */
  labelSize: number;
}

function layoutOf(context: TemplateContext): Layout {
  const { g, variant } = context;
  const isStacked = variant === 'stack' || g.o !== 'landscape';
  const gap = unitsFor(context, 30, 36, 28);
  const indents = variant === 'staggered' ? 2 * 70 * g.u : 0;
  const labelSize = readable(context, unitsFor(context, 38, 34, 30) * (isStacked ? 1.6 : 1));
  return { isStacked, gap, cardWidth: isStacked ? g.w - indents : (g.w - 2 * gap) / COUNT, labelSize };
}

function statCard(context: TemplateContext, row: Element, item: unknown, index: number, layout: Layout) {
  const { g, variant } = context;
  const { isStacked, cardWidth, labelSize } = layout;
  const { value, suffix, label } = asRecord(item);
  const isRow = variant === 'stack';
  const isStaggered = variant === 'staggered';
  const isGlossy = isStaggered && index === MIDDLE;
  const styles = {
    width: cardWidth,
    flex: 'none',
    '--r': `${34 * g.u}px`,
    ...(isStaggered && isStacked && { marginInlineStart: index * 70 * g.u }),
    ...(isStaggered && !isStacked && { marginTop: ([60, 0, 120][index] ?? 0) * g.u }),
  };
  const card: Ghost & Partial<Glossy> = isGlossy
    ? makeGlossy(row, 'card', '', styles)
    : makeGhost(row, 'card', '', styles);

  const pad = unitsFor(context, 44, 44, 34);
  const inner = cardWidth - 2.2 * pad;
  // In a row the number and its label meet in the middle.
  const align = isRow ? 'end' : isStacked ? 'start' : 'center';
  setStyles(card.content, {
    display: 'flex',
    flexDirection: isRow ? 'row' : 'column',
    alignItems: isRow ? 'center' : isStacked ? 'flex-start' : 'center',
    justifyContent: isRow ? 'space-between' : 'center',
    gap: (isStacked ? 20 : 12) * g.u,
    height: '100%',
    padding: `${pad}px ${1.1 * pad}px`,
  });
  const number = numberBlock(context, card.content, {
    value: numberOf(value),
    suffix: textOf(suffix),
    slot: `items.${index}.value`,
    max: unitsFor(context, 170, 170, 130),
    min: 22 * g.u,
    width: isRow ? 0.5 * inner : inner,
    align,
  });
  const text = fittedText(context, card.content, textOf(label), {
    cls: isGlossy ? 't-lbl' : 't-lbl t-muted',
    slot: `items.${index}.label`,
    width: isRow ? 0.46 * inner : inner,
    max: labelSize,
    min: 20 * g.u,
    lines: 2,
    align: isRow ? 'start' : align,
  });
  if (isGlossy) {
    for (const element of [number.el, text, ...number.el.querySelectorAll<HTMLElement>('.hl')]) {
      element.style.color = ON_ACCENT;
    }
  }
  return { card, number, label: text };
}

export const statTrio = defineTemplate('stat_trio', (context) => {
  const { g, slots, variant } = context;
  const layout = layoutOf(context);
  const items = asList(slots.items).slice(0, COUNT);
  const row = flexBox(layoutBox(context), {
    width: g.w,
    flexDirection: layout.isStacked ? 'column' : 'row',
    alignItems: layout.isStacked || variant === 'staggered' ? 'flex-start' : 'stretch',
    gap: layout.gap,
  });
  const cards = items.map((item, index) => statCard(context, row, item, index, layout));
  matchNumbers(cards.map(({ number }) => number));
  matchTexts(
    context,
    cards.map(({ label }) => label),
    layout.labelSize,
  );

  const step = staggerStep(context, items.length);
  const last = introStart + step * (items.length - 1);
  const settled = last + 0.5;
  return {
    at(t) {
      cards.forEach(({ card, number, label }, index) => {
        const start = introStart + index * step;
        const rest = t - settled - 0.8;
        if (rest > 0) applyPose(card.el, { s: breathe(rest, 0.01, 3, 1.3 * index), o: 1 });
        else popIn(card.el, t, start, 0.5, 0.7, { y: 60 * g.u });
        if (card.shine) shineSweep(card.shine, t, settled + 0.4);
        number.count.at(t, start + 0.15);
        slideIn(label, t, start + 0.25, 0.45, 16 * g.u);
      });
    },
    events: () => [
      { t: 0.32, type: 'pop', gain: 0.6 },
      { t: last + 0.95, type: 'tick', gain: 0.45 },
    ],
  };
});
