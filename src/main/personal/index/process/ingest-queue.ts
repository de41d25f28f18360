// Joins the batches of a moment into one, so that a burst of changes is one transaction.
import { sum } from '../../../../shared/basics/numbers.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import type { GraphBatch } from '../graph/vocabulary.ts';
import type { IngestResult } from '../store/ingest.ts';

const FLUSH_MS = 150;
const FLUSH_NODES = 400;

type Send = (batch: GraphBatch) => Promise<IngestResult | null>;

export function joinBatches(batches: readonly GraphBatch[]): GraphBatch {
  return {
    nodes: batches.flatMap(({ nodes = [] }) => nodes),
    edges: batches.flatMap(({ edges = [] }) => edges),
    entityKeys: batches.flatMap(({ entityKeys = [] }) => entityKeys),
    whole: batches.flatMap(({ whole = [] }) => whole),
  };
}

export class IngestQueue {
  readonly #send: Send;
  #batches: GraphBatch[] = [];
  #sent = Promise.withResolvers<IngestResult | null>();
  #timer: Timer | undefined;

  constructor(send: Send) {
    this.#send = send;
  }

  /** Every batch of the moment has the same result. */
  add(batch: GraphBatch): Promise<IngestResult | null> {
    this.#batches.push(batch);
    const { promise } = this.#sent;
    if (sum(this.#batches.map(({ nodes = [] }) => nodes.length)) >= FLUSH_NODES) void this.flush();
    else this.#timer ??= setTimeout(() => void this.flush(), FLUSH_MS);
    return promise;
  }

  async flush(): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    if (this.#batches.length === 0) return;
    const batch = joinBatches(this.#batches);
    const { resolve } = this.#sent;
    this.#batches = [];
    this.#sent = Promise.withResolvers();
    resolve(await this.#send(batch));
  }
}
