// The panes of the Settings page against the real main process.
import type { Locator, Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { SettingsPatch } from '../../../src/shared/settings/settings.ts';
import type { Desktop } from '../../support/e2e/desktop.ts';
import { showRoute } from '../../support/e2e/routes.ts';
import { scriptBridge } from '../../support/e2e/scripted-bridge.ts';
import { Speaker } from '../../support/e2e/speaker.ts';
import { expect, test } from '../../support/e2e/test.ts';

const AS_ON_WINDOWS = `const report = dorvane.platform.capabilities;
  dorvane.platform.capabilities = async () => ({ ...(await report()), os: 'win32', capabilities: [] });
  dorvane.platform.launchAtLogin = async () => 'on';`;

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true });
const group = (page: Page, name: string) => page.getByRole('group', { name, exact: true });

function storedIn(desktop: Desktop): unknown {
  return JSON.parse(readFileSync(path.join(desktop.userData, 'settings.json'), 'utf8'));
}

async function openPane(page: Page, slug: string): Promise<void> {
  await showRoute(page, `settings/${slug}`);
  for (const fold of await page.locator('[data-settings-fold][aria-expanded]').all()) await fold.click();
}

/** How a control is changed, and how to see that it shows the changed value. */
interface Control {
  change: (page: Page) => Promise<void>;
  check: (page: Page) => Promise<void>;
}

function turn(name: string, checked: boolean): Control {
  const find = (page: Page) => page.getByRole('switch', { name, exact: true });
  return {
    change: (page) => find(page).click(),
    check: (page) => expect(find(page), name).toBeChecked({ checked }),
  };
}

function pick(among: string, name: string): Control {
  const find = (page: Page) => group(page, among).getByRole('button', { name }).first();
  return {
    change: (page) => find(page).click(),
    check: (page) => expect(find(page), among).toHaveAttribute('aria-pressed', 'true'),
  };
}

function enter(name: string, value: string): Control {
  const find = (page: Page) => page.getByLabel(name, { exact: true });
  return {
    change: (page) =>
      find(page)
        .fill(value)
        .then(() => find(page).blur()),
    check: (page) => expect(find(page), name).toHaveValue(value),
  };
}

const PANES: Record<string, [Control, SettingsPatch][]> = {
  keys: [
    [turn('Talk to the agent', true), { agentHotkeyAlt: 'capslock' }],
    [turn('“Hey Dorvane”', true), { wakeWord: true }],
    [turn('Dictation language', false), { languageHotkey: '' }],
    [turn('Quillet', false), { quilletHotkey: '' }],
    [turn('Hold Ctrl to dictate', false), { ctrlHoldToTalk: { enabled: false, holdMs: 700 } }],
    [turn('Modifier shortcuts', true), { modifierShortcuts: true }],
    [turn('Agent', false), { agentHotkey: '' }],
    [pick('What the agent key does', 'Press to start'), { agentKeyMode: 'toggle' }],
    [turn('Command', false), { commandHotkey: '' }],
    [turn('Ask a follow-up', false), { followUpHotkey: '' }],
    [turn('Dorvane clipboard', false), { clipboardHotkey: '' }],
    [turn('Fix selection', false), { fixHotkey: '' }],
    [turn('Screen aware', false), { screenHotkey: '' }],
    [pick('How easily it wakes', 'Eager'), { wakeSensitivity: 'eager' }],
    [turn('Hold “C” to dictate', false), { longPressKey: { enabled: false, key: 'c' } }],
    [turn('Hold “X” to talk to the agent', false), { agentLongPressKey: { enabled: false, key: 'x' } }],
  ],
  'voice-and-languages': [
    [
      turn('Arabic dictation', true),
      { language: { primary: 'en', secondary: 'ar', autoDetectCodeSwitch: true } },
    ],
    [turn('English dictation', false), { language: { languages: ['ar'], mode: 'auto' } }],
    [turn('Detect the language instead', false), { language: { languages: ['ar'], mode: 'pinned' } }],
    [turn('Spoken translation', true), { language: { languages: ['ar'], translateMode: true } }],
    [enter('Auto-stop after silence', '1500'), { autoStopSilenceMs: 1500 }],
  ],
  agent: [
    [pick('Which desktop the agent uses', 'Its own desktop'), { agentDesktop: 'own' }],
    [turn('Notifications when a job finishes', false), { agentNotify: false }],
    [pick("The agent's mode", 'Ask'), { agentMode: 'ask' }],
    [turn("Use the screen only when I'm away", true), { agentScreenWhenAway: true }],
    [pick('Browser the agent opens links in', 'Edge'), { agentBrowser: 'msedge' }],
    [pick('Your email', 'Outlook'), { defaultMailApp: 'outlook' }],
    [pick('Your calendar', 'Outlook Calendar'), { defaultCalendarApp: 'outlook' }],
    [pick('Your chat app', 'WhatsApp'), { defaultChatApp: 'whatsapp' }],
    [
      pick('When it asks you first', 'Only ask for payments'),
      { agentSecurity: 'balanced', agentAskFirst: false },
    ],
    [pick('Plan selection', 'Choose automatically'), { agentPlanSelection: 'auto' }],
    [pick('What you mostly do', 'Developer'), { role: 'developer' }],
    [pick('How it talks to you', 'Brisk'), { agentManner: 'brisk' }],
    [pick('How much it writes', 'A sentence or two'), { agentLength: 'short' }],
    [pick('Keep written answers as files', 'Save a file too'), { agentReportFile: true }],
    [pick('How hard it thinks', 'Always'), { agentThinking: 'always' }],
    [turn('Keep jobs running in the background', false), { backgroundWorker: false }],
    [turn('Watch Windows notifications', true), { watchNotifications: true }],
    [enter('Calling account', 'Office line'), { realWorld: { callAccount: 'Office line' } }],
    [pick('Hiring accounts (escrow only)', 'guru.com'), { realWorld: { marketplaces: ['guru.com'] } }],
    [enter('Most per task ($)', '5'), { realWorld: { capPerTaskUsd: 5 } }],
    [enter('Most per month ($)', '0'), { realWorld: { capPerMonthUsd: 0 } }],
  ],
  appearance: [
    [turn('Show the bar at all times', false), { showBarAlways: false }],
    [turn('Show the agent card at all times', true), { showAgentAlways: true }],
    [enter('Bar size', '1.25'), { barScale: 1.25 }],
    [pick('Bar colour', 'Pine'), { barTheme: 'pine' }],
    [pick('While you are dictating', 'Follow the cursor'), { pillPlacement: 'follow-caret' }],
    [enter('Agent card size', '0.8'), { agentScale: 0.8 }],
  ],
  sounds: [
    [enter('Sound volume', '0.8'), { soundVolume: 0.8 }],
    [turn('Sounds', false), { dictationSounds: false }],
    [turn('Sound with reminders', false), { reminderSound: false }],
    [pick('How quiet', 'Pause and mute'), { dictationAudio: 'pause-and-mute' }],
  ],
  privacy: [
    [turn('Share anonymous improvement data', false), { shareImprovementData: false }],
    [turn('Keep my voice on this computer', true), { transcription: 'local' }],
  ],
};

