// Walks every registered route in both languages. A new page or window is covered by its row in the tables.
import { AxeBuilder } from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import { ALL_ROUTES, SETTLED_IN, showRoute, UI_LANGUAGES, WINDOW_ROUTES } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { eachWelcomeStep } from '../../support/e2e/welcome.ts';

/** These are told their language when they are shown, and set their own direction then. */
const SELF_DIRECTED_WINDOWS = ['language-panel', 'feedback'];

async function seriousFindings(page: Page): Promise<string[]> {
  // The other mode opens a tab of its own, which the program's window policy closes.
  const { violations } = await new AxeBuilder({ page }).setLegacyMode().analyze();
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.html.slice(0, 160)}`));
}

function sidewaysOverflow(page: Page): Promise<number> {
  return page.evaluate(() => {
    const scrollers = [document.documentElement, ...document.querySelectorAll('main')];
    return Math.max(...scrollers.map((element) => element.scrollWidth - element.clientWidth));
  });
}

for (const uiLanguage of UI_LANGUAGES) {
  test(`every route is sound in "${uiLanguage}"`, async ({ launch }) => {
    test.slow();
    const page = await (await launch({ signedIn: true, settings: { ...SETTLED_IN, uiLanguage } })).page();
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
      expect.soft(await seriousFindings(page), route).toEqual([]);
      expect.soft(await sidewaysOverflow(page), route).toBe(0);
      expect.soft(errors.splice(0), route).toEqual([]);
    }
  });
}
