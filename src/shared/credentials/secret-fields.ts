// Which fields of a form ask for what only the person should know, by what they are called.
import { inAnyScript } from '../agent/safety/phrases.ts';
import { toText } from '../basics/records.ts';
import { escapeRegExp } from '../text/strings.ts';

/** A postal code is called "PIN code" in India, and a page that means the other one has a password's field for it. */
const SECRET_NAME = inAnyScript([
  'pass ?(?:words?|codes?|phrase)|passwd|pwd|pin(?: number)?(?! ?code)|otp|cvv2?|cvc2?|(?:cc )?csc',
  '(?:one time|verification|security|access|recovery|backup|2fa) ?(?:pass)?codes?',
  '(?:api|access|bearer|secret|private) ?(?:keys?|tokens?)|bearer|token|secret',
  'كلمة (?:ال)?(?:سر|مرور)|الرقم السري|رمز (?:التحقق|الأمان|المرور)',
]);
const CARD_NAME = inAnyScript([
  '(?:credit ?|debit ?|cc ?)?card ?(?:number|no|num|holder)|credit ?card|cc (?:number|exp)',
  'رقم البطاقة',
]);
/** Libraries and shops give out cards, too, and take an address in the place of their number. */
const PAYS = /^(?:\d[ -]?){12,18}\d$/;
const TICKS = /^(?:yes|no|true|false|on|off)?$/i;

/** As people read it, also where the page's code has it: "cardNumber", "one-time-code". */
const inWords = (name: string) => name.replace(/([a-z])(?=[A-Z])/g, '$1 ').replace(/[-_\s]+/g, ' ');

export const isSecretField = (name: string): boolean =>
  [SECRET_NAME, CARD_NAME].some((names) => names.test(inWords(name)));

/** Whether filling in that field gives away what only the person should know. Ticking "Show password" does not. */
export function givesAway(name: string, given: unknown): boolean {
  const value = toText(given).trim();
  return (
    (SECRET_NAME.test(inWords(name)) && !TICKS.test(value)) ||
    (CARD_NAME.test(inWords(name)) && PAYS.test(value))
  );
}

/** In place of what stands in such a field. */
export const NOT_SHOWN = '•••';

/** A text about such fields, without the values that went into them. The number of a card may stand there in groups. */
export const withoutValues = (text: string, values: readonly string[]): string =>
  values.reduce((left, value) => {
    const written = /^[\d\s-]+$/.test(value)
      ? [...value.replace(/\D/g, '')].join(String.raw`[\s-]?`)
      : escapeRegExp(value);
    return left.replace(new RegExp(String.raw`(?<![\p{L}\p{N}])${written}(?![\p{L}\p{N}])`, 'gu'), NOT_SHOWN);
  }, text);
