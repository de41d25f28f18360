// The personal index, as the rest of the program reaches it. Whatever is asked of it gives null while it is off, broken
// or too slow, and waits while it is starting.
import { MINUTE_MS, SECOND_MS, within } from '../../../../shared/basics/time.ts';
import type { GraphBatch, GraphNode, NodeKind } from '../graph/vocabulary.ts';
import type { ChainOptions } from '../retrieval/chain.ts';
import type { RetrievalPack, RetrievalRequest } from '../retrieval/records.ts';
import type { TimelineQuery } from '../retrieval/timeline.ts';
import type { Stretch } from '../store/lookups.ts';
import type { MetaKey } from '../store/graph-service.ts';
import type { IngestCursor, IngestResult, MirrorRequest } from '../store/ingest.ts';
import type { GraphStats } from '../store/upkeep.ts';
import { ArchivedDictations } from './archived.ts';
import { IndexProcess, type GraphStatus } from './index-process.ts';
import { IngestQueue } from './ingest-queue.ts';

/** An answer waits for this. */
const RETRIEVE_MS = 10 * SECOND_MS;
const LARGE_CHANGE_MS = MINUTE_MS;
const UPKEEP_MS = 10 * MINUTE_MS;

const index = new IndexProcess();
const archived = new ArchivedDictations();
const queue = new IngestQueue(sendBatch);

async function sendBatch(batch: GraphBatch, cursor?: IngestCursor): Promise<IngestResult | null> {
  const result = await index.ask('ingest', { batch, ...(cursor && { cursor }) });
  if (result) archived.confirm(result.stored);
  else archived.release((batch.nodes ?? []).map(({ id }) => id));
  return result;
}

export const graph = {
  ready: (): boolean => index.status.state === 'ready',
  status: (): GraphStatus => index.status,
  whenReady: (): Promise<boolean> => index.whenReady(),

  /** Joined with the other changes of the moment. */
  async ingest(batch: GraphBatch): Promise<IngestResult | null> {
    const { state } = index.status;
    if (state === 'off' || state === 'failed' || !batch.nodes?.length) return null;
    return queue.add(batch);
  },
  ingestNow: sendBatch,
  flush: (): Promise<void> => queue.flush(),
  mirror: (request: MirrorRequest) => index.ask('mirror', request, LARGE_CHANGE_MS),
  delete: (ids: string[]) => index.ask('delete', ids),
  deleteKinds: (kinds: NodeKind[]) => index.ask('deleteKinds', kinds, LARGE_CHANGE_MS),
  deleteAll() {
    archived.clear();
    return index.ask('deleteAll', undefined, LARGE_CHANGE_MS);
  },

  retrieve: (request: RetrievalRequest): Promise<RetrievalPack | null> =>
    index.ask('retrieve', request, RETRIEVE_MS),
  // For pages that list what happened, or how one thing led to another. There are none yet.
  timeline: (query: TimelineQuery) => index.ask('timeline', query),
  chain: (ref: string, options?: ChainOptions) => index.ask('chain', { ref, ...(options && { options }) }),
  /** The node that a citation means. */
  resolve: (ref: string): Promise<GraphNode | null> => index.ask('resolve', ref),
  get: (ids: string[]): Promise<GraphNode[] | null> => index.ask('get', ids),
  /** Those that are there. A dictation among them may leave the history. */
  async has(ids: string[]): Promise<string[] | null> {
    const found = await index.ask('has', ids);
    if (found) archived.confirm(found);
    return found;
  },
  /** Every node of a kind, newest day first and some hundreds at a time. Throws when not all of them can be read. */
  async *all(kind: NodeKind): AsyncGenerator<GraphNode[]> {
    let stretch: Stretch | null = { nodes: [], last: null };
    do {
      stretch = await index.ask('stretch', { kind, after: stretch.last });
      if (!stretch) throw new Error('the personal index did not answer');
      yield stretch.nodes;
    } while (stretch.last);
  },
  revs: (src: string, kind: NodeKind) => index.ask('revs', { src, kind }),

  async stats(): Promise<GraphStats | null> {
    const stats = await index.ask('stats', undefined);
    if (stats) index.noteStats(stats);
    return stats;
  },
  setMeta: (key: MetaKey, value: string | null) => index.ask('setMeta', { key, value }),
  backup: () => index.ask('backup', undefined, UPKEEP_MS),
  checkIntegrity: () => index.ask('checkIntegrity', undefined, UPKEEP_MS),

  /** Whether a dictation may leave the history. */
  isArchived: (id: string): boolean => archived.has(id),
  /** Those of the dictations that still have to be handed in, which they now are. */
  markArchiving: (ids: string[]): string[] => archived.markArchiving(ids),
};

export function startGraph(): Promise<boolean> {
  return index.start();
}

/** The program's quit gives 1.5 s, in which what is queued is stored and the file is closed. */
const FLUSH_AT_QUIT_MS = 500;
const CLOSE_MS = 900;

export async function stopGraph(): Promise<void> {
  if (graph.ready()) await within(FLUSH_AT_QUIT_MS, queue.flush(), undefined);
  await index.stop(CLOSE_MS);
}
