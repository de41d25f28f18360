// Finds candidates for a slice of a plan by blinded words, kinds, days and links, without opening a node.
import type { SQLInputValue } from 'node:sqlite';
import { asCount, asNumber, asString, isFiniteNumber } from '../../../../shared/basics/records.ts';
import {
  CONTENT_KINDS,
  isEdgeRel,
  isNodeKind,
  localDay,
  meetingIdOf,
  meetingNodeId,
  MIN_WALK_CONFIDENCE,
  type EdgeRel,
  type NodeKind,
} from '../graph/vocabulary.ts';
import { matchAny } from '../seal/blinder.ts';
import { openTsMany } from '../seal/sealed-row.ts';
import type { GraphService } from '../store/graph-service.ts';
import { contextIds, termFrequency } from '../store/lookups.ts';
import { view } from '../store/rows.ts';
import type { SqlRow } from '../store/sqlite.ts';
import { diversify, diversityFor, rerank, type Ranked, type RetrievalCandidate } from './rank.ts';
import type { RetrievalSlice } from './records.ts';

const RERANK_POOL = 200;
/** Words that match more rows than this are common. They are searched only when there are no others. */
const MATCH_BUDGET = 20_000;
/** How many of the newest rows are searched first for common words. */
const WINDOW_ROWS = 60_000;
const WINDOW_GROWTH = 4;
const ENOUGH_ROWS = 40;
/** The rows of a shorter period also limit the search for words. */
const DATE_BOUND_ROWS = 20_000;

/** A condition over the table `node`, as n. */
export interface Filter {
  where: string;
  values: SQLInputValue[];
}

type Scope = Partial<Pick<RetrievalSlice, 'kinds' | 'from' | 'to' | 'meeting' | 'app'>>;

const ANY_OF = 'IN (SELECT value FROM json_each(?))';

const OF_PERSONS = `(
  n.id IN (SELECT b FROM edge WHERE rel IN ('said', 'attended') AND a ${ANY_OF})
  OR n.id IN (SELECT a FROM edge WHERE rel = 'mentions' AND b ${ANY_OF})
  OR n.parent IN (SELECT b FROM edge WHERE rel = 'attended' AND a ${ANY_OF}))`;

/** Null when nothing can match. */
export function filterFor(service: GraphService, scope: Scope, persons: readonly string[]): Filter | null {
  const conditions: [where: string, ...values: SQLInputValue[]][] = [];
  const kinds = (scope.kinds ?? []).filter(isNodeKind);
  conditions.push([`n.kind ${ANY_OF}`, JSON.stringify(kinds.length > 0 ? kinds : CONTENT_KINDS)]);
  if (isFiniteNumber(scope.from)) conditions.push(['n.day >= ?', localDay(scope.from)]);
  if (isFiniteNumber(scope.to)) conditions.push(['n.day <= ?', localDay(scope.to)]);
  if (scope.meeting) {
    const meeting = meetingNodeId(meetingIdOf(scope.meeting));
    conditions.push(['(n.id = ? OR n.parent = ?)', meeting, meeting]);
  }
  if (persons.length > 0) {
    const ids = JSON.stringify(persons);
    conditions.push([OF_PERSONS, ids, ids, ids]);
  }
  if (scope.app) {
    const contexts = contextIds(service, scope.app);
    if (contexts.length === 0) return null;
    conditions.push([
      `n.id IN (SELECT a FROM edge WHERE rel = 'in_context' AND b ${ANY_OF})`,
      JSON.stringify(contexts),
    ]);
  }
  return {
    where: conditions.map(([where]) => where).join(' AND '),
    values: conditions.flatMap(([, ...values]) => values),
  };
}

const COLUMNS = 'n.rowid, n.id, n.kind, n.day, n.parent, n.hash, n.flags, n.ts_seal';

interface RowRange {
  low: number;
  high: number;
}

