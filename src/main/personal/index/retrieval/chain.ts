// How one thing led to another: what can be reached from a node within some days of it, in the order of time.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import { localDay, type EdgeRel, type GraphNode } from '../graph/vocabulary.ts';
import type { GraphService } from '../store/graph-service.ts';
import { get, resolve, type MeetingTitles } from '../store/lookups.ts';
import { oneLine } from './describe.ts';
import { neighbours } from './search.ts';

export interface ChainOptions {
  hops?: number;
  windowDays?: number;
}

export interface ChainStep {
  node: GraphNode;
  /** Of the link that led here; null for the start. */
  rel: EdgeRel | null;
  conf: number;
  /** How many links it is from the start. */
  depth: number;
  line: string;
}

const CHAIN_RELS: EdgeRel[] = ['promised', 'reminds', 'during', 'created', 'follows', 'part_of'];
const NEIGHBOURS_PER_NODE = 8;
const DEFAULT_HOPS = 3;
const MAX_HOPS = 4;
const DEFAULT_WINDOW_DAYS = 14;

export function chain(service: GraphService, ref: string, options: ChainOptions = {}): ChainStep[] {
  const start = resolve(service, ref);
  if (!start) return [];
  const hops = clamp(Math.round(asNumber(options.hops, DEFAULT_HOPS)), 1, MAX_HOPS);
  const windowDays = Math.max(1, asNumber(options.windowDays, DEFAULT_WINDOW_DAYS));
  const titles: MeetingTitles = new Map();
  const startDay = localDay(start.ts);
  const leadsOn = ({ kind, ts }: GraphNode) =>
    kind !== 'person' && kind !== 'context' && Math.abs(localDay(ts) - startDay) <= windowDays;

  const steps: ChainStep[] = [
    { node: start, rel: null, conf: 1, depth: 0, line: oneLine(service, start, titles) },
  ];
  const seen = new Set([start.id]);
  let frontier = [start];
  for (let depth = 1; depth <= hops && frontier.length > 0; depth++) {
    const reached: GraphNode[] = [];
    for (const { id: from } of frontier)
      for (const { id, rel, conf } of neighbours(service, from, CHAIN_RELS, NEIGHBOURS_PER_NODE)) {
        if (seen.has(id)) continue;
        seen.add(id);
        const [node] = get(service, [id]);
        if (!node || !leadsOn(node)) continue;
        steps.push({ node, rel, conf, depth, line: oneLine(service, node, titles) });
        reached.push(node);
      }
    frontier = reached;
  }
  return steps.toSorted((first, second) => first.node.ts - second.node.ts);
}
