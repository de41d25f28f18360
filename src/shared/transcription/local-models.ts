// The catalogue of offline speech models: ONNX conversions of Whisper, by their ids on the model hub.
import { DEFAULT_LOCAL_MODEL } from '../settings/defaults.ts';

export const LOCAL_DTYPE = 'q8';
export const LOCAL_SAMPLE_RATE = 16_000;

export const BEST_MODEL = DEFAULT_LOCAL_MODEL;
export const BASE_MODEL = 'Xenova/whisper-base';
export const TINY_MODEL = 'Xenova/whisper-tiny';
export const SMALL_MODEL = 'Xenova/whisper-small';

/** Too slow for someone who is waiting for their words. */
const SLOW_MODELS: readonly string[] = [BEST_MODEL, SMALL_MODEL];
const LIVE_LOCAL_MODEL = BASE_MODEL;
const FALLBACK_ORDER = [BASE_MODEL, SMALL_MODEL, TINY_MODEL, BEST_MODEL];
const MIB = 1024 ** 2;

export interface ModelFile {
  path: string;
  bytes: number;
  sha256?: string;
}

export interface LocalModel {
  id: string;
  label: string;
  approxBytes: number;
  note: string;
  licence: string;
  /** "upstream": by the model that the conversion was made from. */
  licenceDeclaredBy: 'upstream' | 'repo';
  licenceSource: string;
  /** Without a list, the speech runtime fetches the model itself. */
  download?: { revision: string; files: readonly ModelFile[] };
}

const BEST: LocalModel = {
  id: BEST_MODEL,
  label: 'Best',
  approxBytes: 1_087_527_940,
  note: 'The most accurate, and by far the best in Arabic and other languages. About 1GB, and needs about 2GB of memory while in use.',
  licence: 'MIT',
  licenceDeclaredBy: 'upstream',
  licenceSource: 'openai/whisper-large-v3-turbo',
  download: {
    revision: '360ebcde2559d60bb474678be3c1de9ef347d01a',
    files: [
      { path: 'config.json', bytes: 1332 },
      { path: 'generation_config.json', bytes: 3897 },
      { path: 'preprocessor_config.json', bytes: 340 },
      { path: 'tokenizer.json', bytes: 2_480_617 },
      { path: 'tokenizer_config.json', bytes: 282_843 },
      {
        path: 'onnx/encoder_model_quantized.onnx',
        bytes: 644_822_195,
        sha256: 'd2f853dc3254fdc0079f55dd4433ea716ac98ec5574d3b475f288f2a77cebba9',
      },
      {
        path: 'onnx/decoder_model_merged_quantized.onnx',
        bytes: 439_936_716,
        sha256: '61481bd3be3a445d5a4b9070e8f8b2c6cc4fbbbbdc9f0e7ed048a132b8b84e0d',
      },
    ],
  },
};

export const LOCAL_MODELS: readonly LocalModel[] = [
  BEST,
  {
    id: BASE_MODEL,
    label: 'Standard',
    approxBytes: 79_677_901,
    note: '76MB, and about twelve times faster than real time on a laptop CPU. Used while Best is downloading, and on computers short of space or memory.',
    licence: 'Apache-2.0',
    licenceDeclaredBy: 'repo',
    licenceSource: BASE_MODEL,
    download: {
      revision: '64da57285918e20ea79ea5c88eed7197933abaa8',
      files: [
        { path: 'config.json', bytes: 2248 },
        { path: 'generation_config.json', bytes: 3776 },
        { path: 'preprocessor_config.json', bytes: 339 },
        { path: 'tokenizer.json', bytes: 2_480_466 },
        { path: 'tokenizer_config.json', bytes: 282_683 },
        {
          path: 'onnx/encoder_model_quantized.onnx',
          bytes: 23_200_850,
          sha256: '3e345e977b55620a37c0c2b2af0644e019afdfad562dcf71eb929bb7274285f9',
        },
        {
          path: 'onnx/decoder_model_merged_quantized.onnx',
          bytes: 53_707_539,
          sha256: 'a6beb6baabb66f00b6a686d828c95ffca6146d51900cbad0266cad38f64cf861',
        },
      ],
    },
  },
  {
    id: TINY_MODEL,
    label: 'Small',
    approxBytes: 42 * MIB,
    note: '42MB. Same speed as Standard here, noticeably less accurate. For machines short of memory.',
    licence: 'Apache-2.0',
    licenceDeclaredBy: 'repo',
    licenceSource: TINY_MODEL,
  },
  {
    id: SMALL_MODEL,
    label: 'Large',
    approxBytes: 240 * MIB,
    note: '240MB and three times slower. More accurate on hard audio, and a real download.',
    licence: 'Apache-2.0',
    licenceDeclaredBy: 'repo',
    licenceSource: SMALL_MODEL,
  },
];

export function catalogueRow(id: string | undefined): LocalModel | undefined {
  return LOCAL_MODELS.find((model) => model.id === id);
}

/** The default model for an id that is not in the catalogue. */
export function findLocalModel(id?: string): LocalModel {
  return catalogueRow(id) ?? BEST;
}

/** What can run while the wanted model is not here. */
export function fallbackLocalModel(wanted: string, downloaded: readonly string[]): string | null {
  if (downloaded.includes(wanted)) return null;
  return FALLBACK_ORDER.find((id) => downloaded.includes(id)) ?? null;
}

export function fastLocalModel(id?: string): boolean {
  return !!id && !SLOW_MODELS.includes(id);
}

/** The model to dictate with: the chosen one, unless that is slow. */
export function liveLocalModel(id?: string): string {
  const chosen = findLocalModel(id).id;
  return fastLocalModel(chosen) ? chosen : LIVE_LOCAL_MODEL;
}
