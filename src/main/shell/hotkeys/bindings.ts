// The shortcuts of the settings, parsed into what the global hook's events are matched against.
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { Emitter } from '../../../shared/basics/emitter.ts';
import {
  hasModifier,
  hotkeyProblem,
  MODIFIER_NAMES,
  splitHotkey,
  type Modifiers,
} from '../../../shared/hotkeys/chord.ts';
import { ALL_HOTKEY_FIELDS, HOTKEY_LABELS, type HotkeyField } from '../../../shared/hotkeys/fields.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { logger } from '../../core/log/logger.ts';
import { getSettings } from '../../core/store/settings.ts';
import { nameToKeycode } from './key-codes.ts';

const log = logger('hotkey');

export interface HotkeyBinding extends Modifiers {
  keycode: number;
  /** The text exactly as the settings hold it. */
  label: string;
}

/** A shortcut that is unassigned or cannot be bound is absent. */
export type HotkeyBindings = Readonly<Partial<Record<HotkeyField, HotkeyBinding>>>;

/** What the log says of these beside "parsed" and "not assigned". */
const LOG_NOTES: Partial<Record<HotkeyField, { bound?: string; unbound: string }>> = {
  hotkey: { unbound: 'INVALID — dictation hotkey will not fire' },
  handsFreeHotkey: { unbound: 'not assigned (use double-tap)' },
  agentHotkey: { unbound: 'not assigned — Agent Mode is off' },
  abortHotkey: {
    bound: 'parsed — only acts while a run is in flight',
    unbound: 'NOT ASSIGNED — the agent has no keyboard brake',
  },
};

let bindings: HotkeyBindings = {};

/** Every change of a setting reads them anew, and the log only hears of what is new. */
const logged = new Map<HotkeyField, string>();

const refreshed = new Emitter<[settings: Settings]>();

/** For the press detectors, which are rebuilt from the same reading of the settings. */
export const onHotkeysRefreshed = refreshed.on;

export function currentBindings(): HotkeyBindings {
  return bindings;
}

export function parseHotkey(text: string, { allowBareKey = false } = {}): HotkeyBinding | null {
  const parts = splitHotkey(text);
  if (!parts?.key || parts.extraKey || MODIFIER_NAMES.has(parts.key)) return null;
  const problem = allowBareKey && !hasModifier(parts) ? '' : hotkeyProblem(text);
  if (problem) {
    log.error(`refusing to bind ${text}: ${fillPlaceholders(problem)}`);
    return null;
  }
  const { ctrl, alt, shift, meta, key } = parts;
  const keycode = nameToKeycode(key);
  return keycode === 0 ? null : { ctrl, alt, shift, meta, keycode, label: text };
}

/** Replaces every binding with what the settings say now. */
export function refreshHotkeys(): void {
  const settings = getSettings();
  const parsed: Partial<Record<HotkeyField, HotkeyBinding>> = {};
  for (const field of ALL_HOTKEY_FIELDS) {
    // The brake acts only during a run, so a key as ordinary as Escape will do for it.
    const binding = parseHotkey(settings[field], { allowBareKey: field === 'abortHotkey' });
    if (binding) parsed[field] = binding;
  }
  bindings = parsed;
  refreshed.emit(settings);

  for (const field of ALL_HOTKEY_FIELDS) {
    const { bound = 'parsed', unbound = 'not assigned' } = LOG_NOTES[field] ?? {};
    const outcome = parsed[field] ? bound : unbound;
    const line = `${HOTKEY_LABELS[field]} binding ${settings[field] || '(none)'}: ${outcome}`;
    if (logged.get(field) !== line) log.info(line);
    logged.set(field, line);
  }
}
