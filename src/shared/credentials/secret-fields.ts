// Which fields of a form ask for what only the person should know, by what they are called.
import { inAnyScript } from '../agent/safety/phrases.ts';
import { toText } from '../basics/records.ts';
import { escapeRegExp } from '../text/strings.ts';

/** A postal code is called "PIN code" in India, and a page that means the other one has a password's field for it. */
const SECRET_NAME = inAnyScript([
  'pass ?(?:words?|codes?|phrase)|passwd|pwd|pin(?: number)?(?! ?code)|otp|cvv2?|cvc2?|csc',
  '(?:one time|verification|security|access|recovery|backup|2fa) ?(?:pass)?codes?',
  '(?:credit ?|debit ?|cc ?)?card ?(?:number|no|num|holder)|credit ?card|cc (?:number|csc|exp)',
  '(?:api|access|bearer|secret|private) ?(?:keys?|tokens?)|bearer|token|secret',
  'كلمة (?:ال)?(?:سر|مرور)|الرقم السري|رمز (?:التحقق|الأمان|المرور)|رقم البطاقة',
]);

/** A name as people read it, or as the page's code has it: "cardNumber", "one-time-code". */
export const isSecretField = (name: string): boolean =>
  SECRET_NAME.test(name.replace(/([a-z])(?=[A-Z])/g, '$1 ').replace(/[-_\s]+/g, ' '));

const TICKS = /^(?:yes|no|true|false|on|off)?$/i;

/** Whether filling in that field gives away what it asks for. Ticking "Show password" does not. */
export const givesAway = (name: string, value: unknown): boolean =>
  isSecretField(name) && !TICKS.test(toText(value).trim());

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
