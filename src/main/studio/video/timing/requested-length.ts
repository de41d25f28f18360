// How long a video the user asked for.
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { withoutOtherTimes } from './other-times.ts';
import { withoutPoints } from './points.ts';

const MINUTES_AND_SECONDS =
  /(?<![\d.])(\d{1,2})\s*-?\s*(?:mins?|minutes?|دقيق[ةه]|دقائق)\s*(?:,|and|و)?\s*(\d{1,2})\s*-?\s*(?:(?:s|secs?|seconds?)\b|ثاني|ثوان)/i;
/** Those of "MP3s" are none. */
const SECONDS = /(?<![a-z\d.])(\d{1,3})(?:\s*-?\s*(?:s|secs?|seconds?)\b|\s*(?:ثاني|ثوان))/i;
const MINUTES =
  /(?<![\w.])(\d{1,2}(?:\.\d+)?|(?:an?|one|two|three)(?=[\s-]))\s*-?\s*(?:(?:mins?|minutes?)\b|دقيق|دقائق|دقايق)/i;
const NUMBER_WORDS: Readonly<Record<string, number>> = { a: 1, an: 1, one: 1, two: 2, three: 3 };
const LENGTHS_IN_WORDS = [
  [/\bminute and a half\b|دقيق[ةه]\s+ونص/i, 90],
  [/(?<!\band a )\bhalf[\s-]+(?:an?\s+)?minute\b|نصف?\s+دقيق[ةه]/i, 30],
  [/دقيقتين/, 120],
  // A bare "minute" may well belong to the topic.
  [/(?:لمدة|مدته|مدتها)\s+دقيق[ةه]/, 60],
] as const;

/** Undefined when the text asks for no length. */
export function requestedSeconds(text: string): number | undefined {
  const lengths = withoutOtherTimes(westernDigits(withoutPoints(text)));
  const [, whole, more] = MINUTES_AND_SECONDS.exec(lengths) ?? [];
  if (whole && more) return 60 * Number(whole) + Number(more) || undefined;
  const seconds = SECONDS.exec(lengths)?.[1];
  if (seconds) return Number(seconds) || undefined;
  const worded = LENGTHS_IN_WORDS.find(([words]) => words.test(lengths))?.[1];
  if (worded) return worded;
  const minutes = MINUTES.exec(lengths)?.[1]?.toLowerCase();
  return minutes ? 60 * (NUMBER_WORDS[minutes] ?? Number(minutes)) || undefined : undefined;
}
