// Mail as Gmail's API gives and takes it: a whole message to send, and the parts of one that was read.
import { asList, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { hasArabic, writingsOf } from '../../../../shared/language/arabic.ts';
import { str } from '../../connections/services/arguments.ts';
import { beginningOfMail, htmlToText, LISTED_MAIL_CHARS } from '../../connections/services/texts.ts';
import { localMinute } from './times.ts';
import { decodeHtml } from '../../../core/net/decode-html.ts';

const LINE_BREAK = '\r\n';
const LINE_LENGTH = 76;

export interface OutgoingMail {
  to: readonly string[];
  cc?: readonly string[];
  subject: string;
  body: string;
  /** The Message-ID of the mail that this one answers. */
  inReplyTo?: string;
  references?: string;
}

function headerText(text: string): string {
  return /^[ -~]*$/.test(text) ? text : `=?UTF-8?B?${Buffer.from(text).toString('base64')}?=`;
}

/** The message as Gmail takes it: whole, in base64url. Throws on a header value that could begin another header. */
export function buildMime({ to, cc = [], subject, body, inReplyTo, references }: OutgoingMail): string {
  if ([...to, ...cc, subject, inReplyTo, references].some((value) => /[\r\n]/.test(value ?? '')))
    throw new Error('a header value may not contain a line break');
  const encoded = Buffer.from(body.replace(/\r?\n/g, LINE_BREAK)).toString('base64');
  const lines = [
    ...(to.length > 0 ? [`To: ${to.join(', ')}`] : []),
    ...(cc.length > 0 ? [`Cc: ${cc.join(', ')}`] : []),
    `Subject: ${headerText(subject)}`,
    ...(inReplyTo ? [`In-Reply-To: ${inReplyTo}`] : []),
    ...(references ? [`References: ${references}`] : []),
    'MIME-Version: 1.0',
    'Content-Type: text/plain; charset="UTF-8"',
    'Content-Transfer-Encoding: base64',
    '',
    ...(encoded.match(new RegExp(`.{1,${LINE_LENGTH}}`, 'g')) ?? []),
  ];
  return Buffer.from(lines.join(LINE_BREAK)).toString('base64url');
}

export function gmailHeader(message: unknown, name: string): string {
  const headers = asList(asRecord(asRecord(message).payload).headers).map(asRecord);
  return str(headers.find((header) => str(header.name).toLowerCase() === name.toLowerCase())?.value);
}

/** Every part of a message, each before those within it. */
function partsOf(message: unknown): UnknownRecord[] {
  const found: UnknownRecord[] = [];
  const open: unknown[] = [asRecord(message).payload];
  while (open.length > 0) {
    const part = asRecord(open.pop());
    found.push(part);
    open.push(...asList(part.parts).toReversed());
  }
  return found;
}

function textOfType(parts: readonly UnknownRecord[], type: string): string {
  for (const part of parts) {
    if (str(part.mimeType).toLowerCase() !== type) continue;
    const text = Buffer.from(str(asRecord(part.body).data), 'base64url').toString();
    if (text) return text;
  }
  return '';
}

export function gmailBody(message: unknown): string {
  const parts = partsOf(message);
  return (textOfType(parts, 'text/plain') || htmlToText(textOfType(parts, 'text/html'))).trim();
}

export interface MailAttachment {
  name: string;
  type: string;
  /** 0 when the message does not say. */
  bytes: number;
  id: string;
}

export function gmailAttachments(message: unknown): MailAttachment[] {
  return partsOf(message)
    .map(({ filename, mimeType, body }) => {
      const { attachmentId, size } = asRecord(body);
      return { name: str(filename), type: str(mimeType), bytes: Number(size) || 0, id: str(attachmentId) };
    })
    .filter(({ name, id }) => name && id);
}

/** A date as mail writes it, in this computer's time. What is no date stays as it is. */
export function shortDate(text = ''): string {
  const trimmed = text.trim();
  const date = new Date(trimmed);
  return trimmed && !Number.isNaN(date.getTime()) ? localMinute(date) : trimmed;
}

const firstWords = (message: unknown) => decodeHtml(str(asRecord(message).snippet));

/** Whether a list gives all of its text. */
export const isListedWhole = (message: unknown) =>
  firstWords(message) !== '' && firstWords(message).length <= LISTED_MAIL_CHARS;

/** The line of a message in a list, and its first words below. */
export function describeGmail(message: unknown): string {
  const { id, labelIds } = asRecord(message);
  const unread = asList(labelIds).includes('UNREAD') ? '[unread] ' : '';
  const subject = gmailHeader(message, 'Subject') || '(no subject)';
  const date = shortDate(gmailHeader(message, 'Date'));
  const parts = [gmailHeader(message, 'From'), `"${subject}"`, ...(date ? [date] : []), `id ${str(id)}`];
  const words = firstWords(message);
  const text = isListedWhole(message) ? words : beginningOfMail(words);
  return `- ${unread}${parts.join(' — ')}${text && `\n  ${text}`}`;
}

/** The bare address of a From or a Reply-To. */
export function addressOf(text: string): string {
  const start = text.indexOf('<');
  const end = start < 0 ? -1 : text.indexOf('>', start);
  return (end > start + 1 ? text.slice(start + 1, end) : text).trim().toLowerCase();
}

/** The bare addresses of a To or a Cc. A name may hold a comma. */
export function addressesOf(text: string): string[] {
  const people = text.match(/(?:"[^"]*"|[^,"])+/g) ?? [];
  return people.map(addressOf).filter((address) => address.includes('@'));
}

