// Where the wake word's models lie.
import { existsSync } from 'node:fs';
import { basename, join } from 'node:path';
import { platform } from '../../../platform/current.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import type { ModelPaths } from './detector/messages.ts';

export const MODEL_FILES = {
  mel: 'logmel.onnx',
  emb: 'embedder.onnx',
  head: 'head.onnx',
  vad: 'silero_vad.onnx',
};

export function modelPaths(): ModelPaths {
  const shipped = join(platform().app.paths.root, 'resources/wake');
  // For tests, which have models of their own for all but the voice activity.
  const folder = process.env.DORVANE_WAKE_MODELS ?? shipped;
  const find = (file: string, own = join(folder, file)) =>
    [own, dataPath('wake', file)].find(existsSync) ?? own;
  const { mel, emb, head, vad } = MODEL_FILES;
  return { mel: find(mel), emb: find(emb), head: find(head), vad: find(vad, join(shipped, vad)) };
}

export function modelsPresent(): { ok: boolean; missing: string[] } {
  const missing = Object.values(modelPaths())
    .filter((path) => !existsSync(path))
    .map((path) => basename(path));
  return { ok: missing.length === 0, missing };
}
