// The native library that presses keys and moves the pointer where the Windows helper does not.
import { createRequire } from 'node:module';
import { lazy } from '../../../shared/basics/lazy.ts';
import { logger } from '../log/logger.ts';
import { lacksXDisplay } from '../machine/os.ts';
import { connectToKeyboard, xKeyboard } from './x-keyboard.ts';

export type KeyEdge = 'down' | 'up';

/** What we use of it. Each call throws when it cannot be carried out. */
export interface InputLibrary {
  /** With modifiers, those go down before the key and come up after it. */
  keyToggle(key: string, edge: KeyEdge, modifiers: readonly string[]): Promise<void>;
  /**
   * Keeps a letter that is held down from typing on into the program in front, until the answer is called. That tells
   * how often it was kept away. Absent where only the Windows helper can.
   */
  holdBack?(key: string): Promise<() => Promise<number>>;
  /**
   * From now on the program in front gets none of these chords, but for those that it or another has taken before. Each is
   * given as its modifiers and its key. Absent where only the Windows helper can.
   */
  takeChords?(chords: readonly (readonly string[])[]): Promise<void>;
  /** When text was last selected in any program, by `Date.now()`. Absent where nobody tells. */
  selectedAt?(): number;
  /** In physical pixels. */
  moveMouse(x: number, y: number): void;
  mouseToggle(edge: KeyEdge, button: string): void;
  mouseClick(button: string, double: boolean): void;
  scrollMouse(right: number, up: number): void;
}

interface Native extends Omit<InputLibrary, 'keyToggle'> {
  keyToggle(key: string, edge: KeyEdge, modifiers: readonly string[]): void;
  setKeyboardDelay(ms: number): void;
  setMouseDelay(ms: number): void;
}

const load = lazy((): InputLibrary | null => {
  try {
    const native: Native = createRequire(import.meta.url)(`@nut-tree-fork/libnut-${process.platform}`);
    native.setKeyboardDelay(0);
    native.setMouseDelay(0);
    if (process.platform === 'linux') {
      connectToKeyboard();
      return { ...native, ...xKeyboard };
    }
    return {
      ...native,
      keyToggle: async (...keys) => native.keyToggle(...keys),
    };
  } catch (error) {
    logger('insert').error('the keyboard library could not be loaded:', error);
    return null;
  }
});

/** Null where it cannot work. Announce whatever is injected with it through `whileInjecting`. */
export function inputLibrary(): InputLibrary | null {
  return lacksXDisplay() ? null : load();
}
