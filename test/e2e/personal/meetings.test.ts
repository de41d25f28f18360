// A call from its offer to its stored transcript, with real sound on both sides and a real recogniser.
import { readdirSync, readFileSync, symlinkSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import { saveWrap } from '../../../src/main/personal/meetings/store/meetings.ts';
import { captionWords } from '../../../src/main/personal/meetings/captions/fuse.ts';
import { orElse } from '../../../src/shared/basics/attempt.ts';
import { DAY_MS } from '../../../src/shared/basics/time.ts';
import { fillPlaceholders } from '../../../src/shared/language/said.ts';
import type { Meeting } from '../../../src/shared/meetings/records.ts';
import type { MeetView } from '../../../src/shared/meetings/view.ts';
import type { Wrap } from '../../../src/shared/meetings/wrap.ts';
import { Loudspeakers, startMicrophoneAlone } from '../../support/e2e/loudspeakers.ts';
import { LONG_ENOUGH } from '../../support/e2e/meeting.ts';
import { showRoute } from '../../support/e2e/routes.ts';
import { codecOf, spoken, writeWav } from '../../support/e2e/sound.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { lineAt, wrapOf } from '../../support/meetings/wraps.ts';
import { recognise } from '../../support/speech/sphinx.ts';

const models = process.env.DORVANE_TEST_MODELS ?? '';

/** Before and after a pause. */
const MINE = [
  'good morning everybody. we have to talk about the money for the new school building. the price of the windows went up again last week, and nobody told the people in the office about it. my brother wants to know who will pay for the garden',
  'thank you for that. i will send the letter to the bank on friday and ask them for another month. if they say no, then we must sell the old car and the two boats before the end of the summer',
] as const;
const THEIRS = [
  'hello. the water in the river was very high this winter. that is why the workers could not finish the road to the station before christmas, and the train was late every day. now the weather is better and they can start again',
  'please remember the doctor. he wants to see the children on monday morning at nine before they go home. their mother has to bring the paper from the hospital, and a list of everything that they eat',
] as const;

/** How much of the first text is in the second. Each word there counts once. */
function sharedShare(words: readonly string[], others: readonly string[]): number {
  const left = [...others];
  const shared = words.filter((word) => left.includes(word) && left.splice(left.indexOf(word), 1));
  return shared.length / words.length;
}

const view = (page: Page) => page.evaluate<MeetView>('dorvane.meet.view()');
const phase = async (page: Page) => (await view(page)).phase;

test('records both sides of a call that it noticed', async ({ desktop, launch, openEditor, provider }) => {
  test.slow();
  const sound = await Loudspeakers.start(desktop);
  provider.speech.always(async ({ audio }) => ({ text: await recognise(audio) }));
  const app = await launch({ signedIn: true, realSound: true });
  const bar = await app.page('pill');
  const call = await openEditor('Zoom Meeting');
  await bar.getByRole('button', { name: 'Take notes' }).click();
  for (const part of [0, 1] as const) {
    await expect.poll(() => phase(bar)).toBe('recording');
    await Promise.all([
      sound.play(spoken(MINE[part]), 'voice'),
      sound.play(spoken(THEIRS[part]), 'speakers'),
    ]);
    if (part === 1) break;
    await bar.getByRole('button', { name: 'Pause recording' }).click();
    await bar.getByRole('button', { name: 'Carry on recording' }).click();
  }
  await call.close();
  await expect.poll(() => phase(bar), { timeout: 90_000 }).toBe('ready');

  const wrap = await bar.evaluate<Wrap>('dorvane.meet.wrap()');
  const heard = (channel: string) => wrap.segments.filter((line) => line.channel === channel);
  for (const [channel, said, others] of [
    ['mic', MINE, THEIRS],
    ['system', THEIRS, MINE],
  ] as const) {
    const lines = heard(channel).map(({ text }) => captionWords(text));
    expect(lines).toHaveLength(2);
    for (const [part, words] of lines.entries()) {
      const shareOf = (text = '') => sharedShare(captionWords(text), words);
      const own = shareOf(said[part]);
      expect(own).toBeGreaterThan(0.5);
      expect(own).toBeGreaterThan(Math.max(shareOf(said[1 - part]), shareOf(others[part])));
    }
  }
  for (const { audio } of provider.speech.calls) expect(codecOf(audio)).toBe('opus');

  await app.quit();
  const sentences = wrap.segments.map(({ text }) => text.slice(0, 30));
  const files = readdirSync(desktop.userData, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => path.join(entry.parentPath, entry.name));
  // Chromium still removes some of its own.
  const holds = (file: string, words: string) => orElse(() => readFileSync(file).includes(words), false);
  expect(files.filter((file) => sentences.some((words) => holds(file, words)))).toEqual([]);
  const again = await (await launch({ realSound: true })).page();
  expect(await again.evaluate(`dorvane.meet.open('${wrap.meetingId}')`)).toEqual(wrap);
});

test('promises no text without a speech provider, and lets go of the meeting once it is opened', async ({
  launch,
}) => {
  const microphone = writeWav(test.info().outputPath('speech.wav'), spoken(MINE[0]));
  const app = await launch({
    signedIn: true,
    providers: { speech: false },
    microphone,
    loopMicrophone: true,
  });
  const [page, bar] = [await app.page(), await app.page('pill')];
  await showRoute(page, 'meetings');
  await expect(page.getByText('writes it down once a speech provider is set')).toBeVisible();
  await page.getByRole('button', { name: 'New note' }).click();
  await expect(bar.getByText(LONG_ENOUGH)).toBeVisible();
  await bar.getByRole('button', { name: 'Finish', exact: true }).click();
  const news = bar.getByText('Nothing could be transcribed yet');
  await expect(news).toBeVisible({ timeout: 60_000 });
  await expect(bar.getByText('What is said is kept')).toBeHidden();

  await page.getByText('not finished yet').click();
  await expect(page.getByText('finishes it by itself once a speech provider is set')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Finish it now' })).toBeHidden();
  await expect(news).toBeHidden();
  expect(await phase(bar)).toBe('idle');
});

test('loses no transcript to a crash, and says what is missing', async ({
  desktop,
  launch,
  outside,
  provider,
}) => {
  await startMicrophoneAlone(desktop, spoken(MINE[0]));
  const words = 'the plan for the new school is ready '.repeat(16).trim();
  provider.speech.always(words);
  // Telling voices apart waits for its models, and this hub never answers.
  outside.answer('huggingface.co', () => {});
  /** A busy computer may at first record silence, which is not kept. */
  async function recordUntil(isHeard: () => Promise<boolean>, bar: Page): Promise<void> {
    while (!(await isHeard())) {
      await bar.evaluate('dorvane.meet.start()');
      await expect(bar.getByText('only your side of the call')).toBeVisible({ timeout: 90_000 });
      await expect(bar.getByText(LONG_ENOUGH)).toBeVisible();
      await bar.evaluate('void dorvane.meet.stop()');
      await expect.poll(async () => (await isHeard()) || (await phase(bar)) === 'idle').toBe(true);
    }
  }
  const first = await launch({ signedIn: true, realSound: true });
  const page = await first.page('pill');
  await recordUntil(
    async () => fillPlaceholders((await view(page)).status) === 'Telling the voices apart',
    page,
  );
  await first.quit('SIGKILL');

  const again = await launch({ providers: { speech: false }, realSound: true });
  const bar = await again.page('pill');
  const meetings = () => bar.evaluate<Meeting[]>('dorvane.meet.meetings()');
  // It is listed a second after the start.
  await expect.poll(async () => (await meetings()).length).toBe(1);
  const [meeting] = await meetings();
  const wrap = await bar.evaluate<Wrap>(`dorvane.meet.open('${meeting?.id}')`);
  expect(wrap.segments.map(({ speaker, text }) => [speaker, text])).toEqual([['You', words]]);
  await recordUntil(() => bar.getByText('No speech provider is set').isVisible(), bar);
});

test('deletes meetings sooner only once the user has seen how many go', async ({ launch }) => {
  const startedAt = new Date(Date.now() - 5 * DAY_MS).toISOString();
  const app = await launch({
    signedIn: true,
    seed: () => saveWrap(wrapOf({ startedAt, segments: [lineAt(0, 900, 'The hall is ready')] })),
  });
  const page = await app.page();
  const stored = () => page.evaluate('dorvane.settings.get().then(({ meet }) => meet.retentionDays)');
  await showRoute(page, 'meetings');
  const days = page.getByLabel('Days', { exact: true });
  await days.fill('1');
  await days.press('Escape');
  await expect(days).toHaveValue('42');
  for (const [answer, holds] of [
    ['Cancel', 42],
    ['Delete them', 1],
  ] as const) {
    await days.fill('1');
    await page.getByLabel('Your name in meetings').click();
    await expect(page.getByText('Meetings that go at the next start: 1.')).toBeVisible();
    await expect(days).toHaveValue('42');
    expect(await stored()).toBe(42);
    await page.getByRole('button', { name: answer }).click();
    await expect(days).toHaveValue(String(holds));
    expect(await stored()).toBe(holds);
  }
});

test('learns the user’s voice from a sentence that they read, and forgets it', async ({
  desktop,
  launch,
}) => {
  test.skip(!models, 'needs DORVANE_TEST_MODELS');
  const sound = await Loudspeakers.start(desktop);
  const app = await launch({
    signedIn: true,
    realSound: true,
    seed: () => symlinkSync(path.resolve(models), path.join(desktop.userData, 'local-models')),
  });
  const page = await app.page();
  await showRoute(page, 'meetings');
  await page.getByRole('button', { name: 'Read a sentence aloud' }).click();
  const done = page.getByRole('button', { name: 'I have read it' });
  await done.waitFor();
  await sound.play(spoken(MINE[0]), 'voice');
  await done.click();
  await expect(page.getByText('Dorvane will know your voice in meetings')).toBeVisible({ timeout: 60_000 });

  await page.getByRole('button', { name: 'Forget my voice' }).click();
  await expect(page.getByRole('button', { name: 'Read a sentence aloud' })).toBeVisible();
});
