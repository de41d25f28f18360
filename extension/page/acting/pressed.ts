// What a click, or Enter in a field, would press. It is told before anything is pressed, so that the user can be asked.
import { appAtAddress, CHAT_APPS } from '../../../src/shared/agent/safety/send-labels.ts';
import { chatScreen } from '../chats/conversation.ts';
import { find, isSearch, type Target } from '../elements/controls.ts';
import { focusedElement } from '../elements/dom.ts';
import { isTextField, nameOf, takesText } from '../elements/naming.ts';
import { givesAccess } from './consent.ts';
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
  /** The site to whose account it gives a program access. */
  grants?: string;
}

const CARD_FIELD = /\bcc-(?:number|csc)\b|card[-_ ]?(?:number|num|no)\b|\bcvv|\bcvc/i;

interface Press {
  target: Target;
  enter: boolean;
  /** Set where a key goes to whatever has the focus: "enter" or "space". */
  key?: string;
}

function buttonAt({ target, enter, key }: Press): Pressed {
  const inFocus = key ? focusedElement()?.closest(CONTROL) : null;
  if (inFocus && !takesText(inFocus)) return withMeaning(inFocus, formSubmittedBy(inFocus));
  if (key === 'space') return { name: '' };
  if (!enter) {
    const element = find(target);
    const control = element.closest(CONTROL) ?? element;
    return withMeaning(control, formSubmittedBy(control));
  }
  const field = fieldAt(target);
  // A search sends nothing, whatever its button is called.
  if (isSearch(field)) return { name: '' };
  if (isChat()) return { name: 'Send' };
  const form = isTextField(field) ? field.form : null;
  return withMeaning(defaultButtonOf(form), form);
}

function formSubmittedBy(control: Element): HTMLFormElement | null {
  const submits = control instanceof HTMLButtonElement || control instanceof HTMLInputElement;
  return submits && /^(?:submit|image)$/.test(control.type) ? control.form : null;
}

/** A payment service draws the card's fields in a frame of its own, which the page allows to take payments. */
function takesCard(form: HTMLFormElement | null): boolean {
  const field =
    form?.querySelector('iframe[allow*=payment]') ??
    [...(form?.querySelectorAll('input') ?? [])].find((field) =>
      CARD_FIELD.test([field.autocomplete, field.name, field.id].join(' ')),
    );
  return Boolean(field);
}

function withMeaning(control: Element | null, form: HTMLFormElement | null): Pressed {
  return {
    name: control ? nameOf(control) : '',
    ...(takesCard(form) && { pays: true }),
    ...(control && givesAccess(control) && { grants: location.hostname }),
  };
}

function isChat(): boolean {
  return CHAT_APPS.has(appAtAddress(location.href)?.id ?? '');
}

export function pressed(press: Press): Pressed {
  const button = buttonAt(press);
  if (!isChat()) return button;
  const { header, typed } = chatScreen();
  return { ...button, chat: header, typed };
}
