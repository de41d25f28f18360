// Writing edges.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { isEdgeRel, localDay, type GraphEdge } from '../graph/vocabulary.ts';
import type { GraphService } from './graph-service.ts';

const MAX_VIA = 40;

export function edgeConfidence({ conf }: GraphEdge): number {
  return isFiniteNumber(conf) ? clamp(conf, 0, 1) : 1;
}

/** An edge that is there already stays as it is until its owner is stored again. Half an edge is dropped. */
export function insertEdge(service: GraphService, edge: GraphEdge, day: number): void {
  const { a, rel, b, via = 'explicit', own = a, ts } = edge;
  if (!a || !b || a === b || !isEdgeRel(rel)) return;
  service
    .stmt('INSERT OR IGNORE INTO edge (a, rel, b, conf, via, day, own) VALUES (?, ?, ?, ?, ?, ?, ?)')
    .run(
      a,
      rel,
      b,
      edgeConfidence(edge),
      via.slice(0, MAX_VIA),
      isFiniteNumber(ts) ? localDay(ts) : day,
      own,
    );
}
