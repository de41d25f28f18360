// Decodes one clip with a loaded Whisper: in which language, whether anybody speaks at all, and what they say.
import {
  type AutomaticSpeechRecognitionPipeline,
  LogitsProcessor,
  LogitsProcessorList,
  Tensor,
} from '@huggingface/transformers';
import { sum } from '../../../../../shared/basics/numbers.ts';
import { isFiniteNumber } from '../../../../../shared/basics/records.ts';
import { concatFloat32 } from '../../../../../shared/basics/typed-arrays.ts';
import { LOCAL_SAMPLE_RATE } from '../../../../../shared/transcription/local-models.ts';
import {
  beforeText,
  candidateLanguages,
  detectingProcessor,
  type DetectingProcessor,
  type LanguagePrefix,
  prefixTokensFrom,
  probabilityOf,
  primaryLanguageBias,
} from './language-prefix.ts';
import { halvesOf, partsOf } from './parts.ts';
import type { Job, JobResult, Phrase } from './protocol.ts';
import { mayGoRound, LoopGuard, withoutRepeats } from './repeats.ts';

/** Whisper misses all of some clips that begin in the middle of a sound, and makes up an end for more of them. */
const LEAD_IN = new Float32Array(0.1 * LOCAL_SAMPLE_RATE);
const withLeadIn = (pcm: Float32Array) => concatFloat32([LEAD_IN, pcm]);

/** The same token, by the age of the model. */
const NO_SPEECH_TOKENS = ['<|nospeech|>', '<|nocaptions|>'];

/**
 * The mean of the logarithms of the words' probabilities. By trial with a name that the model does not know, 221 of 222
 * calls by it had at least -6.4, and 78 calls by names that sound much like it at most -6.8.
 */
const LEAST_LIKELIHOOD = -6.5;

type Reading = Omit<JobResult, 'ms'>;
const NOTHING: Reading = { text: '', language: '' };

export type Decode = (job: Job) => Promise<JobResult>;

/** Changes, in place, the scores for the token that follows `tokens`. */
interface Steering {
  steer(tokens: readonly number[], scores: Float32Array): void;
}

function scoresOf({ data }: Tensor): Float32Array {
  if (!(data instanceof Float32Array)) throw new Error('the model does not give 32-bit scores');
  return data;
}

class SteeredScores extends LogitsProcessor {
  readonly #steering: Steering;

  constructor(steering: Steering) {
    super();
    this.#steering = steering;
  }

  override _call(sequences: bigint[][], logits: Tensor): Tensor {
    const data = scoresOf(logits);
    const width = data.length / sequences.length;
    for (const [row, tokens] of sequences.entries())
      this.#steering.steer(tokens.map(Number), data.subarray(row * width, (row + 1) * width));
    return logits;
  }
}

function steeredBy(all: Steering[]): LogitsProcessorList {
  const processors = new LogitsProcessorList();
  for (const steering of all) processors.push(new SteeredScores(steering));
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
    if (job.expected) return this.#listenFor(job, job.expected);
    const detector = this.#detector(job);
    const loops = new LoopGuard(this.#prefix.end, job.pcm.length / LOCAL_SAMPLE_RATE);
    const text = await this.#run(withLeadIn(job.pcm), [detector, loops]);
    if (detector.noSpeech || (detector.isDoubtful && !(await this.#hearsSpeech(job)))) return NOTHING;
    const halves = mayGoRound(text) ? halvesOf(job.pcm) : [];
    const { chosen: language } = detector;
    // What was said so often comes out the same, and the recogniser cannot go as far astray.
    if (halves.length > 1) return readEach({ ...job, language }, halves, (half) => this.read(half));
    return { text: loops.hasStopped ? withoutRepeats(text) : text, language };
  }

  async #listenFor(job: Job, phrase: Phrase): Promise<Reading> {
    const wasSaid = (await this.#likelihood(job, phrase)) >= LEAST_LIKELIHOOD;
    return wasSaid ? { text: `${phrase.opening} ${phrase.words}`, language: job.language ?? '' } : NOTHING;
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

  /** The model reads the words along with the sound, and says of each how much it expected it. */
  async #likelihood({ pcm, language }: Job, { opening, words }: Phrase): Promise<number> {
    const { processor, model, tokenizer } = this.#recognise;
    const tokensOf = (text: string) => tokenizer.encode(` ${text}`, { add_special_tokens: false });
    const said = tokensOf(words);
    const before = [...beforeText(this.#prefix, language), ...tokensOf(opening)];
    const tokens = [...before, ...said];
    const { input_features } = await processor(withLeadIn(pcm));
    const { logits } = await model({
      input_features,
      decoder_input_ids: new Tensor('int64', tokens.map(BigInt), [1, tokens.length]),
    });
    const scores = scoresOf(logits);
    const width = scores.length / tokens.length;
    const logarithms = said.map((token, index) => {
      const at = before.length - 1 + index;
      return Math.log(probabilityOf(token, scores.subarray(at * width, (at + 1) * width)));
    });
    return sum(logarithms) / said.length;
  }

  async #run(
    pcm: Float32Array,
    steerings: Steering[],
    options: { max_new_tokens?: number } = {},
  ): Promise<string> {
    const { text } = await this.#recognise(pcm, {
      task: 'transcribe',
      decoder_input_ids: [this.#prefix.start],
      suppress_tokens: this.#suppressed,
      logits_processor: steeredBy(steerings),
      ...options,
    });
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
    const reading = await readEach(job, partsOf(job.pcm), (part) =>
      decoder ? decoder.read(part) : read(part),
    );
    return { ...reading, ms: Date.now() - startedAt };
  };
}
