// The import from other assistants, through the real helper in a real browser, from chats on this computer.
import fs from 'node:fs';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { PATIENCE } from '../../../../../test/support/agent/use-agent.ts';
import { serveAssistants } from '../../../../../test/support/browser/assistants.ts';
import { serveSite } from '../../../../../test/support/browser/site.ts';
import { useUserBrowser } from '../../../../../test/support/browser/use-user-browser.ts';
import { storedText } from '../../../../../test/support/data-folder.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { fillPlaceholders, said } from '../../../../shared/language/said.ts';
import { registerMemory, startMemory } from '../../../agent/memory/register.ts';
import { agentDesk } from '../../../agent/runs/desk/desk.ts';
import { cancelRun } from '../../../agent/runs/desk/confirmations.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { CHAT_TIMING } from './chat/progress.ts';
import { registerStyle } from '../register.ts';
import { EXPORT_PROMPT } from './sources.ts';

const host = useFakeHost();
const browsers = useUserBrowser();

beforeEach(() => {
  startMemory();
  onTestFinished(registerMemory());
  onTestFinished(registerStyle());
  const usual = { ...CHAT_TIMING };
  Object.assign(CHAT_TIMING, { pollMs: 100, stableMs: 500, recheckMs: 200 });
  onTestFinished(() => void Object.assign(CHAT_TIMING, usual));
});

/** Serves a chat for each assistant, and points the program at them. */
async function playAssistants(plays: Parameters<typeof serveAssistants>[0]) {
  const site = await serveAssistants(plays);
  onTestFinished(site.close);
  for (const [name, address] of Object.entries(site.env)) vi.stubEnv(name, address);
  return site;
}

const FIRST_PART = `<h2>Business</h2><ul><li><strong>Blue Finch</strong>: prints posters in Leeds</li>
  <li>The wifi password is swordfish-99</li></ul><h2>People</h2>`;
/** The first part, as the site itself writes it. */
const COPIED = `## Business

- **Blue Finch**: prints posters in Leeds, and frames them
- The wifi password is swordfish-99

## People`;
const REST = `<ul><li><p><strong>Sara Adel</strong>: runs the shop in Cairo</p></li></ul>`;

test('the question arrives once and whole, and what is known lands in its sections', async () => {
  const site = await playAssistants({
    chatgpt: { answers: [FIRST_PART, `<h2>People</h2>${REST}`], copied: COPIED, cutOff: true },
    claude: { answers: [] },
    gemini: { answers: ["<p>You've reached your usage limit. Try again later.</p>"] },
  });
  const browser = await browsers.paired();
  const mine = await browser.open(site.url('/mine'));

  const { summary, ok, sources } = await host().openPage().memory.importFromAssistants();
  expect(fillPlaceholders(summary)).toBe(
    'ChatGPT: 2 new or updated facts.\nClaude is not signed in, so nothing was imported from it. Sign in there and run the import again.\n' +
      `Gemini did not answer — it said "You've reached your usage limit. Try again later.". Nothing was imported from it; try again later.`,
  );
  expect([ok, ...sources.map(({ status }) => status)]).toEqual([true, 'imported', 'not-signed-in', 'failed']);

  const pages = browser.context.pages();
  const askedAt = (address: string) => pages.find((page) => page.url().endsWith(address))?.evaluate('asked');
  expect(await askedAt(':' + new URL(site.url()).port + '/')).toEqual([
    EXPORT_PROMPT,
    expect.stringMatching(/^Your last answer/),
  ]);
  expect(await askedAt('/app')).toEqual([EXPORT_PROMPT]);
  expect(await mine.evaluate('document.visibilityState')).toBe('visible');

  const section = (name: string) => fs.readFileSync(dataPath('memory', `${name}.md`), 'utf8');
  expect(section('business')).toContain('Blue Finch: prints posters in Leeds, and frames them');
  expect(section('people')).toContain('Sara Adel: runs the shop in Cairo');
  expect(storedText()).toContain('<!-- round 2 -->');
  expect(storedText()).not.toContain('swordfish');
}, 120_000);

test('Stop on the card ends it and keeps what was saved, and incognito asks nobody', async () => {
  await playAssistants({
    chatgpt: { answers: [FIRST_PART, ''], cutOff: true },
    claude: { answers: [REST] },
    gemini: { answers: [REST] },
  });
  const browser = await browsers.paired();
  const { memory } = host().openPage();
  setIncognito(true);
  expect(await memory.importFromAssistants()).toMatchObject({
    ok: false,
    summary: { values: { 0: said('Incognito is on, so nothing is remembered.') } },
  });
  expect(browser.context.pages()).toHaveLength(1);
  setIncognito(false);
  setSettings({ uiLanguage: 'ar' });

  const first = memory.importFromAssistants();
  expect(memory.importFromAssistants()).not.toBe(first);
  const card = await vi.waitUntil(
    () =>
      agentDesk().runs.find(
        ({ status }) => fillPlaceholders(status) === "Waiting for the rest of ChatGPT's answer",
      ),
    { ...PATIENCE, timeout: 60_000 },
  );
  expect(card.task).toBe('استيراد ما يعرفه عنك ChatGPT وClaude وGemini');
  cancelRun(card.id);
  const { sources, summary } = await first;
  expect(sources.map(({ status }) => status)).toEqual(['imported', 'cancelled', 'cancelled']);
  expect(fillPlaceholders(summary)).toContain(
    'ChatGPT: 1 new or updated fact.\nClaude was not asked: the import was stopped.',
  );
}, 120_000);

test('the guided import reads its own tab, whichever the user is on', async () => {
  const memories = Array.from({ length: 8 }, (_, at) => `<li>Likes the tea of shop number ${at}</li>`).join(
    '',
  );
  const site = await serveSite({
    '/': `<title>Settings</title><button onclick="document.body.innerHTML = list">Manage memories</button>
      <script>list = '<h1>Saved memories</h1><ul>${memories}</ul><p>The password is swordfish</p>'</script>`,
    '/mine': `<title>My own page</title><p>${'My own secret words, which nobody imports. '.repeat(9)}</p>`,
  });
  onTestFinished(site.close);
  vi.stubEnv('DORVANE_ADDRESS_CHATGPT_SITE', site.url(''));
  const browser = await browsers.paired();
  const mine = await browser.open(site.url('/mine'));

  const { memory } = host().openPage();
  const opened = browser.context.waitForEvent('page');
  const running = memory.importStart('chatgpt');
  await opened;
  await mine.bringToFront();
  const run = await running;
  expect(mine.url()).toBe(site.url('/mine'));
  const found = (await memory.pending(run.id)).map(({ text }) => text).join('\n');
  expect(found).toContain('Likes the tea of shop number 7');
  expect(found).not.toMatch(/secret|swordfish/);
  expect(await memory.importState()).toMatchObject({
    stage: 'review',
    blocked: [{ text: '', reason: 'a password' }],
  });
}, 120_000);
