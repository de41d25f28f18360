// An outgoing mail as Gmail's API takes it.

const LINE_CHARS = 76;
const PRINTABLE_ASCII = /^[\x20-\x7E]*$/;

export interface OutgoingMail {
  to: readonly string[];
  cc?: readonly string[];
  subject: string;
  body: string;
  /** The Message-ID of the mail that it answers. */
  inReplyTo?: string;
  references?: string;
}

const base64 = (text: string) => Buffer.from(text).toString('base64');

function header(name: string, value = ''): string[] {
  if (/[\r\n]/.test(value)) throw new Error('a header value may not contain a line break');
  return value ? [`${name}: ${value}`] : [];
}

/** The `raw` value of a request to send or draft it. Throws when a header would hold a line break. */
export function buildMime({ to, cc = [], subject, body, inReplyTo, references }: OutgoingMail): string {
  if (/[\r\n]/.test(subject)) throw new Error('a header value may not contain a line break');
  const written = base64(body.replace(/\r?\n/g, '\r\n'));
  const lines = [
    ...header('To', to.join(', ')),
    ...header('Cc', cc.join(', ')),
    `Subject: ${PRINTABLE_ASCII.test(subject) ? subject : `=?UTF-8?B?${base64(subject)}?=`}`,
    ...header('In-Reply-To', inReplyTo),
    ...header('References', references),
    'MIME-Version: 1.0',
    'Content-Type: text/plain; charset="UTF-8"',
    'Content-Transfer-Encoding: base64',
    '',
    ...(written.match(new RegExp(`.{1,${LINE_CHARS}}`, 'g')) ?? []),
  ];
  return Buffer.from(lines.join('\r\n')).toString('base64url');
}
