// The feedback card and the review form, from the rail's buttons to what the server keeps.
import { execFileSync } from 'node:child_process';
import fs from 'node:fs';
import path from 'node:path';
import { AxeBuilder } from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import { LOCAL_API_FOLDER } from '../../../src/main/core/account/local-api/files.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import type { RunningApp } from '../../support/e2e/running-app.ts';
import { scriptBridge } from '../../support/e2e/scripted-bridge.ts';
import { expect, test } from '../../support/e2e/test.ts';

/** They are offered only where a hosted service is. */
const withService = (page: Page) => scriptBridge(page, 'dorvane.account.localSetUp = async () => null;');

function keptFile(app: RunningApp, shelf: string, extension: string): string {
  const folder = path.join(app.userData, LOCAL_API_FOLDER, 'records', shelf);
  const name = fs.existsSync(folder) && fs.readdirSync(folder).find((each) => each.endsWith(extension));
  return name ? path.join(folder, name) : '';
}

const describePicture = (file: string, format: string) =>
  execFileSync('identify', ['-format', format, file]).toString();

async function expectAccessible(page: Page): Promise<void> {
  await page.emulateMedia({ reducedMotion: 'reduce' });
  const { violations } = await new AxeBuilder({ page }).setLegacyMode().include('[role="dialog"]').analyze();
  expect(violations.filter(({ impact }) => impact === 'serious' || impact === 'critical')).toEqual([]);
}

test('the card sends a report with a screenshot of the main window', async ({ launch, desktop }) => {
  const app = await launch({ signedIn: true, settings: SETTLED_IN });
  const main = await app.page();
  await expect(main.getByRole('button', { name: 'Past sessions' })).toBeVisible();
  await expect(main.getByRole('button', { name: /feedback|review/ })).toHaveCount(0);
  await withService(main);
  await main.getByRole('button', { name: 'Give feedback' }).click();
  const card = await app.page('feedback');
  const text = card.getByRole('textbox');
  const send = card.getByRole('button', { name: 'Send', exact: true });
  await expect(text).toBeFocused();
  await card.getByRole('button', { name: 'Idea' }).click();
  await expect(send).toBeDisabled();
  await text.fill('A darker bar, من فضلك');
  await card.getByRole('checkbox').check();
  await card.getByRole('button', { name: "What's sent?" }).click();
  await expect(send).toBeInViewport({ ratio: 1 });
  await expectAccessible(card);
  await send.click();

  await expect(card.getByText('We read every one of these.')).toBeVisible();
  await expect.poll(() => keptFile(app, 'feedback', '.json')).not.toBe('');
  const screenshot = keptFile(app, 'feedback', '.jpg');
  expect(JSON.parse(fs.readFileSync(keptFile(app, 'feedback', '.json'), 'utf8'))).toMatchObject({
    kind: 'idea',
    text: 'A darker bar, من فضلك',
    trigger: 'manual',
    shotId: path.basename(screenshot, '.jpg'),
  });
  expect(describePicture(screenshot, '%m %w')).toBe(
    `JPEG ${Math.min(1600, await main.evaluate(() => innerWidth))}`,
  );
  await expect.poll(() => desktop.isShown('feedback')).toBe(false);

  await main.getByRole('button', { name: 'Give feedback' }).click();
  await expect(text).toHaveValue('');
  await text.press('Escape');
  await expect.poll(() => desktop.isShown('feedback')).toBe(false);
});

test('a large review photo arrives as the 400 x 400 JPEG of its middle', async ({ launch }, info) => {
  // Blue, with red margins outside the centred square.
  const photo = info.outputPath('photo.png');
  execFileSync('convert', [
    '-size',
    '3000x2000',
    'xc:red',
    '-fill',
    'blue',
    '-draw',
    'rectangle 500,0 2499,1999',
    photo,
  ]);
  const app = await launch({ signedIn: { name: 'Nora Ali Hassan' }, settings: SETTLED_IN });
  const page = await app.page();
  await withService(page);
  const form = page.getByRole('dialog', { name: 'Enjoying Dorvane?' });
  await expect(async () => {
    // The open form covers the button.
    if (!(await form.isVisible())) await page.getByRole('button', { name: 'Write a review' }).click();
    // Sooner than what opens by itself, which waits until nobody clicks.
    await expect(form).toBeVisible({ timeout: 1000 });
  }).toPass({ intervals: [100] });
  await expect(form.getByRole('radio', { name: '1 of 5 stars' })).toBeFocused();
  await expect(form.getByLabel('Name to show')).toHaveValue('Nora H.');
  await form.getByRole('button', { name: 'Send review' }).click();
  await expect(form.getByRole('alert')).toHaveText('Pick one to five stars.');

  await form.getByRole('radio', { name: '4 of 5 stars' }).check();
  await form.getByLabel('What do you use it for').fill('It writes my mail.');
  const chooser = form.locator('input[type="file"]');
  await chooser.setInputFiles({ name: 'a.gif', mimeType: 'image/gif', buffer: Buffer.from('GIF89a') });
  await expect(form.getByRole('alert')).toHaveText('Use a JPEG, PNG or WebP photo.');
  await chooser.setInputFiles(photo);
  await expect(form.getByRole('button', { name: 'Change photo' })).toHaveAttribute('aria-pressed', 'true');
  await expectAccessible(page);
  await form.getByRole('button', { name: 'Send review' }).click();

  await expect(form.getByRole('heading', { name: 'Thank you' })).toBeVisible();
  const kept = keptFile(app, 'reviews', '.jpg');
  expect(describePicture(kept, '%m %wx%h red=%[fx:round(mean.r*100)]')).toBe('JPEG 400x400 red=0');
  expect(JSON.parse(fs.readFileSync(keptFile(app, 'reviews', '.json'), 'utf8'))).toMatchObject({
    stars: 4,
    name: 'Nora H.',
    consent: false,
    photoId: path.basename(kept, '.jpg'),
  });
});

test('events of one launch are sent by the next', async ({ launch }) => {
  const first = await launch({ signedIn: true, settings: SETTLED_IN });
  await (await first.page()).evaluate('dorvane.reviews.shown()');
  await first.quit();
  const batches = () =>
    fs.readdirSync(path.join(first.userData, 'outbox')).filter((name) => name.endsWith('.ndjson'));
  expect(batches()).toHaveLength(1);

  const second = await launch();
  await expect.poll(batches).toEqual([]);
  expect(second.log()).not.toContain('[events]');
});