/** The rows of a short period, the whole table for a long or open one, or null when the period is empty. */
function rowRange(service: GraphService, scope: Scope, { where, values }: Filter): RowRange | null {
  const all = { low: 0, high: Number.MAX_SAFE_INTEGER };
  if (!isFiniteNumber(scope.from) && !isFiniteNumber(scope.to)) return all;
  const row = service
    .stmt(
      `SELECT count(*) AS found, min(rowid) AS low, max(rowid) AS high
        FROM (SELECT n.rowid FROM node n WHERE ${where} LIMIT ${DATE_BOUND_ROWS + 1})`,
    )
    .get(...values);
  const found = asNumber(row?.found);
  if (found === 0) return null;
  return found > DATE_BOUND_ROWS ? all : { low: asNumber(row?.low), high: asNumber(row?.high) };
}

interface Match {
  expression: string;
  common: boolean;
}

/** The rarest words first, for as long as they match few rows together. Common words alone must all be there. */
function matchFor(service: GraphService, terms: readonly string[]): Match | null {
  const counted = terms
    .map((term) => ({ term, count: termFrequency(service, term, MATCH_BUDGET) }))
    .filter(({ count }) => count > 0)
    .toSorted((first, second) => first.count - second.count);
  const [rarest, ...others] = counted;
  if (!rarest) return null;
  if (rarest.count > MATCH_BUDGET)
    return { expression: counted.map(({ term }) => matchAny([term])).join(' AND '), common: true };
  const chosen = [rarest.term];
  let rows = rarest.count;
  for (const { term, count } of others) {
    rows += count;
    if (rows > MATCH_BUDGET) break;
    chosen.push(term);
  }
  return { expression: matchAny(chosen), common: false };
}

function textCandidates(
  service: GraphService,
  terms: readonly string[],
  scope: Scope,
  filter: Filter,
  limit: number,
): SqlRow[] {
  const match = matchFor(service, terms);
  const range = match && rowRange(service, scope, filter);
  if (!range) return [];
  const search = (low: number) =>
    service
      .stmt(
        `SELECT ${COLUMNS}, -f.rank AS bm FROM fts f JOIN node n ON n.rowid = f.rowid
          WHERE f.fts MATCH ? AND f.rowid >= ? AND f.rowid <= ? AND ${filter.where} ORDER BY f.rank LIMIT ?`,
      )
      .all(match.expression, low, range.high, ...filter.values, limit);

  const newest = asNumber(service.stmt('SELECT max(rowid) AS newest FROM node').get()?.newest);
  const top = Math.min(range.high, newest);
  if (!match.common || top - range.low <= WINDOW_ROWS) return search(range.low);
  for (let window = WINDOW_ROWS; top - window > range.low; window *= WINDOW_GROWTH) {
    const rows = search(top - window);
    if (rows.length >= Math.min(limit, ENOUGH_ROWS)) return rows;
  }
  return search(range.low);
}

interface Found {
  rows: RetrievalCandidate[];
  hasQuery: boolean;
}

function candidateOf(row: SqlRow, ts: number): RetrievalCandidate[] {
  if (!isNodeKind(row.kind)) return [];
  return [
    {
      rowid: asNumber(row.rowid),
      id: asString(row.id),
      kind: row.kind,
      day: asNumber(row.day),
      parent: asString(row.parent) || null,
      hash: row.hash instanceof Uint8Array ? Buffer.from(row.hash).toString('hex') : '',
      flags: asCount(row.flags),
      bm: Math.max(0, asNumber(row.bm)),
      ts,
      direct: false,
      mentioned: false,
      attendedBy: false,
    },
  ];
}

function candidates(
  service: GraphService,
  slice: RetrievalSlice,
  persons: readonly string[],
  pool = RERANK_POOL,
): Found {
  const terms = service.blinder.queryTerms(slice.query);
  const hasQuery = terms.length > 0;
  const filter = filterFor(service, slice, persons);
  if (!filter) return { rows: [], hasQuery };
  const rows = hasQuery
    ? textCandidates(service, terms, slice, filter, pool)
    : service
        .stmt(`SELECT ${COLUMNS} FROM node n WHERE ${filter.where} ORDER BY n.day DESC, n.rowid DESC LIMIT ?`)
        .all(...filter.values, pool);
  const times = openTsMany(
    service.keys,
    rows.map(({ ts_seal }) => ts_seal),
  );
  return { rows: rows.flatMap((row, at) => candidateOf(row, times[at] ?? 0)), hasQuery };
}

