// The agent page and the sessions window in the built program.
import type { Page } from '@playwright/test';
import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { recordRun } from '../../../src/main/agent/store/runs.ts';
import { emptyAgentView } from '../../../src/shared/agent/run.ts';
import {
  answerSideCalls,
  ask,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
  toldToModel,
} from '../../support/agent/replies.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';

/** As the chooser does it. Playwright's own way makes up a file that has no path. */
async function chooseFile(page: Page, path: string): Promise<void> {
  const devtools = await page.context().newCDPSession(page);
  const { result } = await devtools.send('Runtime.evaluate', {
    expression: 'document.querySelector("input[type=file]")',
  });
  await devtools.send('DOM.setFileInputFiles', { objectId: result.objectId, files: [path] });
}

test('a typed task with an attachment ends with its answer and its file, and is there after a restart', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  answerSideCalls(provider);
  const [attached, made] = [join(desktop.home, 'notes.txt'), join(desktop.home, 'list.txt')];
  writeFileSync(attached, 'we are out of milk');
  provider.chat.next(
    step('files.read', { path: attached }),
    step('files.write', { path: made, text: 'milk' }),
    done('Milk is on the list.'),
  );
  const app = await launch({ signedIn: true, settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS } });
  let page = await app.page();
  const conversation = () => page.getByRole('region', { name: 'Conversation with the agent' });
  const rows = () => page.getByRole('region', { name: 'Tasks' }).locator('button[aria-current]');
  const shoot = (name: string) => page.screenshot({ path: `screenshots/agent-${name}.png` });
  await showRoute(page, 'agent');

  await chooseFile(page, attached);
  await expect(conversation()).toContainText('notes.txt');
  await page.getByRole('combobox').selectOption('every');
  await conversation().getByRole('textbox').fill('tidy my notes');
  await shoot('empty');
  await page.keyboard.press('Enter');
  await expect(rows()).toContainText('Needs your OK');
  await shoot('confirm');
  const allow = conversation()
    .getByRole('button', { name: 'Not now' })
    .locator('xpath=preceding-sibling::button');
  await expect(async () => {
    // After the last question there is nothing left to click, however long the answer takes.
    if (await allow.isVisible()) await allow.click({ timeout: 1000 });
    await expect(conversation()).toContainText('Milk is on the list.', { timeout: 2000 });
  }).toPass();
  await expect(conversation().getByRole('button', { name: 'list.txt' })).toBeVisible();
  expect(toldToModel(provider)).toContain('we are out of milk');
  expect(readFileSync(made, 'utf8')).toBe('milk');

  await app.quit();
  page = await (await launch()).page();
  await showRoute(page, 'agent');
  await rows().click();
  await expect(conversation()).toContainText('Milk is on the list.');
  await conversation().getByRole('button', { name: 'list.txt' }).click();
  await expect.poll(() => desktop.opened()).toEqual([made]);
  await shoot('done');
  renameSync(made, `${made}.old`);
  await conversation().getByRole('button', { name: 'list.txt' }).click();
  await expect(conversation().getByRole('alert')).toContainText('is not there any more');

  provider.chat.next(ask('Which kind?', ['Brown', 'White']), done('Brown it is.'));
  await conversation().getByRole('textbox').fill('and bread');
  await page.keyboard.press('Enter');
  await conversation().getByRole('button', { name: 'Brown' }).click();
  await expect(conversation()).toContainText('Brown it is.');
  await expect(conversation()).toContainText('Milk is on the list.');
  // One row stands for the conversation, and is found by any of its tasks.
  await expect(rows()).toHaveCount(1);
  await expect(rows()).toContainText('After “tidy my notes');
  const search = page.getByLabel('Search your tasks');
  await search.fill('tidy my');
  await expect(rows()).toHaveCount(1);
  await search.fill('wash the car');
  await expect(rows()).toHaveCount(0);
});

