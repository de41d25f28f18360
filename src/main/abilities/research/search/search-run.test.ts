// The web search in the person's own browser, with the real helper, on stand-ins for the search pages.
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { done, steps, toldToModel } from '../../../../../test/support/agent/replies.ts';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import { runTyped, useAgent } from '../../../../../test/support/agent/use-agent.ts';
import { StandInWeb } from '../../../../../test/support/browser/stand-in-web.ts';
import { useUserBrowser } from '../../../../../test/support/browser/use-user-browser.ts';
import { browserCommand } from '../../browser/bridge/commands.ts';
import { registerResearch } from '../register.ts';
import { webSearch } from './web-search.ts';

const api = useAgent();
const browsers = useUserBrowser();

const SENTENCE = 'Press Export in the menu of the board, and choose the format that you want. ';
/** Three pieces, a moment apart, and what Google prints under a finished answer. */
const STREAMED_ANSWER = `<title>Google Search</title><p>AI Mode</p><p id="working">Thinking…</p><p id="answer"></p>
  <a href="https://www.google.com/url?q=https%3A%2F%2Facme.test%2Fhelp%23export&sa=U">How to export a board</a>
  <script>
    let piece = 0;
    const timer = setInterval(() => {
      answer.textContent += '${SENTENCE}';
      if (++piece < 3) return;
      clearInterval(timer);
      working.remove();
      document.body.append('AI responses may include mistakes');
    }, 400);
  </script>`;
const RESULTS = `<title>Results</title><a href="https://acme.test/help">https://acme.test › help</a>
  <a href="https://acme.test/help">How to export a board</a><p>${SENTENCE.repeat(6)}</p>`;
const CONSENT =
  '<p>Before you continue to Google</p><button onclick="document.title = 1">Accept all</button>';

beforeEach(() => registerResearch());

/** The person's browser on its own page, with Google and DuckDuckGo in it. */
async function browserOn(pages: StandInWeb['pages']) {
  const web = await StandInWeb.start();
  onTestFinished(() => web.close());
  web.pages = pages;
  const sites = ['www.google.com', 'duckduckgo.com', 'mine.test'];
  vi.stubEnv('DORVANE_ADDRESS_GOOGLE_SEARCH', 'https://www.google.com/search');
  vi.stubEnv('DORVANE_ADDRESS_WEB_SEARCH', 'https://duckduckgo.com/');
  const { context } = await browsers.paired(web.browserArgs(...sites));
  const own = await context.newPage();
  await own.goto('https://mine.test/');
  const before = context.pages().length;
  return {
    web,
    context,
    visitsTo: (host: string) => web.visits.filter(({ hostname }) => hostname === host).length,
    async leftAlone() {
      await expect.poll(() => context.pages().length).toBe(before);
      expect(await browserCommand('tabs.current')).toMatchObject({ result: { url: 'https://mine.test/' } });
    },
  };
}

test('a search waits for the whole answer; when Google wants consent, the results page answers instead', async () => {
  let google = STREAMED_ANSWER;
  const { visitsTo, leftAlone } = await browserOn(({ hostname }) =>
    hostname === 'www.google.com' ? google : RESULTS,
  );
  api().provider.chat.next(steps(['web.search', { query: 'how to export a board' }]), done());
  await runTyped('find out how to export a board');
  const told = toldToModel(api().provider);
  expect(told).toContain(SENTENCE.repeat(3).trim());
  expect(told).toContain('top results:\n- https://acme.test/help\n- How to export a board');
  await leftAlone();

  google = CONSENT;
  const search = async () => (await webSearch({ query: 'export a board' }, toolContext())).text;
  expect(await search()).toContain('top results:\n- https://acme.test/help\n- How to export a board');
  expect(visitsTo('www.google.com')).toBe(2);
  expect(await search()).toMatch(/^searched the web for /);
  expect(visitsTo('www.google.com')).toBe(2);
  await leftAlone();
});

test('no tab is left by a search that is stopped, or whose site is down', async () => {
  const { context, web, leftAlone } = await browserOn(({ hostname }) =>
    hostname === 'duckduckgo.com' ? null : '<p>AI Mode</p>',
  );
  const stop = new AbortController();
  const searching = webSearch({ query: 'tea' }, toolContext({ signal: stop.signal }));
  await expect.poll(() => web.visits.length).toBe(2);
  stop.abort();
  expect((await searching).text).toBe('FAILED: cancelled');
  await leftAlone();

  const { text } = await webSearch({ query: 'a guide to tea', ai: false }, toolContext());
  expect(text).toMatch(
    /^FAILED: the search for "a guide to tea" came back empty — .* could not be loaded\. HINT/,
  );
  await leftAlone();
  expect(context.pages().map((page) => page.url())).not.toContain('chrome-error://chromewebdata/');
});

test('an exact search reads a page like Google’s, and leaves a robot check alone', async () => {
  const result = (title: string, site: string, words: string) => `<div><a href="https://${site}/a">
    <h3>${title}</h3><div>${site}</div><cite>https://${site} › a</cite></a><div>${words}</div></div>`;
  let page = `<a href="https://www.google.com/maps">Google Maps and more</a>
    ${result('The shop on the old square', 'acme.test', '<span>3 Mar 2024</span> — It sells <em>green</em> tea.')}
    ${result('Tea, and where to buy it', 'beta.test', 'A list of shops that are open late.')}`;
  const { context, leftAlone } = await browserOn(() => page);
  const search = async () =>
    (await webSearch({ query: '"green tea"', exact: true, site: 'acme.test' }, toolContext())).text;
  expect(await search()).toBe(
    `Google (verbatim) results for: "green tea" site:acme.test — page 1

1. The shop on the old square
   https://acme.test/a
   3 Mar 2024 — It sells green tea.
2. Tea, and where to buy it
   https://beta.test/a
   A list of shops that are open late.

More: the same call with "page": 2. A result is what a page says about itself — page.read it before relying on it.`,
  );
  await leftAlone();

  page = `<title>Check</title><p>I'm not a robot</p><input type="checkbox" onclick="document.title = 'clicked'">`;
  expect(await search()).toMatch(/^FAILED \[CAPTCHA\].*\(\d+\) is open in the background/);
  expect(await browserCommand('tabs.current')).toMatchObject({ result: { url: 'https://mine.test/' } });
  expect(await Promise.all(context.pages().map((tab) => tab.title()))).toContain('Check');
});
