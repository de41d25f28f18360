import { expect, test } from 'vitest';
import {
  groupSenders,
  type ListMail,
  parseFrom,
  parseListUnsubscribe,
  parseMailto,
  pickSenders,
  report,
  routeOf,
  safeHttps,
} from './mailing-lists.ts';

const LINK = 'https://lists.example.com/leave?u=1';
const ONE_CLICK = 'List-Unsubscribe=One-Click';

test.each([
  [`<mailto:off@x.test>, <${LINK}>`, ONE_CLICK, 'one-click'],
  [`<mailto:off@x.test>, <${LINK}>`, '', 'mailto'],
  ['<mailto:off@x.test>', ONE_CLICK, 'mailto'],
  [`<https://lists.example.com/\r\n leave>`, '', 'link'],
  ['<http://lists.example.com/leave>', ONE_CLICK, 'none'],
])('%j with %j offers %s', (header, post, route) => {
  expect(routeOf(parseListUnsubscribe(header, post))).toBe(route);
});

test.each([
  'https://localhost/',
  'https://printer/',
  'https://nas.local/',
  'https://NAS.INTERNAL./',
  'https://0.0.0.0/',
  'https://127.1/',
  'https://10.0.0.1/',
  'https://192.168.1.1/',
  'https://172.16.0.1/',
  'https://172.31.9.9/',
  'https://169.254.169.254/',
  'https://[::1]/',
  'https://2130706433/',
  'https://user@example.com/',
  'http://example.com/',
])('%s is never called', (url) => {
  expect(safeHttps(url)).toBe(false);
});

test('a public address may be called', () => {
  expect([LINK, 'https://172.32.0.1/', 'https://10.example.com/'].map(safeHttps)).toEqual([true, true, true]);
});

test('an unsubscribe address, and a sender', () => {
  expect(parseMailto('mailto:off%40x.test?subject=Remove%20me')).toEqual({
    to: 'off@x.test',
    subject: 'Remove me',
    body: 'unsubscribe',
  });
  expect([
    parseMailto('mailto:off@x'),
    parseMailto('mailto:%E0@x.test'),
    parseMailto('mailto:a@x.test,b@x.test'),
  ]).toEqual([null, null, null]);
  expect(parseFrom('"Acme News" < News@Acme.test > ')).toEqual({
    name: 'Acme News',
    email: 'news@acme.test',
  });
  expect(parseFrom('News@Acme.test')).toEqual({ name: '', email: 'news@acme.test' });
  expect(parseFrom('Nobody')).toEqual({ name: '', email: '' });
});

test('mails are grouped by sender, with the best way out that any of them offers', () => {
  const mail = (from: string, listUnsubscribe = '', listUnsubscribePost = ''): ListMail => ({
    from,
    listUnsubscribe,
    listUnsubscribePost,
  });
  const senders = groupSenders([
    mail('Acme <a@news.acme.test>'),
    mail('Acme <a@news.acme.test>', `<${LINK}>`),
    mail('Acme <a@news.acme.test>', `<${LINK}&x>`, ONE_CLICK),
    mail('Zed <z@z.test>', '<mailto:off@z.test>'),
    mail('b@b.test', `<${LINK}>`),
  ]);
  expect(senders.map(({ name, messages, route }) => [name, messages, route])).toEqual([
    ['Acme', 2, 'one-click'],
    ['b@b.test', 1, 'link'],
    ['Zed', 1, 'mailto'],
  ]);
  expect(senders[0]).toMatchObject({ https: `${LINK}&x` });

  const { picked, unknown } = pickSenders(senders, ['acme.test', ' ACME ', 'ed', '*', '']);
  expect([picked.map(({ name }) => name), unknown]).toEqual([['Acme'], ['ed', '*']]);
  const [first, second] = senders;
  if (!first || !second) throw new Error('no senders');
  expect(
    report([
      { sender: first, outcome: 'failed', detail: 'why' },
      { sender: second, outcome: 'unsubscribed', detail: '' },
    ]),
  ).toBe('Unsubscribed (1):\n- b@b.test <b@b.test>\nCould not be done (1):\n- Acme <a@news.acme.test> — why');
  expect(report([])).toBe('Nothing was unsubscribed.');
});
