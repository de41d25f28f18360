// Runs the two voice models away from the main process. Sound is analysed strictly in the order in which it comes.
import os from 'node:os';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { MeetChannel } from '../../../../shared/meetings/segments.ts';
import { serveWorker } from '../../../core/workers/serve.ts';
import { DiarizeEngine, type ModelPaths } from './analysis/engine.ts';

/** The runtime reads them as it loads. */
for (const variable of ['OMP_NUM_THREADS', 'ORT_INTRA_OP_NUM_THREADS'])
  process.env[variable] = String(clamp(Math.floor(os.cpus().length / 2), 1, 2));

export interface RecordedPiece {
  channel: MeetChannel;
  /** On the meeting's clock. */
  offsetMs: number;
  /** Mono, at 16 kHz. */
  pcm: Float32Array;
}

const inTurn = oneAtATime();
let engine: DiarizeEngine | undefined;
let loading: Promise<DiarizeEngine> | undefined;

async function loadEngine(paths: ModelPaths): Promise<DiarizeEngine> {
  return DiarizeEngine.load(await import('onnxruntime-node'), paths);
}

/** Runs the work in its turn, and adds the time that it took. */
function timed<Answer>(work: (loaded: DiarizeEngine) => Promise<Answer>): Promise<Answer & { ms: number }> {
  return inTurn(async () => {
    const startedAt = Date.now();
    if (!engine) throw new Error('the diariser was asked to work before its models loaded');
    return { ...(await work(engine)), ms: Date.now() - startedAt };
  });
}

const api = {
  /** Goes ahead of everything that waits. Answers how long it took. */
  async load(paths: ModelPaths): Promise<number> {
    const startedAt = Date.now();
    loading ??= loadEngine(paths);
    try {
      engine = await loading;
    } catch (error) {
      loading = undefined;
      throw error;
    }
    return Date.now() - startedAt;
  },
  analyse: ({ channel, offsetMs, pcm }: RecordedPiece) =>
    timed(async (loaded) => ({ windows: await loaded.analyse(pcm, offsetMs, channel) })),
  enrol: (pcm: Float32Array) => timed((loaded) => loaded.enrolmentPrints(pcm)),
};

export type DiariserApi = typeof api;

serveWorker(api);
