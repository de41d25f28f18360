// Points under a title.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { applyPose, makeBox, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe } from '../../drawing/motion.ts';
import { byOrientation, startSide, unitsFor } from '../geometry.ts';
import { iconBox } from '../icons.ts';
import { growX, popIn, shineSweep, slideIn, staggerStep } from '../moves.ts';
import { position } from '../parts.ts';
import { layoutBox, makeGhost, makeRound } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { matchPoints } from '../statements/price-list.ts';
import { fittedText, headlineBlock, revealWordBlock } from '../text.ts';

const MOST_POINTS = 5;
const FIRST_ROW = 0.52;

interface Row {
  el: HTMLElement;
  marker: HTMLElement;
  shine: HTMLElement | null;
  text: HTMLElement;
  hair: HTMLElement | null;
}

/** The number of its point where the plan counts them, else its icon, or a dot. */
function makeMarker(
  { slots, variant, isPinned }: TemplateContext,
  row: Element,
  item: Record<string, unknown>,
  index: number,
  font: number,
) {
  if (variant === 'numbered' && isPinned) {
    const width = 1.75 * font;
    const number = makeBox(row, 't-num hl num-ltr', { fontSize: 1.55 * font, width, flex: 'none' });
    number.textContent = position(index);
    return { marker: number, shine: null, width };
  }
  const icon = textOf(item.icon);
  const width = (icon ? 1.7 : 0.5) * font;
  const hasIcons = asList(slots.items).some((each) => asRecord(each).icon);
  const beside = hasIcons && !icon ? 0.6 * font : 0;
  const round = makeRound(row, width, '', { marginInline: beside });
  if (icon) iconBox(round.content, icon, width / 2, 2.4);
  return { marker: round.el, shine: round.shine, width: width + 2 * beside };
}

function makeRow(
  context: TemplateContext,
  grid: Element,
  item: unknown,
  index: number,
  { width, font }: { width: number; font: number },
): Row {
  const { g, variant } = context;
  const isCard = variant === 'cards';
  const fields = asRecord(item);
  const card = isCard ? makeGhost(grid, 'card', '', { width, '--r': `${26 * g.u}px` }) : null;
  const el = card?.el ?? makeBox(grid, '', { width });
  const line = card?.content ?? el;
  setStyles(line, {
    display: 'flex',
    alignItems: 'center',
    gap: (isCard ? 26 : 30) * g.u,
    height: '100%',
    padding: isCard ? `${24 * g.u}px ${30 * g.u}px` : `${unitsFor(context, 30, 18, 16)}px 0`,
  });
  const { marker, shine, width: markerWidth } = makeMarker(context, line, fields, index, font);
  const text = fittedText(context, line, textOf(fields.text), {
    cls: 't-caps t-point',
    slot: `items.${index}.text`,
    width: width - markerWidth - (isCard ? 90 : 30) * g.u,
    max: font,
    min: 26 * g.u,
    lines: 2,
  });
  return { el, marker, shine, text, hair: null };
}

export const indexList = defineTemplate('index_list', (context) => {
  const { g, slots, variant, ds: dir } = context;
  const items = asList(slots.items).slice(0, MOST_POINTS);
  const isCards = variant === 'cards';
  const isNumbered = variant === 'numbered';
  const box = layoutBox(context, { align: 'start', gap: unitsFor(context, 50, 40, 34) });
  const title = headlineBlock(context, box, textOf(slots.title), {
    isTitle: true,
    width: g.w * byOrientation(context, 1, 0.8),
    max: unitsFor(context, 100, 88, 84),
    align: 'start',
  });

  const width = g.w;
  const rowGap = isCards ? unitsFor(context, 22, 22, 18) : unitsFor(context, 8, 6);
  const grid = makeBox(box, '', {
    display: 'grid',
    flex: 'none',
    width,
    gap: rowGap,
  });
  const font = unitsFor(context, 60, 46, 42);
  const rows = items.map((item, index) => {
    const row = makeRow(context, grid, item, index, { width, font });
    if (!isNumbered || index === items.length - 1) return row;
    const hair = makeBox(grid, 'hair', {
      width,
      height: 2 * g.u,
      transformOrigin: `${startSide(context)} center`,
    });
    return { ...row, hair };
  });
  matchPoints(
    context,
    rows.map(({ text }) => text),
    font,
  );

  const step = staggerStep(context, items.length);
  const settled = FIRST_ROW + step * items.length + 0.4;
  return {
    at(t) {
      revealWordBlock(title, t, introStart);
      rows.forEach(({ el, marker, shine, hair }, index) => {
        const start = FIRST_ROW + index * step;
        if (!isCards) slideIn(el, t, start, 0.5, 0, -60 * g.u * dir);
        else if (t < settled) popIn(el, t, start, 0.45, 0.85, { x: -50 * g.u * dir });
        else applyPose(el, { s: breathe(t - settled, 0.006, 3.2, index), o: 1 });
        popIn(marker, t, start + 0.08, 0.45, 0.4);
        if (shine) shineSweep(shine, t, settled + 0.15 * index, 2.8);
        if (hair) growX(hair, t, start + 0.2);
      });
    },
    events: () => (rows.length === 0 ? [] : [{ t: 0.77, type: 'pop', gain: 0.55 }]),
  };
});