const FORWARD = /^-{5,} ?forwarded message ?-{5,}/im;
const FORWARD_WITHIN = 400;
const LEAST_KEPT = 20;

/** Stands in place of a quoted thread. */
export const HISTORY_LEFT_OUT = '[earlier messages in the thread left out]';

/** The lines that an earlier mail begins with when it is quoted. Each stands after a line break, maybe after blanks. */
const QUOTE_STARTS = [
  /(?<=\n)[^\S\n]*On .{3,160}(?:\n.{0,160})?wrote:[^\S\n]*\n/,
  /(?<=\n)[^\S\n]*في .{3,160}كتب.{0,40}:[^\S\n]*\n/,
  /(?<=\n)[^\S\n]*-{2,} ?original message ?-{2,}/i,
  /(?<=\n)[^\S\n]*From: .{3,200}\n\s*Sent: /,
  /(?<=\n)(?:>.*\n){3}/,
];

/** Answers that stand between the lines that they answer. */
const ANSWERS_WITHIN = /^>.*\n\s*^[^>\s]/m;

/**
 * A mail's own words, without the thread that it answers. A forwarded mail is kept whole: the quote is its point. So is
 * one that answers line by line.
 */
export function withoutQuotedHistory(body: string): string {
  const text = body.replaceAll('\r\n', '\n');
  const whole = text.trim();
  if (FORWARD.test(text.slice(0, FORWARD_WITHIN))) return whole;
  const starts = QUOTE_STARTS.map((pattern) => pattern.exec(text)?.index ?? Infinity);
  const start = Math.min(...starts);
  const own = text.slice(0, start).trim();
  if (own.length === whole.length || own.length < LEAST_KEPT) return whole;
  if (ANSWERS_WITHIN.test(text.slice(start))) return whole;
  return `${own}\n${HISTORY_LEFT_OUT}`;
}

/** A word by itself, perhaps after an operator: not what is quoted, grouped or left out. */
const SEARCHED_WORD = /(?<=^|\s)([a-z]+:)?([\p{L}\p{M}\p{N}]+)(?=$|\s)/gu;

/** Gmail finds Arabic only as it is spelt, so its words are asked for in all the ways in which people write them. */
export function gmailSearch(query: string): string {
  if (!hasArabic(query)) return query;
  return query.replace(SEARCHED_WORD, (all: string, operator = '', word: string) => {
    const isDate = operator && /^\d+$/.test(word);
    const writings = isDate ? [word] : writingsOf(word);
    return writings.length > 1 ? `{${writings.map((each) => operator + each).join(' ')}}` : all;
  });
}
