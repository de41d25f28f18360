// Recognisers like to end a recording with a "thank you" that nobody said.
import { either } from '../../../../shared/text/phrases.ts';
import { trimEndOf, wordBefore } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { Stripped } from './stripped.ts';

/** After fewer words, the thanks may well be the message. */
const MIN_WORDS_BEFORE_SIGN_OFF = 4;

const SEPARATOR = /[\s,;:–—-]/;
const THANKS = either(String.raw`thank\s*(?:you|u)|thanks|thnx|thx`);
const WARMER = either(' (?:very much|so much|a lot|guys|all|everyone)');
const TRAILING_SIGN_OFF = new RegExp(String.raw`\b(?:${THANKS}${WARMER}?\s*(?:[.!,]\s*)?)+$`, 'i');

/** After one of these, the thanks belong to the sentence. */
const CONTINUES_INTO_THANKS = wordSet(`
  to and say saying says said will would should could can must i we you they he she it just also really very so big
  huge a an the my our your their his her of for with but or then thus hence please gonna wanna want wants wanted
  owe owes owed`);

export function stripTrailingSignOff(transcript: string | null | undefined): Stripped {
  const text = transcript ?? '';
  const before = trimEndOf(text.slice(0, TRAILING_SIGN_OFF.exec(text)?.index ?? 0), SEPARATOR);
  const isSignOff =
    splitWords(before).length >= MIN_WORDS_BEFORE_SIGN_OFF &&
    !CONTINUES_INTO_THANKS.has(wordBefore(before, before.length));
  return isSignOff
    ? { text: before.trim(), removed: [text.slice(before.length).trim()] }
    : { text, removed: [] };
}
