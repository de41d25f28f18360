// A model of a few kilobytes that the real speech runtime takes for Whisper. It hears nothing: each token follows from
// the one before. It always says the same, and leans to German, then Arabic by 1.5 over English.
import fs from 'node:fs';
import path from 'node:path';
import { FLOAT, INT64, onnxModel } from './onnx.ts';

export const TOY_TRANSCRIPT = 'hello world';

const WORDS = ['Ġhello', 'Ġworld', 'Ġ'];
const SPECIAL = [
  'endoftext',
  'startoftranscript',
  'en',
  'ar',
  'de',
  'transcribe',
  'notimestamps',
  '0.00',
].map((name) => `<|${name}|>`);
const VOCABULARY = [...WORDS, ...SPECIAL];

const id = (name: string) => VOCABULARY.findIndex((token) => token === name || token === `<|${name}|>`);

/** By token, the scores of those that may follow it. */
const FOLLOWERS: Record<string, Record<string, number>> = {
  '<|startoftranscript|>': { Ġworld: 9, '<|de|>': 5, '<|ar|>': 1.5, '<|en|>': 0 },
  '<|0.00|>': { Ġhello: 1 },
  Ġhello: { Ġworld: 1 },
  Ġworld: { '<|endoftext|>': 1 },
};

const ENDS = { bos_token_id: id('endoftext'), eos_token_id: id('endoftext'), pad_token_id: id('endoftext') };
const BYTE_LEVEL = { type: 'ByteLevel', add_prefix_space: false, trim_offsets: true };

const JSON_FILES = {
  'config.json': {
    model_type: 'whisper',
    is_encoder_decoder: true,
    max_source_positions: 1500,
    d_model: 1,
    encoder_layers: 0,
    decoder_layers: 0,
    encoder_attention_heads: 1,
    decoder_attention_heads: 1,
  },
  'generation_config.json': {
    ...ENDS,
    is_multilingual: true,
    max_length: 20,
    decoder_start_token_id: id('startoftranscript'),
    no_timestamps_token_id: id('notimestamps'),
    lang_to_id: { '<|en|>': id('en'), '<|ar|>': id('ar'), '<|de|>': id('de') },
    task_to_id: { transcribe: id('transcribe') },
    begin_suppress_tokens: [id('Ġ'), id('endoftext')],
    suppress_tokens: [id('startoftranscript'), id('transcribe')],
  },
  'preprocessor_config.json': {
    feature_extractor_type: 'WhisperFeatureExtractor',
    processor_class: 'WhisperProcessor',
    feature_size: 80,
    sampling_rate: 16_000,
    chunk_length: 30,
    hop_length: 160,
    n_fft: 400,
    n_samples: 480_000,
    nb_max_frames: 3000,
  },
  'tokenizer.json': {
    added_tokens: SPECIAL.map((content) => ({ id: id(content), content, special: true })),
    normalizer: null,
    pre_tokenizer: BYTE_LEVEL,
    post_processor: null,
    decoder: BYTE_LEVEL,
    model: {
      type: 'BPE',
      vocab: Object.fromEntries(VOCABULARY.map((token) => [token, id(token)])),
      merges: [],
    },
  },
  'tokenizer_config.json': { tokenizer_class: 'WhisperTokenizer' },
};

/** By path in the model's repository. */
export function toyWhisperFiles(): Map<string, Buffer> {
  const table = VOCABULARY.map((token) => VOCABULARY.map((next) => FOLLOWERS[token]?.[next] ?? -9));
  return new Map([
    ...Object.entries(JSON_FILES).map(([name, json]) => [name, Buffer.from(JSON.stringify(json))] as const),
    [
      'onnx/encoder_model_quantized.onnx',
      onnxModel({ operation: 'Identity', input: ['input_features', FLOAT], output: 'last_hidden_state' }),
    ],
    [
      'onnx/decoder_model_merged_quantized.onnx',
      onnxModel({ operation: 'Gather', input: ['input_ids', INT64], output: 'logits', table }),
    ],
  ]);
}

/** For a catalogue model without a download list, whose files may be of any size. */
export function installToyWhisper(userData: string, model: string): void {
  for (const [name, bytes] of toyWhisperFiles()) {
    const file = path.join(userData, 'local-models', model, name);
    fs.mkdirSync(path.dirname(file), { recursive: true });
    fs.writeFileSync(file, bytes);
  }
}
