// Whom a step names as its recipients, and whether they are on an approved list.
import { MCP_TO_KEYS } from './send-preview.ts';
import { asList, isFiniteNumber, isRecord, type UnknownRecord } from '../../../shared/basics/records.ts';
import { splitWords } from '../../../shared/text/strings.ts';

export interface Step {
  tool: string;
  args?: UnknownRecord;
}

/** A thread or a number is a place in a conversation or a tracker, not a person. */
const RECIPIENT_KEYS = new Set([
  ...splitWords('to recipient recipients cc bcc address addresses email channel chat'),
  ...MCP_TO_KEYS.filter((key) => !['thread', 'number', 'username'].includes(key)),
]);
/** Services call the account that is signed in so, which is the sender. */
const isSender = (key: string, value: unknown) => key.startsWith('user') && value === 'me';

const EMAIL_ADDRESS = /(?<![\w.+-])[\w.+-]+@[\w-]+(?:\.[\w-]+)+/g;
const HANDLE = /(?<=^|[\s,(<])@[a-z\d][\w.-]+/gi;

/** Every text among some values, however deep it lies. */
export function textsIn(value: unknown): string[] {
  if (typeof value === 'string') return [value];
  return (isRecord(value) ? Object.values(value) : asList(value)).flatMap(textsIn);
}

export function recipientsOf({ args = {} }: Step): string[] {
  const text = textsIn(args).join(' ');
  const keys = [...RECIPIENT_KEYS].filter((key) => !isSender(key, args[key]));
  const byKey = keys.flatMap((key) => namedBy(args[key])).filter((piece) => piece.trim());
  const named = [
    // Beside a recipient, it is the name that the sender goes by.
    ...(byKey.length > 0 ? byKey : namedBy(args.username)),
    ...(text.match(EMAIL_ADDRESS) ?? []),
    ...(text.match(HANDLE) ?? []),
  ].map((piece) => piece.trim().replace(/[.,;]+$/, ''));

  const firstSpelling = new Map<string, string>();
  for (const name of named.filter(Boolean)) {
    if (!firstSpelling.has(name.toLowerCase())) firstSpelling.set(name.toLowerCase(), name);
  }
  return [...firstSpelling.values()];
}

/** The id of a chat or a user often comes as a number. */
function namedBy(value: unknown): string[] {
  if (typeof value === 'string') return value.split(/[,;]/);
  const items = Array.isArray(value) ? value : [value];
  return items.filter((item) => typeof item === 'string' || isFiniteNumber(item)).map(String);
}

/** An entry is the recipient itself, or a domain, which covers its addresses but not those of its subdomains. */
export function isApprovedRecipient(recipient: string, approved: readonly string[]): boolean {
  const wanted = recipient.trim().toLowerCase();
  return approved.some((written) => {
    const entry = written.trim().toLowerCase();
    const domain = entry.replace(/^\*?@/, '');
    return entry === wanted || (domain.includes('.') && wanted.endsWith(`@${domain}`));
  });
}
