// Whisper on the speech runtime: loading a model, and decoding one clip with it.
import {
  env,
  LogitsProcessor,
  LogitsProcessorList,
  pipeline,
  type ProgressInfo,
  type Tensor,
} from '@huggingface/transformers';
import { sum } from '../../../../../shared/basics/numbers.ts';
import { LOCAL_SAMPLE_RATE } from '../../../../../shared/transcription/local-models.ts';
import type { ByteProgress } from '../../../../../shared/transcription/local-status.ts';
import { hubFetch } from './hub-access.ts';
import {
  candidateLanguages,
  detectingProcessor,
  type DetectingProcessor,
  type LanguagePrefix,
  prefixTokensFrom,
  primaryLanguageBias,
} from './language-prefix.ts';
import type { Job, JobResult, LoadRequest } from './protocol.ts';

/** Whisper hears this much at once. A longer clip is decoded in overlapping windows. */
const WINDOW_SECONDS = 30;
const STRIDE_SECONDS = 5;

export type Decode = (job: Job) => Promise<JobResult>;

class Steering extends LogitsProcessor {
  readonly detector: DetectingProcessor;

  constructor(detector: DetectingProcessor) {
    super();
    this.detector = detector;
  }

  override _call(sequences: bigint[][], logits: Tensor): Tensor {
    const { data } = logits;
    if (!(data instanceof Float32Array)) throw new Error('the model does not give 32-bit scores');
    const width = data.length / sequences.length;
    for (const [row, tokens] of sequences.entries()) {
      this.detector.steer(tokens, data.subarray(row * width, (row + 1) * width));
    }
    return logits;
  }
}

function detection(prefix: LanguagePrefix, { pcm, candidates }: Job) {
  const languages = candidateLanguages(candidates ?? [], prefix);
  const [first, second] = languages;
  const bias = first && second ? { [first]: primaryLanguageBias(pcm.length / LOCAL_SAMPLE_RATE) } : {};
  const detector = detectingProcessor(prefix, languages, bias);
  const processors = new LogitsProcessorList();
  processors.push(new Steering(detector));
  return { detector, options: { decoder_input_ids: [prefix.start], logits_processor: processors } };
}

function summedOverFiles(onProgress: (progress: ByteProgress) => void): (event: ProgressInfo) => void {
  const files = new Map<string, ByteProgress>();
  return (event) => {
    if (event.status !== 'progress' || !event.total) return;
    const all = [...files.set(event.file, event).values()];
    onProgress({ loaded: sum(all.map(({ loaded }) => loaded)), total: sum(all.map(({ total }) => total)) });
  };
}

export async function loadWhisper(
  { model, cacheDir, dtype, hub }: LoadRequest,
  onProgress: (progress: ByteProgress) => void,
): Promise<Decode> {
  env.cacheDir = cacheDir;
  env.allowLocalModels = false;
  env.fetch = await hubFetch(hub);
  if (hub) env.remoteHost = hub.origin;
  const recognise = await pipeline('automatic-speech-recognition', model, {
    dtype,
    progress_callback: summedOverFiles(onProgress),
  });
  const prefix = prefixTokensFrom(recognise.model.generation_config);

  return async (job) => {
    const startedAt = Date.now();
    const { pcm, language } = job;
    const detecting = !language && prefix ? detection(prefix, job) : undefined;
    const isLong = pcm.length > WINDOW_SECONDS * LOCAL_SAMPLE_RATE;
    const { text } = await recognise(pcm, {
      task: 'transcribe',
      ...(language ? { language } : detecting?.options),
      ...(isLong && { chunk_length_s: WINDOW_SECONDS, stride_length_s: STRIDE_SECONDS }),
    });
    return {
      text: text.trim(),
      ms: Date.now() - startedAt,
      language: language ?? detecting?.detector.chosen ?? '',
    };
  };
}
