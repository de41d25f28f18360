import { expect, test, vi } from 'vitest';
import { fillPlaceholders } from '../language/said.ts';
import { defaultSettingsFor } from '../settings/defaults.ts';
import { hotkeyProblem, normaliseHotkey, readableChord } from './chord.ts';
import { describeHotkeyCapture, hotkeyConflicts } from './conflicts.ts';
import { ALL_HOTKEY_FIELDS, DEFAULT_CHORDS } from './fields.ts';
import { repairHotkeys } from './repair.ts';

test.for([
  ['Control + Shift + Space', 'ctrl+shift+space', /^$/],
  ['capslock', 'capslock', /^$/],
  [' ', '', /^$/],
  ['ctrl+shift', '', /only modifier keys/],
  ['super+l', 'super', /only have one key/],
  ['q', 'q', /^“Q” on its own/],
  ['ctrl+c', 'ctrl+c', /^Ctrl\+C is Copy/],
] as const)('the chord %j', ([text, normal, problem]) => {
  expect(normaliseHotkey(text)).toBe(normal);
  expect(fillPlaceholders(hotkeyProblem(text))).toMatch(problem);
});

test("names mind the platform's own keys", () => {
  expect([readableChord('alt+ctrl+delete'), readableChord('super+shift+f5', 'linux')]).toEqual([
    'Ctrl+Alt+Del',
    'Shift+Super+F5',
  ]);
  expect(
    ['Alt + Control + A', 'capslock', 'ctrl++', 'cmd+pageup', 'grave'].map((chord) => readableChord(chord)),
  ).toEqual(['Ctrl+Alt+A', 'Caps Lock', 'Ctrl', 'Win+Page Up', '`']);
});

test.for([
  ['ctrl+alt+delete', 'win32', ['the Windows security screen'], true],
  ['ctrl+alt+delete', 'linux', ['Log out'], false],
  ['win+e', 'win32', ['File Explorer'], false],
  ['win+e', 'linux', ['a Super key shortcut'], false],
  ['alt+ctrl+l', 'linux', ['What song is this', 'Lock the screen'], false],
  ['ctrl+space', 'win32', [], false],
] as const)('capturing %s for push-to-talk on %s', ([text, os, labels, blocking]) => {
  const report = describeHotkeyCapture(text, DEFAULT_CHORDS, { os, field: 'hotkey' });
  expect([report.conflicts.map(({ label }) => label), report.blocking]).toEqual([labels, blocking]);
});

test('the environment switches the conflict check off, unless the caller insists', () => {
  vi.stubEnv('DORVANE_FF_HOTKEY_CONFLICTS', 'Off');
  expect([hotkeyConflicts('f5').length, hotkeyConflicts('f5', {}, { enabled: true }).length]).toEqual([0, 1]);
  vi.stubEnv('DORVANE_FF_HOTKEY_CONFLICTS', 'no');
  expect(hotkeyConflicts('f5')).toHaveLength(1);
});

test.for(['win32', 'linux'])('no default chord on %s clashes with anything', (os) => {
  const defaults = defaultSettingsFor(os);
  expect(
    ALL_HOTKEY_FIELDS.flatMap((field) => hotkeyConflicts(defaults[field], defaults, { os, field })),
  ).toEqual([]);
});

test('repair restores push-to-talk and parts bindings that share a chord', () => {
  const stored = {
    ...DEFAULT_CHORDS,
    hotkey: '',
    agentHotkey: 'ctrl+space',
    commandHotkey: 'ctrl+alt+q',
    fixHotkey: 'alt+ctrl+q',
  };
  expect(
    repairHotkeys(stored, DEFAULT_CHORDS).repairs.map(({ field, to, reason }) => [field, to, reason]),
  ).toEqual([
    ['hotkey', 'ctrl+space', 'it had no shortcut at all'],
    ['agentHotkey', 'ctrl+alt+space', 'it was on the same keys as hotkey'],
    ['screenHotkey', '', 'it was on the same keys as commandHotkey'],
    ['fixHotkey', 'ctrl+alt+z', 'it was on the same keys as commandHotkey'],
  ]);
});
