// Where the voice models lie, and whether the Kokoro model there can be used.
import fs from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asNumber, asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import { type Said, said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { sizeOf, textOf } from '../../../core/store/file-facts.ts';
import { writeStoredJson } from '../../../core/store/stored-json.ts';

const log = logger('tts');

export const KOKORO_MODEL = 'onnx-community/Kokoro-82M-v1.0-ONNX';

const CACHE = 'voice-cache';
/** Caches that could not be removed while they were in use. */
const ABANDONED = /^voice-cache\.(?:corrupt-.*|\d+)$/;
const RUNTIME_FILES = ['config.json', 'tokenizer.json', 'tokenizer_config.json', 'onnx/model.onnx'];

/** Tests use smaller models. */
export const leastBytes = { kokoro: 262_144_000, piper: 5_242_880 };

let generation = 0;

export const megabytes = (bytes: number) => Math.round(bytes / 1_000_000);

/** For everything but the Kokoro model, whatever its generation. */
export function voicePath(...parts: string[]): string {
  return dataPath(CACHE, ...parts);
}

export function kokoroCache(): string {
  return generation === 0 ? voicePath() : dataPath(`${CACHE}.${generation}`);
}

const kokoroFile = (name: string) => path.join(kokoroCache(), KOKORO_MODEL, name);

export const kokoroModelFile = () => kokoroFile('onnx/model.onnx');
const integrityFile = () => path.join(kokoroCache(), 'dorvane-voice.json');

export function isKokoroWhole(): boolean {
  return RUNTIME_FILES.every((name) => sizeOf(kokoroFile(name)) > 0);
}

/** What is wrong with the model on disk, if there is one. */
export function kokoroFault(): Said | undefined {
  const model = kokoroModelFile();
  if (!fs.existsSync(model)) return undefined;
  const bytes = sizeOf(model);
  if (bytes < leastBytes.kokoro) {
    return said('the downloaded voice is only {size} MB and should be at least {least} MB', {
      size: megabytes(bytes),
      least: megabytes(leastBytes.kokoro),
    });
  }
  const record = asRecord(parseJson(textOf(integrityFile())));
  const expected = asNumber(record.bytes, bytes);
  return asString(record.file) === model && expected !== bytes
    ? said('the downloaded voice is {size} MB but {expected} MB was expected', {
        size: megabytes(bytes),
        expected: megabytes(expected),
      })
    : undefined;
}

/** Remembers the size of a model that has loaded. */
export function noteKokoroWhole(): void {
  const file = kokoroModelFile();
  try {
    writeStoredJson(integrityFile(), { file, bytes: sizeOf(file) });
  } catch (error) {
    log.warn(`could not note the voice's size: ${errorMessage(error)}`);
  }
}

/** Leaves a folder to download into, if need be another one. */
export async function clearKokoroCache(): Promise<void> {
  const folder = kokoroCache();
  try {
    return await fs.promises.rm(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 150 });
  } catch (error) {
    log.warn(`the voice cache is locked: ${errorMessage(error)}`);
  }
  const aside = `${folder}.corrupt-${Date.now().toString(36)}`;
  try {
    await fs.promises.rename(folder, aside);
    log.info(`moved the unusable voice cache to ${aside}; it will be deleted on the next start`);
  } catch (error) {
    log.warn(`the voice cache cannot be moved either: ${errorMessage(error)}`);
    generation++;
    log.info(`falling back to a fresh voice cache: ${kokoroCache()}`);
  }
}

export async function sweepVoiceCaches(): Promise<void> {
  const names = await fs.promises.readdir(dataPath()).catch(() => []);
  for (const name of names.filter((each) => ABANDONED.test(each))) {
    try {
      await fs.promises.rm(dataPath(name), { recursive: true, force: true, maxRetries: 3, retryDelay: 150 });
      log.info(`reclaimed an abandoned voice cache: ${name}`);
    } catch {
      // The next start tries again.
    }
  }
}
