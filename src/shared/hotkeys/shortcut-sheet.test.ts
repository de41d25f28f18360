import { expect, it } from 'vitest';
import { defaultSettingsFor } from '../settings/defaults.ts';
import type { Settings } from '../settings/settings.ts';
import { stopKeys } from './brake.ts';
import { clashesWithIme } from './input-methods.ts';
import { shortcutSheet } from './shortcut-sheet.ts';

const defaults = { ...defaultSettingsFor('win32'), onboarding: { done: true } };

it('lists the default keys', () => {
  const [dictate, agent, tools] = shortcutSheet(defaults).map(({ items }) =>
    items.map(({ keys, hold, spoken }) => spoken ?? `${hold ? 'hold ' : ''}${keys.join('+')}`),
  );
  expect(dictate).toEqual(['hold Ctrl', 'Ctrl+Space', 'hold C', 'Ctrl+Shift+Space', 'Ctrl+Alt+G', 'code …']);
  expect(agent).toEqual([
    'hold Caps Lock',
    'hold Ctrl+Alt+Space',
    'hold X',
    'Ctrl+Alt+Y',
    'Shift+Esc',
    'Ctrl+Alt+Q',
    'Hey Dorvane',
  ]);
  expect(tools).toHaveLength(9);
});

it('leaves out what is off, and groups that are empty', () => {
  expect(shortcutSheet({ hotkey: ' + ', longPressKey: { enabled: true } }, 'linux')).toMatchObject([
    { id: 'agent', items: [{ id: 'wakeWord' }] },
  ]);
  // Nobody listens for it before the welcome has come to it.
  const early = { hotkey: ' + ', onboarding: { done: false, slide: 'shortcuts' } };
  expect(shortcutSheet(early, 'linux')).toEqual([]);
});

it('names the keys that stop the agent from any program', () => {
  expect(['escape', 'f8', 'ctrl+alt+s', ''].map(stopKeys)).toEqual([
    'shift+escape',
    'shift+escape',
    'ctrl+alt+s',
    '',
  ]);
});

it('says which keys nothing listens to before a browser is connected', () => {
  const waiting = (settings: Partial<Settings>, agentListens?: boolean) =>
    shortcutSheet({ ...defaults, ...settings }, 'win32', agentListens).flatMap(({ items }) =>
      items.filter(({ waits }) => waits).map(({ id }) => id),
    );
  const typing = ['agentHotkeyAlt', 'agentLongPressKey', 'wakeWord'];
  expect([waiting({}), waiting({}, false), waiting({ agentOffWithoutHelper: true })]).toEqual([
    [],
    typing,
    typing,
  ]);
  // A shortcut tells what is missing.
  expect(waiting({ agentHotkeyAlt: 'ctrl+alt+j' }, false)).toEqual(typing.slice(1));
});

it('knows the shortcuts that an input method takes', () => {
  expect(['Ctrl + Space', 'ctrl+shift+space'].map(clashesWithIme)).toEqual([true, false]);
});
