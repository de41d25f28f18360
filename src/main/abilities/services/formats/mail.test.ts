import PostalMime from 'postal-mime';
import { expect, test } from 'vitest';
import {
  addressesOf,
  addressOf,
  buildMime,
  describeGmail,
  isListedWhole,
  gmailAttachments,
  gmailBody,
  gmailHeader,
  shortDate,
  withoutQuotedHistory,
} from './mail.ts';

const parse = (raw: string) => PostalMime.parse(Buffer.from(raw, 'base64url'));
const data = (text: string) => ({ data: Buffer.from(text).toString('base64url') });

test('a mail parser reads what was written, in any script', async () => {
  const mail = {
    to: ['a@x.test', 'b@x.test'],
    cc: ['c@x.test'],
    subject: 'الفاتورة — مايو',
    body: 'مرحبا\nسارة',
  };
  const raw = buildMime({ ...mail, inReplyTo: '<1@x>', references: '<0@x> <1@x>' });
  expect(raw).toMatch(/^[\w-]+$/);
  const read = await parse(raw);
  expect(read).toMatchObject({ subject: mail.subject, inReplyTo: '<1@x>', references: '<0@x> <1@x>' });
  expect(read.text?.trim()).toBe(mail.body);
  expect([...(read.to ?? []), ...(read.cc ?? [])].map(({ address }) => address)).toEqual([
    ...mail.to,
    ...mail.cc,
  ]);

  const written = Buffer.from(
    buildMime({ to: ['a@x.test'], subject: 'Plain', body: 'x'.repeat(120) }),
    'base64url',
  );
  const [head = '', body = ''] = written.toString().split('\r\n\r\n');
  expect(head).toContain('Subject: Plain');
  expect(head).not.toMatch(/^(?:Cc|In-Reply-To|References):/m);
  expect(body.split('\r\n').map((line) => line.length)).toEqual([76, 76, 8]);
});

test.each([{ subject: 'a\nBcc: x@x.test' }, { to: ['a@x.test\r\nBcc: x@x.test'] }, { references: 'a\rb' }])(
  'a line break in a header is refused: %j',
  (part) => {
    expect(() => buildMime({ to: ['a@x.test'], subject: '', body: '', ...part })).toThrow(
      'a header value may not contain a line break',
    );
  },
);

test('the text, the attachments and the headers are found at any depth', () => {
  const html = { mimeType: 'text/html', body: data('<p>Hello <b>there</b></p>') };
  const plain = { mimeType: 'TEXT/PLAIN', body: data('Hello there\n') };
  const file = { filename: 'a.pdf', mimeType: 'application/pdf', body: { attachmentId: 'A1', size: 12 } };
  const headers = [{ name: 'Message-ID', value: '<1@x>' }];
  const message = {
    payload: { headers, parts: [{ parts: [html, plain] }, file, { filename: 'no-id.txt' }] },
  };
  expect(gmailBody(message)).toBe('Hello there');
  expect(gmailBody({ payload: html })).toBe('Hello there');
  expect(gmailAttachments(message)).toEqual([
    { name: 'a.pdf', type: 'application/pdf', bytes: 12, id: 'A1' },
  ]);
  expect(gmailHeader(message, 'message-id')).toBe('<1@x>');
  expect([gmailBody(null), gmailHeader({}, 'x'), gmailAttachments({ payload: [] })]).toEqual(['', '', []]);
});

test('a message in a list', () => {
  const headers = [
    { name: 'From', value: 'Sara <s@x.test>' },
    { name: 'Date', value: 'Fri, 31 Jan 2025 09:05:00' },
  ];
  const message = {
    id: 'm1',
    labelIds: ['UNREAD'],
    snippet: 'It&#39;s &quot;A &amp; B&quot;',
    payload: { headers },
  };
  expect(describeGmail(message)).toBe(
    '- [unread] Sara <s@x.test> — "(no subject)" — 2025-01-31 09:05 — id m1\n  It\'s "A & B"',
  );
  const long = { ...message, snippet: `${'The meeting moves. '.repeat(9)}It is at ten.` };
  expect(describeGmail(long)).toMatch(/meet… \(the mail goes on; read it whole\)$/);
  expect([message, long, { ...message, snippet: '' }].map(isListedWhole)).toEqual([true, false, false]);
  expect([shortDate(' soon '), shortDate()]).toEqual(['soon', '']);
  expect(addressesOf('"Adel, Sara" <S@x.test>, b@x.test, Team')).toEqual(['s@x.test', 'b@x.test']);
  expect([addressOf('Sara <S@X.test>'), addressOf(' S@x.test ')]).toEqual(['s@x.test', 's@x.test']);
});

const OWN = 'Thank you, Thursday suits me well.';
const LEFT_OUT = `${OWN}\n[earlier messages in the thread left out]`;
test.each([
  [`${OWN}\r\n\r\nOn Mon, 5 May 2025 at 10:00, Sara\r\n<s@x.test> wrote:\r\n> Thursday?`, LEFT_OUT],
  [`${OWN}\n\n  في الاثنين، ٥ مايو، كتب Sara:\nالخميس؟`, LEFT_OUT],
  [`${OWN}\n-----Original Message-----\nThursday?`, LEFT_OUT],
  [`${OWN}\n\nFrom: Sara Adel\nSent: Monday\nThursday?`, LEFT_OUT],
  [`${OWN}\n> a\n> b\n> c\n`, LEFT_OUT],
  [`${OWN}\n\nOn Monday, Sara wrote:\n> Thursday?\n\nYes, at ten.\n> Where?\n`, null],
  [`${OWN}\n> a\n> b\n`, `${OWN}\n> a\n> b`],
  ['Yes.\n\nOn Monday Sara wrote:\n> Thursday?', 'Yes.\n\nOn Monday Sara wrote:\n> Thursday?'],
  [`See below, this is for you.\n---------- Forwarded message ---------\n\nOn Monday Sara wrote:\n> a`, null],
])('the quoted thread of %j', (body, kept) => {
  expect(withoutQuotedHistory(body)).toBe(kept ?? body.trim());
});
