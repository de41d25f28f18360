// Videos from the user's words to the file that the card plays, in the built program. Pictures of the card are left
// in screenshots/card.
import type { Page } from '@playwright/test';
import { copyFileSync, readdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { AgentDesk, AgentRun } from '../../../src/shared/agent/run.ts';
import type { SettingsPatch } from '../../../src/shared/settings/settings.ts';
import {
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
  turnCalls,
} from '../../support/agent/replies.ts';
import { pairScriptedHelper } from '../../support/e2e/browser-bridge.ts';
import { processesUsing, until } from '../../support/e2e/processes.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import type { RunningApp } from '../../support/e2e/running-app.ts';
import { expect, type LaunchOptions, test } from '../../support/e2e/test.ts';
import type { ScriptedProvider } from '../../support/local-api/scripted-provider.ts';
import { decodeFrames, probe } from '../../support/video/ffmpeg.ts';
import { answerPlans, isPatchCall, shortStoryboard } from '../../support/video/planned-answers.ts';

const SAVING = /^(?:Making your video|إنشاء الفيديو): Volcanoes/;
const PATIENCE = 60_000;
/** Above and below the card together, but for a part of a pixel. */
const CARD_MARGINS_PX = 23;
/** For a run that saves a video. */
const SAVING_MS = 150_000;

type Launch = (options?: LaunchOptions) => Promise<RunningApp>;

async function start(launch: Launch, provider: ScriptedProvider, settings: SettingsPatch = {}) {
  answerSideCalls(provider);
  answerPlans(provider);
  const app = await launch({
    signedIn: true,
    settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, showAgentAlways: true, ...settings },
  });
  const page = await app.page();
  return { app, page, card: await app.page('notch') };
}

const ask = (page: Page, words: string) => page.evaluate(`dorvane.agent.start(${JSON.stringify(words)})`);

async function runOnDesk(page: Page, matches: (run: AgentRun) => unknown): Promise<AgentRun> {
  const look = async () => {
    const { runs } = await page.evaluate<AgentDesk>('dorvane.agent.desk()');
    return runs.find(matches);
  };
  return until('the run', look, SAVING_MS);
}

const isSaving = ({ task, phase }: AgentRun) => SAVING.test(task) && phase === 'acting';
const isSaved = (version: number) => (run: AgentRun) =>
  SAVING.test(run.task) && run.video?.fileVersion === version;

/** Opens the card, and brings the newest video to its front. */
async function showVideo(card: Page): Promise<void> {
  const chevron = card.getByRole('button', { name: /Show the details|إظهار التفاصيل/ });
  const behind = card.getByRole('button', { name: SAVING }).first();
  const shown = behind.or(card.getByRole('progressbar')).or(card.locator('video')).first();
  // The card may only just be opening or closing.
  await expect(async () => {
    if (await chevron.isVisible()) await chevron.dispatchEvent('click');
    await expect(shown).toBeVisible({ timeout: 2000 });
  }).toPass();
  if (await behind.isVisible()) await behind.dispatchEvent('click');
}

/** A picture that is taken while the window grows would leave its page at the height that it had then. */
async function picture(card: Page, name: string): Promise<void> {
  const shell = card.locator('.receipt-shell');
  const roomLeft = async () =>
    Number(await card.evaluate('innerHeight')) - ((await shell.boundingBox())?.height ?? Infinity);
  await expect.poll(roomLeft).toBeGreaterThanOrEqual(CARD_MARGINS_PX);
  await card.screenshot({
    path: `screenshots/card/${name}.png`,
    omitBackground: true,
    animations: 'disabled',
  });
}

/** The share of pixels that are plainly green, where a video has most of them. Not every scene shows its accent. */
function greenShare(file: string): number {
  const { frames } = decodeFrames(file);
  return Math.max(...frames.filter((_, at) => at % 10 === 0).map(greenIn));
}

function greenIn(pixels: Buffer): number {
  let green = 0;
  for (let at = 0; at < pixels.length; at += 3) {
    const [red = 0, level = 0, blue = 0] = pixels.subarray(at, at + 3);
    if (level > red + 40 && level > blue + 40) green++;
  }
  return green / (pixels.length / 3);
}

