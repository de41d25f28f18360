// What stands around a control: the fields that a press sends along, the question that it answers, and the page's own words.
// A button may be called "Save" or "OK", and only these tell what comes of it.
import { isShown, lineage, parentOf, selectAll, squeeze } from '../elements/dom.ts';
import { digitsApart, drawnText } from '../elements/drawn-text.ts';
import { isSecret } from '../elements/secrets.ts';
import { nameOf, roleOf, wholeNameOf } from '../elements/naming.ts';
import { describeField, valueOf } from '../reading/form-reading.ts';
import { readFrom } from '../reading/text.ts';
import { cutText } from '../../../src/shared/text/cut.ts';

const ASKS = 'dialog, [role=dialog], [role=alertdialog]';
const FIELD = 'input, select, textarea, [contenteditable]:not([contenteditable=false])';
const BUTTON = 'button, [role=button], input:is([type=submit], [type=button])';
/** What belongs together on a page. */
const PART = `${ASKS}, section, article, aside, main, li, tr, [role=listitem], [role=row], body`;
/** So that a page with thousands answers soon. */
const MAX_CONTROLS = 60;
const MAX_BEHIND_CHARS = 400;
/** Hidden fields mostly hold what only the site understands. Whom it will reach is none of that. */
const NAMES_SOMEBODY = /^\S+@\S+\.\w+$/;

export const hasButton = (part: Element): boolean => selectAll(BUTTON, part).some(isShown);

function saidOf(field: Element): string[] {
  if (field instanceof HTMLInputElement && field.type === 'hidden')
    return NAMES_SOMEBODY.test(field.value) ? [`${field.name}: ${field.value}`] : [];
  // A page with thousands of empty ones answers soon, too.
  if (isSecret(field) || roleOf(field) === 'button' || !valueOf(field)) return [];
  const { name, kind, empty } = describeField(field);
  if (empty) return [];
  return [kind === 'checkbox' ? wholeNameOf(field) || name : `${name}: ${squeeze(valueOf(field))}`];
}

/** What the page itself says there, and no control. */
function wordsIn(part: Element): string {
  const leftOut = selectAll(`${FIELD}, ${BUTTON}`, part).slice(-MAX_CONTROLS);
  return drawnText(part, digitsApart(part), { leftOut })
    .replace(/[^\S\n]+/g, ' ')
    .trim();
}

/** The part of the page that the control belongs to: as far out as nothing else is sent, until something is said there. */
function partAround(control: Element): { part: Element; said: string } {
  const own = control.closest('form');
  let part = control;
  for (const outer of lineage(parentOf(control))) {
    if (selectAll('form', outer).some((form) => form !== own && isShown(form))) break;
    part = outer;
    const said = outer.matches(PART) ? wordsIn(outer) : '';
    if (said) return { part, said };
  }
  return { part, said: wordsIn(part) };
}

/** What a press sends along, a field to a line, and all that the page itself says there, however long. */
export function aroundOf(control: Element, form: HTMLFormElement | null) {
  const { part, said } = partAround(control);
  const fields = form ? Array.from(form.elements) : selectAll(FIELD, part);
  // A dialog does not say again what it is about.
  const page = control.closest(ASKS) ? cutText(readFrom('').text, MAX_BEHIND_CHARS) : '';
  const name = wholeNameOf(control);
  return {
    // What a long name ends in is nowhere else.
    beside: name === nameOf(control) ? said : `${name}\n${said}`,
    fills: [...new Set(fields.flatMap(saidOf))].join('\n'),
    behind: `${document.title}\n${page}`.trim(),
  };
}
