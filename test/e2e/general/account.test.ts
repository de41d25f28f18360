// The built program with its own local API: signing in through a real browser, and reaching a provider.
import { authHeader } from '../../../src/main/core/account/api-call.ts';
import { jsonRequest } from '../../../src/main/core/net/answers.ts';
import { forRoute, serverPrompt } from '../../../src/main/core/routes/server-prompts.ts';
import { until } from '../../support/e2e/processes.ts';
import type { RunningApp } from '../../support/e2e/running-app.ts';
import { showRoute } from '../../support/e2e/routes.ts';
import { seed } from '../../support/e2e/seed.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { shippedPrompts } from '../../support/prompts.ts';

function originOf(app: RunningApp): Promise<string> {
  return until('the local API', () => /the local API listens on (\S+)/.exec(app.output)?.[1]);
}

test('signs in with one click, stays so over a restart, and signs out', async ({ launch, desktop }) => {
  const first = await launch();
  const page = await first.page();
  expect(await page.evaluate('dorvane.account.signIn("google")')).toEqual({ ok: true });
  expect(await page.evaluate('dorvane.account.gate()')).toBe(true);
  expect(desktop.opened()).toEqual([]);
  await first.quit();

  const second = await launch();
  const again = await second.page();
  expect(await again.evaluate('dorvane.account.consent({ dataset: true })')).toMatchObject({
    ok: true,
    account: { policyAcknowledged: true, datasetConsent: true },
  });

  let headers = {};
  await seed(desktop, () => (headers = authHeader()));
  const status = async () => (await fetch(`${await originOf(second)}/api/me`, { headers })).status;
  expect(await status()).toBe(200);
  await showRoute(again, 'settings/account');
  await again.getByRole('button', { name: 'Sign out' }).click();
  await expect.poll(status).toBe(401);
});

test('relays a chat call with the prompts that ship', async ({ launch, desktop, provider }) => {
  provider.chat.next('Hello.');
  const app = await launch({ signedIn: true });
  expect(await (await app.page()).evaluate('dorvane.account.refresh()')).toMatchObject({ name: 'Nora' });

  let headers = {};
  await seed(desktop, () => (headers = authHeader()));
  const messages = [{ role: 'system', content: forRoute(serverPrompt('agent-classify', 1)) }];
  const response = await fetch(`${await originOf(app)}/api/agent`, { ...jsonRequest({ messages }), headers });

  expect(await response.json()).toMatchObject({ choices: [{ message: { content: 'Hello.' } }] });
  expect(provider.chat.calls[0]?.system).toBe(shippedPrompts().get('agent-classify@1'));
});