test('a table becomes a video that the card plays, and "make it green" follows while it is saved', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  const { page, card } = await start(launch, provider);
  const table = path.join(desktop.home, 'sales.csv');
  writeFileSync(table, 'Region,Sold\nCairo,120\nGiza,80\nLuxor,45\n');
  provider.chat.next(
    step('video.make', { source: table, wait: true }),
    done('Your video is saved.'),
    step('video.edit', { change: 'make it green', wait: true }),
    done('It is green now.'),
  );
  await ask(page, `make a video of ${table} and tell me where it is`);
  await runOnDesk(page, isSaving);
  await showVideo(card);
  await expect(card.getByRole('progressbar')).toBeVisible();
  await picture(card, 'video-progress.en');
  const green = ask(page, 'make it green');

  const folder = path.join(desktop.home, 'Videos/Dorvane');
  const saved = path.join(folder, 'Volcanoes.mp4');
  const first = path.join(desktop.home, 'first.mp4');
  await runOnDesk(page, isSaved(1));
  copyFileSync(saved, first);
  await runOnDesk(page, isSaved(2));
  await green;
  expect(readdirSync(folder)).toEqual(['Volcanoes.mp4']);
  expect(probe(first).video).toMatchObject({ codec: 'h264', width: 360, height: 640 });
  expect(greenShare(saved)).toBeGreaterThan(greenShare(first) + 0.002);

  await showVideo(card);
  const player = card.locator('video').first();
  await expect.poll(() => player.evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0);
  await picture(card, 'video.en');
  await card.getByRole('button', { name: 'Copy', exact: true }).first().dispatchEvent('click');
  await expect(card.getByText('Copied. Paste it into a chat or an email.')).toBeVisible();
  expect(await desktop.clipboardText()).toBe(saved);
  await card.getByRole('button', { name: 'Open', exact: true }).first().dispatchEvent('click');
  await card.getByRole('button', { name: 'Show in folder' }).first().dispatchEvent('click');
  await expect.poll(() => desktop.opened()).toEqual(expect.arrayContaining([saved, folder]));
});

test('a plain request asks no model but the planner, and a video outlives a stop and a kill', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  const { app, page, card } = await start(launch, provider, { uiLanguage: 'ar' });
  answerPlans(provider, {
    ...shortStoryboard(),
    meta: { title: 'Volcanoes', format: '640x360', target_sec: 5 },
  });
  const helper = await pairScriptedHelper(app);
  const text = `AI Mode\n${'Volcanoes erupt when gas pushes molten rock up. '.repeat(6)}\nAI responses may include mistakes`;
  helper.on('tabs.open', () => ({ tabId: 7 }));
  helper.on('page.read', () => ({ url: 'https://www.google.com/search?udm=50', text }));
  helper.on('page.links', () => ({
    links: [{ href: 'https://volcano.test/', text: 'All about volcanoes' }],
  }));

  await ask(page, 'make a video about volcanoes');
  await runOnDesk(page, isSaving);
  expect(turnCalls(provider)).toEqual([]);
  await showVideo(card);
  await expect(card.getByRole('progressbar')).toBeVisible();
  await picture(card, 'video-progress.ar');
  const [id = ''] = readdirSync(path.join(app.userData, 'videos'));
  expect(readdirSync(path.join(app.userData, 'videos', id))).toContain('research.json');

  await card.getByRole('button', { name: 'إيقاف الفيديو' }).click();
  await runOnDesk(page, ({ task, phase }) => SAVING.test(task) && phase === 'done');
  const folder = path.join(desktop.home, 'Videos/Dorvane');
  await expect.poll(() => readdirSync(folder)).toEqual([]);
  // The browser of the hidden pages goes with the last of them.
  await expect.poll(() => processesUsing(path.join(app.userData, 'chromium-studio'))).toEqual([]);

  provider.chat.next(step('video.export', { wait: false }), done('Saving it.'));
  await ask(page, 'save the video again');
  await runOnDesk(page, isSaving);
  await expect.poll(() => readdirSync(folder)).toEqual(['Volcanoes.mp4.part']);
  await app.quit('SIGKILL');
  const again = await start(launch, provider, { uiLanguage: 'ar' });
  await expect.poll(() => readdirSync(folder)).toEqual([]);
  provider.chat.when(isPatchCall, {
    json: { ops: [{ op: 'replace', path: '/scenes/0/slots/headline', value: 'Why do they erupt?' }] },
  });
  provider.chat.next(step('video.edit', { change: 'make the hook a question' }), done('Saving it.'));
  await ask(again.page, 'make the hook of the video a question');
  await runOnDesk(again.page, isSaved(1));
  expect(readdirSync(folder)).toEqual(['Volcanoes.mp4']);
  await showVideo(again.card);
  await expect(again.card.locator('video').first()).toBeVisible({ timeout: PATIENCE });
  await picture(again.card, 'video.ar');
});
