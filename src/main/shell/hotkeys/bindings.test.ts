import { UiohookKey } from 'uiohook-napi';
import { expect, test } from 'vitest';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { STANDALONE_KEYS } from '../../../shared/hotkeys/chord.ts';
import { setSettings } from '../../core/store/settings.ts';
import { currentBindings, parseHotkey, refreshHotkeys } from './bindings.ts';
import { keycodeToName, nameToKeycode } from './key-codes.ts';

useFakeHost({ os: 'win32' });

test('every key that can be captured, or bound alone, reads back as the same key', () => {
  for (const code of Object.values(UiohookKey)) {
    const name = keycodeToName(code);
    if (name) expect(parseHotkey(`ctrl+alt+${name}`)?.keycode, name).toBe(code);
  }
  for (const name of STANDALONE_KEYS) expect(keycodeToName(nameToKeycode(name))).toBe(name);
  expect([keycodeToName(UiohookKey.ArrowUp), keycodeToName(UiohookKey.Ctrl)]).toEqual(['up', null]);
});

test('a refresh binds what it can; only the brake may be a bare key', () => {
  setSettings({ noteHotkey: 'escape', readHotkey: 'ctrl+alt+nosuchkey' });
  const lines = consoleLines();
  refreshHotkeys();
  const { hotkey, abortHotkey, noteHotkey, readHotkey } = currentBindings();
  expect(hotkey).toEqual({
    ctrl: true,
    alt: false,
    shift: false,
    meta: false,
    keycode: UiohookKey.Space,
    label: 'ctrl+space',
  });
  expect([abortHotkey?.keycode, noteHotkey, readHotkey]).toEqual([UiohookKey.Escape, undefined, undefined]);
  expect(lines[0]).toContain('[hotkey] refusing to bind escape: “ESCAPE” on its own');
  expect(lines).toContain('[hotkey] Quick note binding escape: not assigned');
  expect(parseHotkey('ctrl+c', { allowBareKey: true })).toBeNull();

  lines.length = 0;
  setSettings({ noteHotkey: 'ctrl+alt+j' });
  refreshHotkeys();
  expect(lines).toEqual(['[hotkey] Quick note binding ctrl+alt+j: parsed']);
});
