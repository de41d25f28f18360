// The agent's manner and the user's voice in the built program, from the settings to what the model is told.
import type { Page } from '@playwright/test';
import { INTERVIEW_PROMPTS } from '../../../src/shared/style/interview.ts';
import { answerSideCalls, done, SCRIPTED_RUN_SETTINGS, toldToModel } from '../../support/agent/replies.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { runTask } from '../../support/e2e/run-task.ts';
import { expect, test } from '../../support/e2e/test.ts';

const ANSWERS = [
  'yo habibi the weekend was fire',
  'hey so sorry but no discount this time',
  'proud of the new bakery, big week',
  'i start with yo and end with cheers',
];

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('the interview shows in writing tasks alone, and a chosen trait in every task, also after a restart', async ({
  launch,
  provider,
}) => {
  answerSideCalls(provider);
  provider.chat.always(done());
  const settings = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS };
  const first = await launch({ signedIn: true, settings });
  let page = await first.page();
  const toldFor = async (task: string) => {
    await runTask(page, task);
    return toldToModel(provider);
  };

  await showRoute(page, 'settings/agent');
  for (const [at, { prompt }] of INTERVIEW_PROMPTS.entries()) {
    await page.getByRole('textbox', { name: prompt }).fill(ANSWERS[at]!);
    await press(page, at === INTERVIEW_PROMPTS.length - 1 ? 'Done' : 'Next');
  }
  await expect(page.getByRole('button', { name: 'Answer again' })).toBeVisible();
  expect(await toldFor('Write a post about the bakery on LinkedIn')).toContain(`> ${ANSWERS[0]}`);
  expect(await toldFor('What is the weather')).not.toContain('habibi');

  await page.getByLabel('Reply length').selectOption('Short');
  await expect(page.getByText('Your choice')).toBeVisible();
  const short = 'Keep what you say to them to a sentence or two.';
  expect(await toldFor('What is the weather in Leeds')).toContain(short);
  await first.quit();

  page = await (await launch()).page();
  expect(await toldFor('What is the weather in Cairo')).toContain(short);
  expect(await toldFor('Write a post about the oven on LinkedIn')).toContain(`> ${ANSWERS[0]}`);

  await page.evaluate('dorvane.writingVoice.forget()');
  expect(await toldFor('Write a post about the bread on LinkedIn')).not.toContain('habibi');
  expect(JSON.stringify(provider.chat.calls)).not.toContain('<<dorvane:');
});
