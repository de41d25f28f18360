// Nothing calls it yet: masks secrets in a page's HTML, an accessibility tree, a network record or a console line.
import {
  asRecord,
  asString,
  isRecord,
  parseJson,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { passesLuhn } from '../cards.ts';
import { controlsBeingFilled } from './injection-state.ts';

const MASK = '[REDACTED]';

const SECRET_ATTR_FRAGMENTS: Record<string, string[]> = {
  autocomplete: ['password', 'cc-number', 'cc-exp', 'cc-csc', 'one-time-code'],
  name: ['password', 'passwd', 'pass', 'pin', 'cvv', 'cvc', 'card', 'secret', 'token', 'otp'],
  id: ['password', 'passwd', 'pass', 'pin', 'cvv', 'cvc', 'otp'],
  placeholder: ['password'],
  'aria-label': ['password'],
};

const SECRET_FIELD_TYPES = [
  'password',
  'pin',
  'card_number',
  'card_cvv',
  'card_expiry',
  'api_key',
  'api_secret',
  'bearer_token',
  'access_token',
  'refresh_token',
  'private_key',
  'otp',
  'recovery_code',
  'security_answer',
  'passport_number',
  'government_id',
];

const DESCRIBING_ATTRIBUTES = ['type', 'name', 'id', 'autocomplete', 'placeholder', 'aria-label'];

/** A ">" inside quotes does not end the tag: a password may hold one. */
const INPUT_TAG = /<input\b(?:=\s*"[^"]*"|=\s*'[^']*'|[^>])*?(?:>|$)/gi;
const VALUE_ATTRIBUTE = /\svalue\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]*)/gi;
const PASSWORD_TYPE = /\btype\s*=\s*["']?password\b/i;
const SECRET_KEY = /password|secret|token|api_?key|cvv|cvc|card|pan/i;
const SECRET_HEADER = /^(?:authorization|cookie)$|token/i;
const LONG_NUMBER = /\b\d{13,19}\b/g;
const SECRET_TEXTS = [
  /(?:password|secret|token|api[_-]?key)\s*[:=]\s*\S/i,
  /bearer\s+\S/i,
  /(?:cvv|cvc|security[_ -]?code)\s*[:=]\s*\d{3,4}/i,
];

function holdsAny(text: string, fragments: readonly string[]): boolean {
  const lowered = text.toLowerCase();
  return fragments.some((fragment) => lowered.includes(fragment));
}

function isSecretInputTag(tag: string): boolean {
  const quotedValue = (name: string) =>
    new RegExp(`\\b${name}\\s*=\\s*["']([^"']*)["']`, 'i').exec(tag)?.[1] ?? '';
  return (
    PASSWORD_TYPE.test(tag) ||
    Object.entries(SECRET_ATTR_FRAGMENTS).some(([name, fragments]) => holdsAny(quotedValue(name), fragments))
  );
}

function describeInputTag(tag: string): string {
  const firstWord = (name: string) => new RegExp(`\\b${name}\\s*=\\s*["']?([^\\s"'>]+)`, 'i').exec(tag)?.[1];
  return DESCRIBING_ATTRIBUTES.map(firstWord).filter(Boolean).join(' ');
}

/** @public Nothing calls it yet */
export function sanitizeDomSnapshot(html: string): string {
  const filling = controlsBeingFilled()
    .map((control) => control.toLowerCase().replace(/^#?\.?/, ''))
    .filter(Boolean);
  return html.replace(INPUT_TAG, (tag) => {
    const isSecret = isSecretInputTag(tag) || holdsAny(describeInputTag(tag), filling);
    return isSecret ? tag.replace(VALUE_ATTRIBUTE, ` value="${MASK}"`) : tag;
  });
}

function isSecretTextbox(node: UnknownRecord): boolean {
  if (node.role !== 'textbox' || !node.value) return false;
  const name = asString(node.name);
  return (
    asRecord(node.attributes).type === 'password' ||
    holdsAny(name, SECRET_FIELD_TYPES) ||
    controlsBeingFilled().includes(name)
  );
}

/** @public Nothing calls it yet */
export function sanitizeAccessibilityTree(tree: unknown): unknown {
  if (!isRecord(tree)) return tree;
  return {
    ...tree,
    ...(isSecretTextbox(tree) && { value: MASK }),
    ...(Array.isArray(tree.children) && { children: tree.children.map(sanitizeAccessibilityTree) }),
  };
}

function maskKeys(
  record: UnknownRecord,
  secretName: RegExp,
  otherwise: (value: unknown) => unknown,
): UnknownRecord {
  return Object.fromEntries(
    Object.entries(record).map(([name, value]) => [name, secretName.test(name) ? MASK : otherwise(value)]),
  );
}

function redactObject(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(redactObject);
  return isRecord(value) ? maskKeys(value, SECRET_KEY, redactObject) : value;
}

/** A long number counts only when it could be a card's: a time in milliseconds has 13 digits too. */
function looksLikeSecret(text: string): boolean {
  return (
    SECRET_TEXTS.some((pattern) => pattern.test(text)) || (text.match(LONG_NUMBER) ?? []).some(passesLuhn)
  );
}

function redactPostData(postData: unknown): unknown {
  if (typeof postData !== 'string') return redactObject(postData);
  const parsed = parseJson(postData);
  if (typeof parsed === 'object') return redactObject(parsed);
  return looksLikeSecret(postData) ? MASK : postData;
}

/** @public Nothing calls it yet */
export function sanitizeNetworkLog(entry: UnknownRecord): UnknownRecord {
  const copy = structuredClone(entry);
  const { request, response } = copy;
  if (isRecord(request)) {
    if (isRecord(request.headers))
      request.headers = maskKeys(request.headers, SECRET_HEADER, (value) => value);
    if (request.postData) request.postData = redactPostData(request.postData);
  }
  if (isRecord(response) && response.body && looksLikeSecret(JSON.stringify(response.body)))
    response.body = MASK;
  return copy;
}

/** @public Nothing calls it yet */
export function sanitizeConsoleLog(line: string): string {
  return looksLikeSecret(line) ? '[REDACTED: potential secret in console]' : line;
}
