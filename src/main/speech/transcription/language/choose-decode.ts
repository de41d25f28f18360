// Which of several readings of one clip, each in another language, is the right one.
import { hasLetterOrDigit } from '../../../../shared/text/letters.ts';
import { stripHallucinations } from '../artefacts/hallucinations.ts';
import { secondsOf, type Segment } from '../artefacts/segment-verdict.ts';
import type { Reading } from '../cloud/request.ts';
import { decodeFitsItsLanguage, plausibleDecode } from './plausibility.ts';

export const UNSURE_DECODE = -0.45;
/** The lead that a challenger needs over an unsure detection on a short clip, and over any other. */
const OVERTURN_UNSURE = 0.25;
const OVERTURN_SURE = 0.5;
const PRIMARY_LANGUAGE_LEAD = 0.3;
const MIN_SEGMENT_SECONDS = 0.1;

export interface LanguageDecode extends Reading {
  score: number;
}

/** The segments' mean log probability, weighted by their length. Minus infinity when none has one. */
function decodeConfidence(segments: readonly Segment[]): number {
  let total = 0;
  let weight = 0;
  for (const segment of segments) {
    if (segment.avg_logprob === undefined) continue;
    const seconds = Math.max(MIN_SEGMENT_SECONDS, secondsOf(segment));
    total += segment.avg_logprob * seconds;
    weight += seconds;
  }
  return weight > 0 ? total / weight : -Infinity;
}

export function scored(reading: Reading): LanguageDecode {
  return { ...reading, score: decodeConfidence(reading.segments) };
}

export function isComparable(decode: LanguageDecode | null): decode is LanguageDecode {
  return decode !== null && decode.text !== '' && Number.isFinite(decode.score);
}

function isSound({ text, language }: LanguageDecode): boolean {
  return decodeFitsItsLanguage(text, language) && stripHallucinations(text).text.trim() !== '';
}

/** On a tie, the earlier one. */
function highest(
  decodes: LanguageDecode[],
  total = (decode: LanguageDecode) => decode.score,
): LanguageDecode | null {
  return decodes.toSorted((first, second) => total(second) - total(first))[0] ?? null;
}

/** The detected reading stands unless it is unsound or clearly beaten. */
export function chooseDecode(
  detected: LanguageDecode,
  challengers: readonly (LanguageDecode | null)[],
  shortClip = true,
): LanguageDecode {
  const margin = shortClip && detected.score < UNSURE_DECODE ? OVERTURN_UNSURE : OVERTURN_SURE;
  const toBeat = isSound(detected) ? detected.score + margin : -Infinity;
  const better = challengers
    .filter(isComparable)
    .filter(
      ({ text, language, score }) =>
        score > toBeat && decodeFitsItsLanguage(text, language) && plausibleDecode(text, language),
    );
  return highest(better) ?? detected;
}

/** Among pinned readings, the user's first language wins a near tie. */
export function pickDecoded(decodes: readonly LanguageDecode[], primary = ''): LanguageDecode | null {
  return highest(decodes.filter(isSound), ({ text, language, score }) =>
    language === primary && plausibleDecode(text, language) ? score + PRIMARY_LANGUAGE_LEAD : score,
  );
}

export function fallbackDecode(decodes: readonly LanguageDecode[]): LanguageDecode | null {
  return highest(decodes.filter(({ text }) => hasLetterOrDigit(stripHallucinations(text).text)));
}

export function describeDecode({ language, score }: LanguageDecode): string {
  return `${language} ${Number.isFinite(score) ? score.toFixed(3) : '-'}`;
}
