// Points as on a slide.
import { asList } from '../../../../shared/basics/records.ts';
import { applyPose, makeBox, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe } from '../../drawing/motion.ts';
import { byOrientation, startSide, unitsFor } from '../geometry.ts';
import { growX, popIn, slideIn, staggerStep } from '../moves.ts';
import { position } from '../parts.ts';
import { layoutBox, makeGhost, makeRound } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { isPriceList, matchPoints } from './price-list.ts';
import { fittedText, headlineBlock, revealWordBlock } from '../text.ts';

/** More stand in two columns on a wide stage. */
const FEW_POINTS = 4;
/** But not as many prices, each of which needs a line of its own. */
const FEW_PRICES = 7;
const FIRST_POINT = 0.77;
/** In letters. On two lines of a narrow stage its type would be small. */
const LONG_POINT = 36;

interface Point {
  el: HTMLElement;
  text: HTMLElement;
  dot: HTMLElement | null;
}

function makePoint(
  context: TemplateContext,
  grid: Element,
  text: string,
  index: number,
  { width, font }: { width: number; font: number },
): Point {
  const { g, variant, isPinned } = context;
  const slot = `points.${index}`;
  const min = 24 * g.u;
  const lines = text.length > LONG_POINT ? byOrientation(context, 4, 2, 3) : 2;
  if (variant === 'numbered_cards') {
    const card = makeGhost(grid, 'card', '', { '--r': `${24 * g.u}px` });
    setStyles(card.content, {
      display: 'flex',
      alignItems: 'center',
      gap: 26 * g.u,
      height: '100%',
      padding: `${14 * g.u}px ${30 * g.u}px`,
    });
    // A day or a price has no place in an order. A plan chooses another template for points that it counts.
    if (isPinned) {
      const number = makeBox(card.content, 't-num hl num-ltr', {
        flex: 'none',
        minWidth: 1.6 * font,
        fontSize: 1.5 * font,
      });
      number.textContent = position(index);
    }
    const room = width - (isPinned ? 1.6 * font + 92 * g.u : 66 * g.u);
    return {
      el: card.el,
      text: fittedText(context, card.content, text, {
        cls: 't-caps t-point',
        slot,
        width: room,
        max: font,
        min,
        lines,
      }),
      dot: null,
    };
  }
  const row = makeBox(grid, '', { display: 'flex', alignItems: 'flex-start', gap: 24 * g.u });
  const dot = makeRound(row, '0.5em', '', { marginTop: '0.42em' });
  const room = width - 0.5 * font - 24 * g.u;
  return {
    el: row,
    text: fittedText(context, row, text, { cls: 't-caps t-point', slot, width: room, max: font, min, lines }),
    dot: dot.el,
  };
}

export const bullets = defineTemplate('bullets', (context) => {
  const { g, slots, variant, ds: dir } = context;
  const texts = asList(slots.points).map(textOf).filter(Boolean);
  const box = layoutBox(context, { align: 'start', gap: unitsFor(context, 44, 40, 34) });
  const title = headlineBlock(context, box, textOf(slots.title), {
    isTitle: true,
    width: g.w * byOrientation(context, 1, 0.8),
    max: unitsFor(context, 100, 92, 84),
    align: 'start',
  });
  const rule = makeBox(box, 'rule', {
    width: 130 * g.u,
    height: 9 * g.u,
    marginTop: -16 * g.u,
    transformOrigin: `${startSide(context)} center`,
  });

  const usual = variant === 'two_column' ? FEW_POINTS - 1 : FEW_POINTS + 1;
  const most = isPriceList(texts) ? FEW_PRICES : usual;
  const isHalved = g.o === 'landscape' && texts.length > most;
  const columnGap = 56 * g.u;
  const width = isHalved ? (g.w - columnGap) / 2 : g.w;
  const grid = makeBox(box, '', {
    display: 'grid',
    flex: 'none',
    width: g.w,
    ...(isHalved && {
      gridAutoFlow: 'column',
      gridTemplateRows: `repeat(${Math.ceil(texts.length / 2)}, auto)`,
    }),
    gridTemplateColumns: isHalved ? '1fr 1fr' : '1fr',
    gap: `${unitsFor(context, 26, 16, 16)}px ${columnGap}px`,
  });
  const font = unitsFor(context, 60, 46, 42);
  const points = texts.map((text, index) => makePoint(context, grid, text, index, { width, font }));
  matchPoints(
    context,
    points.map(({ text }) => text),
    font,
    isHalved ? 2 : 1,
  );

  const step = staggerStep(context, points.length);
  const settled = FIRST_POINT + step * points.length + 0.4;
  return {
    at(t) {
      revealWordBlock(title, t, introStart);
      growX(rule, t, 0.37);
      points.forEach(({ el, dot }, index) => {
        const start = FIRST_POINT + index * step;
        if (t > settled) applyPose(el, { s: breathe(t - settled, 0.006, 3.2, 0.8 * index), o: 1 });
        else slideIn(el, t, start, 0.5, 0, -50 * g.u * dir);
        if (dot) popIn(dot, t, start + 0.08, 0.45, 0.2);
      });
    },
    events: () => (points.length === 0 ? [] : [{ t: 0.97, type: 'pop', gain: 0.55 }]),
  };
});
