// Work that outlasts one run, in the built program: a split task across a restart, and the Scheduled page.
import type { Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { saveTask } from '../../../src/main/agent/store/routines.ts';
import type { Routine } from '../../../src/shared/agent/routines/routine.ts';
import type { AgentDesk, AgentRun } from '../../../src/shared/agent/run.ts';
import { hourMinute, localDayKey, MINUTE_MS } from '../../../src/shared/basics/time.ts';
import {
  answerSideCalls,
  done,
  isTurnCall,
  SCRIPTED_RUN_SETTINGS,
  step,
  toldToModel,
} from '../../support/agent/replies.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import type { ScriptedReply } from '../../support/local-api/scripted-reply.ts';

const SIGNED_IN = { signedIn: true, settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS } };

const start = (page: Page, task: string) =>
  page.evaluate(`dorvane.agent.start(${JSON.stringify(task)}, 'all')`);
const runsOn = async (page: Page) => (await page.evaluate<AgentDesk>('dorvane.agent.desk()')).runs;
const show = (page: Page, route: string) => page.evaluate(`location.hash = '#/${route}'`);

function ended(page: Page, task: string): Promise<AgentRun> {
  return until(`the end of "${task}"`, async () =>
    (await runsOn(page)).find((run) => run.task === task && (run.phase === 'done' || run.phase === 'error')),
  );
}

test('a task split in three is carried on after a restart', async ({ launch, provider, desktop }) => {
  const months = ['January', 'February', 'March'];
  const ticked = (...texts: string[]) => ({ todo: texts.map((text) => ({ text, done: true })) });
  const write = (month: string, todo: string[]) =>
    step('files.write', { path: join(desktop.home, `${month}.txt`), text: month }, { todo });
  function scriptPart(month: string, ...replies: ScriptedReply[]): void {
    provider.chat.when(
      (call) => isTurnCall(call) && call.messages.some(({ text }) => text.includes(`# TASK: Total ${month}`)),
      () => (replies.length > 1 ? replies.shift()! : replies[0]!),
    );
  }
  answerSideCalls(provider);
  scriptPart('January', write('January', ['Total']), done('Done.', ticked('Total')));
  scriptPart('February', done('Done, I promise.', ticked('Total')));
  scriptPart('March', { ending: 'stall' });
  const parts = months.map((title, index) => ({ title, instruction: `Total ${title}`, item: index + 1 }));
  provider.chat.next(step('task.split', { parts }, { todo: months }));

  const first = await launch(SIGNED_IN);
  const before = await first.page();
  await start(before, 'take your time with the quarter');
  await ended(before, 'January');
  await ended(before, 'February');
  await first.quit();

  const page = await (await launch()).page();
  expect(await page.evaluate('dorvane.agent.resumable()')).toEqual([]);
  expect(await runsOn(page)).toEqual([]);
  provider.chat.next(write('March', months));
  provider.chat.always(done('The quarter is totalled.', ticked(...months)));
  await start(page, 'continue the long task');
  const { result } = await ended(page, 'continue the long task');

  expect(toldToModel(provider)).toContain('Progress: 1 of 3 verified, 1 not verified');
  expect(result).toMatch(
    /\(2 of 3 verified\)\n✓ January — evidence: January › Total: .*\n\? February — not verified.*\n✓ March — .*\nWorked on across 2 sessions\.$/,
  );
  expect(await runsOn(page)).toHaveLength(1);
  expect(readFileSync(join(desktop.home, 'March.txt'), 'utf8')).toBe('March');
});

