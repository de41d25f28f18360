// Small readings of what the user writes: the language, and what to call them.
import { countMatches } from '../../../../shared/text/strings.ts';

function speaksArabic(text: string): boolean {
  const arabic = countMatches(text, /\p{Script=Arabic}/gu);
  return arabic > 0 && arabic >= countMatches(text, /\p{Script=Latin}/gu);
}

const COMMAND_WORD = /^\s*\/\w+(?:@\w+)?/;

/** Undefined for a bare command, which is written the same in every language. */
export function isInArabic(message: string): boolean | undefined {
  const words = message.replace(COMMAND_WORD, '');
  return words.trim() ? speaksArabic(words) : undefined;
}

const MAX_NAME = 32;
// oxlint-disable-next-line no-control-regex -- control characters are what it takes out
const NOT_IN_NAMES = /[\u0000-\u001F\u007F<>*_`[\]/\\@]+/g;

/** A name that is fit to address the user by; may be empty. */
export function cleanName(text: string): string {
  const [first = ''] = text.replace(NOT_IN_NAMES, '').trim().split(/\s+/);
  return first.slice(0, MAX_NAME);
}

const NAME = String.raw`([\p{L}\p{M}'’-]{1,32})[.!؟?،,]?\s*$`;
/** "Call me later" names nobody. */
const WHEN_TO_CALL = '(?!(?:back|later|soon|now|today|tonight|tomorrow|again|first|asap|maybe|please)\\b)';
const CALL_ME = [
  new RegExp(
    String.raw`^(?:please\s+)?(?:call me|i go by|i prefer to be called|my name is)\s+${WHEN_TO_CALL}${NAME}`,
    'iu',
  ),
  new RegExp(String.raw`^(?:من فضلك\s+)?(?:نادني|نادِني|أفضل أن تناديني|اسمي)\s+${NAME}`, 'u'),
];

/** The name that the user asks to be called by, when that is all the message says. */
export function preferredNameIn(text: string): string | null {
  const said = text.trim();
  const name = CALL_ME.map((pattern) => pattern.exec(said)?.[1]).find(Boolean);
  return cleanName(name ?? '') || null;
}
