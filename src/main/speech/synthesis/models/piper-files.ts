// The Piper voices, one for each language that has one, fetched when they are first needed.
import fs from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { asRecord, parseJson } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { type Said, said } from '../../../../shared/language/said.ts';
import { type PiperVoice, voicesFor } from '../../../../shared/speech/voices.ts';
import { logger } from '../../../core/log/logger.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { sizeOf, textOf } from '../../../core/store/file-facts.ts';
import type { PiperFiles } from '../worker/protocol.ts';
import { diacritiserOnDisk, fetchDiacritiser } from './diacritiser.ts';
import { downloadVoiceFile } from './download.ts';
import { leastBytes, voicePath } from './voice-cache.ts';
import { reportVoiceProgress } from './voice-progress.ts';

const log = logger('voice');

const CONFIG_BYTES = 65_536;

const underway = new Map<string, Promise<void>>();
let lifetime = new AbortController();

function filesOf({ id }: PiperVoice): PiperFiles {
  const model = voicePath('piper', id, `${id}.onnx`);
  return { model, config: `${model}.json` };
}

function piperUrls({ id, path: folder }: PiperVoice): { model: string; config: string } {
  const model = `${outsideAddress('modelHub')}/rhasspy/piper-voices/resolve/main/${folder}/${id}.onnx`;
  return { model, config: `${model}.json` };
}

function voiceOnDisk(voice: PiperVoice): boolean {
  const { model, config } = filesOf(voice);
  return (
    sizeOf(model) >= leastBytes.piper &&
    Object.keys(asRecord(asRecord(parseJson(textOf(config))).phoneme_id_map)).length > 0
  );
}

function fetchDiacritiserAside(): Promise<void> {
  return fetchDiacritiser(lifetime.signal).catch((error: unknown) =>
    log.warn(`could not fetch the Arabic pronunciation model: ${errorMessage(error)}`),
  );
}

/** Without waiting. The model for vowel marks is among them only once it is on disk. */
export function piperReady(code: string): PiperFiles | null {
  const { piper, diacritise } = voicesFor(code) ?? {};
  if (!piper || !voiceOnDisk(piper)) return null;
  const diacritiser = diacritise ? diacritiserOnDisk() : undefined;
  if (diacritise && !diacritiser) void fetchDiacritiserAside();
  return { ...filesOf(piper), ...(diacritiser && { diacritiser }) };
}

async function download(voice: PiperVoice, language: Said, signal: AbortSignal): Promise<void> {
  const startedAt = Date.now();
  const urls = piperUrls(voice);
  const { model, config } = filesOf(voice);
  reportVoiceProgress(said('Downloading the {language} voice…', { language }));
  try {
    await downloadVoiceFile({ url: urls.config, file: config, language, approxBytes: CONFIG_BYTES }, signal);
    await downloadVoiceFile(
      {
        url: urls.model,
        file: model,
        language,
        approxBytes: voice.approxBytes,
        leastBytes: leastBytes.piper,
      },
      signal,
    );
    if (!voiceOnDisk(voice))
      throw new SaidError(said('the {language} voice that was downloaded is not one', { language }));
  } catch (error) {
    await removeFolder(path.dirname(model)).catch(() => {});
    throw error;
  }
  log.info(`fetched the ${language.text} voice in ${Math.round((Date.now() - startedAt) / SECOND_MS)}s`);
}

/** Downloads the voice when it is not on disk. Null for a language without one. */
export async function piperFilesFor(code: string): Promise<PiperFiles | null> {
  const { piper, label = '', diacritise } = voicesFor(code) ?? {};
  if (!piper) return null;
  const language = said(label);
  const marks = diacritise ? fetchDiacritiserAside() : undefined;
  if (!voiceOnDisk(piper)) {
    const joined =
      underway.get(piper.id) ??
      download(piper, language, lifetime.signal).finally(() => underway.delete(piper.id));
    underway.set(piper.id, joined);
    await joined;
    await marks;
    reportVoiceProgress(said('{language} voice ready.', { language }));
  }
  return piperReady(code);
}

/** Waits for the model for vowel marks too, but does without it when it cannot be had. */
export async function piperFilesComplete(code: string): Promise<PiperFiles | null> {
  const files = piperReady(code) ?? (await piperFilesFor(code));
  if (!files || files.diacritiser || !voicesFor(code)?.diacritise) return files;
  await fetchDiacritiserAside();
  return piperReady(code);
}

function removeFolder(folder: string): Promise<void> {
  return fs.rm(folder, { recursive: true, force: true, maxRetries: 3, retryDelay: 150 });
}

/** It is downloaded again when something in its language is to be read aloud. */
export async function removeVoice(code: string): Promise<void> {
  const { piper, diacritise } = voicesFor(code) ?? {};
  if (!piper) return;
  await removeFolder(path.dirname(filesOf(piper).model));
  if (diacritise) await removeFolder(voicePath('tashkeel'));
}

/** A voice that is half downloaded is left out. */
export async function stopVoiceDownloads(): Promise<void> {
  lifetime.abort();
  lifetime = new AbortController();
  await Promise.allSettled(underway.values());
}
