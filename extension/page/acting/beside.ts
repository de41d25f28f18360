// What stands beside a control: the fields that a press sends along, the question that it answers, and the page's own words.
// A button may be called "Save" or "OK", and only these tell what comes of it.
import { selectAll, squeeze } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';
import { isSecret } from '../elements/secrets.ts';
import { nameOf, roleOf } from '../elements/naming.ts';
import { describeField } from '../reading/form-reading.ts';

const ASKS = 'dialog, [role=dialog], [role=alertdialog]';
/** A page can do without a form, and send what stands in one of these. */
const HOLDS_FIELDS = `form, fieldset, [role=form], ${ASKS}`;
const FIELD = 'input, select, textarea, [contenteditable]:not([contenteditable=false])';
const MAX_FIELDS = 12;
const MAX_BESIDE_CHARS = 240;
/** Hidden fields mostly hold what only the site understands. Whom it will reach is none of that. */
const NAMES_SOMEBODY = /^\S+@\S+\.\w+$/;

function saidOf(field: Element): string[] {
  if (field instanceof HTMLInputElement && field.type === 'hidden')
    return NAMES_SOMEBODY.test(field.value) ? [`${field.name}: ${field.value}`] : [];
  if (isSecret(field) || roleOf(field) === 'button') return [];
  const { name, kind, value = '', empty } = describeField(field);
  if (empty || !value) return [];
  return [kind === 'checkbox' ? name : `${name}: ${value.slice(0, MAX_BESIDE_CHARS)}`];
}

/** A field to a line, as it is called and with what it holds. */
export function fieldsSentBy(control: Element, form: HTMLFormElement | null): string {
  const holder = form ?? control.closest(HOLDS_FIELDS);
  if (!holder) return '';
  const fields = form ? Array.from(form.elements) : selectAll(FIELD, holder);
  return [...new Set(fields.flatMap(saidOf))].slice(0, MAX_FIELDS).join('\n');
}

/** The last question in the box that the control closes. */
export function questionAnsweredBy(control: Element): string {
  const sentences = textOf(control.closest(ASKS)).split(/(?<=[.!?؟？])\s+/);
  return sentences.findLast((sentence) => /[?؟？]$/.test(sentence)) ?? '';
}

/** A sentence that speaks of a button mostly stands above it, and keeps its words. */
function withoutLast(text: string, name: string): string {
  const at = text.lastIndexOf(name);
  return at < 0 ? text : `${text.slice(0, at)} ${text.slice(at + name.length)}`;
}

/** Without what the controls in it are called, and the choices that a list offers. */
function plainWords(outer: Element): string {
  const controls = selectAll(`${FIELD}, button, a, [role=button]`, outer);
  const names = [...controls.map(nameOf), ...selectAll('select', outer).map(textOf)]
    .filter(Boolean)
    .toSorted((one, other) => other.length - one.length);
  return squeeze(names.reduce(withoutLast, textOf(outer)));
}

/** What the page itself says around a control, as far out as that stays short. With `form`, also of no other form. */
export function wordsBeside(control: Element, form?: HTMLFormElement): string {
  let beside = '';
  for (let outer = control.parentElement; outer; outer = outer.parentElement) {
    const holdsOthers = form && selectAll('form', outer).some((other) => other !== form);
    if (holdsOthers || textOf(outer).length > MAX_BESIDE_CHARS) break;
    beside = plainWords(outer);
  }
  return beside;
}
