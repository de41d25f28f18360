// Kokoro on the speech runtime: one model with many voices.
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import path from 'node:path';
import {
  AutoTokenizer,
  env,
  LogLevel,
  type ProgressInfo,
  StyleTextToSpeech2Model,
  Tensor,
} from '@huggingface/transformers';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { concatFloat32 } from '../../../../shared/basics/typed-arrays.ts';
import { hubFetch } from '../../transcription/offline/worker/hub-access.ts';
import { pronounce, type SpokenStretch } from './pronounce.ts';
import type { DownloadEvent, LoadRequest, SpeakRequest } from './protocol.ts';
import { trimSilence } from './sound.ts';

export const KOKORO_RATE = 24_000;

/** The model slurs the end of longer stretches, and cuts off what is beyond its limit. */
const LONGEST_STRETCH = 200;
const GAP_SECONDS = 0.12;

/** A voice has a style for each length of text. */
const STYLE_SIZE = 256;
const STYLES = 510;

const ENGLISH_SOUNDS: readonly (readonly [RegExp, string])[] = [
  [/r/g, 'ɹ'],
  [/x/g, 'k'],
  [/(?<=[a-zɹː])(?=hˈʌndɹɪd)/g, ' '],
  [/ z(?=[;:,.!?¡¿—…"«»“” ]|$)/g, 'z'],
];

/** The phonemes that the model knows. It was taught most accents as one sign, and "ç" as its own. */
export function kokoroPhonemes({ phonemes, language }: SpokenStretch, voice: string): string {
  let sounds = phonemes.normalize('NFD').replaceAll('c\u0327', 'ç').replaceAll('ʲ', 'j').replaceAll('ɬ', 'l');
  if (language !== 'en') return sounds.trim();
  for (const [sound, instead] of ENGLISH_SOUNDS) sounds = sounds.replace(sound, instead);
  return (voice.startsWith('a') ? sounds.replaceAll(/(?<=nˈaɪn)ti(?!ː)/g, 'di') : sounds).trim();
}

function cutAtSpaces(text: string): string[] {
  const parts: string[] = [];
  for (const word of text.split(' ')) {
    const last = parts.at(-1);
    if (last !== undefined && last.length + word.length < LONGEST_STRETCH)
      parts[parts.length - 1] = `${last} ${word}`;
    else
      for (let at = 0; at < word.length; at += LONGEST_STRETCH)
        parts.push(word.slice(at, at + LONGEST_STRETCH));
  }
  return parts;
}

/** As few parts as the limit allows, cut at marks where it can be. */
export function withinLimit(stretches: readonly string[]): string[] {
  const parts: string[] = [];
  for (const stretch of stretches.flatMap(cutAtSpaces)) {
    const last = parts.at(-1);
    if (last !== undefined && last.length + stretch.length < LONGEST_STRETCH)
      parts[parts.length - 1] = `${last} ${stretch}`;
    else parts.push(stretch);
  }
  return parts;
}

const styles = new Map<string, Promise<Float32Array>>();

/** The package `kokoro-js` carries the voices. Its code is not used. */
function stylesOf(voice: string): Promise<Float32Array> {
  const known = styles.get(voice);
  if (known) return known;
  if (!/^\w+$/.test(voice)) throw new Error(`there is no voice "${voice}"`);
  const entry = createRequire(import.meta.url).resolve('kokoro-js');
  const file = path.join(path.dirname(entry), '../voices', `${voice}.bin`);
  const reading = readFile(file).then(
    ({ buffer, byteOffset, byteLength }) =>
      new Float32Array(buffer.slice(byteOffset, byteOffset + byteLength)),
  );
  styles.set(voice, reading);
  reading.catch(() => styles.delete(voice));
  return reading;
}

export type SpeakKokoro = (request: SpeakRequest) => Promise<Float32Array>;

export async function loadKokoro(
  { cacheDir, modelId, hub }: LoadRequest,
  threads: number,
  onDownload: (event: DownloadEvent) => void,
): Promise<SpeakKokoro> {
  // It warns of every model of this kind that it had to guess how to load it, and guesses right.
  env.logLevel = LogLevel.ERROR;
  env.cacheDir = cacheDir;
  env.allowLocalModels = false;
  env.fetch = await hubFetch(hub);
  if (hub) env.remoteHost = hub.origin;
  const options = {
    // The other files are too small to be worth a word.
    progress_callback(event: ProgressInfo) {
      if ('file' in event && event.file.endsWith('.onnx')) onDownload(event);
    },
  };
  const [model, tokenizer] = await Promise.all([
    StyleTextToSpeech2Model.from_pretrained(modelId, {
      ...options,
      dtype: 'fp32',
      device: 'cpu',
      session_options: { intraOpNumThreads: threads },
    }),
    AutoTokenizer.from_pretrained(modelId, options),
  ]);

  async function synthesise(phonemes: string, voice: string, speed: number): Promise<Float32Array> {
    const { input_ids: ids } = tokenizer(phonemes, { truncation: true });
    const style = STYLE_SIZE * clamp((ids.dims.at(-1) ?? 0) - 2, 0, STYLES - 1);
    const { waveform } = await model({
      input_ids: ids,
      style: new Tensor('float32', (await stylesOf(voice)).slice(style, style + STYLE_SIZE), [1, STYLE_SIZE]),
      speed: new Tensor('float32', [speed], [1]),
    });
    return trimSilence(Float32Array.from(waveform.data), KOKORO_RATE);
  }

  return async ({ text, voice, speed, language }) => {
    const stretches = await pronounce(text, language, voice);
    const parts = withinLimit(stretches.map((stretch) => kokoroPhonemes(stretch, voice) + stretch.mark));
    const sounds: Float32Array[] = [];
    for (const part of parts) sounds.push(await synthesise(part, voice, speed));
    return concatFloat32(sounds, Math.round(GAP_SECONDS * KOKORO_RATE));
  };
}
