// The fields of a form as a person would list them. A group of radio buttons is one field.
import { visibleControls } from '../elements/controls.ts';
import { isWithin, referredTo, selectAll } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';
import {
  isChecked,
  isEditor,
  isNativeField,
  isTextField,
  nameOf,
  roleOf,
  shortText,
  shownNameOf,
  takesText,
  wordsAround,
  writtenAs,
} from '../elements/naming.ts';
import { refFor } from '../elements/refs.ts';
import { isSecret } from '../elements/secrets.ts';
import { isLocked } from '../acting/typing.ts';

const MAX_OPTIONS = 60;
const MAX_BUTTONS = 12;
const MAX_VALUE_CHARS = 500;
const NO_HELP =
  'input, select, textarea, button, a, label, legend, fieldset, form, [contenteditable], [role], h1, h2, h3, h4, h5, h6';

export const OWN_LIST = 'choice, opens its own list';

export interface FormField {
  ref: number;
  name: string;
  kind: string;
  required: boolean;
  locked: boolean;
  empty: boolean;
  /** Absent for a password. */
  value?: string;
  options?: string[];
  accepts?: string;
  hint?: string;
  maxLength?: number;
  /** An example of the form that its value has to be in. */
  writtenAs?: string;
}

export interface FormReading {
  fields: FormField[];
  buttons: { ref: number; name: string }[];
}

/** Null for a control that is no field. */
function kindOf(element: Element): string | null {
  const role = roleOf(element);
  if (isSecret(element)) return 'password';
  if (element instanceof HTMLSelectElement) return 'choice';
  if (role === 'combobox' || element.matches('[aria-haspopup=listbox]')) return OWN_LIST;
  if (role === 'checkbox' || role === 'switch') return 'checkbox';
  if (role === 'radio') return 'radio';
  if (element instanceof HTMLInputElement)
    return role === 'button' && element.type !== 'file' ? null : element.type;
  return takesText(element) ? 'long text' : null;
}

export function radioGroup(radio: Element): Element[] {
  if (radio instanceof HTMLInputElement && radio.name) {
    return selectAll('input[type=radio]').filter(
      (other) => other instanceof HTMLInputElement && other.name === radio.name && other.form === radio.form,
    );
  }
  const group = radio.closest('[role=radiogroup]');
  return group ? selectAll('[role=radio], input[type=radio]', group) : [radio];
}

function groupName(radio: Element): string {
  const labelled = radio.closest('fieldset, [role=radiogroup]');
  if (labelled?.matches('[aria-label], [aria-labelledby]')) return nameOf(labelled);
  const group = radioGroup(radio);
  const answers = group.flatMap((one) => Array.from((one instanceof HTMLInputElement && one.labels) || []));
  const question = wordsAround(group, answers) || textOf(labelled?.querySelector('legend'));
  return shortText(question || (radio.getAttribute('name') ?? nameOf(radio)));
}

/** However long it is. */
export function valueOf(element: Element, kind = kindOf(element)): string {
  if (kind === 'checkbox') return isChecked(element) ? 'yes' : 'no';
  if (kind === 'radio') return radioGroup(element).filter(isChecked).map(shownNameOf).join();
  if (element instanceof HTMLSelectElement) {
    return Array.from(element.selectedOptions)
      .filter(({ value }) => value)
      .map(({ label }) => label)
      .join(', ');
  }
  if (element instanceof HTMLInputElement && element.files)
    return Array.from(element.files, ({ name }) => name).join(', ');
  return isNativeField(element) ? element.value : textOf(element);
}

function optionsOf(element: Element, kind: string): string[] | undefined {
  if (kind === 'radio') return radioGroup(element).map(shownNameOf);
  if (!(element instanceof HTMLSelectElement)) return undefined;
  const labels = Array.from(element.options)
    .filter(({ value, disabled }) => value && !disabled)
    .map(({ label }) => label);
  return labels.length > MAX_OPTIONS
    ? [...labels.slice(0, MAX_OPTIONS), `(${labels.length - MAX_OPTIONS} more)`]
    : labels;
}

/** The help that stands behind a field, up to the next control. */
function textBehind(field: Element): string {
  const row = field.closest('label') ?? field;
  const next = row.nextElementSibling;
  const isOther = next?.matches(NO_HELP) === true || next?.querySelector(NO_HELP) != null;
  return next && !isOther ? textOf(next) : '';
}

export function describeField(element: Element): FormField {
  const kind = kindOf(element) ?? 'text';
  const value = valueOf(element, kind);
  const name = kind === 'radio' ? groupName(element) : shownNameOf(element);
  const hint =
    referredTo(element, 'aria-describedby').map(textOf).join(' ') ||
    textBehind(element) ||
    element.getAttribute('placeholder');
  return {
    ref: refFor(element),
    name,
    kind,
    required: element.matches(':required, [aria-required=true]'),
    // Such a list often shows its choice in a box that cannot be typed into.
    locked: kind === OWN_LIST ? element.matches(':disabled') : isLocked(element),
    empty: kind === 'checkbox' ? !isChecked(element) : value === '',
    value: kind === 'password' || !value ? undefined : value.slice(0, MAX_VALUE_CHARS),
    options: optionsOf(element, kind),
    accepts: element.getAttribute('accept') ?? undefined,
    hint: hint && hint !== name ? shortText(hint) : undefined,
    maxLength: isTextField(element) && element.maxLength > 0 ? element.maxLength : undefined,
    writtenAs: writtenAs(element),
  };
}

export function readForm(selector: string): FormReading {
  const scopes = selector ? selectAll(selector) : [document.documentElement];
  const controls = visibleControls().filter((control) => scopes.some((scope) => isWithin(control, scope)));
  const standsForItsGroup = (field: Element) =>
    kindOf(field) !== 'radio' || radioGroup(field).find((radio) => controls.includes(radio)) === field;
  const fields = controls.filter((control) => kindOf(control) && standsForItsGroup(control));
  const buttons = controls.filter(
    (control) => roleOf(control) === 'button' && !kindOf(control) && !isEditor(control),
  );
  const inForms = buttons.filter((button) => button.closest('form'));
  return {
    fields: fields.map(describeField),
    buttons: (inForms.length > 0 ? inForms : buttons)
      .slice(-MAX_BUTTONS)
      .map((button) => ({ ref: refFor(button), name: nameOf(button) })),
  };
}
