// A provider that fails in every way that it can, for a dictation and for the agent: the user reads what is wrong in a
// sentence, finds what they said, and what can go on does so by itself.
import type { Page } from '@playwright/test';
import type { AgentDesk } from '../../../src/shared/agent/run.ts';
import { answerSideCalls, done, SCRIPTED_RUN_SETTINGS } from '../../support/agent/replies.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { joined, silence, spoken, writeWav } from '../../support/e2e/sound.ts';
import { Speaker } from '../../support/e2e/speaker.ts';
import { expect, test } from '../../support/e2e/test.ts';
import type { ScriptedReply } from '../../support/local-api/scripted-reply.ts';

const WRITTEN = 'We should buy three new computers for the office.';

interface Weather {
  name: string;
  reply: ScriptedReply;
  uiLanguage?: 'ar';
  /** What the bar says of the dictation, and the agent of its run. */
  bar: RegExp;
  run: RegExp;
}

const WAITS = /waiting for it to come back/;
const WEATHER: readonly Weather[] = [
  {
    name: 'no credit',
    reply: { status: 402, text: 'Please top up.' },
    bar: /^Your recording is saved\. .*no credit left: “Please top up\.”/,
    run: /no credit left: “Please top up\.”/,
  },
  {
    name: 'web page',
    reply: { body: '<html>Sign in to the hotel</html>', headers: { 'content-type': 'text/html' } },
    bar: /^Your recording is saved\. A web page answered instead/,
    run: WAITS,
  },
  {
    name: 'gone',
    reply: { ending: 'cut' },
    uiLanguage: 'ar',
    bar: /^تسجيلك محفوظ\. تعذّر الوصول إلى المزوّد/,
    run: WAITS,
  },
  { name: 'silent', reply: { ending: 'stall' }, bar: /Your recording is saved/, run: /./ },
];

async function wordsOfRun(page: Page, task: string): Promise<string> {
  const { runs } = await page.evaluate<AgentDesk>('dorvane.agent.desk()');
  return runs.flatMap((run) => (run.task === task ? [run.status, run.result] : [])).join(' ');
}

test('whatever the provider does, the user reads why and loses nothing', async ({
  launch,
  desktop,
  provider,
}) => {
  test.setTimeout(900_000);
  answerSideCalls(provider);
  const said = joined([silence(0.5), spoken('we should buy three new computers'), silence(1)]);
  const app = await launch({
    signedIn: true,
    settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, transcription: 'cloud', chunkedDictation: false },
    microphone: writeWav(test.info().outputPath('microphone.wav'), said),
  });
  const speaker = await Speaker.at(app, desktop);

  for (const { name, reply, bar, run, uiLanguage = 'en' } of WEATHER) {
    await test.step(name, async () => {
      await speaker.bar.evaluate(`dorvane.settings.set({ uiLanguage: '${uiLanguage}' })`);
      provider.speech.always(reply);
      provider.chat.always(reply);
      // A busy computer may not open the microphone in time, and the key then starts over.
      await expect(async () => {
        await speaker.finished();
        await speaker.dictate(3);
      }).toPass({ timeout: 300_000 });
      await speaker.bar.evaluate(`void dorvane.agent.start('what is two and two, with ${name}?')`);
      await expect(speaker.bar.getByText(bar)).toBeVisible({ timeout: 120_000 });
      await speaker.bar.screenshot({ path: test.info().outputPath(`${name}.png`) });
      await expect
        .poll(() => wordsOfRun(speaker.bar, `what is two and two, with ${name}?`), { timeout: 60_000 })
        .toMatch(run);
      await speaker.finished();
    });
  }

  provider.speech.always(WRITTEN);
  provider.chat.always(done('That makes four.'));
  const tags = async () => (await speaker.history()).map(({ tag, correctedText }) => [tag, correctedText]);
  await expect.poll(tags, { timeout: 200_000 }).toEqual(WEATHER.map(() => ['recovered', WRITTEN]));
  for (const { name } of WEATHER.filter(({ run }) => run === WAITS))
    await expect
      .poll(() => wordsOfRun(speaker.bar, `what is two and two, with ${name}?`), { timeout: 200_000 })
      .toMatch(/That makes four/);
});
