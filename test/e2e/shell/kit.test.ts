// The kit's components in a real browser, on a page of their own.
import { AxeBuilder } from '@axe-core/playwright';
import { expect, test, type Locator, type Page } from '@playwright/test';
import { build } from 'vite';
import { pagesConfig, ROOT } from '../../../scripts/build/configs.ts';
import { findChromium } from '../../../src/platform/installed-chromium.ts';

test.describe.configure({ mode: 'default' });
test.use({ launchOptions: { executablePath: findChromium() ?? undefined }, reducedMotion: 'reduce' });

/** Every request waits until the test answers it. */
const BRIDGE = `
  window.asked = [];
  const told = [];
  window.pushIncognito = (on) => told.forEach((listener) => listener(on));
  const ask = () => new Promise((resolve, reject) => asked.push({ resolve, reject }));
  window.dorvane = {
    clipboard: { write: ask },
    incognito: { get: ask, set: ask, onState: (listener) => (told.push(listener), () => {}) },
  };`;

const bundle = { script: '', style: '' };

test.beforeAll(async () => {
  const result = await build({
    ...pagesConfig(),
    define: { 'process.env.NODE_ENV': '"production"' },
    build: {
      write: false,
      target: 'chrome130',
      lib: {
        entry: `${ROOT}/test/support/ui/kit-sampler.tsx`,
        formats: ['iife'],
        name: 'sampler',
        cssFileName: 'kit',
      },
    },
  });
  for (const file of [result].flat().flatMap((each) => ('output' in each ? each.output : []))) {
    if (file.type === 'chunk') bundle.script = file.code;
    else bundle.style = String(file.source);
  }
});

async function openSampler(page: Page, language = 'en'): Promise<void> {
  await page.setContent(`<!doctype html><html lang="${language}"><title>Kit</title><body>`);
  await page.addStyleTag({ content: bundle.style });
  await page.addScriptTag({ content: `${BRIDGE}\n${bundle.script}` });
  await page.getByRole('tablist').waitFor();
}

for (const language of ['en', 'ar']) {
  test(`the components are accessible in "${language}", and tabs follow the arrows`, async ({
    page,
  }, info) => {
    await openSampler(page, language);
    await page.screenshot({ path: info.outputPath('kit.png'), fullPage: true });
    const { violations } = await new AxeBuilder({ page }).analyze();
    expect(violations.filter(({ impact }) => impact === 'serious' || impact === 'critical')).toEqual([]);
    await page.getByRole('tab', { name: 'One' }).press('ArrowRight');
    await expect(page.getByRole('tab', { selected: true })).toContainText(
      language === 'ar' ? 'Three' : 'Two',
    );
  });
}

test('Markdown holding script, raw HTML and javascript: links is only text', async ({ page }) => {
  await openSampler(page);
  const answer = page.locator('.md');
  await answer.getByText('a trap').click();
  await expect(answer).toContainText('<script>window.harmed = true</script>');
  await expect(answer.locator('script, img')).toHaveCount(0);
  await expect(answer.getByRole('link')).toHaveAttribute('href', 'https://example.com');
  await expect(answer.locator('blockquote')).toHaveCSS('direction', 'rtl');
  expect(await page.evaluate('window.harmed')).toBeUndefined();
});

test('a dialog holds the focus, also past a disabled button, and gives it back', async ({ page }) => {
  await openSampler(page);
  const opener = page.getByRole('button', { name: 'Add' });
  const close = page.getByRole('button', { name: 'Close' });
  await opener.click();
  await expect(close).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await expect(page.getByLabel('Name')).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(close).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(opener).toBeFocused();

  await opener.click();
  await page.getByLabel('Name').fill('Dorvane');
  const save = page.getByRole('button', { name: 'Save' });
  await save.focus();
  await save.evaluate((button: HTMLButtonElement) => (button.disabled = true));
  await expect(save).not.toBeFocused();
  await page.keyboard.press('Tab');
  await expect(close).toBeFocused();

  // What was filled in is not lost to a press that misses a button.
  await page.mouse.click(5, 5);
  await expect(page.getByLabel('Name')).toHaveValue('Dorvane');
  await page.keyboard.press('Escape');
  await opener.click();
  await page.mouse.click(5, 5);
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(page.locator('body')).toHaveCSS('overflow', 'visible');
});

test("the system's own high-contrast colours leave what is on and what is chosen apart", async ({ page }) => {
  await page.emulateMedia({ forcedColors: 'active' });
  await openSampler(page);
  const groundOf = (control: Locator) =>
    control.evaluate((element) => getComputedStyle(element).backgroundColor);
  for (const control of [page.getByRole('switch').first(), page.locator('button[aria-pressed]').last()]) {
    const before = await groundOf(control);
    await control.click();
    await expect.poll(() => groundOf(control)).not.toBe(before);
  }
});

test('a late answer never replaces a newer incognito state, and a refused copy is not confirmed', async ({
  page,
}) => {
  await openSampler(page);
  await page.waitForFunction('asked.length > 0');
  await page.evaluate('pushIncognito(true); for (const { resolve } of asked.splice(0)) resolve(false)');
  await expect(page.getByRole('button', { name: 'Incognito' })).toHaveAttribute('aria-pressed', 'true');

  await page.clock.install();
  await page.clock.pauseAt(Date.now() + 60_000);
  const copy = page.getByRole('button', { name: 'Copy', exact: true });
  await copy.click();
  await page.evaluate('asked.pop().resolve(false)');
  await copy.click();
  await page.evaluate('asked.pop().resolve(true)');
  await expect(page.getByRole('button', { name: 'Copied' })).toBeVisible();
  await page.clock.resume();
  await expect(copy).toBeVisible();
});
