// The numbered list of a page's controls, and the same numbers drawn on the page for a picture.
import { isSearch, messageBoxAmong, visibleControls } from '../elements/controls.ts';
import { faceOf, isInView, lineage, selectAll, textOf } from '../elements/dom.ts';
import { type AttachedFile, attachedFiles } from '../acting/files.ts';
import { preferInView } from '../elements/in-view-first.ts';
import { isChecked, isDisabled, nameOf, roleOf, shortText, takesText } from '../elements/naming.ts';
import { elementOf, refFor } from '../elements/refs.ts';
import { scrollPosition } from '../acting/scrolling.ts';
import { pageText } from './text.ts';

const CONTEXT_LEVELS = 6;
const STARTS_A_CHAT = /^new (?:message|chat)|^compose|رسالة جديدة|محادثة جديدة/i;
const MARKS_STAY_MS = 15_000;
const MARK_STYLE =
  'position:fixed;padding:0 3px;border-radius:3px;background:#ff4f8b;color:#1d2023;font:bold 12px/14px sans-serif';

interface PageElement {
  ref: number;
  role: string;
  name: string;
  inView: boolean;
  frame?: string;
  disabled?: true;
  checked?: true;
  messageBox?: true;
  /** On a control that could be taken for the message box. */
  extra?: string;
  /** What tells it from others of the same name. */
  context?: string;
}

export interface Description {
  scroll: { y: number; height: number };
  attached: AttachedFile[];
  /** Rises whenever the page's text or a field's value has changed, also from one page to the next. */
  version: number;
  elements: PageElement[];
  dropped: number;
}

let marks: HTMLElement | undefined;
let content = '';
let version = 0;

function contentVersion(): number {
  const values = selectAll('input, textarea, select').map((field) =>
    field instanceof HTMLInputElement ||
    field instanceof HTMLTextAreaElement ||
    field instanceof HTMLSelectElement
      ? [field.value, isChecked(field)]
      : null,
  );
  const now = JSON.stringify([pageText(), values]);
  if (now !== content) version = Math.max(version + 1, Date.now());
  content = now;
  return version;
}

/** The nearest words around an element that are not its own. */
function contextOf(element: Element): string | undefined {
  const own = textOf(element);
  const around = lineage(element)
    .drop(1)
    .take(CONTEXT_LEVELS)
    .map((outer) => textOf(outer).replace(own, '').trim())
    .find(Boolean);
  return around && shortText(around);
}

function couldPassForMessageBox(element: Element): boolean {
  return takesText(element) ? isSearch(element) : STARTS_A_CHAT.test(nameOf(element));
}

export function describe(limit: number): Description {
  const controls = visibleControls();
  const messageBox = messageBoxAmong(controls);
  const listed = preferInView(controls, limit, isInView);
  const named = listed.map((element) => ({ element, role: roleOf(element), name: nameOf(element) }));
  const identity = ({ role, name }: { role: string; name: string }) => `${role} ${name.toLowerCase()}`;
  const namesakes = Map.groupBy(named, identity);
  const elements = named.map(({ element, ...naming }): PageElement => ({
    ref: refFor(element, naming.name),
    ...naming,
    inView: isInView(element),
    disabled: isDisabled(element) || undefined,
    checked: isChecked(element) || undefined,
    messageBox: element === messageBox || undefined,
    extra: messageBox && element !== messageBox && couldPassForMessageBox(element) ? 'a' : undefined,
    context: namesakes.get(identity(naming))?.length === 1 ? undefined : contextOf(element),
  }));
  return {
    scroll: scrollPosition(),
    attached: attachedFiles(),
    version: contentVersion(),
    elements,
    dropped: controls.length - listed.length,
  };
}

export function clearMarks(): void {
  marks?.remove();
}

export function drawMarks(refs: number[]): void {
  clearMarks();
  const layer = document.createElement('div');
  // A popover lies above everything, open dialogs too.
  layer.popover = 'manual';
  layer.style.cssText = 'all:initial;position:fixed;pointer-events:none';
  for (const ref of refs) {
    const element = elementOf(ref);
    if (!element) continue;
    const { left, top } = faceOf(element).getBoundingClientRect();
    const mark = layer.appendChild(document.createElement('span'));
    mark.textContent = String(ref);
    mark.style.cssText = `${MARK_STYLE};left:${Math.max(0, left - 6)}px;top:${Math.max(0, top - 8)}px`;
  }
  marks = document.documentElement.appendChild(layer);
  layer.showPopover();
  setTimeout(() => layer.remove(), MARKS_STAY_MS);
}
