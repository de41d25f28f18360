// Talking to the agent in the built program: real keys, a WAV file for a microphone, and a scripted model.
import type { Page } from '@playwright/test';
import type { SettingsPatch } from '../../../src/shared/settings/settings.ts';
import {
  answerSideCalls,
  ask,
  done,
  SCRIPTED_RUN_SETTINGS,
  steps,
  toldToModel,
} from '../../support/agent/replies.ts';
import { pairScriptedHelper } from '../../support/e2e/browser-bridge.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import type { RunningApp } from '../../support/e2e/running-app.ts';
import { scriptBridge } from '../../support/e2e/scripted-bridge.ts';
import { decode, joined, RATE, silence, spoken, voicedSeconds, writeWav } from '../../support/e2e/sound.ts';
import { expect, test as base, type LaunchOptions } from '../../support/e2e/test.ts';

const REQUEST = 'tell Sara in this chat that I am running late';
const AGENT_KEY = 'ctrl+alt+space';
/** What follows tells how to send it. */
const SPEAKING = 'Listening — ';
const SETTINGS: SettingsPatch = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, transcription: 'cloud' };

/** The line shows only while the voice lasts, which a poll can miss. Call it before the microphone opens. */
async function watchForSpeech(card: Page): Promise<() => Promise<unknown>> {
  await card.evaluate(`{
    window.heardSpeech = false;
    const look = () => (heardSpeech ||= document.body.textContent.includes(${JSON.stringify(SPEAKING)}));
    new MutationObserver(look).observe(document.body, { childList: true, characterData: true, subtree: true });
  }`);
  return () => until('the card to hear speech', () => card.evaluate('heardSpeech'));
}

const test = base.extend<{ start: (options?: LaunchOptions) => ReturnType<typeof startOn> }>({
  async start({ launch, provider }, use) {
    answerSideCalls(provider);
    await use((options) => startOn(launch, options));
  },
});

async function startOn(launch: (options: LaunchOptions) => Promise<RunningApp>, options?: LaunchOptions) {
  const sound = joined([silence(1), spoken(REQUEST), silence(3)]);
  const microphone = writeWav(test.info().outputPath('microphone.wav'), sound);
  const app = await launch({ signedIn: true, settings: SETTINGS, microphone, ...options });
  const card = await app.page('notch');
  await card.locator('.receipt-bar').waitFor();
  return { app, card, helper: await pairScriptedHelper(app), status: card.getByRole('status') };
}

test('a spoken request asks, shows its message, sends the edited draft, and is refused by Escape', async ({
  start,
  provider,
  desktop,
  openEditor,
}) => {
  test.slow();
  const { card, helper } = await start();
  helper.on('tabs.list', () => [{ tabId: 1, url: 'https://chat.example/', title: 'Chat', active: true }]);
  for (const name of ['page.type', 'page.click']) helper.on(name, () => ({ ok: true }));
  const sending = (text: string) =>
    steps(['page.type', { target: 'Message', text }], ['page.click', { text: 'Send' }]);
  provider.speech.always(REQUEST);
  provider.chat.next(
    ask('Which Sara?', ['Sara Haddad', 'Sara Nour']),
    sending('Running late'),
    sending('See you'),
  );
  provider.chat.always(done('I told her.'));
  const editor = await openEditor();
  await editor.focus();
  const editorWindow = await desktop.focusedWindow();
  expect(await desktop.isShown('notch')).toBe(false);

  const speechHeard = await watchForSpeech(card);
  await desktop.xdotool('keydown', AGENT_KEY);
  await speechHeard();
  expect(await desktop.isShown('notch')).toBe(true);
  await desktop.xdotool('sleep', 1, 'keyup', AGENT_KEY);
  await expect(card.getByRole('heading')).toHaveText('Which Sara?');
  expect(voicedSeconds(decode(provider.speech.calls[0]!.audio))).toBeGreaterThan(0.3);
  expect(toldToModel(provider)).toContain(REQUEST);
  expect(toldToModel(provider)).toContain('when the key was pressed.');

  await desktop.xdotool('type', 'yes');
  await expect.poll(editor.text).toBe('yes');
  const answer = card.getByRole('textbox', { name: 'Type your answer' });
  await desktop.xdotool('key', AGENT_KEY);
  await expect(async () => {
    await answer.clear();
    await desktop.xdotool('type', 'Haddad');
    await expect(answer).toHaveValue('Haddad', { timeout: 2000 });
  }).toPass();
  await desktop.xdotool('key', 'Return');

  const draft = card.getByRole('textbox', { name: 'Message' });
  await expect(draft).toHaveValue('Running late');
  expect(toldToModel(provider)).toContain('The answer is: Haddad');
  await draft.fill('Ten minutes late, sorry');
  await card.getByRole('button', { name: 'Send' }).click();

  await expect(draft).toHaveValue('See you');
  await expect.poll(() => desktop.focusedWindow()).toBe(editorWindow);
  await desktop.xdotool('type', ' y');
  await expect.poll(editor.text).toBe('yes y');
  await desktop.xdotool('key', AGENT_KEY);
  await expect(async () => {
    await desktop.xdotool('key', 'Escape');
    await expect(draft).toHaveCount(0, { timeout: 2000 });
  }).toPass();
  await expect.poll(() => desktop.focusedWindow()).toBe(editorWindow);
  await card.getByRole('button', { name: 'Dismiss' }).click();
  expect(helper.sent('page.type').map(({ text }) => text)).toEqual(['Ten minutes late, sorry']);
  expect(toldToModel(provider)).toMatch(/declined|refused|said no/i);
  await expect.poll(() => desktop.isShown('notch')).toBe(false);
});

