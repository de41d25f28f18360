// What a secret looks like in free text. Where two rows find overlapping values, the earlier one wins.
import { KEY_SHAPES } from '../../../../shared/credentials/key-shapes.ts';
import type { CredentialField, CredentialType } from '../../../../shared/credentials/records.ts';
import { digitsOf, passesLuhn } from '../cards.ts';

export interface SecretPattern {
  type: CredentialField;
  credentialType: CredentialType;
  /** Its first group, or else its whole match, is the value. */
  pattern: RegExp;
  confirm?: (value: string) => boolean;
  /** The start of the text that is worth scanning. */
  within?: (text: string) => string;
}

const NOT_A_PASSWORD = new Set(
  `required incorrect wrong correct invalid valid expired changed reset hidden visible field fields manager policy
   rules strength less more optional case cases sensitive insensitive upper lower character characters digit digits
   number numbers here that this the not you your and for with from was has have there then than when where should
   must cannot please enter input type given shown set new old same different first last next one two three`.split(
    /\s+/,
  ),
);

function looksLikePassword(value: string): boolean {
  const lowered = value.toLowerCase();
  const parts = lowered.split(/[-_.+/]/).filter(Boolean);
  const isOrdinaryWords = parts.length >= 2 && parts.every((part) => NOT_A_PASSWORD.has(part));
  return !NOT_A_PASSWORD.has(lowered) && !isOrdinaryWords && !/^[a-z]{1,11}$/.test(lowered);
}

function looksLikeKey(value: string): boolean {
  const isPlaceholder = /-here|your|xxx|^[a-z]+$/i.test(value);
  return !isPlaceholder && /[A-Z\d]/.test(value);
}

const PEM_KIND = '(?:RSA |EC |DSA |OPENSSH )?PRIVATE KEY-----';
const PEM_END = new RegExp(`-----END ${PEM_KIND}`, 'g');

/** A begin line past the last end line would be scanned to the end of the text in vain, each one again. */
function toLastPemEnd(text: string): string {
  const last = Array.from(text.matchAll(PEM_END)).at(-1);
  return last ? text.slice(0, last.index + last[0].length) : '';
}

const apiKey = (pattern: RegExp): SecretPattern => ({ type: 'api_key', credentialType: 'api_key', pattern });

const KEY_PREFIXES: readonly SecretPattern[] = [
  ...KEY_SHAPES.map(apiKey),
  { type: 'bearer_token', credentialType: 'api_key', pattern: /\bBearer\s+([\w.=-]{20,})/g },
  {
    type: 'private_key',
    credentialType: 'api_key',
    pattern: new RegExp(`-----BEGIN ${PEM_KIND}[^]*?${PEM_END.source}`, 'g'),
    within: toLastPemEnd,
  },
];

const SEPARATOR = String.raw`(?:is|=|:)\s*`;

function labelled(label: RegExp, value: RegExp, separator = SEPARATOR): RegExp {
  return new RegExp(String.raw`\b(?:${label.source})\s*${separator}["']?(${value.source})["']?`, 'gi');
}

const LABELLED: readonly SecretPattern[] = [
  {
    ...apiKey(labelled(/(?:api|secret)[_ -]?key|client[_ -]?secret/, /[\w-]{20,}/)),
    confirm: looksLikeKey,
  },
  {
    type: 'password',
    credentialType: 'account',
    pattern: labelled(/password|passwd|pwd|passphrase/, /[^\s"',.]{6,}/),
    confirm: looksLikePassword,
  },
  { type: 'pin', credentialType: 'account', pattern: labelled(/pin|passcode/, /\d{4,8}/) },
  {
    type: 'card_number',
    credentialType: 'payment',
    pattern: labelled(/card\s*(?:number|no\.?|#)|pan/, /(?:\d[ -]?){12,18}\d/, `(?:${SEPARATOR})?`),
    confirm: (value) => passesLuhn(digitsOf(value)),
  },
  { type: 'card_cvv', credentialType: 'payment', pattern: labelled(/cvv2?|cvc|security\s*code/, /\d{3,4}/) },
  {
    type: 'otp',
    credentialType: 'identity',
    pattern: labelled(/otp|one[- ]time\s*(?:code|password)|(?:verification|2fa)\s*code/, /\d{6}/),
  },
  {
    type: 'phone_number',
    credentialType: 'identity',
    pattern: labelled(/(?:phone|mobile|whatsapp|tel)(?:\s*number)?/, /\+?\d[\d\s().-]{7,16}\d/),
  },
  {
    type: 'recovery_code',
    credentialType: 'identity',
    pattern: labelled(/(?:recovery|backup)\s*code/, /[a-z\d-]{8,}/),
  },
];

export const SECRET_PATTERNS = [...KEY_PREFIXES, ...LABELLED];