/** Each of these hides a control of the table above. */
const HIDING: typeof PANES = {
  agent: [
    [turn('Use my screen without asking', true), { agentScreenPermission: 'always' }],
    [turn("Work in the background (don't take over my screen)", false), { agentBackground: false }],
  ],
  sounds: [[turn('Quieten the machine while talking', false), { muteMusicWhileDictating: false }]],
};

for (const [which, panes] of Object.entries({
  'each control': PANES,
  'a control that hides another': HIDING,
})) {
  test(`${which} is stored at once and survives a restart`, async ({ launch, desktop }) => {
    test.slow();
    async function visitAll(visit: (page: Page, control: Control, stored: SettingsPatch) => Promise<void>) {
      const app = await launch({ signedIn: true });
      const page = await app.page();
      await scriptBridge(page, AS_ON_WINDOWS);
      for (const [slug, rows] of Object.entries(panes)) {
        await openPane(page, slug);
        for (const [control, stored] of rows) await visit(page, control, stored);
      }
      await app.quit();
    }

    await visitAll(async (page, control, stored) => {
      await control.change(page);
      await expect.poll(() => storedIn(desktop)).toMatchObject(stored);
      await control.check(page);
    });
    await visitAll((page, control) => control.check(page));
  });
}

test('a captured shortcut works at once, and one that clashes is explained', async ({ launch, desktop }) => {
  const app = await launch({ signedIn: true, settings: { transcription: 'cloud' } });
  const speaker = await Speaker.at(app, desktop);
  const page = await app.page();
  await openPane(page, 'keys');
  const row = group(page, 'Push-to-talk');
  async function capture(start: Locator, keys: string): Promise<void> {
    await start.click();
    // Answered in turn, so the capture is waiting by then.
    await page.evaluate('dorvane.settings.get()');
    await desktop.xdotool('key', keys);
  }

  await capture(button(row, 'Change'), 'ctrl+alt+z');
  await expect(row.getByRole('alert')).toContainText('Fix selection');

  await capture(button(page, 'Test it'), 'ctrl+alt+space');
  await expect(page.getByText(/^Got it — .* reaches Dorvane\.$/)).toBeVisible();

  await capture(button(row, 'Change'), 'ctrl+alt+p');
  await expect(row.locator('kbd').last()).toHaveText('P');
  await desktop.xdotool('key', 'ctrl+alt+p');
  await speaker.speakFor(1);
});

