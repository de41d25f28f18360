// The offline models on disk, laid out as the speech runtime's own cache so that it finds them without a network.
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { sum } from '../../../../shared/basics/numbers.ts';
import { DEFAULT_LOCAL_MODEL } from '../../../../shared/settings/defaults.ts';
import { catalogueRow, LOCAL_MODELS, type ModelFile } from '../../../../shared/transcription/local-models.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { sizeOf } from '../../../core/store/file-facts.ts';
import type { DiskFacts } from './fit.ts';

/** A file carries this ending until it is whole and verified. */
export const PARTIAL_SUFFIX = '.part';

/** What the runtime loads. It too gives a file its final name only once that is whole. */
const RUNTIME_FILES = [
  'config.json',
  'generation_config.json',
  'preprocessor_config.json',
  'tokenizer.json',
  'tokenizer_config.json',
  'onnx/encoder_model_quantized.onnx',
  'onnx/decoder_model_merged_quantized.onnx',
];

export function localModelDir(): string {
  return dataPath('local-models');
}

export function modelFilePath(id: string, file: string): string {
  return path.join(localModelDir(), id, file);
}

export function isComplete(id: string, file: ModelFile): boolean {
  return sizeOf(modelFilePath(id, file.path)) === file.bytes;
}

export function localModelDownloaded(id: string = DEFAULT_LOCAL_MODEL): boolean {
  const listed = catalogueRow(id)?.download?.files;
  return listed
    ? listed.every((file) => isComplete(id, file))
    : RUNTIME_FILES.every((file) => sizeOf(modelFilePath(id, file)) > 0);
}

export function downloadedModels(): string[] {
  return LOCAL_MODELS.map(({ id }) => id).filter((id) => localModelDownloaded(id));
}

export function localPartialBytes(id: string): number {
  const onDisk = (file: ModelFile) =>
    isComplete(id, file) ? file.bytes : sizeOf(modelFilePath(id, file.path) + PARTIAL_SUFFIX);
  return sum(catalogueRow(id)?.download?.files.map(onDisk) ?? []);
}

function freeBytes(): number {
  try {
    fs.mkdirSync(localModelDir(), { recursive: true });
    const { bavail, bsize } = fs.statfsSync(localModelDir());
    return bavail * bsize;
  } catch {
    return 0;
  }
}

export function localDiskFacts(): DiskFacts {
  return { freeBytes: freeBytes(), totalRamBytes: os.totalmem() };
}
