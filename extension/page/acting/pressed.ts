// What a click, or Enter in a field, would press. It is told before anything is pressed, so that the user can be asked.
import { appAtAddress, CHAT_APPS } from '../../../src/shared/agent/safety/send-labels.ts';
import { comesOfPress, type NamedPress, paysBeside } from '../../../src/shared/agent/safety/outward-names.ts';
import { chatScreen } from '../chats/conversation.ts';
import { find, isMessageBox, isSearch, type Target } from '../elements/controls.ts';
import { focusedElement, selectAll } from '../elements/dom.ts';
import { isTextField, nameOf, takesText } from '../elements/naming.ts';
import { givesAccess } from './consent.ts';
import { fieldsSentBy, questionAnsweredBy, wordsBeside } from './beside.ts';
import { BARE_ANSWER, BARE_YES, hintsOfPress, kindOfPress } from './press-kind.ts';
import { defaultButtonOf, fieldAt } from './typing.ts';

const CONTROL = [
  'a, button, input, select, option, summary',
  ...'button link menuitem menuitemradio menuitemcheckbox tab checkbox radio switch option'
    .split(' ')
    .map((role) => `[role=${role}]`),
].join();

export interface Pressed extends Partial<Omit<NamedPress, 'label'>> {
  /** What the button is called; empty where Enter presses none. */
  name: string;
  /** The chat that is open. */
  chat?: string;
  /** What stands in its message box. */
  typed?: string;
  /** It submits a form that takes a payment card, or stands beside what is owed. */
  pays?: true;
  /** The site to whose account it gives a program access. */
  grants?: string;
}

const CARD_FIELD = /\bcc-(?:number|csc)\b|card[-_ ]?(?:number|num|no)\b|\bcvv|\bcvc/i;

interface Press {
  target: Target;
  enter: boolean;
  /** Set where a key goes to whatever has the focus: "enter", "space", "shift+enter", or "alt+s" for an access key. */
  key?: string;
}

const withAccessKey = (key: string) =>
  selectAll('[accesskey]').find((element) => element.getAttribute('accesskey')?.toLowerCase() === key);

function buttonAt({ target, enter, key = '' }: Press): Pressed {
  const accessKey = /^alt\+(.)$/.exec(key)?.[1];
  const inFocus = accessKey ? withAccessKey(accessKey) : key ? focusedElement()?.closest(CONTROL) : null;
  if (inFocus && !takesText(inFocus)) return withMeaning(inFocus, formSubmittedBy(inFocus));
  if (accessKey || key.endsWith('space')) return { name: '' };
  if (!enter) {
    const element = find(target);
    const control = element.closest(CONTROL) ?? element;
    return withMeaning(control, formSubmittedBy(control));
  }
  const field = fieldAt(target);
  // There it begins a new line.
  if (key.startsWith('shift') && !(field instanceof HTMLInputElement)) return { name: '' };
  // A search sends nothing, whatever its button is called.
  if (isSearch(field)) return { name: '' };
  const form = isTextField(field) ? field.form : null;
  const button = defaultButtonOf(form);
  // Without a button, only the field tells what Enter does.
  if (isChat() || (!button && isMessageBox(field))) return { name: 'Send' };
  return withMeaning(button, form);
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

function settlesWhatIsOwed(control: Element | null, form: HTMLFormElement | null): boolean {
  return control !== null && form !== null && paysBeside(wordsBeside(control, form));
}

/** What it is called, after what the page says that comes of it. */
function nameWithMeaning(control: Element, form: HTMLFormElement | null): string {
  const name = nameOf(control);
  const group = BARE_ANSWER.test(name) ? control.closest('[role=group], fieldset') : null;
  const isBare = BARE_YES.test(name);
  const asked = (group && nameOf(group)) || (isBare && questionAnsweredBy(control));
  const told = (isBare || form) && comesOfPress(wordsBeside(control, form ?? undefined));
  return [told, told && asked && told.includes(asked) ? '' : asked, name].filter(Boolean).join(' ');
}

function withMeaning(control: Element | null, form: HTMLFormElement | null): Pressed {
  const does = control ? kindOfPress(control, form) : undefined;
  return {
    name: control ? nameWithMeaning(control, form) : '',
    ...(control && { does, hints: hintsOfPress(control, form) }),
    ...(control &&
      !does && {
        fills: fieldsSentBy(control, form),
        beside: wordsBeside(control),
        site: location.hostname,
      }),
    ...((takesCard(form) || (!does && settlesWhatIsOwed(control, form))) && { pays: true }),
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
