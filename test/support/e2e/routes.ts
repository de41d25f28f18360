// Every route that the page bundle's tables register, and how to bring one up.
import type { Page } from '@playwright/test';
import type { SettingsPatch, UiLanguage } from '../../../src/shared/settings/settings.ts';
import { sectionSlug, SETTINGS_SECTIONS } from '../../../src/ui/shell/settings/sections.ts';
import { VIEWS } from '../../../src/ui/app/views.ts';
import { viewTables } from '../../../src/ui/shell/views.ts';

viewTables.fill(VIEWS);

export const UI_LANGUAGES: readonly UiLanguage[] = ['en', 'ar'];

/** The routes that show inside the main window's frame. */
export const PAGE_ROUTES = [
  ...Object.keys(VIEWS.pages).filter((word) => word !== 'settings'),
  'team-chat/folders',
  'meetings/people',
  ...SETTINGS_SECTIONS.map((section) => `settings/${sectionSlug(section)}`),
];

export const WINDOW_ROUTES = Object.keys(VIEWS.windows);

export const ALL_ROUTES = [...PAGE_ROUTES, 'onboarding', ...WINDOW_ROUTES];

/**
 * A user who is past the welcome and the tour's invitation. A voice would be fetched, and talk over the test; the
 * wake word would listen to each test's microphone.
 */
export const SETTLED_IN: SettingsPatch = {
  onboarding: { done: true },
  tour: { done: true },
  agentVoice: false,
  wakeWord: false,
};

/** Shows a route in the main window's page, with its data loaded and nothing moving. */
export async function showRoute(page: Page, route: string): Promise<void> {
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.evaluate((hash) => (location.hash = hash), `#/${route}`);
  if (PAGE_ROUTES.includes(route)) {
    await page.locator(`main[data-route="${route}"]`).waitFor();
  } else {
    // A small window never inherits the main window's document.
    await page.reload({ waitUntil: 'networkidle' });
  }
  await page.waitForFunction(() => !document.querySelector('[aria-busy="true"]'));
  await page.evaluate(() => document.fonts.ready.then(() => undefined));
}
