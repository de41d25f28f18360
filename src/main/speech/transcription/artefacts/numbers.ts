// People do say "5 5 5 5", in a phone number or a code, so a phrase of numbers alone is never taken for a loop.
import { wholeText } from '../../../../shared/text/phrases.ts';

const IN_ENGLISH = 'zero|one|two|three|four|five|six|seven|eight|nine';
const IN_ARABIC =
  'صفر|واحد|اتنين|اثنين|اثنان|[تث]لا[تث][ةه]|[أا]ربع[ةه]|خمس[ةه]|ست[ةه]|سبع[ةه]|[تث]ماني[ةه]|تسع[ةه]';
const NUMBER = wholeText('[0-9٠-٩۰-۹०-९]+', IN_ENGLISH, IN_ARABIC);

export function isOnlyNumbers(words: readonly string[]): boolean {
  return words.every((word) => NUMBER.test(word));
}
