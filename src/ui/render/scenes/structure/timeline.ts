// Dated events along a line.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { makeBox, makeSvgEl, setStyles, textOf } from '../../drawing/elements.ts';
import { easeInOutCubic, progressAt } from '../../drawing/motion.ts';
import { readable, unitsFor } from '../geometry.ts';
import { popIn, shineSweep, slideIn, staggerStep } from '../moves.ts';
import { type Align, type Glossy, makeRound } from '../surfaces.ts';
import { definePlaced, introStart, pointSize, type TemplateContext } from '../template.ts';
import { fittedText, keepTextOnStage, matchTexts, revealWordBlock, shrinkToWidth } from '../text.ts';
import { titledArea, type TitledArea } from '../titled-area.ts';

const MOST_EVENTS = 6;
const LINE_START = 0.47;

/** Beside a line that runs down, a label has the width of the stage for one line. */
const hasWidth = ({ isDown, alternates }: Plan) => isDown && !alternates;

function labelFont(context: TemplateContext, plan: Plan): number {
  if (hasWidth(plan)) return pointSize(context);
  return readable(context, unitsFor(context, 44, plan.alternates ? 34 : 54, 32));
}

interface Plan {
  isDown: boolean;
  alternates: boolean;
  isZigzag: boolean;
  /** Of a dot, and of the line's inset at both ends. */
  dot: number;
  whenFont: number;
  points: { x: number; y: number }[];
}

/** Where a text box goes, and from where it slides in. */
interface BoxPlace {
  left: number;
  width: number;
  align: Align;
  from: { x: number; y: number };
  place(height: number): number;
}

function planOf(context: TemplateContext, { width, height }: TitledArea, count: number): Plan {
  const { g, variant, rtl } = context;
  const isDown = g.o === 'portrait' || variant === 'vertical';
  const isZigzag = variant === 'zigzag';
  const alternates = isZigzag || variant === 'vertical';
  const dot = unitsFor(context, 46, 44, 40);
  const along = (length: number, index: number) =>
    count > 1 ? dot + ((length - 2 * dot) * index) / (count - 1) : length / 2;
  const axis = isDown
    ? alternates
      ? width / 2
      : rtl
        ? width - dot
        : dot
    : (alternates ? 0.5 : 0.36) * height;
  const points = Array.from({ length: count }, (_, index) => {
    if (!isDown) {
      const x = along(width, index);
      return { x: rtl ? width - x : x, y: axis };
    }
    const sway = (index % 2 === 0) === rtl ? 0.7 : 0.3;
    return { x: isZigzag ? sway * width : axis, y: along(height, index) };
  });
  return { isDown, alternates, isZigzag, dot, whenFont: unitsFor(context, 60, 58, 52), points };
}

function sideBoxPlace(
  context: TemplateContext,
  { width: room }: TitledArea,
  plan: Plan,
  index: number,
): BoxPlace {
  const { g, rtl, ds } = context;
  const { alternates, isZigzag, dot, whenFont, points } = plan;
  const { x = 0, y = 0 } = points[index] ?? {};
  const isEven = index % 2 === 0;
  const width = alternates ? (isZigzag ? 0.3 * room - 0.8 * dot : room / 2 - 1.4 * dot) : room - 2.6 * dot;
  // Even events of an alternating line stand before it, in the direction of reading.
  const isBefore = alternates && isEven;
  const isLeft = isBefore !== rtl;
  return {
    width,
    left: isLeft ? x - 1.1 * dot - width : x + 1.1 * dot,
    align: isBefore ? 'end' : 'start',
    from: { x: 24 * g.u * ds * (isEven ? -1 : 1), y: 0 },
    place: () => y - 0.75 * whenFont,
  };
}

function lineBoxPlace(
  context: TemplateContext,
  { width: room }: TitledArea,
  plan: Plan,
  index: number,
): BoxPlace {
  const { g } = context;
  const { alternates, dot, points } = plan;
  const { x = 0, y = 0 } = points[index] ?? {};
  const share = Math.min(room / points.length, 400 * g.u);
  const width = share * (alternates ? 1.5 : 0.96);
  const isAbove = alternates && index % 2 === 0;
  return {
    width,
    left: x - width / 2,
    align: 'center',
    from: { x: 0, y: (isAbove ? -18 : 18) * g.u },
    place: (height) => (isAbove ? y - 0.9 * dot - height : y + 0.9 * dot),
  };
}

