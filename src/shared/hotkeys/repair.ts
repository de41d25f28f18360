// Makes the main bindings usable: none that cannot fire, no two on one chord, and push-to-talk always there.
import { fillPlaceholders } from '../language/said.ts';
import { asString, asTrimmed } from '../basics/records.ts';
import { hotkeyProblem, isBindableHotkey, normaliseHotkey } from './chord.ts';
import {
  HOTKEY_FIELDS,
  REQUIRED_HOTKEYS,
  type HotkeyRepair,
  type MainHotkeyField,
  type StoredHotkeys,
} from './fields.ts';

export interface RepairedHotkeys {
  /** Every one of `HOTKEY_FIELDS`, trimmed. */
  values: Record<string, string>;
  repairs: HotkeyRepair[];
}

export function repairHotkeys(stored: StoredHotkeys, defaults: StoredHotkeys): RepairedHotkeys {
  const values = Object.fromEntries(HOTKEY_FIELDS.map((field) => [field, asTrimmed(stored[field])]));
  const repairs: HotkeyRepair[] = [];
  const fallbackOf = (field: MainHotkeyField) =>
    isBindableHotkey(defaults[field]) ? asString(defaults[field]) : '';
  const change = (field: MainHotkeyField, to: string, reason: string) => {
    const from = values[field] ?? '';
    if (to !== from) repairs.push({ field, from, to, reason });
    values[field] = to;
  };

  for (const field of HOTKEY_FIELDS) {
    const isMissing = REQUIRED_HOTKEYS.includes(field) && !normaliseHotkey(values[field]);
    const reason =
      fillPlaceholders(hotkeyProblem(values[field])) || (isMissing ? 'it had no shortcut at all' : '');
    if (reason) change(field, fallbackOf(field), reason);
  }

  const holders = new Map<string, MainHotkeyField>();
  for (const field of HOTKEY_FIELDS) {
    const holder = holders.get(normaliseHotkey(values[field]));
    if (holder) {
      const fallback = fallbackOf(field);
      change(
        field,
        holders.has(normaliseHotkey(fallback)) ? '' : fallback,
        `it was on the same keys as ${holder}`,
      );
    }
    const chord = normaliseHotkey(values[field]);
    if (chord) holders.set(chord, field);
  }

  return { values, repairs };
}
