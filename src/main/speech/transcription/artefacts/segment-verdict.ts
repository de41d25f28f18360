// Judges one segment of a transcription by the recogniser's own scores.
import { splitWords } from '../../../../shared/text/strings.ts';

/** With the field names of the recogniser's answer. Times are seconds from the start of the clip. */
export interface Segment {
  text: string;
  start?: number;
  end?: number;
  no_speech_prob?: number;
  avg_logprob?: number;
  compression_ratio?: number;
}

export interface SegmentScores {
  noSpeech: number;
  logprob: number;
  /** How well the text compresses: high for repetition. */
  ratio: number;
}

export interface SegmentVerdict {
  why: string;
  /** Speech was heard but not made out, so a marker takes the text's place. */
  marked: boolean;
  /** So sure that the text does not come back even when nothing else is kept. */
  certain: boolean;
}

export const LIMITS = {
  noSpeech: 0.6,
  noSpeechLogprob: -0.7,
  signoffNoSpeech: 0.45,
  signoffTooShortSeconds: 0.8,
  rateMinChars: 8,
  maxCharsPerSecond: 30,
  compressionRatio: 2.4,
  logprob: -1,
  fragmentDropShare: 0.6,
  tailLogprob: -2,
  tailSeconds: 2,
};

const MAX_SIGN_OFF_CHARS = 40;
const SIGN_OFFS = [
  String.raw`thanks?(?:\s+you)?(?:\s+(?:very|so)\s+much)?(?:[\s,]+(?:everybody|[\w']{2,8}))?`,
  String.raw`bye(?:[\s-]*bye)?|goodbye|see\s+you(?:\s+(?:later|next\s+time|soon))?`,
  String.raw`merci(?:\s+beaucoup)?|gracias|danke(?:\s+sch[öo]n)?|grazie|obrigad[oa]`,
  String.raw`(?:شكرا|شكرًا)(?:\s+لكم?)?`,
  '(?:(?:ご視聴)?ありがとうございました|谢谢(?:大家)?(?:观看)?)。*',
];
const SILENCE_SIGNOFFS = new RegExp(String.raw`^[\s.,!-]*(?:${SIGN_OFFS.join('|')})[\s.,!?]*$`, 'i');

export function scoresOf(segment: Segment): SegmentScores {
  return {
    noSpeech: segment.no_speech_prob ?? 0,
    logprob: segment.avg_logprob ?? 0,
    ratio: segment.compression_ratio ?? 1,
  };
}

export function secondsOf({ start = 0, end = 0 }: Segment): number {
  return end - start;
}

export function certainly(why: string): SegmentVerdict {
  return { why, marked: false, certain: true };
}

function unclear(why: string): SegmentVerdict {
  return { why, marked: true, certain: false };
}

/** Null for a segment that is kept. */
export function verdict(segment: Segment): SegmentVerdict | null {
  const text = segment.text.trim();
  const seconds = secondsOf(segment);
  const { noSpeech, logprob, ratio } = scoresOf(segment);
  const isSignOff = text.length <= MAX_SIGN_OFF_CHARS && SILENCE_SIGNOFFS.test(text);

  if (noSpeech > LIMITS.noSpeech && logprob < LIMITS.noSpeechLogprob) {
    const why = `silence (no_speech ${noSpeech.toFixed(2)}, logprob ${logprob.toFixed(2)})`;
    return { why, marked: false, certain: false };
  }
  if (isSignOff && noSpeech > LIMITS.signoffNoSpeech) {
    return certainly(`a stock sign-off on silence (no_speech ${noSpeech.toFixed(2)})`);
  }
  if (isSignOff && seconds > 0 && seconds < LIMITS.signoffTooShortSeconds && splitWords(text).length >= 2) {
    return certainly(`a stock sign-off in ${seconds.toFixed(2)}s, which is too short to say it`);
  }
  if (seconds > 0 && text.length >= LIMITS.rateMinChars && text.length / seconds > LIMITS.maxCharsPerSecond) {
    return certainly(`${text.length} characters in ${seconds.toFixed(2)}s, faster than anybody speaks`);
  }
  if (ratio > LIMITS.compressionRatio) return unclear(`a repeated phrase (compression ${ratio.toFixed(2)})`);
  if (logprob < LIMITS.logprob) return unclear(`guessed (logprob ${logprob.toFixed(2)})`);
  return null;
}
