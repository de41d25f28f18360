// Tool servers in the running program: added in Settings and on the Integrations page, and used by the agent.
import { createServer } from 'node:http';
import { once } from 'node:events';
import path from 'node:path';
import { chromium, type Page } from '@playwright/test';
import { findChromium } from '../../../src/platform/installed-chromium.ts';
import { asNumber, asRecord, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import {
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  steps,
  toldToModel,
  turnCalls,
} from '../../support/agent/replies.ts';
import { pairScriptedHelper } from '../../support/e2e/browser-bridge.ts';
import { processesUsing, until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { runTask } from '../../support/e2e/run-task.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { textsBelow } from '../../support/e2e/texts-below.ts';
import type { ScriptedProvider } from '../../support/local-api/scripted-provider.ts';
import { startSdkServer } from '../../support/mcp/sdk-server.ts';

const EVERYTHING = path.resolve('node_modules/@modelcontextprotocol/server-everything/dist/index.js');
const SETTINGS = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS };

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click();

async function openSettings(page: Page): Promise<void> {
  await showRoute(page, 'settings/agent');
  await page.getByRole('button', { name: 'More settings' }).last().click();
}

/** Runs the steps in one turn, and gives what the model was told of them. */
async function run(
  page: Page,
  provider: ScriptedProvider,
  ...calls: [string, UnknownRecord?][]
): Promise<string> {
  const task = `Task ${turnCalls(provider).length}`;
  provider.chat.next(steps(...calls), done());
  await runTask(page, task);
  return toldToModel(provider);
}

const systemPrompt = (provider: ScriptedProvider) => turnCalls(provider).at(-1)?.system ?? '';

test('a program added by its command serves the agent, and ends with Dorvane', async ({
  launch,
  provider,
  desktop,
}, info) => {
  test.slow();
  answerSideCalls(provider);
  const local = createServer((_request, response) =>
    response.end('<title>Local page</title><h1>Hello there</h1>'),
  );
  await once(local.listen(0, '127.0.0.1'), 'listening');
  const localUrl = `http://127.0.0.1:${asNumber(asRecord(local.address()).port)}/`;

  const app = await launch({
    signedIn: true,
    settings: SETTINGS,
    env: { DORVANE_LLM_EXTRA_KEY: 'sk-only-ours' },
  });
  const page = await app.page();
  await openSettings(page);
  await press(page, 'Add a server');
  await page.getByLabel('name', { exact: true }).fill('Everything');
  await page.getByLabel('command, e.g. npx').fill(process.execPath);
  await page.getByLabel('arguments').fill(EVERYTHING);
  await page.getByLabel('arguments').press('Enter');
  await page.getByRole('switch', { name: 'Everything' }).click();
  await expect(page.getByText(/^Running — \d+ tools$/)).toBeVisible({ timeout: 30_000 });
  await page.getByText('EXTRA TOOLS FOR THE AGENT').scrollIntoViewIfNeeded();
  await page.screenshot({ path: info.outputPath('settings.png'), animations: 'disabled' });

  const told = await run(
    page,
    provider,
    ['mcp.everything.echo', { message: 'from the agent' }],
    ['mcp.everything.get-env'],
    ['mcp.everything.resource_read', { uri: 'demo://resource/dynamic/text/1' }],
    ['mcp.everything.prompt_get', { name: 'args-prompt', arguments: { city: 'Cairo' } }],
  );
  expect(systemPrompt(provider)).toContain('mcp.everything.get-sum {');
  for (const part of ['Echo: from the agent', 'PATH', 'Resource 1', 'Cairo']) expect(told).toContain(part);
  expect(told).not.toContain('sk-only-ours');

  await showRoute(page, 'integrations');
  await press(page, 'Custom connectors: Manage');
  await page
    .getByRole('group', { name: 'Everything' })
    .getByRole('button', { name: 'What it can do' })
    .click();
  await page.getByRole('checkbox', { name: 'Use Get Sum Tool' }).uncheck();
  await page.screenshot({ path: info.outputPath('connectors.png'), animations: 'disabled' });
  await until('the switch to take effect', async () => {
    const answer = await run(page, provider, ['mcp.everything.get-sum', { a: 1, b: 2 }]);
    return !answer.includes('The sum of') && !systemPrompt(provider).includes('mcp.everything.get-sum {');
  });
  await page.keyboard.press('Escape');

  await openSettings(page);
  await page.getByLabel('arguments').fill("-e throw/**/Error('No')");
  await page.getByRole('switch', { name: 'Chrome DevTools' }).click();
  await expect(page.getByText('everything stopped: Error: No')).toBeVisible({ timeout: 30_000 });
  await expect(page.getByText(/^Running — \d+ tools$/)).toBeVisible({ timeout: 60_000 });

  const opened = await run(page, provider, ['mcp.chrome_devtools.new_page', { url: localUrl }]);
  expect(opened).toContain('Local page');
  await pairScriptedHelper(app);
  await until('the tools to be withheld', async () =>
    (await run(page, provider, ['mcp.chrome_devtools.list_pages'])).includes('FAILED [REFUSED]'),
  );
  expect(systemPrompt(provider)).not.toContain('mcp.chrome_devtools.');

  const servers = () => {
    const here = processesUsing(desktop.folder);
    return processesUsing('chrome-devtools-mcp').filter((pid) => here.includes(pid));
  };
  // The server's own, and its browser's.
  expect(servers().length).toBeGreaterThan(1);
  await app.quit();
  await until('every server to be gone', () => servers().length === 0);
  local.close();
});

test('a server on the web is signed in to through the browser, and stays so after a restart', async ({
  launch,
  provider,
  desktop,
}, info) => {
  test.slow();
  answerSideCalls(provider);
  const peer = await startSdkServer({ signIn: true });
  const browser = await chromium.launch({ executablePath: findChromium() });
  const first = await launch({ signedIn: true, settings: SETTINGS });
  let page = await first.page();
  await showRoute(page, 'integrations');
  await press(page, 'Custom connectors: Manage');
  await page.getByLabel('Server address').fill(peer.url);
  await page.getByLabel('Server address').press('Enter');

  const consent = await browser.newPage();
  await consent.goto(await until('the sign-in page', () => desktop.opened()[0]));
  await expect(consent.getByRole('heading', { name: 'Connected' })).toBeVisible();
  await expect(page.getByText('3 tools (1 can change things), 0 resources, 0 prompts')).toBeVisible();
  await press(page, 'What it can do');
  await page.screenshot({ path: info.outputPath('signed-in.png'), animations: 'disabled' });
  await first.quit();

  const app = await launch();
  page = await app.page();
  const look = 'mcp.127_0_0_1.look';
  await until('the server to be connected again', async () =>
    (await run(page, provider, [look])).includes('look is done'),
  );
  // Progress reaches the card, and Stop reaches the server.
  provider.chat.next(steps(['mcp.127_0_0_1.work']));
  await page.evaluate(`dorvane.agent.start('Take your time', 'all')`);
  await until('the progress on the card', async () =>
    JSON.stringify(await page.evaluate('dorvane.agent.desk()')).includes('A quarter is done'),
  );
  await page.evaluate('dorvane.agent.cancel()');
  await until('the server to hear of it', () => peer.events.includes('cancelled'));

  peer.signIns.end({ all: true });
  expect(await run(page, provider, [look])).toContain('FAILED [SIGN_IN]');
  await showRoute(page, 'integrations');
  await press(page, 'Custom connectors: Manage');
  await expect(page.getByText('Needs you to sign in')).toBeVisible();

  const shown = [...textsBelow(desktop.folder), first.output, app.output];
  const leaked = peer.signIns.given.filter((token) => shown.some((text) => text.includes(token)));
  expect([peer.signIns.given.length > 0, leaked]).toEqual([true, []]);
  await browser.close();
  await peer.close();
});
