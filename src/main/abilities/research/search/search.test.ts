// Search queries, whether results are on topic, and the word-for-word search.
import { describe, expect, it, test } from 'vitest';
import { withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import { speedUpClock } from '../../../../../test/support/fast-clock.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import { couldNotLoad } from '../../../../shared/browser/protocol.ts';
import { buildExactSearch } from './exact-query.ts';
import { googleResultsFrom, renderExactResults } from './exact-results.ts';
import { bestOf, scoreResults } from './relevance.ts';
import { buildQueries } from './web-query.ts';
import { webSearch } from './web-search.ts';

describe('the queries of a request', () => {
  it.each([
    [
      'find me a masterclass on negotiation for startup founders',
      ['masterclass', 'negotiation', 'startup'],
      [
        'negotiation startup founders masterclass',
        'best masterclass negotiation startup',
        'negotiation masterclass',
      ],
      'looking for masterclass, about negotiation, startup, founders',
    ],
    [
      'looking for hotels in New York near the park',
      ['hotels', 'new york', 'new'],
      ['New York near park hotels', 'best hotels New York near', 'New York hotels'],
      'looking for hotels, about New York, near, park',
    ],
    [
      'price of iPhone 16 in Egypt',
      ['price', 'iphone 16', 'egypt'],
      ['iPhone 16 Egypt price', 'best price iPhone 16 Egypt', 'iPhone 16 price'],
      'looking for price, about iPhone 16, Egypt',
    ],
    ['need answers', ['answers'], ['answers', 'best answers'], 'looking for answers, about the request'],
    [
      'I\'m a C++ "move semantics" beginner',
      ['move semantics', 'semantics'],
      ['a C++ "move semantics" beginner', 'move semantics beginner'],
      'looking for move semantics, beginner, c++',
    ],
  ])('%s', (request, must, queries, explanation) => {
    expect(buildQueries(request)).toMatchObject({ must, queries, explanation });
  });

  it('takes the longest head noun', () => {
    expect(buildQueries('course documentation').head).toBe('documentation');
  });
});

test('results that miss most of the words are off topic, and the best of several covers most', () => {
  const must = ['masterclass', 'negotiation', 'startup'];
  expect(scoreResults('All about startups', must)).toEqual({
    score: 1 / 3,
    missing: ['masterclass', 'negotiation'],
    onTopic: false,
    advice:
      'These results do not mention "masterclass" or "negotiation", so they are probably about something else. Search again and put "masterclass" and "negotiation" in the query — do not answer from these.',
  });
  expect(scoreResults('a study of new things', ['studies', 'news'])).toMatchObject({
    missing: ['news'],
    onTopic: true,
  });
  const texts = [{ text: 'startup' }, { text: 'a startup' }, { text: 'nothing at all' }];
  expect(bestOf(texts, must).pick).toBe(texts[1]);
  expect(bestOf([], must)).toMatchObject({ pick: null, relevance: { score: 0 } });
});

describe('a word-for-word search', () => {
  const EMPTY = { query: 'x', site: '', after: '', before: '', lang: '', page: 1 };

  it.each([
    [{ site: 'https://www.Acme.test/docs/?a#b' }, 'x site:www.Acme.test/docs'],
    [{ query: ' a  SITE:acme.test ', site: 'acme.test' }, 'a SITE:acme.test'],
    [{ after: '2023-01-01', before: '2023-01-01' }, 'x after:2023-01-01 before:2023-01-01'],
    [{ query: 'x After:2020', after: '2023' }, 'x After:2020'],
  ])('%o asks for %s', (request, query) => {
    expect(buildExactSearch({ ...EMPTY, ...request })).toMatchObject({ ok: true, query });
  });

  it.each([
    [{ query: ' ' }, 'what should I search for?'],
    [{ site: 'two words' }, '"two words" is not a site — pass a domain like linkedin.com'],
    [
      { after: '2023-02-30' },
      '"after" must be a date written YYYY-MM-DD (or YYYY, YYYY-MM), not "2023-02-30"',
    ],
    [{ before: '1989' }, '"before" must be a date written YYYY-MM-DD (or YYYY, YYYY-MM), not "1989"'],
    [{ before: '2023-1' }, '"before" must be a date written YYYY-MM-DD (or YYYY, YYYY-MM), not "2023-1"'],
    [{ after: '2024', before: '2023-12-31' }, '"after" (2024) is later than "before" (2023-12-31)'],
    [{ lang: 'arab' }, '"lang" is a language code like "ar" or "en", not "arab"'],
  ])('%o is refused: %s', (request, why) => {
    expect(buildExactSearch({ ...EMPTY, ...request })).toEqual({ ok: false, why });
  });

  it('puts language and page into the address', () => {
    const urls = [
      { lang: 'zh-tw', page: 3 },
      { lang: 'EN-us', page: 0 },
      { lang: 'ara', page: 11 },
    ].map((request) => {
      const plan = buildExactSearch({ ...EMPTY, ...request });
      return plan.ok && plan.url.replace(/.*\?/, '');
    });
    const fixed = 'q=x&tbs=li:1&hl=en&pws=0';
    expect(urls).toEqual([
      `${fixed}&lr=lang_zh-TW&start=20`,
      `${fixed}&lr=lang_en`,
      `${fixed}&lr=lang_ar&start=90`,
    ]);
  });

  it('reads titles, dates and snippets', () => {
    const text = `Acme opens its second shop
      Acme News
      https://acme.test › news
      Mar 3, 2024 — The shop opened on the old square, ${'and the queue was long '.repeat(15)}
      Read more
      Beta answers
      People also ask`;
    const links = [
      {
        href: 'https://acme.test/news',
        text: 'Acme opens its second shop Acme News https://acme.test › news',
      },
      { href: 'https://acme.test/news/', text: 'Acme opens its second shop' },
      { href: 'https://beta.test/', text: 'Beta answers › all' },
      { href: 'https://gamma.test/', text: 'Not on the page › deep' },
      { href: 'https://cached.test/', text: 'Translate this page' },
    ];
    const results = googleResultsFrom(text, links);
    expect(results).toEqual([
      {
        title: 'Acme opens its second shop',
        url: 'https://acme.test/news',
        date: 'Mar 3, 2024',
        snippet: expect.stringMatching(/^The shop opened on .*[^ ]…$/),
      },
      { title: 'Beta answers', url: 'https://beta.test/' },
      { title: 'Not on the page', url: 'https://gamma.test/' },
    ]);
    expect(results[0]?.snippet?.length).toBeLessThanOrEqual(318);
    expect(renderExactResults('x', 1, results)).toContain(
      '\n2. Beta answers\n   https://beta.test/\n3. Not on the page\n',
    );
    expect(renderExactResults('x', 2, [])).toMatch(
      /^Google \(verbatim\) found nothing for: x \(page 2\)\nHINT/,
    );
  });
});

describe('the search tool', () => {
  useFakeHost();

  it('tries wordings until the results are on topic, and says what it tried', async () => {
    const helper = await withScriptedHelper();
    let tab = 0;
    const filler = 'Nothing to see here. '.repeat(20);
    const pages = [filler, `${filler} A masterclass in negotiation`];
    helper
      .on('tabs.open', () => ({ tabId: ++tab }))
      .on('page.read', ({ tabId }) => ({ text: pages[Number(tabId) - 1] }))
      .on('page.links', () => ({
        links: [
          { href: 'https://duckduckgo.com/settings', text: 'Search Settings' },
          { href: 'https://acme.test/class/how-to-agree', text: 'https://acme.test › class › how-to…' },
          { href: 'https://acme.test/class/how-to-agree', text: 'How to agree' },
        ],
      }));
    const args = { query: 'a masterclass on negotiation', ai: false };
    const { text } = await webSearch(args, toolContext());
    expect(text).toMatch(
      /^searched the web for "negotiation masterclass" \(also tried "a masterclass on negotiation"\) — looking for masterclass, about negotiation\n\ntop results:\n- https:\/\/acme\.test\/class\/how-to-agree\n- How to agree\n\nNothing/,
    );
    expect(text).not.toContain('WARNING');
    await expect.poll(() => helper.sent('tabs.close')).toMatchObject([{ tabId: 1 }, { tabId: 2 }]);
  });

  it('closes the tabs of pages that did not load, and gives the last reason', async () => {
    const helper = await withScriptedHelper();
    let tab = 0;
    helper.on('tabs.open', () => {
      throw new Error(couldNotLoad('https://duckduckgo.com/', ++tab));
    });
    const { text } = await webSearch({ query: 'a guide to tea', ai: false }, toolContext());
    expect(text).toMatch(
      /^FAILED: the search for "a guide to tea" came back empty — https:\/\/duckduckgo\.com\/ could not be loaded\. HINT/,
    );
    await expect.poll(() => helper.sent('tabs.close')).toHaveLength(tab);
  });

  it('leaves a robot check to the person, and takes results about one for what they are', async () => {
    const helper = await withScriptedHelper();
    speedUpClock();
    const read = {
      url: 'https://www.google.com/search?q=x',
      text: 'How does reCAPTCHA work?\nIt is not a robot',
    };
    let links = [{ href: 'https://acme.test/', text: 'How does reCAPTCHA work?' }];
    helper
      .on('tabs.open', () => ({ tabId: 4 }))
      .on('page.read', () => read)
      .on('page.links', () => ({ links }));
    const search = async () => (await webSearch({ query: 'recaptcha', exact: 'true' }, toolContext())).text;
    expect(await search()).toContain('1. How does reCAPTCHA work?\n   https://acme.test/');
    await expect.poll(() => helper.sent('tabs.close')).toHaveLength(1);

    links = [];
    expect(await search()).toMatch(
      /^FAILED \[CAPTCHA\]: .* The Google tab is now in front of the user\. HINT/,
    );
    await expect.poll(() => helper.sent('tabs.activate')).toMatchObject([{ tabId: 4 }]);
    expect(helper.sent('tabs.close')).toHaveLength(1);

    read.text = '';
    expect(await search()).toMatch(
      /^FAILED: Google's results page for recaptcha could not be read \(it stayed empty\)/,
    );
  });
});
