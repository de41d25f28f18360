import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { defaultSettingsFor } from '../../../../shared/settings/defaults.ts';
import { ARABIC_STRINGS } from '../../../../ui/kit/language/arabic-table.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { patchToPutBack, replacedBetween } from '../changes/replaced.ts';
import { applySettingsChange } from '../../../core/store/settings-effects.ts';
import { findSetting, SETTINGS, settingById, settingsNamedIn } from './catalogue.ts';
import type { SettingEntry } from './entry.ts';
import { readKey } from './keys.ts';
import { readLanguages } from './spoken-languages.ts';

useFakeHost({ os: 'win32' });

/** Every value that a request can ask for: each choice, both sides of a switch, both ends of a range. */
function valuesOf({ id, accepts, read }: SettingEntry): unknown[] {
  if (id === 'dictation.languages') return ['arabic and english', ['fr']];
  if (accepts === 'one letter a-z') return ['q'];
  if (accepts.startsWith('a key like'))
    return id === 'keys.pushToTalk' ? ['ctrl+alt+f9'] : ['ctrl+alt+f9', 'off'];
  if (id === 'offline.model') return ['Best', 'Standard', 'Small', 'Large'];
  const isNumber = typeof read(defaultSettingsFor()) === 'number';
  return isNumber ? accepts.split('-') : accepts.split(' | ');
}

test('every setting takes each of its values, and undo restores the record exactly', () => {
  const before = getSettings();
  for (const entry of SETTINGS) {
    for (const value of valuesOf(entry)) {
      const parsed = entry.parse(value, before);
      if (!parsed.ok) throw new Error(`${entry.id}: ${parsed.error}`);
      const after = applySettingsChange(entry.patch(parsed.value, before));
      expect(entry.read(after), `${entry.id} as ${String(value)}`).toEqual(parsed.value);
      applySettingsChange(patchToPutBack(replacedBetween(before, after), after));
      expect(getSettings(), entry.id).toEqual(before);
    }
  }
});

test.each([
  ['sounds.on', 'maybe', 'Sounds is on or off; "maybe" is neither.'],
  ['sounds.on', 'turn off', false],
  ['agent.voiceSpeed', '150%', 1.5],
  ['agent.voiceSpeed', '1.13', 1.15],
  ['agent.voiceSpeed', 3, 'How fast it talks goes from 0.5× to 2×; 3 is outside that.'],
  ['agent.voiceSpeed', 'quick', 'How fast it talks takes a number, not "quick".'],
  ['sounds.volume', 50, 0.5],
  ['sounds.volume', 1, 1],
  [
    'bar.theme',
    'slow',
    '"slow" is not a choice for Bar colour. It can be Graphite, Midnight, Ink, Paper, Pine, Plum.',
  ],
  ['app.language', 'العربية', 'ar'],
  ['meetings.autoDetect', 'don’t', 'off'],
  ['keys.pushToTalk', 'off', expect.stringContaining('Push-to-talk always needs a key')],
  ['keys.read', 'none', ''],
  ['keys.read', 'j', expect.stringContaining('on its own is not a shortcut')],
  ['keys.read', 'Ctrl Alt V', expect.stringContaining('is already Dorvane clipboard')],
  ['keys.agentHoldLetterKey', 'the letter C', 'C is already the letter held for the hands-free dictation.'],
])('%s given %j comes to %j', (id, input, outcome) => {
  const parsed = settingById(id)?.parse(input, getSettings());
  expect(parsed?.ok ? parsed.value : parsed?.error).toEqual(outcome);
});

