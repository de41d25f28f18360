// Draws a chart for a page, with every figure in it. It is mirrored in a page that runs from right to left.
import { roundTo, sum } from '../../../../shared/basics/numbers.ts';
import { type ChartSpec, readChart } from '../../../../shared/documents/chart.ts';
import type { MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import type { Draft } from '../design/draft.ts';
import type { DocTheme } from '../design/themes.ts';
import { wrapped } from '../text/wrapped.ts';

export const CHART_WIDTH = 640;
const BELOW_ZERO = 'C53030';
/** Of a letter's width in its size: enough for both scripts. */
const LETTER = 0.62;
const GAP = 8;

interface TextStyle {
  anchor: 'start' | 'middle' | 'end';
  size: number;
  weight?: number;
  fill?: string;
  /** Reads from the bottom up. */
  upright?: boolean;
}

/** Apart from the shapes, since what draws those elsewhere cannot join Arabic letters. */
export interface ChartText extends Required<TextStyle> {
  text: string;
  x: number;
  y: number;
}

interface Drawing {
  height: number;
  shapes: (string | ChartText)[];
}

interface Brush extends DocTheme {
  /** Where what is drawn at `x` stands on the page. */
  placed(x: number): number;
  write(text: string, x: number, y: number, style: TextStyle): ChartText;
  bar(x: number, y: number, width: number, height: number, value: number, opacity?: number): string;
}

const OPPOSITE = { start: 'end', middle: 'middle', end: 'start' } as const;

/** Of an upright text, whose line stands beside its letters. */
const BESIDE_LETTERS = 3;

/** A mirrored drawing counts from the right. An anchor follows the page's direction by itself, but the foot of an upright text stays. */
function brushOf(theme: DocTheme, rtl: boolean): Brush {
  const placed = (x: number) => (rtl ? CHART_WIDTH - x : x);
  return {
    ...theme,
    placed,
    write(text, x, y, { anchor, size, weight = 400, fill = theme.muted, upright = false }) {
      return {
        text,
        x: placed(x) + (upright ? BESIDE_LETTERS : 0),
        y,
        anchor: rtl && upright ? OPPOSITE[anchor] : anchor,
        size,
        weight,
        fill,
        upright,
      };
    },
    bar: (x, y, width, height, value, opacity = 1) =>
      `<rect x="${rtl ? placed(x) - width : x}" y="${y}" width="${width}" height="${height}" rx="3" fill="#${value < 0 ? BELOW_ZERO : theme.accent}" opacity="${opacity}"/>`,
  };
}

const widest = (texts: readonly string[], size: number) =>
  Math.max(...texts.map((text) => text.length)) * size * LETTER;

/** From the least value to the greatest, with zero among them. */
function scaleOf(values: readonly number[], length: number) {
  const least = Math.min(0, ...values);
  const perUnit = length / (Math.max(0, ...values) - least || 1);
  return { zero: -least * perUnit, perUnit };
}

/** The first bar stands out from the others. */
const BAR = {
  least: 2,
  row: 26,
  leastRow: 14,
  tallest: 1000,
  size: 11,
  widestLabel: 240,
  line: 13,
  paler: 0.78,
};

function drawBars({ points }: ChartSpec, { write, bar, ink }: Brush): Drawing {
  const letters = Math.floor(BAR.widestLabel / (BAR.size * LETTER));
  const labels = points.map(({ label }) => wrapped(label, letters));
  const axis = Math.min(BAR.widestLabel, widest(labels.flat(), BAR.size)) + GAP;
  const valueWidth = widest(
    points.map(({ shown }) => shown),
    BAR.size,
  );
  const figures = points.map(({ value }) => value);
  const { zero, perUnit } = scaleOf(figures, CHART_WIDTH - axis - valueWidth - 2 * GAP);
  const row = Math.max(BAR.leastRow, Math.min(BAR.row, BAR.tallest / points.length));
  let y = GAP;
  const shapes = points.flatMap(({ value, shown }, index) => {
    const lines = labels[index] ?? [];
    const height = row + (lines.length - 1) * BAR.line;
    const middle = y + height / 2;
    const length = Math.max(BAR.least, Math.abs(value) * perUnit);
    const from = axis + zero - (value < 0 ? length : 0);
    const firstLine = middle + 4 - ((lines.length - 1) * BAR.line) / 2;
    y += height;
    return [
      ...lines.map((line, at) =>
        write(line, axis - GAP, firstLine + at * BAR.line, { anchor: 'end', size: BAR.size, fill: ink }),
      ),
      bar(from, middle - row * 0.3, length, row * 0.6, value, index === 0 ? 1 : BAR.paler),
      // What is below zero leaves the other side free.
      write(shown, axis + zero + (value < 0 ? 0 : length) + GAP / 2, middle + 4, {
        anchor: 'start',
        size: BAR.size,
        weight: 600,
      }),
    ];
  });
  return { height: y + GAP, shapes };
}

const COLUMN = { height: 190, share: 0.64, size: 10, line: 12 };
/** The radius of a point on a line. */
const POINT = 3.5;

/** Texts that are too wide for their places stand upright, and where even those would touch, some are left out. */
function textsFor(texts: readonly string[], slot: number) {
  const width = widest(texts, COLUMN.size);
  const upright = width > slot - 2;
  const every = Math.ceil(COLUMN.line / slot);
  return { upright, room: upright ? width : COLUMN.line, isShown: (index: number) => index % every === 0 };
}

function drawColumns({ type, points }: ChartSpec, { placed, write, bar, accent, rule, ink }: Brush): Drawing {
  const slot = CHART_WIDTH / points.length;
  const values = textsFor(
    points.map(({ shown }) => shown),
    slot,
  );
  const labels = textsFor(
    points.map(({ label }) => label),
    slot,
  );
  const figures = points.map(({ value }) => value);
  const { zero, perUnit } = scaleOf(figures, COLUMN.height);
  const top = values.room + 2 * GAP;
  const base = top + COLUMN.height - zero;
  const foot = top + COLUMN.height + GAP;
  const places = points.map((point, index) => ({
    ...point,
    x: slot * (index + 0.5),
    y: base - point.value * perUnit,
  }));
  const width = slot * COLUMN.share;
  const marks =
    type === 'line'
      ? [
          `<polyline points="${places.map(({ x, y }) => `${placed(x)},${y}`).join(' ')}" fill="none" stroke="#${accent}" stroke-width="2.5" stroke-linejoin="round"/>`,
          ...places.map(
            ({ x, y }) =>
              `<circle cx="${placed(x)}" cy="${y}" r="${Math.min(POINT, slot / 3)}" fill="#${accent}"/>`,
          ),
        ]
      : places.map(({ x, y, value }) =>
          bar(x - width / 2, Math.min(y, base), width, Math.abs(base - y), value),
        );
  /** The highest place of the line below a number, which is never crossed. */
  const lineBelow = (shown: string, at: number) => {
    const half = (values.upright ? COLUMN.size : widest([shown], COLUMN.size)) / 2;
    const y = places[at]?.y ?? base;
    const beside = [places[at - 1], places[at + 1]].map((next) => ((next?.y ?? y) - y) * (half / slot));
    return y + Math.min(0, ...beside) - POINT;
  };
  const texts = places.flatMap(({ label, shown, x, y }, index) => [
    values.isShown(index) &&
      write(shown, x, (type === 'line' ? lineBelow(shown, index) : Math.min(y, base)) - GAP / 2, {
        anchor: values.upright ? 'start' : 'middle',
        size: COLUMN.size,
        weight: 600,
        upright: values.upright,
      }),
    labels.isShown(index) &&
      write(label, x, foot + (labels.upright ? 0 : COLUMN.size), {
        anchor: labels.upright ? 'end' : 'middle',
        size: COLUMN.size,
        fill: ink,
        upright: labels.upright,
      }),
  ]);
  const axis = `<line x1="0" y1="${base}" x2="${CHART_WIDTH}" y2="${base}" stroke="#${rule}" stroke-width="1"/>`;
  return {
    height: foot + labels.room + GAP,
    shapes: [axis, ...marks, ...texts.filter((text) => text !== false)],
  };
}

const RING = {
  centre: 110,
  outer: 80,
  inner: 80 * 0.58,
  height: 220,
  legend: 240,
  patch: 12,
  top: 30,
  row: 26,
};
/** Of six slices. More share out the same range. */
const OPACITIES = [1, 0.75, 0.55, 0.4, 0.28, 0.18];
/** An arc that ends where it began would not be drawn. */
const ARC_GAP = 0.0001;

function opacityOf(slice: number, count: number): number {
  const last = OPACITIES.length - 1;
  const place = (slice * last) / Math.max(last, count - 1);
  const [before = 1, after = before] = OPACITIES.slice(Math.floor(place));
  return roundTo(before + (after - before) * (place % 1), 2);
}

/** In whole percent, 100 together: those that lose most by it are rounded up. */
function percentOf(values: readonly number[]): number[] {
  const total = sum(values) || 1;
  const exact = values.map((value) => (value / total) * 100);
  const lost = (share: number) => share - Math.floor(share);
  const missing = Math.round(sum(exact.map(lost)));
  const roundedUp = new Set(
    [...exact.keys()].toSorted((a, b) => lost(exact[b] ?? 0) - lost(exact[a] ?? 0)).slice(0, missing),
  );
  return exact.map((share, at) => Math.floor(share) + (roundedUp.has(at) ? 1 : 0));
}

function slicePath(centre: number, from: number, angle: number): string {
  const to = from + angle - ARC_GAP;
  const large = angle > Math.PI ? 1 : 0;
  const at = (radius: number, turn: number) =>
    `${centre + radius * Math.sin(turn)} ${RING.centre - radius * Math.cos(turn)}`;
  const { outer, inner } = RING;
  return `M ${at(outer, from)} A ${outer} ${outer} 0 ${large} 1 ${at(outer, to)} L ${at(inner, to)} A ${inner} ${inner} 0 ${large} 0 ${at(inner, from)} Z`;
}

function drawDonut({ points }: ChartSpec, { placed, write, accent, ink }: Brush): Drawing {
  const values = points.map(({ value }) => value);
  const total = sum(values) || 1;
  const percents = percentOf(values);
  let from = 0;
  const shapes = points.flatMap(({ label, value, shown }, index) => {
    const opacity = opacityOf(index, points.length);
    const angle = (value / total) * 2 * Math.PI;
    const path = angle > ARC_GAP ? slicePath(placed(RING.centre), from, angle) : '';
    from += angle;
    const y = RING.top + RING.row * index;
    const percent = shown.includes('%') ? '' : ` (${percents[index]}%)`;
    return [
      path && `<path d="${path}" fill="#${accent}" opacity="${opacity}" stroke="#FFFFFF" stroke-width="1"/>`,
      `<rect x="${placed(RING.legend + RING.patch / 2) - RING.patch / 2}" y="${y}" width="${RING.patch}" height="${RING.patch}" rx="2" fill="#${accent}" opacity="${opacity}"/>`,
      write(`${label} — ${shown}${percent}`, RING.legend + 20, y + 10, {
        anchor: 'start',
        size: 11,
        fill: ink,
      }),
    ];
  });
  return { height: Math.max(RING.height, RING.top + RING.row * points.length), shapes };
}

const DRAWERS = { bar: drawBars, column: drawColumns, line: drawColumns, donut: drawDonut };

export type CodeBlock = Extract<MarkdownBlock, { type: 'code' }>;

export const chartIn = ({ lang, text }: CodeBlock, { locale }: Draft): ChartSpec | null =>
  lang.toLowerCase() === 'chart' ? readChart(text, locale) : null;

/** A drawing of the chart alone, in which `rtl` is the direction of its page. */
export const drawChart = (chart: ChartSpec, theme: DocTheme, rtl: boolean): Drawing =>
  DRAWERS[chart.type](chart, brushOf(theme, rtl));

function textSvg({ text, x, y, anchor, size, weight, fill, upright }: ChartText, font: string): string {
  const turn = upright ? ` transform="rotate(-90 ${x} ${y})"` : '';
  return `<text x="${x}" y="${y}" text-anchor="${anchor}" font-size="${size}" font-weight="${weight}" fill="#${fill}" font-family="${font}"${turn}>${escapeXml(text)}</text>`;
}

/** A figure with its caption, and with what its writer noted below. */
export function chartSvg(chart: ChartSpec, theme: DocTheme, rtl = false): string {
  const { height, shapes } = drawChart(chart, theme, rtl);
  const font = theme.bodyFont.replaceAll('"', "'");
  const drawn = shapes.map((shape) => (typeof shape === 'string' ? shape : textSvg(shape, font)));
  const title = escapeXml(chart.title);
  const caption = title && `<figcaption>${title}</figcaption>`;
  const notes = chart.notes.map((note) => `<p>${escapeXml(note)}</p>`).join('');
  return `<figure class="chart">${caption}<svg viewBox="0 0 ${CHART_WIDTH} ${Math.ceil(height)}" width="100%" role="img" aria-label="${title || 'chart'}">${drawn.join('')}</svg>${notes}</figure>`;
}
