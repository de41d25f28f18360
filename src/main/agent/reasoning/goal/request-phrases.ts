// Picks out of an English request what it acts on and whom it is for, so that a condition can name them.
import { cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { wholeText, wholeWords } from '../../../../shared/text/phrases.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

const MAX_OBJECT_WORDS = 4;
const MAX_OBJECT_CHARS = 42;

const STOP_WORDS = wordSet(`
  and then but so to into onto for from with back again please also or on in at as by of via using over under about
  that which who`);
const LEADING_WORDS = wordSet('the a an my our this that those these me us just only');
const NO_OBJECT = wholeText('it|this|that|them|those|these|item|thing');
const NEVER_A_RECIPIENT = wholeText(
  'find|download|save|send|open|play|go|check|get|look|make|write|reply|forward',
  'the|a|an|i|it|this|that|please|can|could|would|they|them|their|he|him|his|she|her|we|us|you|your|my|me',
  'anyone|everyone|someone|okay|ok|hey|hi|yes|no|and|but|so|if|when|then|also',
  'instagram|facebook|messenger|telegram|linkedin|tiktok|twitter|whatsapp|gmail|spotify|chrome|outlook',
  'slack|teams|youtube|google|excel|word|windows',
  'monday|tuesday|wednesday|thursday|friday|saturday|sunday',
);
const KIND_OF_THING = wholeWords(
  '(?:screenshot|photo|picture|image|invoice|receipt|report|statement|contract)s?',
  '(?:presentation|spreadsheet|document|pdf|video|recording|attachment|file)s?',
);

const NAME = String.raw`[A-Z][\w'-]{1,20}`;
const POSSESSIVE = /'s?$/;
const ONE_NAME = new RegExp(`^${NAME}$`);
const TO_SOMEONE = new RegExp(String.raw`\bto\s+(?:(?:him|her|them)\b|(${NAME})(?:[^\S\n]+(${NAME}))?)`);

const withoutPunctuation = (token: string) => token.replace(/^[^\w'-]+|[^\w'-]+$/g, '');

/** The few words that follow the first match of `pattern`, or the empty text when they name nothing. */
export function objectAfter(text: string, pattern: RegExp): string {
  const match = pattern.exec(text);
  if (!match) return '';
  const words: string[] = [];
  for (const token of splitWords(text.slice(match.index + match[0].length))) {
    const word = withoutPunctuation(token);
    if (words.length === 0 && (!word || LEADING_WORDS.has(word.toLowerCase()))) continue;
    if (!word || STOP_WORDS.has(word.toLowerCase())) break;
    words.push(word);
    if (words.length === MAX_OBJECT_WORDS || /[.,;!?]$/.test(token)) break;
  }
  const phrase = words.join(' ');
  return NO_OBJECT.test(phrase) ? '' : cutWithEllipsis(phrase, MAX_OBJECT_CHARS);
}

/** Who "him", "her" or "them" is. The first word does not count: a sentence starts with a capital anyway. */
function firstNameIn(text: string): string {
  const words = splitWords(text).slice(1).map(withoutPunctuation);
  return (
    words.find(
      (word) => ONE_NAME.test(word) && !NEVER_A_RECIPIENT.test(word) && word !== word.toUpperCase(),
    ) ?? ''
  );
}

/** The name of whoever something goes to, or the empty text. `request` may name them elsewhere. */
export function recipientOf(text: string, request: string): string {
  const match = TO_SOMEONE.exec(text);
  if (!match) return '';
  const [, first, second] = match;
  if (!first) return firstNameIn(request);
  if (NEVER_A_RECIPIENT.test(first)) return '';
  return (second && !POSSESSIVE.test(first) ? `${first} ${second}` : first).replace(POSSESSIVE, '');
}

/** The first kind of thing that the text names ("invoices"), or the empty text. */
export function thingIn(text: string): string {
  return KIND_OF_THING.exec(text)?.[0].toLowerCase() ?? '';
}
