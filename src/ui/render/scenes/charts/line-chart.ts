// A trend over time. It reads from left to right in every language.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asList } from '../../../../shared/basics/records.ts';
import { applyPose, makeBox, makeSvgEl, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeInOutCubic, easeOutBack, easeOutCubic, progressAt } from '../../drawing/motion.ts';
import { byOrientation, readable, unitsFor } from '../geometry.ts';
import { popIn, shineSweep, slideIn } from '../moves.ts';
import {
  decimalsOf,
  decimalsOfStep,
  formatNumber,
  isArabicUnit,
  splitCurrency,
  withCurrency,
} from '../numbers.ts';
import { type Glossy, makeGlossy, makeRound } from '../surfaces.ts';
import { defineTemplate, introStart, type TemplateContext } from '../template.ts';
import { revealWordBlock, shrinkToWidth } from '../text.ts';
import { titledArea } from '../titled-area.ts';
import { type Axis, dotProgress, type Point, smoothPath, ticksOf, valueAxis } from './curve.ts';

const MOST_POINTS = 24;
/** Of a letter, as a share of its height, about. Arabic ones are narrower. */
const LETTER_WIDTH = { ltr: 0.6, rtl: 0.42 };

/** "كانون الثاني" in its two words. Of a longer name, the first word stands above the others. */
function inTwoLines(name: string): string[] {
  const [first = '', ...others] = name.split(' ');
  return others.length > 0 ? [first, others.join(' ')] : [first];
}
const LINE_START = 0.57;
/** Between 0 and the lowest value of an axis that leaves out what lies there, in sizes of the marks. */
const CUT_HEIGHT = 2.6;
/** In units. */
const TOOTH = { width: 22, height: 12 };

interface Plot {
  chart: HTMLElement;
  svg: SVGElement;
  width: number;
  left: number;
  top: number;
  plotWidth: number;
  plotHeight: number;
  points: Point[];
  values: number[];
  /** The point whose value stands at it. */
  marked: number;
  axis: Axis;
  yOf(value: number): number;
}

/** What stands at the lines, from the lowest. The unit is written once, at the top. */
function tickTexts({ theme, slots }: TemplateContext, axis: Axis): string[] {
  const ticks = ticksOf(axis);
  const decimals = ticks.length > 1 ? decimalsOfStep(axis.step) : decimalsOf(axis.low);
  return ticks.map((tick, index) => {
    const number = formatNumber(tick, decimals, theme);
    return index === ticks.length - 1 ? withCurrency(number, textOf(slots.unit)) : number;
  });
}

/** Of what stands beside the axes. */
const markFont = (context: TemplateContext) => readable(context, unitsFor(context, 30, 28, 26));

interface Names {
  /** Every how many points one has its name below it. */
  step: number;
  /** What a name may take. */
  room: number;
  /** Names of two words, such as "كانون الثاني", stand in two lines where they are too long for one. */
  lines: 0 | 1 | 2;
}

/** As many names as can be read beside each other. */
function layOutNames(context: TemplateContext, plotWidth: number, count: number): Names {
  const texts = asList(context.slots.x_labels).map(textOf);
  const widest = (parts: readonly string[]) =>
    LETTER_WIDTH[context.rtl ? 'rtl' : 'ltr'] *
    markFont(context) *
    Math.max(0, ...parts.map(({ length }) => length));
  const [whole, split] = [widest(texts), widest(texts.flatMap(inTwoLines))];
  const roomAt = (step: number) => (plotWidth / Math.max(1, count - 1)) * step - 14 * context.g.u;
  let step = Math.ceil(count / byOrientation(context, 6, 12, 8));
  while (step < count - 1 && split > roomAt(step)) step++;
  const room = roomAt(step);
  const isSplit = whole > room && split < whole;
  return { step, room, lines: texts.length === 0 ? 0 : isSplit ? 2 : 1 };
}

