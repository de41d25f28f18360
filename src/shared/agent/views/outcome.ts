// Reads a run's answer as a list, as labelled fields or as one figure, so that it can be drawn as more than prose.
import { roundTo } from '../../basics/numbers.ts';

interface ListItem {
  lead: string;
  meta?: string;
  rank?: number;
}

interface Field {
  label: string;
  value: string;
}

export interface MetricCard extends Field {
  kind: 'metric';
  caption: string;
  series: number[];
}

export type OutcomeCard =
  | { kind: 'prose' }
  | { kind: 'list'; title: string; items: ListItem[] }
  | { kind: 'fields'; title: string; rows: Field[] }
  | MetricCard;

const MAX_ITEMS = 12;
const MAX_FIELDS = 8;
const MIN_SERIES = 3;

const CURRENCY = '[$£€¥₹]';
const AMOUNT = String.raw`\d[\d,]*(?:\.\d+)?`;
const MAGNITUDE = '[KMBkmb]';
const UNIT = `%|°C|°F|[A-Z]{3,4}|${MAGNITUDE}`;
const STANDALONE_VALUE = new RegExp(`^(?:${CURRENCY} ?${AMOUNT}${MAGNITUDE}?|${AMOUNT} ?(?:${UNIT})?)$`);
const SERIES_NUMBER = new RegExp(`^(?:${CURRENCY} ?)?(-?${AMOUNT})$`);
const ITEM = /^(?:[-*•]|(\d{1,2})[.)])\s+(.+)$/;
const FIELD = /^([^:]{1,28}):\s*(.+)$/;
const LEAD_AND_META = /^(.*?)\s[—–·]\s(.*)$/;

function readItem(line: string): ListItem | null {
  const [, rank, text] = ITEM.exec(line) ?? [];
  if (!text) return null;
  const [, lead = text, meta] = LEAD_AND_META.exec(text) ?? [];
  return { lead: lead.trim(), ...(meta && { meta: meta.trim() }), ...(rank && { rank: Number(rank) }) };
}

function readField(line: string): Field | null {
  const [, label, value] = FIELD.exec(line) ?? [];
  return label && value ? { label: label.trim(), value } : null;
}

/** Null unless every line can be read. */
function readAll<Row>(lines: string[], read: (line: string) => Row | null): Row[] | null {
  const rows = lines.map(read).filter((row) => row !== null);
  return rows.length === lines.length ? rows : null;
}

function seriesNumber(line: string): number | null {
  const digits = SERIES_NUMBER.exec(readField(line)?.value ?? '')?.[1];
  return digits ? Number(digits.replaceAll(',', '')) : null;
}

function asListCard(first: string, rest: string[]): OutcomeCard | null {
  const title = readItem(first) ? '' : first;
  const items = readAll(title ? rest : [first, ...rest], readItem);
  return items && items.length >= 2 && items.length <= MAX_ITEMS ? { kind: 'list', title, items } : null;
}

function asFieldsCard(first: string, rest: string[]): OutcomeCard | null {
  const title = readField(first) ? '' : first;
  const rows = readAll(title ? rest : [first, ...rest], readField);
  if (!rows || rows.length < 2 || rows.length > MAX_FIELDS) return null;
  const leadsWithFigure = rows.length > MIN_SERIES && STANDALONE_VALUE.test(rows[0]?.value ?? '');
  const isSeries = readAll(rest, seriesNumber) !== null && (title !== '' || leadsWithFigure);
  return isSeries ? null : { kind: 'fields', title, rows };
}

function metric(headline: Field, rest: string[]): MetricCard {
  const series = rest.length >= MIN_SERIES ? readAll(rest, seriesNumber) : null;
  return { kind: 'metric', ...headline, caption: series ? '' : rest.join(' '), series: series ?? [] };
}

function asMetricCard(first: string, rest: string[]): MetricCard | null {
  const field = readField(first);
  if (field) return STANDALONE_VALUE.test(field.value) ? metric(field, rest) : null;
  const [second, ...later] = rest;
  if (second === undefined)
    return STANDALONE_VALUE.test(first) ? metric({ label: '', value: first }, []) : null;
  return STANDALONE_VALUE.test(second) ? metric({ label: first, value: second }, later) : null;
}

export function readOutcome(text: string): OutcomeCard {
  const [first, ...rest] = text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
  if (!first) return { kind: 'prose' };
  return (
    asListCard(first, rest) ?? asFieldsCard(first, rest) ?? asMetricCard(first, rest) ?? { kind: 'prose' }
  );
}

/** An SVG path through the values, the lowest on the bottom edge and the highest on the top. */
export function sparkPath(values: readonly number[], width: number, height: number): string {
  if (values.length < 2) return '';
  const lowest = Math.min(...values);
  const range = Math.max(...values) - lowest;
  const points = values.map((value, index) => {
    const x = (index * width) / (values.length - 1);
    const y = range === 0 ? height / 2 : height - ((value - lowest) / range) * height;
    return `${roundTo(x, 2)} ${roundTo(y, 2)}`;
  });
  return `M${points.join(' L')}`;
}
