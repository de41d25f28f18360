// Connecting Google from the page, through a real browser, to an OAuth server that stands in for Google.
import { chromium, type Page } from '@playwright/test';
import { findChromium } from '../../../src/platform/installed-chromium.ts';
import { googleAccountOf, startGoogleStandIn } from '../../support/connections/google-stand-in.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { textsBelow } from '../../support/e2e/texts-below.ts';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click();

test('two Google accounts are connected, outlast a restart, and keep their tokens to themselves', async ({
  launch,
  desktop,
  outside,
}, info) => {
  test.slow();
  const google = await startGoogleStandIn();
  const browser = await chromium.launch({ executablePath: findChromium() });
  const options = { signedIn: true, settings: SETTLED_IN, env: google.environment };
  const first = await launch(options);
  let page = await first.page('main-window');
  await showRoute(page, 'integrations');
  await press(page, 'Google: Set it up');
  await page.getByLabel('Client id').fill('client-1.apps.test');
  await page.getByLabel('Client secret').fill('GOCSPX-secret');
  await press(page, 'Save');
  await expect(page.getByRole('button', { name: 'Connect 6 Google services' })).toBeVisible();
  await page.screenshot({ path: info.outputPath('products.png'), animations: 'disabled' });

  /** Presses a button that leads to Google, and agrees there. */
  const agreeAfter = async (name: string) => {
    const before = desktop.opened().length;
    await press(page, name);
    const consent = await browser.newPage();
    await consent.goto(await until('the consent page', () => desktop.opened()[before]));
    await expect(consent.getByRole('heading', { name: 'Google is connected' })).toBeVisible();
  };
  await agreeAfter('Connect 6 Google services');
  google.user = 'nora@work.test';
  await agreeAfter('Add another Google account');
  const accounts = page.getByRole('dialog').getByRole('listitem');
  await expect(accounts.filter({ hasText: 'nora@home.test — used unless you name another' })).toBeVisible();
  await expect(accounts.filter({ hasText: 'nora@work.test' })).toBeVisible();
  await page.screenshot({ path: info.outputPath('accounts.png'), animations: 'disabled' });
  await first.quit();

  const calls: string[] = [];
  let status = 200;
  outside.answer('', (request, response) => {
    if (request.headers.authorization) calls.push(googleAccountOf(request.headers.authorization));
    response.writeHead(status, { 'content-type': 'application/json' }).end('{}');
  });
  const app = await launch({ env: google.environment });
  page = await app.page('main-window');
  await showRoute(page, 'integrations');
  await expect(page.getByText('6 connected: Google Calendar, Gmail')).toBeVisible();
  await press(page, 'Google: Manage');
  await press(page, 'Test connection');
  await expect(page.getByText('Every connected Google product answered.')).toBeVisible();
  expect(calls.toSorted()).toEqual([...Array(6).fill('nora@home.test'), ...Array(6).fill('nora@work.test')]);

  google.end('nora@home.test');
  google.end('nora@work.test');
  status = 401;
  await press(page, 'Test connection');
  await expect(page.getByText('Gmail: Reconnect needed').first()).toBeVisible();
  await expect(page.getByText('reconnect needed', { exact: true }).first()).toBeVisible();

  const content = await page.content();
  // The browser's cache changes until then.
  await app.quit();
  const shown = [...textsBelow(desktop.folder), first.output, app.output, content];
  const leaked = google.tokens.filter((token) => token && shown.some((text) => text.includes(token)));
  expect([google.tokens.length > 0, leaked]).toEqual([true, []]);
  await browser.close();
  await google.stop();
});
