// Voices that are pulsing tones, and toy models that the real runtime loads and that tell them apart.
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, vi } from 'vitest';
import { dataPath } from '../../../src/main/core/store/data-folder.ts';
import { sha256Hex } from '../../../src/main/core/store/digest.ts';
import { DIARIZE_MODELS } from '../../../src/main/personal/meetings/voices/host/models.ts';
import { type LoopbackServer, serveOnLoopback } from '../local-api/loopback-server.ts';
import { FLOAT, onnxGraph } from '../speech/onnx.ts';

const RATE = 16_000;
const PULSES_PER_SEC = 3;
/** Noise, heard between the pulses of a tone. */
const BREATH = 0.02;
/** Noise between turns. Without any, the edges of a turn would stand out more than its voice. */
const ROOM = 0.005;
/** How loud a frame must be for somebody to talk in it. */
const LOUD = 0.006;

/** One speaker talks wherever it is loud. */
const segmentation = onnxGraph({
  input: ['samples', FLOAT],
  operations: [
    { type: 'Abs', inputs: ['samples'], output: 'loudness' },
    {
      type: 'AveragePool',
      inputs: ['loudness'],
      output: 'frames',
      attributes: { kernel_shape: [990], strides: [270] },
    },
    { type: 'Transpose', inputs: ['frames'], output: 'column', attributes: { perm: [0, 2, 1] } },
    { type: 'Mul', inputs: ['column', 'weights'], output: 'weighted' },
    { type: 'Add', inputs: ['weighted', 'offsets'], output: 'scores' },
  ],
  tables: { weights: [[0, 1, 0, 0, 0, 0, 0]], offsets: [[LOUD, 0, -1, -1, -1, -1, -1]] },
});

/** A voice is how much each part of the spectrum varies. */
const embedding = onnxGraph({
  input: ['features', FLOAT],
  operations: [
    { type: 'Mul', inputs: ['features', 'features'], output: 'squares' },
    { type: 'ReduceMean', inputs: ['squares'], output: 'voice', attributes: { axes: [1], keepdims: 0 } },
  ],
});

const MODELS = { segmentation, embedding };

export interface VoiceModelHub {
  /** The files that were asked for. */
  requests: string[];
  /** Sends this in place of the model, or only part of it. */
  instead?: (model: Buffer) => { body: Buffer; length?: number };
}

/** A hub that serves the toys under the names of the pinned models, whose sizes and hashes are theirs meanwhile. */
export function useToyVoiceModels(): () => VoiceModelHub {
  let hub: VoiceModelHub;
  let server: LoopbackServer;
  beforeEach(async () => {
    hub = { requests: [] };
    server = await serveOnLoopback(({ url = '' }, response) => {
      hub.requests.push(url);
      const model = DIARIZE_MODELS.find(
        ({ repo, revision, file }) => url === `/${repo}/resolve/${revision}/${file}`,
      );
      if (!model) return response.writeHead(404).end();
      const { body, length = body.length } = hub.instead?.(MODELS[model.role]) ?? {
        body: MODELS[model.role],
      };
      response.writeHead(200, { 'content-length': length });
      return length === body.length ? response.end(body) : response.write(body, () => response.destroy());
    });
    vi.stubEnv('DORVANE_ADDRESS_MODEL_HUB', server.origin);
    for (const model of DIARIZE_MODELS) {
      vi.spyOn(model, 'bytes', 'get').mockReturnValue(MODELS[model.role].length);
      vi.spyOn(model, 'sha256', 'get').mockReturnValue(sha256Hex(MODELS[model.role]));
    }
  });
  afterEach(() => server.close());
  return () => hub;
}

/** As if they had been fetched before. */
export function installToyVoiceModels(): void {
  for (const { role, repo, file } of DIARIZE_MODELS) {
    const target = dataPath('local-models', repo, file);
    mkdirSync(path.dirname(target), { recursive: true });
    writeFileSync(target, MODELS[role]);
  }
}

export interface Talk {
  speaker: string;
  start: number;
  end: number;
}

function noise(): () => number {
  let seed = 7;
  return () => (seed = (seed * 48_271) % 2_147_483_647) / 2 ** 30 - 1;
}

/** `hertz` is the voice of each speaker. */
export function conversation(turns: readonly Talk[], hertz: Record<string, number>): Float32Array {
  const breath = noise();
  const length = (Math.max(...turns.map(({ end }) => end)) * RATE) / 1000;
  const sound = Float32Array.from({ length }, () => ROOM * breath());
  for (const { speaker, start, end } of turns) {
    for (let at = (start * RATE) / 1000; at < (end * RATE) / 1000; at++) {
      const turn = (2 * Math.PI * at) / RATE;
      const pulse = 0.5 + 0.5 * Math.sin(PULSES_PER_SEC * turn);
      sound[at] = BREATH * breath() + 0.3 * pulse * Math.sin(hertz[speaker]! * turn);
    }
  }
  return sound;
}
