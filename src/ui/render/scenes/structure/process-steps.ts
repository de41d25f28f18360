// Steps in their order, joined by a path or by arrows.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { applyPose, makeBox, makeSvgEl, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeInOutCubic, easeOutCubic, progressAt } from '../../drawing/motion.ts';
import { byOrientation, readable, unitsFor } from '../geometry.ts';
import { hasIcon, iconBox } from '../icons.ts';
import { popIn, shineSweep, slideIn, staggerStep } from '../moves.ts';
import { position } from '../parts.ts';
import { flexBox, type Glossy, makeChevron, makeGhost, makeRound } from '../surfaces.ts';
import { definePlaced, pointSize, type TemplateContext } from '../template.ts';
import { fittedText, keepTextOnStage, matchTexts, revealWordBlock } from '../text.ts';
import { titledArea, type TitledArea } from '../titled-area.ts';

const MOST_STEPS = 5;
const FIRST_STEP = 0.52;
const LAP_SECONDS = 2.4;

interface Step {
  label: string;
  icon: string;
}

interface Point {
  x: number;
  y: number;
}

interface Drawn {
  /** What pops in for a step: its card, or its node on the path. */
  steps: { el: HTMLElement; badge: Glossy; label: HTMLElement }[];
  pose(t: number, settled: number): void;
}

/** Its icon, or else its number. */
function stepMark(parent: Element, { icon }: Step, index: number, size: number): void {
  if (icon) iconBox(parent, icon, size, 2.4);
  else makeBox(parent, 't-num', { fontSize: 1.2 * size, lineHeight: '1' }).textContent = String(index + 1);
}

/** Side by side, more than three steps leave no room for their labels on a square stage. */
const areMany = ({ g }: TemplateContext, count: number) => g.o === 'square' && count > 3;

/** Whether a path runs down the stage, with its labels beside it if it is straight. */
const runsDown = (context: TemplateContext, count: number) =>
  context.g.o === 'portrait' || (context.variant === 'circuit' && areMany(context, count));

interface CardRow {
  isColumn: boolean;
  /** Smaller than the scene's where a column would not fit. */
  unit: number;
  cardWidth: number;
  badge: number;
  arrow: number;
  gap: number;
}

function cardRow(context: TemplateContext, { width, height }: TitledArea, count: number): CardRow {
  const { g } = context;
  const isColumn = g.o === 'portrait' || areMany(context, count);
  // In a row the labels need the width.
  const unit = isColumn ? g.u : g.plain;
  const sizes = { badge: unitsFor(context, 92, 100, 88), arrow: 40 * unit };
  const gap = (isColumn ? 10 : 6) * unit;
  const needed = count * (sizes.badge + 48 * unit) + (count - 1) * (sizes.arrow + 2 * gap);
  const share = isColumn ? Math.min(1, height / needed) : 1;
  const between = sizes.arrow + 2 * gap;
  return {
    isColumn,
    unit: share * unit,
    cardWidth: isColumn ? width : (width - (count - 1) * between) / count,
    badge: share * sizes.badge,
    arrow: share * sizes.arrow,
    gap: share * gap,
  };
}

function stepCard(context: TemplateContext, parent: Element, step: Step, index: number, row: CardRow) {
  const { isColumn, unit, cardWidth, badge: badgeSize } = row;
  const card = makeGhost(parent, 'card', '', { width: cardWidth, flex: 'none', '--r': `${30 * unit}px` });
  setStyles(card.content, {
    display: 'flex',
    flexDirection: isColumn ? 'row' : 'column',
    alignItems: 'center',
    justifyContent: isColumn ? 'flex-start' : 'center',
    gap: 18 * unit,
    padding: `${(isColumn ? 22 : 32) * unit}px ${(isColumn ? 26 : 10) * unit}px`,
  });
  const badge = makeRound(card.content, badgeSize);
  stepMark(badge.content, step, index, badgeSize / 2);
  const room = cardWidth - (isColumn ? badgeSize + 80 * unit : 24 * unit);
  const max = unitsFor(context, 60, 38, 46) * (isColumn ? unit / context.g.u : 1);
  const slot = `steps.${index}.label`;
  const align = isColumn ? 'start' : 'center';
  const label = fittedText(context, card.content, step.label, {
    cls: 't-caps',
    slot,
    width: room,
    max,
    min: 14 * unit,
    lines: 2,
    align,
  });
  return { el: card.el, badge, label };
}

