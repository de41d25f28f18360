// Long jobs in the built program: the real page, real tools and a scripted model.
import fs from 'node:fs';
import { join } from 'node:path';
import { dataPath } from '../../../src/main/core/store/data-folder.ts';
import { writeStoredJson } from '../../../src/main/core/store/stored-json.ts';
import {
  answerSideCalls,
  ask,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
  toldToModel,
} from '../../support/agent/replies.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import type { RunningApp } from '../../support/e2e/running-app.ts';
import { expect, test } from '../../support/e2e/test.ts';
import type { ScriptedProvider } from '../../support/local-api/scripted-provider.ts';

const SIGNED_IN = { signedIn: true, settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS } };

function planAs(provider: ScriptedProvider, plan: object): void {
  answerSideCalls(provider);
  provider.chat.when(({ system }) => system.startsWith('You plan a long job'), { json: plan });
}

async function jobsPage(app: RunningApp) {
  const page = await app.page();
  await showRoute(page, 'jobs');
  const row = page.getByRole('listitem').filter({ has: page.getByRole('heading', { level: 3 }) });
  return {
    page,
    row,
    press: (name: string) => page.getByRole('button', { name, exact: true }).click(),
    async start(sentence: string) {
      await page.getByLabel('New job').fill(sentence);
      await page.keyboard.press('Control+Enter');
    },
  };
}

test('a job of two milestones is proved only by real evidence, and its page follows it', async ({
  launch,
  provider,
  desktop,
}) => {
  const path = join(desktop.home, 'prices.txt');
  fs.writeFileSync(path, 'last year');
  planAs(provider, {
    criteria: ['the file prices.txt exists'],
    milestones: [
      { title: 'Write the prices down', criteria: ['the file prices.txt exists'] },
      { title: 'Pick a shop', dependsOn: [1] },
    ],
  });
  const claim = done('I wrote it.');
  provider.chat.next(claim, claim, claim, step('files.write', { path, text: 'milk 2' }), done('Milk is 2.'));
  provider.chat.next(ask('Near or cheap?'), done('The near one.'));
  const { page, row, press, start } = await jobsPage(await launch(SIGNED_IN));
  await expect(page.getByText('No jobs.')).toBeVisible();

  await start('Find the best shop for milk');
  await expect(row).toContainText('1 action is ready — review');
  await expect(row).toContainText('1. Write the prices down — 1 failed attempt');
  await expect(row.getByRole('img', { name: 'Proved' })).toHaveCount(0);
  await expect(page.getByRole('heading', { name: 'Running now' })).toBeVisible();
  await row.getByRole('button', { name: 'what exactly' }).click();
  await expect(row).toContainText('milk 2');
  await press('Yes');

  await row.getByPlaceholder('Your answer').fill('Near');
  await page.keyboard.press('Enter');
  await expect(row).toContainText('Dorvane itself saw that every result is there');
  await expect(row.getByRole('img', { name: 'Proved' })).toHaveCount(3);
  await expect(row).toContainText(/Used .* 1 of 3 sends, posts and deletes/);
  await expect(page.getByRole('heading', { name: 'Running now' })).toBeHidden();
  expect(fs.readFileSync(path, 'utf8')).toBe('milk 2');
  expect(toldToModel(provider)).toMatch(/Write the prices down: Milk is 2\.[^]*They said: Near/);

  await press('Delete');
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('No jobs.')).toBeVisible();
});

test('all actions that are ready are approved with one press', async ({ launch, provider, desktop }) => {
  const files = ['milk.txt', 'bread.txt'];
  planAs(provider, { milestones: files.map((title) => ({ title })) });
  for (const name of files)
    provider.chat.next(step('files.write', { path: join(desktop.home, name), text: name }));
  for (const name of files) fs.writeFileSync(join(desktop.home, name), 'last year');
  const { row, press, start } = await jobsPage(await launch(SIGNED_IN));
  await start('Write the prices down');
  await expect(row).toContainText('2 actions are ready — review');
  provider.chat.always(done('It is written.'));
  await press('Approve all');
  const written = () => files.map((name) => fs.readFileSync(join(desktop.home, name), 'utf8'));
  await expect.poll(written).toEqual(files);
});

test('killed just after an approval, a job asks again and does not send twice', async ({
  launch,
  provider,
  desktop,
}) => {
  const outbox = join(desktop.home, 'outbox');
  // It sends at once, and does not return until the test releases it.
  const command = `node -e "fs.appendFileSync('outbox', 'x'); setInterval(() => fs.existsSync('outbox') && !fs.existsSync('release') || process.exit(), 50)"`;
  const send = step(
    'shell.run',
    { command, cwd: desktop.home },
    { confirm: { title: 'Tell Sam the figures' } },
  );
  planAs(provider, { milestones: [{ title: 'Tell Sam' }] });
  provider.chat.next(send, send, done('Sam has them.'));

  const app = await launch(SIGNED_IN);
  const before = await jobsPage(app);
  await before.start('Get the figures to Sam');
  await before.press('Yes');
  await until('the send', () => fs.existsSync(outbox));
  await app.quit('SIGKILL');
  fs.writeFileSync(join(desktop.home, 'release'), '');

  const { row, press } = await jobsPage(await launch());
  await expect(row).toContainText('Earlier I was about to: Tell Sam the figures.');
  await press('No');
  await expect(row).toContainText('Finished.');
  await expect(row).toContainText('picked back up 1 time after Dorvane closed');
  expect(toldToModel(provider)).toContain('The user says this already happened.');
  expect(fs.readFileSync(outbox, 'utf8')).toBe('x');
});

test('a proposal is turned on, paused and turned off, and a waiting job stops and goes on', async ({
  launch,
  provider,
  desktop,
}) => {
  const when = { kind: 'notification', app: 'Mail', match: 'Landlord' };
  const automations = [{ id: 'a', when, then: 'draft a reply', seen: 4, status: 'proposed' }];
  const seed = () => writeStoredJson(dataPath('jobs', 'automations.json'), { automations });
  const path = join(desktop.home, 'film.mp4');
  planAs(provider, { milestones: [{ title: 'Look at the film', waitFor: { kind: 'file', path } }] });
  provider.chat.next(done());
  const { page, row, press, start } = await jobsPage(await launch({ ...SIGNED_IN, seed }));

  await start('Look at the film when it is ready');
  await expect(row).toContainText('No estimate yet: the first wait of this kind. 0 min so far.');
  await press('Turn on');
  await expect(
    page.getByText('Every time a Mail notification mentioning "Landlord" comes in: draft a reply'),
  ).toBeVisible();
  await press('Pause');
  await press('Resume');
  await press('Turn off');
  await expect(page.getByText('Every time')).toBeHidden();

  await press('Stop');
  await expect(row).toContainText('Stopped. Nothing more will run');
  fs.writeFileSync(path, 'film');
  await press('Keep going');
  await expect(row).toContainText('Finished.');
});
