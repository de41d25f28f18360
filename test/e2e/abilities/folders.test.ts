// Client and project folders in the built program: filled and searched on their page, worked from by the agent, and
// whole after the program was killed.
import type { Page } from '@playwright/test';
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { QUESTIONS, supportPage, UNANSWERED, writePapers } from '../../support/agent/papers.ts';
import {
  answersTo,
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
  toldToModel,
} from '../../support/agent/replies.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';

const NAME = 'Acme "Ltd"';
/** Its directory, whose name every file system accepts. */
const FOLDER = 'Acme Ltd';

async function showFolders(page: Page): Promise<void> {
  await page.evaluate("location.hash = '#/folders'");
  await page.getByRole('heading', { name: 'Folders' }).waitFor();
}

test('a folder is filled, searched and worked from, and is whole after the program was killed', async ({
  launch,
  provider,
  desktop,
  outside,
}) => {
  test.slow();
  answerSideCalls(provider);
  outside.answer('acme.example/support', supportPage);
  await writePapers(join(desktop.home, 'papers'));
  const inFolder = (...names: string[]) => join(desktop.home, 'Documents/Dorvane/Folders', FOLDER, ...names);
  const items = (): { id: string; title: string }[] =>
    JSON.parse(readFileSync(inFolder('.dorvane/manifest.json'), 'utf8')).entries;

  let app = await launch({
    signedIn: true,
    settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, agentAskFirst: false },
  });
  let page = await app.page();
  const dialog = page.getByRole('dialog');
  const says = (text: string) => expect(page.getByRole('status').filter({ hasText: text })).toBeVisible();

  await test.step('fill it', async () => {
    await showFolders(page);
    await page.getByRole('button', { name: 'New folder' }).first().click();
    await dialog.getByLabel('Name').fill(NAME);
    await page.keyboard.press('Enter');
    await page.getByRole('button', { name: 'Add files' }).click();
    const chooser = await app.page('dialog');
    await chooser.getByRole('button', { name: 'papers/' }).click();
    await expect(chooser.getByRole('checkbox')).toHaveCount(5);
    for (const box of await chooser.getByRole('checkbox').all()) await box.check();
    // The chooser closes under the click.
    await chooser
      .getByRole('button', { name: 'Open' })
      .click()
      .catch(() => {});
    await says('5 files added.');
    await page.getByRole('button', { name: 'Add a link' }).click();
    await dialog.getByLabel('Link').fill('acme.example/support');
    await dialog.getByRole('button', { name: 'Add' }).click();
    await says('Added as S6: Support.');
  });

  await test.step('search it', async () => {
    const answer = page.locator('[aria-live=polite]').filter({ has: page.getByRole('button') });
    for (const { question, title, words } of QUESTIONS) {
      await page.getByRole('searchbox').fill(question);
      await page.keyboard.press('Enter');
      await answer.getByRole('button', { name: title }).first().click();
      await expect(dialog).toContainText(words);
      await page.keyboard.press('Escape');
    }
    await page.getByRole('searchbox').fill(UNANSWERED);
    await page.keyboard.press('Enter');
    await expect(page.getByText("The documents don't support that.")).toBeVisible();
    await expect(answer).toHaveCount(0);
  });

  await test.step('work from it', async () => {
    const { id: file } = items().find(({ title }) => title === 'sites')!;
    const invented = `Harbour costs 7,777, and "the lease ends in May" [${file} p2].`;
    const text = `Harbour costs 1,200 [${file} p2].`;
    provider.chat.next(
      step('folders.search', { folder: FOLDER, query: 'harbour rent' }),
      step('folders.read', { folder: FOLDER, file, part: 2 }),
      step('folders.check', { folder: FOLDER, draft: invented }),
      step('folders.save', { folder: FOLDER, title: 'Rents', text }),
      done('The note is in the folder.'),
    );
    await showRoute(page, 'agent');
    await page.getByRole('group', { name: 'Folders' }).getByRole('button', { name: NAME }).click();
    const conversation = page.getByRole('region', { name: 'Conversation with the agent' });
    await conversation.getByRole('textbox').fill('write a note on our rents');
    await page.keyboard.press('Enter');
    await expect(conversation).toContainText('The note is in the folder.');
    expect(toldToModel(provider)).toContain('CLIENT AND PROJECT FOLDERS');
    expect(answersTo(provider, /folders\.search/)[0]).toContain(`, ${file} p2] sites`);
    expect(answersTo(provider, /folders\.read/)[0]).toContain('| 2 | Harbour | 1,200 |');
    expect(answersTo(provider, /folders\.check/)[0]).toMatch(/"the lease ends in May"[^]+IN ANY FILE: 7,777/);
    expect(readFileSync(inFolder('Rents.md'), 'utf8')).toContain(text);
  });

  await test.step('change it on the disk', async () => {
    writeFileSync(inFolder('originals/sites.csv'), 'Site;Rent\nHarbour;1,300\n');
    for (const name of ['originals/plan.xlsx', 'plan.md']) rmSync(inFolder(name));
    writeFileSync(inFolder('dropped.txt'), 'The lift is out of order.');
    await showFolders(page);
    await page.getByRole('button', { name: 'Paste text' }).click();
    await dialog.getByLabel('Text').fill('The rent is due.');
    await page.evaluate("dorvane.knowledge.create({ name: 'Bolt', kind: 'client', note: '' })");
    await expect(page.getByRole('navigation', { name: 'Folders' })).toContainText('Bolt');
    await expect(dialog.getByLabel('Text')).toHaveValue('The rent is due.');
    await page.keyboard.press('Escape');
    await page.getByRole('button', { name: 'Check for changes' }).click();
    await says('1 new, 1 read again, 1 gone.');
  });

  await test.step('kill the program while it adds', async () => {
    const before = items();
    for (const round of [1, 2]) {
      const known = items().length;
      await page.evaluate(`for (let ticket = 0; ticket < 500; ticket++)
        void dorvane.knowledge.addText('${FOLDER}', { title: 'Ticket', text: 'Ticket ${round}-' + ticket, sub: '' })`);
      await expect.poll(() => items().length).toBeGreaterThan(known + 5);
      await app.quit('SIGKILL');
      app = await launch();
      page = await app.page();
    }
    const kept = items();
    expect(kept.slice(0, before.length)).toEqual(before);
    const unread = await page.evaluate<string[]>(`(async () => {
      const ids = ${JSON.stringify(kept.map(({ id }) => id))};
      const answers = await Promise.all(ids.map((id) => dorvane.knowledge.read('${FOLDER}', id, 1)));
      return ids.filter((id, index) => !answers[index].text);
    })()`);
    expect(unread).toEqual([]);
  });
});
