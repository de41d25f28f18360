// Runs of the agent in the built program, with real tools and a scripted model.
import type { Page } from '@playwright/test';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ConfirmCard } from '../../../src/shared/agent/confirm-card.ts';
import type { AgentDesk, AgentRun } from '../../../src/shared/agent/run.ts';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import type { SettingsPatch } from '../../../src/shared/settings/settings.ts';
import {
  answerSideCalls,
  done,
  isPlannerCall,
  isTurnCall,
  plan,
  SCRIPTED_RUN_SETTINGS,
  step,
  steps,
  toldToModel,
  turnCalls,
} from '../../support/agent/replies.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import type { RunningApp } from '../../support/e2e/running-app.ts';
import { expect, type LaunchOptions, test } from '../../support/e2e/test.ts';
import { PROVIDER_KEY, type ScriptedProvider } from '../../support/local-api/scripted-provider.ts';
import type { ScriptedReply } from '../../support/local-api/scripted-reply.ts';
import { processAlive } from '../../support/processes/process-alive.ts';

/** The runs, as a page sees them and acts on them. */
class Runs {
  readonly #page: Page;
  readonly #answered = new Set<string>();

  constructor(page: Page) {
    this.#page = page;
  }

  call<Result>(member: string, ...args: unknown[]): Promise<Result> {
    return this.#page.evaluate(`dorvane.agent.${member}(...${JSON.stringify(args)})`);
  }

  waitFor(what: string, matches: (run: AgentRun) => unknown): Promise<AgentRun> {
    return until(what, async () => (await this.call<AgentDesk>('desk')).runs.find(matches));
  }