test('reads spoken keys and languages', () => {
  expect(readKey('Right Alt')).toBe('alt');
  expect(['ctrl alt j', 'Control-Alt-J', 'ctrl plus alt plus j', 'Caps Lock and F9'].map(readKey)).toEqual([
    'ctrl+alt+j',
    'ctrl+alt+j',
    'ctrl+alt+j',
    'capslock+f9',
  ]);
  expect(readLanguages('english, arabic and french')).toEqual({ ok: true, value: ['en', 'ar', 'fr'] });
  expect(readLanguages('english, arabic, french, german')).toMatchObject({ ok: false });
  expect(readLanguages('Klingon')).toMatchObject({ error: expect.stringContaining('dictate in "Klingon"') });
});

test('a setting is called what the interface calls it, and has an id of its own', () => {
  const ownNames = /^keys\.(?:agentHoldLetter|holdLetter)|shortcut$/; // The interface names the letter itself.
  const unknown = SETTINGS.filter(({ id, label }) => !ownNames.test(id) && !ownNames.test(label));
  expect(unknown.filter(({ label }) => !ARABIC_STRINGS.has(label)).map(({ id }) => id)).toEqual([]);
  const ids = SETTINGS.map(({ id }) => id.toLowerCase());
  expect(ids.filter((id, index) => ids.indexOf(id) !== index)).toEqual([]);
});

test('they are listed by what people do with them, and found by what they say', () => {
  const ids = SETTINGS.map(({ id }) => id);
  expect([ids.slice(0, 2), ids.at(-1)]).toEqual([
    ['dictation.cleanup', 'dictation.polish'],
    'notifications.watch',
  ]);
  const named = settingsNamedIn('how loud it talks, how fast it talks, and how easily it wakes');
  expect(named.map(({ id }) => id)).toEqual(['agent.voiceSpeed', 'agent.voiceVolume', 'wake.sensitivity']);
});

// People may still say them.
test.each([
  ['Agent asks before sending or changing files', 'agent.askFirst'],
  ['Ask mode or Agent mode', 'agent.mode'],
  ['When the agent asks you first', 'agent.security'],
  ['Notifications when a job finishes', 'agent.notifications'],
  ["How long the agent's answers are", 'agent.length'],
  ['How the agent talks to you', 'agent.manner'],
  ['Bar colours', 'bar.theme'],
  ['Where the bar sits', 'bar.position'],
  ['How quiet while talking', 'sounds.howQuiet'],
  ['When a call starts', 'meetings.autoDetect'],
  ['Dictation cleanup', 'dictation.cleanup'],
  ['How text is put in', 'delivery.method'],
  ['Modifier shortcuts (Ctrl+Shift, Ctrl+Ctrl)', 'keys.modifierShortcuts'],
  ['How easily “Hey Dorvane” wakes', 'wake.sensitivity'],
  ['Languages you dictate in', 'dictation.languages'],
])('the earlier name %j still finds %s', (name, id) => {
  const found = findSetting(name);
  expect(found.ok ? found.setting.id : found.error).toBe(id);
});

test.each([
  ['KEYS.PUSHTOTALK', 'keys.pushToTalk'],
  ["dorvane's own clipboard", 'delivery.dorvaneClipboard'],
  ['auto update', 'Updates are not something'],
  ['stop key', 'The Stop key is the one brake'],
  ['Launch Dorvane at login', 'An installed Dorvane always starts at login'],
  ['agent key mode', 'keys.agentAlt (Talk to the agent shortcut) or keys.agentKeyMode'],
  ['Context awareness', 'only changed by hand'],
  ['quantum', 'Dorvane has no setting called "quantum"'],
  ['', 'Say which setting.'],
])('%j finds %j', (name, expected) => {
  const found = findSetting(name);
  expect(found.ok ? found.setting.id : found.error).toContain(expected);
});

test.each([
  ['make the agent card size bigger', ['agent.size']],
  ['turn on notifications', ['agent.notifications']],
  ['watch notifications', ['notifications.watch']],
  ['capslock should do nothing', ['keys.agentAlt']],
])('%j names %j', (text, ids) => {
  expect(settingsNamedIn(text).map(({ id }) => id)).toEqual(ids);
});
