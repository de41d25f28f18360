// What the agent remembers of the person: from one start of the program to the next, and on its settings page.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import {
  answerSideCalls,
  done,
  isAnswerCall,
  isLearnCall,
  SCRIPTED_RUN_SETTINGS,
  step,
  steps,
  toldToModel,
  turnCalls,
} from '../../support/agent/replies.ts';
import { FILLER, serveSite } from '../../support/browser/site.ts';
import { UserBrowser } from '../../support/browser/user-browser.ts';
import { bridgeOf } from '../../support/e2e/browser-bridge.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { runTask } from '../../support/e2e/run-task.ts';
import { expect, test } from '../../support/e2e/test.ts';

const SETTINGS = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, memoryBudgetTokens: 100 };

async function openMemory(page: Page): Promise<void> {
  await showRoute(page, 'settings/agent');
  await page.getByRole('button', { name: 'More settings' }).first().click();
  await expect(page.getByRole('heading', { name: 'WHAT IT REMEMBERS ABOUT YOU' })).toBeVisible();
}

test('facts outlast the program, and a task is told of one business at a time', async ({
  launch,
  provider,
}) => {
  answerSideCalls(provider);
  const first = await launch({ signedIn: true, settings: SETTINGS });
  const facts = [
    ['Blue Finch prints posters and postcards', 'Blue Finch', 'business'],
    ['Redwood rents out canoes and paddles', 'Redwood', 'business'],
    ['سارة تدير متجر القاهرة وتحب الشاي', 'سارة', 'people'],
    ...['Figma', 'Oven', 'Piano', 'Garden'].map((tool) => [`${tool} is used on Sundays`, tool, 'tools']),
  ];
  provider.chat.next(
    steps(
      ...facts.map(([text, about, category]): [string, UnknownRecord] => [
        'memory.save',
        { text, about, category },
      ]),
    ),
    done(),
  );
  await runTask(await first.page(), 'Remember these seven things about me');
  await first.quit();

  const page = await (await launch()).page();
  provider.chat.next(done());
  await runTask(page, 'Write up what Blue Finch prints');
  const told = toldToModel(provider);
  expect(told).toMatch(/## Blue Finch \(business, noted .+\)\n- Blue Finch prints posters and postcards/);
  expect(told).toMatch(/Their memory also has sections on: سارة, Figma, Oven, Piano, Garden\./);
  expect(told).not.toContain('Redwood');

  provider.chat.always(done());
  await runTask(page, 'Tell me what you know about the shop that سارة runs');
  expect(toldToModel(provider)).toContain('- سارة تدير متجر القاهرة وتحب الشاي');
});

test('a fact is the same wherever it is read, whoever changes it', async ({ launch, provider }) => {
  answerSideCalls(provider);
  provider.chat.always({ json: { answer: 'I see.', found: true } });
  const app = await launch({ signedIn: true, settings: SETTINGS });
  let page = await app.page();
  const flight = 'My flight to Berlin leaves on';
  const daysIn = (text: string) =>
    [...new Set(Array.from(text.matchAll(/flight to Berlin leaves on (\w+)/gi), ([, day]) => day))].join();
  const say = (words: string) =>
    page.evaluate(`dorvane.meet.askInChat(null, ${JSON.stringify(words)}, '', false)`);

  /** What each reader of the memory says of the flight. */
  async function days(): Promise<Record<string, string>> {
    const read = (script: string) => page.evaluate<string>(`${script}.then(JSON.stringify)`);
    await say('When does the plane to Berlin go?');
    const asked = provider.chat.calls.findLast(isAnswerCall)?.user ?? '';
    provider.chat.next(done());
    await runTask(page, 'Look up when to be at the airport for Berlin');
    return {
      settings: daysIn(await read('dorvane.agent.memory.list()')),
      items: daysIn(await read('dorvane.memory.list()')),
      export: daysIn(await read(`dorvane.memory.export('json')`)),
      ask: daysIn(asked),
      agent: daysIn(toldToModel(provider)),
    };
  }
  const all = (day: string) => ({ settings: day, items: day, export: day, ask: day, agent: day });

  await say(`Remember that ${flight} Thursday. Is that early?`);
  expect(await days()).toEqual(all('Thursday'));
  const changes = [{ op: 'edit', fact: `${flight} Thursday`, text: `${flight} Friday` }];
  provider.chat.next(step('memory.edit', { action: 'apply', changes }), done());
  await runTask(page, 'Note that they moved the plane');
  expect(await days()).toEqual(all('Friday'));

  await openMemory(page);
  const row = (text: string) => page.getByRole('listitem').filter({ hasText: text });
  await row(flight).getByRole('button', { name: 'Correct this' }).click();
  await page.getByLabel('What it should remember').fill(`${flight} Sunday`);
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(row(flight)).toContainText('Sunday');
  expect(await days()).toEqual(all('Sunday'));
  await page.evaluate('dorvane.incognito.set(true)');
  await say(`Remember that ${flight} Tuesday. Is that late?`);
  await page.evaluate('dorvane.incognito.set(false)');
  await app.quit();

  page = await (await launch()).page();
  expect(await days()).toEqual(all('Sunday'));
  const folder = path.join(app.userData, 'memory');
  for (const name of readdirSync(folder).filter((file) => file.endsWith('.md'))) {
    const file = path.join(folder, name);
    writeFileSync(file, readFileSync(file, 'utf8').replace(/Sunday/g, 'Monday morning'));
  }
  expect(await days()).toEqual(all('Monday'));
  await say('I work at a bakery in Leeds. When do bakers sleep?');
  await openMemory(page);
  await row(flight).getByRole('button', { name: 'Forget this' }).click();
  await expect(row(flight)).toHaveCount(0);
  const noticed = row('I work at a bakery in Leeds');
  await noticed.getByRole('button', { name: 'Keep' }).click();
  await expect(noticed.getByRole('button', { name: 'Forget this' })).toBeVisible();
  expect(await days()).toEqual(all(''));
});

test('the settings show what was learned, forget it for good, and keep a login that only a site gets to see', async ({
  launch,
  provider,
  desktop,
}) => {
  const secret = 'correct-horse-9';
  const site = await serveSite({
    '/': `${FILLER}<input aria-label="User"><input aria-label="Password" type="password">`,
  });
  const shop = site.url('/', 'shop.localhost');
  const browser = await UserBrowser.onDesktop(desktop);
  answerSideCalls(provider);
  provider.chat.when(isLearnCall, { json: { add: ['Nora prefers calls after noon'] } });
  const app = await launch({ signedIn: true, settings: SETTINGS });
  const page = await app.page();
  provider.chat.next(done('Called.', { learn: true }));
  await runTask(page, 'Call my sister Nora when she likes it');
  await until('the fact', () => page.evaluate(`dorvane.agent.memory.list().then(({ length }) => length)`));

  await openMemory(page);
  const fact = page.getByRole('listitem').filter({ hasText: 'Nora prefers calls after noon' });
  await expect(fact.getByText('Learned')).toBeVisible();
  await fact.getByRole('button', { name: 'Forget this' }).click();
  await expect(fact).toHaveCount(0);
  // What is new shows when the learning is over.
  const lessons = ['Nora prefers calls after noon', 'The bakery closes on Mondays'];
  provider.chat.when(isLearnCall, { json: { add: lessons } });
  provider.chat.next(done('Called.', { learn: true }));
  await runTask(page, 'Call my sister Nora again when she likes it');
  const known = () =>
    page.evaluate<string[]>('dorvane.agent.memory.list().then((facts) => facts.map(({ text }) => text))');
  await expect.poll(known).toContain(lessons[1]);
  expect(await known()).toEqual([lessons[1]]);
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect(fact.getByText('Learned')).toBeVisible();

  const save = page.getByRole('button', { name: 'Save login' });
  await page.getByLabel('Website').fill(shop);
  await page.getByLabel('Email or username').fill('rowan');
  await expect(save).toBeDisabled();
  await page.getByLabel('Password').fill(secret);
  await save.click();
  await expect(page.getByText('shop.localhost · rowan · never used')).toBeVisible();
  await expect(page.getByLabel('Password')).toHaveValue('');

  const { port, code } = await bridgeOf(app);
  await browser.pairByCode(port, code);
  const form = await browser.open(shop);
  provider.chat.next(step('page.state'));
  provider.chat.always(() => {
    const refOf = (name: string) =>
      Number(new RegExp(`\\[(\\d+)\\] \\w+ "${name}"`).exec(toldToModel(provider))?.[1]);
    const refs = { usernameRef: refOf('User'), passwordRef: refOf('Password') };
    return turnCalls(provider).length % 2 === 0 ? step('signin.fill', { url: shop, ...refs }) : done();
  });
  await runTask(page, 'Sign in to the shop on this page');
  await expect(form.getByLabel('Password')).toHaveValue(secret);
  expect(JSON.stringify(provider.chat.calls)).not.toContain(secret);
  expect(await page.evaluate('dorvane.agent.logins.list().then(JSON.stringify)')).not.toContain(secret);
  await browser.close();
  site.close();
});
