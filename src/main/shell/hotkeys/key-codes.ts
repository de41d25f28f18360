// Between the key names of a chord text and the key codes that the global hook reports.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { lazy } from '../../../shared/basics/lazy.ts';
import { MODIFIER_NAMES } from '../../../shared/hotkeys/chord.ts';
import { logger } from '../../core/log/logger.ts';
import { hookLibrary } from './hook/library.ts';

const log = logger('hotkey');

/** The hook reports this key, but its table has no name for it. */
const PAUSE_KEYCODE = 0x0e45;

/** By the name in a chord text: the hook's own in lower case, with "left" for its "ArrowLeft". */
const keycodes = lazy((): ReadonlyMap<string, number> => {
  try {
    const named = Object.entries({ ...hookLibrary().UiohookKey, Pause: PAUSE_KEYCODE });
    return new Map(named.map(([name, code]) => [name.toLowerCase().replace(/^arrow/, ''), code]));
  } catch (error) {
    log.error(`the keyboard hook could not be loaded: ${errorMessage(error)}`);
    return new Map();
  }
});

/** 0 for an unknown name. */
export function nameToKeycode(name: string): number {
  return keycodes().get(name.toLowerCase()) ?? 0;
}

export function isModifier(keycode: number): boolean {
  return [...MODIFIER_NAMES].some((name) => keycodes().get(name) === keycode);
}

/** Null for a modifier, and for a key without a name. */
export function keycodeToName(keycode: number): string | null {
  const name = [...keycodes()].find(([, code]) => code === keycode)?.[0];
  return name === undefined || MODIFIER_NAMES.has(name) ? null : name;
}
