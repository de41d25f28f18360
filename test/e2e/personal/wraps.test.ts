// A meeting in the running program: recorded, written up by a scripted model, shown and changed on its pages.
import type { Wrap } from '../../../src/shared/meetings/wrap.ts';
import type { NotebookPart } from '../../../src/shared/notes/notebook.ts';
import { startMicrophoneAlone } from '../../support/e2e/loudspeakers.ts';
import { recordTalk } from '../../support/e2e/meeting.ts';
import { showRoute } from '../../support/e2e/routes.ts';
import { spoken } from '../../support/e2e/sound.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { playWrapModel, turnsIn } from '../../support/meetings/wrap-model.ts';
import { lineAt, participant, taskOf, wrapOf } from '../../support/meetings/wraps.ts';
import { checkHandles } from '../../../src/main/personal/meetings/actions/handles.ts';
import { newPerson } from '../../../src/main/personal/meetings/roster/remember.ts';
import { saveWrap } from '../../../src/main/personal/meetings/store/meetings.ts';
import { savePerson } from '../../../src/main/personal/meetings/store/people.ts';

const PROMISE = "I'll send the QBR deck to the bank on Friday";
const WORDS = `${'we talked about the plan for the new school '.repeat(16)}and then ${PROMISE}`;

test('a meeting becomes tasks, questions and a summary that the user can change, also after a crash', async ({
  desktop,
  launch,
  outside,
  provider,
}) => {
  test.slow();
  await startMicrophoneAlone(desktop, spoken('good morning everybody. we have to talk about the money'));
  outside.answer('huggingface.co', (_, response) => void response.writeHead(404).end());
  provider.speech.always(WORDS);
  playWrapModel(provider, {
    extract(call) {
      const turn = turnsIn(call)[0]?.turn ?? 0;
      const title = 'Send the QBR deck to the bank';
      return {
        tasks: [
          { turn, title, owner: 'me', when: 'on Friday', quote: PROMISE },
          { turn, title: 'Fix the release build', owner: 'Dana', quote: PROMISE },
        ],
        decisions: [{ turn, text: 'The school opens in September.', quote: 'the plan for the new school' }],
        unclear: [{ turn, phrase: 'QBR', question: 'Is "QBR" the quarterly review?', taskTitle: title }],
      };
    },
  });
  const killed = Promise.withResolvers<void>();
  let isRunning = true;
  provider.chat.when(() => isRunning, { after: killed.promise });
  const first = await launch({ signedIn: true, realSound: true });
  await recordTalk(first, await first.page(), provider);
  await first.quit('SIGKILL');
  isRunning = false;
  killed.resolve();

  const app = await launch({ realSound: true });
  const page = await app.page();
  await page.evaluate("location.hash = '#/wrap'");
  await expect(page.getByText('The budget was settled, and the launch moves to April.')).toBeVisible({
    timeout: 30_000,
  });
  await page.getByRole('button', { name: 'Yes', exact: true }).click();
  await expect(page.getByText('You said:')).toBeVisible();
  await page.getByRole('tab', { name: 'Tasks (2)' }).click();
  await expect(page.getByText('on Friday · Calendar')).toBeVisible();
  await page.getByRole('tab', { name: 'Transcript' }).click();
  await expect(page.locator('mark[data-kind="task"]').first()).toContainText(PROMISE);
  await page.getByRole('tab', { name: 'My thoughts' }).click();
  await page.getByRole('textbox', { name: 'My thoughts' }).fill('Ask the bank about the loan');
  await page.getByRole('tab', { name: 'Transcript' }).click();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();

  await page.getByRole('button', { name: 'All meetings' }).click();
  await expect(page.getByText('“qbr”')).toBeVisible();
  const { meetingId } = await page.evaluate<Wrap>('dorvane.meet.wrap()');
  await app.quit();

  const again = await (await launch({ realSound: true })).page();
  expect(await again.evaluate<Wrap>(`dorvane.meet.open('${meetingId}')`)).toMatchObject({
    thoughts: 'Ask the bank about the loan',
    questions: [{ answer: 'Yes' }],
  });
  const notebook = () =>
    again
      .evaluate<NotebookPart>('dorvane.notes.everything({})')
      .then(({ entries }) => entries.map(({ id }) => id));
  expect(await notebook()).toContain(`meeting:${meetingId}`);
  await again.evaluate("location.hash = '#/meetings'");
  await again.getByRole('button', { name: 'Delete' }).click();
  await again.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(again.getByText('No meetings.')).toBeVisible();
  expect(await notebook()).not.toContain(`meeting:${meetingId}`);
  expect(await again.evaluate(`dorvane.meet.open('${meetingId}')`)).toBeNull();
});

test('what somebody said is shown where it stands, also in a long meeting', async ({ launch }) => {
  const words = 'The spare key lies on the second floor';
  const seed = () => {
    const segments = Array.from({ length: 1500 }, (_, at) =>
      lineAt(at * 5000, at * 5000 + 4000, 'and so it went on '.repeat(1 + (at % 9)), { speaker: 'Lina' }),
    );
    segments[1200] = lineAt(6_000_000, 6_004_000, words, { speaker: 'Omar' });
    saveWrap(wrapOf({ participants: [participant('Lina'), participant('Omar')], segments }));
  };
  const page = await (await launch({ signedIn: true, seed })).page();
  await showRoute(page, 'meetings/people');
  await page.getByRole('listitem').filter({ hasText: 'Omar' }).getByRole('button', { name: 'Open' }).click();
  await page.getByText(`“${words}”`).click();
  const line = page.getByRole('listitem').filter({ hasText: words });
  await expect(line).toHaveAttribute('aria-current', 'true');
  await expect(line).not.toHaveAttribute('aria-current', 'true');
  await expect(line).toBeInViewport({ timeout: 1 });
});

test('a task waits until the user has said who its owner is elsewhere', async ({ launch }) => {
  const seed = () => {
    savePerson({ ...newPerson(['Dana Lee'], null, 'mtg_1'), id: 'dana' });
    const participants = [participant('Dana Lee', { personId: 'dana' })];
    saveWrap(wrapOf({ participants, tasks: checkHandles([taskOf({ destination: 'linear' })]) }));
  };
  const page = await (await launch({ signedIn: true, seed })).page();
  await showRoute(page, 'meetings');
  await page.getByRole('listitem').filter({ hasText: 'Weekly' }).getByRole('button').first().click();
  await page.getByRole('tab', { name: 'Tasks (1)' }).click();
  const assign = page.getByRole('button', { name: 'Assign', exact: true });
  await expect(assign).toBeDisabled();
  const who = page.getByRole('textbox', { name: 'Pick who Dana Lee is in Linear' });
  await who.fill('dana');
  await who.press('Enter');
  await expect(assign).toBeEnabled();
  await expect(who).toBeHidden();

  await showRoute(page, 'meetings/people');
  await page.getByRole('listitem').filter({ hasText: 'Dana' }).getByRole('button', { name: 'Open' }).click();
  await expect(page.getByRole('textbox', { name: 'Linear' })).toHaveValue('dana');
});
