// Procedures in the built program: the library's, the user's own, and those that come of a job that was shown.
import { execFileSync } from 'node:child_process';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import { addConclusion } from '../../../src/main/abilities/skills/learning/conclusions.ts';
import type { LearnEvidence } from '../../../src/shared/agent/skills/learn-evidence.ts';
import { LEARN_AT_REST } from '../../../src/shared/agent/skills/learn-session.ts';
import {
  answersTo,
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
  toldToModel,
  turnCalls,
} from '../../support/agent/replies.ts';
import { CERTIFICATE_FILE, StandInWeb } from '../../support/browser/stand-in-web.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { runTask } from '../../support/e2e/run-task.ts';
import { scriptBridge, takeOver } from '../../support/e2e/scripted-bridge.ts';
import { expect, test } from '../../support/e2e/test.ts';

const SETTINGS = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS };

/** Packs a SKILL.md as people do. */
function packSkill(folder: string, name: string, steps: string, ...options: string[]): string {
  writeFileSync(path.join(folder, 'SKILL.md'), steps);
  execFileSync('zip', ['-q', ...options, name, 'SKILL.md'], { cwd: folder });
  return path.join(folder, name);
}

async function submit(page: Page): Promise<void> {
  await expect(page.getByText('Imported. Check it, change anything you like')).toBeVisible();
  await page.getByRole('button', { name: 'Submit' }).click();
  await expect(page.getByText('Saved. Dorvane uses it for you now')).toBeVisible();
}

test('a request brings its procedure along, and the ones that the user added', async ({
  desktop,
  launch,
  provider,
}) => {
  const web = await StandInWeb.start();
  web.pages = () => ({
    type: 'text/markdown',
    body: '# Water the plants\nGive each of them one cup of water.',
  });
  answerSideCalls(provider);
  const app = await launch({
    signedIn: true,
    settings: SETTINGS,
    env: { NODE_EXTRA_CA_CERTS: CERTIFICATE_FILE },
  });
  const page = await app.page();
  provider.chat.next(
    step('skills.search', { query: 'unsubscribe from newsletters' }),
    step('skills.read', { id: 'mail.unsubscribe' }),
  );
  provider.chat.always(done());
  await runTask(page, 'Send an email to Sam about the plan');
  const procedures = turnCalls(provider).map(({ system }) => system.split('# Procedures')[1]);
  expect(procedures.length).toBeGreaterThan(2);
  expect(procedures[0]).toContain('"confirm" shows the address');
  expect(new Set(procedures).size).toBe(1);
  expect(answersTo(provider, /skills\.search/)[0]).toContain('mail.unsubscribe — ');
  expect(answersTo(provider, /skills\.read/)[0]).toContain('Manage subscriptions');
  expect(JSON.stringify(provider.chat.calls)).not.toContain('<<dorvane');

  await showRoute(page, 'skills');
  const importTab = page.getByRole('tab', { name: 'Import' });
  const choose = page.locator('input[type="file"]');
  await importTab.click();
  await choose.setInputFiles(packSkill(desktop.home, 'locked.skill', 'x', '-P', 'secret'));
  await expect(page.getByText('That package is password-protected.')).toBeVisible();
  await choose.setInputFiles(
    packSkill(desktop.home, 'sort-invoices.skill', 'Put the invoices into the blue folder.'),
  );
  await submit(page);
  await importTab.click();
  await page.getByPlaceholder('…or paste a link to a SKILL.md').fill(`${web.origin}/SKILL.md`);
  await page.getByRole('button', { name: 'Import', exact: true }).click();
  await submit(page);
  await app.quit();

  const folder = path.join(desktop.userData, 'skills');
  const files = readdirSync(folder).filter((name) => name.endsWith('.skill'));
  expect(files.toSorted()).toEqual(['user.sort-invoices.skill', 'user.water-the-plants.skill']);
  for (const name of files) expect(readFileSync(path.join(folder, name), 'latin1')).not.toMatch(/cup|blue/);

  const again = await (await launch()).page();
  await runTask(again, 'Sort the invoices of March');
  expect(toldToModel(provider)).toContain('Put the invoices into the blue folder.');
  expect(toldToModel(provider)).not.toContain('one cup of water');
  web.close();
});

