import fs from 'node:fs';
import { describe, expect, test, vi } from 'vitest';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import {
  failingWith,
  fileJson,
  fileText,
  putFile,
  setAsideNames,
} from '../../../../test/support/data-folder.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { DEFAULT_CHORDS } from '../../../shared/hotkeys/fields.ts';
import { dataPath } from './data-folder.ts';
import { defaultSettings, getSettings, onSettingsSaved, setSettings } from './settings.ts';

const host = useFakeHost({ os: 'win32' });

/** An old file is one whose copy in memory is trusted. */
function age(): void {
  fs.utimesSync(dataPath('settings.json'), 1000, 1000);
}

describe('reading', () => {
  test('a first start writes the defaults and migrates nothing', () => {
    expect(getSettings()).toEqual(defaultSettings());
    expect(fileText('settings.json')).toBe(JSON.stringify(defaultSettings(), null, 2));
    expect(fs.readdirSync(dataPath())).toEqual(['settings.json', 'settings.json.bak']);
  });

  test("an unchanged file is not read again, and one caller's changes never reach the next", () => {
    setSettings({ mcpServers: [{ id: 'one', name: '', command: 'node', args: [], enabled: true }] });
    age();
    const mine = getSettings();
    const untouched = structuredClone(mine);
    mine.hotkey = 'f9';
    mine.meet.neverFor?.push('zoom');
    mine.mcpServers[0]?.args.push('--evil');
    const readFile = vi.spyOn(fs, 'readFileSync');
    expect(getSettings()).toEqual(untouched);
    expect(readFile).not.toHaveBeenCalled();
  });

  test('an outside edit is seen at once, even one of the same size', () => {
    getSettings();
    age();
    for (const typingWpm of [41, 42, 43, 44]) {
      getSettings();
      putFile('settings.json', JSON.stringify({ ...defaultSettings(), typingWpm }, null, 2));
      expect(getSettings().typingWpm).toBe(typingWpm);
    }
  });

  test('stored blocks replace the default ones, unknown keys survive, and a value of the wrong type gives way', () => {
    putFile('settings.json', {
      ...defaultSettings(),
      meet: { keepAudio: true },
      future: 1,
      language: null,
      mcpServers: 'x',
      hotkey: 7,
      readVoice: null,
      soundVolume: 'loud',
      barPosition: { x: null, y: 5 },
    });
    expect(getSettings().meet).toEqual({ keepAudio: true });
    setSettings({ wakeWord: false });
    expect(fileJson('settings.json')).toMatchObject({
      future: 1,
      language: { mode: 'auto' },
      mcpServers: [],
      hotkey: DEFAULT_CHORDS.hotkey,
      readVoice: 'af_heart',
      soundVolume: 0.5,
      barPosition: { x: 0, y: 5 },
    });
  });

  test('on Linux, chords that belong to the desktop are moved and saved', () => {
    putFile('settings.json', { ...defaultSettings(), songHotkey: 'Ctrl+Alt+L' });
    host().app.os = 'linux';
    const lines = consoleLines();
    getSettings();
    expect(fileJson('settings.json')).toMatchObject({
      songHotkey: 'ctrl+alt+shift+s',
      readHotkey: 'ctrl+alt+shift+k',
    });
    expect(lines).toContain(
      '[store] songHotkey "Ctrl+Alt+L" -> "ctrl+alt+shift+s" — on Linux Ctrl+Alt+L is Lock the screen',
    );
  });
});

describe('changing', () => {
  test('merged blocks keep their other keys, other blocks are replaced, and a slip of the hand later costs none of it', () => {
    const saved = vi.fn();
    const stop = onSettingsSaved(saved);
    const patch = { meet: { keepAudio: true }, agentLongPressKey: { enabled: false } };
    const settings = setSettings(patch);
    stop();
    expect(settings.meet).toEqual({ ...defaultSettings().meet, keepAudio: true });
    expect(settings.agentLongPressKey).toEqual({ enabled: false });
    expect(fileJson('settings.json')).toEqual(settings);
    const slip = () => putFile('settings.json', fileText('settings.json').replace(',', ''));
    slip();
    expect(getSettings()).toEqual(settings);
    putFile('settings.json', { ...settings, typingWpm: 41 });
    getSettings();
    slip();
    expect(getSettings().typingWpm).toBe(41);
    expect(saved).toHaveBeenCalledExactlyOnceWith(settings, patch);
  });

  test('a chord belongs to the shortcut that it was given to last', () => {
    expect(setSettings({ hotkey: 'ctrl+alt+n' })).toMatchObject({ hotkey: 'ctrl+alt+n', noteHotkey: '' });
    expect(setSettings({ fixHotkey: 'alt+ctrl+space' })).toMatchObject({ agentHotkey: '' });
    const swapped = { readHotkey: DEFAULT_CHORDS.songHotkey, songHotkey: DEFAULT_CHORDS.readHotkey };
    expect(setSettings(swapped)).toMatchObject({
      ...swapped,
      fixHotkey: 'alt+ctrl+space',
      hotkey: 'ctrl+alt+n',
    });
  });

  test('a shortcut that could never fire is refused', () => {
    const lines = consoleLines();
    expect(setSettings({ hotkey: 'a', liveHotkey: 'ctrl+space' })).toMatchObject({
      hotkey: 'ctrl+space',
      liveHotkey: '',
    });
    expect(lines).toContain(
      '[store] refused a shortcut that could never fire: liveHotkey "ctrl+space" -> "(unassigned)" — it was on the same keys as hotkey',
    );
  });

  test('a file that stays locked is written in place; any other failure is thrown', () => {
    getSettings();
    const lines = consoleLines();
    const rename = vi.spyOn(fs, 'renameSync').mockImplementation(failingWith('EBUSY'));
    setSettings({ typingWpm: 60 });
    expect(rename.mock.calls.filter(([, to]) => to === dataPath('settings.json'))).toHaveLength(5);
    expect(lines).toEqual(['[store] settings.json stayed locked (EBUSY); writing it in place instead']);

    rename.mockImplementation(failingWith('ENOSPC'));
    expect(() => setSettings({ typingWpm: 70 })).toThrow('ENOSPC');
    expect(getSettings().typingWpm).toBe(60);
  });

  test('a disk that becomes full half-way is left no part of the file', () => {
    getSettings();
    vi.spyOn(fs, 'fsyncSync').mockImplementationOnce(failingWith('ENOSPC'));
    expect(() => setSettings({ typingWpm: 70 })).toThrow('ENOSPC');
    expect(fs.readdirSync(dataPath())).toEqual(['settings.json', 'settings.json.bak']);
  });
});

