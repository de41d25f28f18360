// The wake word's four models on the ONNX Runtime.
import { InferenceSession, Tensor } from 'onnxruntime-node';
import { WAKE_SAMPLE_RATE } from '../../../../shared/wake/wake.ts';
import { EMB_DIM, MEL_FRAMES, MEL_IN, N_MELS, VAD_WINDOW, WIN_EMB, type WakeModels } from './detector.ts';
import type { ModelPaths } from './messages.ts';

/** They run all day, and are too small to gain from threads that spin while they wait. */
const SESSION_OPTIONS = { executionProviders: ['cpu'], intraOpNumThreads: 1, logSeverityLevel: 3 } as const;
const VAD_STATE_SHAPE = [2, 1, 64];
const VAD_STATE_SIZE = 128;

function floatsOf(outputs: InferenceSession.ReturnType, name: string): Float32Array {
  const data = outputs[name]?.data;
  if (!(data instanceof Float32Array)) throw new Error(`a wake model has no output "${name}"`);
  return data;
}

export async function loadWakeModels(paths: ModelPaths): Promise<WakeModels> {
  const load = (path: string) => InferenceSession.create(path, SESSION_OPTIONS);
  const [mel, emb, head, vad] = await Promise.all([
    load(paths.mel),
    load(paths.emb),
    load(paths.head),
    load(paths.vad),
  ]);
  const sr = new Tensor(BigInt64Array.of(BigInt(WAKE_SAMPLE_RATE)), []);
  const silence = (): Record<'h' | 'c', Float32Array> => ({
    h: new Float32Array(VAD_STATE_SIZE),
    c: new Float32Array(VAD_STATE_SIZE),
  });
  let memory = silence();

  return {
    mel: async (audio) => floatsOf(await mel.run({ audio: new Tensor(audio, [1, MEL_IN]) }), 'mel'),
    emb: async (frames) =>
      floatsOf(await emb.run({ mel: new Tensor(frames, [1, MEL_FRAMES, N_MELS, 1]) }), 'embeddings'),
    async head(embeddings) {
      const outputs = await head.run({ embeddings: new Tensor(embeddings, [1, WIN_EMB, EMB_DIM]) });
      return floatsOf(outputs, 'score')[0] ?? 0;
    },
    async vad(samples) {
      const outputs = await vad.run({
        input: new Tensor(samples, [1, VAD_WINDOW]),
        sr,
        h: new Tensor(memory.h, VAD_STATE_SHAPE),
        c: new Tensor(memory.c, VAD_STATE_SHAPE),
      });
      memory = { h: floatsOf(outputs, 'hn'), c: floatsOf(outputs, 'cn') };
      return floatsOf(outputs, 'output')[0] ?? 0;
    },
    resetVad() {
      memory = silence();
    },
  };
}
