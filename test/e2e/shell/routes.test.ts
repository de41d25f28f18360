// Walks every registered route in both languages. A new page or window is covered by its row in the tables.
import { AxeBuilder } from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import {
  ALL_ROUTES,
  PAGE_ROUTES,
  SETTLED_IN,
  showRoute,
  UI_LANGUAGES,
  WINDOW_ROUTES,
} from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { eachWelcomeStep } from '../../support/e2e/welcome.ts';
import { MEETING, seedMonth } from '../../support/month-of-use.ts';

/** These are told their language when they are shown, and set their own direction then. */
const SELF_DIRECTED_WINDOWS = ['language-panel', 'feedback'];

/** What is right as it is: a tile of the wallet is named by what opening it is for. */
const ALLOWED_FINDINGS: Record<string, string> = { wallet: 'label-content-name-mismatch' };

async function seriousFindings(page: Page, allowed?: string): Promise<string[]> {
  // The other mode opens a tab of its own, which the program's window policy closes.
  const { violations } = await new AxeBuilder({ page }).setLegacyMode().analyze();
  return violations
    .filter(({ impact, id }) => (impact === 'serious' || impact === 'critical') && id !== allowed)
    .flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.html.slice(0, 160)}`));
}

/** Without a display, the main window is shown by a browser, which can be on a phone's screen. */
const PHONE = { width: 390, height: 844 };

function sidewaysOverflow(page: Page): Promise<number> {
  return page.evaluate(() => {
    const scrollers = [document.documentElement, ...document.querySelectorAll('main')];
    return Math.max(...scrollers.map((element) => element.scrollWidth - element.clientWidth));
  });
}

for (const uiLanguage of UI_LANGUAGES) {
  test(`every route is sound in "${uiLanguage}" after a month of use`, async ({ launch, desktop }) => {
    test.slow();
    const settings = { ...SETTLED_IN, uiLanguage };
    const app = await launch({ signedIn: true, settings, seed: () => seedMonth(desktop.home) });
    const page = await app.page();
    await page.evaluate(`dorvane.meet.open('${MEETING}')`);
    const errors: string[] = [];
    page.on('pageerror', (error) => errors.push(error.message));
    page.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
    // Again from the start, now that the console is watched.
    await page.reload();

    for (const route of ALL_ROUTES) {
      await showRoute(page, route);
      for (const fold of await page.locator('[data-settings-fold]').all()) await fold.click();
      if (!SELF_DIRECTED_WINDOWS.includes(route)) {
        const direction = await page.evaluate(() => getComputedStyle(document.documentElement).direction);
        expect
          .soft(direction, route)
          .toBe(uiLanguage === 'ar' && !WINDOW_ROUTES.includes(route) ? 'rtl' : 'ltr');
      }
      if (route === 'onboarding') {
        await eachWelcomeStep(page, async (step) =>
          expect.soft(await seriousFindings(page), step).toEqual([]),
        );
      }
      expect.soft(await seriousFindings(page, ALLOWED_FINDINGS[route]), route).toEqual([]);
      expect.soft(await sidewaysOverflow(page), route).toBe(0);
      const size = page.viewportSize();
      if (PAGE_ROUTES.includes(route)) {
        await page.setViewportSize(PHONE);
        expect.soft(await sidewaysOverflow(page), `${route} on a phone`).toBe(0);
        if (size) await page.setViewportSize(size);
      }
      expect.soft(errors.splice(0), route).toEqual([]);
    }
  });
}
