// What the agent learns of its user in the built program: from the interview, a setting and their other assistants.
import type { Page } from '@playwright/test';
import { INTERVIEW_PROMPTS } from '../../../src/shared/style/interview.ts';
import { answerSideCalls, done, SCRIPTED_RUN_SETTINGS, toldToModel } from '../../support/agent/replies.ts';
import { serveAssistants } from '../../support/browser/assistants.ts';
import { UserBrowser } from '../../support/browser/user-browser.ts';
import { storedText } from '../../support/data-folder.ts';
import { bridgeOf } from '../../support/e2e/browser-bridge.ts';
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

test('tasks follow the interview and a chosen trait, and what ChatGPT knows is remembered', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  answerSideCalls(provider);
  provider.chat.always(done());
  const settings = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS };
  const first = await launch({ signedIn: true, settings });
  let page = await first.page();
  const toldFor = async (task: string) => {
    await runTask(page, task);
    return toldToModel(provider);
  };
  const short = 'Keep what you say to them short.';

  await test.step('the interview shows in writing tasks alone, and a trait in every task', async () => {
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
    expect(await toldFor('What is the weather in Leeds')).toContain(short);
  });

  await first.quit();
  const assistants = await serveAssistants({
    chatgpt: {
      answers: [
        `<h2>Business</h2><ul><li><strong>Blue Finch</strong>: prints posters in Leeds</li>
        <li>The wifi password is swordfish-99</li></ul>`,
        '<h2>People</h2><ul><li><strong>Sara Adel</strong>: runs the shop in Cairo</li></ul>',
      ],
      cutOff: true,
    },
    claude: { answers: [] },
    gemini: { answers: [''] },
  });
  const app = await launch({ env: assistants.env });
  page = await app.page();

  await test.step('both outlast the program, and a voice that is forgotten is gone', async () => {
    expect(await toldFor('What is the weather in Cairo')).toContain(short);
    expect(await toldFor('Write a post about the oven on LinkedIn')).toContain(`> ${ANSWERS[0]}`);
    await showRoute(page, 'settings/agent');
    await press(page, 'Forget my style');
    await press(page, 'Forget');
    await expect(page.getByRole('button', { name: 'Forget my style' })).toBeHidden();
    expect(await toldFor('Write a post about the bread on LinkedIn')).not.toContain('habibi');
    expect(JSON.stringify(provider.chat.calls)).not.toContain('<<dorvane:');
  });

  await test.step('ChatGPT is asked in a tab behind, and Stop on the card keeps what was saved', async () => {
    const browser = await UserBrowser.onDesktop(desktop);
    const { port, code } = await bridgeOf(app);
    await browser.pairByCode(port, code);
    const mine = await browser.open(assistants.url('/mine'));

    await showRoute(page, 'settings/agent');
    await page.getByRole('button', { name: 'More settings' }).first().click();
    await press(page, 'Import');
    const card = await app.page('notch');
    await expect(card.getByText("Waiting for Gemini's answer")).toBeVisible({ timeout: 90_000 });
    await card.getByRole('button', { name: /^Stop this task/ }).dispatchEvent('click');
    await expect(
      page.getByText(
        'ChatGPT: 2 new or updated facts. Claude is not signed in, so nothing was imported from it. Sign in there and run the import again. Gemini: stopped.',
      ),
    ).toBeVisible();
    await expect(page.getByRole('listitem').filter({ hasText: 'prints posters in Leeds' })).toBeVisible();
    await expect(page.getByRole('listitem').filter({ hasText: 'runs the shop in Cairo' })).toBeVisible();
    expect(await mine.evaluate('document.visibilityState')).toBe('visible');
    await browser.close();
    assistants.close();
    await app.quit();
    expect(storedText(app.userData)).not.toContain('swordfish');
  });
});