/** What the people said, were mentioned in and attended. */
function markPeople(
  service: GraphService,
  found: readonly RetrievalCandidate[],
  persons: readonly string[],
): RetrievalCandidate[] {
  if (found.length === 0 || persons.length === 0) return [...found];
  const ends = (sql: string) =>
    new Set(
      service
        .stmt(sql)
        .all(JSON.stringify(persons))
        .map(({ id }) => id),
    );
  const said = ends(`SELECT b AS id FROM edge WHERE rel = 'said' AND a ${ANY_OF}`);
  const mentioning = ends(`SELECT a AS id FROM edge WHERE rel = 'mentions' AND b ${ANY_OF}`);
  const attended = ends(`SELECT b AS id FROM edge WHERE rel = 'attended' AND a ${ANY_OF}`);
  return found.map((candidate) => ({
    ...candidate,
    direct: said.has(candidate.id),
    mentioned: mentioning.has(candidate.id),
    attendedBy: attended.has(candidate.id) || attended.has(candidate.parent),
  }));
}

/** So few results about a person are filled up with others. */
const FEW_ROWS = 3;
/** The best matches from beyond what a slice is limited to, where what it is asked for may have been told. */
const FROM_BEYOND = 4;

function withOthers(
  rows: readonly RetrievalCandidate[],
  others: readonly RetrievalCandidate[],
): RetrievalCandidate[] {
  const known = new Set(rows.map(({ id }) => id));
  return [...rows, ...others.filter(({ id }) => !known.has(id))];
}

/** What is known of somebody need not come from them: "Lina is allergic to nuts." */
function matching(service: GraphService, slice: RetrievalSlice, persons: readonly string[]): Found {
  const found = candidates(service, slice, persons);
  const isLittle = found.rows.length < FEW_ROWS;
  if (persons.length === 0 || !(found.hasQuery || isLittle)) return found;
  const others = candidates(service, slice, [], isLittle ? RERANK_POOL : FROM_BEYOND);
  return { rows: withOthers(found.rows, others.rows), hasQuery: found.hasQuery || others.hasQuery };
}

const hasPeriod = ({ from, to }: RetrievalSlice) => from !== null || to !== null;

const DUE_KINDS: readonly NodeKind[] = ['reminder', 'commitment'];

/** Whether the slice says where to look, also without the question's words. */
function isLimited(slice: RetrievalSlice, persons: readonly string[]): boolean {
  // "Which alarms are set?" and "what are my tasks?" have no word of theirs.
  const isOfPlans = slice.kinds.every((kind) => DUE_KINDS.includes(kind));
  return hasPeriod(slice) || Boolean(slice.app || slice.meeting) || isOfPlans || persons.length > 0;
}

/** "The dinner on Thursday" may have been told of on any other day. */
function toldOnOtherDays(service: GraphService, slice: RetrievalSlice): RetrievalCandidate[] {
  if (!hasPeriod(slice)) return [];
  const { from, to } = slice;
  const isOther = ({ ts }: RetrievalCandidate) => ts < (from ?? -Infinity) || ts > (to ?? Infinity);
  const whenever = candidates(service, { ...slice, from: null, to: null }, []);
  return whenever.hasQuery ? whenever.rows.filter(isOther).slice(0, FROM_BEYOND) : [];
}

/** So many of the newest are looked at. */
const DUE_ROWS = 1000;

/** A reminder and a promise belong to the day on which they are due, too. Only their bodies say which that is. */
function dueWithin(service: GraphService, slice: RetrievalSlice): RetrievalCandidate[] {
  const kinds = slice.kinds.filter((kind) => DUE_KINDS.includes(kind));
  const filter = filterFor(service, { ...slice, kinds, from: null, to: null }, []);
  if (!hasPeriod(slice) || kinds.length === 0 || !filter) return [];
  const { from, to } = slice;
  return service
    .stmt(`SELECT n.* FROM node n WHERE ${filter.where} ORDER BY n.day DESC, n.rowid DESC LIMIT ${DUE_ROWS}`)
    .all(...filter.values)
    .flatMap((row) => {
      const node = view(service, row);
      const due = node?.body.dueMs;
      const isWithin = isFiniteNumber(due) && due >= (from ?? -Infinity) && due <= (to ?? Infinity);
      return node && isWithin ? candidateOf(row, node.ts) : [];
    });
}

