import { expect, it, vi } from 'vitest';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { changeShortcut } from './change-shortcut.ts';

it.each([
  [null, '', undefined, /^$/],
  ['ctrl+alt+j', '', 'alt+ctrl+j', /^$/],
  ['j', '', undefined, /“J” on its own/],
  ['ctrl+c', '', undefined, /Copy.*Press Alt or Shift/],
  ['ctrl+alt+delete', '', undefined, /security screen/],
  ['ctrl+alt+delete', 'linux', 'alt+ctrl+delete', /Log out/],
  ['ctrl+alt+k', 'win32', 'alt+ctrl+k', /^The shortcut “Read aloud” was switched off/],
  ['ctrl+space', 'win32', undefined, /Push-to-talk, which always needs its keys/],
])('%s on "%s" saves %s and says %s', async (chord, os, saved, message) => {
  const onSave = vi.fn();
  const others = { hotkey: 'ctrl+space', readHotkey: 'ctrl+alt+k' };
  const change = { field: 'noteHotkey', others, os, onSave } as const;
  expect(fillPlaceholders(await changeShortcut(async () => chord, change))).toMatch(message);
  expect(onSave.mock.lastCall?.[0]).toBe(saved);
});
