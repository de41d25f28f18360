// One number with its meaning.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { applyPose, makeSvgEl, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeOutBack, easeOutCubic, lerp, progressAt } from '../../drawing/motion.ts';
import { type Rect, startSide, unitsFor } from '../geometry.ts';
import { iconBox } from '../icons.ts';
import { popIn, slideIn } from '../moves.ts';
import { decimalsOf, formatNumber, withCurrency } from '../numbers.ts';
import { numberBlock, valueWatermark } from '../parts.ts';
import { UNDRAWN } from '../strokes.ts';
import { type Align, layoutBox, makeGhost, makeGlossy } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { fittedText, headlineBlock, lineType, revealWordBlock, secondLine, wordBlock } from '../text.ts';

const COUNTED = 10;
const COLUMNS = 5;
const COUNT_SECONDS = 0.85;
const UNLIT = 0.35;
/** Of its scene: a bar that fills up is what there is to see. */
const FILLING = 0.5;

interface ShareGrid {
  icons: HTMLElement[];
  lit: number;
  /** The part of the loop that shows. */
  loop: SVGElement;
}

/** Ten of what is counted, of which a percentage is lit, and a dashed loop around them. */
function shareGrid(context: TemplateContext, box: Element, percent: number): ShareGrid {
  const { g, seed, slots } = context;
  const size = unitsFor(context, 66, 62, 54);
  const gap = 0.34 * size;
  const [padX, padY] = [0.7 * size, 0.55 * size];
  const width = COLUMNS * size + (COLUMNS - 1) * gap + 2 * padX;
  const height = 2 * size + gap + 2 * padY;
  const grid = document.createElement('div');
  box.append(grid);
  setStyles(grid, {
    position: 'relative',
    display: 'grid',
    flex: 'none',
    gridTemplateColumns: `repeat(${COLUMNS}, ${size}px)`,
    gap,
    width,
    height,
    padding: `${padY}px ${padX}px`,
    marginBottom: 0.3 * size,
  });
  const lit = Math.round((percent * COUNTED) / 100);
  const icons = Array.from({ length: COUNTED }, (_, index) => {
    const icon = iconBox(grid, slots.icon, size, 2.4);
    icon.style.color = index < lit ? 'var(--acc-flat)' : 'var(--muted)';
    return icon;
  });

  const inset = 5 * g.u;
  const outline = {
    x: inset,
    y: inset,
    width: width - 2 * inset,
    height: height - 2 * inset,
    rx: 0.6 * size,
  };
  const svg = makeSvgEl('svg', { class: 'el lasso', viewBox: `0 0 ${width} ${height}`, width, height }, grid);
  setStyles(svg, { left: 0, top: 0 });
  const mask = makeSvgEl(
    'mask',
    { id: `lm${seed}`, maskUnits: 'userSpaceOnUse', x: 0, y: 0, width, height },
    svg,
  );
  const loop = makeSvgEl('rect', { ...outline, stroke: 'white', strokeWidth: 15 * g.u, ...UNDRAWN }, mask);
  makeSvgEl(
    'rect',
    {
      ...outline,
      strokeWidth: 5 * g.u,
      strokeDasharray: `${16 * g.u} ${12 * g.u}`,
      mask: `url(#lm${seed})`,
    },
    svg,
  );
  return { icons, lit, loop };
}

function poseShares({ icons, lit, loop }: ShareGrid, t: number): void {
  icons.forEach((icon, index) => {
    const progress = progressAt(t, introStart + 0.035 * index, 0.4);
    applyPose(icon, {
      s: lerp(0.3, 1, easeOutBack(progress)),
      o: easeOutCubic(Math.min(1, 2 * progress)) * (index < lit ? 1 : UNLIT),
    });
  });
  loop.style.strokeDashoffset = (1 - easeOutCubic(progressAt(t, 0.47, 0.7))).toFixed(4);
}

/** A bar that fills up towards a goal, which stands at its end. */
function goalBar(context: TemplateContext, box: Element, value: number, goal: number) {
  const { g, slots, theme, ds: dir } = context;
  const width = 0.94 * g.w;
  const track = makeGhost(box, 'pill', '', { width, height: unitsFor(context, 110, 90), flex: 'none' });
  setStyles(track.content, { height: '100%' });
  const { el: filled } = makeGlossy(track.content, 'pill', '', { height: '100%' });
  const unit = `${textOf(slots.prefix)}${textOf(slots.suffix)}`;
  fittedText(context, box, withCurrency(formatNumber(goal, decimalsOf(goal), theme), unit), {
    cls: 't-num',
    slot: 'goal',
    max: unitsFor(context, 76, 66),
    min: 24 * g.u,
    width,
    lines: 1,
    align: 'end',
  });
  const share = clamp(value / goal, 0, 1);
  return (progress: number) => applyPose(filled, { x: (share * progress - 1) * width * dir });
}

