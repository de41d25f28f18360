// The entries for keyboard shortcuts and for the letters that are held.
import { platform } from '../../../../platform/current.ts';
import { asString, toText } from '../../../../shared/basics/records.ts';
import { hotkeyProblem, readableChord, splitHotkey } from '../../../../shared/hotkeys/chord.ts';
import { hotkeyConflicts } from '../../../../shared/hotkeys/conflicts.ts';
import { HOTKEY_LABELS, REQUIRED_HOTKEYS, type HotkeyField } from '../../../../shared/hotkeys/fields.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import type { Settings, SettingsPatch } from '../../../../shared/settings/settings.ts';
import { placed } from './builders.ts';
import { refuse, type SettingEntry } from './entry.ts';
import { joined, words } from './names.ts';

const NO_KEY = new Set('off,none,nothing,unbind,unset,remove,clear,disable,disabled'.split(','));

/** Keys of two words, and the words for "+". */
const SPOKEN_KEYS: readonly [spoken: RegExp, written: string][] = [
  [/\bcaps lock\b/g, 'capslock'],
  [/\bpage up\b/g, 'pageup'],
  [/\bpage down\b/g, 'pagedown'],
  [/\bprint screen\b/g, 'printscreen'],
  [/\bscroll lock\b/g, 'scrolllock'],
  [/\bspace ?bar\b/g, 'space'],
  // Otherwise an arrow key.
  [/\b(?:left|right) (?=(?:ctrl|control|alt|option|shift|command|cmd|win|windows)\b)/g, ''],
  [/\besc\b/g, 'escape'],
  [/\b(?:plus|and)\b/g, '+'],
];

/** A chord as the user reads it. */
export function keyName(chord: string): string {
  return chord ? readableChord(chord, platform().app.os) : 'not set';
}

/** The chord that a text names, such as "Control-Alt-J" or "ctrl plus alt plus j". Empty when there is none. */
export function readKey(text: string): string {
  const written = SPOKEN_KEYS.reduce((soFar, [spoken, key]) => soFar.replace(spoken, key), words(text));
  const parts = splitHotkey(written.replace(/ *[+-] */g, '+').replace(/ +/g, '+'));
  if (!parts) return '';
  const { key, extraKey } = parts;
  const modifiers = (['ctrl', 'alt', 'shift', 'meta'] as const).filter((modifier) => parts[modifier]);
  return [...modifiers, key, extraKey].filter(Boolean).join('+');
}

interface KeyField {
  id: string;
  field: HotkeyField;
  names: string;
}

const KEY = '(?:key|shortcut|hotkey)';

/** The Stop key, and those of voice coding, learning and live voice, are only changed by hand. */
export const KEY_FIELDS: readonly KeyField[] = [
  { id: 'keys.pushToTalk', field: 'hotkey', names: `${joined('push', 'to', 'talk')}|dictation ${KEY}` },
  { id: 'keys.agentAlt', field: 'agentHotkeyAlt', names: 'caps(?: )?lock|agent key' },
  { id: 'keys.agent', field: 'agentHotkey', names: 'agent (?:shortcut|hotkey|chord)' },
  { id: 'keys.command', field: 'commandHotkey', names: `command ${KEY}` },
  { id: 'keys.screen', field: 'screenHotkey', names: `${joined('screen', 'aware')}|screen ${KEY}` },
  { id: 'keys.fix', field: 'fixHotkey', names: `fix (?:the )?selection|fix ${KEY}` },
  { id: 'keys.followUp', field: 'followUpHotkey', names: `${joined('follow', 'up')} ${KEY}` },
  { id: 'keys.clipboard', field: 'clipboardHotkey', names: `clipboard ${KEY}` },
  { id: 'keys.handsFree', field: 'handsFreeHotkey', names: `${joined('hands', 'free')} ${KEY}` },
  { id: 'keys.meetingNote', field: 'meetingNoteHotkey', names: `${joined('meeting', 'notes?')} ${KEY}` },
  { id: 'keys.note', field: 'noteHotkey', names: `note ${KEY}` },
  { id: 'keys.song', field: 'songHotkey', names: `song ${KEY}|what song is this` },
  { id: 'keys.read', field: 'readHotkey', names: `${joined('read', 'aloud')} ${KEY}` },
  { id: 'keys.language', field: 'languageHotkey', names: `language (?:${KEY}|picker)` },
];

function patchOf<Key extends keyof SettingsPatch>(key: Key, value: SettingsPatch[Key]): SettingsPatch {
  const patch: SettingsPatch = {};
  patch[key] = value;
  return patch;
}

export function hotkeySetting({ id, field, names }: KeyField): SettingEntry {
  const name = HOTKEY_LABELS[field];
  return {
    ...placed({ id, label: `${name} shortcut`, pane: 'keys', names }),
    accepts: 'a key like "ctrl+alt+j", or "off"',
    read: (settings) => asString(settings[field]),
    show: (value) => keyName(toText(value)),
    parse(input, settings) {
      const given = words(input);
      if (!given || NO_KEY.has(given)) {
        return REQUIRED_HOTKEYS.includes(field)
          ? refuse(
              `${name} always needs a key — it is how dictation starts. Give it a different one instead.`,
            )
          : { ok: true, value: '' };
      }
      const chord = readKey(toText(input));
      if (!chord) return refuse(`"${toText(input)}" is not a key Dorvane can read.`);
      const problem = hotkeyProblem(chord);
      if (problem) return refuse(fillPlaceholders(problem));
      const [conflict] = hotkeyConflicts(chord, settings, { field, enabled: true, os: platform().app.os });
      return conflict ? refuse(fillPlaceholders(conflict.message)) : { ok: true, value: chord };
    },
    patch: (value) => patchOf(field, toText(value)),
  };
}

interface LetterField {
  id: string;
  label: string;
  names: string;
  field: 'longPressKey' | 'agentLongPressKey';
}

/** The other of the two letters, which cannot be the same while its feature is on. */
const OTHER_LETTER = {
  longPressKey: { field: 'agentLongPressKey', held: 'agent' },
  agentLongPressKey: { field: 'longPressKey', held: 'hands-free dictation' },
} as const;

export function letterSetting({ id, label, names, field }: LetterField): SettingEntry {
  const letterOf = (settings: Settings, which = field) => asString(settings[which].key);
  return {
    ...placed({ id, label, pane: 'keys', names }),
    accepts: 'one letter a-z',
    read: (settings) => letterOf(settings),
    show: (value) => toText(value).toUpperCase(),
    parse(input, settings) {
      const letter = words(input).replace(/^the letter /, '');
      if (!/^[a-z]$/.test(letter))
        return refuse(`${label} is one letter from A to Z, not "${toText(input)}".`);
      const { field: other, held } = OTHER_LETTER[field];
      return settings[other].enabled && letterOf(settings, other).toLowerCase() === letter
        ? refuse(`${letter.toUpperCase()} is already the letter held for the ${held}.`)
        : { ok: true, value: letter };
    },
    patch: (value, settings) => patchOf(field, { ...settings[field], key: toText(value) }),
  };
}