/** Quiet cards with arrows between them. */
function drawCards(context: TemplateContext, frame: TitledArea, steps: readonly Step[], step: number): Drawn {
  const row = cardRow(context, frame, Math.max(1, steps.length));
  const holder = flexBox(frame.area, {
    position: 'absolute',
    inset: '0',
    flexDirection: row.isColumn ? 'column' : 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: row.gap,
  });
  const arrows: HTMLElement[] = [];
  const drawn = steps.map((each, index) => {
    if (index > 0) {
      const arrow = makeChevron(holder, row.arrow);
      if (!row.isColumn) arrow.style.transform = `rotate(${-90 * context.ds}deg)`;
      arrows.push(arrow);
    }
    return stepCard(context, holder, each, index, row);
  });
  return {
    steps: drawn,
    pose(t, settled) {
      drawn.forEach(({ el }, index) => {
        if (t < settled) popIn(el, t, FIRST_STEP + index * step, 0.5, 0.8);
        else applyPose(el, { s: breathe(t - settled, 0.006, 3, index), o: 1 });
      });
      arrows.forEach((arrow, index) => {
        arrow.style.opacity = easeOutCubic(progressAt(t, FIRST_STEP + (index + 0.6) * step, 0.4)).toFixed(3);
      });
    },
  };
}

/** Labels beside a straight path down have the width of the stage, and those under one its height. */
const labelFont = (context: TemplateContext) =>
  context.variant === 'circuit'
    ? unitsFor(context, pointSize(context) / context.g.u, 58, 40)
    : unitsFor(context, 46, 40, 36);

/** Where the steps stand in the area. */
function stepPoints(
  context: TemplateContext,
  { width, height }: TitledArea,
  count: number,
  node: number,
): Point[] {
  const { variant, rtl } = context;
  const isDown = runsDown(context, count);
  const isStraight = variant === 'circuit';
  return Array.from({ length: count }, (_, index) => {
    const share = count > 1 ? index / (count - 1) : 0.5;
    const isEven = index % 2 === 0;
    const point = isDown
      ? {
          x: isStraight ? 0.6 * node : (isEven ? 0.22 : 0.78) * width,
          y: 0.6 * node + share * (height - 1.6 * node),
        }
      : {
          x: 0.7 * node + share * (width - 1.4 * node),
          y: (isStraight ? 0.4 : isEven ? 0.3 : 0.62) * height,
        };
    return rtl ? { ...point, x: width - point.x } : point;
  });
}

function pathThrough(points: readonly Point[], isStraight: boolean, isDown: boolean): string {
  return points
    .map(({ x, y }, index) => {
      const before = points[index - 1];
      if (!before) return `M${x} ${y}`;
      if (isStraight) return `L${x} ${y}`;
      const middle = isDown ? (before.y + y) / 2 : (before.x + x) / 2;
      return isDown
        ? `C${before.x} ${middle} ${x} ${middle} ${x} ${y}`
        : `C${middle} ${before.y} ${middle} ${y} ${x} ${y}`;
    })
    .join(' ');
}

/** The number and the label of a step, beside or under its node. */
function stepLabel(
  context: TemplateContext,
  { area, width }: TitledArea,
  { label, icon }: Step,
  index: number,
  { x, y }: Point,
  { node, count }: { node: number; count: number },
): { el: HTMLElement; text: HTMLElement } {
  const { g, variant, rtl } = context;
  const isDown = runsDown(context, count);
  const isBeside = isDown && variant === 'circuit';
  const room = isBeside
    ? width - 1.6 * node
    : isDown
      ? 0.42 * width
      : Math.min(width / count - 16 * g.u, 380 * g.u);
  const left = isBeside ? (rtl ? 0 : x + 0.75 * node) : x - room / 2;
  const el = makeBox(area, 'el', {
    left,
    top: y + (isBeside ? -0.45 : isDown ? 0.62 : 0.66) * node,
    width: room,
    textAlign: isBeside ? 'start' : 'center',
  });
  if (icon) {
    const number = makeBox(el, 't-small', {
      marginBottom: 6 * g.u,
      color: 'var(--acc-text-sm, var(--acc-flat))',
      fontSize: readable(context, isBeside ? 34 * g.plain : 24 * g.u),
    });
    number.textContent = position(index);
  }
  const max = labelFont(context);
  const align = isBeside ? 'start' : 'center';
  const text = fittedText(context, el, label, {
    cls: 't-caps',
    slot: `steps.${index}.label`,
    width: room,
    max,
    min: 14 * g.u,
    lines: isBeside ? 1 : 2,
    align,
  });
  if (!isBeside) keepTextOnStage(context, el, left);
  return { el, text };
}

