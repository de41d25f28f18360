// How long a video the user asked for.
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { numbersIn } from '../facts/numbers.ts';
import { withoutOtherTimes } from './other-times.ts';
import { withoutPoints } from './points.ts';

/** Nor inside a name such as "MP3s". Arabic joins its prepositions to a number. */
const NOT_INSIDE_NUMBER = String.raw`(?<![a-z\d]|\d\.)`;
const MINUTES = new RegExp(
  String.raw`${NOT_INSIDE_NUMBER}(\d+(?:\.\d+)?)\s*-?(?:(?:minutes?|mins?)\b|دقائق|دقايق|دقيق[ةه])`,
);
const SECONDS = new RegExp(
  String.raw`${NOT_INSIDE_NUMBER}(\d+)\s*-?(?:(?:seconds?|secs?|s)\b|ثاني[ةه]|ثواني|ثوان)`,
);
/** The singular also means "accurate". */
const ARABIC_MINUTES = /دقائق/;

/** In whole seconds. Null when the text asks for no length. */
export function requestedSeconds(text: string): number | null {
  const request = withoutOtherTimes(westernDigits(withoutPoints(text)).toLowerCase());
  const minutes = MINUTES.exec(request)?.[1];
  if (minutes) return Math.round(Number(minutes) * 60);
  const seconds = SECONDS.exec(request)?.[1];
  if (seconds) return Number(seconds);
  // Arabic may put words between the number and the minutes.
  const apart = ARABIC_MINUTES.test(request) ? numbersIn(request)[0] : undefined;
  return apart === undefined ? null : Math.round(apart * 60);
}
