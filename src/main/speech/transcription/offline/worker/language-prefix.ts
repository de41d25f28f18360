// The runtime cannot detect a language: told none, it assumes English. But Whisper names the language in the second
// token of its output, so the decode is started at the first, and steered through the prefix score by score. That first
// step also says whether anybody speaks.
import { asList, asRecord, isFiniteNumber } from '../../../../../shared/basics/records.ts';

const LANGUAGE_TOKEN = /^<\|([a-z]{2,3}(?:_[a-z]+)?)\|>$/i;

/** By trial, noise scores at least 0.76, and speech at most 0.34. */
const NO_SPEECH_PROBABILITY = 0.6;
/** Above it, a moment of silence before the clip may make noise pass for speech. */
const DOUBTFUL_PROBABILITY = 0.3;

/** The tokens that come before the text, in this order: start, a language, transcribe, the first timestamp. */
export interface LanguagePrefix {
  start: number;
  /** By language code. */
  languages: ReadonlyMap<string, number>;
  transcribe: number;
  /** "From 0.00 s". Without timestamps, the model leaves out whole sentences of a clip that begins within one. */
  firstTimestamp: number | null;
  /** These may not begin the text. */
  beginSuppress: number[];
  end: number;
}

export interface DetectingProcessor {
  /** Changes, in place, the scores for the token that follows `tokens`. */
  steer(tokens: readonly number[], scores: Float32Array): void;
  /** Empty until the language token has been decoded. */
  readonly chosen: string;
  /** The clip then gets no text. */
  readonly noSpeech: boolean;
  /** It may be quiet speech or noise. */
  readonly isDoubtful: boolean;
}

/** Null for a model that has no choice of language. */
export function prefixTokensFrom(generationConfig: unknown): LanguagePrefix | null {
  const config = asRecord(generationConfig);
  const start = config.decoder_start_token_id;
  const end = config.eos_token_id;
  const { transcribe } = asRecord(config.task_to_id);
  if (
    config.is_multilingual === false ||
    !isFiniteNumber(start) ||
    !isFiniteNumber(end) ||
    !isFiniteNumber(transcribe)
  )
    return null;

  const languages = new Map<string, number>();
  for (const [name, token] of Object.entries(asRecord(config.lang_to_id))) {
    const code = LANGUAGE_TOKEN.exec(name)?.[1];
    if (code && isFiniteNumber(token)) languages.set(code.toLowerCase(), token);
  }
  if (languages.size === 0) return null;
  const { no_timestamps_token_id: noTimestamps } = config;
  const firstTimestamp = isFiniteNumber(noTimestamps) ? noTimestamps + 1 : null;
  const beginSuppress = asList(config.begin_suppress_tokens).filter(isFiniteNumber);
  return { start, languages, transcribe, firstTimestamp, beginSuppress, end };
}

/** The whole prefix of a text in a language that is known. */
export function beforeText(prefix: LanguagePrefix, language: string | null): number[] {
  const { start, languages, transcribe, firstTimestamp } = prefix;
  return [start, languages.get(language ?? ''), transcribe, firstTimestamp].filter(isFiniteNumber);
}

export function candidateLanguages(codes: readonly string[], prefix: LanguagePrefix): string[] {
  return [...new Set(codes.map((code) => code.trim().toLowerCase()))].filter((code) =>
    prefix.languages.has(code),
  );
}

/** The less there is to hear, the harder the choice leans towards the user's first language. */
export function primaryLanguageBias(seconds: number): number {
  if (seconds <= 0) return 0;
  if (seconds < 3) return 2;
  return seconds < 8 ? 1 : 0.5;
}

export function allowOnly(scores: Float32Array, kept: [token: number, score: number][]): void {
  scores.fill(-Infinity);
  for (const [token, score] of kept) scores[token] = score;
}

export function probabilityOf(token: number, scores: Float32Array): number {
  const own = scores[token] ?? -Infinity;
  return 1 / scores.reduce((total, score) => total + Math.exp(score - own), 0);
}

/**
 * Without candidates, any language of the model can be chosen. `bias` is added to a language's score, by its code.
 * A model without a token for "no speech" takes every clip for speech.
 */
export function detectingProcessor(
  prefix: LanguagePrefix,
  candidates: readonly string[],
  bias: Readonly<Record<string, number>>,
  noSpeechToken?: number,
): DetectingProcessor {
  const allowed = [...prefix.languages].filter(
    ([code]) => candidates.length === 0 || candidates.includes(code),
  );
  const afterLanguage =
    prefix.firstTimestamp === null ? [prefix.transcribe] : [prefix.transcribe, prefix.firstTimestamp];
  let chosen = '';
  let noSpeech = false;
  let isDoubtful = false;

  function steer(tokens: readonly number[], scores: Float32Array): void {
    if (tokens.length === 1) {
      const probability = noSpeechToken === undefined ? 0 : probabilityOf(noSpeechToken, scores);
      noSpeech = probability > NO_SPEECH_PROBABILITY;
      isDoubtful = !noSpeech && probability > DOUBTFUL_PROBABILITY;
      return allowOnly(
        scores,
        allowed.map(([code, token]) => [token, (scores[token] ?? -Infinity) + (bias[code] ?? 0)]),
      );
    }
    if (noSpeech) return allowOnly(scores, [[prefix.end, 0]]);
    const step = tokens.length - 2;
    if (step === 0) chosen = allowed.find(([, token]) => token === tokens[1])?.[0] ?? '';
    const forced = afterLanguage[step];
    // The model's own list of suppressed tokens holds the task token, so its score has to be given back.
    if (forced !== undefined) allowOnly(scores, [[forced, 0]]);
    else if (step === afterLanguage.length)
      for (const token of prefix.beginSuppress) scores[token] = -Infinity;
  }

  return {
    steer,
    get chosen() {
      return chosen;
    },
    get noSpeech() {
      return noSpeech;
    },
    get isDoubtful() {
      return isDoubtful;
    },
  };
}
