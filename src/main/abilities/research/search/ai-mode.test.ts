// Google's AI Mode page, as it is read and as it is asked.
import { beforeEach, describe, expect, it, test } from 'vitest';
import { withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { speedUpClock } from '../../../../../test/support/fast-clock.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { couldNotLoad } from '../../../../shared/browser/protocol.ts';
import {
  aiAnswerText,
  aiModeBlocked,
  aiModeUrl,
  aiOverviewIn,
  answerIsFinal,
  readAiMode,
  renderAiAnswer,
} from './ai-mode-page.ts';
import { aiModeSearch, resetAiMode } from './ai-mode-search.ts';
import { sourcesFrom } from './sources.ts';

const PAGE = 'https://www.google.com/search?udm=50&q=x';
const ANSWER = 'Open the settings, choose Export, and pick the format that you want. '.repeat(3).trim();
const FINISHED = `${ANSWER}\nAI responses may include mistakes. Learn more`;

describe('the page', () => {
  it.each([
    ['https://consent.google.com.eg/ml?continue=x', '', 'consent'],
    [PAGE, 'Before you continue to Google', 'consent'],
    ['https://www.google.com/sorry/index?continue=x', '', 'captcha'],
    ['https://accounts.google.com/v3', '', 'signin'],
    [PAGE, 'Sign in to continue to AI Mode', 'signin'],
    [PAGE, 'AI Mode isn’t currently available', 'unavailable'],
    [PAGE, 'This is not available in your country', 'unavailable'],
    [PAGE, `This is not available in your country. ${'word '.repeat(300)}`, undefined],
    ['https://www.google.co.uk/search?q=x&udm=500', '', 'unavailable'],
    [PAGE, '', undefined],
    ['https://google.evil.test/search?q=x', '', undefined],
    // An answer about a refusal is none.
    [PAGE, `AI Mode is not available in some schools. ${FINISHED}`, undefined],
  ])('%s, %s: %s', (url, text, kind) => {
    expect(aiModeBlocked(url, text)?.kind).toBe(kind);
  });

  it('keeps the answer and leaves out what is around it', () => {
    const text = `AI Mode\nAll\nHow do I export?\r\n\n\n\nFirst  line\n12 sites\n·\n+3\n\n\nSecond line\nLooking at 4 pages...\nAsk a follow-up question\n`;
    expect(aiAnswerText(text, 'how do I EXPORT')).toBe('First line\n\nSecond line');
  });

  it('takes an answer as final once the page says so, or once it stands still', () => {
    const read = (text: string) => readAiMode({ url: PAGE, text });
    expect(read('AI Mode\nx')).toMatchObject({ state: 'streaming' });
    expect(read('Something else')).toMatchObject({ state: 'empty' });
    expect(read('a'.repeat(159)).state).toBe('empty');
    expect(answerIsFinal(read(FINISHED), '')).toBe(true);
    expect(answerIsFinal(read(ANSWER), '')).toBe(false);
    expect(answerIsFinal(read(ANSWER), ANSWER)).toBe(true);
    expect(answerIsFinal(read(`${FINISHED}\nSearching…`), ANSWER)).toBe(false);
  });

  it('unwraps its links, and lists each outside page once', () => {
    const links = [
      {
        href: 'https://www.google.com/url?q=https%3A%2F%2Fwww.acme.test%2FHelp%23top&sa=U',
        text: 'Acme  help',
      },
      { href: 'https://www.acme.test/help/', text: 'Again' },
      { href: 'https://www.google.com/url?url=https://maps.google.com/', text: 'Google’s own' },
      { href: 'https://fonts.gstatic.com/x', text: 'Google’s own' },
      { href: 'https://www.beta.test/', text: 'https://www.beta.test' },
      { href: 'javascript:void 0' },
      null,
    ];
    expect(sourcesFrom(links)).toEqual([
      { url: 'https://www.acme.test/Help', title: 'Acme help' },
      { url: 'https://www.beta.test/', title: 'beta.test' },
    ]);
    expect(sourcesFrom(Array.from({ length: 9 }, (_, n) => ({ href: `https://a${n}.test` })))).toHaveLength(
      8,
    );
  });

  it('renders a long answer cut, and finds the summary of an ordinary results page', () => {
    const text = renderAiAnswer('q', `${'a'.repeat(5000)}b`, [], true);
    expect(text).toContain(`(it was still writing when read — the end may be missing)`);
    expect(text).toContain(`${'a'.repeat(5000)} …\n\n(no source links could be read from the page)`);
    const summary =
      'A summary that is long enough to count as one, because it says more than a heading would.';
    expect(aiOverviewIn(`All\nAI Overview\n${summary}\nPeople also ask\nmore`)).toBe(summary);
    expect(aiOverviewIn(`AI Overview\n${summary.slice(0, 79)}`)).toBe('');
    expect(aiOverviewIn(summary)).toBe('');
  });
});

describe('a search', () => {
  useFakeHost();
  beforeEach(resetAiMode);

  test('waits out the answer, and closes its tab', async () => {
    const lines = consoleLines();
    const helper = await withScriptedHelper();
    speedUpClock();
    const texts = ['AI Mode\nThinking…', ANSWER.slice(0, 170), ANSWER, ANSWER];
    helper.on('tabs.open', () => ({ tabId: 7 }));
    helper.on('page.read', () => ({ url: PAGE, text: texts.shift() }));
    helper.on('page.links', () => ({ links: [{ href: 'https://acme.test/', text: 'Acme help' }] }));
    const question = 'how to export my secret board & more';
    expect(await aiModeSearch(` ${question} `)).toEqual({
      ok: true,
      text: expect.stringMatching(
        /top results:\n- https:\/\/acme\.test\/\n- Acme help\n\nThis is Google's AI/,
      ),
      sources: 1,
      partial: false,
      answer: expect.stringContaining('choose Export'),
      links: ['https://acme.test/'],
    });
    expect(helper.sent('tabs.open')).toMatchObject([
      { url: aiModeUrl(question), active: false, wait: false },
    ]);
    expect(aiModeUrl(question)).toMatch(/\?udm=50&q=how%20to%20export%20my%20secret%20board%20%26%20more$/);
    await expect.poll(() => helper.sent('tabs.close')).toMatchObject([{ tabId: 7 }]);
    expect(lines.join('\n')).not.toContain('secret');
  });

  test('takes a list of pages for no answer', async () => {
    const helper = await withScriptedHelper();
    speedUpClock();
    const text = `Results\nHow to export\n${'Press Export in the menu. '.repeat(10)}`;
    helper.on('tabs.open', () => ({ tabId: 7 })).on('page.read', () => ({ url: PAGE, text }));
    helper.on('page.links', () => ({ links: [{ href: 'https://acme.test/', text: 'How to export' }] }));
    expect(await aiModeSearch('x')).toEqual({ ok: false, why: 'Google listed pages and wrote no answer' });
  });

  test('rests after a refusal, or after two failures in a row, but not after a stop', async () => {
    const helper = await withScriptedHelper();
    speedUpClock();
    let page = { url: PAGE, text: 'AI Mode' };
    helper.on('tabs.open', () => ({ tabId: 7 })).on('page.read', () => page);
    const stop = new AbortController();
    const stopped = aiModeSearch('x', stop.signal);
    stop.abort();
    expect(await stopped).toEqual({ ok: false, why: 'cancelled' });

    const late = { ok: false, why: 'no answer within 2s (AI Mode has not written enough yet)' };
    expect(await aiModeSearch('x', undefined, 2000)).toEqual(late);
    expect(await aiModeSearch('x', undefined, 2000)).toEqual(late);
    expect(await aiModeSearch('x')).toEqual({ ok: false, why: 'AI Mode was unavailable a moment ago' });

    resetAiMode();
    page = { url: 'https://consent.google.com/m', text: '' };
    expect(await aiModeSearch('x')).toMatchObject({ why: 'Google is showing its cookie consent page' });
    expect(await aiModeSearch('x')).toMatchObject({ why: 'AI Mode was unavailable a moment ago' });
    await expect.poll(() => helper.sent('tabs.close')).toHaveLength(helper.sent('tabs.open').length);
  });

  test('closes the tab of a page that did not load', async () => {
    const helper = await withScriptedHelper();
    helper.on('tabs.open', ({ url }) => {
      throw new Error(couldNotLoad(String(url), 9));
    });
    expect(await aiModeSearch('x')).toMatchObject({ ok: false });
    await expect.poll(() => helper.sent('tabs.close')).toMatchObject([{ tabId: 9 }]);
  });
});
