// On the Chromium host, what only decorates keeps still while nobody touches its page.
import type { Page } from '@playwright/test';
import { expect, test } from '../../support/e2e/test.ts';

/** Runs in the page: whether the bar's wave differs a few frames on. */
async function waveMoves(): Promise<boolean> {
  const outline = () => document.querySelector('path[vector-effect]')?.getAttribute('d');
  const before = outline();
  for (let frame = 0; frame < 5; frame++) await new Promise(requestAnimationFrame);
  return outline() !== before;
}

function somethingMoves(): boolean {
  return document.getAnimations().some(({ playState }) => playState === 'running');
}

async function expectToRestBetweenTouches(
  page: Page,
  moves: () => boolean | Promise<boolean>,
): Promise<void> {
  await expect
    .poll(async () => {
      await page.dispatchEvent('body', 'wheel');
      return page.evaluate(moves);
    })
    .toBe(true);
  await expect.poll(() => page.evaluate(moves)).toBe(false);
}

test("the mascot and the bar's wave move after a touch, and then rest", async ({ launch }) => {
  const app = await launch({ signedIn: true });
  const [home, bar] = [await app.page(), await app.page('pill')];
  await home.locator('.mascot').first().waitFor();
  await Promise.all([
    expectToRestBetweenTouches(home, somethingMoves),
    expectToRestBetweenTouches(bar, waveMoves),
  ]);
});
