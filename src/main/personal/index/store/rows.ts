// Rows of the table `node`, and the nodes in them.
import { asCount, asString, isFiniteNumber, isRecord } from '../../../../shared/basics/records.ts';
import { citationKey, isNodeKind, type GraphNode } from '../graph/vocabulary.ts';
import { openJson, openTsMany } from '../seal/sealed-row.ts';
import type { GraphService } from './graph-service.ts';
import type { SqlRow } from './sqlite.ts';

export function rowOf(service: GraphService, id: string): SqlRow | undefined {
  return service.stmt('SELECT * FROM node WHERE id = ?').get(id);
}

/** Null without a row, and for one that does not open under our key. */
export function view({ keys }: GraphService, row: SqlRow | undefined): GraphNode | null {
  if (!row || !isNodeKind(row.kind)) return null;
  const body = openJson(keys, row.body);
  if (!isRecord(body)) return null;
  const node = {
    id: asString(row.id),
    kind: row.kind,
    ts: isFiniteNumber(body.ts) ? body.ts : (openTsMany(keys, [row.ts_seal])[0] ?? 0),
    parent: asString(row.parent) || null,
    src: asString(row.src),
    flags: asCount(row.flags),
    body,
  };
  return { key: citationKey(node), ...node };
}
