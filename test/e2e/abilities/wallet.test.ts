// The Wallet page in the built program.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';

const CARD = '4242424242424242';
const REPLACEMENT = '5555555555554444';

test('a card is added, edited and deleted, and its number shows nowhere', async ({ launch }, info) => {
  const app = await launch({ signedIn: true, settings: SETTLED_IN });
  const page = await app.page();
  const press = (name: string | RegExp) => page.getByRole('button', { name }).last().click();
  await showRoute(page, 'wallet');

  await press('Add to wallet');
  await press(/^Payment/);
  await page.getByLabel('Name', { exact: true }).fill('Travel card');
  await page.getByLabel('Website').fill('www.example.com');
  await page.getByLabel('Card number').fill('4242424242424241');
  await press('Save securely');
  await expect(page.getByText('That card number is not valid.')).toBeInViewport();
  await page.screenshot({ path: info.outputPath('add.png') });
  await page.getByLabel('Card number').fill(CARD);
  await press('Save securely');
  await expect(page.getByText('•••• 4242')).toBeVisible();

  await press('Travel card — Checkout. Open.');
  await press('Edit');
  await page.getByLabel('Website').fill('shop.test');
  await page.getByLabel('Card number').fill(REPLACEMENT);
  await press('Save changes');
  await expect(page.getByRole('button', { name: 'Travel card' })).toContainText('•••• 4444shop.test');
  await page.screenshot({ path: info.outputPath('list.png'), animations: 'disabled' });

  const files = readdirSync(app.userData, { withFileTypes: true }).filter(
    (entry) => entry.isFile() && !entry.name.endsWith('.tmp'),
  );
  expect(files.map(({ name }) => name)).toContain('credentials-v2.json');
  const seen = [
    app.output,
    await page.content(),
    ...files.map(({ name }) => readFileSync(join(app.userData, name), 'latin1')),
  ];
  expect(seen.filter((text) => text.includes(CARD) || text.includes(REPLACEMENT))).toEqual([]);

  await press('Travel card');
  await expect(page.getByText('Nothing yet.')).toBeAttached();
  await page.screenshot({ path: info.outputPath('detail.png'), animations: 'disabled' });
  await press('Delete');
  await page
    .getByRole('dialog', { name: 'Remove Travel card?' })
    .getByRole('button', { name: 'Delete' })
    .click();
  await expect(page.getByText('Your wallet is empty')).toBeVisible();
});
