// Stands where the two native libraries would, which need a real desktop: the global hook, and the keyboard that
// pastes while the Windows helper is down.
import { registerHooks } from 'node:module';
import { hookLibrary } from '../../src/main/hotkeys/hook/library.ts';
import { Emitter } from '../../src/shared/basics/emitter.ts';
import { FakeHook } from '../../test/support/dictation/keyboard.ts';

const KEYBOARD_LIBRARY = '@nut-tree-fork/nut-js';

export const pastePressed = new Emitter();

export const uIOhook = new FakeHook();

// As much of the keyboard library as a paste uses.
export const Key = { V: 'v' };
export const providerRegistry = { getKeyboard: () => ({ setKeyboardDelay() {} }) };
export const keyboard = {
  config: {},
  async pressKey(...keys: unknown[]) {
    if (keys.includes(Key.V)) pastePressed.emit();
  },
  releaseKey: async () => {},
};

export function replaceNativeLibraries(): void {
  Object.assign(hookLibrary(), { uIOhook });
  registerHooks({
    resolve: (name, context, next) =>
      name === KEYBOARD_LIBRARY ? { url: import.meta.url, shortCircuit: true } : next(name, context),
  });
}