describe('recovery', () => {
  test.for(['{"hotkey": "ctrl+sp', '', ' \n', 'null', '7', '[]'])(
    '%j is set aside and the backup used',
    (damaged) => {
      const good = { ...defaultSettings(), typingWpm: 77 };
      putFile('settings.json.bak', good);
      putFile('settings.json', damaged);
      expect(getSettings()).toEqual(good);
      expect([fileJson('settings.json'), fileJson('settings.json.bak')]).toEqual([good, good]);
      expect(setAsideNames('settings.json').map(fileText)).toEqual([damaged]);
    },
  );

  test('with both files damaged, the user has the default bindings and both are kept', () => {
    putFile('settings.json', 'first');
    putFile('settings.json.bak', 'second');
    expect(getSettings()).toMatchObject({
      ...DEFAULT_CHORDS,
      settingsVersion: 23,
      uiLanguage: 'en',
      onboarding: { done: true },
    });
    setSettings({ typingWpm: 50 });
    expect([...setAsideNames('settings.json'), ...setAsideNames('settings.json.bak')].map(fileText)).toEqual([
      'first',
      'second',
    ]);
  });

  test('a file that is gone comes back from its backup, or as it was when the program runs', () => {
    putFile('settings.json.bak', { ...defaultSettings(), typingWpm: 77 });
    expect(getSettings().typingWpm).toBe(77);
    setSettings({ typingWpm: 90 });
    getSettings();
    fs.rmSync(dataPath(), { recursive: true });
    expect(getSettings().typingWpm).toBe(90);
    expect(fileJson('settings.json')).toMatchObject({ typingWpm: 90 });
  });

  test('a file that is only locked is not rolled back to its backup', () => {
    setSettings({ typingWpm: 90 });
    vi.spyOn(fs, 'readFileSync').mockImplementationOnce(failingWith('EBUSY'));
    expect(getSettings().hotkey).toBe('ctrl+space');
    expect(getSettings().typingWpm).toBe(90);
  });
});

test('a file of the first release comes out at version 23, with no provider key left on disk', () => {
  putFile('settings.json', {
    hotkey: 'ctrl+shift+space',
    commandHotkey: 'ctrl+shift+space',
    deliveryMode: 'type',
    groqApiKey: 'gsk_secret',
    deepgramApiKey: 'gone',
    correctionModel: 'openai/gpt-oss-20b',
    language: { primary: 'ar', secondary: 'en', autoDetectCodeSwitch: true },
    ctrlHoldToTalk: { enabled: true, holdMs: 300 },
    backgroundWorker: false,
    wakeWord: false,
  });
  const settings = getSettings();
  expect(settings).toMatchObject({
    settingsVersion: 23,
    defaultsOn: '0.9',
    hotkey: 'ctrl+shift+space',
    commandHotkey: '',
    agentHotkey: 'ctrl+alt+space',
    followUpHotkey: 'ctrl+alt+y',
    deliveryMode: 'paste',
    correctionMode: 'instant',
    language: { languages: ['ar', 'en'], mode: 'auto', autoDetectCodeSwitch: false },
    ctrlHoldToTalk: { enabled: true, holdMs: 700 },
    onboarding: { done: true, at: 'before-the-welcome' },
    backgroundWorker: true,
    wakeWord: false,
  });
  expect(fileJson('settings.json')).toEqual(settings);
  expect(fileText('settings.json')).not.toMatch(/deepgram|correctionModel|reduceSounds|gsk_secret/);
  expect(fileText('settings.json.bak')).toBe(fileText('settings.json'));
});
