// Putting text into fields and editors, and pressing keys, so that the page's own scripts notice.
import { find, type Target } from '../elements/controls.ts';
import { focusedElement, selectAll, squeeze } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';
import {
  isDisabled,
  isEditor,
  isTextField,
  nameOf,
  type NativeField,
  takesText,
  type TextField,
  writtenAs,
} from '../elements/naming.ts';
import { checkMayHold, isSecret } from '../elements/secrets.ts';

/** Older pages still read `keyCode`. */
const NAMED_KEYS: Partial<Record<string, [key: string, keyCode: number]>> = {
  enter: ['Enter', 13],
  return: ['Enter', 13],
  tab: ['Tab', 9],
  escape: ['Escape', 27],
  esc: ['Escape', 27],
  backspace: ['Backspace', 8],
  delete: ['Delete', 46],
  space: [' ', 32],
  left: ['ArrowLeft', 37],
  up: ['ArrowUp', 38],
  right: ['ArrowRight', 39],
  down: ['ArrowDown', 40],
};

interface Typing {
  target: Target;
  text: string;
  /** Only into a page of this site. */
  site?: string;
  /** Only into a password field. */
  secret?: boolean;
}

export function announceChange(field: Element): void {
  field.dispatchEvent(new InputEvent('input', { bubbles: true, composed: true, inputType: 'insertText' }));
  field.dispatchEvent(new Event('change', { bubbles: true }));
}

/** React hides a value that a page's own script sets. From an extension's world it cannot, so it sees a change. */
export function setValue(field: NativeField, value: string): void {
  field.focus();
  field.value = value;
  announceChange(field);
}

export function isLocked(element: Element): boolean {
  return isDisabled(element) || element.matches('[readonly], [aria-readonly=true]');
}

/** Tried on a copy outside the page: the field itself would be emptied, and the browser list an error of the helper. */
function canTake(field: TextField, text: string): boolean {
  const copy = document.implementation.createHTMLDocument().importNode(field);
  copy.value = text;
  return copy.value !== '';
}

export function fillText(field: TextField, text: string): void {
  const name = nameOf(field);
  if (field.maxLength >= 0 && text.length > field.maxLength) {
    throw new Error(`"${name}" takes at most ${field.maxLength} characters`);
  }
  if (!text || canTake(field, text)) {
    setValue(field, text);
    if (!text || field.value) return;
  }
  const form = writtenAs(field);
  const how = form ? `: write it as ${form}` : '';
  throw new Error(`"${name}" did not take that value as a ${field.type}${how}`);
}

/** Rich editors keep a model of their own, and follow only the browser's editing commands. */
export function writeInEditor(editor: HTMLElement, text: string, { replace }: { replace: boolean }): void {
  editor.focus();
  if (textOf(editor) === squeeze(text)) return;
  if (replace) getSelection()?.selectAllChildren(editor);
  if (!document.execCommand('insertText', false, text))
    throw new Error(`"${nameOf(editor)}" did not take the text`);
}

/** False when the page took the key for itself. */
export function strike(element: Element, keys: string): boolean {
  const parts = keys.toLowerCase().split('+').map(squeeze);
  const last = parts.pop() ?? '';
  const [key, keyCode] = NAMED_KEYS[last.replace(/^arrow/, '')] ?? [last, last.toUpperCase().charCodeAt(0)];
  if (key === last && last.length !== 1)
    throw new Error(`"${last}" is not a key that can be pressed in a page`);
  const holds = (...names: string[]) => names.some((name) => parts.includes(name));
  const init = {
    key,
    keyCode,
    which: keyCode,
    ctrlKey: holds('ctrl', 'control'),
    shiftKey: holds('shift'),
    altKey: holds('alt', 'option'),
    metaKey: holds('win', 'meta', 'cmd'),
    bubbles: true,
    cancelable: true,
    composed: true,
  };
  const send = (type: string) => element.dispatchEvent(new KeyboardEvent(type, init));
  const untouched = send('keydown') && (key !== 'Enter' || send('keypress'));
  send('keyup');
  return untouched;
}

/** What Enter presses in a form's fields. */
export function defaultButtonOf(form: HTMLFormElement | null): HTMLElement | null {
  return form?.querySelector<HTMLElement>('[type=submit], button:not([type])') ?? null;
}

/** A scripted Enter does not submit a form by itself. */
export function pressEnter(element: Element): void {
  const form = strike(element, 'enter') && isTextField(element) ? element.form : null;
  if (!form) return;
  const invalid = form.noValidate ? null : form.querySelector(':is(input, select, textarea):invalid');
  if (invalid)
    throw new Error(`the form was not submitted, because "${nameOf(invalid)}" is missing or not valid`);
  const button = defaultButtonOf(form);
  if (button && isDisabled(button))
    throw new Error(`the form was not submitted, because "${nameOf(button)}" is disabled`);
  if (button) button.click();
  else form.requestSubmit();
}

/** The field that a target is, or holds. */
export function fieldAt(target: Target): Element {
  const named = find(target);
  const element = [named, ...selectAll('input, textarea, [contenteditable]', named)].find(takesText);
  if (!element) throw new Error(`"${nameOf(named)}" is not something that can be typed into`);
  return element;
}

/** A field is replaced. An editor may hold the person's document, so there the text goes in at the caret. */
export function type({ target, text, site, secret }: Typing): { typed: string; characters?: number } {
  const element = fieldAt(target);
  checkMayHold(element, { site, secret });
  if (isLocked(element)) throw new Error(`"${nameOf(element)}" is locked`);
  if (isTextField(element)) fillText(element, text);
  else if (isEditor(element)) writeInEditor(element, text, { replace: false });
  return { typed: nameOf(element), characters: isSecret(element) ? undefined : text.length };
}

export function pressKeys(keys: string): void {
  const element = focusedElement() ?? document.documentElement;
  if (/^\s*(?:enter|return)\s*$/i.test(keys)) pressEnter(element);
  else strike(element, keys);
}
