// What a click, or Enter in a field, would press. It is told before anything is pressed, so that the user can be asked.
import { appAtAddress, CHAT_APPS } from '../../../src/shared/agent/safety/send-labels.ts';
import { chatScreen } from '../chats/conversation.ts';
import { find, isSearch, type Target } from '../elements/controls.ts';
import { isTextField, nameOf } from '../elements/naming.ts';
import { defaultButtonOf, fieldAt } from './typing.ts';

const CONTROL = 'a, button, input, summary, [role=button], [role=link], [role=menuitem]';

export interface Pressed {
  /** What the button is called; empty where Enter presses none. */
  name: string;
  /** The chat that is open. */
  chat?: string;
  /** What stands in its message box. */
  typed?: string;
}

function buttonAt({ target, enter }: { target: Target; enter: boolean }): string {
  if (!enter) {
    const element = find(target);
    return nameOf(element.closest(CONTROL) ?? element);
  }
  const field = fieldAt(target);
  // A search sends nothing, whatever its button is called.
  if (isSearch(field)) return '';
  if (isChat()) return 'Send';
  const button = defaultButtonOf(isTextField(field) ? field.form : null);
  return button ? nameOf(button) : '';
}

function isChat(): boolean {
  return CHAT_APPS.has(appAtAddress(location.href)?.id ?? '');
}

export function pressed(press: { target: Target; enter: boolean }): Pressed {
  const name = buttonAt(press);
  if (!isChat()) return { name };
  const { header, typed } = chatScreen();
  return { name, chat: header, typed };
}
