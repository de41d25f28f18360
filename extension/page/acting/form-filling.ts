// Giving one field a value, in the way that its kind takes one.
import { find } from '../elements/controls.ts';
import { isShown, selectAll } from '../elements/dom.ts';
import { describeField, OWN_LIST, radioGroup } from '../reading/form-reading.ts';
import {
  bestNamed,
  isChecked,
  isDisabled,
  isEditor,
  isTextField,
  nameOf,
  shownNameOf,
} from '../elements/naming.ts';
import { noteFilled } from './filled-forms.ts';
import { press } from './pointing.ts';
import { bringIntoView } from './scrolling.ts';
import { announceChange, fillText, isLocked, setValue, writeInEditor } from './typing.ts';

const YES = /^(?:yes|true|on|checked|1|نعم)$/i;
const NO = /^(?:no|false|off|unchecked|0|لا|)$/i;
const CHOICES_SHOWN = 12;

interface Filling {
  ref: number;
  value: string;
}

/** Part of a name will do only when it leaves no doubt. */
function choose<T extends Element>(choices: readonly T[], wanted: string, name: (choice: T) => string): T {
  const usable = choices.filter((choice) => !isDisabled(choice));
  const byValue = usable.find((choice) => choice.getAttribute('value') === wanted);
  const named = bestNamed(usable, wanted, name);
  const isClear = new Set(named.map(name)).size === 1;
  const isExact = named[0] && name(named[0]).toLowerCase() === wanted.toLowerCase();
  const chosen = isExact ? named[0] : (byValue ?? (isClear ? named[0] : undefined));
  if (chosen) return chosen;
  const offered = (named.length > 0 ? named : usable).slice(0, CHOICES_SHOWN).map(name);
  throw new Error(`"${wanted}" is not one of: ${offered.join(' | ')}`);
}

function select(field: HTMLSelectElement, value: string): void {
  const wanted = field.multiple ? value.split(',') : [value];
  const options = Array.from(field.options);
  const chosen = wanted.map((one) => choose(options, one.trim(), ({ label }) => label));
  for (const option of options) option.selected = chosen.includes(option);
  announceChange(field);
}

function tick(box: Element, value: string): void {
  if (!YES.test(value) && !NO.test(value)) throw new Error('a check box takes "yes" or "no"');
  if (isChecked(box) === YES.test(value)) return;
  press(box);
  if (box instanceof HTMLInputElement && box.checked !== YES.test(value))
    throw new Error('the page put it back');
}

/** The browser itself moves it to the nearest value that it can take. */
function slide(slider: HTMLInputElement, value: string): void {
  if (!value.trim() || !Number.isFinite(Number(value))) throw new Error('it takes a number');
  setValue(slider, value);
}

/** Answers true when a list was opened, from which `pickOption` must still choose. */
export function fillField({ ref, value }: Filling): boolean {
  const field = find({ ref });
  const { kind, locked } = describeField(field);
  if (locked) throw new Error('it is locked');
  if (kind === 'file') throw new Error('a file is added with page.attach');
  bringIntoView(field);
  noteFilled(field);
  if (kind === OWN_LIST) {
    if (field.getAttribute('aria-expanded') !== 'true') press(field);
    if (isTextField(field) && !isLocked(field)) setValue(field, value);
    return true;
  }
  if (field instanceof HTMLSelectElement) select(field, value);
  else if (kind === 'checkbox') tick(field, value.trim());
  else if (kind === 'radio') tick(choose(radioGroup(field), value, shownNameOf), 'yes');
  else if (isEditor(field)) writeInEditor(field, value, { replace: true });
  else if (isTextField(field)) fillText(field, value);
  else if (field instanceof HTMLInputElement) slide(field, value);
  return false;
}

/** Throws while the open list does not offer the value. */
export function pickOption(value: string): string {
  const options = selectAll('[role=option]').filter(isShown);
  if (options.length === 0) throw new Error(`its list offered nothing for "${value}"`);
  const option = choose(options, value, nameOf);
  const name = nameOf(option);
  bringIntoView(option);
  press(option);
  return name;
}

/** Many forms check a field as it is left. Gives what it now shows, which for a password is nothing. */
export function leaveField(ref: number): string | undefined {
  const field = find({ ref });
  if (field instanceof HTMLElement) field.blur();
  return describeField(field).value;
}
