// The library that presses keys and moves the pointer where the Windows helper does not.
import type * as Nut from '@nut-tree-fork/nut-js';
import { lazy } from '../../../shared/basics/lazy.ts';
import { logger } from '../log/logger.ts';
import { lacksXDisplay } from '../machine/os.ts';

export type InputLibrary = typeof Nut;

const load = lazy(async (): Promise<InputLibrary | null> => {
  try {
    const library = await import('@nut-tree-fork/nut-js');
    library.keyboard.config.autoDelayMs = 0;
    library.providerRegistry.getKeyboard().setKeyboardDelay(0);
    return library;
  } catch (error) {
    logger('insert').error('the keyboard library could not be loaded:', error);
    return null;
  }
});

/** Null where it cannot work. Announce whatever is injected with it through `whileInjecting`. */
export async function inputLibrary(): Promise<InputLibrary | null> {
  return lacksXDisplay() ? null : load();
}
