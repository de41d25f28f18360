// The welcome in the built program, as a new user meets it.
import type { Page } from '@playwright/test';
import { mkdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { AgentDesk } from '../../../src/shared/agent/run.ts';
import type { LexiconState } from '../../../src/shared/data/lexicon.ts';
import { demoById } from '../../../src/shared/onboarding/demo-jobs.ts';
import type { Settings } from '../../../src/shared/settings/settings.ts';
import { answerSideCalls, done, step } from '../../support/agent/replies.ts';
import { pairScriptedHelper } from '../../support/e2e/browser-bridge.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { scriptBridge, takeOver } from '../../support/e2e/scripted-bridge.ts';
import { joined, silence, spoken, writeWav } from '../../support/e2e/sound.ts';
import { Speaker } from '../../support/e2e/speaker.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { eachWelcomeStep, expectStep } from '../../support/e2e/welcome.ts';

const SENTENCE = 'We should buy three new computers for the office.';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const settingsOf = (page: Page) => page.evaluate<Settings>('dorvane.settings.get()');

async function next(page: Page, arrivingAt: string): Promise<void> {
  const flow = page.locator('[data-step]');
  // A press just after a step has moved on by itself counts for that one, and is made again.
  await expect(async () => {
    if ((await flow.getAttribute('data-step')) !== arrivingAt)
      await page.getByRole('contentinfo').getByRole('button', { name: 'Next' }).click();
    await expect(flow).toHaveAttribute('data-step', arrivingAt, { timeout: 3000 });
  }).toPass();
}

/** Says yes to whatever the agent asks, as its card would. */
async function allowWaitingCards(page: Page): Promise<void> {
  for (const { confirm } of (await page.evaluate<AgentDesk>('dorvane.agent.desk()')).runs) {
    if (confirm) await page.evaluate(`dorvane.agent.confirm(${JSON.stringify(confirm.id)}, true)`);
  }
}

test('from an empty folder to a sentence in another program, with a quit on the way', async ({
  launch,
  desktop,
  provider,
  openEditor,
}, info) => {
  test.slow();
  const shoot = (page: Page, name: string) =>
    page.screenshot({ path: info.outputPath(`${name}.png`), animations: 'disabled' });
  const microphone = writeWav(
    info.outputPath('microphone.wav'),
    joined([silence(0.5), spoken(SENTENCE), silence(1)]),
  );
  const options = { microphone, env: { DORVANE_ADDRESS_OLLAMA: provider.url } };
  const first = await launch({ ...options, firstRun: true, providers: { language: false } });
  let page = await first.page();

  await test.step('languages, the letter and signing in', async () => {
    await expectStep(page, 'language');
    for (const key of ['ArrowDown', 'ArrowDown', 'Space', 'Enter']) await page.keyboard.press(key);
    const letter = page.getByRole('article');
    await letter.click();
    await expect(letter).toHaveAttribute('data-complete', 'true');
    await shoot(page, 'letter');
    expect((await settingsOf(page)).language).toMatchObject({ languages: ['en', 'es'], mode: 'auto' });
    await page.keyboard.press('Enter');

    await press(page, 'Sign in on this computer');
    await expectStep(page, 'privacy');
    await next(page, 'mode');
    await next(page, 'shortcuts');
    await next(page, 'dictation');
    await expect
      .poll(async () => (await settingsOf(page)).onboarding)
      .toEqual({ done: false, slide: 'dictation' });
  });

  await first.quit();
  const app = await launch(options);
  page = await app.page();

  const speaker = await Speaker.at(app, desktop);

  await test.step('a practice dictation, on the step where the user left', async () => {
    await expectStep(page, 'dictation');
    provider.speech.always(SENTENCE);
    // Whoever clicks beside the field has no other to speak into.
    await page.getByRole('heading', { level: 1 }).click();
    await speaker.dictate(4);
    await expect(page.getByText('Typed where your cursor was')).toBeVisible();
    await expect(page.getByRole('textbox')).toHaveValue(new RegExp(SENTENCE));
    await expect(page.getByText('The next step comes by itself')).toBeVisible();
    await shoot(page, 'dictated');
    await expectStep(page, 'job');
  });

  await test.step('a page that is asked for meanwhile, and back', async () => {
    await page.evaluate("location.hash = '#/notes'");
    await expect(page.locator('main[data-route="notes"]')).toBeVisible();
    await shoot(page, 'away');
    await press(page, 'Back to the welcome');
    await expectStep(page, 'job');
  });

  await test.step('a model that runs on this computer', async () => {
    await press(page, 'Set it up');
    await expect(page.getByLabel('Address')).toHaveValue('');
    // Its server may start later than the form.
    provider.models.push('small-model');
    await expect(page.getByText('Ollama answers on this computer.')).toBeVisible();
    provider.chat.next('ready');
    await press(page, 'Save and test');
    await expect(page.getByText('small-model answered in')).toBeVisible();
    await shoot(page, 'model');
    await press(page, 'Done');
  });

  await test.step('a first job', async () => {
    const note = path.join(desktop.home, 'Documents', 'dorvane-hello.txt');
    mkdirSync(path.dirname(note), { recursive: true });
    answerSideCalls(provider);
    const goal = { criteria: ['the note is saved as a file'] };
    provider.chat.next(
      step('files.write', { path: note, text: 'Dorvane works.' }, { goal }),
      done('Written.'),
    );
    await page.getByRole('button', { name: 'Write me a note' }).click();
    // It moves on by itself once the job is proved.
    await until('the proof', () =>
      allowWaitingCards(page).then(() => page.locator('[data-step="defaults"]').isVisible()),
    );
    expect(readFileSync(note, 'utf8')).toBe('Dorvane works.');
  });

  // No service can be connected, so none is offered.
  await test.step('the apps, the browser and the rest', async () => {
    await press(page, 'Outlook');
    await next(page, 'chrome');
    await expect(page.getByRole('button', { name: 'Next' })).toBeDisabled();
    await pairScriptedHelper(app);
    await expectStep(page, 'memory');
    // One answer of four is kept, and is enough for the step.
    await press(page, 'Teach it how you write — four quick questions');
    await page.getByRole('textbox').fill('Nothing much, slept and baked, you?');
    await page.getByRole('region').getByRole('button', { name: 'Next' }).click();
    await expect(page.getByText('Answers kept: 1 of 4.')).toBeVisible();
    await shoot(page, 'memory');
    await page.getByRole('textbox').fill('On my way, ten minutes.');
    await next(page, 'hotkeys');
    expect(await page.evaluate('dorvane.writingVoice.status().then(({ answered }) => answered.length)')).toBe(
      1,
    );
    await next(page, 'say-it');
    await page.getByRole('textbox').fill('hello dorvane');
    await expectStep(page, 'background');
    expect(app.output).not.toContain('[feedback] asking');
    await press(page, 'Download in the background');
    await expectStep(page, 'done');
    await expect(page.getByRole('listitem')).toHaveText(['More ways to call the agent']);
    // The test's computer has no way to the voice, and the last step owns up to it.
    await expect(page.getByRole('status').filter({ hasText: 'Not ready to work offline yet' })).toContainText(
      'not downloaded yet',
    );
    // The dots go by the same.
    await expect(page.locator('[data-look="skipped"]')).toHaveCount(2);
    await shoot(page, 'done');
    await page.keyboard.press('Enter');
  });

  await expect(page.locator('main[data-route="home"]')).toBeVisible();
  await expect
    .poll(() => settingsOf(page))
    .toMatchObject({ onboarding: { done: true }, defaultMailApp: 'outlook' });
  expect((await settingsOf(page)).agentOffWithoutHelper).toBeFalsy();

  const editor = await openEditor();
  await speaker.dictate(4);
  await expect.poll(() => editor.text()).toContain(SENTENCE);
});

test('running it again shows no letter and resets nothing', async ({ launch }) => {
  const chosen = { correctionMode: 'deep', defaultChatApp: 'teams', role: 'teacher' } as const;
  const app = await launch({
    signedIn: true,
    settings: { ...SETTLED_IN, ...chosen, agentOffWithoutHelper: true },
  });
  const page = await app.page();
  await showRoute(page, 'settings/help');
  await page.getByRole('link', { name: 'Start' }).click();
  await press(page, 'App language: English العربية');
  for (const key of ['ArrowDown', 'ArrowDown', 'Enter']) await page.keyboard.press(key);
  await press(page, 'متابعة');
  await expect(page.locator('[data-step="signin"], [data-step="privacy"]')).toHaveAttribute('dir', 'rtl');

  const before = await settingsOf(page);
  await eachWelcomeStep(page, async () => {});
  await press(page, 'إغلاق');
  await expect(page.locator('main[data-route="home"]')).toBeVisible();
  expect(await settingsOf(page)).toEqual(before);
  expect(before).toMatchObject({ ...chosen, onboarding: { done: true } });
});

test('the wake word counts only from the step on, and a misheard name is taught', async ({ launch }) => {
  const page = await (
    await launch({ signedIn: true, settings: { onboarding: { done: false, slide: 'hotkeys' } } })
  ).page();
  await scriptBridge(
    page,
    `${takeOver('onboarding.onLanded', 'land')}
    window.answered = 3;
    dorvane.wake.status = async () => ({ hears: true, answered });`,
  );
  await expect(page.getByText('Try just the name now')).toBeVisible();
  await page.evaluate('answered++');
  await expectStep(page, 'say-it');

  await expect(page.getByRole('textbox')).toBeFocused();
  await page.getByRole('textbox').fill('Dirty');
  await page.evaluate('land({ heard: "dirty", cleaned: "Dirty", delivered: true })');
  await expect(page.getByText('It heard “Dirty”. Say the name again')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Teach it' })).toHaveCount(0);
  // It is told for as long as it stands there.
  await page.getByRole('textbox').fill('Something else');
  await expect(page.getByText('“Dirty”')).toHaveCount(0);
  await page.evaluate('land({ heard: "this is dorvain", cleaned: "This is dorvain.", delivered: true })');
  await expect(page.getByText('It heard “dorvain”.')).toBeVisible();
  await press(page, 'Teach it');
  await expect(page.getByText('Learned.')).toBeVisible();
  const { entries } = await page.evaluate<LexiconState>('dorvane.lexicon.snapshot()');
  expect(entries.find(({ canonical }) => canonical === 'Dorvane')).toMatchObject({
    variants: expect.arrayContaining(['dorvain']),
    autoFix: true,
    locked: true,
  });

  // What was misheard still stands in the field, and the name lands right behind it.
  await page.getByRole('textbox').fill('dorvainDorvane');
  await page.evaluate('land({ heard: "Dorvane", cleaned: "Dorvane", delivered: true })');
  await expect(page.getByText('Spelled just right.')).toBeVisible();
});

test('the cursor is back in the practice field once a speech provider is set', async ({
  launch,
  provider,
}) => {
  const settings = { transcription: 'auto', onboarding: { done: false, slide: 'dictation' } } as const;
  const page = await (await launch({ signedIn: true, providers: { speech: false }, settings })).page();
  await press(page, 'Set it up');
  provider.speech.always(SENTENCE);
  await page.getByLabel('Address').fill(provider.url);
  await press(page, 'Save and test');
  await expect(page.getByText('answered in')).toBeVisible();
  await press(page, 'Done');
  await expect(page.getByRole('textbox')).toBeFocused();
});

test('a first job that was stopped cannot be pressed again, and says why', async ({ launch }) => {
  const page = await (
    await launch({ signedIn: true, settings: { onboarding: { done: false, slide: 'job' } } })
  ).page();
  await scriptBridge(
    page,
    `${takeOver('agent.onDesk', 'desk')}
    dorvane.agent.startDemo = async () => null;`,
  );
  const job = page.getByRole('button', { name: 'Write me a note' });
  await job.click();
  const stopped = {
    id: 'r1',
    task: demoById('note')?.task.en,
    phase: 'error',
    error: 'Cancelled.',
    steps: [],
  };
  await page.evaluate(`desk(${JSON.stringify({ runs: [stopped] })})`);
  await expect(page.getByText('You stopped this one.')).toBeVisible();
  await expect(job).toBeDisabled();
  await expect(job).toContainText('Already tried.');
  await press(page, 'Back');
  await next(page, 'job');
  await expect(job).toContainText('Already tried.');
});
