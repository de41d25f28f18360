// The model that says whether a moment of sound holds a voice, on the ONNX Runtime.
import { InferenceSession, Tensor } from 'onnxruntime-node';
import { VOICE_WINDOW_SAMPLES } from './window.ts';

const SAMPLE_RATE = 16_000n;
const STATE_SHAPE = [2, 1, 64];
const STATE_SIZE = 128;

/** Small models gain nothing from threads that spin while they wait. */
export const SMALL_MODEL = {
  executionProviders: ['cpu'],
  intraOpNumThreads: 1,
  logSeverityLevel: 3,
} as const;

export function floatsOf(outputs: InferenceSession.ReturnType, name: string): Float32Array {
  const data = outputs[name]?.data;
  if (!(data instanceof Float32Array)) throw new Error(`a sound model has no output "${name}"`);
  return data;
}

export interface VoiceModel {
  /** How likely a voice is in one window. The model remembers what it has heard. */
  probability(window: Float32Array): Promise<number>;
  reset(): void;
}

export async function loadVoiceModel(path: string): Promise<VoiceModel> {
  const session = await InferenceSession.create(path, SMALL_MODEL);
  const sr = new Tensor(BigInt64Array.of(SAMPLE_RATE), []);
  const silence = (): Record<'h' | 'c', Float32Array> => ({
    h: new Float32Array(STATE_SIZE),
    c: new Float32Array(STATE_SIZE),
  });
  let memory = silence();
  return {
    async probability(window) {
      const outputs = await session.run({
        input: new Tensor(window, [1, VOICE_WINDOW_SAMPLES]),
        sr,
        h: new Tensor(memory.h, STATE_SHAPE),
        c: new Tensor(memory.c, STATE_SHAPE),
      });
      memory = { h: floatsOf(outputs, 'hn'), c: floatsOf(outputs, 'cn') };
      return floatsOf(outputs, 'output')[0] ?? 0;
    },
    reset() {
      memory = silence();
    },
  };
}