test('a routine saved by the agent runs from the Scheduled page, and keeps its history', async ({
  launch,
  provider,
}) => {
  answerSideCalls(provider);
  const page = await (await launch(SIGNED_IN)).page();
  const schedule = { kind: 'weekly', time: '08:30', days: [1, 4] };
  provider.chat.next(
    step('task.schedule', { name: 'Shelf check', instruction: 'Tell me about the shelf', schedule }),
  );
  provider.chat.always(done('The shelf is tidy.'));
  await start(page, 'keep an eye on the shelf');
  await ended(page, 'keep an eye on the shelf');

  await show(page, 'scheduled');
  await expect(page.getByText('Mon, Thu at 8:30 AM · runs by itself · next')).toBeVisible();
  await expect(page.getByText('Runs of scheduled tasks show here.')).toBeVisible();
  await page.getByRole('button', { name: 'Run now' }).click();
  await ended(page, 'Tell me about the shelf');

  // The page still holds the routine as it was before that run.
  await page.getByRole('button', { name: 'Edit the instruction' }).click();
  await page.getByRole('textbox', { name: 'Edit the instruction' }).fill('Tell me about both shelves');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByRole('textbox', { name: 'Edit the instruction' })).toBeHidden();
  await page.reload();
  await page.getByRole('button', { name: 'Job history (1)' }).click();
  await expect(page.getByText('Tell me about both shelves')).toBeVisible();
  await expect(page.getByText('The shelf is tidy.')).toHaveCount(3);

  await page.getByRole('switch', { name: 'Shelf check' }).click();
  await expect(page.getByText('· next')).toBeHidden();
  await page.getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('Nothing saved.')).toBeVisible();

  await show(page, 'snippets');
  await expect(page.getByText('Nothing saved. Hold')).toBeHidden();
  await page.evaluate(
    `void (dorvane.agent.tasks.list = () => Promise.reject(new Error('The disk is away.')))`,
  );
  await show(page, 'scheduled');
  await expect(page.getByRole('alert')).toBeVisible();
  await expect(page.getByText('Nothing saved. Hold')).toBeHidden();
});

test('a routine that the end of the program cut off is told of, and tried again', async ({
  launch,
  provider,
}) => {
  answerSideCalls(provider);
  provider.chat.always({ ending: 'stall' });
  const shelf: Routine = {
    id: 'shelf',
    name: 'Shelf check',
    instruction: 'Tell me about the shelf',
    schedule: { kind: 'manual' },
    unattended: true,
    enabled: true,
    createdAt: '',
  };
  const first = await launch({ ...SIGNED_IN, seed: () => void saveTask(shelf) });
  const before = await first.page();
  await show(before, 'scheduled');
  await before.getByRole('button', { name: 'Run now' }).click();
  await expect(before.getByText('running now')).toBeVisible();
  await first.quit('SIGKILL');

  const page = await (await launch()).page();
  await show(page, 'scheduled');
  await page.getByRole('button', { name: 'Job history (1)' }).click();
  await expect(page.getByText("It didn't finish last time. Trying again at")).toBeVisible();
  await expect(page.getByText('Dorvane was closed before this was finished.').first()).toBeVisible();
});

test('a routine whose time has come is listed as due, and then as running, wherever routines are listed', async ({
  launch,
  provider,
}) => {
  answerSideCalls(provider);
  provider.chat.always({ ending: 'stall' });
  const dueAt = Math.floor(Date.now() / MINUTE_MS) * MINUTE_MS;
  const due: Routine = {
    id: 'shelf',
    name: 'Shelf check',
    instruction: 'Tell me about the shelf',
    schedule: { kind: 'once', date: localDayKey(new Date(dueAt)), time: hourMinute(dueAt) },
    unattended: true,
    enabled: true,
    createdAt: '',
    nextRunAt: dueAt,
  };
  const page = await (await launch({ ...SIGNED_IN, seed: () => void saveTask(due) })).page();
  const runNow = page.getByRole('button', { name: 'Run now' });
  await show(page, 'scheduled');
  await expect(page.getByText('· its time has come, so it starts as soon as it can')).toBeVisible();
  await expect(page.getByText('· running now')).toBeVisible({ timeout: 40_000 });
  await expect(runNow).toBeDisabled();
  for (const route of ['jobs', 'notes', 'home']) {
    await show(page, route);
    await expect(page.getByText('· running now')).toBeVisible();
  }
  await show(page, 'scheduled');
  await page.evaluate('dorvane.agent.cancel()');
  await expect(page.getByText('· running now')).toBeHidden();
  await expect(runNow).toBeEnabled();
});