function plotOf(context: TemplateContext, area: HTMLElement, width: number, height: number): Plot {
  const { slots } = context;
  const values = asList(slots.points)
    .slice(0, MOST_POINTS)
    .map((value) => numberOf(value));
  if (values.length === 0) throw new Error('there are no points');
  const top = unitsFor(context, 90, 80, 76);
  const axis = valueAxis(values);
  // Long marks widen their column, up to a quarter of the chart.
  const characters = Math.max(...tickTexts(context, axis).map(({ length }) => length));
  const needed = 0.62 * markFont(context) * characters + 18 * context.g.u;
  const left = clamp(needed, unitsFor(context, 110, 110, 100), 0.25 * width);
  const plotWidth = width - left - 30 * context.g.u;
  const { lines } = layOutNames(context, plotWidth, values.length);
  const labels = Math.max(unitsFor(context, 56, 50, 46), 16 * context.g.u + 1.2 * lines * markFont(context));
  const plotHeight = height - (lines > 0 ? labels : 10 * context.g.u) - top;
  const span = Math.max(1e-9, axis.high - axis.low);
  const shown = plotHeight - (axis.low > 0 ? CUT_HEIGHT * markFont(context) : 0);
  const yOf = (value: number) => top + shown * (1 - (value - axis.low) / span);
  const gaps = Math.max(1, values.length - 1);
  const points = values.map((value, index) => ({ x: left + (plotWidth * index) / gaps, y: yOf(value) }));
  const chart = makeBox(area, 'el chart-axis', { left: 0, top: 0, width, height });
  const svg = makeSvgEl('svg', { class: 'el', viewBox: `0 0 ${width} ${height}`, width, height }, chart);
  setStyles(svg, { left: 0, top: 0, overflow: 'visible' });
  const marked = clamp(Math.round(numberOf(slots.highlight, Infinity)), 0, values.length - 1);
  return { chart, svg, width, left, top, plotWidth, plotHeight, points, values, marked, axis, yOf };
}

/** A jagged line above 0 says that the values between are left out. */
function drawCut({ g }: TemplateContext, { svg, left, top, plotWidth, plotHeight, axis, yOf }: Plot) {
  const middle = (yOf(axis.low) + top + plotHeight) / 2;
  const teeth = Math.round(plotWidth / (TOOTH.width * g.u));
  const corners = Array.from({ length: teeth + 1 }, (_, index) => {
    const y = middle + (index % 2 === 0 ? 0.5 : -0.5) * TOOTH.height * g.u;
    return `${(left + (plotWidth * index) / teeth).toFixed(1)},${y.toFixed(1)}`;
  });
  const stroke = { fill: 'none', stroke: 'var(--muted)', strokeWidth: 3 * g.u };
  return makeSvgEl('polyline', { points: corners.join(' '), ...stroke }, svg);
}

/** The lines across the plot, each with its value: line, label, line, label. */
function drawGrid(context: TemplateContext, plot: Plot): (HTMLElement | SVGElement)[] {
  const { g, theme } = context;
  const { chart, svg, left, top, plotWidth, plotHeight, axis, yOf } = plot;
  const font = markFont(context);
  const room = left - 18 * g.u;
  const texts = tickTexts(context, axis);
  const marks = ticksOf(axis).map((tick, index) => ({ y: yOf(tick), text: texts[index] ?? '' }));
  const isCut = axis.low > 0;
  if (isCut) marks.unshift({ y: top + plotHeight, text: formatNumber(0, 0, theme) });
  const drawn = marks.map(({ y, text }) => {
    const line = makeSvgEl(
      'line',
      { x1: left, x2: left + plotWidth, y1: y, y2: y, stroke: 'var(--surface-line)', strokeWidth: 2 * g.u },
      svg,
    );
    const el = makeBox(chart, 'el t-lbl t-muted num-ltr', {
      left: 0,
      top: y - 0.6 * font,
      width: room,
      display: 'flex',
      justifyContent: 'flex-end',
      fontSize: font,
      whiteSpace: 'nowrap',
    });
    const run = makeBox(el, '', { flex: 'none' });
    run.textContent = text;
    return { line, el, run };
  });
  shrinkToWidth(drawn.map(({ el, run }) => ({ el, run, width: room })));
  return [...drawn.flatMap(({ line, el }) => [line, el]), ...(isCut ? [drawCut(context, plot)] : [])];
}

