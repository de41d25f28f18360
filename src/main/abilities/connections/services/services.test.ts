import { expect, test } from 'vitest';
import { testTool } from '../../../../../test/support/agent/tools.ts';
import { isLiveService, SERVICE_ORDER } from '../../../../shared/connections/catalogue.ts';
import { contextOutsideRun } from '../../../agent/tools/tool.ts';
import {
  accountsLine,
  currentGoogleAccount,
  isGoogleDataTool,
  withGoogleAccount,
} from '../google/accounts.ts';
import { actionOf, emailsArg, idArg, limitArg, refuseUnknown, rowsArg, str, textArg } from './arguments.ts';
import { isConsentUrlFor } from './consent.ts';
import { notConnectedText } from './not-connected.ts';
import { isRefusal, refusal } from './refusal.ts';
import { clip, holds, htmlToText, sizeText } from './texts.ts';

const AN_ADDRESS = 'a@b.co';

test.for([
  ['a known argument', refuseUnknown('t.x', { action: 'list', query: '' }, ['action']), null],
  [
    'unknown ones',
    refuseUnknown('t.x', { to: 1, cc: 'a', action: 'list' }, ['action', 'limit']),
    refusal('t.x does not take "to", "cc" (it takes action, limit)'),
  ],
  ['an action', actionOf('t.x', { action: ' LIST ' }, ['list', 'read']), 'list'],
  [
    'no action',
    actionOf('t.x', { action: 1 }, ['list', 'read']),
    refusal('t.x needs "action": one of list, read'),
  ],
  ['a number as text', textArg({ q: 12 }, 'q'), '12'],
  ['a blank text', textArg({ q: ' ' }, 'q'), undefined],
  ['a blank text that is needed', textArg({ q: ' ' }, 'q', { required: true }), refusal('"q" is required')],
  ['a list as text', textArg({ q: ['a'] }, 'q'), refusal('"q" must be text')],
  ['a long text', textArg({ q: 'abc' }, 'q', { max: 2 }), refusal('"q" is longer than 2 characters')],
  ['a limit', limitArg({ limit: '10' }, 5, 20), 10],
  ['no limit', limitArg({}, 5, 20), 5],
  ['half a limit', limitArg({ limit: 2.5 }, 5, 20), refusal('"limit" must be 1 to 20')],
  ['a limit that is too high', limitArg({ limit: 21 }, 5, 20), refusal('"limit" must be 1 to 20')],
  ['addresses', emailsArg({ to: 'A@B.co; c@d.co,a@b.co' }, 'to'), [AN_ADDRESS, 'c@d.co']],
  ['a list of addresses', emailsArg({ to: [' a@b.co ', 3, ''] }, 'to', true), [AN_ADDRESS]],
  ['no address', emailsArg({ to: ' ' }, 'to', true), refusal('"to" is required — email addresses')],
  ['half an address', emailsArg({ to: 'a@b' }, 'to'), refusal('"a@b" is not an email address')],
  ['an id', idArg({ id: 7 }, 'id', 'the id'), '7'],
  [
    'a path as id',
    idArg({ id: '../a"' }, 'id', 'x'),
    refusal(`"id" is not an id Dorvane can use: "../a\\""`),
  ],
  ['rows', rowsArg({ values: ['a', [3, null, true]] }), [['a'], ['3', '', 'true']]],
  ['a record in a cell', rowsArg({ rows: [[{}]] }), refusal('each cell must be text or a number')],
  ['too many rows', rowsArg({ rows: Array(1001).fill(1) }), refusal('at most 1000 rows at once')],
  ['a field of an answer', [str(1.5), str('a'), str(true), str(null)], ['1.5', 'a', '', '']],
])('%s', ([, answer, expected]) => {
  expect(answer).toEqual(expected);
});

test('texts from services are made plain, compared loosely and cut', () => {
  expect(htmlToText('<style>p{}</style>line<br/>two</p><P>a&amp;lt;b <b>x</b>&nbsp;&rarr; y')).toBe(
    'line\ntwo\na&lt;b x → y',
  );
  expect(holds('Dear  SARA,\r\nsee you', 'sara, see')).toBe(true);
  expect(holds('anything', ' ')).toBe(false);
  expect([clip('abcd', 4), clip('abcdefghi', 4)]).toEqual(['abcd', 'abcd… [5 more characters]']);
  expect([0, 500, 1536, 1048575, 1572864].map(sizeText)).toEqual(['', '500 B', '2 KB', '1024 KB', '1.5 MB']);

  // Thousands of tags that never close must not take quadratic time.
  const startedAt = performance.now();
  htmlToText('<script '.repeat(200_000));
  expect(performance.now() - startedAt).toBeLessThan(2000);
});

test("a consent page lies on the service's own host, or is refused", () => {
  const accepted = (id: 'slack' | 'shopify', ...urls: string[]) =>
    urls.map((url) => isConsentUrlFor(id, url));
  expect(
    accepted(
      'slack',
      'https://slack.com/oauth',
      'http://slack.com/',
      'https://slack.com.evil.test/',
      'slack.com',
    ),
  ).toEqual([true, false, false, false]);
  expect(
    accepted(
      'shopify',
      'https://my-shop.myshopify.com/admin',
      'https://a.b.myshopify.com/',
      'https://myshopify.com',
    ),
  ).toEqual([true, false, false]);
});

test('the catalogue offers ten services, and tells what to do without a connection', () => {
  expect(SERVICE_ORDER.filter(isLiveService)).toHaveLength(10);
  expect(notConnectedText('slack')).toContain('in their own Slack — the desktop app');
  expect(notConnectedText('obsidian')).toContain('no Obsidian vault is chosen');
  expect(isRefusal({ refused: 'x' })).toBe(true);
});

test('tools that run side by side keep their own Google account', async () => {
  const seen: unknown[] = [];
  const [tool, other] = withGoogleAccount([
    testTool('gmail.messages', {
      args: '{ "action": "list" }',
      async run(args) {
        await new Promise(setImmediate);
        seen.push([args, currentGoogleAccount()]);
        return { ok: true, text: '' };
      },
    }),
    testTool('slack.messages', { args: '{ }' }),
  ]);
  expect(tool?.args).toBe('{ "action": "list", "account"?: "which connected Google account" }');
  expect(other?.args).toBe('{ }');

  const choices = [' Nora@Work.test ', 'google:2', 'google:1', 'nora', undefined];
  await Promise.all(choices.map(async (account, id) => tool?.run({ id, account }, contextOutsideRun())));
  expect(seen).toEqual([
    [{ id: 0 }, 'nora@work.test'],
    [{ id: 1 }, 'google:2'],
    [{ id: 2 }, undefined],
    [{ id: 3 }, undefined],
    [{ id: 4 }, undefined],
  ]);
});

test('the agent is told to choose an account only when there is a choice', () => {
  const entry = { id: 'google', products: [], reconnect: false };
  const first = { ...entry, account: AN_ADDRESS, primary: true };
  expect(accountsLine([first, { ...entry, account: null, primary: false }])).toBe('');
  expect(accountsLine([first, { ...entry, account: 'c@d.co', primary: false }])).toContain(
    'Google accounts connected: a@b.co (default), c@d.co. Every Google tool takes "account": "<address>";',
  );
  expect(['gdocs.save', 'google.docs', 'calendar.list'].map(isGoogleDataTool)).toEqual([false, true, true]);
});
