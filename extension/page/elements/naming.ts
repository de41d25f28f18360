// What a control is and what it is called, much as a screen reader would say it. Never what a field holds.
import { escapeRegExp } from '../../../src/shared/text/strings.ts';
import { BUTTON, lineage, parentOf, referredTo, selectAll, squeeze } from './dom.ts';
import { drawnText, textOf } from './drawn-text.ts';

const MAX_NAME_CHARS = 80;
const FIELD = `input:not([type=hidden], [type=submit], [type=button]), select, textarea,
  [contenteditable], [role=radio], [role=checkbox], [role=switch]`;

const INPUT_ROLES: Partial<Record<string, string>> = {
  button: 'button',
  submit: 'button',
  reset: 'button',
  image: 'button',
  file: 'button',
  checkbox: 'checkbox',
  radio: 'radio',
  range: 'slider',
  search: 'searchbox',
};
const TAG_ROLES: Partial<Record<string, string>> = { a: 'link', select: 'combobox', textarea: 'textbox' };

export type TextField = HTMLInputElement | HTMLTextAreaElement;
export type NativeField = TextField | HTMLSelectElement;

export function isNativeField(element: Element): element is NativeField {
  return element.matches('input, textarea, select');
}

export function isTextField(element: Element): element is TextField {
  if (element instanceof HTMLTextAreaElement) return true;
  return element instanceof HTMLInputElement && (element.type === 'search' || !INPUT_ROLES[element.type]);
}

export function isEditor(element: Element): element is HTMLElement {
  return element instanceof HTMLElement && element.isContentEditable;
}

/** How a value has to be written for fields that show it to the person in another form. */
const WRITTEN_AS: Partial<Record<string, string>> = {
  date: '2027-01-31',
  'datetime-local': '2027-01-31T14:30',
  month: '2027-01',
  week: '2027-W04',
  time: '14:30',
  color: '#2d7dd2',
};

export function writtenAs(element: Element): string | undefined {
  return element instanceof HTMLInputElement ? WRITTEN_AS[element.type] : undefined;
}

export function takesText(element: Element): boolean {
  return isTextField(element) || isEditor(element);
}

export function roleOf(element: Element): string {
  const given = /^[a-z]+/.exec(element.getAttribute('role') ?? '')?.[0];
  if (given) return given;
  if (element instanceof HTMLInputElement) return INPUT_ROLES[element.type] ?? 'textbox';
  return TAG_ROLES[element.localName] ?? (isEditor(element) ? 'textbox' : 'button');
}

/** A label can wrap its field, whose options or text are no part of the name. */
function labelText(label: Node): string {
  if (label instanceof Element && isNativeField(label)) return '';
  return label instanceof Text ? label.data : Array.from(label.childNodes, labelText).join('');
}

/**
 * The words of the closest part of the page that holds these fields and no other one, such as the question that they answer.
 * Their own `labels` and buttons are no part of it.
 */
export function wordsAround(fields: readonly Element[], labels: readonly Element[] = []): string {
  for (const outer of lineage(fields[0] ? parentOf(fields[0]) : null)) {
    // Among thousands the first one mostly tells.
    const first = outer.querySelector(FIELD);
    if (first && !fields.includes(first)) return '';
    if (selectAll(FIELD, outer).some((field) => !fields.includes(field))) return '';
    const legend = textOf(outer.querySelector('legend'));
    if (legend) return legend;
    const leftOut = [...fields, ...labels];
    if (!squeeze(drawnText(outer, new Map(), { leftOut }))) continue;
    return squeeze(
      drawnText(outer, new Map(), { leftOut: [...leftOut, ...selectAll(`${BUTTON}, a`, outer)] }),
    );
  }
  return '';
}

function* namesOf(element: Element): Generator<string | null | undefined> {
  yield referredTo(element, 'aria-labelledby').map(labelText).join(' ');
  yield element.getAttribute('aria-label');
  if (isNativeField(element) || element instanceof HTMLButtonElement) {
    yield Array.from(element.labels ?? [], labelText).join(' ');
  }
  if (element instanceof HTMLInputElement && element.matches('[type=button], [type=submit], [type=reset]')) {
    yield element.value || element.type;
  }
  if (!isNativeField(element) && !isEditor(element)) yield textOf(element);
  for (const attribute of ['placeholder', 'aria-placeholder', 'data-placeholder', 'title', 'alt']) {
    yield element.getAttribute(attribute);
  }
  const picture = element.querySelector('img[alt], [aria-label], svg title');
  yield picture?.getAttribute('alt') ?? picture?.getAttribute('aria-label') ?? picture?.textContent;
  yield element.getAttribute('name') ?? element.getAttribute('id');
}

/** One line without double quotes, because it is written between them. */
export function shortText(text: string): string {
  return text.replaceAll('"', "'").slice(0, MAX_NAME_CHARS).toWellFormed();
}

/** However long it is. */
export const wholeNameOf = (element: Element): string => namesOf(element).map(squeeze).find(Boolean) ?? '';

export const nameOf = (element: Element): string => shortText(wholeNameOf(element));

/** In a table of fields, what stands at the head of its row and of its column. */
function headsOf(field: Element): string {
  const cell = field.closest('td');
  const [row, top] = [cell?.closest('tr'), cell?.closest('table')?.rows[0]];
  const head = cell && top?.cells[cell.cellIndex];
  // Merged cells would move the columns.
  if (!head?.matches('th') || row?.cells.length !== top?.cells.length) return '';
  const first = row?.cells[0] === cell ? null : row?.cells[0];
  const heads = [first, head].map((each) => textOf(each));
  return heads.every(Boolean) ? heads.join(', ') : '';
}

/** Many forms have their labels only beside their fields, as in the cells of a table, and a name that is for the site alone. */
export function shownNameOf(element: Element): string {
  const name = nameOf(element);
  if (!element.matches(FIELD) || ![element.getAttribute('name'), element.id].includes(name)) return name;
  const beside = wordsAround([element]) || headsOf(element);
  return beside && beside.length <= MAX_NAME_CHARS ? shortText(beside) : name;
}

export function isDisabled(element: Element): boolean {
  return element.matches(':disabled, [aria-disabled=true]');
}

export function isChecked(element: Element): boolean {
  return element.matches('input:checked, [aria-checked=true], [aria-pressed=true], [aria-selected=true]');
}

/** Names are compared without case, spacing, or the marks that labels end in. */
export function plainName(text: string): string {
  return squeeze(text.replaceAll('"', "'").replace(/[*:]/g, ' ')).toLowerCase();
}

/** The items with exactly this name, or else those whose name holds it, shortest first. */
export function bestNamed<T>(items: readonly T[], wanted: string, name: (item: T) => string): T[] {
  const key = plainName(wanted);
  if (!key) return [];
  // "Age" is no part of "Message".
  const asWords = new RegExp(`(?<![a-z\\d])${escapeRegExp(key)}(?![a-z\\d])`);
  const holding = items
    .map((item) => ({ item, plain: plainName(name(item)) }))
    .filter(({ plain }) => asWords.test(plain))
    .toSorted((one, other) => one.plain.length - other.plain.length);
  const exact = holding.filter(({ plain }) => plain === key);
  return (exact.length > 0 ? exact : holding).map(({ item }) => item);
}