function drawXLabels(context: TemplateContext, plot: Plot): HTMLElement[] {
  const { g, slots } = context;
  const { chart, points, marked, top, plotHeight, width, plotWidth } = plot;
  const count = points.length;
  const texts = asList(slots.x_labels).slice(0, count).map(textOf);
  const { step, room, lines } = layOutNames(context, plotWidth, count);
  const last = count - 1;
  // That of the marked point is always there.
  const isShown = (index: number) =>
    marked === last
      ? index === last || (index % step === 0 && last - index >= step)
      : (index - marked) % step === 0;
  const boxWidth = 120 * g.u;
  const made = texts.flatMap((text, index) => {
    const x = points[index]?.x ?? 0;
    if (!text || !isShown(index)) return [];
    const el = makeBox(chart, 'el t-lbl t-muted', {
      left: x - boxWidth / 2,
      top: top + plotHeight + 16 * g.u,
      width: boxWidth,
      display: 'flex',
      justifyContent: 'center',
      fontSize: markFont(context),
      whiteSpace: 'nowrap',
    });
    const run = makeBox(el, '', { flex: 'none' });
    run.innerText = lines === 2 ? inTwoLines(text).join('\n') : text;
    return [{ el, run, x }];
  });
  shrinkToWidth(made.map(({ el, run }) => ({ el, run, width: room })));
  for (const { el, run, x } of made) {
    const beyond = x + run.offsetWidth / 2 - (width + 0.5 * g.x);
    if (beyond > 0) el.style.left = `${x - boxWidth / 2 - beyond}px`;
  }
  return made.map(({ el }) => el);
}

/** The fading colour under the line, uncovered as far as the pen has come. */
function drawFill({ seed }: TemplateContext, { svg, points, axis, yOf }: Plot, d: string) {
  const [first, last] = [points[0], points.at(-1)];
  const bottom = yOf(axis.low);
  const gradient = makeSvgEl('linearGradient', { id: `lg${seed}`, x1: 0, y1: 0, x2: 0, y2: 1 }, svg);
  for (const [offset, opacity] of [
    [0, 0.32],
    [1, 0],
  ] as const) {
    const stop = makeSvgEl('stop', { offset, stopOpacity: opacity }, gradient);
    stop.style.stopColor = 'var(--acc-mid)';
  }
  const clip = makeSvgEl('clipPath', { id: `lc${seed}` }, svg);
  const window = makeSvgEl('rect', { x: 0, y: 0, width: 0, height: bottom + 10 }, clip);
  const closed = `${d} L${last?.x ?? 0} ${bottom} L${first?.x ?? 0} ${bottom} Z`;
  const fill = makeSvgEl('path', { d: closed, fill: `url(#lg${seed})`, clipPath: `url(#lc${seed})` }, svg);
  return { window, fill };
}

function drawDots({ g }: TemplateContext, { svg, points, left, plotWidth }: Plot) {
  const dots = points.map(({ x, y }) => ({
    share: (x - left) / plotWidth,
    dot: makeSvgEl('circle', { cx: x, cy: y, r: 0, fill: 'var(--surface)', stroke: 'var(--acc-flat)' }, svg),
  }));
  return (drawn: number) => {
    for (const { share, dot } of dots) {
      const grown = Math.max(0, easeOutBack(dotProgress(share, drawn)));
      dot.setAttribute('r', (10 * g.u * grown).toFixed(2));
      dot.setAttribute('stroke-width', (6 * g.u * Math.min(1, grown)).toFixed(2));
    }
  };
}

/** The height of the line at `x`. */
function heightAt(points: readonly Point[], x: number): number[] {
  const next = points.findIndex((point) => point.x >= x);
  const [before, after] = [points[next - 1], points[next]];
  return before && after ? [before.y + ((x - before.x) / (after.x - before.x)) * (after.y - before.y)] : [];
}