/** The number's column and the texts', from the start side. */
function twoColumns({ g, rtl }: TemplateContext): [number: Rect, texts: Rect] {
  return [
    { x: rtl ? g.x + 0.5 * g.w : g.x, y: g.y, w: 0.5 * g.w, h: g.h },
    { x: rtl ? g.x : g.x + 0.55 * g.w, y: g.y, w: 0.45 * g.w, h: g.h },
  ];
}

function makeTexts(context: TemplateContext, box: Element, width: number, align: Align, isColumn: boolean) {
  const { g, slots } = context;
  const [labelText, note] = [textOf(slots.label), textOf(slots.context)];
  const among = `${labelText} ${note}`;
  const label = headlineBlock(context, box, labelText, {
    ...lineType(context, among, { cls: 't-caps', max: unitsFor(context, 70, 64, 56) }),
    slot: 'label',
    width: isColumn ? width : 0.94 * width,
    min: 32 * g.u,
    align,
  });
  if (!note) return { label, note: null };
  const noteWidth = isColumn ? width : 0.86 * width;
  const { el } = wordBlock(box, context.fitter, {
    text: note,
    ...secondLine(context),
    slot: 'context',
    below: label.size,
    width: noteWidth,
    min: 28 * g.u,
    align,
  });
  return { label, note: el };
}

export const stat = defineTemplate('stat', (context) => {
  const { g, slots, variant } = context;
  const value = numberOf(slots.value);
  const suffix = textOf(slots.suffix);
  const goal = numberOf(slots.goal);
  // Of "40 hours" they would say nothing.
  const hasShares = goal <= 0 && Boolean(slots.icon) && suffix === '%' && value > 0 && value <= 100;
  const isBig = variant === 'left_big' && !hasShares && goal <= 0;
  const isColumn = g.o === 'landscape' && (hasShares || isBig);
  const watermark = valueWatermark(context, value, isBig);

  const [numberRect, textRect] = twoColumns(context);
  const align = isBig ? 'start' : 'center';
  const gap = unitsFor(context, 24, 18);
  const box = layoutBox(context, isColumn ? { rect: numberRect, gap } : { align, gap });
  const textBox = isColumn ? layoutBox(context, { rect: textRect, align: 'start', gap: 22 * g.u }) : box;

  const shares = hasShares ? shareGrid(context, box, value) : null;
  const number = numberBlock(context, box, {
    value,
    prefix: textOf(slots.prefix),
    suffix,
    slot: 'value',
    max: hasShares ? unitsFor(context, 260, 240, 220) : unitsFor(context, 360, 340, 300),
    min: 50 * g.u,
    width: isColumn ? numberRect.w : g.w,
    align: isColumn ? 'center' : align,
  });
  number.el.style.transformOrigin = isBig || isColumn ? `${startSide(context)} bottom` : '50% 70%';
  const fill = goal > 0 ? goalBar(context, box, value, goal) : null;
  const texts = makeTexts(
    context,
    textBox,
    isColumn ? textRect.w : g.w,
    isColumn ? 'start' : align,
    isColumn,
  );

  const countStart = hasShares ? 0.62 : 0.2;
  const counting = fill ? FILLING * context.dur : COUNT_SECONDS;
  const landed = countStart + counting;
  const labelStart = isColumn ? 0.42 : 0.52;
  return {
    at(t) {
      watermark.at(t);
      if (shares) poseShares(shares, t);
      number.count.at(t, countStart, counting);
      fill?.(easeOutCubic(progressAt(t, countStart, counting)));
      if (t < landed) popIn(number.el, t, countStart - 0.08, 0.5, 0.75);
      else {
        const landing = lerp(1.035, 1, easeOutCubic(progressAt(t, landed, 0.3)));
        applyPose(number.el, { s: landing * breathe(Math.max(0, t - landed - 0.3), 0.012, 2.8), o: 1 });
      }
      revealWordBlock(texts.label, t, labelStart);
      if (texts.note) slideIn(texts.note, t, labelStart + 0.4, 0.55, 26 * g.u);
    },
    events: () => [
      { t: countStart, type: 'tick', gain: 0.5 },
      { t: landed, type: 'thunk', gain: 0.7 },
    ],
  };
});
