import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { afterEach, expect, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { buildCard, CARD_MAX_CHARS, fingerprintOf, oneLine, toolKind, toolNoun } from './card-text.ts';
import { cardFor, dropCard, exploreServer } from './cards.ts';
import { docsCandidates, docsSummary } from './docs.ts';
import type { ServerOffer } from './server-offer.ts';

useFakeHost();
afterEach(() => vi.unstubAllEnvs());

const tool = (name: string, hints = {}) => ({
  name,
  description: '',
  readOnly: false,
  destructive: false,
  ...hints,
});

const OFFER: ServerOffer = {
  slug: 'acme',
  name: 'Acme',
  site: 'https://acme.example/',
  instructions: null,
  description: null,
  tools: [],
  resources: [],
  prompts: [],
};
const NO_DOCS = { text: '', from: null };
const textOf = (offer: Partial<ServerOffer>, docs = '') =>
  buildCard({ ...OFFER, ...offer }, { text: docs, from: 'https://acme.example/llms.txt' }, 0).text.split(
    '\n',
  );

test('a card tells which tools read and which change, and where the browser serves better', () => {
  const reads = Array.from({ length: 10 }, (_, at) => tool(`get_item${at}`));
  const lines = textOf(
    {
      instructions: 'Everything about parcels. And more that nobody needs.',
      tools: [...reads, tool('send_parcel'), tool('resource_read', { readOnly: true }), tool('getIssue')],
      resources: [{ uri: 'a://1', name: '', description: '' }],
      prompts: [1, 2].map((at) => ({ name: `p${at}`, description: '' })),
    },
    'Acme moves parcels.',
  );
  expect(lines[0]).toBe('[Acme card] This is Acme (acme.example): Everything about parcels.');
  expect(lines[1]).toBe(
    'Use it for item0, item1, item2, item3, item4, item5, item6, item7 and 5 more — find and read them, and make changes.',
  );
  expect(lines[2]).toMatch(
    /^What to call — to read: mcp\.acme\.get_item0, .* and 3 more; to change: mcp\.acme\.send_parcel; other: mcp\.acme\.getIssue\.$/,
  );
  expect(lines[3]).toBe('It also holds 1 resource: a://1.');
  expect(lines[4]).toBe('And 2 ready-made prompts (use one with mcp.acme.prompt_get {name}): p1, p2.');
  expect(lines[5]).toContain("open https://acme.example/ in the person's browser");
  expect(lines[7]).toBe('From its docs: Acme moves parcels.');
});

test('a server that says nothing of itself gets a card all the same, and none is too long', () => {
  const lines = textOf({ site: null });
  expect(lines[0]).toBe('[Acme card] This is Acme: the tools Acme offers.');
  expect(lines[1]).toContain("open Acme's website in");
  const long = buildCard({ ...OFFER, tools: [tool('x'.repeat(3000))] }, NO_DOCS, 0).text;
  expect([long.length, long.at(-1)]).toEqual([CARD_MAX_CHARS, '…']);
});

test('names are read by their verbs, and texts by their first sentence', () => {
  expect(
    ['get_issue', 'getIssue', 'listing', 'delete-all', 'run'].map((name) => toolKind(tool(name))),
  ).toEqual(['read', 'other', 'other', 'change', 'change']);
  expect(['getIssue', 'get_issue', 'search', 'look_up-User.name'].map(toolNoun)).toEqual([
    'issue',
    'issue',
    'search',
    'look up user name',
  ]);
  expect(oneLine('Short. But this\n sentence is long enough. The rest is not read.', 50)).toBe(
    'Short. But this sentence is long enough.',
  );
  expect(oneLine('one two three', 8)).toBe('one two…');
});

test('documentation is summed up in a sentence', () => {
  expect(
    docsSummary('# Acme\n\nToo short\n\n> Acme *moves* [parcels](https://a.b) around\n> the world.'),
  ).toBe('Acme moves parcels around the world.');
  expect(docsSummary('<html><head><meta content="Tools &amp; more for you" name="Description"></head>')).toBe(
    'Tools & more for you',
  );
  expect(docsSummary('<html><body>No description anywhere here</body></html>')).toBe('');
  expect(docsCandidates('http://acme.example', 'https://mcp.acme.example/x')).toEqual([
    'https://mcp.acme.example/llms.txt',
  ]);
});

test('a card is kept until the server offers something else, or a week has passed', async () => {
  let asked = 0;
  const site = await serveOnLoopback((_request, response) => {
    asked++;
    response.end('Acme moves parcels around the world.');
  });
  vi.stubEnv('DORVANE_OUTSIDE_ORIGIN', site.origin);
  const now = Date.now();
  const [first, shared] = await Promise.all([exploreServer(OFFER, { now }), exploreServer(OFFER, { now })]);
  expect([asked, shared, first.docsFrom]).toEqual([1, first, 'https://acme.example/llms.txt']);
  const sameWords = { ...OFFER, tools: [], instructions: null, description: 'New words' };
  expect(fingerprintOf(sameWords)).toBe(first.fingerprint);
  await exploreServer(sameWords, { now: now + 7 * DAY_MS - 1 });
  expect(asked).toBe(1);
  await exploreServer(OFFER, { now: now + 7 * DAY_MS });
  await exploreServer({ ...OFFER, tools: [tool('new')] }, { now });
  await exploreServer(OFFER, { now, force: true });
  expect(asked).toBe(4);

  const [file = ''] = readdirSync(dataPath('mcp-cards'));
  expect(JSON.parse(readFileSync(dataPath('mcp-cards', file), 'utf8'))).toMatchObject({ slug: 'acme' });
  // A server that is removed while it is explored leaves no card behind.
  const late = exploreServer(OFFER, { force: true });
  dropCard('acme');
  await late;
  expect([cardFor('acme'), readdirSync(dataPath('mcp-cards'))]).toEqual([undefined, []]);
  writeFileSync(dataPath('mcp-cards', 'x.json'), '{"slug":"x","text":"no fingerprint"}');
  expect(cardFor('x')).toBe(undefined);
  await site.close();
});
