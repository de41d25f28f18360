// Remakes the README's pictures in docs/images from the running program, with a scripted provider behind it.
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { expect } from '@playwright/test';
import { markAiReviewed } from '../src/main/core/store/data/markers.ts';
import { setSettings } from '../src/main/core/store/settings.ts';
import { platform } from '../src/platform/current.ts';
import type { Rect } from '../src/shared/geometry/rect.ts';
import type { UiLanguage } from '../src/shared/settings/settings.ts';
import { answerSideCalls, SCRIPTED_RUN_SETTINGS, step, steps } from '../test/support/agent/replies.ts';
import { pairScriptedHelper } from '../test/support/e2e/browser-bridge.ts';
import { Desktop, SCREEN } from '../test/support/e2e/desktop.ts';
import { type Editor, openEditor } from '../test/support/e2e/editor.ts';
import { Outside } from '../test/support/e2e/outside.ts';
import { SETTLED_IN, showRoute } from '../test/support/e2e/routes.ts';
import { RunningApp } from '../test/support/e2e/running-app.ts';
import { seed } from '../test/support/e2e/seed.ts';
import { spoken, writeWav } from '../test/support/e2e/sound.ts';
import { HOTKEY, Speaker } from '../test/support/e2e/speaker.ts';
import { seedProviders, seedSignIn } from '../test/support/local-api/data-folder.ts';
import { type ScriptedProvider, startScriptedProvider } from '../test/support/local-api/scripted-provider.ts';
import { MEETING, QUESTION, seedMonth } from '../test/support/month-of-use.ts';
import { celebrateEverything, seedLongUse, setGoalAsked } from '../test/support/progress.ts';

const FOLDER = path.resolve(import.meta.dirname, '../docs/images');
const PATIENCE = { timeout: 60_000 };
const DAYS_OF_USE = 12;
const SAID = 'Thanks Mona, the new numbers look right to me. Can we go through them on Thursday morning?';

const PLAIN_EDITOR = `textarea { box-sizing: border-box; padding: 32px; border: 0; outline: 0; resize: none;
  background: #eef0ea; font-family: sans-serif; line-height: 1.5 }`;

const TITLE_BAR_PX = 22;
const BELOW_TITLE_BAR: Rect = {
  x: 0,
  y: TITLE_BAR_PX,
  width: SCREEN.width,
  height: SCREEN.height - TITLE_BAR_PX,
};
const AROUND_THE_BAR: Rect = { x: 400, y: 590, width: 640, height: 310 };
const AROUND_THE_CARD: Rect = { x: 370, y: 10, width: 700, height: 339 };
const AROUND_THE_ANSWER: Rect = { x: 500, y: 96, width: 790, height: 400 };
const AROUND_THE_SUMMARY: Rect = { x: 172, y: 72, width: 735, height: 388 };

interface Stage {
  app: RunningApp;
  desktop: Desktop;
  provider: ScriptedProvider;
}

async function onStage(
  uiLanguage: UiLanguage,
  fillStores: (home: string) => Promise<void>,
  play: (stage: Stage) => Promise<void>,
): Promise<void> {
  const [desktop, outside, provider] = await Promise.all([
    Desktop.start(),
    Outside.start(),
    startScriptedProvider(),
  ]);
  let app: RunningApp | undefined;
  try {
    seedProviders(desktop.userData, provider);
    await seed(desktop, async () => {
      seedSignIn(desktop.userData, platform().encryption);
      setSettings({
        ...SETTLED_IN,
        ...SCRIPTED_RUN_SETTINGS,
        uiLanguage,
        chunkedDictation: false,
        showBarAlways: false,
      });
      markAiReviewed();
      setGoalAsked(true);
      seedLongUse(DAYS_OF_USE);
      celebrateEverything();
      await fillStores(desktop.home);
    });
    app = new RunningApp(desktop, {
      env: { DORVANE_OUTSIDE_ORIGIN: outside.origin },
      microphone: writeWav(path.join(desktop.folder, 'microphone.wav'), spoken(SAID)),
      loopMicrophone: true,
    });
    // The pointer would light up whatever lies under it.
    await desktop.xdotool('mousemove', 0, 0);
    await play({ app, desktop, provider });
  } finally {
    await app?.quit();
    outside.stop();
    await Promise.all([provider.close(), desktop.stop()]);
  }
}

