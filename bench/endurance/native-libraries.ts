// Replaces the two native libraries that need a real desktop: the global hook, and the keyboard.
import { registerHooks } from 'node:module';
import { hookLibrary } from '../../src/main/shell/hotkeys/hook/library.ts';
import { FakeHook } from '../../test/support/dictation/keyboard.ts';

const KEYBOARD_LIBRARY = '@nut-tree-fork/nut-js';

export const uIOhook = new FakeHook();

export function replaceNativeLibraries(): void {
  // Without the name of a display the program leaves both alone. Nothing here connects to one.
  process.env.DISPLAY = ':0';
  Object.assign(hookLibrary(), { uIOhook });
  const url = import.meta.resolve('./fixtures/keyboard-library.ts');
  registerHooks({
    resolve: (name, context, next) =>
      name === KEYBOARD_LIBRARY ? { url, shortCircuit: true } : next(name, context),
  });
}
