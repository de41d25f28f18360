// "Hey Dorvane" said into the microphone of a desktop with real sound, and heard by the models that ship.
import { readFileSync } from 'node:fs';
import { pcmToWav } from '../../../src/shared/audio/wav.ts';
import type { WakeStatus } from '../../../src/shared/wake/wake.ts';
import {
  answerSideCalls,
  ask,
  SCRIPTED_RUN_SETTINGS,
  toldToModel,
  turnCalls,
} from '../../support/agent/replies.ts';
import { pairScriptedHelper } from '../../support/e2e/browser-bridge.ts';
import { Loudspeakers } from '../../support/e2e/loudspeakers.ts';
import { until } from '../../support/e2e/processes.ts';
import { showRoute } from '../../support/e2e/routes.ts';
import { scriptCard } from '../../support/e2e/scripted-card.ts';
import { decode, joined, RATE, silence } from '../../support/e2e/sound.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { expectStep } from '../../support/e2e/welcome.ts';
import type { SpeechCall } from '../../support/local-api/scripted-provider.ts';

const REQUEST = 'tell Sara that I am running late';

const recorded = (name: string) =>
  decode(readFileSync(new URL(`../../support/speech/wake/${name}.flac`, import.meta.url)));
/** A request is longer than the 3.2 s that are checked. */
const isPhraseCheck = ({ audio }: SpeechCall) =>
  audio.toString('latin1', 0, 4) === 'RIFF' && audio.length < 3.3 * 2 * RATE;

test('hears its name, but not talk or its own voice, until it is switched off', async ({
  launch,
  desktop,
  provider,
}) => {
  test.slow();
  const sound = await Loudspeakers.start(desktop);
  answerSideCalls(provider);
  provider.speech.always(REQUEST);
  provider.speech.when(isPhraseCheck, 'I was driving home');
  provider.chat.always(ask('Which Sara?'));
  const app = await launch({
    signedIn: true,
    realSound: true,
    settings: {
      ...SCRIPTED_RUN_SETTINGS,
      transcription: 'cloud',
      agentVoice: false,
      onboarding: { done: false, slide: 'hotkeys' },
    },
  });
  await pairScriptedHelper(app);
  const page = await app.page();
  const wakes = async () => (await page.evaluate<WakeStatus>('dorvane.wake.status()')).fires;
  const microphonesInUse = async () =>
    (await desktop.run('pactl', 'list', 'short', 'source-outputs')).split('protocol-native').length - 1;
  const phraseAndRequest = recorded('phrase-then-request');
  const phrase = joined([phraseAndRequest.slice(0, 5 * RATE), silence(1)]);

  await test.step('the welcome counts a wake once it was checked, in both languages', async () => {
    await expect(page.getByText('Dorvane is listening')).toBeVisible();
    await until('the microphone to open', microphonesInUse);
    await sound.play(phrase, 'voice');
    await expect.poll(() => app.output).toContain('not the wake word — 4 other word(s)');
    await expect.poll(() => desktop.isShown('notch')).toBe(false);
    await page.getByRole('button', { name: 'App language: English' }).click();
    await page.getByRole('menuitemradio', { name: 'العربية' }).click();
    await expect(page.getByText('جرّب الاسم وحده الآن، فهو يستمع.')).toBeVisible();
    provider.speech.when(isPhraseCheck, 'Hey, door vane.');
    await sound.play(phrase, 'voice');
    await expect(page.getByText('سمعك بوضوح.')).toBeVisible();
    await expectStep(page, 'say-it');
    await expect.poll(() => desktop.isShown('notch')).toBe(false);
    expect(turnCalls(provider)).toEqual([]);
    await page.evaluate(`dorvane.settings.set({ uiLanguage: 'en', onboarding: { done: true } })`);
    await page.reload();
  });

  await test.step('talk opens nothing, and a request after the phrase reaches a run', async () => {
    await sound.play(recorded('talk-without-phrase'), 'voice');
    expect(await wakes()).toBe(2);
    await sound.play(phrase, 'voice');
    // A busy machine may take longer to open the microphone than a speaker waits.
    await expect.poll(() => desktop.isShown('notch')).toBe(true);
    await sound.play(phraseAndRequest.slice(5 * RATE), 'voice');
    const card = await app.page('notch');
    await expect(card.getByRole('heading')).toHaveText('Which Sara?');
    expect(toldToModel(provider)).toContain(REQUEST);
    await card.evaluate('dorvane.agent.dismiss()');
  });

  await test.step('in a room, another voice from the loudspeakers wakes it, and its own does not', async () => {
    await desktop.run('pactl', 'load-module', 'module-loopback', 'source=speakers.monitor', 'sink=voice');
    await sound.play(phrase, 'speakers');
    await expect.poll(wakes).toBe(4);
    const card = await app.page('notch');
    await scriptCard(card);
    await card.evaluate(`pushAudio('${Buffer.from(pcmToWav(phrase, RATE)).toString('base64')}')`);
    await page.waitForTimeout((1000 * phrase.length) / RATE + 2000);
    expect(await wakes()).toBe(4);
  });

  await test.step('switched off, it closes the microphone', async () => {
    await showRoute(page, 'settings/keys');
    expect(await microphonesInUse()).toBe(1);
    await page.getByRole('switch', { name: '“Hey Dorvane”' }).click();
    await until('the microphone to close', async () => (await microphonesInUse()) === 0);
  });
});
