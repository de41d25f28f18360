// The Dictionary, Snippets and Style presets pages, in the built program.
import type { Page } from '@playwright/test';
import { readData, writeData } from '../../../src/main/core/store/data/data-file.ts';
import { expandSnippets } from '../../../src/main/language/text/literals/snippets.ts';
import { lexiconOf } from '../../support/dictation/lexicon.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { scriptBridge } from '../../support/e2e/scripted-bridge.ts';
import { expect, test } from '../../support/e2e/test.ts';

const SIGNED_IN = { signedIn: true, settings: SETTLED_IN };

async function enter(page: Page, label: string, text: string): Promise<void> {
  await page.getByLabel(label).first().fill(text);
  await page.keyboard.press('Enter');
}

test('a word, a fix and a snippet still change the text after a restart', async ({ launch }) => {
  const first = await launch(SIGNED_IN);
  let page = await first.page();
  await showRoute(page, 'dictionary');
  await enter(page, 'Add a term', 'ZorVek');
  await expect(page.getByLabel('Add a term')).toHaveValue('');
  await page.getByLabel('Search terms').fill('zorv');
  await enter(page, '+ misspelling to catch', 'sorbeck');
  await page.getByLabel('what it hears').fill('plamoon');
  await enter(page, 'what you mean', 'Plamuun');
  await expect(page.getByText('your correction')).toBeVisible();

  await showRoute(page, 'snippets');
  await page.getByLabel('Trigger phrase — e.g.').fill(' drop my link ');
  await page.getByLabel('What gets typed out instead').first().fill('https://example.com/book');
  await page.getByRole('button', { name: 'Add snippet' }).click();
  await expect(page.getByLabel('Trigger phrase', { exact: true }).first()).toHaveValue('drop my link');
  await first.quit();

  let expanded = '';
  const second = await launch({
    seed: () => {
      const data = readData();
      expanded = expandSnippets('Drop my link.', data.snippets).text;
      // An earlier version brought this along. The sweep after start-up deletes it, and tells so.
      writeData({ ...data, rules: [...data.rules, ...lexiconOf([], { clawed: 'Claude' }).rules] });
    },
  });
  expect(expanded).toBe('https://example.com/book');
  page = await second.page();
  await showRoute(page, 'dictionary');
  await page.getByRole('textbox', { name: 'Try it' }).fill('ask zorvek, sorbeck and plamoon');
  await page.getByRole('button', { name: 'Check' }).click();
  await expect(page.getByText('ask ZorVek, ZorVek and Plamuun')).toBeVisible();
});

test('a profile field keeps what is being typed when a new state arrives, and outlasts deleting everything', async ({
  launch,
}) => {
  const page = await (await launch(SIGNED_IN)).page();
  await showRoute(page, 'dictionary');
  await page.getByRole('button', { name: 'About you' }).click();
  await page.getByLabel('Your name').fill('Nadia Farouk');
  await page.getByLabel('Also called').fill('Nadi, , NF ,');
  await expect(page.getByText('Farouk', { exact: true })).toBeVisible();
  await page.evaluate('dorvane.dictionary.clear()');
  await expect(page.getByText('Nothing here.')).toBeVisible();
  await expect(page.getByLabel('Also called')).toHaveValue('Nadi, , NF ,');

  await page.keyboard.press('Tab');
  await expect(page.getByLabel('Also called')).toHaveValue('Nadi, NF');
  await page.getByRole('button', { name: 'Delete everything' }).click();
  await page.getByRole('button', { name: 'Delete all 5? Click again' }).click();
  await expect(page.getByText('Nothing here.')).toBeVisible();
  await expect(page.getByLabel('Your name')).toHaveValue('Nadia Farouk');
});

test('a style is chosen for one kind of application only', async ({ launch }) => {
  const page = await (await launch(SIGNED_IN)).page();
  await showRoute(page, 'styles');
  // Linux does not tell which application is in front.
  await expect(page.getByText('dictation still works everywhere, in one style')).toBeVisible();
  await scriptBridge(
    page,
    `const report = dorvane.platform.capabilities;
    dorvane.platform.capabilities = async () => ({ ...(await report()), capabilities: [] });`,
  );
  await showRoute(page, 'styles');
  await page.getByRole('button', { name: 'Email', exact: true }).click();
  await page.getByRole('button', { name: 'Excited' }).click();
  await expect(page.getByRole('button', { name: 'Excited' })).toHaveAttribute('aria-pressed', 'true');
  expect(await page.evaluate('dorvane.settings.get()')).toMatchObject({
    activeStylePreset: { personal: 'casual', work: 'casual', email: 'excited', other: 'casual' },
  });
});
