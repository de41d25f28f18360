// How long a video the user asked for.
import { westernDigits } from '../facts/numbers.ts';
import { withoutDecades } from './decades.ts';

const NOT_INSIDE_NUMBER = String.raw`(?<!\d|\d\.)`;
const SECONDS = String.raw`(\d+)\s*-?(?:(?:seconds?|secs?|s)\b|ثاني[ةه]|ثواني|ثوان)`;
/** "1 minute and 30 seconds" is one length. */
const MINUTES = new RegExp(
  String.raw`${NOT_INSIDE_NUMBER}(\d+(?:\.\d+)?)\s*-?(?:(?:minutes?|mins?)\b|دقائق|دقايق|دقيق[ةه])(?:\s*(?:,|and|و)?\s*${SECONDS})?`,
);
const ONLY_SECONDS = new RegExp(NOT_INSIDE_NUMBER + SECONDS);

/** In whole seconds. Null when the text asks for no length. */
export function requestedSeconds(text: string): number | null {
  const request = withoutDecades(westernDigits(text).toLowerCase());
  const [, minutes, more = 0] = MINUTES.exec(request) ?? [];
  if (minutes) return Math.round(Number(minutes) * 60) + Number(more);
  const seconds = ONLY_SECONDS.exec(request)?.[1];
  return seconds ? Number(seconds) : null;
}
