// A small chart in a document, written as a code block of the language "chart".
import { isFiniteNumber, isRecord, parseJson, toText } from '../basics/records.ts';
import { westernDigits } from '../language/arabic.ts';
import { readAmount } from './amount.ts';

const BAR_LENGTH = 20;
const TYPE_OF_WORD: Partial<Record<string, ChartSpec['type']>> = {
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
  /** The value as the writer put it, with the chart's unit. */
  shown: string;
}

export interface ChartSpec {
  type: 'bar' | 'column' | 'line' | 'donut';
  title: string;
  points: ChartPoint[];
  /** What the writer put beside the figures. It stands below the drawing, so that nothing is lost. */
  notes: string[];
}

/** Arabic papers with such digits have ours. */
const digitsOf = (locale: string) => (locale.startsWith('ar') ? 'en' : locale);

function shownNumber(value: number, locale: string): string {
  const size = Math.abs(value);
  const decimals = size >= 100 ? 0 : size >= 10 ? 1 : 2;
  return value.toLocaleString(digitsOf(locale), { maximumFractionDigits: decimals });
}

const TIME = /^(\d{1,3}):([0-5]\d)(?::([0-5]\d))?$/;

/** "7:58" is a length of time. */
function secondsIn(text: string): number | null {
  const [, first, second, third] = TIME.exec(westernDigits(text)) ?? [];
  if (first === undefined) return null;
  const parts = [first, second, ...(third ? [third] : [])].map(Number);
  return parts.reduce((total, part) => total * 60 + part, 0);
}

/** Both a label and a figure may hold colons: "09:00: 12", "Week 1: 8:45". */
function readPoint(line: string): ChartPoint | null {
  for (let colon = line.indexOf(':'); colon !== -1; colon = line.indexOf(':', colon + 1)) {
    const shown = line.slice(colon + 1).trim();
    const label = line.slice(0, colon).trim();
    const value = readAmount(shown)?.value ?? secondsIn(shown);
    if (label && value !== null) return { label, value, shown };
  }
  return null;
}

const SETTING = /^(type|title|unit)\s*:\s*(.*)$/i;
const PLAIN_NUMBER = /^[-−–+(]?[\d.,٠-٩٬٫\s]+\)?$/;

function chartOf(
  settings: ReadonlyMap<string, string>,
  lines: readonly string[],
  given: readonly ChartPoint[],
  locale: string,
) {
  if (given.length === 0) return null;
  const wanted = TYPE_OF_WORD[(settings.get('type') ?? '').toLowerCase()] ?? 'bar';
  // A ring has no room for what is owed.
  const type = wanted === 'donut' && given.some(({ value }) => value < 0) ? 'bar' : wanted;
  const unit = settings.get('unit') ?? '';
  const hasCents = /^\p{Sc}/u.test(unit) && given.some(({ shown }) => /[.,]\d{1,2}$/.test(shown));
  const points = given.map((point) => ({
    ...point,
    shown: PLAIN_NUMBER.test(point.shown)
      ? withUnit(asWritten(point.shown, locale, hasCents), unit, locale)
      : point.shown,
  }));
  return { type, title: settings.get('title') ?? '', points, notes: [...lines] } satisfies ChartSpec;
}

/** As a program writes a number. In most languages, "1.234" could also mean a thousand. */
const MACHINE_NUMBER = /^-?\d+(?:\.(?:\d{1,2}|\d{4,}))?$/;

/** In the way of the document's language, and with all cents of an amount: "1169.4" is "1.169,40" in German. */
function asWritten(shown: string, locale: string, hasCents: boolean): string {
  if (!MACHINE_NUMBER.test(shown)) return shown;
  const decimals = hasCents ? 2 : (/\.(\d+)$/.exec(shown)?.[1]?.length ?? 0);
  return Number(shown).toLocaleString(digitsOf(locale), { minimumFractionDigits: decimals });
}

/** Whether amounts of money are written like "5 €". */
function endsInCurrency(locale: string): boolean {
  if (locale.startsWith('ar')) return false;
  const parts = new Intl.NumberFormat(locale, { style: 'currency', currency: 'EUR' }).formatToParts(1);
  return parts.at(-1)?.type === 'currency';
}

/** "$18,500", "41%" and "12 km": a currency's sign stands where the language has it, and a word apart from its number. */
function withUnit(shown: string, unit: string, locale: string): string {
  const [, currency = '', rest = ''] = /^(\p{Sc}?)(.*)$/u.exec(unit) ?? [];
  if (currency && endsInCurrency(locale)) return `${shown}\u00A0${unit}`;
  const gap = /^\p{L}{2}/u.test(rest) ? ' ' : '';
  return shown.replace(/[\d٠-٩]/, (digit) => currency + digit) + gap + rest;
}

function chartOfJson(text: string, locale: string): ChartSpec | null {
  const chart = parseJson(text);
  if (!isRecord(chart)) return null;
  const settings = new Map(['type', 'title', 'unit'].map((name) => [name, toText(chart[name])]));
  const data = Object.entries(Object(chart.data)).map(([label, value]) =>
    isFiniteNumber(value)
      ? { label, value, shown: shownNumber(value, locale) }
      : `${label}: ${toText(value)}`,
  );
  return chartOf(
    settings,
    data.filter((each) => typeof each === 'string'),
    data.filter((each) => typeof each !== 'string'),
    locale,
  );
}

function chartOfLines(text: string, locale: string): ChartSpec | null {
  const settings = new Map<string, string>();
  const points: ChartPoint[] = [];
  const others: string[] = [];
  for (const line of text.split('\n').map((each) => each.trim())) {
    const [, name, setting = ''] = SETTING.exec(line) ?? [];
    const point = name ? null : readPoint(line);
    if (name) settings.set(name.toLowerCase(), setting.trim());
    else if (point) points.push(point);
    else if (line) others.push(line);
  }
  return chartOf(settings, others, points, locale);
}

/** Null for a block that holds no chart, and stays code. `locale` is that of the document. */
export function readChart(block: string, locale = 'en-GB'): ChartSpec | null {
  const text = block.trim();
  return text.startsWith('{') ? chartOfJson(text, locale) : chartOfLines(text, locale);
}

/** For a document without drawings: the label, the value and a bar of characters of each point. */
export function chartRows({ points }: ChartSpec): [label: string, value: string, bar: string][] {
  const longest = Math.max(...points.map(({ value }) => Math.abs(value))) || 1;
  return points.map(({ label, value, shown }) => {
    const length = Math.max(1, Math.round((Math.abs(value) / longest) * BAR_LENGTH));
    return [label, shown, (value < 0 ? '▒' : '█').repeat(length)];
  });
}
