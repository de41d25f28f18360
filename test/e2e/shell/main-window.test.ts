// The main window against the real main process: its gates, its frame and its settings.
import type { Page } from '@playwright/test';
import manifest from '../../../package.json' with { type: 'json' };
import type { UpdateState } from '../../../src/shared/updates/update-state.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { scriptBridge, takeOver } from '../../support/e2e/scripted-bridge.ts';
import { expect, test } from '../../support/e2e/test.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });
const rail = (page: Page) => page.getByRole('navigation', { name: 'Dorvane' });

async function pushUpdate(page: Page, change: Partial<UpdateState>): Promise<void> {
  await page.evaluate(
    `dorvane.update.state().then((state) => pushUpdate({ ...state, ...${JSON.stringify(change)} }))`,
  );
}

test('signing in opens the gate, and signing out closes it', async ({ launch }) => {
  const page = await (await launch({ settings: SETTLED_IN })).page();
  await expect(heading(page, 'Sign in to start.')).toBeVisible();
  // There are no terms to agree to where the program itself keeps the account.
  await expect(page.getByText('By signing in')).toBeHidden();

  await button(page, 'Sign in on this computer').click();
  await expect(rail(page)).toBeVisible();

  await page.evaluate('dorvane.account.signOut()');
  await expect(heading(page, 'Sign in to start.')).toBeVisible();
  await expect(rail(page)).toBeHidden();
});

test('the gates come in order: settings, a mandatory update, onboarding, signing in', async ({ launch }) => {
  const page = await (await launch({ firstRun: true })).page();
  await scriptBridge(
    page,
    `${takeOver('update.onState', 'pushUpdate')}
    const read = dorvane.settings.get;
    dorvane.settings.get = () => (window.readable ? read() : Promise.reject(new Error('locked')));`,
  );
  await expect(page.getByText('Dorvane could not load its settings.')).toBeVisible();
  await pushUpdate(page, { mandatory: true, required: '9.0.0', via: 'store' });
  await button(page, 'Try again').evaluate((retry: HTMLElement) => {
    Object.assign(window, { readable: true });
    retry.click();
  });
  await expect(button(page, 'Open the Microsoft Store')).toBeVisible();

  const failure = 'Dorvane 9.0.0 installed but did not start, so the previous version was put back.';
  await pushUpdate(page, { mandatory: true, via: 'install', stage: 'ready', lastFailure: { text: failure } });
  await expect(page.getByText(failure)).toBeVisible();
  await expect(button(page, 'Update and restart')).toBeVisible();

  await pushUpdate(page, { mandatory: false });
  await expect(heading(page, 'Update Dorvane to continue')).toBeHidden();
  await expect(heading(page, 'Which languages do you speak?')).toBeVisible();
  await page.evaluate(
    'dorvane.settings.set({ onboarding: { done: true } }).then(() => dispatchEvent(new Event("focus")))',
  );
  await expect(heading(page, 'Sign in to start.')).toBeVisible();
});

test('"Open the tab again" keeps the provider, and a failed sign-in keeps its message', async ({
  launch,
}) => {
  const page = await (await launch({ settings: SETTLED_IN })).page();
  await scriptBridge(
    page,
    `${takeOver('account.onChanged', 'pushChange')} ${takeOver('account.onError', 'pushError')}
    window.started = [];
    dorvane.account.localSetUp = async () => null;
    dorvane.account.providers = async () => ({ google: true, apple: true });
    dorvane.account.signIn = async (provider) => (started.push(provider), { ok: true });`,
  );
  await button(page, 'Sign in with Apple').click();
  await button(page, 'Open the tab again').click();
  expect(await page.evaluate('started')).toEqual(['apple', 'apple']);

  // The last call is answered after the check that the change set off.
  await page.evaluate(
    'pushChange(null); pushError("It failed."); dorvane.account.gate().then(dorvane.account.gate)',
  );
  await expect(page.getByRole('alert')).toHaveText('It failed.');
  await button(page, 'Continue with Google').click();
  await expect(page.getByRole('alert')).toBeHidden();

  await page.evaluate('pushError("It failed.")');
  await expect(button(page, 'Sign in with Google')).toBeVisible();
});

test('a page that throws leaves the frame working, and a failed changelog names the build', async ({
  launch,
}) => {
  const page = await (await launch({ signedIn: true, settings: SETTLED_IN })).page();
  await page.evaluate('void (dorvane.changelog.releases = async () => [{ version: "1", sections: null }])');
  await showRoute(page, 'changelog');
  await expect(heading(page, "This page didn't load")).toBeVisible();

  await page.getByRole('link', { name: 'Settings', exact: true }).click();
  await expect(page.getByRole('navigation', { name: 'Settings' })).toBeVisible();
  await page.evaluate('void (dorvane.changelog.releases = () => Promise.reject(new Error("gone")))');
  await showRoute(page, 'changelog');
  await expect(page.getByText(`You are running ${manifest.version}.`)).toBeVisible();
  await expect(page.getByRole('alert')).toContainText('The changelog could not be read');
});

