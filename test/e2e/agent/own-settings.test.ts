// The agent at work on Dorvane itself: its settings, its lists and its pages, each change with its undo.
import { execFileSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import {
  answersTo,
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  steps,
  toldToModel,
} from '../../support/agent/replies.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { runTask } from '../../support/e2e/run-task.ts';
import { HOTKEY, Speaker } from '../../support/e2e/speaker.ts';
import { expect, test as base } from '../../support/e2e/test.ts';

const SIGNED_IN = {
  signedIn: true,
  settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, transcription: 'cloud' },
} as const;

const PRESSED = '[dictation] hotkey — starting';

const test = base.extend<{
  /** A request whose run makes these calls. */
  ask: (page: Page, words: string, ...calls: [tool: string, args: UnknownRecord][]) => Promise<void>;
}>({
  async ask({ provider }, use) {
    answerSideCalls(provider);
    await use(async (page, words, ...calls) => {
      provider.chat.next(steps(...calls), done());
      await runTask(page, words);
    });
  },
});

const change = (setting: string, value: string): [string, UnknownRecord] => [
  'dorvane.settings',
  { action: 'set', setting, value },
];
const UNDO: [string, UnknownRecord] = ['dorvane.settings', { action: 'undo' }];

test('the open page and the keys follow a changed setting, and undo puts each back', async ({
  launch,
  desktop,
  provider,
  ask,
}) => {
  const app = await launch(SIGNED_IN);
  const speaker = await Speaker.at(app, desktop);
  const page = await app.page();
  const stored = () => page.evaluate('dorvane.settings.get()');
  const before = await stored();

  await showRoute(page, 'settings/text');
  await ask(page, 'Make dictation cleaner', change('dictation.cleanup', 'deep'));
  await expect(page.getByRole('button', { name: 'Deep' })).toHaveAttribute('aria-pressed', 'true');

  await showRoute(page, 'settings/keys');
  await ask(page, 'Dictate with control alt J', change('keys.pushToTalk', 'ctrl alt j'));
  const pushToTalk = page.getByRole('group', { name: 'Push-to-talk', exact: true });
  await expect(pushToTalk.locator('kbd').last()).toHaveText('J');
  await desktop.xdotool('key', HOTKEY, 'key', 'ctrl+alt+j');
  await speaker.speakFor(1);
  expect(app.output.split(PRESSED)).toHaveLength(2);
  await speaker.bar.getByRole('button', { name: 'Discard' }).dispatchEvent('click');
  await speaker.finished();

  await ask(page, 'Switch the app to Arabic', change('app.language', 'arabic'));
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');

  for (const words of ['undo', 'undo that', 'revert it']) await ask(page, words, UNDO);
  expect(answersTo(provider, /dorvane\.settings/).filter((answer) => answer.includes('Undone'))).toHaveLength(
    3,
  );
  expect(await stored()).toEqual(before);
  await expect(pushToTalk.locator('kbd').last()).toHaveText('Space');

  await ask(page, 'Export all my data', ['dorvane.settings', { action: 'export' }]);
  const downloads = path.join(desktop.home, 'Downloads');
  const [file = ''] = readdirSync(downloads).filter((name) => name.endsWith('.zip'));
  expect(execFileSync('unzip', ['-t', path.join(downloads, file)]).toString()).toContain('No errors');

  await ask(page, 'Open the people page in Dorvane', ['dorvane.open', { page: 'people' }]);
  await expect(page.getByRole('tab', { name: 'People', selected: true })).toBeVisible();

  await ask(page, 'Turn the beeps off', change('sounds.on', 'off'));
  await app.quit();
  const again = await (await launch()).page();
  expect(await again.evaluate('dorvane.settings.get()')).toMatchObject({ dictationSounds: false });
  provider.chat.next(done());
  await runTask(again, 'undo the last change');
  expect(toldToModel(provider)).not.toContain('Last Dorvane change');
});

test('a word, a snippet and a voice command work in the next dictation, until they are undone', async ({
  launch,
  desktop,
  provider,
  openEditor,
  ask,
}) => {
  const app = await launch(SIGNED_IN);
  const speaker = await Speaker.at(app, desktop);
  const page = await app.page();
  const editor = await openEditor();

  async function dictate(heard: string): Promise<void> {
    provider.speech.always(heard);
    await editor.focus();
    await speaker.dictate(2);
    await speaker.finished();
  }
  const LETTER = 'Please send the parcel for korvanta to my workshop address.';
  const add = (list: string, args: UnknownRecord): [string, UnknownRecord] => [
    'dorvane.lists',
    { list, action: 'add', ...args },
  ];

  await ask(
    page,
    'Teach yourself three things',
    add('dictionary', { term: 'KorVanta' }),
    add('snippets', { trigger: 'my workshop address', text: '7 Mill Lane' }),
    add('commands', {
      phrases: ['open the standup'],
      steps: [{ kind: 'url', target: 'https://standup.test/' }],
    }),
  );
  await dictate(LETTER);
  await expect.poll(() => editor.text()).toContain('for KorVanta to 7 Mill Lane');
  await dictate('Open the standup');
  const question = await app.page('dialog');
  await expect(question.getByText('https://standup.test/')).toBeVisible();
  expect(desktop.opened()).toEqual([]);
  await question.getByRole('button', { name: 'Run' }).click();
  await expect.poll(() => desktop.opened()).toEqual(['https://standup.test/']);

  await ask(page, 'undo all three', UNDO, UNDO, UNDO);
  await editor.page.locator('textarea').clear();
  await dictate(LETTER);
  await expect.poll(() => editor.text()).toContain('for korvanta to my workshop address');
  await dictate('Open the standup');
  await expect.poll(() => editor.text()).toContain('pen the standup');
  expect(desktop.opened()).toHaveLength(1);
});
