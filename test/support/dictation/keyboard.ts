// A keyboard and mouse behind a global hook that only a test hears. Start the hotkeys on it with
// `startHotkeys(hook)`.
import { EventEmitter } from 'node:events';
import type { GlobalHook } from '../../../src/main/shell/hotkeys/hook/library.ts';
import { nameToKeycode } from '../../../src/main/shell/hotkeys/key-codes.ts';

export class FakeHook extends EventEmitter implements GlobalHook {
  starts = 0;
  failsToStart = false;
  /** As on Windows after a start: a modifier that is heard first is reported, and counted for no later key. */
  missesFirstModifier = false;
  /** The hook's own clock, told with each key once it is set. */
  time: number | undefined;
  readonly #held = new Set<string>();

  start(): void {
    this.starts++;
    if (this.failsToStart) throw new Error('no hook');
  }

  stop(): void {}

  /** Presses the keys of "ctrl+alt+n" one after another. A key that is down already repeats. */
  down(chord: string): void {
    for (const key of chord.split('+')) {
      this.#held.add(key);
      this.#report('keydown', key);
    }
  }

  up(chord: string): void {
    for (const key of chord.split('+').toReversed()) {
      this.#held.delete(key);
      this.#report('keyup', key);
    }
  }

  tap(chord: string): void {
    this.down(chord);
    this.up(chord);
  }

  #report(edge: 'keydown' | 'keyup', key: string): void {
    if (this.missesFirstModifier) this.#held.clear();
    this.missesFirstModifier = false;
    const isHeld = (modifier: string) => this.#held.has(modifier) || this.#held.has(`${modifier}right`);
    this.emit(edge, {
      keycode: nameToKeycode(key),
      ctrlKey: isHeld('ctrl'),
      altKey: isHeld('alt'),
      shiftKey: isHeld('shift'),
      metaKey: isHeld('meta'),
      time: this.time,
    });
  }
}
