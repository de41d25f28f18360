// Wake models that the real runtime loads, and that take any sound for the phrase. Whether somebody is speaking is
// still decided by the real voice-activity model.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { MODEL_FILES } from '../../../src/main/speech/wake/model-files.ts';
import { FLOAT, onnxModel } from './onnx.ts';

const MODELS = {
  [MODEL_FILES.mel]: onnxModel({ operation: 'Sign', input: ['audio', FLOAT], output: 'mel' }),
  [MODEL_FILES.emb]: onnxModel({ operation: 'Identity', input: ['mel', FLOAT], output: 'embeddings' }),
  [MODEL_FILES.head]: onnxModel({ operation: 'ReduceMax', input: ['embeddings', FLOAT], output: 'score' }),
};

/** Answers their folder, which `DORVANE_WAKE_MODELS` has to name. */
export function installToyWakeModels(parent: string): string {
  const folder = join(parent, 'wake');
  mkdirSync(folder, { recursive: true });
  for (const [file, model] of Object.entries(MODELS)) writeFileSync(join(folder, file), model);
  return folder;
}
