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
import { halvesOf, partsOf } from './parts.ts';
import type { Job, JobResult } from './protocol.ts';
import { mayGoRound, LoopGuard, withoutRepeats } from './repeats.ts';

/** Whisper misses all of some clips that begin in the middle of a sound, and makes up an end for more of them. */
const LEAD_IN = new Float32Array(0.1 * LOCAL_SAMPLE_RATE);
const withLeadIn = (pcm: Float32Array) => concatFloat32([LEAD_IN, pcm]);

/** The same token, by the age of the model. */
const NO_SPEECH_TOKENS = ['<|nospeech|>', '<|nocaptions|>'];

const PROMPT_TOKEN = '<|startofprev|>';

type Reading = Omit<JobResult, 'ms'>;
const NOTHING: Reading = { text: '', language: '' };

export type Decode = (job: Job) => Promise<JobResult>;

/** Changes, in place, the scores for the token that follows `tokens`. */
interface Steering {
  steer(tokens: readonly number[], scores: Float32Array): void;
}

class SteeredScores extends LogitsProcessor {
  readonly #steering: Steering;
  readonly #promptLength: number;

  constructor(steering: Steering, promptLength: number) {
    super();
    this.#steering = steering;
    this.#promptLength = promptLength;
  }

  override _call(sequences: bigint[][], logits: Tensor): Tensor {
    const { data } = logits;
    if (!(data instanceof Float32Array)) throw new Error('the model does not give 32-bit scores');
    const width = data.length / sequences.length;
    for (const [row, tokens] of sequences.entries()) {
      const own = tokens.slice(this.#promptLength).map(Number);
      this.#steering.steer(own, data.subarray(row * width, (row + 1) * width));
    }
    return logits;
  }
}

/** Each is shown only the tokens that follow the prompt. */
function steeredBy(all: Steering[], promptLength: number): LogitsProcessorList {
  const processors = new LogitsProcessorList();
  for (const steering of all) processors.push(new SteeredScores(steering, promptLength));
  return processors;
}

/** In the language of the first in which somebody speaks. */
async function readEach(
  job: Job,
  parts: readonly Float32Array[],
  read: (part: Job) => Promise<Reading>,
): Promise<Reading> {
  const texts: string[] = [];
  let language = '';
  for (const pcm of parts) {
    const reading = await read({ ...job, pcm, language: language || job.language });
    texts.push(reading.text.trim());
    language ||= reading.language;
  }
  return { text: texts.filter(Boolean).join(' '), language };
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
    const detector = this.#detector(job);
    const loops = new LoopGuard(this.#prefix.end, job.pcm.length / LOCAL_SAMPLE_RATE);
    const text = await this.#run(withLeadIn(job.pcm), [detector, loops], { prompt: job.prompt });
    if (detector.noSpeech || (detector.isDoubtful && !(await this.#hearsSpeech(job)))) return NOTHING;
    const halves = mayGoRound(text) ? halvesOf(job.pcm) : [];
    const { chosen: language } = detector;
    // What was said so often comes out the same, and the recogniser cannot go as far astray.
    if (halves.length > 1) return readEach({ ...job, language }, halves, (half) => this.read(half));
    return { text: loops.hasStopped ? withoutRepeats(text) : text, language };
  }

  /** In the clip as it was recorded. */
  async #hearsSpeech(job: Job): Promise<boolean> {
    const detector = this.#detector(job);
    await this.#run(job.pcm, [detector], { max_new_tokens: 2 });
    return !detector.noSpeech;
  }

  #detector({ pcm, language, candidates }: Job): DetectingProcessor {
    const languages = candidateLanguages(language ? [language] : (candidates ?? []), this.#prefix);
    const [first, second] = languages;
    const bias = first && second ? { [first]: primaryLanguageBias(pcm.length / LOCAL_SAMPLE_RATE) } : {};
    return detectingProcessor(this.#prefix, languages, bias, this.#noSpeechToken);
  }

  /** Empty for a model that takes none. */
  #promptTokens(prompt: string): number[] {
    const { tokenizer } = this.#recognise;
    const before = tokenizer.convert_tokens_to_ids(PROMPT_TOKEN);
    if (!prompt || !isFiniteNumber(before)) return [];
    return [before, ...tokenizer.encode(` ${prompt}`, { add_special_tokens: false })];
  }

  async #run(
    pcm: Float32Array,
    steerings: Steering[],
    { prompt = '', ...options }: { prompt?: string; max_new_tokens?: number },
  ): Promise<string> {
    const promptTokens = this.#promptTokens(prompt);
    const { text } = await this.#recognise(pcm, {
      task: 'transcribe',
      decoder_input_ids: [...promptTokens, this.#prefix.start],
      suppress_tokens: this.#suppressed,
      logits_processor: steeredBy(steerings, promptTokens.length),
      ...options,
    });
    // The runtime takes the prompt for part of the text.
    return promptTokens.length > 0 ? text.trimStart().slice(prompt.length) : text;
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
    const reading = await readEach(job, partsOf(job.pcm), (part) =>
      decoder ? decoder.read(part) : read(part),
    );
    return { ...reading, ms: Date.now() - startedAt };
  };
}
