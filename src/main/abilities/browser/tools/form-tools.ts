// Typing into one field, and reading or filling a whole form.
import { actOfPress, UNREAD } from '../../../../shared/agent/safety/press.ts';
import { givesAway } from '../../../../shared/credentials/secret-fields.ts';
import { quoting } from '../../../../shared/agent/step-words.ts';
import type { Press } from '../../../../shared/agent/tool-facts.ts';
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  isRecord,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { pressedInPage } from '../../../agent/loop/pressed-in-page.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { succeeded } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import type { Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { maskedRequest } from '../../credentials/secrets/detector.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { renderPageState } from '../pages/page-state-text.ts';
import { aimOf, browser, withAnswer } from './page-command.ts';

const FORM_MS = 30_000;
const FILL_MS = 25_000;
const FORM_CHARS_SHOWN = 14_000;

const NO_FIELDS =
  'no fillable fields were found, in this page or in anything embedded in it — use page.state to see what is here';
const HOW_TO_FILL =
  'Fill it in ONE call: page.form with {"values": {"<field name>": "<value>", …}}, with the names exactly as written above.';
const SAME_NAMES =
  'Where two fields share a name, key them by ref instead: {"values": {"#12": "Rowan"}} names exactly one field.';
const OPENS_LIST =
  'A choice that opens its own list has no options printed: give it the value you want, and it is opened, filtered and picked from.';

const type: Tool = {
  name: 'page.type',
  summary: serverPrompt('tool.page.type', 1),
  args: '{ "ref": 3, "text": "https://…", "submit": true } or { "target": "Search", "text": "…" }',
  step: quoting('type into "{name}"', 'type on the page', 'target'),
  words: 'written',
  inTab: 'changes',
  actionClass: 'write',
  verifier: unverified('text in a field does not show that the site has taken it'),
  lane: 'browser',
  tabScoped: true,
  paths: 'none',
  lock: 'none',
  app: 'browser',
  sends: 'types',
  async pressed(args) {
    const field = aimOf(args, 'target', 'selector');
    const press =
      args.submit || /\n\s*$/.test(str(args.text)) ? await pressedInPage(field, { enter: true }) : null;
    // A line break at the end sends a chat message, but submits no form.
    const isPressed = args.submit || press?.label === 'Send' || press?.unseen;
    const act = isPressed && press && actOfPress(press);
    // The page knows a secret as soon as it is typed, whatever Enter does after that.
    if (press?.unseen || press?.gone || (act && act !== UNREAD)) return press;
    const askPage = () => pressedInPage(field, { enter: true, types: true });
    const told = await toldBy({ [str(args.target)]: args.text }, askPage);
    return isPressed && told?.does !== 'tells' ? press : told;
  },
  run: (args) =>
    browser('page.type', {
      ...aimOf(args, 'target', 'selector'),
      text: str(args.text),
      submit: Boolean(args.submit),
    }),
};

function fieldLine(field: UnknownRecord): string {
  const traits = [asString(field.kind), field.required && 'required', field.locked && 'locked'].filter(
    Boolean,
  );
  const options = asStrings(field.options);
  const pieces = [
    `#${toText(field.ref)} ${asString(field.name)}`,
    `(${traits.join(', ')})`,
    toText(field.value) && `= ${JSON.stringify(field.value)}`,
    options.length > 0 && `one of: ${options.join(' | ')}`,
    field.accepts && `accepts ${toText(field.accepts)}`,
    field.hint && `hint: ${toText(field.hint)}`,
    field.writtenAs && `written as ${toText(field.writtenAs)}`,
    field.maxLength && `max ${toText(field.maxLength)} chars`,
  ];
  return `- ${pieces.filter(Boolean).join('  ')}`;
}

function renderForm(form: UnknownRecord): ToolResult {
  const fields = asList(form.fields).map(asRecord);
  if (fields.length === 0) return succeeded(NO_FIELDS);
  const buttons = asList(form.buttons)
    .map(asRecord)
    .map(({ ref, name }) => `[${toText(ref)}] "${asString(name)}"`);
  const names = new Set(fields.map(({ name }) => asString(name).toLowerCase()));
  const isFilledIn = fields.every(({ empty, locked }) => !empty || locked);
  const howTo = !isFilledIn && [
    HOW_TO_FILL,
    names.size < fields.length && SAME_NAMES,
    fields.some(({ kind }) => asString(kind).includes('own list')) && OPENS_LIST,
  ];
  const paragraphs = [
    [`${fields.length} fields on this form:`, ...fields.map(fieldLine)].join('\n'),
    buttons.length > 0 && `buttons: ${buttons.join(', ')}`,
    howTo && howTo.filter(Boolean).join(' '),
  ];
  return { ok: true, text: clip(paragraphs.filter(Boolean).join('\n\n'), FORM_CHARS_SHOWN) };
}

