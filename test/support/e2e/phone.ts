// The user's phone: a stand-in for Telegram, and the way to link it to the running program.
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { expect, type Locator } from '@playwright/test';
import jsQR from 'jsqr';
import { setServerVariables } from '../local-api/data-folder.ts';
import { TelegramStandIn } from '../telegram/bot-stand-in.ts';
import { until } from './processes.ts';
import { showRoute } from './routes.ts';
import type { RunningApp } from './running-app.ts';
import { test as base } from './test.ts';

/** Launch with `telegram.environment`. */
export const test = base.extend<{ telegram: TelegramStandIn }>({
  async telegram({}, use) {
    const telegram = await TelegramStandIn.start();
    await use(telegram);
    await telegram.stop();
  },
});

/** What a phone's camera reads there. */
async function scan(picture: Locator): Promise<string> {
  const image = await loadImage(await picture.screenshot());
  const context = createCanvas(image.width, image.height).getContext('2d');
  context.drawImage(image, 0, 0);
  const { data, width, height } = context.getImageData(0, 0, image.width, image.height);
  return jsQR(data, width, height)?.data ?? '';
}

/** The user sets up a bot, and scans the code on the Integrations page with the phone. */
export async function linkPhone(telegram: TelegramStandIn, app: RunningApp): Promise<void> {
  setServerVariables(app.userData, { DORVANE_TELEGRAM_KEY: telegram.token });
  const page = await app.page();
  // A page that is open already has read what is set up before.
  await showRoute(page, 'home');
  await showRoute(page, 'integrations');
  await page.getByRole('button', { name: 'Connect Telegram' }).click();
  const dialog = page.getByRole('dialog');
  const link = await scan(dialog.getByRole('img', { name: 'Telegram connect QR code' }));
  telegram.say(`/start ${/^https:\/\/t\.me\/NorasDorvaneBot\?start=([\w-]+)$/.exec(link)?.[1]}`);
  const { text } = await until('the number', () => telegram.heard(/the number \d+/));
  const question = await app.page('dialog');
  await expect(question.getByText(/the number \d+/)).toContainText(/the number \d+/.exec(text)?.[0] ?? '');
  const yes = question.getByRole('button', { name: 'Yes, connect it' });
  // The window closes under the click.
  await yes.click().catch(() => {});
  await until('the greeting', () => telegram.heard(/^Hi Nora! Send me a task/));
  await expect(dialog).toBeHidden();
}
