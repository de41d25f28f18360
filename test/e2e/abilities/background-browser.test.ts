// The agent's own browser in the whole program, with its Watch window, and what is asked of an app in the user's browser.
import path from 'node:path';
import type { Page } from '@playwright/test';
import type { CredentialMetadata, CredentialUseResult } from '../../../src/shared/credentials/records.ts';
import {
  answersTo,
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
} from '../../support/agent/replies.ts';
import { serveSite } from '../../support/browser/site.ts';
import { processesUsing, until } from '../../support/e2e/processes.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { runTask } from '../../support/e2e/run-task.ts';
import type { RunningApp } from '../../support/e2e/running-app.ts';
import { expect, test } from '../../support/e2e/test.ts';

const PROGRAM_WITH_TRAY = path.join(import.meta.dirname, 'fixtures/program-with-tray.ts');
const SETTINGS = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS };
const CARD = '4242424242424242';

const SHOP = `<title>Shop</title><h1>Tea by post</h1><form method="post" action="/ordered" enctype="multipart/form-data">
  <p><label>Email <input name="email"></label></p><p><label>Card number <input name="card"></label></p>
  <button>Order</button></form>`;

/** The labels of the tray's menu, once the row with that label has been chosen. */
async function useTray(app: RunningApp, label = ''): Promise<string[]> {
  const origin = await until('the tray', () => /^tray (\S+)$/m.exec(app.output)?.[1]);
  return (await fetch(origin, { method: 'POST', body: label })).json();
}

/** The uid that a reading gives a control. */
const uidOf = (reading: string, control: string) =>
  new RegExp(`uid=(\\S+) ${control}`).exec(reading)?.[1] ?? 'none';

const browsersOf = ({ userData }: RunningApp) => processesUsing(path.join(userData, 'background-browser'));

function use(page: Page, request: object): Promise<CredentialUseResult> {
  return page.evaluate(`dorvane.credentials.use(${JSON.stringify(request)})`);
}

test('a run orders off the screen, with a card that it never sees, and its user takes over', async ({
  desktop,
  launch,
  provider,
}, info) => {
  test.slow();
  const site = await serveSite({ '/': SHOP, '/ordered': '<title>Thanks</title><p>It is on its way.</p>' });
  const shop = site.url('/', 'shop.localhost');
  answerSideCalls(provider);
  const app = await launch({ main: PROGRAM_WITH_TRAY, signedIn: true, settings: SETTINGS });
  const page = await app.page();
  const shown = () => desktop.xdotool('search', '--name', 'Tea|Shop|Thanks').catch(() => '');
  expect(await useTray(app)).not.toContain("Watch Dorvane's browser");
  expect(browsersOf(app)).toEqual([]);

  provider.chat.next(
    step('background.open', { url: shop }),
    step('background.open', { url: site.url('/', 'other.localhost') }),
    step('background.click', { page: 1, uid: '1_7', text: 'Cancel' }),
    done(),
  );
  await runTask(page, 'look at the tea that the shop has');
  const [first = '', second = ''] = answersTo(provider, /background\.open/);
  expect(answersTo(provider, /background\.click/)[0]).toContain('is "Order", not "Cancel"');
  expect(site.posted).toEqual([]);

  const card: CredentialMetadata = await page.evaluate(`dorvane.credentials.create({
    type: 'payment', label: 'Card', origin: 'shop.localhost', fields: { card_number: '${CARD}' },
    fieldPermissions: [{ field: 'card_number', allowedActions: ['checkout'] }],
  })`);
  const request = {
    credentialRef: card.id,
    component: 'card_number',
    action: 'checkout',
    targetDescription: 'Card number',
    targetOrigin: shop,
  };
  const field = 'textbox "Card number"';
  expect(await use(page, { ...request, targetPage: 2, targetField: uidOf(second, field) })).toMatchObject({
    success: false,
  });
  expect(await use(page, { ...request, targetPage: 1, targetField: uidOf(first, field) })).toMatchObject({
    success: true,
  });

  provider.chat.next(
    step('background.read', { page: 1 }),
    ({ user }) =>
      step('background.fill', {
        page: 1,
        uid: uidOf(user, 'textbox "Email"'),
        text: 'Email',
        value: 'maya@example.com',
      }),
    ({ user }) => step('background.click', { page: 1, uid: uidOf(user, 'button "Order"'), text: 'Order' }),
    done(),
  );
  await runTask(page, 'order the tea from the shop');
  expect(site.posted.map((form) => Object.fromEntries(form))).toEqual([
    { email: 'maya@example.com', card: CARD },
  ]);
  expect(await shown()).toBe('');

  expect(await useTray(app, "Watch Dorvane's browser")).toContain("Watch Dorvane's browser");
  const watch = await app.page('watch');
  await expect(watch.getByRole('img', { name: 'Thanks' })).toBeVisible();
  await expect(watch.getByRole('status')).toHaveText('A job is working here, off your screen.');
  await watch.screenshot({ path: info.outputPath('job.png') });
  await watch.getByRole('button', { name: 'Take over' }).click();
  await expect(watch.getByRole('status')).toContainText('You have it.');
  expect(await until('the browser on the screen', shown)).not.toBe('');
  await watch.screenshot({ path: info.outputPath('user.png') });
  expect(await useTray(app)).toContain("Hand Dorvane's browser back…");

  provider.chat.next(step('background.read', { page: 1 }), step('background.read', { page: 1 }), done());
  const task = runTask(page, 'see whether the tea is on its way');
  await expect(watch.getByRole('navigation')).toContainText('you (taken over)');
  await watch.getByRole('button', { name: 'Hand back' }).click();
  await task;
  const [, afterwards, again] = answersTo(provider, /background\.read/);
  expect(afterwards).toMatch(/^NOTE: the user took this browser over and handed it back\.[^]*"Thanks"/);
  expect(again).toMatch(/^## Latest page snapshot\n.*"Thanks"/);
  expect(await shown()).toBe('');

  const seen = [app.output, app.log(), JSON.stringify(provider.chat.calls)];
  expect(seen.filter((text) => text.includes(CARD))).toEqual([]);
  expect(browsersOf(app)).not.toEqual([]);
  await app.quit();
  await until('the browser to end', () => browsersOf(app).length === 0);
  site.close();
});

test('nobody is asked to allow what cannot run here, and a killed program leaves no browser', async ({
  launch,
  provider,
}) => {
  const site = await serveSite({ '/': SHOP });
  answerSideCalls(provider);
  const app = await launch({ signedIn: true, settings: SETTINGS });
  const page = await app.page();
  provider.chat.next(step('app.do', { operation: 'resign' }), done());
  await runTask(page, 'give up the game');
  expect(JSON.stringify(provider.chat.calls)).toContain('[NOT_ON_THIS_SYSTEM] app.do cannot run here');

  provider.chat.next(step('background.open', { url: site.url() }), done());
  await runTask(page, 'look at the tea that the shop has');
  expect(browsersOf(app)).not.toEqual([]);
  await app.quit('SIGKILL');
  await until('the browser to end', () => browsersOf(app).length === 0);
  site.close();
});
