// What stands around a control: the fields that a press sends along, the question that it answers, and the page's own words.
// A button may be called "Save" or "OK", and only these tell what comes of it.
import { turnsDown } from '../../../src/shared/agent/safety/consent-page.ts';
import { riskyWordsIn } from '../../../src/shared/agent/safety/outward-names.ts';
import { isShown, lineage, parentOf, selectAll } from '../elements/dom.ts';
import { digitsApart, drawnText } from '../elements/drawn-text.ts';
import { isSecret } from '../elements/secrets.ts';
import { nameOf, roleOf } from '../elements/naming.ts';
import { describeField } from '../reading/form-reading.ts';

const ASKS = 'dialog, [role=dialog], [role=alertdialog]';
/** A page can do without a form, and send what stands in one of these. */
const HOLDS_FIELDS = `form, fieldset, [role=form], ${ASKS}`;
const FIELD = 'input, select, textarea, [contenteditable]:not([contenteditable=false])';
const BUTTON = 'button, [role=button], input:is([type=submit], [type=button])';
/** What belongs together on a page. */
const PART = `${ASKS}, section, article, aside, main, li, tr, [role=listitem], [role=row], body`;
/** So that a page with thousands answers soon. */
const MAX_CONTROLS = 60;
const MAX_FIELDS = 12;
const MAX_VALUE_CHARS = 240;
/** Hidden fields mostly hold what only the site understands. Whom it will reach is none of that. */
const NAMES_SOMEBODY = /^\S+@\S+\.\w+$/;

function saidOf(field: Element): string[] {
  if (field instanceof HTMLInputElement && field.type === 'hidden')
    return NAMES_SOMEBODY.test(field.value) ? [`${field.name}: ${field.value}`] : [];
  if (isSecret(field) || roleOf(field) === 'button') return [];
  const { name, kind, value = '', empty } = describeField(field);
  if (empty || !value) return [];
  return [kind === 'checkbox' ? name : `${name}: ${value.slice(0, MAX_VALUE_CHARS)}`];
}

/** A field to a line, as it is called and with what it holds. */
export function fieldsSentBy(control: Element, form: HTMLFormElement | null): string {
  const holder = form ?? control.closest(HOLDS_FIELDS);
  if (!holder) return '';
  const fields = form ? Array.from(form.elements) : selectAll(FIELD, holder);
  return [...new Set(fields.flatMap(saidOf))].slice(0, MAX_FIELDS).join('\n');
}

/** What the page itself says there, and no control. */
function wordsIn(part: Element): string {
  const leftOut = selectAll(`${FIELD}, ${BUTTON}`, part).slice(-MAX_CONTROLS);
  return drawnText(part, digitsApart(part), { leftOut })
    .replace(/[^\S\n]+/g, ' ')
    .trim();
}

export interface Around {
  /** All that the page itself says in that part of it, however long. */
  beside: string;
  /** So it answers what is asked there. */
  inDialog: boolean;
  /** It is the button that all this is about, by its place. */
  isMeant: boolean;
}

/** The part of the page that the control belongs to: as far out as nothing else is sent, until something is said there. */
export function aroundOf(control: Element): Around {
  const own = control.closest('form');
  let part = control;
  let beside = '';
  for (const outer of lineage(parentOf(control))) {
    if (selectAll('form', outer).some((form) => form !== own)) break;
    part = outer;
    beside = outer.matches(PART) ? wordsIn(outer) : '';
    if (beside) break;
  }
  const buttons = selectAll(BUTTON, part)
    .slice(-MAX_CONTROLS)
    .filter((button) => isShown(button) && !turnsDown(nameOf(button)));
  const isMeant = buttons.slice(-2).includes(control);
  const others = isMeant ? buttons.filter((button) => button !== control) : [];
  return {
    beside: beside || wordsIn(part),
    inDialog: part.closest(ASKS) !== null,
    isMeant: isMeant && !others.some((button) => riskyWordsIn(nameOf(button)).length > 0),
  };
}
