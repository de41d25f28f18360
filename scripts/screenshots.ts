// Writes every route in both languages, with sample data, to screenshots/. Arguments keep only the routes that hold one of them.
import path from 'node:path';
import type { Page } from '@playwright/test';
import { platform } from '../src/platform/current.ts';
import type { UiLanguage } from '../src/shared/settings/settings.ts';
import { ALL_ROUTES, showRoute, UI_LANGUAGES } from '../test/support/e2e/routes.ts';
import { eachWelcomeStep } from '../test/support/e2e/welcome.ts';
import { withSignedInWindow } from '../test/support/e2e/signed-in-window.ts';
import { MEETING, seedMonth } from '../test/support/month-of-use.ts';
import { celebrateEverything, seedLongUse } from '../test/support/progress.ts';

const FOLDER = path.resolve(import.meta.dirname, '../screenshots');
const DAYS_OF_USE = 30;

const words = process.argv.slice(2);
const routes = ALL_ROUTES.filter((route) => words.length === 0 || words.some((word) => route.includes(word)));

async function fillStores(): Promise<void> {
  seedLongUse(DAYS_OF_USE);
  celebrateEverything();
  await seedMonth(platform().app.paths.home);
}

async function takePictures(page: Page, uiLanguage: UiLanguage): Promise<void> {
  await page.evaluate(`dorvane.meet.open('${MEETING}')`);
  for (const route of routes) {
    const file = path.join(FOLDER, `${route.replaceAll('/', '-')}.${uiLanguage}.png`);
    await showRoute(page, route);
    await page.screenshot({ path: file });
    console.log(file);
    if (route === 'onboarding') {
      await eachWelcomeStep(page, (step) =>
        page.screenshot({ path: path.join(FOLDER, `onboarding-${step}.${uiLanguage}.png`) }),
      );
    }
  }
}

for (const uiLanguage of UI_LANGUAGES) {
  await withSignedInWindow({ uiLanguage }, (page) => takePictures(page, uiLanguage), { fillStores });
}
