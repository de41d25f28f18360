// The question whether somebody who knocks is let in: a browser, or a chat on a phone. Only the user at the computer can
// say so.
import { platform } from '../../../platform/current.ts';
import type { MessageBox } from '../../../platform/dialogs.ts';
import { comeBack } from './come-back.ts';
import { mainWindow } from './main-window.ts';

/** The first of its two buttons says yes. */
export async function askWhoEnters(
  wording: Pick<MessageBox, 'message' | 'detail' | 'buttons' | 'signal'>,
): Promise<boolean> {
  const parent = mainWindow();
  comeBack(parent);
  const chosen = await platform().dialogs.message({
    type: 'question',
    title: 'Dorvane',
    ...wording,
    // Anybody can have it appear while the user types, and whoever is let in gets what the agent does.
    defaultId: 1,
    cancelId: 1,
    parent,
  });
  return chosen === 0;
}
