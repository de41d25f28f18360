// Writes every route in both languages to screenshots/. Arguments keep only the routes that hold one of them.
import path from 'node:path';
import { ALL_ROUTES, showRoute, UI_LANGUAGES } from '../test/support/e2e/routes.ts';
import { eachWelcomeStep } from '../test/support/e2e/welcome.ts';
import { withSignedInWindow } from '../test/support/e2e/signed-in-window.ts';

const FOLDER = path.resolve(import.meta.dirname, '../screenshots');

const words = process.argv.slice(2);
const routes = ALL_ROUTES.filter((route) => words.length === 0 || words.some((word) => route.includes(word)));

for (const uiLanguage of UI_LANGUAGES) {
  await withSignedInWindow({ uiLanguage }, async (page) => {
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
  });
}
