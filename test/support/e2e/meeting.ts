// A talk that the user has written down, from the button on the Meetings page to the one on the bar.
import { expect, type Page } from '@playwright/test';
import type { MeetView } from '../../../src/shared/meetings/view.ts';
import type { ScriptedProvider } from '../local-api/scripted-provider.ts';
import { isWrapCall } from '../meetings/wrap-model.ts';
import { showRoute } from './routes.ts';
import type { RunningApp } from './running-app.ts';

/** The bar's line from the third second on, however late a busy computer is with it. */
export const LONG_ENOUGH = /Recording.* (?!00:0[0-2])\d\d:\d\d/;

/** Until the talk is being written up. A busy computer may at first record silence, which is not kept. */
export async function recordTalk(app: RunningApp, page: Page, { chat }: ScriptedProvider): Promise<void> {
  const bar = await app.page('pill');
  const isReading = () => chat.calls.some(isWrapCall);
  const phase = async () => (await page.evaluate<MeetView>('dorvane.meet.view()')).phase;
  await showRoute(page, 'meetings');
  while (!isReading()) {
    await page.getByRole('button', { name: 'New note' }).click();
    await expect(bar.getByText(LONG_ENOUGH)).toBeVisible();
    await bar.getByRole('button', { name: 'Finish and write it up' }).click();
    await expect.poll(async () => isReading() || (await phase()) === 'idle', { timeout: 60_000 }).toBe(true);
  }
}
