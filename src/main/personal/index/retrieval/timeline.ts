// What happened in a period, newest first, a page at a time.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import { localDay, type GraphNode, type NodeKind } from '../graph/vocabulary.ts';
import type { GraphService } from '../store/graph-service.ts';
import { personsMeant } from '../store/lookups.ts';
import { view } from '../store/rows.ts';
import { filterFor } from './search.ts';

export interface TimelineQuery {
  from: number;
  to: number;
  kinds?: NodeKind[];
  /** A node id, or a name or address. */
  person?: string;
  meeting?: string;
  app?: string;
  limit?: number;
  /** Of the page before. */
  cursor?: string;
}

export interface TimelinePage {
  items: GraphNode[];
  /** Null when there is nothing older. */
  cursor: string | null;
}

const DEFAULT_LIMIT = 50;
const MAX_LIMIT = 500;
const MAX_DAY_ROWS = 2000;
const NOTHING: TimelinePage = { items: [], cursor: null };

/** A page ends with a whole day, and so can hold more than the limit. */
export function timeline(service: GraphService, query: TimelineQuery): TimelinePage {
  const { from, to, kinds = [], person, meeting = null, app = null, cursor: older = '' } = query;
  const limit = clamp(Math.round(asNumber(query.limit)) || DEFAULT_LIMIT, 1, MAX_LIMIT);
  const persons = person ? personsMeant(service, person) : [];
  if (person && persons.length === 0) return NOTHING;
  const filter = filterFor(service, { kinds, from, meeting, app }, persons);
  if (!filter) return NOTHING;

  const lastDay = /^-?\d+$/.test(older) ? Math.min(localDay(to), Number(older)) : localDay(to);
  const read = (condition: string, day: number, rows: number) =>
    service
      .stmt(
        `SELECT n.* FROM node n WHERE ${filter.where} AND n.day ${condition} ? ORDER BY n.day DESC, n.rowid DESC LIMIT ?`,
      )
      .all(...filter.values, day, rows);
  let rows = read('<=', lastDay, limit);
  let cursor: string | null = null;
  if (rows.length === limit) {
    const oldest = asNumber(rows.at(-1)?.day);
    rows = [...rows.filter(({ day }) => day !== oldest), ...read('=', oldest, MAX_DAY_ROWS)];
    cursor = String(oldest - 1);
  }
  const items = rows
    .map((row) => view(service, row))
    .filter((node) => node !== null && node.ts >= from && node.ts <= to)
    .filter((node) => node !== null)
    .toSorted((first, second) => second.ts - first.ts);
  return { items, cursor };
}
