// A keyring that stays locked after the start: the keys do not wait for it, and what it protects comes back by itself.
import { answerSideCalls } from '../../support/agent/replies.ts';
import { showRoute } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { startKeyring } from '../../support/keyring.ts';

const LOCKED = /What Dorvane keeps encrypted is locked/;

test('a keyring that opens late costs nothing', async ({ launch, provider }) => {
  answerSideCalls(provider);
  provider.chat.always({ json: { answer: 'On the third floor.' } });
  const keyring = await startKeyring();
  try {
    const before = await launch({ signedIn: true, env: keyring.env });
    const ask = `dorvane.meet.askInChat(null, 'Where do we rehearse?', 'r', false)`;
    await (await before.page()).evaluate(ask);
    await before.quit();

    keyring.lock();
    const app = await launch({ env: keyring.env });
    await app.hearsKeys();
    const page = await app.page();
    await showRoute(page, 'ask');
    await expect(page.getByText(LOCKED).first()).toBeVisible();
    await page.screenshot({ path: test.info().outputPath('locked.png') });

    keyring.unlock();
    await expect(page.getByText('Where do we rehearse?')).toBeVisible({ timeout: 30_000 });
    await expect(page.getByText(LOCKED)).toHaveCount(0);
  } finally {
    keyring.stop();
  }
});
