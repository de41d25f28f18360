// What passes between the wake service and its worker. Hops are a stream, so nothing here is a request with a reply.
import type { WakeOptions } from '../../../../shared/wake/wake.ts';

export type ModelPaths = Record<'mel' | 'emb' | 'head' | 'vad', string>;

export type ToWakeWorker =
  | { type: 'models'; paths: ModelPaths }
  | { type: 'opts'; opts: WakeOptions }
  /** A `live` hop is worth nothing once it is old, and may be dropped. */
  | { type: 'hop'; hop: Float32Array; live: boolean };

export interface ScoreMessage {
  type: 'score';
  score: number;
  speech: boolean;
  fired: boolean;
  level: number;
  /** How many hops were waiting, and how many of them were thrown away. */
  backlog: number;
  dropped: number;
}

export type FromWakeWorker = { type: 'ready' } | { type: 'error'; message: string } | ScoreMessage;
