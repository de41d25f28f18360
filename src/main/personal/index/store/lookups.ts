// Questions about single nodes: is it there, which does a citation mean, who is meant by a name.
import { asNumber, asString, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { nameKey } from '../../../../shared/language/names.ts';
import { isMeetingNodeId, meetingNodeId, type GraphNode, type NodeKind } from '../graph/vocabulary.ts';
import { nameCandidates } from '../links/names.ts';
import { tokenize } from '../question/tokenize.ts';
import { matchAny } from '../seal/blinder.ts';
import type { GraphService } from './graph-service.ts';
import { entityHash, ref } from './ingest.ts';
import { rowOf, view } from './rows.ts';

/** The revision that the source gave for each of its nodes. */
export function revs(service: GraphService, src: string, kind: NodeKind): Map<string, string | null> {
  const rows = service.stmt('SELECT id, src_rev FROM node WHERE src = ? AND kind = ?').all(src, kind);
  return new Map(rows.map(({ id, src_rev }) => [asString(id), src_rev === null ? null : asString(src_rev)]));
}

/** Those that are there, as they were given. */
export function has(service: GraphService, ids: readonly string[]): string[] {
  const stored = new Map(ids.map((id) => [id, ref(service, id)]));
  const rows = service
    .stmt('SELECT id FROM node WHERE id IN (SELECT value FROM json_each(?))')
    .all(JSON.stringify([...stored.values()]));
  const found = new Set(rows.map(({ id }) => id));
  return ids.filter((id) => found.has(stored.get(id) ?? null));
}

function nodeOf(service: GraphService, id: string): GraphNode | null {
  return view(service, rowOf(service, ref(service, id)));
}

export function get(service: GraphService, ids: readonly string[]): GraphNode[] {
  return ids.map((id) => nodeOf(service, id)).filter((node) => node !== null);
}

/** A place among the nodes of a kind, whose newest day comes first. */
export interface NodePlace {
  day: number;
  row: number;
}

/** Some nodes of a kind, and behind which of them the next ones follow. */
export interface Stretch {
  nodes: GraphNode[];
  last: NodePlace | null;
}

const STRETCH_ROWS = 500;

export function stretchOf(service: GraphService, kind: NodeKind, after: NodePlace | null): Stretch {
  const { day, row } = after ?? { day: Number.MAX_SAFE_INTEGER, row: 0 };
  const rows = service
    .stmt(
      `SELECT * FROM node WHERE kind = ? AND (day, rowid) < (?, ?)
        ORDER BY day DESC, rowid DESC LIMIT ${STRETCH_ROWS}`,
    )
    .all(kind, day, row);
  const last = rows.at(-1);
  return {
    nodes: rows.map((each) => view(service, each)).filter((node) => node !== null),
    last: last ? { day: asNumber(last.day), row: asNumber(last.rowid) } : null,
  };
}

const PLACE_IN_MEETING = /^(mtg_[^@\s]+)@(\d+):(\d\d)$/;
/** A model copies a time, and now and then not quite. */
const NEAR_ENOUGH_MS = MINUTE_MS;

function utteranceAt(service: GraphService, meetingId: string, offsetMs: number): GraphNode | null {
  const rows = service
    .stmt(`SELECT * FROM node WHERE parent = ? AND kind = 'utterance' ORDER BY rowid`)
    .all(meetingNodeId(meetingId));
  let nearest: { node: GraphNode; distance: number } | null = null;
  for (const row of rows) {
    const node = view(service, row);
    if (!node || !isFiniteNumber(node.body.offsetMs)) continue;
    const distance = Math.abs(node.body.offsetMs - offsetMs);
    if (!nearest || distance < nearest.distance) nearest = { node, distance };
  }
  return nearest && nearest.distance <= NEAR_ENOUGH_MS ? nearest.node : null;
}

/** The node that a citation means, with or without its square brackets. */
export function resolve(service: GraphService, citation: string): GraphNode | null {
  const key = citation.trim().replace(/^\[|\]$/g, '');
  const [, meetingId, minutes, seconds] = PLACE_IN_MEETING.exec(key) ?? [];
  if (meetingId) return utteranceAt(service, meetingId, (Number(minutes) * 60 + Number(seconds)) * SECOND_MS);
  return nodeOf(service, key.startsWith('mtg_') ? meetingNodeId(key) : key);
}

/** Whether a name says whom it means even when several people have it. */
function isWholeName(name: string): boolean {
  return name.includes('@') || nameKey(name).includes(' ');
}

/** The people meant by the names. One word that several people have means none of them. */
export function resolvePersons(service: GraphService, names: readonly string[]): string[] {
  const found = new Set<string>();
  for (const name of names) {
    if (name.startsWith('person:')) found.add(name);
    else if (isWholeName(name) || tokenize(name).length > 0) {
      const hash = entityHash(service, name);
      const rows = hash ? service.stmt('SELECT person FROM entity_key WHERE k = ?').all(hash) : [];
      if (rows.length === 1 || isWholeName(name)) for (const { person } of rows) found.add(asString(person));
    }
  }
  return [...found];
}

/** The people whom a search is limited to: an id, or somebody named in the text. */
export function personsMeant(service: GraphService, person: string): string[] {
  return resolvePersons(
    service,
    person.startsWith('person:') ? [person] : [person, ...nameCandidates(person)],
  );
}

const MAX_CONTEXTS = 200;
const MAX_CONTEXT_TERMS = 6;

/** The programs that a text names. */
export function contextIds(service: GraphService, text: string): string[] {
  const terms = service.blinder.queryTerms(text, MAX_CONTEXT_TERMS);
  if (terms.length === 0) return [];
  const rows = service
    .stmt(
      `SELECT id FROM node WHERE kind = 'context' AND rowid IN (SELECT rowid FROM fts WHERE fts MATCH ?)
        LIMIT ${MAX_CONTEXTS}`,
    )
    .all(matchAny(terms));
  return rows.map(({ id }) => asString(id));
}

/** In how many nodes a blinded word stands, counted no further than one past the limit. */
export function termFrequency(service: GraphService, token: string, limit: number): number {
  const row = service
    .stmt('SELECT count(*) AS found FROM (SELECT 1 FROM fts WHERE fts MATCH ? LIMIT ?)')
    .get(matchAny([token]), limit + 1);
  return asNumber(row?.found);
}

/** The titles of meetings, each read once for as long as the map is kept. */
export type MeetingTitles = Map<string, string>;

export function meetingTitle(service: GraphService, titles: MeetingTitles, id: string | null): string {
  if (!isMeetingNodeId(id)) return '';
  const title = titles.get(id) ?? asString(nodeOf(service, id)?.body.title);
  titles.set(id, title);
  return title;
}