test('what Linux lacks gives its reason, and the floating windows follow their controls', async ({
  launch,
  desktop,
}) => {
  const app = await launch({ signedIn: true, settings: { pillPlacement: 'follow-cursor' } });
  const page = await app.page();
  const lacking = [
    ['keys', 'let go to send. Switching capitals back off', null],
    [
      'sounds',
      'Pausing and controlling what is playing is not on Linux yet.',
      'Quieten the machine while talking',
    ],
    ['agent', "A desktop of the agent's own is not on Linux yet", 'Which desktop the agent uses'],
    ['agent', 'Choosing the browser links open in is not on Linux yet', 'Browser the agent opens links in'],
    ['agent', 'Waking a job when another app shows a notification', 'Watch Windows notifications'],
  ] as const;
  for (const [slug, reason, control] of lacking) {
    await openPane(page, 'help');
    await openPane(page, slug);
    await expect(page.getByText(reason)).toBeVisible();
    if (control) await expect(page.getByLabel(control)).toHaveCount(0);
  }

  await openPane(page, 'appearance');
  await button(group(page, 'Bar position'), 'Top left').click();
  await expect(page.getByText('Moved to the top left.')).toBeVisible();
  await expect.poll(() => storedIn(desktop)).toMatchObject({ pillPlacement: 'fixed' });
  await expect.poll(async () => (await desktop.windowBounds('pill'))?.y).toBeLessThan(100);

  await expect(page.getByText('as it is not installed.')).toBeVisible();

  await showRoute(page, 'meetings');
  const name = page.getByLabel('Your name in meetings');
  await name.pressSequentially('Nora Haddad');
  await name.press('Enter');
  await expect.poll(() => storedIn(desktop)).toMatchObject({ meet: { selfName: 'Nora Haddad' } });
});

test('an offline model shows its download, and it and the voice say how theirs failed', async ({
  launch,
  outside,
}) => {
  const cutOff = Promise.withResolvers<void>();
  const page = await (await launch({ signedIn: true })).page();
  outside.answer('huggingface.co/Xenova/whisper-base/', (_, response) => {
    void cutOff.promise.then(() => response.writeHead(404).end());
  });
  await openPane(page, 'voice-and-languages');
  const card = page.getByRole('listitem').filter({ hasText: /^Standard/ });
  await card.getByRole('switch').click();
  await expect(card).toContainText('Chosen');
  await card.getByRole('button', { name: /^Download/ }).dispatchEvent('click');
  await expect(card).toContainText('0 MB of 76 MB');
  cutOff.resolve();
  await expect(page.getByRole('alert')).toBeVisible();

  await page.getByRole('button', { name: 'Download now' }).click();
  await expect(page.getByRole('alert')).toHaveCount(2);
  await expect(page.getByRole('button', { name: 'Download now' })).toBeEnabled();
  await page.screenshot({ path: 'screenshots/voice-not-downloaded.png' });
});

test('the data is exported, and deleting the account signs out', async ({ launch }) => {
  const page = await (await launch({ signedIn: true })).page();
  await openPane(page, 'account');
  await button(page, 'Export').click();
  await expect(page.getByText('Exported everything into one file in Downloads')).toBeVisible();
  await button(page, 'Delete account').click();
  await button(page, 'Delete my account').click();
  await expect(page.getByRole('heading', { name: 'Sign in to start.' })).toBeVisible();
});

test('where a service stands behind the program, feedback is sent there and the helper comes from there', async ({
  launch,
}) => {
  const page = await (await launch({ signedIn: true })).page();
  await scriptBridge(
    page,
    `dorvane.account.localSetUp = async () => null;
    dorvane.feedback.send = () => new Promise(() => {});`,
  );
  await openPane(page, 'help');
  await expect(button(page, 'Send')).toBeDisabled();
  await page.getByRole('textbox').fill('A darker theme, please.');
  await button(page, 'Send').click();
  await expect(button(page, 'Sending…')).toBeDisabled();

  await openPane(page, 'agent');
  await expect(page.getByText('1. Download the helper')).toBeVisible();
  await expect(button(page, 'Show the folder')).toBeVisible();
});

test('a failed update says why, and a workspace owner invites', async ({ launch }) => {
  const page = await (await launch({ signedIn: true })).page();
  await scriptBridge(
    page,
    `const read = dorvane.update.page;
    const available = { version: '9.0.0-beta.2', size: 83886080, releasedAt: '2026-03-05T12:00:00Z' };
    dorvane.update.page = async () => ({ ...(await read()), available, lastCheckedAt: Date.now() - 90000 });
    dorvane.update.download = async () => ({ ok: false });
    const members = [{ email: 'nora@example.com', role: 'owner' }];
    const org = { name: 'Atlas', endsAt: '2027-03-05T12:00:00Z', role: 'owner' };
    dorvane.account.workspace = async () => ({ ok: true, view: { org, members } });
    dorvane.account.workspaceChange = async (_, email) => (members.push({ email }), { ok: true, message: 'Done.' });`,
  );
  await openPane(page, 'updates');
  await expect(
    page.getByText('9.0.0 Beta 2 is available — 80 MB, built 5 March. Last checked 2m ago.'),
  ).toBeVisible();
  await button(page, 'Download the new version').click();
  await expect(page.getByText('The download did not finish.')).toBeVisible();

  await openPane(page, 'account');
  await expect(page.getByText('Atlas · Until Mar 5, 2027')).toBeVisible();
  await page.getByRole('textbox').fill(' sam@example.com ');
  await button(page, 'Invite').click();
  await expect(page.getByText('sam@example.com — invited')).toBeVisible();
  await expect(page.getByRole('textbox')).toBeEmpty();
});
