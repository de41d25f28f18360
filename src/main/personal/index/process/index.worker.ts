// Holds the index's database, so that no search and no sealing ever waits in the main process. It answers one request
// at a time, and rebuilds the search rows in small steps between them.
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import { serveWorker } from '../../../core/workers/serve.ts';
import type { GraphBatch, NodeKind } from '../graph/vocabulary.ts';
import { chain, type ChainOptions } from '../retrieval/chain.ts';
import type { RetrievalRequest } from '../retrieval/records.ts';
import { retrieve } from '../retrieval/retrieve.ts';
import { timeline, type TimelineQuery } from '../retrieval/timeline.ts';
import { reviveKeys, type IndexKeys } from '../seal/keys.ts';
import { GraphService, type MetaKey } from '../store/graph-service.ts';
import {
  deleteKinds,
  deleteNodes,
  ingest,
  mirror,
  type IngestCursor,
  type MirrorRequest,
} from '../store/ingest.ts';
import { get, has, type NodePlace, resolve, revs, stretchOf } from '../store/lookups.ts';
import { requireSearchTables } from '../store/sqlite.ts';
import { backup, checkIntegrity, deleteAll, rebuildStep, stats, type GraphStats } from '../store/upkeep.ts';

/** What the worker says unasked. */
export type GraphNotice = { event: 'log'; line: string } | { event: 'rebuilt' };

const REBUILD_PAUSE_MS = 5;

let service: GraphService | null = null;
let rebuildTimer: Timer | undefined;

function scheduleRebuild(): void {
  if (service?.needsRebuild) rebuildTimer ??= setTimeout(rebuild, REBUILD_PAUSE_MS);
}

/** After a failure it goes on with the next request. */
function rebuild(): void {
  rebuildTimer = undefined;
  try {
    if (service && rebuildStep(service)) tell({ event: 'rebuilt' });
    else scheduleRebuild();
  } catch (error) {
    log(`the index rebuild stopped: ${errorMessage(error)}`);
  }
}

/** An operation on the open index. */
function served<Input, Result>(run: (index: GraphService, input: Input) => Result): (input: Input) => Result {
  return (input) => {
    if (!service) throw new Error('the graph is not open');
    try {
      return run(service, input);
    } finally {
      scheduleRebuild();
    }
  };
}

/** The same for one without an answer of its own: true tells it from an index that did not answer. */
function done<Input>(run: (index: GraphService, input: Input) => void): (input: Input) => true {
  return served((index, input: Input): true => {
    run(index, input);
    return true;
  });
}

function close(): void {
  const closing = service;
  service = null;
  clearTimeout(rebuildTimer);
  bestEffort(() => closing?.close());
}

const api = {
  open({ dir, keys }: { dir: string; keys: IndexKeys }): GraphStats {
    const whole = reviveKeys(keys);
    if (!whole) throw new Error('the keys did not arrive whole');
    requireSearchTables();
    service = new GraphService({ dir, keys: whole, log });
    scheduleRebuild();
    return stats(service);
  },
  close,

  ingest: served((index, { batch, cursor }: { batch: GraphBatch; cursor?: IngestCursor }) =>
    ingest(index, batch, cursor),
  ),
  mirror: served((index, request: MirrorRequest) => mirror(index, request)),
  delete: served((index, ids: string[]) => deleteNodes(index, ids)),
  deleteKinds: served((index, kinds: NodeKind[]) => deleteKinds(index, kinds)),
  deleteAll: done((index) => deleteAll(index)),

  retrieve: served((index, request: RetrievalRequest) => retrieve(index, request)),
  timeline: served((index, query: TimelineQuery) => timeline(index, query)),
  chain: served((index, { ref, options }: { ref: string; options?: ChainOptions }) =>
    chain(index, ref, options),
  ),
  resolve: served((index, ref: string) => resolve(index, ref)),
  get: served((index, ids: string[]) => get(index, ids)),
  has: served((index, ids: string[]) => has(index, ids)),
  stretch: served((index, { kind, after }: { kind: NodeKind; after: NodePlace | null }) =>
    stretchOf(index, kind, after),
  ),
  revs: served((index, { src, kind }: { src: string; kind: NodeKind }) => revs(index, src, kind)),

  setMeta: done((index, { key, value }: { key: MetaKey; value: string | null }) => index.setMeta(key, value)),

  stats: served((index) => stats(index)),
  backup: served((index) => backup(index)),
  checkIntegrity: served((index) => checkIntegrity(index)),
};

export type GraphApi = typeof api;

const tell = serveWorker<GraphApi, GraphNotice>(api);
const log = (line: string) => tell({ event: 'log', line });

process.on('exit', close);