test('settings are stored at once, and the language turns the window', async ({ launch }) => {
  const page = await (await launch({ signedIn: true, settings: SETTLED_IN })).page();
  await showRoute(page, 'settings/delivery');
  await button(page, 'More settings').click();
  await page.getByRole('switch', { name: 'Keep your dictation on the' }).click();
  await button(page, 'Advanced').click();
  await button(page, '60 wpm').click();
  await expect(button(page, '60 wpm')).toHaveAttribute('aria-pressed', 'true');
  expect(await page.evaluate('dorvane.settings.get()')).toMatchObject({
    clipboardRestore: true,
    typingWpm: 60,
  });

  await button(page, 'Appearance').click();
  await button(page, 'All pages').click();
  await expect(button(page, 'View all')).toBeHidden();
  await button(page, 'العربية').click();
  await expect(heading(page, 'المظهر')).toBeVisible();
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
});

test('the banners follow the main process', async ({ launch }) => {
  const page = await (await launch({ signedIn: true, settings: SETTLED_IN })).page();
  await scriptBridge(
    page,
    `${takeOver('update.onState', 'pushUpdate')} dorvane.platform.micAccess = async () => window.mic ?? 'denied';`,
  );
  await expect(page.getByText('Windows is blocking the microphone')).toBeVisible();
  await page.evaluate('window.mic = "granted"; dispatchEvent(new Event("focus"))');
  await expect(page.getByText('Windows is blocking the microphone')).toBeHidden();

  const downloading = { stage: 'downloading', version: '9.0.0', total: 2 ** 22, tooOld: '8.0.0' } as const;
  await pushUpdate(page, { ...downloading, received: 2 ** 20 });
  await page
    .getByRole('status')
    .filter({ hasText: '1 MB of 4 MB' })
    .getByRole('button', { name: 'Not now' })
    .click();
  await expect(page.getByText('Downloading Dorvane 9.0.0')).toBeHidden();
  await pushUpdate(page, { ...downloading, received: 2 ** 21 });
  await expect(page.getByText('2 MB of 4 MB')).toBeVisible();
  await pushUpdate(page, { stage: 'ready', version: '9.0.0' });
  await button(page, 'Install and restart').click();
  await expect(page.getByText('Nothing newer is available.')).toBeVisible();

  await page.evaluate('dorvane.incognito.set(true)');
  const kept = page.getByText('Ask chats and agent tasks are not saved.');
  await button(page, 'What incognito keeps').click();
  await expect(kept).toBeVisible();
  // Nothing lies under the list, and the click that closes it does what it is for.
  await page.getByRole('link', { name: 'Ask', exact: true }).click();
  await expect(kept).toBeHidden();
  await page.getByRole('link', { name: 'Agent page' }).click();
  await button(page, 'Turn off').click();
  await expect(button(page, 'Turn off')).toBeHidden();
  expect(await page.evaluate('dorvane.incognito.get()')).toBe(false);
});

test('the tour waits for practice, visits its routes and stores how it ended', async ({ launch }) => {
  const page = await (
    await launch({ signedIn: true, settings: { ...SETTLED_IN, tour: { dismissed: true } } })
  ).page();
  await showRoute(page, 'settings/help');
  await button(page, 'View all').click();
  await page
    .getByRole('dialog', { name: 'All pages' })
    .getByRole('button', { name: 'Take the tour' })
    .click();
  await button(page, 'Next').click();
  await button(page, 'Next').click();
  await expect(button(page, 'Skip this step')).toBeFocused();
  await button(page, 'View all').hover();
  await expect(page.getByRole('dialog', { name: 'The rest is one click away' })).toBeHidden();
  await expect(page.getByRole('dialog', { name: 'Home' })).toBeVisible();
  await expect(page.getByRole('dialog', { name: 'All pages' })).toBeVisible();

  const onward = page.getByRole('button', { name: /^(Next|Skip this step|Finish)$/ });
  const visited = new Set<string>();
  while (await onward.isVisible()) {
    visited.add(await page.evaluate(() => location.hash));
    await onward.click();
  }
  expect(visited).toContain('#/settings/appearance');
  await expect.poll(() => page.evaluate('dorvane.settings.get()')).toMatchObject({ tour: { done: true } });
});