  async card(): Promise<ConfirmCard> {
    return (await this.waitFor('a card', ({ confirm }) => confirm && !this.#answered.has(confirm.id)))
      .confirm!;
  }

  async answer(approved: boolean): Promise<string> {
    const { id, title } = await this.card();
    this.#answered.add(id);
    await this.call('confirm', id, approved);
    return title;
  }

  /** Waits for a run to end, and takes its card off the desk. */
  async ended(): Promise<AgentRun> {
    const run = await this.waitFor('the run to end', ({ phase }) => phase === 'done' || phase === 'error');
    await this.call('dismiss', run.id);
    return run;
  }
}

type Launch = (options?: LaunchOptions) => Promise<RunningApp>;

async function start(launch: Launch, provider: ScriptedProvider, settings: SettingsPatch = {}) {
  answerSideCalls(provider);
  const app = await launch({
    signedIn: true,
    settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, ...settings },
  });
  return { app, runs: new Runs(await app.page()) };
}

test('a streamed run writes a file after a yes, and not after a no', async ({
  launch,
  provider,
  desktop,
}) => {
  const { runs } = await start(launch, provider);
  const path = join(desktop.home, 'list.txt');
  writeFileSync(path, 'mine');
  const statusSeen = Promise.withResolvers<void>();
  async function* chunks() {
    yield '{"say":"Writing your list",';
    await statusSeen.promise;
    yield JSON.stringify(step('files.write', { path, text: 'milk' }).json).slice(1);
  }
  provider.chat.next({ chunks: chunks() }, done('I left it as it was.'));

  await runs.call('start', 'note that we need milk');
  await runs.waitFor('the streamed status', ({ status }) => status === 'Writing your list');
  statusSeen.resolve();
  expect(await runs.answer(false)).toBe('Replace everything that is in list.txt?');
  await runs.ended();
  expect(readFileSync(path, 'utf8')).toBe('mine');

  provider.chat.next(step('files.write', { path, text: 'milk' }), done('Milk is on the list.'));
  await runs.call('start', 'note that we need milk');
  expect(await runs.answer(true)).toBe('Replace everything that is in list.txt?');
  const finished = await runs.ended();
  expect(finished).toMatchObject({ phase: 'done', result: 'Milk is on the list.', made: ['list.txt'] });
  expect(readFileSync(path, 'utf8')).toBe('milk');
  expect(await runs.call('made', finished.id)).toEqual(['list.txt']);
});

test('a run killed during a card resumes under its id and replays no step', async ({
  launch,
  provider,
  desktop,
}) => {
  const { app, runs } = await start(launch, provider);
  // The request does not speak of this file, so that replacing it asks.
  const [tally, path] = [join(desktop.home, 'tally'), join(desktop.home, 'letter.txt')];
  const countOnce = `node -e "fs.appendFileSync('tally', 'x')"`;
  provider.chat.next(
    step('shell.run', { command: countOnce, cwd: desktop.home }),
    step('files.write', { path, text: 'unwritten' }),
  );
  writeFileSync(path, 'mine');
  await runs.call('start', 'tidy the zanzibar errand');
  await runs.answer(true);
  await runs.card();
  const { id } = await runs.waitFor('the run', Boolean);
  await app.quit('SIGKILL');
  expect(readFileSync(join(app.userData, 'agent-runs', `${id}.sealed`), 'latin1')).not.toMatch(
    /zanzibar|unwritten|turns/,
  );

  const restarted = await launch();
  const again = new Runs(await restarted.page());
  expect(restarted.output).toContain('1 interrupted run(s) can be continued');
  expect(await again.call('resumable')).toEqual([{ id, label: 'tidy the zanzibar errand (1 actions done)' }]);
  provider.chat.next(done('I stopped short of saving it.'));
  const card = await restarted.page('notch');
  await card.getByRole('button', { name: /tidy the zanzibar errand.*Continue/ }).click();
  expect((await again.ended()).id).toBe(id);
  expect(toldToModel(provider)).toMatch(
    /No decision has been recorded yet\.\n\nOBSERVATION: This run was interrupted/,
  );
  expect([tally, path].map((file) => readFileSync(file, 'utf8'))).toEqual(['x', 'mine']);
  expect(await again.call('resumable')).toEqual([]);
});

test('a 503, a stalled stream and a cut-off reply are survived, and the prompt only grows', async ({
  launch,
  provider,
}) => {
  test.slow();
  const { runs } = await start(launch, provider);
  provider.chat.next(
    { status: 503 },
    step('time.now'),
    { chunks: ['{"steps":['], ending: 'stall' },
    step('note.write', { text: 'the shelf' }),
    { text: '{"done":"It is', finishReason: 'length' },
    done('It is tidy.'),
  );
  await runs.call('start', 'tidy the shelf');
  await expect.poll(() => turnCalls(provider).length, { timeout: 60_000 }).toBe(6);
  expect(await runs.ended()).toMatchObject({ phase: 'done', result: 'It is tidy.' });

  const prompts = turnCalls(provider).map(({ messages }) => messages);
  expect(prompts.map(({ length }) => length)).toEqual([2, 2, 4, 4, 6, 6]);
  for (const prompt of prompts) expect(prompts.at(-1)?.slice(0, prompt.length)).toEqual(prompt);
  expect(prompts[0]?.[0]?.text).not.toContain('<<dorvane:');
});

test('an unproved "done" ends as not finished, and Stop cuts off the model, a command and a wait', async ({
  launch,
  provider,
  desktop,
}) => {
  const { runs } = await start(launch, provider);
  provider.chat.next(done('Sent.'), done('Sent.'), done('Sent.'));
  await runs.call('start', 'send a message to Sara saying hello');
  expect(await runs.ended()).toMatchObject({
    phase: 'error',
    error: expect.stringContaining("I couldn't confirm that"),
  });
  expect(toldToModel(provider).match(/NOT DONE\./g)).toHaveLength(2);

  async function stopDuring(reply: ScriptedReply, underWay: () => Promise<unknown>): Promise<void> {
    provider.chat.next(reply);
    await runs.call('start', 'tidy the shelf', 'all');
    await underWay();
    await runs.call('cancel');
    expect((await runs.ended()).error).toBe('Cancelled.');
  }
  await stopDuring({ chunks: ['{"say":"Busy",'], ending: 'stall' }, () =>
    runs.waitFor('the call', ({ status }) => status === 'Busy'),
  );
  await until('the call to be dropped', () => turnCalls(provider).at(-1)?.aborted);
  await stopDuring(step('wait', { seconds: 900 }), () =>
    runs.waitFor('the wait', ({ waitUntil }) => waitUntil),
  );

  const pidFile = join(desktop.home, 'pid');
  const command = `node -e "fs.writeFileSync('pid', String(process.pid)); setInterval(Date, 1000)"`;
  const pid = () => existsSync(pidFile) && Number(readFileSync(pidFile, 'utf8'));
  await stopDuring(step('shell.run', { command, cwd: desktop.home, seconds: 900 }), () =>
    until('the command', pid),
  );
  await until('the command to be ended', () => !processAlive(Number(pid())));
});

test('two runs at once keep their own approval levels', async ({ launch, provider, desktop }) => {
  const { runs } = await start(launch, provider);
  const fileOf = (name: string) => join(desktop.home, `${name}.txt`);
  const bothStarted = Promise.withResolvers<void>();
  provider.chat.always(({ messages }) => {
    const name = /Task: tidy the (\w+)/.exec(messages[1]?.text ?? '')?.[1] ?? '';
    return messages.length > 2
      ? done()
      : { ...step('files.write', { path: fileOf(name), text: name }), after: bothStarted.promise };
  });
  await runs.call('start', 'tidy the careful shelf', 'every');
  await runs.waitFor('the first run', Boolean);
  await runs.call('start', 'tidy the free shelf', 'all');
  await until('both calls', () => turnCalls(provider).length === 2);
  bothStarted.resolve();

  expect((await runs.ended()).task).toContain('free');
  expect(await runs.answer(false)).toBe('Save the new file careful.txt?');
  await runs.ended();
  expect(['careful', 'free'].map(fileOf).map(existsSync)).toEqual([false, true]);
});

test('a changing command that is off the plan is refused, and Ask mode changes no file', async ({
  launch,
  provider,
  desktop,
}) => {
  const { app, runs } = await start(launch, provider);
  const path = join(desktop.home, 'stray.txt');
  const touch: [string, UnknownRecord] = ['shell.run', { command: `echo stray > "${path}"` }];
  provider.chat.when(isPlannerCall, plan(['Gather', 'files.move'], ['Store', 'files.write']));
  provider.chat.next(steps(['shell.run', { command: `rm "${path}"` }]), done());
  await runs.call('start', '1. gather the figures 2. store the figures', 'all');
  await runs.ended();
  expect(toldToModel(provider)).toContain(
    'FAILED [OFF_PLAN] 1 step(s) did not run — shell.run is not in task_plan.md',
  );

  await (await app.page()).evaluate("dorvane.settings.set({ agentMode: 'ask' })");
  provider.chat.next(steps(['files.write', { path, text: 'stray' }], touch), done());
  await runs.call('start', 'tidy the shelf', 'all');
  await runs.ended();
  expect(toldToModel(provider).match(/REFUSED \[ASK_MODE\]/g)).toHaveLength(2);
  expect(existsSync(path)).toBe(false);
});

test('a model that is set while a task waits is asked at once, and another try keeps the name of the task', async ({
  launch,
  provider,
}) => {
  const { app, runs } = await start(launch, provider);
  const page = await app.page();
  const card = await app.page('notch');
  const dead = { address: 'http://127.0.0.1:9/v1', model: 'pebble', key: 'none' };
  await page.evaluate(`dorvane.models.keep('language', ${JSON.stringify(dead)})`);
  const box = page.getByPlaceholder('Tell Dorvane what to do');
  await box.fill('What is the capital of Portugal?');
  await page.keyboard.press('Enter');
  await expect(card.getByText('waiting for it to come back')).toBeVisible();

  const never = new Promise<void>(() => {});
  provider.chat.always((call) => (isTurnCall(call) ? { ...done(), after: never } : 'ready'));
  const found = { address: provider.url, model: 'pebble', key: PROVIDER_KEY };
  await page.evaluate(`dorvane.models.save('language', ${JSON.stringify(found)})`);
  await expect(card.getByText('Asking the language model again')).toBeVisible();
  const { id } = await runs.waitFor('the run', ({ task }) => task);
  await runs.call('cancel', id);
  await runs.ended();

  await box.fill('What is the capital of Spain?');
  await page.keyboard.press('Enter');
  const confirmation = page.getByText('On it. Follow it on the agent card.');
  await expect(confirmation).toBeVisible();
  const stopped = await runs.waitFor('the second run', ({ task }) => task);
  await runs.call('cancel', stopped.id);
  await expect(confirmation).toBeHidden({ timeout: 1500 });
  provider.chat.always(done('It is Madrid.'));
  await card.getByRole('button', { name: 'Try again' }).dispatchEvent('click');
  await expect(page.getByRole('listitem').filter({ hasText: 'It is Madrid.' })).toContainText(
    'capital of Spain',
  );
});
