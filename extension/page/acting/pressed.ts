// What a click, or Enter in a field, would press, and what stands around it. It is told before anything is pressed, and the
// program judges it.
import { accessGivenBy } from '../../../src/shared/agent/safety/consent-page.ts';
import { appAtAddress, CHAT_APPS } from '../../../src/shared/agent/safety/send-labels.ts';
import { type NamedPress, paysOrDeletes } from '../../../src/shared/agent/safety/press.ts';
import { chatScreen } from '../chats/conversation.ts';
import { find, isMessageBox, isSearch, type Target } from '../elements/controls.ts';
import { focusedElement, selectAll } from '../elements/dom.ts';
import { isSecret } from '../elements/secrets.ts';
import { isTextField, nameOf, shownNameOf, takesText, wholeNameOf } from '../elements/naming.ts';
import { describeField } from '../reading/form-reading.ts';
import { aroundOf, hasButton } from './beside.ts';
import { mayGrant } from './consent.ts';
import { hintsOfPress, kindOfPress, linkToFollow } from './press-kind.ts';
import { defaultButtonOf, fieldAt } from './typing.ts';

const CONTROL = [
  'a, button, input, select, option, summary',
  ...'button link menuitem menuitemradio menuitemcheckbox tab checkbox radio switch option'
    .split(' ')
    .map((role) => `[role=${role}]`),
].join();
const CARD_FIELD = /\bcc-(?:number|csc)\b|card[-_ ]?(?:number|num|no)\b|\bcvv|\bcvc/i;
/** The group in which such a button stands says what it answers. */
const BARE_ANSWER = /^(?:yes|no|maybe|نعم|لا|ربما)$/i;

export interface Pressed extends Partial<Omit<NamedPress, 'label'>> {
  /** What the button is called; empty where Enter presses none. */
  name: string;
  /** The chat that is open. */
  chat?: string;
  /** What stands in its message box. */
  typed?: string;
  /** It submits a form that takes a payment card. */
  pays?: boolean;
  /** The site to whose account it gives a program access. */
  grants?: string;
}

interface Press {
  target: Target;
  enter: boolean;
  /** Only the text goes in, and nothing is pressed. */
  types?: boolean;
  /** A field of a form is given a value. */
  fills?: boolean;
  /** Set where a key goes to whatever has the focus: "enter", "space", "shift+enter", or "alt+s" for an access key. */
  key?: string;
}

const withAccessKey = (key: string) =>
  selectAll('[accesskey]').find((element) => element.getAttribute('accesskey')?.toLowerCase() === key);

function buttonAt({ target, enter, types, fills, key = '' }: Press): Pressed {
  const accessKey = /^alt\+(.)$/.exec(key)?.[1];
  const inFocus = accessKey ? withAccessKey(accessKey) : key ? focusedElement()?.closest(CONTROL) : null;
  if (inFocus && !takesText(inFocus)) return withSurroundings(inFocus, formSubmittedBy(inFocus));
  if (accessKey || key.endsWith('space')) return { name: '' };
  if (!enter) {
    const element = find(target);
    const control = element.closest(CONTROL) ?? element;
    if (fills) return whenFilled(control);
    const link = linkToFollow(element);
    const pressed = withSurroundings(control, formSubmittedBy(control));
    return link ? { name: pressed.name, grants: pressed.grants, does: 'opens', hints: link.href } : pressed;
  }
  const field = fieldAt(target);
  if (types) return whenFilled(field);
  // There it begins a new line.
  if (key.startsWith('shift') && !(field instanceof HTMLInputElement)) return { name: '' };
  const form = isTextField(field) ? field.form : null;
  const button = defaultButtonOf(form);
  // A search sends nothing. Any page can call its field one.
  if (isSearch(field) && !(button && paysOrDeletes(shownNameOf(button)))) return { name: '' };
  // Without a button, only the field tells what Enter does.
  if (isChat() || (!button && isMessageBox(field))) return { name: 'Send' };
  return button ? withSurroundings(button, form) : { name: '', pays: takesCard(form) };
}

function formSubmittedBy(control: Element): HTMLFormElement | null {
  const submits = control instanceof HTMLButtonElement || control instanceof HTMLInputElement;
  return submits && /^(?:submit|image)$/.test(control.type) ? control.form : null;
}

/** A payment service draws the card's fields in a frame of its own, which the page allows to take payments. */
function takesCard(form: HTMLFormElement | null): boolean {
  const fields = [...(form?.querySelectorAll('input') ?? [])];
  return (
    Boolean(form?.querySelector('iframe[allow*=payment]')) ||
    fields.some(({ autocomplete, name, id }) => CARD_FIELD.test([autocomplete, name, id].join(' ')))
  );
}

/** Nothing comes of what is filled in there before a button sends it. Some pages keep each change at once. */
function isDraft(field: Element): boolean {
  const form = field.closest('form');
  if (isSearch(field) || isMessageBox(field) || isChat()) return true;
  return (form !== null || takesText(field)) && hasButton(form ?? document.documentElement);
}

/** What the form then holds, as it is told of a press that sends it. */
function filledByChoosing(control: Element): string {
  const { kind, name, empty } = describeField(control);
  if (kind === 'radio') return `${name}: ${shownNameOf(control)}`;
  return kind === 'checkbox' && empty ? wholeNameOf(control) : '';
}

/** What comes of a value by itself: the page gets to know a secret, or keeps the change. */
function whenFilled(field: Element): Pressed {
  if (!isSecret(field) && !isDraft(field)) return { ...withSurroundings(field, null), does: 'chooses' };
  return { name: isSecret(field) ? nameOf(field) : '', does: 'tells', site: location.hostname };
}

function withSurroundings(control: Element, form: HTMLFormElement | null): Pressed {
  const name = shownNameOf(control);
  const group = BARE_ANSWER.test(name) ? control.closest('[role=group], fieldset') : null;
  const isNamed = ![control.id, control.getAttribute('name')].includes(name);
  const does = kindOfPress(control, form);
  const around = aroundOf(control, form);
  const pressed = {
    name: group ? `${nameOf(group)} ${name}` : name,
    does,
    hints: hintsOfPress(control, form, isNamed),
    pays: takesCard(form),
    ...(mayGrant(control) && accessGivenBy(name, location.href, around.beside)),
  };
  if (does === 'chooses' && isDraft(control)) return { ...pressed, fills: filledByChoosing(control) };
  if (does === 'looks' && !paysOrDeletes(name)) return pressed;
  return { ...pressed, ...around, site: location.hostname };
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
