// Draws a chart for a page. Bars are mirrored in a page that runs from right to left; the other types are not.
import { sum } from '../../../../shared/basics/numbers.ts';
import { scaleTop, shownNumber, type ChartSpec } from '../../../../shared/documents/chart.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import type { DocTheme } from '../design/themes.ts';

const WIDTH = 640;

interface TextStyle {
  anchor: 'start' | 'middle' | 'end';
  size: number;
  weight?: number;
  fill?: string;
}

interface Drawing {
  height: number;
  shapes: string[];
}

interface Brush extends DocTheme {
  rtl: boolean;
  write(text: string, x: number, y: number, style: TextStyle): string;
}

const OPPOSITE = { start: 'end', middle: 'middle', end: 'start' } as const;

/** An anchor follows the page's direction, so a drawing that is not mirrored has to swap its anchors. */
function brushOf(theme: DocTheme, rtl: boolean, isMirrored: boolean): Brush {
  const font = theme.bodyFont.replaceAll('"', "'");
  const anchorOf = (anchor: TextStyle['anchor']) => (rtl && !isMirrored ? OPPOSITE[anchor] : anchor);
  return {
    ...theme,
    rtl,
    write: (text, x, y, { anchor, size, weight = 400, fill = theme.muted }) =>
      `<text x="${x}" y="${y}" text-anchor="${anchorOf(anchor)}" font-size="${size}" font-weight="${weight}" fill="#${fill}" font-family="${font}">${escapeXml(text)}</text>`,
  };
}

const BAR = { height: 26, margin: 16, axis: 170, mirroredAxis: 470, plot: 400, least: 2, gap: 6 };

function drawBars({ points, unit }: ChartSpec, { write, accent, ink, rtl }: Brush): Drawing {
  const top = scaleTop(points);
  const axis = rtl ? BAR.mirroredAxis : BAR.axis;
  const shapes = points.flatMap(({ label, value }, index) => {
    const y = BAR.margin / 2 + BAR.height * index;
    const length = Math.max(BAR.least, (value / top) * BAR.plot);
    const end = rtl ? axis - length - BAR.gap : axis + length + BAR.gap;
    return [
      write(label, rtl ? 636 : 160, y + 15, { anchor: rtl ? 'start' : 'end', size: 11, fill: ink }),
      `<rect x="${rtl ? axis - length : axis}" y="${y + 4}" width="${length}" height="16" rx="3" fill="#${accent}" opacity="${index === 0 ? 1 : 0.78}"/>`,
      write(shownNumber(value) + unit, end, y + 15, { anchor: 'start', size: 10.5, weight: 600 }),
    ];
  });
  return { height: BAR.height * points.length + BAR.margin, shapes };
}

const PLOT = {
  left: 44,
  right: 632,
  width: 584,
  base: 206,
  height: 192,
  gridLines: 4,
  gridStep: 48,
  bottom: 240,
};
const COLUMN_SHARE = 0.64;
const MAX_LABEL = 16;

function drawColumns({ type, points }: ChartSpec, { write, accent, rule }: Brush): Drawing {
  const top = scaleTop(points);
  const slot = PLOT.width / points.length;
  const grid = Array.from({ length: PLOT.gridLines + 1 }, (_, line) => {
    const y = PLOT.base - PLOT.gridStep * line;
    const tick = shownNumber((top * line) / PLOT.gridLines);
    return `<line x1="${PLOT.left}" y1="${y}" x2="${PLOT.right}" y2="${y}" stroke="#${rule}" stroke-width="1"/>${write(tick, 38, y + 4, { anchor: 'end', size: 9.5 })}`;
  });
  const places = points.map(({ label, value }, index) => ({
    label,
    x: PLOT.left + slot * index + slot / 2,
    y: PLOT.base - (Math.max(0, value) / top) * PLOT.height,
  }));
  const width = slot * COLUMN_SHARE;
  const marks =
    type === 'line'
      ? [
          `<polyline points="${places.map(({ x, y }) => `${x},${y}`).join(' ')}" fill="none" stroke="#${accent}" stroke-width="2.5" stroke-linejoin="round"/>`,
          ...places.map(({ x, y }) => `<circle cx="${x}" cy="${y}" r="3.5" fill="#${accent}"/>`),
        ]
      : places.map(
          ({ x, y }) =>
            `<rect x="${x - width / 2}" y="${y}" width="${width}" height="${PLOT.base - y}" rx="3" fill="#${accent}"/>`,
        );
  const labels = places.map(({ label, x }) =>
    write(label.slice(0, MAX_LABEL), x, 222, { anchor: 'middle', size: 10 }),
  );
  return { height: PLOT.bottom, shapes: [...grid, ...marks, ...labels] };
}

const RING = { centre: 110, outer: 80, inner: 80 * 0.58, height: 220 };
const SLICE_OPACITY = [1, 0.75, 0.55, 0.4, 0.28, 0.18];
/** An arc that ends where it began would not be drawn. */
const ARC_GAP = 0.0001;

function slicePath(from: number, angle: number): string {
  const to = from + angle - ARC_GAP;
  const large = angle > Math.PI ? 1 : 0;
  const at = (radius: number, turn: number) =>
    `${RING.centre + radius * Math.sin(turn)} ${RING.centre - radius * Math.cos(turn)}`;
  const { outer, inner } = RING;
  return `M ${at(outer, from)} A ${outer} ${outer} 0 ${large} 1 ${at(outer, to)} L ${at(inner, to)} A ${inner} ${inner} 0 ${large} 0 ${at(inner, from)} Z`;
}

function drawDonut({ points, unit }: ChartSpec, { write, accent, ink }: Brush): Drawing {
  const total = sum(points.map(({ value }) => Math.max(0, value))) || 1;
  let from = 0;
  const shapes = points.slice(0, SLICE_OPACITY.length).flatMap(({ label, value }, index) => {
    const opacity = SLICE_OPACITY[index];
    const share = Math.max(0, value) / total;
    const angle = share * 2 * Math.PI;
    const path = angle > ARC_GAP ? slicePath(from, angle) : '';
    from += angle;
    const y = 30 + 26 * index;
    const legend = `${label} — ${shownNumber(value)}${unit} (${Math.round(share * 100)}%)`;
    return [
      path && `<path d="${path}" fill="#${accent}" opacity="${opacity}"/>`,
      `<rect x="240" y="${y}" width="12" height="12" rx="2" fill="#${accent}" opacity="${opacity}"/>`,
      write(legend, 260, y + 10, { anchor: 'start', size: 11, fill: ink }),
    ];
  });
  return { height: RING.height, shapes };
}

const DRAWERS = { bar: drawBars, column: drawColumns, line: drawColumns, donut: drawDonut };

/** A figure with its caption. */
export function chartSvg(chart: ChartSpec, theme: DocTheme, rtl = false): string {
  const { height, shapes } = DRAWERS[chart.type](chart, brushOf(theme, rtl, chart.type === 'bar'));
  const title = escapeXml(chart.title);
  const caption = title && `<figcaption>${title}</figcaption>`;
  return `<figure class="chart">${caption}<svg viewBox="0 0 ${WIDTH} ${height}" width="100%" role="img" aria-label="${title || 'chart'}">${shapes.join('')}</svg></figure>`;
}
