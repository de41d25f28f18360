import { describe, expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { defaultSettingsFor } from '../../../../shared/settings/defaults.ts';
import { describeDefaultsOn, migrateEverythingOn } from './defaults-on.ts';
import { migrateSettings } from './migrate.ts';

useFakeHost({ os: 'win32' });

test.for<[version: number, stored: UnknownRecord, expected: UnknownRecord]>([
  [4, { hotkey: 'q', handsFreeHotkey: 'Control+Space' }, { hotkey: 'ctrl+space', handsFreeHotkey: '' }],
  [6, { hotkey: 'ctrl+alt+space' }, { agentHotkey: '' }],
  [6, { hotkey: 'f9', commandHotkey: 'alt+ctrl+space' }, { commandHotkey: 'ctrl+shift+space' }],
  [
    13,
    { hotkey: 'f9', fixHotkey: 'ctrl+alt+y' },
    { fixHotkey: 'ctrl+alt+y', followUpHotkey: '', agentKeyMode: 'hold' },
  ],
  [14, { language: { primary: 'ar', secondary: 'ar' } }, { language: { languages: ['ar'], mode: 'pinned' } }],
  [14, { language: {} }, { language: { languages: ['en'], mode: 'auto' } }],
  [
    15,
    { meet: { enabled: false, autoStart: true } },
    { meet: { autoDetect: 'off', neverFor: [], language: 'auto' } },
  ],
  [
    15,
    { meet: { autoStart: true }, agentVoiceSpeed: 'fast' },
    { meet: { autoDetect: 'on' }, agentVoiceSpeed: 1 },
  ],
  [17, { transcription: 'local', correctionMode: 'deep' }, { transcription: 'auto', correctionMode: 'deep' }],
  [18, { onboarding: { done: false }, uiLanguage: 'fr' }, { onboarding: { done: false }, uiLanguage: 'en' }],
  [19, { agentNotify: false, uiLanguage: 'ar' }, { agentNotify: true, uiLanguage: 'ar' }],
  [20, { correctionMode: 'fast', showAgentAlways: true }, { correctionMode: 'fast', showAgentAlways: false }],
  [21, { agentCodingTool: 'auto' }, { agentCodingTool: 'none', agentShowTerminal: false }],
  [
    22,
    { ctrlHoldToTalk: { holdMs: 900 }, agentShowTerminal: true },
    { ctrlHoldToTalk: { holdMs: 900 }, agentShowTerminal: true },
  ],
])('from version %i: %j', ([settingsVersion, stored, expected]) => {
  const record = { ...stored, settingsVersion };
  const before = structuredClone(record);
  expect(migrateSettings(record).settings).toMatchObject({ ...expected, settingsVersion: 23 });
  expect(record).toEqual(before);
});

test('the record of a newer release is left alone', () => {
  expect(migrateSettings({ settingsVersion: 24 })).toEqual({
    settings: { settingsVersion: 24 },
    changed: false,
  });
});

describe('the defaults-on pass', () => {
  function pass(record: UnknownRecord, { journal = '', log = '', os = 'win32' } = {}): string {
    return describeDefaultsOn(migrateEverythingOn(record, defaultSettingsFor(os), { journal, log }, os));
  }

  test('turns on only what shipped off, once', () => {
    const record = { longPressKey: { enabled: false, key: 'j' }, wakeWord: false, clipboardRestore: true };
    const byHand = '(it shipped on, so it was switched off by hand)';
    expect(pass(record)).toBe(
      `[store] everything on (0.9): turned on longPressKey.enabled; left off wakeWord ${byHand}, clipboardRestore (off means on) ${byHand}`,
    );
    expect(record).toMatchObject({
      longPressKey: { enabled: true, key: 'j', holdMs: 600 },
      wakeWord: false,
      defaultsOn: '0.9',
    });
    expect(pass({ backgroundWorker: false, defaultsOn: '' })).toMatch(/nothing$/);
    expect(pass({ agentHotkeyAlt: '' }, { os: 'linux' })).toMatch(/nothing$/);
  });

  test("respects the journal's last successful change", () => {
    const line = (to: boolean, ok = true) =>
      `${JSON.stringify({ setting: 'startup.background', to, ok })}\r\n`;
    const run = (journal: string) => pass({ backgroundWorker: false }, { journal });
    expect(run(`${line(false)}not json\n${line(true, false)}`)).toContain(
      'backgroundWorker (turned off on request',
    );
    expect(run(line(false) + line(true))).toMatch(/turned on backgroundWorker$/);
  });

  test('gives back a chord that the store had cleared, unless it is taken', () => {
    const log =
      '[store] a repair: agentHotkeyAlt "f9" -> "(unassigned)" — why\n[store] cleared commandHotkey "f9" (why)';
    const record = { agentHotkeyAlt: '', commandHotkey: '', quilletHotkey: '', readHotkey: 'alt+ctrl+x' };
    expect(pass(record, { log })).toContain("left off quilletHotkey (its keys are now readHotkey's)");
    expect(record).toMatchObject({
      agentHotkeyAlt: 'capslock',
      commandHotkey: 'ctrl+shift+space',
      quilletHotkey: '',
    });
  });
});
