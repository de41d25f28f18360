// Small windows open often, so none may pay for the main window's code.
import { loadedWindow, test } from '../../support/e2e/hosts.ts';
import { WINDOW_ROUTES } from '../../support/e2e/routes.ts';
import { expect } from '../../support/e2e/test.ts';

const MAIN_WINDOW_CHUNK = /\/main-window-[\w-]+\.js/;
const FETCHED_SCRIPTS = `performance.getEntriesByType('resource').map(({ name }) => name).filter((name) => name.endsWith('.js'))`;

test("only the main window loads the main window's chunk", async ({ host, pages }) => {
  for (const route of ['', ...WINDOW_ROUTES]) {
    const name = `route-${route}`;
    const window = await loadedWindow(host, { name, kind: 'hidden' }, { route: `/${route}` });
    await (await pages.named(name)).waitForLoadState('networkidle');
    const loadsMainWindow = async () =>
      MAIN_WINDOW_CHUNK.test(String(await window.evaluate(FETCHED_SCRIPTS)));
    await expect.poll(loadsMainWindow, `/${route}`).toBe(route === '');
    window.close();
  }
});
