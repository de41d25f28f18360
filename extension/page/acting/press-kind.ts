// What a press does, beyond what the control is called: a plain link only opens its address, whatever its name.
import { type PressKind, STAYS_ON } from '../../../src/shared/agent/safety/outward-names.ts';
import { exactly } from '../../../src/shared/agent/safety/phrases.ts';
import { isSearch } from '../elements/controls.ts';
import { isShown, selectAll } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';
import { isEditor, nameOf } from '../elements/naming.ts';
import { defaultButtonOf } from './typing.ts';

/** Pages tell their scripts by these to send something in place of following the link. */
const SENDS_INSTEAD = ['data-method', 'data-turbo-method', 'hx-post', 'hx-put', 'hx-patch', 'hx-delete'];
const HANDLED = ['onclick', 'onchange', 'data-remote', ...SENDS_INSTEAD].map((name) => `[${name}]`).join();
const SHOWS = 'summary, [role=tab], [aria-expanded], [aria-haspopup]:not([aria-haspopup=false])';
const CHOICE = '[type=checkbox], [type=radio], [role=checkbox], [role=radio], option, [role=option]';
/** These open a box to write in, and send only what stands in one. */
const ANSWERS = exactly([
  'reply(?: all)?|comment|responder|comentar|répondre|commenter|antworten|kommentieren',
  'رد|الرد|تعليق|回[复覆]|返信|जवाब दें|उत्तर दें',
]);

function opensAddress(control: Element): boolean {
  const link = control.closest('a[href]');
  if (!(link instanceof HTMLAnchorElement) || link.matches(HANDLED)) return false;
  const isBare = /^#?$/.test(link.getAttribute('href') ?? '');
  return !isBare && /^(?:https?|mailto):$/.test(link.protocol);
}

/** Where a form does not say how it is sent, a script usually sends it. */
function onlySearches(control: Element, form: HTMLFormElement): boolean {
  return (
    isSearch(control) || (/^get$/i.test(form.getAttribute('method') ?? '') && !form.matches('[onsubmit]'))
  );
}

function hasDraft(): boolean {
  const editors = selectAll('textarea, [contenteditable]').filter(isShown);
  return editors.some((editor) =>
    editor instanceof HTMLTextAreaElement
      ? editor.value.trim()
      : isEditor(editor) && (textOf(editor) || editor.querySelector('img, video')),
  );
}

function waitsForButton(control: Element): boolean {
  const form = control.closest('form');
  return (
    form !== null && !control.matches(HANDLED) && !form.matches(HANDLED) && defaultButtonOf(form) !== null
  );
}

/** What stands beside such a button says what it answers. */
export const BARE_ANSWER = /^(?:yes|no|maybe|نعم|لا|ربما)$/i;

/** It agrees to whatever the box around it asks. */
export const BARE_YES =
  /^(?:ok(?:ay)?|yes|sure|continue|proceed|confirm|agree|i agree|go ahead|done|ja|weiter|oui|continuer|sí|si|continuar|نعم|موافق|متابعة|حسنًا|تم|确定|是|はい|हाँ)[.!]?$/i;

/** `submits` is the form that the press sends. */
export function kindOfPress(control: Element, submits: HTMLFormElement | null): PressKind | undefined {
  if (submits) return onlySearches(control, submits) ? 'looks' : undefined;
  if (opensAddress(control) || control.matches(SHOWS)) return 'looks';
  if (ANSWERS.test(nameOf(control)) && !hasDraft()) return 'looks';
  return control.matches(CHOICE) && !control.matches('[role=switch]') && waitsForButton(control)
    ? 'chooses'
    : undefined;
}

/** What the page's code says of a press whose name may not: where its form goes, and how a button without a name is marked. */
export function hintsOfPress(control: Element, submits: HTMLFormElement | null): string {
  const method = SENDS_INSTEAD.map((name) => control.closest(`[${name}]`)?.getAttribute(name));
  const sentTo = control.getAttribute('formaction') ?? submits?.getAttribute('action');
  const name = nameOf(control);
  const isTold = !BARE_ANSWER.test(name) && ![control.id, control.getAttribute('name')].includes(name);
  const marks = isTold
    ? []
    : Array.from(control.attributes, (mark) => (mark.name === 'style' ? '' : `${mark.name} ${mark.value}`));
  // What is switched on goes on by itself.
  const lasts = control.matches('[role=switch]') ? STAYS_ON : '';
  return [lasts, ...method, sentTo, ...marks]
    .join(' ')
    .replace(/([a-z])(?=[A-Z])/g, '$1 ')
    .trim();
}
