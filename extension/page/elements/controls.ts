// Finding the controls of a page, and the one that a command means.
import { allElements, focusedElement, isInView, isShown, isWithin, parentOf, selectAll } from './dom.ts';
import { textOf } from './drawn-text.ts';
import { bestNamed, isEditor, nameOf, plainName, roleOf, shownNameOf, takesText } from './naming.ts';
import { elementOf } from './refs.ts';

const CONTROL_ROLES =
  'button link checkbox radio switch tab menuitem menuitemcheckbox menuitemradio option combobox textbox searchbox slider treeitem';
const CONTROL = [
  'a[href], button, input:not([type=hidden]), select, textarea, summary, [onclick]',
  '[contenteditable]:not([contenteditable=false])',
  ...CONTROL_ROLES.split(' ').map((role) => `[role=${role}]`),
].join(', ');

export interface Target {
  ref?: number;
  selector?: string;
  /** What it is called, or what it shows. */
  text?: string;
  role?: string;
  /** Only something that can be typed into. With nothing else named, the field that has the focus. */
  typing?: boolean;
}

/** How well a frame can serve a target. The best frame gets the command. */
export const FIT = { none: 0, partly: 1, exactly: 2 } as const;

function showsHand(element: Element | null): boolean {
  return element !== null && getComputedStyle(element).cursor === 'pointer';
}

/** Many pages make buttons of plain elements. The hand cursor gives them away. */
function actsAsButton(element: Element): boolean {
  if (!showsHand(element) || showsHand(parentOf(element))) return false;
  return !element.closest(`label, ${CONTROL}`) && !element.querySelector(CONTROL);
}

/** While a modal dialog is open, nothing behind it can be used. */
export function visibleControls(): Element[] {
  const modal = selectAll('dialog:modal, [aria-modal=true]').findLast(isShown);
  // Lists that a dialog opens are often put at the end of the page.
  const isReachable = (element: Element) =>
    !modal || isWithin(element, modal) || element.closest('[role=listbox], [role=menu]') !== null;
  return allElements().filter(
    (element) =>
      (element.matches(CONTROL) || actsAsButton(element)) && isShown(element) && isReachable(element),
  );
}

export function isSearch(element: Element): boolean {
  return (
    roleOf(element) === 'searchbox' ||
    element.closest('search, [role=search]') !== null ||
    /search|بحث/i.test(nameOf(element))
  );
}

/** A box whose text goes to somebody at Enter, unless it is the body of a mail. */
export function isMessageBox(field: Element): boolean {
  return (
    takesText(field) &&
    /message|reply|comment|\bchat\b|رسالة|تعليق|ردّ?(?=\s|$)/i.test(nameOf(field)) &&
    !/body/i.test(nameOf(field))
  );
}

/** Where a chat is written: the lowest field for free text that is in view and speaks of messages. */
export function messageBoxAmong(controls: readonly Element[]): Element | undefined {
  const speaksOfMessages = /message|reply|chat|comment|prompt|\bask\b|رسالة|تعليق|ردّ?\s/i;
  return controls.findLast(
    (element) =>
      takesText(element) &&
      isInView(element) &&
      !isSearch(element) &&
      (isEditor(element) || speaksOfMessages.test(nameOf(element))),
  );
}

function byName({ text = '', role, typing }: Target): Element | undefined {
  const controls = visibleControls().filter(
    (element) => (!typing || takesText(element)) && (!role || roleOf(element) === role.toLowerCase()),
  );
  if (!text) return controls[0];
  const named = bestNamed(controls, text, shownNameOf)[0];
  if (named || typing || role) return named;
  const key = plainName(text);
  const showing = allElements().filter(
    (element) => !element.firstElementChild && plainName(element.textContent).includes(key),
  );
  return bestNamed(showing.filter(isShown), text, textOf)[0];
}

function fieldInUse(): Element | undefined {
  const focused = focusedElement();
  return focused && takesText(focused) ? focused : messageBoxAmong(visibleControls());
}

export function lookFor(target: Target): Element | undefined {
  if (target.ref !== undefined) return elementOf(target.ref);
  if (target.selector) {
    const matches = selectAll(target.selector);
    return matches.find(isShown) ?? matches[0];
  }
  if (target.text || target.role) return byName(target);
  return target.typing ? fieldInUse() : undefined;
}

export function fitFor(target: Target): number {
  const element = lookFor(target);
  if (!element) return FIT.none;
  const isExact = target.text ? plainName(nameOf(element)) === plainName(target.text) : isShown(element);
  return isExact ? FIT.exactly : FIT.partly;
}

export function find(target: Target): Element {
  const element = lookFor(target);
  if (!element) throw new Error('the page changed before the element could be used — call page.state again');
  return element;
}
