// Keys that the program presses itself, on a display whose keyboard has another layout than an English one.
import { xKeyboard } from '../../../src/main/core/input/x-keyboard.ts';
import { expect, test } from '../../support/e2e/test.ts';

async function chord(...keys: string[]): Promise<void> {
  const key = keys.at(-1)!;
  await xKeyboard.keyToggle(key, 'down', keys.slice(0, -1));
  await xKeyboard.keyToggle(key, 'up', keys.slice(0, -1));
}

test('shortcuts work with every keyboard', async ({ desktop, openEditor }) => {
  process.env.DISPLAY = desktop.env.DISPLAY;
  const editor = await openEditor();
  for (const layout of ['ara', 'fr', 'ara,us', 'us']) {
    await desktop.run('setxkbmap', layout);
    await desktop.copy(`pasted with ${layout}`);
    // French and Arabic keyboards have another key in the place of the right Alt.
    await xKeyboard.keyToggle('right_alt', 'up', []);
    await chord('control', 'a');
    await chord('control', 'v');
    await expect.poll(editor.text).toBe(`pasted with ${layout}`);
  }
  await expect(chord('f20')).rejects.toThrow('this keyboard has no key "f20"');
});
