// Points under a title: in rows, on cards, or in two columns.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { applyPose, makeBox, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe } from '../../drawing/motion.ts';
import { byOrientation, startSide, unitsFor } from '../geometry.ts';
import { iconBox } from '../icons.ts';
import { growX, popIn, shineSweep, slideIn, staggerStep } from '../moves.ts';
import { position } from '../parts.ts';
import { flexBox, layoutBox, makeGhost, makeRound } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateBody, type TemplateContext } from '../template.ts';
import { fittedText, headlineBlock, revealWordBlock } from '../text.ts';
import { isPriceList, matchPoints } from './price-list.ts';

/** More stand in two columns on a wide stage. */
const FEW_POINTS = { two_column: 3, usual: 5 };
/** But not as many prices, each of which needs a line of its own. */
const FEW_PRICES = 7;
const FIRST_POINT = 0.6;
/** In letters. On two lines of a narrow stage its type would be small. */
const LONG_POINT = 36;
/** In sizes of the type. */
const SIZES = { number: 1.55, numberRoom: 1.75, icon: 1.7, dot: 0.5 };

interface Point {
  slot: string;
  text: string;
  icon: string;
}

interface Marker {
  el: HTMLElement;
  width: number;
  shine?: HTMLElement;
}

/** The number of a point where the plan counts them, else its icon, or a dot. A card without an icon needs none. */
function makeMarker(
  { variant, isPinned, fitter }: TemplateContext,
  row: Element,
  { icon }: Point,
  index: number,
  { font, hasIcons, isCard }: { font: number; hasIcons: boolean; isCard: boolean },
): Marker | null {
  if (isPinned && variant.startsWith('numbered')) {
    const width = SIZES.numberRoom * font;
    const el = makeBox(row, 't-num hl num-ltr', { fontSize: SIZES.number * font, width, flex: 'none' });
    el.textContent = position(index);
    return { el, width };
  }
  const width = hasIcons ? SIZES.icon * font : SIZES.dot * fitter.grown(font);
  if (icon) {
    const { el, content, shine } = makeRound(row, width);
    iconBox(content, icon, width / 2, 2.4);
    return { el, width, shine };
  }
  if (isCard && !hasIcons) return null;
  // Beside the first line, and in line with the icons of the others.
  const marginInline = `calc(${width / 2}px - ${SIZES.dot / 2}em)`;
  const { el } = makeRound(row, `${SIZES.dot}em`, '', {
    alignSelf: 'flex-start',
    margin: `0.42em ${hasIcons ? marginInline : 0} 0`,
  });
  return { el, width };
}

function makePoint(
  context: TemplateContext,
  grid: Element,
  point: Point,
  index: number,
  { width, ...look }: { width: number; font: number; hasIcons: boolean; isCard: boolean },
) {
  const { g } = context;
  const card = look.isCard ? makeGhost(grid, 'card', '', { '--r': `${26 * g.u}px` }) : null;
  const row = card?.content ?? flexBox(grid, {});
  const [gap, padding] = [26 * g.u, look.isCard ? 30 * g.u : 0];
  setStyles(row, { display: 'flex', alignItems: 'center', gap, height: '100%' });
  if (card) row.style.padding = `${18 * g.u}px ${padding}px`;
  const marker = makeMarker(context, row, point, index, look);
  const text = fittedText(context, row, point.text, {
    cls: 't-caps t-point',
    slot: point.slot,
    width: width - (marker ? marker.width + gap : 0) - 2 * padding,
    max: look.font,
    min: 24 * g.u,
    lines: point.text.length > LONG_POINT ? byOrientation(context, 4, 2, 3) : 2,
  });
  return { el: card?.el ?? row, marker, text };
}

/** `apart` is how far apart rows without cards stand. */
function drawPoints(context: TemplateContext, points: readonly Point[], apart: number): TemplateBody {
  const { g, slots, variant, ds: dir } = context;
  const box = layoutBox(context, { align: 'start', gap: unitsFor(context, 46, 40, 34) });
  const title = headlineBlock(context, box, textOf(slots.title), {
    isTitle: true,
    width: g.w * byOrientation(context, 1, 0.8),
    max: unitsFor(context, 100, 90, 84),
    align: 'start',
  });
  const rule = makeBox(box, 'rule', {
    width: 130 * g.u,
    height: 9 * g.u,
    marginTop: -16 * g.u,
    transformOrigin: `${startSide(context)} center`,
  });

  const few = variant === 'two_column' ? FEW_POINTS.two_column : FEW_POINTS.usual;
  const most = isPriceList(points.map(({ text }) => text)) ? FEW_PRICES : few;
  const isHalved = g.o === 'landscape' && points.length > most;
  const columnGap = 56 * g.u;
  const isCard = variant.endsWith('cards');
  const grid = makeBox(box, '', {
    display: 'grid',
    flex: 'none',
    width: g.w,
    ...(isHalved && {
      gridAutoFlow: 'column',
      gridTemplateRows: `repeat(${Math.ceil(points.length / 2)}, auto)`,
    }),
    gridTemplateColumns: isHalved ? '1fr 1fr' : '1fr',
    gap: `${isCard ? unitsFor(context, 24, 18) : apart}px ${columnGap}px`,
  });
  const font = unitsFor(context, 60, 46, 42);
  const width = isHalved ? (g.w - columnGap) / 2 : g.w;
  const hasIcons = points.some(({ icon }) => icon);
  const rows = points.map((point, index) =>
    makePoint(context, grid, point, index, { width, font, hasIcons, isCard }),
  );
  matchPoints(
    context,
    rows.map(({ text }) => text),
    font,
    isHalved ? 2 : 1,
  );

  const step = staggerStep(context, points.length);
  const settled = FIRST_POINT + step * points.length + 0.4;
  return {
    at(t) {
      revealWordBlock(title, t, introStart);
      growX(rule, t, 0.37);
      rows.forEach(({ el, marker }, index) => {
        const start = FIRST_POINT + index * step;
        if (t > settled) applyPose(el, { s: breathe(t - settled, 0.006, 3.2, 0.8 * index), o: 1 });
        else slideIn(el, t, start, 0.5, 0, -50 * g.u * dir);
        if (!marker) return;
        popIn(marker.el, t, start + 0.08, 0.45, 0.3);
        if (marker.shine) shineSweep(marker.shine, t, settled + 0.15 * index, 2.8);
      });
    },
    events: () => (rows.length === 0 ? [] : [{ t: FIRST_POINT + 0.2, type: 'pop', gain: 0.55 }]),
  };
}

export const bullets = defineTemplate('bullets', (context) => {
  const texts = asList(context.slots.points).map(textOf).filter(Boolean);
  const points = texts.map((text, index) => ({ slot: `points.${index}`, text, icon: '' }));
  return drawPoints(context, points, unitsFor(context, 26, 16));
});

export const indexList = defineTemplate('index_list', (context) => {
  const points = asList(context.slots.items).map((item, index) => {
    const { text, icon } = asRecord(item);
    return { slot: `items.${index}.text`, text: textOf(text), icon: textOf(icon) };
  });
  return drawPoints(context, points, unitsFor(context, 76, 48, 44));
});
