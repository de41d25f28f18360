// The dictations and requests of all years. Their own stores keep the latest, and the index keeps all.
import { asNumber, asString } from '../../../shared/basics/records.ts';
import type { archiveForExport } from '../../core/account/slots.ts';
import { runNodeId } from './feeders/runs.ts';
import { dictationNodeId, type GraphNode, type NodeKind } from './graph/vocabulary.ts';
import { graph } from './process/graph.ts';

async function* all<Item>(kind: NodeKind, toItem: (node: GraphNode) => Item): AsyncGenerator<Item[]> {
  // An index that is turned off has taken nothing over from the stores.
  if (graph.status().state === 'off') return;
  for await (const nodes of graph.all(kind)) yield nodes.map(toItem);
}

const timeOf = ({ ts }: GraphNode) => new Date(ts).toISOString();

export const archive: NonNullable<(typeof archiveForExport)['current']> = {
  dictations: () =>
    all('dictation', (node) => ({
      id: node.id.slice(dictationNodeId('').length),
      at: timeOf(node),
      text: asString(node.body.text),
      heard: asString(node.body.raw),
      words: asNumber(node.body.words),
      app: asString(node.body.app),
    })),
  requests: () =>
    all('run', (node) => ({
      id: node.id.slice(runNodeId('').length),
      at: timeOf(node),
      request: asString(node.body.request),
    })),
};
