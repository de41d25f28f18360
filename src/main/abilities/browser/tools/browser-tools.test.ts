// The tools' own rules, with a scripted helper. What they do in a browser is in extension-commands.test.ts.
import { truncateSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { done, step, toldToModel } from '../../../../../test/support/agent/replies.ts';
import { withTools } from '../../../../../test/support/agent/tools.ts';
import { runTyped, useAgent } from '../../../../../test/support/agent/use-agent.ts';
import { runTool, withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import { couldNotLoad } from '../../../../shared/browser/protocol.ts';
import { cardWords } from '../../../agent/loop/reply/card-list.ts';
import { configureBackgroundWork } from '../../../agent/tools/sharing/background-work.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { saveCredential } from '../../credentials/logins/saved-logins.ts';
import { clickAt, clickRect } from '../../desktop/pointer/cursor.ts';
import { signInTools } from './sign-in-tools.ts';

// The real pointer is moved in test/e2e/abilities/browser-helper.test.ts.
vi.mock('../../desktop/pointer/cursor.ts', () => ({
  clickAt: vi.fn<typeof clickAt>(async (landed) => ({ ok: true, landed })),
  clickRect: vi.fn<typeof clickRect>(async (landed) => ({ ok: true, landed })),
}));

const api = useAgent();

const LOCATION = {
  window: { screenX: 100, screenY: 50, outerWidth: 816, outerHeight: 690, innerWidth: 800, innerHeight: 600 },
  client: { x: 200, y: 40 },
  zoom: 1,
  devicePixelRatio: 1,
  onScreen: true,
  name: 'Next',
};

async function helperOnPage({ background = false } = {}) {
  vi.clearAllMocks();
  const tab = { tabId: 7, url: 'https://shop.test/', active: true };
  const helper = await withScriptedHelper();
  onTestFinished(configureBackgroundWork(() => ({ background, awayOnly: false, alwaysAllowed: true })));
  helper.on('tabs.list', () => [tab]).on('tabs.current', () => tab);
  helper.on('page.locate', () => LOCATION).on('page.click', () => ({ clicked: 'Next' }));
  return { helper, tab };
}

describe('page.click', () => {
  test('aims the real pointer below the toolbar', async () => {
    await helperOnPage();
    expect((await runTool('page.click', { ref: 1 })).text).toMatch(/^clicked via native/);
    expect(vi.mocked(clickAt).mock.calls).toEqual([[{ x: 308, y: 180 }]]);
  });

  test('tells of the tab that the real pointer opened', async () => {
    const { helper, tab } = await helperOnPage();
    const clicked = () => vi.mocked(clickAt).mock.calls.length > 0;
    helper.on('tabs.list', () => (clicked() ? [tab, { tabId: 8, url: 'https://shop.test/lamp' }] : [tab]));
    expect(await runTool('page.click', { ref: 1 })).toMatchObject({
      openedTab: true,
      text: expect.stringContaining('"opened":{"tabId":8,'),
    });
  });

  test.each([
    ['in background work', true, undefined],
    ['in a step that does not hold the machine', false, false],
  ])(
    'leaves the pointer alone %s, also when the page will not take the click',
    async (_, background, holdsMachine) => {
      const { helper } = await helperOnPage({ background });
      expect((await runTool('page.click', { ref: 1 }, { holdsMachine })).text).toMatch(
        /^clicked via extension/,
      );
      helper.on('page.click', () => Promise.reject(new Error('it is covered')));
      expect((await runTool('page.click', { ref: 1 }, { holdsMachine })).text).toBe('FAILED: it is covered');
      expect(helper.sent('page.locate')).toEqual([]);
    },
  );

  test('has the helper follow a link, also where the pointer is free', async () => {
    const { helper } = await helperOnPage();
    helper.on('page.locate', () => ({ ...LOCATION, isLink: true }));
    expect((await runTool('page.click', { ref: 1 })).text).toMatch(/^clicked via extension/);
    helper.on('page.click', () => Promise.reject(new Error('it is covered')));
    expect((await runTool('page.click', { ref: 1 })).text).toBe('FAILED: it is covered');
    expect([vi.mocked(clickAt).mock.calls, vi.mocked(clickRect).mock.calls]).toEqual([[], []]);
  });

  test('clicks nothing in a zoomed tab, and says why', async () => {
    const { helper } = await helperOnPage();
    helper.on('page.locate', () => ({ ...LOCATION, zoom: 1.25 }));
    expect((await runTool('page.click', { ref: 1 })).text).toMatch(
      /^FAILED: No available click method.*\nThe desktop pointer could not be used instead: the page is at 125% zoom/,
    );
    expect([vi.mocked(clickAt).mock.calls, vi.mocked(clickRect).mock.calls]).toEqual([[], []]);
  });

  test('is refused on a bank that the run reached after it began, and nobody is asked first', async () => {
    const { helper, tab } = await helperOnPage();
    helper.on('page.navigate', ({ url }) => Object.assign(tab, { url }));
    api().provider.chat.next(
      step('page.navigate', { url: 'https://secure.chase.com/' }),
      step('page.click', { text: 'Next' }),
      step('page.click', { text: 'Delete the payee' }),
    );
    api().provider.chat.always(done());
    await runTyped('look at my account', { approval: 'sends' });
    for (const refused of ['FAILED: ', 'Not done. '])
      expect(toldToModel(api().provider)).toContain(`${refused}Banking - security policy: refuse automation`);
    expect([helper.sent('page.locate'), helper.sent('page.click')]).toEqual([[], []]);
  });
});

test('page.grid describes a region, clicks a cell, and never a part that is out of view', async () => {
  const { helper } = await helperOnPage({ background: true });
  helper.on('page.region', () => ({
    ...LOCATION,
    name: 'Board',
    bounds: { x: 0, y: -100, width: 800, height: 800 },
  }));
  expect((await runTool('page.grid', { column: 1 })).text).toContain(
    '"Board" is a 8x8 grid over 800x800 pixels',
  );
  expect((await runTool('page.grid', { column: 0, row: 0 })).text).toContain('outside the viewport');
  expect(clickRect).not.toHaveBeenCalled();
  expect((await runTool('page.grid', { column: 1, row: 2 })).text).toContain(
    'cell 1,2 of "Board" with the real pointer at 258,290',
  );
  expect(helper.sent('page.region').map(({ background }) => background)).toEqual([true, false, false]);
});

test('page.read waits for a page to be built, says what it left out, reads one that stays short, and gives up on an empty one', async () => {
  const { helper } = await helperOnPage();
  const cut = { text: 'x'.repeat(100), chars: 900, truncated: true };
  const readings = [{ text: 'Loading' }, { ...cut, mainChars: 101 }, { ...cut, mainChars: 100 }];
  helper.on('page.read', () => readings.shift() ?? { text: 'Loading', url: 'https://a.test/' });
  expect((await runTool('page.read', { maxChars: 100 })).text).toMatch(
    /read 100 of 900 characters in \d+ms — 800 CHARACTERS WERE NOT SHOWN\.\nThis is the TOP/,
  );
  expect((await runTool('page.read', { maxChars: 100 })).text).toContain('is here to its end');
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const stays = (text: string) =>
    helper.on('page.read', () => {
      vi.setSystemTime(Date.now() + 4000);
      return { text, url: 'https://a.test/' };
    });
  stays('Your order is placed.');
  expect(await runTool('page.read')).toMatchObject({
    ok: true,
    text: expect.stringMatching(/\n\nYour order is placed\.\n\nThat is a short page\./),
  });
  stays('');
  expect(await runTool('page.read')).toMatchObject({ ok: false, error: { code: 'EMPTY_PAGE' } });
});

test('tabs.open leaves no tab of a page that could not be loaded', async () => {
  const { helper } = await helperOnPage();
  const url = 'https://shop.test/';
  helper.on('tabs.open', () => Promise.reject(new Error(couldNotLoad(url, 9)))).on('tabs.close', () => null);
  expect((await runTool('tabs.open', { url })).text).toBe(`FAILED: ${url} could not be loaded`);
  await vi.waitFor(() => expect(helper.sent('tabs.close')).toMatchObject([{ tabId: 9 }]));
});

test('tabs.open stays behind in background work unless the person asked to see', async () => {
  const { helper } = await helperOnPage({ background: true });
  helper.on('tabs.open', () => ({ tabId: 9 }));
  const open = async (url: string, task: string) => (await runTool('tabs.open', { url }, { task })).text;
  expect(await open('shop.test', '')).toMatch(/^FAILED \[BAD_ARGS\]/);
  expect(await open('https://shop.test', 'check my order')).toContain('now go to this tab (9)');
  expect(await open('https://shop.test', 'show me my order')).toBe('{"tabId":9}');
  expect(helper.sent('tabs.open')).toMatchObject([{ active: false }, { active: true, background: false }]);
});

test('page.attach sends nothing unless every file may go', async () => {
  const { helper } = await helperOnPage();
  const [small, large] = ['small.txt', 'large.mp4'].map((name) =>
    path.join(api().host.app.paths.documents, name),
  );
  for (const file of [small!, large!]) writeFileSync(file, 'x');
  truncateSync(large!, 20_000_001);
  const refusals = [
    [large, 'the limit for this route is 20 MB'],
    [`${small}.missing`, 'could not read'],
    [dataPath('browser-bridge-token'), 'off limits'],
  ];
  for (const [file, reason] of refusals)
    expect((await runTool('page.attach', { paths: [small, file] })).text).toContain(reason);
  expect(helper.sent('page.attach')).toEqual([]);
});

test('signin.check tells what the page needs and what is saved, keeping addresses by number apart', async () => {
  const { tab } = await helperOnPage();
  saveCredential({ host: 'http://10.0.1.1/', username: 'admin', secret: 'hidden' });
  const check = async (url: string, pageText = '') => (await runTool('signin.check', { url, pageText })).text;
  expect(await check('10.0.1.1', 'Solve the CAPTCHA or use a passkey')).toMatch(
    /^STOP — it wants Windows Hello.*\nThere is a saved login for 10\.0\.1\.1 /,
  );
  expect(await check('192.168.1.1')).toContain('NO saved login for 192.168.1.1.');
  tab.url = 'http://10.0.1.1/login';
  expect(await check('')).toContain('There is a saved login for 10.0.1.1 ');
  tab.url = '';
  expect(await check('', 'Solve the CAPTCHA')).toMatch(/^STOP — .*$/);
  expect(await check('')).toBe('no url given, and nothing on the page needs the user in person');
});

test('a card names the login that is filled in, and no field by its number', () => {
  withTools(...signInTools);
  saveCredential({ host: 'library.example', username: 'nora', secret: 'hidden' });
  const args = { url: 'https://library.example/login', usernameRef: 1, passwordRef: 2 };
  expect(cardWords([{ tool: 'signin.fill', args }]).list).toBe('address: library.example (nora)');
});

test.each([
  ['alice.github.io', 'mallory.github.io'],
  ['www.bakery.or.jp', 'www.mallory.or.jp'],
])('the saved login of %s is never typed at %s', async (own, neighbour) => {
  const { helper, tab } = await helperOnPage();
  saveCredential({ host: own, username: 'alice', secret: 'hidden' });
  tab.url = `https://${neighbour}/login`;
  const fill = async (host: string) =>
    (await runTool('signin.fill', { url: `https://${host}/`, usernameRef: 4, passwordRef: 5 })).text;
  expect(await fill(own)).toContain('refused: the tab is on');
  expect(await fill(neighbour)).toContain('there is no saved login');
  expect(helper.sent('page.type')).toEqual([]);
});
