// The agent's own browser: the real DevTools server with a real Chromium.
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { once } from 'node:events';
import { pathToFileURL } from 'node:url';
import { afterAll, afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { buildExtension } from '../../../../../scripts/build/build-extension.ts';
import { chromiumAtHand } from '../../../../../test/support/browser/chromium-at-hand.ts';
import { Desktop } from '../../../../../test/support/e2e/desktop.ts';
import { textsBelow } from '../../../../../test/support/e2e/texts-below.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { asNumber, asRecord } from '../../../../shared/basics/records.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { openLease } from '../../../agent/tools/sharing/leases.ts';
import { backgroundPageLock } from '../../../agent/tools/sharing/resource-locks.ts';
import { contextOutsideRun, type Tool, type ToolResult } from '../../../agent/tools/tool.ts';
import { noteMade } from '../../../agent/store/made-files.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { fillSecret, listPages } from './pages.ts';
import { browserOn, profileFolder } from './profile.ts';
import { backgroundMode } from './running.ts';
import { handBack, stopBackgroundBrowser, takeOver } from './take-over.ts';
import { backgroundTools } from './tools.ts';
import { openWatch } from '../watch/watch-window.ts';

const helper = vi.hoisted(() => ({ folder: '' }));
vi.mock(import('../../browser/pairing/own-extension.ts'), async (load) => ({
  ...(await load()),
  extensionFolder: () => helper.folder,
}));
beforeAll(async () => {
  helper.folder = mkdtempSync(join(tmpdir(), 'dorvane-helper-'));
  await buildExtension(helper.folder);
});
afterAll(() => rmSync(helper.folder, { recursive: true, force: true }));

const host = useFakeHost();
beforeEach(() => void chromiumAtHand());
afterEach(stopBackgroundBrowser);

const CARD = '4111111111111111';

/** Answers every address with a form, above what was sent to it. */
const site: Server = createServer((request, response) => {
  const { pathname, searchParams } = new URL(request.url ?? '', 'http://site.test');
  response.setHeader('content-type', 'text/html; charset=utf-8');
  response.end(`<title>Shop ${pathname}</title><p>Got ${searchParams.get('email') ?? 'nothing'}.</p>
    <p>Card ${searchParams.get('card')?.replace(/(.{4})(?=.)/g, '$1 ') ?? ''}</p>
    <form action="/paid"><label>Email <input name="email"></label><label>Card number <input name="card"></label>
    <label>CVC <input name="cvc"></label><button>Pay now</button></form>`);
});
let address = '';

beforeAll(async () => {
  await once(site.listen(0, '127.0.0.1'), 'listening');
  address = `http://127.0.0.1:${asNumber(asRecord(site.address()).port)}`;
});
afterAll(() => void site.close());

function toolFor(verb: string): Tool {
  const tool = backgroundTools.find(({ name }) => name === `background.${verb}`);
  if (!tool) throw new Error(`no tool background.${verb}`);
  return tool;
}

function use(verb: string, args = {}): Promise<ToolResult> {
  return toolFor(verb).run(args, contextOutsideRun());
}

/** The uid of a control in a reading. */
function uidOf(reading: string, control: string): string {
  const line = reading.split('\n').find((text) => text.includes(control));
  return /uid=(\S+)/.exec(line ?? '')?.[1] ?? 'none';
}

const pidOfBrowser = () => Number(browserOn(profileFolder())?.split('-').at(-1));

test('a page that the run has written is shown as its user will see it, and no other file of theirs', async () => {
  const folder = host().app.paths.documents;
  const put = (name: string, text: string) => {
    const path = join(folder, name);
    writeFileSync(path, text);
    return path;
  };
  put('days.js', "document.querySelector('h1').textContent = '75 days'");
  put('private.txt', 'nobody else');
  put(
    'photo.svg',
    '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="30"><rect width="40" height="30"/></svg>',
  );
  const page = put(
    'birthday.html',
    `<h1></h1><script src="days.js"></script><p></p><iframe src="private.txt"></iframe><img src="photo.svg"><h2></h2>
     <table><tr><th>Day<th>Price<th>Seats<tr><td>Monday<td><td>4</table>
     <script>
       fetch('private.txt').then((answer) => answer.text()).then((text) => document.querySelector('p').textContent = 'read ' + text)
       onload = () => {
         const photo = document.querySelector('img');
         const canvas = document.createElement('canvas');
         canvas.getContext('2d').drawImage(photo, 0, 0);
         let copy = 'no copy';
         try { copy = canvas.toDataURL(); } catch {}
         document.querySelector('h2').textContent = photo.naturalWidth + ' wide, ' + copy;
       };
     </script>`,
  );
  const open = (url: string) => toolFor('open').run({ url }, { ...contextOutsideRun(), runId: 'r1' });
  expect((await open(page)).text).toContain('that you have written');
  noteMade('r1', page);
  for (const url of [page, pathToFileURL(page).href]) {
    const { text } = await open(url);
    expect(text).toContain('75 days');
    expect(text).toContain('40 wide, no copy');
    expect(text).toContain('Day | Price | Seats\nMonday |  | 4\n');
    expect(text).not.toContain('nobody else');
  }
});

test('a form is filled and sent by the names of its controls, and the card number is seen by nobody', async () => {
  expect((await use('open', { url: 'shop.test' })).text).toContain('needs a full URL');
  expect(backgroundMode()).toBeNull();

  const opened = await use('open', { url: `${address}/buy` });
  expect(opened.text).toMatch(/^Opened page (\d+): Shop \/buy\n/);
  const page = (await listPages())[0]?.id ?? 0;
  const email = { page, uid: uidOf(opened.text, 'textbox "Email"'), value: 'maya@example.com' };
  expect((await use('fill', email)).text).toContain('say what you are pressing — pass "text": "Email"');
  expect((await use('fill', { ...email, text: 'Name' })).text).toContain('is "Email", not "Name"');
  expect((await use('fill', { ...email, text: 'email' })).text).toContain('value="maya@example.com"');

  const typed = await fillSecret(page, uidOf(opened.text, 'textbox "Card number"'), CARD, 'Card number');
  expect(typed.ok).toBe(true);
  await fillSecret(page, uidOf(opened.text, 'textbox "CVC"'), '127', 'CVC');
  const filled = (await use('read', { page })).text;
  expect(filled).toContain('textbox "Card number" value="[REDACTED]"');
  expect(filled).toContain('focused value="[REDACTED]"');
  expect(filled).toContain(address);

  // The card names the button itself, however little of its name the model gives.
  const pressed = (verb: string, args = {}) => toolFor(verb).pressed?.({ page, ...args });
  const payNow = expect.objectContaining({
    label: 'Pay now',
    pays: true,
    fills: 'Email: maya@example.com\nCard number: [REDACTED]\nCVC: [REDACTED]',
    site: '127.0.0.1',
  });
  expect(await pressed('click', { uid: uidOf(opened.text, 'button "Pay now"'), text: 'now' })).toEqual(
    payNow,
  );
  expect(await pressed('key', { key: 'Control+Enter' })).toEqual({ label: 'Send' });
  expect([await pressed('key', { key: 'Enter' }), await pressed('key', { key: 'Tab' })]).toEqual([
    payNow,
    null,
  ]);

  const paid = await use('click', { page, uid: uidOf(opened.text, 'button "Pay now"'), text: 'Pay now' });
  expect(paid.ok).toBe(true);
  const receipt = (await use('read', { page })).text;
  expect(receipt).toContain('Got maya@example.com.');
  for (const text of [paid.text, receipt, (await use('pages')).text, JSON.stringify(await listPages())])
    expect(text).not.toMatch(/4111[\s+]?1111/);

  await use('navigate', { page, url: `${address}/authorize?client_id=7&scope=mail` });
  const uid = uidOf((await use('read', { page })).text, 'button "Pay now"');
  expect(await pressed('click', { uid })).toMatchObject({
    label: 'Pay now',
    grants: '127.0.0.1',
  });

  const lost = await use('navigate', { page, url: 'http://127.0.0.1:1/' });
  expect(lost).toMatchObject({ ok: false, text: expect.stringContaining('Unable to navigate') });
});

test('after its browser is killed a page is opened again, and no step reaches another page', async () => {
  const first = await use('open', { url: `${address}/first` });
  await use('open', { url: `${address}/second` });
  const [one, two] = await listPages();
  process.kill(pidOfBrowser(), 'SIGKILL');
  await vi.waitUntil(() => !browserOn(profileFolder()));

  const click = { page: two?.id, uid: uidOf(first.text, 'Pay now'), text: 'Pay now' };
  expect(await use('click', click)).toMatchObject({
    ok: false,
    text: expect.stringMatching(/^NOTE: .*closed/),
  });
  const read = await use('read', { page: two?.id });
  expect(read.text).toMatch(/^## Latest page snapshot\n.*"Shop \/second"/);
  expect((await use('read', { page: one?.id })).text).toMatch(/^NOTE: .*\n## .*\n.*"Shop \/first"/);

  expect(await handBack()).toEqual({ ok: true });
  expect((await use('read', { page: one?.id })).text).toContain('handed it back');
  expect((await use('read', { page: one?.id })).text).not.toContain('NOTE');
  expect((await use('close', { page: two?.id })).text).toBe(`Closed page ${two?.id}.`);
  expect((await use('close', { page: two?.id })).text).toBe(`Page ${two?.id} was not open.`);
  expect((await use('read', { page: two?.id })).text).toContain('there is no background page');

  // The server goes, and its browser with it.
  process.kill(Number(execFileSync('ps', ['-o', 'ppid=', '-p', `${pidOfBrowser()}`])), 'SIGKILL');
  await vi.waitUntil(() => !backgroundMode());
  expect((await use('read', { page: one?.id })).text).toMatch(/^NOTE: .*closed[^]*"Shop \/first"/);

  const browser = pidOfBrowser();
  await stopBackgroundBrowser();
  expect(browserOn(profileFolder())).toBeNull();
  expect(() => process.kill(browser, 0)).toThrow();
});

test('incognito uses no sign-in of the browser, and the browser remembers nothing of it', async () => {
  await use('open', { url: `${address}/known` });
  const known = (await listPages())[0]?.id;
  setIncognito(true);
  onTestFinished(() => void setIncognito(false));
  expect((await use('open', { url: `${address}/secret-shop` })).text).toContain('Shop /secret-shop');
  const moved = await use('navigate', { page: known, url: `${address}/secret-place` });
  expect(moved.text).toMatch(/^NOTE: incognito is on\./);
  expect((await use('read', { page: known })).text).toContain('Shop /secret-place');
  expect(await listPages()).toHaveLength(2);
  await stopBackgroundBrowser();
  const stored = textsBelow(profileFolder());
  expect(stored.some((text) => text.includes(`${address}/known`))).toBe(true);
  expect(stored.filter((text) => text.includes('secret-'))).toEqual([]);
});

test('the Watch window shows a page, and its user takes the browser over and closes it', async () => {
  const desktop = await Desktop.start();
  onTestFinished(() => desktop.stop());
  vi.stubEnv('DISPLAY', desktop.env.DISPLAY);
  await use('open', { url: `${address}/buy` });
  // It comes to the front, and the first is watched all the same.
  await use('open', { url: `${address}/other` });
  const [page] = await listPages();
  openWatch();
  openWatch();
  const [watch, another] = host().windows.all();
  expect(another).toBeUndefined();
  await vi.waitUntil(() => watch?.payloads('watch:frame').length, { timeout: 20_000 });
  expect(watch?.payloads('watch:frame')[0]).toMatchObject({
    page: page?.id,
    dataUrl: expect.stringMatching(/^data:image\/jpeg;base64,\/9j/),
  });
  expect(watch?.payloads('watch:state').at(-1)).toMatchObject({
    mode: 'job',
    selected: page?.id,
    pages: [{ title: 'Shop /buy', driver: { text: 'nobody right now' } }, { title: 'Shop /other' }],
  });

  const step = openLease('run-1', 'a job');
  const lock = backgroundPageLock({ page: page?.id });
  await step.take(lock);
  const taken = takeOver();
  expect(await Promise.race([taken, sleep(200)])).toBeUndefined();
  step.release(lock);
  expect(await taken).toEqual({ ok: true });
  expect(backgroundMode()).toBe('user');
  const shown = () => desktop.run('xdotool', 'search', '--name', 'Shop').catch(() => '');
  await vi.waitUntil(shown, { timeout: 20_000 });

  // The next step waits until they are done.
  const waiting = step.take(lock);
  process.kill(pidOfBrowser(), 'SIGTERM');
  expect(await waiting).toBe(true);
  expect(backgroundMode()).toBe('job');
  step.releaseAll();
  expect((await use('read', { page: page?.id })).text).toMatch(/^NOTE: the user took[^]*"Shop \/buy"/);
  expect((await use('read', { page: page?.id })).text).not.toContain('NOTE');
}, 120_000);