function makeEvent(context: TemplateContext, frame: TitledArea, plan: Plan, item: unknown, index: number) {
  const { g } = context;
  const { when, label } = asRecord(item);
  const { dot, whenFont, points } = plan;
  const { x = 0, y = 0 } = points[index] ?? {};
  const round = makeRound(frame.area, dot, 'el', { left: x - dot / 2, top: y - dot / 2, zIndex: '2' });
  const { width, left, align, from, place } = (plan.isDown ? sideBoxPlace : lineBoxPlace)(
    context,
    frame,
    plan,
    index,
  );
  const box = makeBox(frame.area, 'el', { left, width, textAlign: align });
  const date = makeBox(box, 't-num hl', { marginBottom: 8 * g.u, fontSize: whenFont });
  const run = makeBox(date, 'num-ltr', { display: 'inline-block' });
  run.textContent = textOf(when);
  run.dataset.slot = `events.${index}.when`;
  const max = labelFont(context, plan);
  const text = textOf(label);
  const caption = fittedText(context, box, text, {
    cls: 't-caps',
    slot: `events.${index}.label`,
    width,
    max,
    min: 11 * g.u,
    lines: hasWidth(plan) ? 1 : 2,
    align,
  });
  return { round, box, date, run, caption, from, place, width, left };
}

/** The line as a track, and as a stroke that draws itself over it. */
function makeLine({ g, rtl }: TemplateContext, { area, width, height }: TitledArea, plan: Plan) {
  const { isDown, isZigzag, dot, points } = plan;
  const axis = points[0] ?? { x: 0, y: 0 };
  const ends = isDown
    ? [
        { x: axis.x, y: dot },
        { x: axis.x, y: height - dot },
      ]
    : [
        { x: rtl ? width - dot : dot, y: axis.y },
        { x: rtl ? dot : width - dot, y: axis.y },
      ];
  const road = isDown && isZigzag ? points : ends;
  const svg = makeSvgEl('svg', { class: 'el', viewBox: `0 0 ${width} ${height}`, width, height }, area);
  setStyles(svg, { left: 0, top: 0, overflow: 'visible' });
  const stroke = {
    d: road.map(({ x, y }, index) => `${index === 0 ? 'M' : 'L'}${x} ${y}`).join(' '),
    fill: 'none',
    strokeWidth: 8 * g.u,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
  };
  makeSvgEl('path', { ...stroke, stroke: 'var(--surface-line)' }, svg);
  const line = makeSvgEl('path', { ...stroke, stroke: 'var(--acc-flat)' }, svg);
  const length = line.getTotalLength();
  line.style.strokeDasharray = `${length} ${length}`;
  const first = road[0] ?? axis;
  const reach = Math.max(1, isDown ? height - 2 * dot : width - 2 * dot);
  return {
    draw(shown: number) {
      line.style.strokeDashoffset = (length * (1 - shown)).toFixed(2);
      line.style.opacity = shown > 0 ? '1' : '0';
    },
    /** How far along the line a point is, from 0 to 1. */
    shareAt: ({ x, y }: { x: number; y: number }) => Math.abs(isDown ? y - dot : x - first.x) / reach,
  };
}

export const timeline = definePlaced('timeline', (context) => {
  const { slots } = context;
  const items = asList(slots.events).slice(0, MOST_EVENTS);
  const frame = titledArea(context);
  const plan = planOf(context, frame, items.length);
  const line = makeLine(context, frame, plan);
  const events = items.map((item, index) => makeEvent(context, frame, plan, item, index));
  matchTexts(
    context,
    events.map(({ caption }) => caption),
    labelFont(context, plan),
  );
  shrinkToWidth(events.map(({ date, run, width }) => ({ el: date, run, width })));
  for (const { box, place, left } of events) {
    setStyles(box, { top: place(box.offsetHeight) });
    if (!plan.isDown) keepTextOnStage(context, box, left);
  }

  const drawing = Math.max(0.9, staggerStep(context, items.length) * items.length + 0.3);
  const starts = plan.points.map((point) => LINE_START + drawing * line.shareAt(point) * 0.92);
  const poseDot = ({ el, shine }: Glossy, t: number, index: number) => {
    popIn(el, t, starts[index] ?? 0, 0.45, 0.2, { hold: 0.04 });
    shineSweep(shine, t, LINE_START + drawing + 0.2 * index, 2.6);
  };
  return {
    at(t) {
      revealWordBlock(frame.title, t, introStart);
      line.draw(easeInOutCubic(progressAt(t, LINE_START, drawing)));
      events.forEach(({ round, box, from }, index) => {
        poseDot(round, t, index);
        slideIn(box, t, (starts[index] ?? 0) + 0.05, 0.45, from.y, from.x);
      });
    },
    events: () => [
      { t: LINE_START, type: 'whoosh', gain: 0.45 },
      { t: LINE_START + 0.1 * drawing, type: 'tick', gain: 0.4 },
    ],
  };
});
