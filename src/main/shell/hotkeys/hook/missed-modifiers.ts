// On Windows the hook can miss a modifier that is the first key it hears after a start or after an elevated window: it
// then asks the system what is held, and the system does not know of this key yet.
import type { KeyEvent } from '../events.ts';
import { nameToKeycode } from '../key-codes.ts';

const FLAGS = [
  ['ctrlKey', ['ctrl', 'ctrlright']],
  ['altKey', ['alt', 'altright']],
  ['shiftKey', ['shift', 'shiftright']],
  ['metaKey', ['meta', 'metaright']],
] as const;

type Flag = (typeof FLAGS)[number][0];

/** By the modifier's key code. */
const missed = new Map<number, Flag>();

function flagOf(keycode: number): Flag | undefined {
  return FLAGS.find(([, names]) => names.some((name) => nameToKeycode(name) === keycode))?.[0];
}

/** The event with every modifier that is held. A key-down of its own that lacks its flag gives a missed one away. */
export function withMissedModifiers(edge: 'keydown' | 'keyup', event: KeyEvent): KeyEvent {
  const flag = flagOf(event.keycode);
  if (flag) missed.delete(event.keycode);
  if (flag && edge === 'keydown' && !event[flag]) missed.set(event.keycode, flag);
  if (missed.size === 0) return event;
  return { ...event, ...Object.fromEntries([...missed.values()].map((held) => [held, true])) };
}

/** A new hook may not have heard the key come up. */
export function forgetMissedModifiers(): void {
  missed.clear();
}
