// A provider that fails in every way that it can: the user reads what is wrong in a sentence, finds what they said, nothing
// goes out twice, and what can go on does so by itself.
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import type { AgentDesk } from '../../../src/shared/agent/run.ts';
import type { AskSendReply } from '../../../src/shared/ask/actions.ts';
import type { Wrap } from '../../../src/shared/meetings/wrap.ts';
import { ALL_APPROVALS, type JobView } from '../../../src/shared/jobs/views.ts';
import { fillPlaceholders } from '../../../src/shared/language/said.ts';
import {
  answerSideCalls,
  done,
  isAnswerCall,
  isTurnCall,
  SCRIPTED_RUN_SETTINGS,
  step,
} from '../../support/agent/replies.ts';
import { startMicrophoneAlone } from '../../support/e2e/loudspeakers.ts';
import { LONG_ENOUGH } from '../../support/e2e/meeting.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { joined, silence, spoken, writeWav } from '../../support/e2e/sound.ts';
import { Speaker } from '../../support/e2e/speaker.ts';
import { expect, test } from '../../support/e2e/test.ts';
import type { ChatCall } from '../../support/local-api/scripted-provider.ts';
import type { ScriptedReply } from '../../support/local-api/scripted-reply.ts';
import { playWrapModel } from '../../support/meetings/wrap-model.ts';
import { answerPlans } from '../../support/video/planned-answers.ts';

const isJobPlanCall = ({ system }: ChatCall) => system.startsWith('You plan a long job');
const WRITTEN = 'We should buy three new computers for the office.';

interface Weather {
  name: string;
  reply: ScriptedReply;
  uiLanguage?: 'ar';
  /** What the bar says of the dictation, and the agent of its run. */
  bar: RegExp;
  run: RegExp;
  /** What everything else says, such as an answer, a job or a meeting. */
  why: RegExp;
}

const WAITS = /waiting for it to come back/;
const WEATHER: readonly [Weather, ...Weather[]] = [
  {
    name: 'no credit',
    reply: { status: 402, text: 'Please top up.' },
    bar: /^Your recording is saved\. .*no credit left: “Please top up\.”/,
    run: /no credit left: “Please top up\.”/,
    why: /no credit left: “Please top up\.”/,
  },
  {
    name: 'web page',
    reply: { body: '<html>Sign in to the hotel</html>', headers: { 'content-type': 'text/html' } },
    bar: /^Your recording is saved\. A web page answered instead/,
    run: WAITS,
    why: /A web page answered instead/,
  },
  {
    name: 'gone',
    reply: { ending: 'cut' },
    uiLanguage: 'ar',
    bar: /^تسجيلك محفوظ\. تعذّر الوصول إلى المزوّد/,
    run: WAITS,
    why: /could not be reached/,
  },
  {
    name: 'silent',
    reply: { ending: 'stall' },
    bar: /^Your recording is saved\. The speech provider at \S+ does not answer/,
    run: WAITS,
    why: /does not answer/,
  },
];

const WAITING = WEATHER.filter(({ run }) => run === WAITS);

async function wordsOfRun(page: Page, task: string): Promise<string> {
  const { runs } = await page.evaluate<AgentDesk>('dorvane.agent.desk()');
  return runs
    .flatMap((run) => (run.task === task ? [fillPlaceholders(run.status), run.result] : []))
    .join(' ');
}

/** A finished run's card goes after some seconds, so all are watched at once. */
async function seeAll(page: Page, tasks: string[], words: RegExp): Promise<void> {
  await Promise.all(
    tasks.map((task) => expect.poll(() => wordsOfRun(page, task), { timeout: 200_000 }).toMatch(words)),
  );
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
  for (const { name } of WAITING)
    await expect
      .poll(() => wordsOfRun(speaker.bar, `what is two and two, with ${name}?`), { timeout: 200_000 })
      .toMatch(/That makes four/);
});

