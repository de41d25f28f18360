// Storing and deleting nodes. Feeders hand in whole sources again and again, so a node that did not change must cost
// little: a hash and a look-up.
import { asCount, asNumber, asString, asStrings, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { nameKey } from '../../../../shared/language/names.ts';
import { indexTextFor } from '../graph/index-text.ts';
import {
  isEdgeRel,
  isNodeKind,
  localDay,
  type EntityKeyEntry,
  type GraphBatch,
  type GraphEdge,
  type GraphNodeEntry,
  type NodeKind,
} from '../graph/vocabulary.ts';
import { linkItem, linkMeetingWindow } from '../links/derive.ts';
import { forgetKnown, windowOf } from '../links/known.ts';
import { TIME_LINKED_KINDS } from '../links/rules.ts';
import { keyedHash, opaqueId } from '../seal/keyed-hash.ts';
import { sealJson, sealTs } from '../seal/sealed-row.ts';
import { edgeConfidence, insertEdge } from './edges.ts';
import type { GraphService } from './graph-service.ts';
import { rowOf } from './rows.ts';

export interface IngestResult {
  /** Every node of the batch, the unchanged ones too. */
  stored: string[];
  written: number;
  unchanged: number;
  deleted: number;
}

/** How far a feeder has come, stored with the batch that brought it there. */
export interface IngestCursor {
  source: string;
  value: string;
}

export interface MirrorRequest {
  src: string;
  /** The kind of node that the source is made of; others go with their parents. */
  rootKind: NodeKind;
  /** What the source holds besides the batch. */
  present?: string[];
  batch?: GraphBatch;
}

const BLIND_REFERENCE = /^@([^:]+):/;

/** The id under which a reference is stored. */
export function ref(service: GraphService, value: string): string {
  const prefix = BLIND_REFERENCE.exec(value)?.[1];
  return prefix ? `${prefix}:${opaqueId(service.keys.entity, value)}` : value;
}

function resolveNode(service: GraphService, entry: GraphNodeEntry): GraphNodeEntry {
  const ts = isFiniteNumber(entry.ts) ? entry.ts : 0;
  const id = ref(service, asString(entry.id));
  if (!id || !isNodeKind(entry.kind)) throw new Error(`not a node: ${id}`);
  return {
    ...entry,
    id,
    parent: entry.parent ? ref(service, entry.parent) : null,
    ts,
    flags: asCount(entry.flags),
    body: { ...entry.body, ts },
  };
}

function resolveEdge(service: GraphService, edge: GraphEdge): Required<Pick<GraphEdge, 'own'>> & GraphEdge {
  const a = ref(service, edge.a);
  return { ...edge, a, b: ref(service, edge.b), own: edge.own ? ref(service, edge.own) : a };
}

/** Everything that makes the node what it is, but for its source's revision. */
function contentHash(
  { keys }: GraphService,
  { id, kind, parent, flags, src, body }: GraphNodeEntry,
  indexText: string,
  owned: readonly GraphEdge[],
): Buffer {
  const edges = owned
    .filter(({ rel }) => isEdgeRel(rel))
    .map((edge) => JSON.stringify([edge.a, edge.rel, edge.b, edgeConfidence(edge), edge.via]))
    .toSorted();
  return keyedHash(keys.dedupe, JSON.stringify([id, kind, parent, flags, src, body, indexText, edges]));
}

/** The row id that the node was written to. */
function writeRow(
  service: GraphService,
  { id, kind, ts, parent = null, flags = 0, src, srcRev = null, body }: GraphNodeEntry,
  hash: Buffer,
  known: number | null,
): number {
  const { keys } = service;
  const values = [
    kind,
    localDay(ts),
    sealTs(keys, ts),
    parent,
    hash,
    sealJson(keys, body),
    flags,
    src,
    srcRev,
  ];
  if (known === null) {
    return service
      .stmt(
        `INSERT INTO node (kind, day, ts_seal, parent, hash, body, flags, src, src_rev, id)
          VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      )
      .run(...values, id);
  }
  service
    .stmt(
      `UPDATE node SET kind = ?, day = ?, ts_seal = ?, parent = ?, hash = ?, body = ?, flags = ?, src = ?, src_rev = ?
        WHERE rowid = ?`,
    )
    .run(...values, known);
  service.stmt('DELETE FROM fts WHERE rowid = ?').run(known);
  return known;
}

/** False when nothing about the node has changed; nothing is then touched. */
function upsertNode(service: GraphService, entry: GraphNodeEntry, owned: readonly GraphEdge[]): boolean {
  const { id, kind, ts, body } = entry;
  const indexText = indexTextFor(kind, body);
  const hash = contentHash(service, entry, indexText, owned);
  const before = service.stmt('SELECT rowid, kind, hash FROM node WHERE id = ?').get(id);
  if (before?.hash instanceof Uint8Array && hash.equals(before.hash)) return false;

  const rowid = writeRow(service, entry, hash, before ? asNumber(before.rowid) : null);
  const tokens = service.blinder.indexText(indexText);
  if (tokens) service.stmt('INSERT INTO fts (rowid, tok) VALUES (?, ?)').run(rowid, tokens);

  service.stmt('DELETE FROM edge WHERE own = ?').run(id);
  for (const edge of owned) insertEdge(service, edge, localDay(ts));
  for (const changed of new Set([kind, before?.kind])) forgetKnown(service, changed, id);
  if (TIME_LINKED_KINDS.includes(kind)) linkItem(service, entry);
  if (kind === 'meeting') linkMeetingWindow(service, windowOf(id, ts, body.endMs));
  return true;
}

/** A person who is named has all their keys replaced. */
function replaceEntityKeys(service: GraphService, entries: readonly EntityKeyEntry[]): void {
  const resolved = entries.map(({ key, person }) => ({ key, person: ref(service, person) }));
  for (const person of new Set(resolved.map((entry) => entry.person)))
    service.stmt('DELETE FROM entity_key WHERE person = ?').run(person);
  for (const { key, person } of resolved) {
    const hash = entityHash(service, key);
    if (hash) service.stmt('INSERT OR IGNORE INTO entity_key (k, person) VALUES (?, ?)').run(hash, person);
  }
}

/** What a name or an address is kept as, or null when there is nothing in it to be found by. */
export function entityHash({ keys }: GraphService, name: string): Buffer | null {
  const key = name.includes('@') ? name.trim().toLowerCase() : nameKey(name);
  return key ? keyedHash(keys.entity, key) : null;
}

/** What the batch's whole nodes had besides what it gives them now. */
function deleteLeftOut(
  service: GraphService,
  whole: readonly string[],
  nodes: readonly GraphNodeEntry[],
): number {
  const given = JSON.stringify(nodes.map(({ id }) => id));
  const leftOut = nodes
    .filter(({ id }) => whole.includes(id))
    .flatMap(({ id, src }) =>
      service
        .stmt(
          'SELECT id FROM node WHERE parent = ? AND src = ? AND id NOT IN (SELECT value FROM json_each(?))',
        )
        .all(id, src, given),
    );
  return deleteInTx(
    service,
    leftOut.map(({ id }) => asString(id)),
  );
}

function applyBatch(service: GraphService, batch: GraphBatch): IngestResult {
  const nodes = (batch.nodes ?? []).map((entry) => resolveNode(service, entry));
  const ids = new Set(nodes.map(({ id }) => id));
  const edges = (batch.edges ?? []).map((edge) => resolveEdge(service, edge));
  const byOwner = Map.groupBy(edges, ({ own }) => own);
  const whole = (batch.whole ?? []).map((id) => ref(service, id));
  const deleted = whole.length > 0 ? deleteLeftOut(service, whole, nodes) : 0;

  const written = nodes.filter((entry) => upsertNode(service, entry, byOwner.get(entry.id) ?? [])).length;
  for (const edge of edges) if (!ids.has(edge.own)) insertEdge(service, edge, localDay(Date.now()));
  replaceEntityKeys(service, batch.entityKeys ?? []);
  return { stored: nodes.map(({ id }) => id), written, unchanged: nodes.length - written, deleted };
}

/** The whole batch with its cursor, or nothing of it. */
export function ingest(service: GraphService, batch: GraphBatch, cursor?: IngestCursor): IngestResult {
  return service.tx(() => {
    const applied = applyBatch(service, batch);
    if (cursor) service.setCursor(cursor.source, cursor.value);
    return applied;
  });
}

/** Makes the index hold what the source holds: what has left it goes, in the same transaction. */
export function mirror(service: GraphService, request: MirrorRequest): IngestResult {
  const { src, rootKind, present = [], batch = {} } = request;
  const roots = (batch.nodes ?? []).filter(({ kind }) => kind === rootKind).map(({ id }) => id);
  const remaining = JSON.stringify([...present, ...roots].map((id) => ref(service, id)));
  return service.tx(() => {
    const gone = service
      .stmt('SELECT id FROM node WHERE src = ? AND kind = ? AND id NOT IN (SELECT value FROM json_each(?))')
      .all(src, rootKind, remaining);
    const deleted = deleteInTx(
      service,
      gone.map(({ id }) => asString(id)),
    );
    const applied = applyBatch(service, batch);
    return { ...applied, deleted: deleted + applied.deleted };
  });
}

/** With their children and grandchildren. Gives how many there were. */
function deleteInTx(service: GraphService, ids: readonly string[]): number {
  const all = new Set(ids);
  let generation = [...all];
  for (let depth = 1; depth <= 2 && generation.length > 0; depth++) {
    const children = service
      .stmt('SELECT id FROM node WHERE parent IN (SELECT value FROM json_each(?))')
      .all(JSON.stringify(generation));
    generation = asStrings(children.map(({ id }) => id)).filter((id) => !all.has(id));
    for (const id of generation) all.add(id);
  }
  let deleted = 0;
  for (const id of all) if (deleteNode(service, id)) deleted++;
  return deleted;
}

/** Its links and keys go even when there is no such node. */
function deleteNode(service: GraphService, id: string): boolean {
  const row = rowOf(service, id);
  if (row) {
    for (const table of ['fts', 'vec', 'node'])
      service.stmt(`DELETE FROM ${table} WHERE rowid = ?`).run(asNumber(row.rowid));
    forgetKnown(service, row.kind, id);
  }
  service.stmt('DELETE FROM edge WHERE a = ?').run(id);
  service.stmt('DELETE FROM edge WHERE b = ?').run(id);
  service.stmt('DELETE FROM edge WHERE own = ?').run(id);
  service.stmt('DELETE FROM entity_key WHERE person = ?').run(id);
  return row !== undefined;
}

export function deleteNodes(service: GraphService, ids: readonly string[]): number {
  return service.tx(() =>
    deleteInTx(
      service,
      ids.map((id) => ref(service, id)),
    ),
  );
}

export function deleteKinds(service: GraphService, kinds: readonly NodeKind[]): number {
  return service.tx(() => {
    const rows = service
      .stmt('SELECT id FROM node WHERE kind IN (SELECT value FROM json_each(?))')
      .all(JSON.stringify(kinds.filter(isNodeKind)));
    return deleteInTx(
      service,
      rows.map(({ id }) => asString(id)),
    );
  });
}
