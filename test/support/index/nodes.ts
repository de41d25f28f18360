// Nodes for tests of the index.
import type { GraphNodeEntry, NodeKind } from '../../../src/main/personal/index/graph/vocabulary.ts';

export const NOON = new Date('2026-03-03T12:00').getTime();

/** A node says its own id, unless its body says something else. */
export function nodeOf(
  kind: NodeKind,
  id: string,
  body: object = {},
  more: Partial<GraphNodeEntry> = {},
): GraphNodeEntry {
  return { id, kind, ts: NOON, src: kind, body: { text: `about ${id}`, ...body }, ...more };
}
