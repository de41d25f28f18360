// Decodes one clip with a loaded Whisper: in which language, whether anybody speaks at all, and what they say.
import {
  type AutomaticSpeechRecognitionPipeline,
  LogitsProcessor,
  LogitsProcessorList,
  type Tensor,
} from '@huggingface/transformers';
import { isFiniteNumber } from '../../../../../shared/basics/records.ts';
import { concatFloat32 } from '../../../../../shared/basics/typed-arrays.ts';
import { LOCAL_SAMPLE_RATE } from '../../../../../shared/transcription/local-models.ts';
import {
  candidateLanguages,
  detectingProcessor,
  type DetectingProcessor,
  type LanguagePrefix,
  prefixTokensFrom,
  primaryLanguageBias,
} from './language-prefix.ts';
import type { Job, JobResult } from './protocol.ts';
import { LoopGuard, withoutRepeats } from './repeats.ts';

/** Whisper hears this much at once. A longer clip is decoded in overlapping windows. */
const WINDOW_SECONDS = 30;
const STRIDE_SECONDS = 5;
const WINDOW_SAMPLES = WINDOW_SECONDS * LOCAL_SAMPLE_RATE;

/** Whisper misses all of some clips that begin in the middle of a sound, and makes up an end for more of them. */
const LEAD_IN = new Float32Array(0.1 * LOCAL_SAMPLE_RATE);
const withLeadIn = (pcm: Float32Array) => concatFloat32([LEAD_IN, pcm]);

/** The same token, by the age of the model. */
const NO_SPEECH_TOKENS = ['<|nospeech|>', '<|nocaptions|>'];

type Reading = Omit<JobResult, 'ms'>;

export type Decode = (job: Job) => Promise<JobResult>;

/** Changes, in place, the scores for the token that follows `tokens`. */
interface Steering {
  steer(tokens: readonly number[], scores: Float32Array): void;
}

class SteeredScores extends LogitsProcessor {
  readonly #steering: Steering;

  constructor(steering: Steering) {
    super();
    this.#steering = steering;
  }

  override _call(sequences: bigint[][], logits: Tensor): Tensor {
    const { data } = logits;
    if (!(data instanceof Float32Array)) throw new Error('the model does not give 32-bit scores');
    const width = data.length / sequences.length;
    for (const [row, tokens] of sequences.entries()) {
      this.#steering.steer(tokens.map(Number), data.subarray(row * width, (row + 1) * width));
    }
    return logits;
  }
}

function steeredBy(...all: Steering[]): LogitsProcessorList {
  const processors = new LogitsProcessorList();
  for (const steering of all) processors.push(new SteeredScores(steering));
  return processors;
}

class WhisperDecoder {
  readonly #recognise: AutomaticSpeechRecognitionPipeline;
  readonly #prefix: LanguagePrefix;
  readonly #noSpeechToken: number | undefined;
  /** The usual list, but for the token that is read. */
  readonly #suppressed: number[];

  constructor(recognise: AutomaticSpeechRecognitionPipeline, prefix: LanguagePrefix) {
    this.#recognise = recognise;
    this.#prefix = prefix;
    this.#noSpeechToken = NO_SPEECH_TOKENS.map((token) =>
      recognise.tokenizer.convert_tokens_to_ids(token),
    ).find(isFiniteNumber);
    const { suppress_tokens: suppressed } = recognise.model.generation_config ?? {};
    this.#suppressed = (suppressed ?? []).filter((token) => token !== this.#noSpeechToken);
  }

  async read(job: Job): Promise<Reading> {
    const heard = withLeadIn(job.pcm);
    if (heard.length > WINDOW_SAMPLES) return this.#readLong(job);
    const detector = this.#detector(job, job.pcm);
    const loops = this.#loopGuard(job.pcm);
    const text = await this.#run(heard, { ...this.#detecting(detector, loops) });
    // Then the clip as it was recorded tells whether anybody speaks.
    if (detector.isDoubtful && !(await this.#languageOf(job))) return { text: '', language: '' };
    return {
      text: loops.hasStopped ? withoutRepeats(text) : text,
      language: detector.noSpeech ? '' : detector.chosen,
    };
  }

  /** Only with timestamps do the windows join without a loss, and those rule out the steered prefix. */
  async #readLong(job: Job): Promise<Reading> {
    const language = await this.#languageOf(job);
    if (!language) return { text: '', language };
    const loops = this.#loopGuard(job.pcm);
    const text = await this.#run(withLeadIn(job.pcm), {
      language,
      return_timestamps: true,
      chunk_length_s: WINDOW_SECONDS,
      stride_length_s: STRIDE_SECONDS,
      logits_processor: steeredBy(loops),
    });
    return { text: loops.hasStopped ? withoutRepeats(text) : text, language };
  }

  /** That of the first window in which somebody speaks, or empty. */
  async #languageOf(job: Job): Promise<string> {
    for (let start = 0; start < job.pcm.length; start += WINDOW_SAMPLES) {
      const window = job.pcm.subarray(start, start + WINDOW_SAMPLES);
      const detector = this.#detector(job, window);
      await this.#run(window, { ...this.#detecting(detector), max_new_tokens: 2 });
      if (!detector.noSpeech) return detector.chosen;
    }
    return '';
  }

  #detector({ language, candidates }: Job, pcm: Float32Array): DetectingProcessor {
    const languages = candidateLanguages(language ? [language] : (candidates ?? []), this.#prefix);
    const [first, second] = languages;
    const bias = first && second ? { [first]: primaryLanguageBias(pcm.length / LOCAL_SAMPLE_RATE) } : {};
    return detectingProcessor(this.#prefix, languages, bias, this.#noSpeechToken);
  }

  #detecting(...steerings: Steering[]) {
    return {
      decoder_input_ids: [this.#prefix.start],
      suppress_tokens: this.#suppressed,
      logits_processor: steeredBy(...steerings),
    };
  }

  #loopGuard(pcm: Float32Array): LoopGuard {
    return new LoopGuard(this.#prefix.end, Math.min(WINDOW_SECONDS, pcm.length / LOCAL_SAMPLE_RATE));
  }

  async #run(pcm: Float32Array, options: object): Promise<string> {
    const { text } = await this.#recognise(pcm, { task: 'transcribe', ...options });
    return text;
  }
}

export function decoderFor(recognise: AutomaticSpeechRecognitionPipeline): Decode {
  const prefix = prefixTokensFrom(recognise.model.generation_config);
  const decoder = prefix && new WhisperDecoder(recognise, prefix);

  async function read({ pcm, language }: Job): Promise<Reading> {
    const { text } = await recognise(withLeadIn(pcm), { task: 'transcribe', ...(language && { language }) });
    return { text, language: language ?? '' };
  }

  return async (job) => {
    const startedAt = Date.now();
    const { text, language } = await (decoder ? decoder.read(job) : read(job));
    return { text: text.trim(), ms: Date.now() - startedAt, language };
  };
}
