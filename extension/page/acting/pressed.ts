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
  /** It submits a form that takes a payment card. */
  pays?: true;
}

const CARD_FIELD = /\bcc-(?:number|csc)\b|card[-_ ]?(?:number|num|no)\b|\bcvv|\bcvc/i;

function buttonAt({ target, enter }: { target: Target; enter: boolean }): Pressed {
  if (!enter) {
    const element = find(target);
    const control = element.closest(CONTROL) ?? element;
    return withPays(nameOf(control), formSubmittedBy(control));
  }
  const field = fieldAt(target);
  // A search sends nothing, whatever its button is called.
  if (isSearch(field)) return { name: '' };
  if (isChat()) return { name: 'Send' };
  const form = isTextField(field) ? field.form : null;
  const button = defaultButtonOf(form);
  return withPays(button ? nameOf(button) : '', form);
}

function formSubmittedBy(control: Element): HTMLFormElement | null {
  const submits = control instanceof HTMLButtonElement || control instanceof HTMLInputElement;
  return submits && /^(?:submit|image)$/.test(control.type) ? control.form : null;
}

/** A payment service draws the card's fields in a frame of its own, which the page allows to take payments. */
function withPays(name: string, form: HTMLFormElement | null): Pressed {
  const takesCard =
    form?.querySelector('iframe[allow*=payment]') ??
    [...(form?.querySelectorAll('input') ?? [])].find((field) =>
      CARD_FIELD.test([field.autocomplete, field.name, field.id].join(' ')),
    );
  return { name, ...(takesCard && { pays: true }) };
}

function isChat(): boolean {
  return CHAT_APPS.has(appAtAddress(location.href)?.id ?? '');
}

export function pressed(press: { target: Target; enter: boolean }): Pressed {
  const button = buttonAt(press);
  if (!isChat()) return button;
  const { header, typed } = chatScreen();
  return { ...button, chat: header, typed };
}