test('a task that waits for the browser leaves the keyboard and the view to the program in front', async ({
  launch,
  provider,
  desktop,
  openEditor,
}) => {
  provider.speech.always(REQUEST);
  const microphone = writeWav(
    test.info().outputPath('microphone.wav'),
    joined([silence(1), spoken(REQUEST)]),
  );
  const app = await launch({
    signedIn: true,
    settings: { ...SETTINGS, agentOffWithoutHelper: true },
    microphone,
  });
  await app.hearsKeys();
  const [page, card] = [await app.page(), await app.page('notch')];
  const editor = await openEditor();
  const speechHeard = await watchForSpeech(card);
  await desktop.xdotool('keydown', AGENT_KEY);
  await speechHeard();
  await desktop.xdotool('sleep', 1, 'keyup', AGENT_KEY);
  const connect = card.getByRole('button', { name: 'Connect your browser' });
  await expect(connect).toBeVisible();
  await desktop.xdotool('type', 'still writing');
  await expect.poll(editor.text).toBe('still writing');
  expect(page.url()).not.toContain('integrations');

  await connect.click();
  await expect.poll(editor.hasFocus).toBe(false);
  await expect(page).toHaveURL(/#\/integrations/);
});

test('hands-free listening ends after its silence, or with its microphone, also when the recorder will not stop', async ({
  start,
  provider,
}) => {
  const { app, card, status } = await start();
  provider.speech.always('what is two and two');
  provider.chat.always(done('That makes four, as it has done for quite some time.'));
  async function listenUntilAnswered(meanwhile = async () => {}): Promise<void> {
    const speechHeard = await watchForSpeech(card);
    await card.evaluate('dorvane.agent.listen()');
    await speechHeard();
    await meanwhile();
    await expect(status).toContainText('That makes four');
    await card.evaluate('dorvane.agent.dismiss()');
  }

  await listenUntilAnswered();
  const clip = decode(provider.speech.calls[0]!.audio);
  const lastSound = clip.findLastIndex((sample) => Math.abs(sample) > 0.05);
  expect((clip.length - lastSound) / RATE).toBeGreaterThan(1);
  const page = await app.page();
  await showRoute(page, 'agent');
  await page.getByText('what is two and two').first().click();
  const lengthAndPlace = () =>
    page
      .getByLabel('Your voice note')
      .evaluate((audio: HTMLAudioElement) => [audio.duration, audio.currentTime]);
  await expect.poll(lengthAndPlace).toEqual([expect.closeTo(clip.length / RATE, 0), 0]);

  await scriptBridge(
    card,
    `const { start } = MediaRecorder.prototype;
    MediaRecorder.prototype.start = function (sliceMs) { window.microphone = this.stream; start.call(this, sliceMs); };
    MediaRecorder.prototype.stop = () => { throw new Error('stuck'); };`,
  );
  await card.locator('.receipt-bar').waitFor();
  for (const [error, text] of [
    [`new Error('taken')`, 'The microphone is not available'],
    [`new DOMException('', 'NotAllowedError')`, 'Dorvane is not allowed to use the microphone'],
  ]) {
    await card.evaluate(`navigator.mediaDevices.getUserMedia = async () => { throw ${error}; }`);
    await card.evaluate('dorvane.agent.listen()');
    await expect(status).toHaveText(text!);
  }
  await card.evaluate('delete navigator.mediaDevices.getUserMedia');
  await listenUntilAnswered(async () => {
    await card.evaluate(`void microphone.getTracks()[0].dispatchEvent(new Event('ended'))`);
    await expect(status).toHaveText('The microphone was disconnected');
  });
  expect(await card.evaluate('microphone.active')).toBe(false);
});

test('live voice listens on through a silence, says what did not work, and closes the microphone when it is switched off', async ({
  start,
  provider,
}, info) => {
  const sound = joined([silence(11), spoken('open the old lantern'), silence(4)]);
  const { card, status } = await start({ microphone: writeWav(info.outputPath('late.wav'), sound) });
  provider.speech.always('open the old lantern');
  await card.evaluate('dorvane.realtime.set(true)');
  await expect(status).toHaveText('Live: say what to do');
  await until('the sentence', () => provider.speech.calls.length > 0);
  await expect(status).toHaveText("That didn't work — nothing could be opened.");
  await expect(status).toHaveText('Listening');
  await card.evaluate('dorvane.realtime.set(false)');
  await expect(status).not.toContainText('Listening');
});