/** The marked value, above its point, or below it where the line comes down to it. It never lies on the line. */
function valuePill(
  context: TemplateContext,
  { chart, points, values, marked, axis, width, left, top, plotHeight }: Plot,
): Glossy {
  const { g, theme, slots } = context;
  const value = values[marked] ?? 0;
  const point = points[marked] ?? { x: 0, y: 0 };
  const decimals = Number.isInteger(value)
    ? 0
    : Math.max(1, Math.min(decimalsOf(value), decimalsOfStep(axis.step)));
  const unit = textOf(slots.unit);
  const pill = makeGlossy(chart, 'pill', 'el', { zIndex: '3' });
  const text = makeBox(pill.content, 't-num num-ltr', {
    padding: `${10 * g.u}px ${26 * g.u}px`,
    fontSize: unitsFor(context, 54, 50, 46),
    color: 'var(--acc-ink, white)',
    // Arabic letters reach below the line.
    ...(isArabicUnit(splitCurrency(unit).post) && { lineHeight: '1.45' }),
  });
  text.textContent = withCurrency(formatNumber(value, decimals, theme), unit);
  const { offsetWidth: w, offsetHeight: h } = pill.el;
  const x = clamp(point.x - w / 2, Math.min(left, width - w), width - w);
  const under = points.filter((each) => each.x >= x && each.x <= x + w).map(({ y }) => y);
  const line = [...heightAt(points, x), ...under, ...heightAt(points, x + w)];
  const [apart, highest, lowest] = [34 * g.u, Math.min(...line), Math.max(...line)];
  const isBelow = highest < point.y - apart && lowest <= point.y && point.y + apart + h < top + plotHeight;
  const y = isBelow ? point.y + apart : Math.max(-top, highest - apart - h);
  setStyles(pill.el, { left: x, top: y, transformOrigin: `${point.x - x}px ${isBelow ? '0%' : '100%'}` });
  return pill;
}

export const lineChart = defineTemplate('line_chart', (context) => {
  const { g, variant } = context;
  const frame = titledArea(context);
  const plot = plotOf(context, frame.area, frame.width, frame.height);
  const grid = drawGrid(context, plot);
  const xLabels = drawXLabels(context, plot);
  const d = smoothPath(plot.points);
  const under = variant === 'line_dots' ? null : drawFill(context, plot, d);
  const stroke = {
    stroke: 'var(--acc-flat)',
    strokeWidth: 9 * g.u,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
  };
  const line = makeSvgEl('path', { d, fill: 'none', ...stroke }, plot.svg);
  const length = line.getTotalLength();
  line.style.strokeDasharray = `${length} ${length}`;
  const growDots = variant === 'line_dots' ? drawDots(context, plot) : null;
  const pen = makeRound(plot.chart, 40 * g.u, 'el', { left: -20 * g.u, top: -20 * g.u, zIndex: '2' });
  const pill = valuePill(context, plot);
  const last = plot.points.length - 1;
  const spot =
    plot.marked === last ? null : makeRound(plot.chart, 40 * g.u, 'el', { left: -20 * g.u, top: -20 * g.u });

  const drawing = Math.min(2.2, 0.9 + 0.06 * plot.points.length);
  const end = LINE_START + drawing;
  return {
    at(t) {
      revealWordBlock(frame.title, t, introStart);
      grid.forEach((element, index) => {
        element.style.opacity = easeOutCubic(progressAt(t, 0.32 + 0.02 * index, 0.4)).toFixed(3);
      });
      xLabels.forEach((label, index) => slideIn(label, t, 0.42 + 0.03 * index, 0.4, 10 * g.u));

      const drawn = easeInOutCubic(progressAt(t, LINE_START, drawing));
      line.style.strokeDashoffset = (length * (1 - drawn)).toFixed(2);
      line.style.opacity = drawn > 0 ? '1' : '0';
      growDots?.(drawn);
      const { x, y } = line.getPointAtLength(length * drawn);
      const shown = easeOutBack(progressAt(t, LINE_START, 0.35)) * breathe(Math.max(0, t - end), 0.06, 1.6);
      // Where another point is marked, the pen has done its work.
      const rest = spot ? 1 - progressAt(t, end - 0.05, 0.3) : 1;
      applyPose(pen.el, { x, y, s: shown * rest, o: drawn > 0 ? 1 : 0 });
      if (spot) {
        const grown = easeOutBack(progressAt(t, end - 0.05, 0.35));
        applyPose(spot.el, { ...plot.points[plot.marked], s: grown, o: grown > 0 ? 1 : 0 });
      }
      shineSweep(pen.shine, t, end, 2.2);
      if (under) {
        under.window.setAttribute('width', x.toFixed(2));
        under.fill.style.opacity = easeOutCubic(progressAt(t, LINE_START, 0.4)).toFixed(3);
      }
      popIn(pill.el, t, end - 0.05, 0.45, 0.4, { hold: 0.015 });
      shineSweep(pill.shine, t, end + 0.4);
    },
    events: () => [
      { t: LINE_START, type: 'sweep', gain: 0.45, dur: drawing },
      { t: end, type: 'tick', gain: 0.5 },
    ],
  };
});
