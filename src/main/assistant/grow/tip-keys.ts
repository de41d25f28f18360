// The keys that a tip may name.
import { TIP_HOTKEYS } from '../../../shared/grow/tips/catalogue.ts';
import { type HotkeyMap, hotkeyMapOf } from '../../../shared/grow/tips/tips.ts';
import { capabilityOn } from '../../core/machine/capabilities.ts';
import { getSettings } from '../../core/store/settings.ts';

/** Where no keys reach the program, all are switched off. */
export function tipKeys(): HotkeyMap {
  if (capabilityOn('shortcuts')) return hotkeyMapOf(getSettings());
  return Object.fromEntries(TIP_HOTKEYS.map((name) => [name, '']));
}