/** From the screen and not from a page, so that the floating windows are in it. */
async function photograph(desktop: Desktop, name: string, { x, y, width, height }: Rect): Promise<void> {
  const file = path.join(FOLDER, `${name}.webp`);
  const crop = ['-crop', `${width}x${height}+${x}+${y}`, '+repage'];
  await desktop.run('import', '-silent', '-pause', 2, '-window', 'root', ...crop, '-quality', 85, file);
  console.log(file);
}

async function editorAt(desktop: Desktop, { x, y, width, height }: Rect): Promise<Editor> {
  const editor = await openEditor(desktop);
  await desktop.run('wmctrl', '-ir', editor.windowId, '-e', `0,${x},${y},${width},${height}`);
  await editor.page.addStyleTag({ content: PLAIN_EDITOR });
  return editor;
}

async function home({ app, desktop }: Stage, name: string): Promise<void> {
  await Speaker.at(app, desktop);
  await showRoute(await app.page(), 'home');
  await photograph(desktop, name, BELOW_TITLE_BAR);
}

async function ask({ app, desktop }: Stage): Promise<void> {
  const page = await app.page();
  await showRoute(page, 'ask');
  await page.getByRole('button', { name: QUESTION }).first().click();
  await page.getByRole('button', { name: 'Save as a note' }).last().waitFor(PATIENCE);
  await photograph(desktop, 'ask', AROUND_THE_ANSWER);
}

async function meeting({ app, desktop }: Stage): Promise<void> {
  const page = await app.page();
  await page.evaluate(`dorvane.meet.open('${MEETING}')`);
  await showRoute(page, 'wrap');
  await page.getByRole('tab', { name: 'Summary' }).click();
  await photograph(desktop, 'meeting', AROUND_THE_SUMMARY);
}

async function dictation({ app, desktop, provider }: Stage): Promise<void> {
  provider.speech.always(SAID);
  const speaker = await Speaker.at(app, desktop);
  const editor = await editorAt(desktop, AROUND_THE_BAR);
  await speaker.dictate(6);
  await expect.poll(() => editor.text(), PATIENCE).toContain('Thursday');
  await speaker.finished();
  await desktop.xdotool('key', HOTKEY);
  await speaker.speakFor(1);
  await photograph(desktop, 'dictation', AROUND_THE_BAR);
  await speaker.bar.getByRole('button', { name: 'Discard' }).dispatchEvent('click');
  await editor.close();
}

async function agent({ app, desktop, provider }: Stage): Promise<void> {
  const helper = await pairScriptedHelper(app);
  helper.on('tabs.list', () => [{ tabId: 1, url: 'https://chat.example/', title: 'Chat', active: true }]);
  answerSideCalls(provider);
  provider.chat.next(
    step('tabs.list', {}, { say: 'Finding the chat with Sara' }),
    steps(
      [
        'page.type',
        { target: 'Message', text: "Running ten minutes late, sorry. Start without me and I'll catch up." },
      ],
      ['page.click', { text: 'Send' }],
    ),
  );
  const page = await app.page();
  await showRoute(page, 'agent');
  await page.getByPlaceholder('Give the agent a task…').fill('Tell Sara that I am running ten minutes late');
  await page.keyboard.press('Enter');
  await (await app.page('notch')).getByRole('textbox', { name: 'Message' }).waitFor(PATIENCE);
  const backdrop = await editorAt(desktop, { x: 0, y: 0, ...SCREEN });
  await backdrop.page.locator('textarea').blur();
  await photograph(desktop, 'agent', AROUND_THE_CARD);
  await backdrop.close();
}

const nothingMore = async () => {};

mkdirSync(FOLDER, { recursive: true });
await onStage('en', seedMonth, async (stage) => {
  await home(stage, 'home');
  await ask(stage);
  await meeting(stage);
});
await onStage('en', nothingMore, async (stage) => {
  await dictation(stage);
  await agent(stage);
});
await onStage('ar', seedMonth, (stage) => home(stage, 'home-arabic'));