function drawPath(context: TemplateContext, frame: TitledArea, steps: readonly Step[], step: number): Drawn {
  const { g, variant } = context;
  const { area, width, height } = frame;
  // Beside large ones their labels would be small.
  const isBeside = variant === 'circuit' && runsDown(context, steps.length);
  const node = byOrientation(context, 128, 130, 112) * (isBeside ? g.plain : g.u);
  const points = stepPoints(context, frame, steps.length, node);
  const d = pathThrough(points, variant === 'circuit', runsDown(context, steps.length));
  const svg = makeSvgEl('svg', { class: 'el', viewBox: `0 0 ${width} ${height}`, width, height }, area);
  setStyles(svg, { left: 0, top: 0, overflow: 'visible' });
  const stroke = { d, fill: 'none', strokeWidth: 10 * g.u, strokeLinecap: 'round' };
  makeSvgEl(
    'path',
    { ...stroke, stroke: 'var(--surface-line)', strokeDasharray: `${2 * g.u} ${18 * g.u}` },
    svg,
  );
  const line = makeSvgEl('path', { ...stroke, stroke: 'var(--acc-flat)' }, svg);
  if (steps.length === 0) throw new Error('there are no steps');
  const length = line.getTotalLength();
  line.style.strokeDasharray = `${length} ${length}`;

  const traveller = makeRound(area, 34 * g.u, 'el passing', { left: -17 * g.u, top: -17 * g.u });
  const drawn = steps.map((each, index) => {
    const point = points[index] ?? { x: 0, y: 0 };
    const badge = makeRound(area, node, 'el', {
      left: point.x - node / 2,
      top: point.y - node / 2,
      zIndex: '2',
    });
    stepMark(badge.content, each, index, 0.48 * node);
    const { el, text } = stepLabel(context, frame, each, index, point, { node, count: steps.length });
    return { el: badge.el, badge, label: text, box: el };
  });
  const drawnAt = FIRST_STEP + step * (steps.length - 1) + 0.3;
  return {
    steps: drawn,
    pose(t, settled) {
      const shown = easeInOutCubic(progressAt(t, FIRST_STEP, Math.max(0.3, drawnAt - FIRST_STEP)));
      line.style.strokeDashoffset = (length * (1 - shown)).toFixed(2);
      line.style.opacity = shown > 0 ? '1' : '0';
      drawn.forEach(({ el, box }, index) => {
        const start = FIRST_STEP + index * step;
        popIn(el, t, start, 0.5, 0.3, { hold: 0.02 });
        slideIn(box, t, start + 0.15, 0.45, 16 * g.u);
      });
      const since = t - settled;
      const lap = easeInOutCubic((Math.max(0, since) % LAP_SECONDS) / LAP_SECONDS);
      const { x, y } = line.getPointAtLength(lap * length);
      const fade = lap > 0.95 ? (1 - lap) * 20 : 1;
      applyPose(traveller.el, { x, y, o: since > 0 ? Math.min(1, 3 * since) * fade : 0 });
    },
  };
}

export const processSteps = definePlaced('process_steps', (context) => {
  const { g, slots, variant } = context;
  const told = asList(slots.steps).slice(0, MOST_STEPS).map(asRecord);
  // Icons and numbers between each other would look like a mistake.
  const haveIcons = told.every(({ icon }) => hasIcon(icon));
  const steps = told.map(({ label, icon }) => ({
    label: textOf(label),
    icon: haveIcons ? textOf(icon) : '',
  }));
  const frame = titledArea(context);
  const step = staggerStep(context, steps.length);
  const isCards = variant === 'row_arrows';
  const drawn = (isCards ? drawCards : drawPath)(context, frame, steps, step);
  matchTexts(
    context,
    drawn.steps.map(({ label }) => label),
    labelFont(context),
  );
  const settled = FIRST_STEP + step * (steps.length - 1) + 0.7;
  return {
    at(t) {
      revealWordBlock(frame.title, t, 0.12);
      drawn.pose(t, settled);
      drawn.steps.forEach(({ badge, label }, index) => {
        shineSweep(badge.shine, t, settled + 0.25 * index, 2.6);
        if (isCards) slideIn(label, t, FIRST_STEP + index * step + 0.15, 0.45, 16 * g.u);
      });
    },
    events: () => [
      { t: FIRST_STEP, type: 'whoosh', gain: 0.45 },
      { t: 0.77, type: 'pop', gain: 0.55 },
    ],
  };
});