const AT = Date.UTC(2026, 2, 2, 9);
const PIXEL = 'data:image/jpeg;base64,/9j/4AAQSkZJRg==';
const SESSION: LearnEvidence = {
  startedAt: AT,
  endedAt: AT + 60_000,
  timeline: [{ at: AT, app: 'EXCEL', title: 'Payouts.xlsx', ms: 65_000 }],
  narration: [{ at: AT + 1000, text: 'First I match the payouts' }],
  activity: [
    {
      at: AT + 1000,
      kind: 'click',
      button: 1,
      target: { role: 'Button', name: 'Save' },
      x: 500,
      y: 20,
      app: 'EXCEL',
      title: 'Payouts.xlsx',
    },
  ],
  screenshots: [{ at: AT + 2000, app: 'EXCEL', title: 'Payouts.xlsx', dataUrl: PIXEL }],
  brief: null,
};
const DRAFT = {
  title: 'Match payouts',
  when: 'When I ask to match payouts',
  applies: ['payouts'],
  body: '1. Open the sheet\n2. Match each payout',
};

/** Sessions are recorded on Windows only, so the page is given one. What it asks for is kept in `asked`. */
const STAND_IN_FOR_SESSION = `
  window.asked = [];
  const answer = (name, value) => async (...given) => (asked.push([name, ...given]), value);
  window.now = ${JSON.stringify({ ...LEARN_AT_REST, running: true, startedAt: AT, elapsedMs: 3_725_000 })};
  ${takeOver('learn.onState', 'pushState')}
  Object.assign(dorvane.learn, {
    state: async () => now,
    review: async () => (${JSON.stringify(SESSION)}),
    pause: answer('pause'),
    send: answer('send', { ok: true, message: '', skills: [${JSON.stringify(DRAFT)}] }),
    saveSkill: answer('saveSkill', { ok: true, message: 'Saved.', skillId: 'learned.match-payouts' }),
    practise: answer('practise'),
    schedule: answer('schedule', { ok: true, message: 'Planned.' }),
  });`;

test('the window of a shown job records, reviews and keeps what came of it', async ({ launch }) => {
  const page = await (await launch({ signedIn: true, settings: SETTLED_IN })).page();
  await showRoute(page, 'learn');
  await scriptBridge(page, STAND_IN_FOR_SESSION);
  const button = (name: string) => page.getByRole('button', { name });
  await expect(page.getByRole('status', { name: 'Learning your job' })).toContainText(/1:02:\d\d/);
  await button('Pause').click();

  await page.evaluate('pushState({ ...now, running: false, reviewing: true })');
  const items = page.getByRole('checkbox');
  await expect(items).toHaveCount(4);
  await expect(page.locator('label').nth(1)).toContainText('First I match the payouts');
  await expect(page.locator('label').nth(2)).toContainText('left click · “Save” · EXCEL');
  for (const item of await items.all()) await item.uncheck();
  await expect(button('Send selected')).toBeDisabled();
  for (const position of [0, 1, 2]) await items.nth(position).check();
  await button('Send selected').click();

  await expect(page.getByRole('heading', { name: DRAFT.title })).toBeVisible();
  await button('Save private skill').click();
  await button('Practice now').click();
  await expect(button('Create daily plan')).toBeDisabled();
  await page.getByRole('checkbox').check();
  await button('Create daily plan').click();
  await expect(button('Daily plan saved')).toBeDisabled();
  expect(await page.evaluate('asked')).toEqual([
    ['pause', true],
    ['send', { timeline: [], narration: [], activity: [], screenshots: [0] }],
    ['saveSkill', DRAFT],
    ['practise', DRAFT.title],
    ['schedule', 'learned.match-payouts', '09:00'],
  ]);
});

test('a fix that the agent learned can be taken away', async ({ launch }) => {
  const fix = 'Save the sheet first, and the button works';
  const seed = () =>
    void addConclusion({
      problem: 'The export button of the sheet stays grey',
      fix,
      query: '',
      origin: 'run',
      runId: 'r1',
    });
  const page = await (await launch({ signedIn: true, seed })).page();
  await showRoute(page, 'skills');
  await page.getByRole('listitem').filter({ hasText: fix }).getByRole('button', { name: 'Forget' }).click();
  await expect(page.getByText(fix)).toBeHidden();
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Add a skill' })).toBeVisible();
  await expect(page.getByText(fix)).toBeHidden();
});
