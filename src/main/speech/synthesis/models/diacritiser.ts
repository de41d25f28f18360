// The model that fills in Arabic vowel marks: where it lies, and fetching it.
import fs from 'node:fs/promises';
import { said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { sha256Hex } from '../../../core/store/digest.ts';
import { sizeOf } from '../../../core/store/file-facts.ts';
import { downloadVoiceFile } from './download.ts';
import { voicePath } from './voice-cache.ts';

const COMMIT = '5fb45ee6729334c56c16809607b34f8ea15f3000';

/** Of libtashkeel, under the MIT licence. */
const TASHKEEL_MODEL = {
  path: `${COMMIT}/crates/core/data/ort/model.onnx`,
  bytes: 4_788_213,
  sha256: '52c40d42ca094ff9ff07a091d0a1eafd7baa5cf2388e60a9cc89bacd8e5e955f',
};

let fetching: Promise<void> | undefined;

const modelFile = () => voicePath('tashkeel', 'model.onnx');

/** Undefined while it is not on disk. */
export function diacritiserOnDisk(): string | undefined {
  return sizeOf(modelFile()) === TASHKEEL_MODEL.bytes ? modelFile() : undefined;
}

async function download(signal: AbortSignal): Promise<void> {
  const file = modelFile();
  const { path, bytes, sha256 } = TASHKEEL_MODEL;
  const url = `${outsideAddress('tashkeelModel')}/${path}`;
  await downloadVoiceFile({ url, file, language: said('Arabic pronunciation'), approxBytes: bytes }, signal);
  if (sizeOf(file) !== bytes || sha256Hex(await fs.readFile(file)) !== sha256) {
    await fs.rm(file, { force: true });
    throw new Error('the Arabic pronunciation model did not match its checksum and was deleted');
  }
  logger('voice').info('fetched the Arabic pronunciation model');
}

export async function fetchDiacritiser(signal: AbortSignal): Promise<void> {
  if (diacritiserOnDisk()) return;
  fetching ??= download(signal).finally(() => (fetching = undefined));
  await fetching;
}