test('jobs, videos and questions wait for the provider, and nothing is sent twice', async ({
  launch,
  provider,
  desktop,
}) => {
  test.setTimeout(900_000);
  answerSideCalls(provider);
  answerPlans(provider);
  provider.chat.when(isJobPlanCall, { json: { milestones: [{ title: 'Tell Sam' }] } });
  provider.chat.when(isAnswerCall, { json: { answer: 'In the harbour.', found: true } });
  let isBad = true;
  const outbox = (name: string) => path.join(desktop.home, `${name.replace(' ', '-')}.txt`);
  for (const { name, reply } of WEATHER) {
    const isAbout = (thing: string) => (call: ChatCall) =>
      call.messages.some(({ text }) => text.includes(`${thing} of ${name}`));
    provider.chat.when((call) => isBad && (isAbout('picture')(call) || isAbout('place')(call)), reply);
    const film = [step('video.make', { topic: `the picture of ${name}` }), done('It is being saved.')];
    provider.chat.when(
      (call) => !isBad && isTurnCall(call) && isAbout('picture')(call),
      () => film.shift() ?? done(),
    );
    const command = `node -e "fs.appendFileSync('${path.basename(outbox(name))}', 'x')"`;
    const args = { command, cwd: desktop.home };
    const send = step('shell.run', args, { confirm: { title: 'Tell Sam the figures' } });
    // After the outage it wants to send once more.
    const sends = [send, send];
    provider.chat.when(
      (call) => isTurnCall(call) && isAbout('figures')(call),
      () => (isBad && sends.length < 2 ? reply : (sends.shift() ?? done('Sam has them.'))),
    );
  }
  const page = await (
    await launch({ signedIn: true, settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS } })
  ).page();
  const jobs = () => page.evaluate<JobView[]>('dorvane.jobs.list()');

  const asked = WEATHER.map(({ name }) =>
    page.evaluate<AskSendReply>(
      `dorvane.meet.askInChat(null, 'Where is the place of ${name}?', '${name}', false)`,
    ),
  );
  const filmOf = (name: string) => `make a video about the picture of ${name}: 1. Rain. 2. Sun.`;
  for (const { name } of WEATHER) await page.evaluate(`void dorvane.agent.start('${filmOf(name)}')`);
  expect((await Promise.all(asked)).map(({ message }) => fillPlaceholders(message))).toEqual(
    WEATHER.map(({ why }) => expect.stringMatching(why)),
  );
  for (const { name, run } of WEATHER)
    await expect.poll(() => wordsOfRun(page, filmOf(name)), { timeout: 120_000 }).toMatch(run);

  for (const { name } of WEATHER)
    await page.evaluate(`void dorvane.jobs.create('Get Sam the figures of ${name}')`);
  await expect(async () => {
    for (const { id, questions } of await jobs())
      if (questions.length > 0)
        await page.evaluate(`dorvane.jobs.answer('${id}', '${ALL_APPROVALS}', 'yes')`);
    expect(WEATHER.filter(({ name }) => !existsSync(outbox(name)))).toEqual([]);
  }).toPass();
  const lines = async () => (await jobs()).map(({ statusLine }) => fillPlaceholders(statusLine)).join('\n');
  await expect.poll(lines, { timeout: 60_000 }).toMatch(/Waiting on the language model.*no credit left/);

  isBad = false;
  await seeAll(
    page,
    WAITING.map(({ name }) => filmOf(name)),
    /It is being saved/,
  );
  // A job that met the outage twice waits for five minutes.
  await expect
    .poll(async () => (await jobs()).map(({ status }) => status), { timeout: 400_000 })
    .toEqual(WEATHER.map(() => 'proved'));
  expect(WEATHER.map(({ name }) => readFileSync(outbox(name), 'utf8'))).toEqual(WEATHER.map(() => 'x'));
});

for (const { name, reply, why } of WEATHER)
  test(`a meeting says what it lacks, and is written up by itself: ${name}`, async ({
    desktop,
    launch,
    outside,
    provider,
  }) => {
    test.setTimeout(900_000);
    await startMicrophoneAlone(desktop, spoken('good morning everybody. we have to talk about the money'));
    outside.answer('huggingface.co', (_, response) => void response.writeHead(404).end());
    playWrapModel(provider);
    let isBad = true;
    provider.chat.when(() => isBad, reply);
    provider.speech.always(() => (isBad ? reply : `${WRITTEN} `.repeat(20).trim()));
    const app = await launch({ signedIn: true, realSound: true });
    const page = await app.page();
    const bar = await app.page('pill');

    // A busy computer may at first record silence, which is not kept.
    await expect(async () => {
      await page.evaluate('dorvane.meet.start()');
      await expect(bar.getByText(LONG_ENOUGH)).toBeVisible({ timeout: 90_000 });
      await bar.getByRole('button', { name: 'Finish and write it up' }).click();
      await expect(bar.getByText('Nothing could be transcribed yet')).toBeVisible({ timeout: 60_000 });
    }).toPass({ timeout: 400_000 });
    await bar.getByRole('button', { name: 'Open' }).click();
    await expect(page.getByText(why)).toBeVisible();
    await page.evaluate("dorvane.settings.set({ uiLanguage: 'ar' })");
    await expect(page.getByText('يكمله Dorvane من تلقاء نفسه')).toBeVisible();
    await expect(page.getByText(why)).toBeHidden();

    isBad = false;
    const written = async () => {
      const { unread, unheardMs, segments, summary } = await page.evaluate<Wrap>('dorvane.meet.wrap()');
      return [unread, unheardMs, segments[0]?.text.startsWith(WRITTEN), summary?.markdown.slice(0, 11)];
    };
    // Where the first try still met the outage, the next comes after five minutes.
    await expect.poll(written, { timeout: 400_000 }).toEqual([undefined, undefined, true, '## Overview']);
  });
