// The feedback card and the review form, from the rail's buttons to what the service receives.
import { execFileSync } from 'node:child_process';
import fs from 'node:fs';
import path from 'node:path';
import { brotliDecompressSync } from 'node:zlib';
import { AxeBuilder } from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import { asRecord, parseJson } from '../../../src/shared/basics/records.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { HostedService } from '../../support/team/hosted-service.ts';

/** A hosted service that takes both. They are offered only where there is one. */
async function startService(name: string): Promise<HostedService> {
  const service = await HostedService.start();
  const user = { id: 'u1', email: 'nora@acme.test', name, policyAcknowledged: true };
  service.on('GET /api/me', { user });
  service.on('POST /api/events', {});
  service.on('POST /api/feedback/screenshot', {});
  service.on('POST /api/reviews/photo', { photoId: 'photo-0001' });
  service.on('POST /api/reviews', {});
  return service;
}

/** The reports among the uploaded events. */
const reportsTo = (service: HostedService) =>
  service.calls
    .filter(({ route }) => route === 'POST /api/events')
    .flatMap(({ bytes }) => brotliDecompressSync(bytes).toString().split('\n').filter(Boolean))
    .map((line) => asRecord(parseJson(line)))
    .filter(({ type }) => type === 'feedback.sent')
    .map(({ payload }) => payload);

function describePicture(service: HostedService, route: string, format: string): string {
  const picture = service.calls.find((call) => call.route === route)?.bytes;
  return execFileSync('identify', ['-format', format, '-'], { input: picture }).toString();
}

async function expectAccessible(page: Page): Promise<void> {
  await page.emulateMedia({ reducedMotion: 'reduce' });
  const { violations } = await new AxeBuilder({ page }).setLegacyMode().include('[role="dialog"]').analyze();
  expect(violations.filter(({ impact }) => impact === 'serious' || impact === 'critical')).toEqual([]);
}

test('the card sends a report with a screenshot of the main window', async ({ launch, desktop }) => {
  const service = await startService('Nora');
  const env = { DORVANE_API_ORIGIN: service.origin };
  const app = await launch({ signedIn: true, settings: SETTLED_IN, env });
  const main = await app.page();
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
  const report = {
    kind: 'idea',
    text: 'A darker bar, من فضلك',
    trigger: 'manual',
    shotId: expect.stringMatching(/./),
  };
  await expect.poll(() => reportsTo(service)).toMatchObject([report]);
  expect(describePicture(service, 'POST /api/feedback/screenshot', '%m %w')).toBe(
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
  const service = await startService('Nora Ali Hassan');
  const env = { DORVANE_API_ORIGIN: service.origin };
  const app = await launch({ signedIn: { name: 'Nora Ali Hassan' }, settings: SETTLED_IN, env });
  const page = await app.page();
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
  expect(describePicture(service, 'POST /api/reviews/photo', '%m %wx%h red=%[fx:round(mean.r*100)]')).toBe(
    'JPEG 400x400 red=0',
  );
  expect(service.bodiesOf('POST /api/reviews')).toMatchObject([
    { stars: 4, name: 'Nora H.', consent: false, photoId: 'photo-0001' },
  ]);
});

test('without a service neither is offered, and events of one launch are sent by the next', async ({
  launch,
}) => {
  const first = await launch({ signedIn: true, settings: SETTLED_IN });
  const page = await first.page();
  await expect(page.getByRole('button', { name: 'Past sessions' })).toBeVisible();
  await expect(page.getByRole('button', { name: /feedback|review/ })).toHaveCount(0);
  await page.evaluate('dorvane.reviews.shown()');
  await first.quit();
  const batches = () =>
    fs.readdirSync(path.join(first.userData, 'outbox')).filter((name) => name.endsWith('.ndjson'));
  expect(batches()).toHaveLength(1);

  const second = await launch();
  await expect.poll(batches).toEqual([]);
  expect(second.log()).not.toContain('[events]');
});