function renderFilling(filling: UnknownRecord): ToolResult {
  const results = asList(filling.results).map(asRecord);
  const stillNeeded = asStrings(filling.stillNeeded);
  const lines = results.map(({ ok, field, value, why }) =>
    ok
      ? `  ok    ${asString(field)} = ${JSON.stringify(value ?? '')}`
      : `  FAILED ${asString(field)} — ${asString(why)}`,
  );
  if (stillNeeded.length > 0) {
    lines.push(`Still empty and required: ${stillNeeded.join(', ')}. Do not submit until these are filled.`);
  }
  return {
    ok: results.every(({ ok }) => ok),
    ...(isRecord(filling.state) && { state: { surface: 'page', text: renderPageState(filling.state) } }),
    text: [`filled ${asNumber(filling.filled)} of ${asNumber(filling.of)} fields:`, ...lines].join('\n'),
  };
}

const TICKED = /^(?:yes|true|on|checked|1|نعم)$/i;

/** Ticking "I agree to pay" commits the person before any button is pressed. */
const commitsTo = ([field, value]: [string, unknown]): boolean =>
  TICKED.test(toText(value).trim()) && actOfPress({ label: field, does: 'chooses' }) !== null;

/** The numbers of cards, passwords and the like. */
function secretsIn(values: UnknownRecord): Press | null {
  const isSecret = (line: string) => maskedRequest(line) !== line;
  const names = Object.entries(values).flatMap(([name, value]) =>
    givesAway(name, value) || isSecret(`${name}: ${toText(value)}`) ? name : [],
  );
  return names.length > 0 ? { label: names.join(', '), does: 'tells' } : null;
}

/**
 * The secrets that a page gets with these values. A field may hide what is typed without being called a password, and only the page
 * knows whose it is.
 */
export async function toldBy(
  values: UnknownRecord,
  askPage: () => Promise<Press | null>,
): Promise<Press | null> {
  const isFilled = Object.values(values).some((value) => toText(value).trim() !== '');
  const byPage = isFilled ? await askPage() : null;
  if (byPage?.unseen || byPage?.gone) return byPage;
  const isKept = byPage?.does === 'chooses';
  const labels = [secretsIn(values), isKept ? null : byPage].flatMap(
    (press) => press?.label.split(', ') ?? [],
  );
  const label = [...new Set(labels)].filter(Boolean).join(', ');
  if (label) return { label, does: 'tells', ...(byPage?.site && { site: byPage.site }) };
  // The page says of itself that it keeps each change at once, or nothing there would send it.
  const given = Object.entries(values).map(([name, value]) => `${name}: ${toText(value)}`);
  return isKept ? { ...byPage, label: given.join(', ') } : null;
}

async function pressedByFilling(args: UnknownRecord): Promise<Press | null> {
  const values = asRecord(args.values);
  const choice = Object.entries(values).find(commitsTo);
  if (choice) return { label: choice.map(toText).join(': '), pays: true };
  return toldBy(values, () => pressedInPage({ ...aimOf(args, 'selector'), fields: Object.keys(values) }));
}

const form: Tool = {
  name: 'page.form',
  summary: serverPrompt('tool.page.form', 1),
  args: '{} to read it, then { "values": { "First name": "Rowan", "Country": "Egypt", "I agree": "yes" } }',
  step: ({ values }) => ({ text: values ? 'fill in the form' : 'read the form' }),
  words: 'written',
  inTab: 'changes',
  actionClass: 'write',
  verifier: unverified('filled fields do not show that the site has taken the form'),
  lane: 'browser',
  paths: 'none',
  lock: 'none',
  app: 'browser',
  sends: 'types',
  pressed: pressedByFilling,
  run(args) {
    const params = aimOf(args, 'selector');
    const { values } = args;
    return isRecord(values)
      ? withAnswer('page.form', { ...params, values, timeoutMs: FILL_MS }, FORM_MS, renderFilling)
      : withAnswer('page.form', params, FORM_MS, renderForm);
  },
};

export const formTools = [type, form];
