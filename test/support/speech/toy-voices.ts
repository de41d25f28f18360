// Voices of a few kilobytes that the real runtimes take for Kokoro and Piper: each phoneme is a hundredth of a second of
// one steady level. They are served by a hub on loopback, or put where the program looks for them.
import fs from 'node:fs';
import path from 'node:path';
import { voicesFor } from '../../../src/shared/speech/voices.ts';
import { INT64, onnxModel } from './onnx.ts';

const KOKORO = 'onnx-community/Kokoro-82M-v1.0-ONNX';

/** What espeak-ng writes, and the marks between. */
const SOUNDS = Array.from(
  ' ;:,.!?—…"()\u0303\u0327abcdefghijklmnopqrstuvwxyzæçðøħŋœɐɑɒɓɔɕɖəɚɛɜɟɡɣɥɨɪɫɬɭɯɲɳɵɹɻɽɾʁʂʃʈʉʊʋʌʎʏʐʑʒʔʕʝʰʲˈˌːˑˤβθχᵻ',
);
const RATES = { kokoro: 24_000, piper: 22_050 };

function steadyModel(input: string, output: string, rate: number, symbols: number): Buffer {
  const table = Array.from({ length: symbols }, () => Array<number>(rate / 100).fill(0.5));
  return onnxModel({ operation: 'Gather', input: [input, INT64], output, table });
}

/** By path in the model's repository. */
function toyKokoroFiles(): Map<string, Buffer> {
  const json = {
    'config.json': { model_type: 'style_text_to_speech_2' },
    'tokenizer_config.json': {
      model_max_length: 512,
      pad_token: '$',
      unk_token: '$',
      tokenizer_class: 'PreTrainedTokenizer',
    },
    'tokenizer.json': {
      version: '1.0',
      added_tokens: [],
      normalizer: null,
      pre_tokenizer: { type: 'Split', pattern: { Regex: '' }, behavior: 'Isolated', invert: false },
      post_processor: null,
      decoder: null,
      model: { vocab: Object.fromEntries(['$', ...SOUNDS].map((sound, id) => [sound, id])) },
    },
  };
  return new Map([
    ...Object.entries(json).map(([name, content]) => [name, Buffer.from(JSON.stringify(content))] as const),
    ['onnx/model.onnx', steadyModel('input_ids', 'waveform', RATES.kokoro, SOUNDS.length + 1)],
  ]);
}

function toyPiper(): { model: Buffer; config: Buffer } {
  const symbols = ['_', '^', '$', ...SOUNDS];
  const config = {
    audio: { sample_rate: RATES.piper },
    phoneme_id_map: Object.fromEntries(symbols.map((symbol, id) => [symbol, [id]])),
  };
  return {
    model: steadyModel('input', 'output', RATES.piper + 50, symbols.length),
    config: Buffer.from(JSON.stringify(config)),
  };
}

/** By the end of their addresses. */
export function toyVoiceFiles(...languages: string[]): Map<string, Buffer> {
  const files = new Map(
    Array.from(toyKokoroFiles(), ([name, bytes]) => [`${KOKORO}/resolve/main/${name}`, bytes]),
  );
  for (const language of languages) {
    const { path: folder, id } = voicesFor(language)?.piper ?? { path: '', id: '' };
    const { model, config } = toyPiper();
    files.set(`rhasspy/piper-voices/resolve/main/${folder}/${id}.onnx`, model);
    files.set(`rhasspy/piper-voices/resolve/main/${folder}/${id}.onnx.json`, config);
  }
  return files;
}

/** Makes a file as long as the program expects, with nothing on the disk. The zeros are a comment in the model. */
function padModel(file: string, bytes: number): void {
  const { size } = fs.statSync(file);
  const field = [0x32];
  for (let rest = bytes - size - 6; field.length < 6; rest = Math.floor(rest / 128)) {
    field.push(field.length < 5 ? (rest % 128) + 128 : rest);
  }
  fs.appendFileSync(file, Buffer.from(field));
  fs.truncateSync(file, bytes);
}

/** Puts the voices into a data folder, at the least sizes that the program takes for whole. */
export function installToyVoices(userData: string, ...languages: string[]): void {
  const cache = path.join(userData, 'voice-cache');
  const put = (file: string, bytes: Buffer, padded = 0) => {
    fs.mkdirSync(path.dirname(file), { recursive: true });
    fs.writeFileSync(file, bytes);
    if (padded) padModel(file, padded);
  };
  for (const [name, bytes] of toyKokoroFiles()) {
    put(path.join(cache, KOKORO, name), bytes, name.endsWith('.onnx') ? 262_144_000 : 0);
  }
  for (const language of languages) {
    const id = voicesFor(language)?.piper?.id ?? '';
    const { model, config } = toyPiper();
    const file = path.join(cache, 'piper', id, `${id}.onnx`);
    put(file, model, 5_242_880);
    put(`${file}.json`, config);
  }
}