/** What is asked of a period comes first. A page holds a dozen, so the rest of it must not push out all the others. */
const BEST_OF_PERIOD = 8;

function behindBest(ofPeriod: readonly Ranked[], others: readonly Ranked[]): Ranked[] {
  if (ofPeriod.length === 0) return [...others];
  const least = ofPeriod.slice(0, BEST_OF_PERIOD).at(-1)?.score ?? 0;
  const best = others[0]?.score ?? 0;
  const weight = best < least ? 1 : (0.99 * least) / best;
  const behind = others.map((candidate) => ({ ...candidate, score: candidate.score * weight }));
  return [...ofPeriod, ...behind].toSorted((first, second) => second.score - first.score);
}

/** All that is there, for a question whose words are not. */
function withoutWords(service: GraphService, slice: RetrievalSlice, persons: readonly string[]): Found {
  const told = toldOnOtherDays(service, slice);
  const there = candidates(service, { ...slice, query: '' }, persons).rows;
  return { rows: withOthers(told, withOthers(there, dueWithin(service, slice))), hasQuery: told.length > 0 };
}

interface SearchOptions {
  now: number;
  mine: boolean;
  /** Whom the question names. */
  persons: readonly string[];
}

/** The best of what the slice asks for, ranked and thinned out. */
export function searchSlice(
  service: GraphService,
  slice: RetrievalSlice,
  { now, mine, persons }: SearchOptions,
): Ranked[] {
  const rank = ({ rows, hasQuery }: Found) =>
    rerank(markPeople(service, rows, persons), { now, hasQuery, mine });
  const thin = (ranked: readonly Ranked[]) => diversify(ranked, diversityFor([slice]));
  const due = () => dueWithin(service, slice);

  if (slice.from !== null && slice.from > now) {
    // All that is known of days to come was stored before them.
    const known = matching(service, { ...slice, from: null, to: null }, persons);
    return thin(behindBest(rank({ rows: due(), hasQuery: false }), known.hasQuery ? rank(known) : []));
  }
  const found = matching(service, slice, persons);
  if (!found.hasQuery) return thin(rank({ rows: withOthers(found.rows, due()), hasQuery: false }));
  if (found.rows.length === 0 && isLimited(slice, persons))
    return thin(rank(withoutWords(service, slice, persons)));
  return thin(behindBest(rank(found), rank({ rows: toldOnOtherDays(service, slice), hasQuery: true })));
}

export interface Neighbour {
  id: string;
  rel: EdgeRel;
  conf: number;
}

const WALK = `conf >= ${MIN_WALK_CONFIDENCE} AND rel ${ANY_OF} ORDER BY conf DESC LIMIT ?`;

/** The surest links of a node. "part_of" leads to a meeting, and never from it to all that was said there. */
export function neighbours(
  service: GraphService,
  id: string,
  relations: readonly EdgeRel[],
  limit: number,
): Neighbour[] {
  const incoming = relations.filter((rel) => rel !== 'part_of');
  const rows = [
    ...service
      .stmt(`SELECT b AS id, rel, conf FROM edge WHERE a = ? AND ${WALK}`)
      .all(id, JSON.stringify(relations), limit),
    ...service
      .stmt(`SELECT a AS id, rel, conf FROM edge WHERE b = ? AND ${WALK}`)
      .all(id, JSON.stringify(incoming), limit),
  ];
  const byId = new Map<string, Neighbour>();
  for (const row of rows) {
    const other = asString(row.id);
    if (!byId.has(other) && isEdgeRel(row.rel))
      byId.set(other, { id: other, rel: row.rel, conf: asNumber(row.conf) });
  }
  return [...byId.values()].toSorted((first, second) => second.conf - first.conf).slice(0, limit);
}
