// The Internet Archive's captures of a page: reading its answers, and showing the history that they make.
import { asList, asRecord, asString, toText } from '../../../../shared/basics/records.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { searchDate } from '../search/exact-query.ts';

export const MAX_CAPTURES = 3000;
const SHOWN_ACROSS_YEARS = 6;
const TIMESTAMP = /^\d{8,14}$/;
const FULL_TIMESTAMP = 'YYYYMMDDhhmmss'.length;
const DATE_CHARS = 'YYYY-MM-DD'.length;
const SNAPSHOT_PREFIX = /^https?:\/\/web\.archive\.org\/web\/\d+[a-z_]*\//i;

export interface Capture {
  /** From 8 to 14 digits, in UTC. */
  timestamp: string;
  url: string;
  /** The page's HTTP status, or "-". */
  status: string;
}

/** Rows with or without a first one that names their columns. */
export function parseCdx(json: unknown): Capture[] {
  const rows = asList(json).map(asList);
  const names = rows[0]?.map(toText) ?? [];
  const hasNames = names.includes('timestamp');
  const column = (name: string, position: number) => (names.includes(name) ? names.indexOf(name) : position);
  const [timestamp, original, status] = [
    column('timestamp', 0),
    column('original', 1),
    column('statuscode', 2),
  ];
  return rows
    .slice(hasNames ? 1 : 0)
    .map((row) => ({
      timestamp: toText(row[timestamp]),
      url: toText(row[original]),
      status: toText(row[status]) || '-',
    }))
    .filter((capture) => TIMESTAMP.test(capture.timestamp));
}

export function parseAvailable(json: unknown): Capture | null {
  const closest = asRecord(asRecord(asRecord(json).archived_snapshots).closest);
  const timestamp = toText(closest.timestamp);
  if (closest.available === false || !TIMESTAMP.test(timestamp)) return null;
  const url = asString(closest.url).replace(SNAPSHOT_PREFIX, '');
  return { timestamp, url, status: toText(closest.status) || '-' };
}

/** The digits of a date, or null when there is no such day. */
export function archiveTimestamp(text: string): string | null {
  return searchDate(text)?.replaceAll('-', '') ?? null;
}

export function captureDate(timestamp: string): string {
  const [, year, month, day, hour, minute] =
    /^(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)/.exec(timestamp.padEnd(FULL_TIMESTAMP, '0')) ?? [];
  return `${year}-${month}-${day} ${hour}:${minute} UTC`;
}

export function snapshotUrl({ timestamp, url }: Capture): string {
  return `${outsideAddress('webArchive')}/web/${timestamp}/${url}`;
}

/** So many items at even distances, the first and the last among them. */
export function spreadOut<Item>(list: readonly Item[], count: number): Item[] {
  if (list.length <= count) return [...list];
  if (count <= 1) return list.slice(0, 1);
  const step = (list.length - 1) / (count - 1);
  return Array.from({ length: count }, (_, place) => list.slice(Math.round(place * step))[0]).filter(
    (item) => item !== undefined,
  );
}

export interface ArchiveView {
  url: string;
  /** With different content, oldest first. */
  captures: readonly Capture[];
  capped: boolean;
  last: Capture | null;
  /** The date that was asked for. */
  wanted: string | null;
  closest: Capture | null;
  /** Why the capture nearest to the date is not known. */
  whyNoClosest?: string;
}

const place = (capture: Capture) => `(HTTP ${capture.status}) — ${snapshotUrl(capture)}`;
const dated = (capture: Capture) => `${captureDate(capture.timestamp)} ${place(capture)}`;

function acrossYears(captures: readonly Capture[]): string[] {
  const spread = spreadOut(captures, SHOWN_ACROSS_YEARS);
  if (spread.length <= 2) return [];
  const lines = spread.map((capture) => {
    const day = captureDate(capture.timestamp).slice(0, DATE_CHARS);
    return `- ${day} (HTTP ${capture.status}) ${snapshotUrl(capture)}`;
  });
  return ['across the years:', ...lines];
}

function nearDate({ wanted, closest, whyNoClosest }: ArchiveView): string[] {
  if (!wanted) return [];
  if (closest) return [`closest to ${wanted}: ${dated(closest)}`];
  return [
    whyNoClosest
      ? `closest to ${wanted}: not available — ${whyNoClosest}`
      : `nothing captured near ${wanted}`,
  ];
}

export function renderArchive(view: ArchiveView): string {
  const { url, captures, capped, closest } = view;
  const first = captures[0];
  const last = view.last ?? captures.at(-1);
  if (!first && !last && !closest)
    return `The Wayback Machine has no captures of ${url}.\nHINT: try the bare domain, the address with or without www, or "url": "example.com/*" for every page under it.`;
  return [
    `Wayback Machine (web.archive.org) for ${url}:`,
    ...(first ? [`first capture: ${dated(first)}`] : []),
    ...(last ? [`last capture:  ${dated(last)}`] : []),
    ...(first
      ? [
          `captures with different content: ${captures.length}${capped ? '+ (stopped counting there)' : ''} — a page that never changed is captured often but counted once`,
          ...acrossYears(captures),
        ]
      : []),
    ...nearDate(view),
    'page.read a snapshot address to see what the page said then. A first capture is when the archive first saw it, not when it was made — it can be older.',
  ].join('\n');
}
