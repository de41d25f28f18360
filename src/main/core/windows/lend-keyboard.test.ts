import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { useHelperPeer } from '../../../../test/support/helper-peer/use-helper-peer.ts';
import { NOTEPAD } from '../../../../test/support/helper-peer/usual-replies.ts';
import { lendKeyboard, returnKeyboard } from './lend-keyboard.ts';

const host = useFakeHost();
const peer = useHelperPeer();

it('gives the keyboard back to the program that had it, unless the user has gone on in another', async () => {
  const panel = host().windows.create({ name: 'card', kind: 'floating' });
  const take = () => {
    panel.setFocusable(true);
    panel.bringForward();
  };
  await lendKeyboard(panel, take);
  returnKeyboard(panel);
  await expect.poll(() => peer().sent('activate')).toEqual([String(NOTEPAD.hwnd)]);

  panel.hide();
  await lendKeyboard(panel, take);
  panel.blur();
  returnKeyboard(panel);
  expect([panel.focusable, peer().sent('activate').length]).toEqual([false, 1]);
});