test('whether to save a routine is answered by a press, on the page, on the card and after a restart', async ({
  launch,
  provider,
}) => {
  test.slow();
  const daily = { kind: 'daily', time: '06:46' };
  const routine = { json: { name: 'الري', instruction: 'اكتب مواعيد الري', schedule: daily } };
  const settings = {
    ...SETTLED_IN,
    ...SCRIPTED_RUN_SETTINGS,
    uiLanguage: 'ar',
    showAgentAlways: true,
  } as const;
  const app = await launch({ signedIn: true, settings });
  let page = await app.page();
  const card = await app.page('notch');
  const conversation = () => page.getByRole('region', { name: 'المحادثة مع الوكيل' });
  async function askFor(task: string): Promise<void> {
    provider.chat.next(routine);
    await showRoute(page, 'agent');
    await conversation().getByRole('textbox').fill(task);
    await page.keyboard.press('Enter');
    await expect(conversation().getByRole('heading', { name: /هل أحفظ ذلك؟$/ })).toBeVisible();
  }

  await askFor('كل يوم الساعة 6:46 صباحا اكتب مواعيد الري');
  await expect(card.getByRole('button', { name: 'نعم' })).toBeVisible();
  await page.screenshot({ path: 'screenshots/agent-save-question.png' });
  await card.screenshot({ path: 'screenshots/card/save-question.png' });
  await conversation().getByRole('button', { name: 'لا', exact: true }).click();
  await expect(conversation()).toContainText('لم أحفظ «الري».');

  await page.getByRole('button', { name: 'مهمة جديدة' }).click();
  await askFor('كل يوم الساعة 6:46 صباحا اكتب مواعيد ري الزيتون');
  await card.getByRole('button', { name: 'نعم' }).dispatchEvent('click');
  await expect(conversation()).toContainText('حُفظ «الري».');

  await page.getByRole('button', { name: 'مهمة جديدة' }).click();
  await askFor('كل يوم الساعة 6:46 صباحا اكتب مواعيد ري الرمان');
  await app.quit();
  page = await (await launch()).page();
  await expect(page.getByRole('main').getByRole('button', { name: 'نعم' })).toBeVisible();
  await page.screenshot({ path: 'screenshots/home-question.png', fullPage: true });
  await showRoute(page, 'agent');
  await page.getByRole('button', { name: /ري الرمان/ }).click();
  await conversation().getByRole('button', { name: 'نعم' }).click();
  await expect(conversation()).toContainText('حُفظ «الري».');
});

test('the sessions window searches, opens and deletes past runs from the keyboard', async ({
  launch,
  desktop,
}) => {
  const tasks = [
    'book a table',
    'chase the invoices',
    'rename the photos',
    'summarise the report',
    'water the plants',
  ];
  function seed(): void {
    for (const [index, task] of tasks.entries()) {
      const startedAt = new Date(Date.now() - index * 9 * 3_600_000).toISOString();
      const { usage } = emptyAgentView();
      recordRun({
        id: `run-${index}`,
        taskId: null,
        task,
        startedAt,
        ms: 41_000,
        ok: index !== 2,
        result: `Result **${index}**.`,
        steps: [],
        usage,
        savedMs: 1_200_000,
      });
    }
  }
  const app = await launch({ signedIn: true, settings: SETTLED_IN, seed });
  await (await app.page()).getByRole('button', { name: 'Past sessions' }).click();
  const sessions = await app.page('sessions');
  const rows = sessions.locator('button[aria-expanded]');
  await expect(rows).toHaveCount(5);

  await sessions.getByRole('searchbox').fill('INVOICES chase');
  await expect(rows).toHaveCount(1);
  await sessions.keyboard.press('Escape');
  await expect(rows).toHaveCount(5);
  for (const key of ['ArrowUp', 'ArrowDown', 'Enter']) await sessions.keyboard.press(key);
  await expect(sessions.getByText('≈20 min by hand')).toBeVisible();
  await sessions.screenshot({ path: 'screenshots/sessions-open.png', animations: 'disabled' });
  await sessions.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(rows).toHaveCount(4);
  await expect(sessions.getByText(tasks[1]!)).toHaveCount(0);
  await expect(sessions.getByRole('searchbox')).toHaveCount(0);

  await sessions.keyboard.press('Escape');
  await expect.poll(() => desktop.isShown('sessions')).toBe(false);
});
