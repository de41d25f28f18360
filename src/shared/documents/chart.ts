// A small chart in a document, written as a code block of the language "chart".
import { asString, isFiniteNumber, isRecord, parseJson, toText } from '../basics/records.ts';

const MAX_POINTS = 24;
const BAR_LENGTH = 20;
const WORDS_OF_TYPE: Partial<Record<string, ChartSpec['type']>> = {
  line: 'line',
  trend: 'line',
  donut: 'donut',
  pie: 'donut',
  doughnut: 'donut',
  column: 'column',
  vertical: 'column',
};

interface ChartPoint {
  label: string;
  value: number;
}

export interface ChartSpec {
  type: 'bar' | 'column' | 'line' | 'donut';
  title: string;
  /** Follows each shown value. */
  unit: string;
  points: ChartPoint[];
}

function chartOf(type: string, title: string, unit: string, points: ChartPoint[]): ChartSpec | null {
  if (points.length === 0) return null;
  const known = WORDS_OF_TYPE[type.trim().toLowerCase()] ?? 'bar';
  return { type: known, title, unit, points: points.slice(0, MAX_POINTS) };
}

function chartOfJson(text: string): ChartSpec | null {
  const chart = parseJson(text);
  if (!isRecord(chart)) return null;
  const data = Object.entries(Object(chart.data));
  const points = data.flatMap(([label, value]) => (isFiniteNumber(value) ? [{ label, value }] : []));
  return chartOf(asString(chart.type, 'bar'), toText(chart.title), toText(chart.unit), points);
}

function chartOfLines(text: string): ChartSpec | null {
  const settings = new Map<string, string>();
  const points: ChartPoint[] = [];
  for (const line of text.split('\n')) {
    const colon = line.indexOf(':');
    const label = line.slice(0, Math.max(0, colon)).trim();
    const shown = line.slice(colon + 1).trim();
    if (!label || !shown) continue;
    const name = label.toLowerCase();
    if (['type', 'title', 'unit'].includes(name)) settings.set(name, shown);
    else {
      const digits = shown.replace(/[,$€£%\s]/g, '');
      if (digits && Number.isFinite(Number(digits))) points.push({ label, value: Number(digits) });
    }
  }
  const [type = 'bar', title = '', unit = ''] = ['type', 'title', 'unit'].map((name) => settings.get(name));
  return chartOf(type, title, unit, points);
}

/** Null for a block that holds no chart, and stays code. */
export function readChart(block: string): ChartSpec | null {
  const text = block.trim();
  return text.startsWith('{') ? chartOfJson(text) : chartOfLines(text);
}

export function shownNumber(value: number): string {
  const size = Math.abs(value);
  const decimals = size >= 100 ? 0 : size >= 10 ? 1 : 2;
  return value.toLocaleString('en-US', { maximumFractionDigits: decimals });
}

/** The value that fills the whole length. Smaller ones are drawn in proportion. */
export function scaleTop(points: readonly ChartPoint[]): number {
  const top = Math.max(...points.map(({ value }) => value));
  return top > 0 ? top : 1;
}

/** For a document without drawings: the label, the value and a bar of characters of each point. */
export function chartRows({ points, unit }: ChartSpec): [label: string, value: string, bar: string][] {
  const scale = scaleTop(points);
  return points.map(({ label, value }) => [
    label,
    shownNumber(value) + unit,
    '█'.repeat(Math.max(1, Math.round((value / scale) * BAR_LENGTH))),
  ]);
}
