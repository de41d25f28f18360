// The native library that presses keys and moves the pointer where the Windows helper does not.
import { createRequire } from 'node:module';
import { lazy } from '../../../shared/basics/lazy.ts';
import { logger } from '../log/logger.ts';
import { lacksXDisplay } from '../machine/os.ts';

export type KeyEdge = 'down' | 'up';

/** What we use of it. Each call throws when it cannot be carried out. */
export interface InputLibrary {
  /** With modifiers, those go down before the key and come up after it. */
  keyToggle(key: string, edge: KeyEdge, modifiers: readonly string[]): void;
  /** Plain ASCII. For any other character it presses other keys. */
  typeString(text: string): void;
  /** In physical pixels. */
  moveMouse(x: number, y: number): void;
  mouseToggle(edge: KeyEdge, button: string): void;
  mouseClick(button: string, double: boolean): void;
  scrollMouse(right: number, up: number): void;
}

interface Delays {
  setKeyboardDelay(ms: number): void;
  setMouseDelay(ms: number): void;
}

const load = lazy((): InputLibrary | null => {
  try {
    const library: InputLibrary & Delays = createRequire(import.meta.url)(
      `@nut-tree-fork/libnut-${process.platform}`,
    );
    library.setKeyboardDelay(0);
    library.setMouseDelay(0);
    return library;
  } catch (error) {
    logger('insert').error('the keyboard library could not be loaded:', error);
    return null;
  }
});

/** Null where it cannot work. Announce whatever is injected with it through `whileInjecting`. */
export function inputLibrary(): InputLibrary | null {
  return lacksXDisplay() ? null : load();
}
