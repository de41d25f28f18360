// Piper on the ONNX Runtime: one voice a model.
import { readFile } from 'node:fs/promises';
import { InferenceSession, Tensor } from 'onnxruntime-node';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asList, asNumber, asRecord, isFiniteNumber, parseJson } from '../../../../shared/basics/records.ts';
import { concatFloat32 } from '../../../../shared/basics/typed-arrays.ts';
import { speechPieces } from '../text/speech-pieces.ts';
import { diacritise } from './diacritise.ts';
import { cutAtMarks } from './phonemes.ts';
import { pronounce } from './pronounce.ts';
import type { PiperFiles, SpeakRequest } from './protocol.ts';

const USUAL_RATE = 22_050;
const GAP_SECONDS = 0.18;
const NO_SOUNDS_LENGTH = 3;
const SENTENCE_MARKS = '.!?…';

interface PiperVoice {
  session: InferenceSession;
  rate: number;
  scales: { noise: number; length: number; width: number };
  ids: ReadonlyMap<string, readonly number[]>;
  /** Its letters are its phonemes. */
  takesLetters: boolean;
}

const voices = new Map<string, Promise<PiperVoice>>();

async function openVoice({ model, config }: PiperFiles, threads: number): Promise<PiperVoice> {
  const read = asRecord(parseJson(await readFile(config, 'utf8')));
  const inference = asRecord(read.inference);
  return {
    session: await InferenceSession.create(model, {
      executionProviders: ['cpu'],
      intraOpNumThreads: threads,
      logSeverityLevel: 3,
    }),
    rate: asNumber(asRecord(read.audio).sample_rate, USUAL_RATE),
    scales: {
      noise: asNumber(inference.noise_scale, 0.667),
      length: asNumber(inference.length_scale, 1),
      width: asNumber(inference.noise_w, 0.8),
    },
    ids: new Map(
      Object.entries(asRecord(read.phoneme_id_map)).map(([symbol, ids]) => [
        symbol,
        asList(ids).filter(isFiniteNumber),
      ]),
    ),
    takesLetters: read.phoneme_type === 'text',
  };
}

function voiceAt(files: PiperFiles, threads: number): Promise<PiperVoice> {
  const open = voices.get(files.model) ?? openVoice(files, threads);
  voices.set(files.model, open);
  open.catch(() => voices.delete(files.model));
  return open;
}

/** Whole sentences: the model takes the end of its input for the end of one. */
async function sentencesOf(text: string, language: string, takesLetters: boolean): Promise<string[]> {
  if (takesLetters) {
    return speechPieces(text.toLowerCase(), 1).filter((sentence) => cutAtMarks(sentence)[0]?.words.trim());
  }
  const sentences = [''];
  for (const { phonemes, mark } of await pronounce(text, language)) {
    const last = sentences.length - 1;
    sentences[last] = `${sentences[last]} ${phonemes}${mark}`.trim();
    if (mark && SENTENCE_MARKS.includes(mark)) sentences.push('');
  }
  return sentences.filter(Boolean);
}

/** The ids of a sentence with a pad after each, and the signs that the voice does not know. */
export function idsOf(sentence: string, ids: PiperVoice['ids']): { sequence: number[]; unknown: number } {
  const pad = ids.get('_')?.[0] ?? 0;
  const sequence = [...(ids.get('^') ?? []), pad];
  let unknown = 0;
  // The maps know an accented letter as the letter and its accent.
  for (const symbol of sentence.normalize('NFD')) {
    const known = ids.get(symbol);
    if (known) sequence.push(...known, pad);
    else unknown++;
  }
  return { sequence: [...sequence, ...(ids.get('$') ?? [])], unknown };
}

const int64 = (values: readonly number[]) => BigInt64Array.from(values, BigInt);

async function synthesise(
  voice: PiperVoice,
  sequence: readonly number[],
  speed: number,
): Promise<Float32Array> {
  const { session, scales } = voice;
  const all: Record<string, Tensor> = {
    input: new Tensor('int64', int64(sequence), [1, sequence.length]),
    input_lengths: new Tensor('int64', int64([sequence.length]), [1]),
    scales: new Tensor(
      'float32',
      Float32Array.of(scales.noise, scales.length / clamp(speed || 1, 0.5, 3), scales.width),
      [3],
    ),
    // Some voices have several speakers.
    sid: new Tensor('int64', int64([0]), [1]),
  };
  const wanted = Object.entries(all).filter(([name]) => session.inputNames.includes(name));
  const output = (await session.run(Object.fromEntries(wanted)))[session.outputNames[0] ?? ''];
  return output?.data instanceof Float32Array ? output.data : new Float32Array();
}

export async function speakPiper(
  { text, language, speed }: SpeakRequest,
  files: PiperFiles,
  threads: number,
  warn: (warning: string) => void,
): Promise<{ samples: Float32Array; rate: number }> {
  const voice = await voiceAt(files, threads);
  const vowelled = files.diacritiser ? await diacritise(text, files.diacritiser, warn) : text;
  const parts: Float32Array[] = [];
  let unknownSigns = 0;
  for (const sentence of await sentencesOf(vowelled, language, voice.takesLetters)) {
    const { sequence, unknown } = idsOf(sentence, voice.ids);
    unknownSigns += unknown;
    if (sequence.length >= NO_SOUNDS_LENGTH) parts.push(await synthesise(voice, sequence, speed));
  }
  if (unknownSigns > 0) warn(`${unknownSigns} phoneme(s) were not in this voice's map`);
  const samples = concatFloat32(parts, Math.round(voice.rate * GAP_SECONDS));
  if (samples.length === 0) throw new Error('the voice produced no audio');
  return { samples, rate: voice.rate };
}
