// One thing that the user knows, on its way through the program: said in a note, a dictation and a meeting, found by Ask,
// written into a Word file by the agent, sent to the phone, and brought back by a reminder.
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import type { AskReply } from '../../../src/shared/ask/records.ts';
import type { Reminder } from '../../../src/shared/notes/reminder.ts';
import { answerSideCalls, done, SCRIPTED_RUN_SETTINGS, step } from '../../support/agent/replies.ts';
import { startMicrophoneAlone } from '../../support/e2e/loudspeakers.ts';
import { recordTalk } from '../../support/e2e/meeting.ts';
import { linkPhone, test } from '../../support/e2e/phone.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { spoken } from '../../support/e2e/sound.ts';
import { HOTKEY, Speaker } from '../../support/e2e/speaker.ts';
import { expect } from '../../support/e2e/test.ts';
import type { ChatCall } from '../../support/local-api/scripted-provider.ts';
import { playWrapModel, turnsIn } from '../../support/meetings/wrap-model.ts';
import { asLibreOfficeReads } from '../../support/processes/libre-office.ts';

const NOTE_KEY = 'ctrl+alt+n';
const NOTE = 'The launch party is in the old harbour. Remind me to call the caterer tomorrow at 9.';
const DICTATED = 'the launch needs velvet curtains';
const DATE = 'the launch moves to the ninth of March';
const TALK = `${'we talked about the plan for the new school '.repeat(8)}and ${DATE}`;
const QUESTION = 'When and where is the launch?';

const isAskCall = ({ system }: ChatCall) =>
  system.startsWith('You are Dorvane, a voice assistant that remembers');

/** Answers from what it is shown, and cites it. */
function answerFrom({ user }: ChatCall) {
  const cited = (words: string) => {
    const passage = user.split('\n\n').find((each) => each.toLowerCase().includes(words.toLowerCase()));
    return /\[\S+\]/.exec(passage ?? '')?.[0] ?? '';
  };
  const [when, where, how] = [DATE, 'old harbour', DICTATED].map(cited);
  const answer = `It is on 9 March ${when}, in the old harbour ${where}, with velvet curtains ${how}.`;
  return { json: { answer, found: true } };
}

test('a note, a dictation and a meeting become an answer, a Word file on the phone, and a reminder', async ({
  desktop,
  launch,
  openEditor,
  outside,
  provider,
  telegram,
}) => {
  test.slow();
  await startMicrophoneAlone(desktop, spoken('good morning everybody. we have to talk about the launch'));
  // The models that tell voices apart are not to be had.
  outside.answer('huggingface.co', (_, response) => void response.writeHead(404).end());
  answerSideCalls(provider);
  playWrapModel(provider, {
    extract: (call) => ({
      tasks: [{ turn: turnsIn(call)[0]?.turn, title: 'Print the invitations', owner: 'me', quote: DATE }],
    }),
  });
  provider.chat.when(isAskCall, answerFrom);
  const app = await launch({
    signedIn: true,
    realSound: true,
    env: telegram.environment,
    settings: {
      ...SETTLED_IN,
      ...SCRIPTED_RUN_SETTINGS,
      transcription: 'cloud',
      correctionMode: 'instant',
      telegramVoice: false,
    },
  });
  const speaker = await Speaker.at(app, desktop);
  const page = await app.page();
  await linkPhone(telegram, app);

  await showRoute(page, 'notes');
  provider.speech.always(NOTE);
  await desktop.xdotool('key', NOTE_KEY);
  // Long enough for that many words to be believed.
  await speaker.speakFor(5);
  await desktop.xdotool('key', NOTE_KEY);
  // The test's recogniser hears the same in every piece of a recording, so there may be two of each.
  await expect(page.getByRole('heading', { name: 'The launch party' }).first()).toBeVisible();
  const comingUp = page.getByRole('listitem').filter({ has: page.getByRole('button', { name: 'Done' }) });
  await expect(comingUp.first()).toContainText('call the caterer');
  await speaker.finished();

  const editor = await openEditor();
  await editor.focus();
  provider.speech.always(DICTATED);
  await desktop.xdotool('key', HOTKEY);
  await speaker.speakFor(3);
  await desktop.xdotool('key', HOTKEY);
  await expect.poll(() => editor.text()).toMatch(/velvet curtains/);
  await speaker.finished();
  await editor.close();

  provider.speech.always(TALK);
  await recordTalk(app, page, provider);
  await speaker.bar.getByRole('button', { name: 'Open' }).click();
  await page.getByRole('tab', { name: 'Tasks (1)' }).click();
  await expect(page.getByText('Print the invitations')).toBeVisible();
  await speaker.finished();

  await showRoute(page, 'ask');
  const thread = page.getByRole('region', { name: 'Ask' });
  const box = thread.getByRole('textbox');
  const source = (label: RegExp) => thread.getByRole('button', { name: label });
  // The index takes a meeting up a few seconds after its end.
  const sources = () =>
    page
      .evaluate<AskReply>(`dorvane.meet.ask('${QUESTION}', [], '')`)
      .then(({ answer }) => answer?.citations.length);
  await expect.poll(sources, { timeout: 60_000 }).toBe(3);
  await box.fill(QUESTION);
  await page.keyboard.press('Enter');
  for (const words of ['The launch party is in the old harbour', 'The launch needs velvet curtains']) {
    await source(new RegExp(words.slice(0, 20))).click();
    await expect(page.getByRole('dialog')).toContainText(words);
    await page.keyboard.press('Escape');
  }
  await source(/ · 00:0\d$/).click();
  await expect(page.locator('li[aria-current]')).toContainText(DATE);

  await showRoute(page, 'ask');
  await page.getByRole('button', { name: QUESTION }).click();
  await expect(thread).toContainText('It is on 9 March');
  const file = path.join(desktop.home, 'Documents/launch.docx');
  provider.chat.next(
    ({ messages }) => {
      const answer = messages.map(({ text }) => /It is on 9 March.*curtains/.exec(text)?.[0]).find(Boolean);
      return step('office.word', { action: 'create', path: file, paragraphs: [{ text: answer }] });
    },
    step('telegram.me', { action: 'send', file, text: 'The launch' }),
    done('It is in launch.docx, and on your phone.'),
  );
  await box.fill('Save that as a Word file and send it to my phone');
  await page.keyboard.press('Enter');
  // It goes to nobody else, so nobody is asked.
  const { file: received } = await until('the file on the phone', () => telegram.heard(/^The launch$/));
  await expect(thread).toContainText(/Done · took.*It is in launch\.docx, and on your phone\./);

  await thread.getByRole('button', { name: 'Remind me' }).first().click();
  await thread.getByRole('textbox', { name: 'When?' }).fill('in 10 seconds');
  await page.keyboard.press('Enter');
  writeFileSync(path.join(desktop.home, 'received.docx'), received?.bytes ?? '');
  const read = asLibreOfficeReads(desktop.home, 'received.docx');
  expect(read).toMatch(/It is on 9 March.*, in the old harbour.*, with velvet curtains/);
  const rung = () =>
    page.evaluate<Reminder[]>('dorvane.reminders.list()').then((all) => all.filter(({ firedAt }) => firedAt));
  await expect.poll(rung).toMatchObject([{ text: expect.stringContaining('It is on 9 March') }]);
});
