// Reading and filling a form, wherever in the page's frames its fields are.
import { orElse } from '../../../src/shared/basics/attempt.ts';
import { errorMessage } from '../../../src/shared/basics/errors.ts';
import {
  asNumber,
  asString,
  isRecord,
  toText,
  type UnknownRecord,
} from '../../../src/shared/basics/records.ts';
import { sleep } from '../../../src/shared/basics/time.ts';
import type { Pressed } from '../../page/acting/pressed.ts';
import type { FormField } from '../../page/reading/form-reading.ts';
import { bestNamed } from '../../page/elements/naming.ts';
import { type Frame, Page } from '../frames.ts';
import { stateOf } from './reading.ts';

const LIST_WAIT_MS = 3000;
const LIST_POLL_MS = 150;

type PlacedField = FormField & { frame: Frame };

async function fieldsOf(page: Page, selector: string): Promise<PlacedField[]> {
  const readings = await page.askAll('readForm', selector);
  return readings.flatMap(({ frame, value }) => value.fields.map((field) => ({ ...field, frame })));
}

function fieldCalled(fields: readonly PlacedField[], key: string): PlacedField {
  const [field, ...others] = /^#\d+$/.test(key)
    ? fields.filter(({ ref }) => `#${ref}` === key)
    : bestNamed(fields, key, ({ name }) => name);
  if (!field) throw new Error('there is no such field');
  if (others.length === 0) return field;
  const candidates = [field, ...others].map(({ ref, name }) => `#${ref} ${name}`);
  throw new Error(`it could be ${candidates.join(' or ')} — key it by ref`);
}

/** What comes of filling in the named fields: the page gets to know a password, or keeps a change at once. */
export async function pressedByFilling(
  page: Page,
  selector: string,
  keys: readonly string[],
): Promise<Pressed> {
  const fields = await fieldsOf(page, selector);
  const named = keys.flatMap((key) => orElse(() => fieldCalled(fields, key), []));
  const hidden = named.filter(({ kind }) => kind === 'password');
  const site = URL.parse(page.tab.url ?? '')?.hostname;
  const told: Pressed = { name: hidden.map(({ name }) => name).join(', '), does: 'tells', site };
  if (hidden.length > 0) return told;
  const effects = await Promise.all(
    named.map(({ frame, ref }) => page.ask(frame, 'pressed', { target: { ref }, enter: false, fills: true })),
  );
  const [kept, ...others] = effects.filter(({ name, beside }) => name && beside);
  const beside = [...new Set([kept, ...others].map((effect) => effect?.beside))].join('\n');
  return kept ? { ...kept, beside } : told;
}

/** A list may have to be fetched before it offers anything. */
async function pickFromList(page: Page, frame: Frame, value: string): Promise<string> {
  const deadline = Date.now() + LIST_WAIT_MS;
  for (;;) {
    await sleep(LIST_POLL_MS);
    try {
      return await page.ask(frame, 'pickOption', value);
    } catch (error) {
      if (Date.now() > deadline) throw error;
    }
  }
}

/** Gives what the field shows afterwards. */
async function fillOne(
  page: Page,
  { frame, ref, kind }: PlacedField,
  value: string,
): Promise<string | undefined> {
  if (await page.ask(frame, 'fillField', { ref, value })) return pickFromList(page, frame, value);
  const shown = await page.ask(frame, 'leaveField', ref);
  if (kind === 'password') return '(hidden)';
  if (value && !shown) throw new Error('the page emptied it again');
  return shown;
}

async function fill(page: Page, selector: string, values: UnknownRecord, timeoutMs: number) {
  const deadline = Date.now() + timeoutMs;
  const results = [];
  const filled = new Set<number>();
  for (const [key, given] of Object.entries(values)) {
    try {
      if (Date.now() > deadline) throw new Error('time ran out before this field');
      // Read afresh, because one answer can make the next field appear.
      const field = fieldCalled(await fieldsOf(page, selector), key);
      const value = Array.isArray(given) ? given.map(toText).join(',') : toText(given);
      results.push({ ok: true, field: field.name || key, value: await fillOne(page, field, value) });
      // A list of the page's own may show its choice beside its box, which then looks empty.
      if (value && field.kind.startsWith('choice')) filled.add(field.ref);
    } catch (error) {
      results.push({ ok: false, field: key, why: errorMessage(error) });
    }
  }
  const fields = await fieldsOf(page, selector).catch(() => []);
  return {
    results,
    filled: results.filter(({ ok }) => ok).length,
    of: results.length,
    stillNeeded: fields
      .filter(({ ref, required, empty }) => required && empty && !filled.has(ref))
      .map(({ name }) => name),
    // What a click that submits the form is compared with.
    state: await stateOf(page).catch(() => null),
  };
}

export async function form(params: UnknownRecord) {
  const page = await Page.of(params);
  const selector = asString(params.selector);
  if (isRecord(params.values)) return fill(page, selector, params.values, asNumber(params.timeoutMs, 15_000));
  const readings = (await page.askAll('readForm', selector)).map(({ value }) => value);
  return {
    fields: readings.flatMap(({ fields }) => fields),
    buttons: readings.flatMap(({ buttons }) => buttons),
  };
}
