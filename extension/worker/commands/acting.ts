// Commands that act on a page as a person would.
import {
  asList,
  asRecord,
  asString,
  asStrings,
  isFiniteNumber,
  type UnknownRecord,
} from '../../../src/shared/basics/records.ts';
import { within } from '../../../src/shared/basics/time.ts';
import { fittest, Page, targetOf } from '../frames.ts';
import { afterAction } from '../tabs.ts';
import { pressedByFilling } from './forms.ts';
import { openTab } from './tab-commands.ts';

/** A page's alert or confirm box stops its scripts until the person answers it. */
const BLOCKED_AFTER_MS = 6000;

export async function click(params: UnknownRecord) {
  const page = await Page.of(params);
  const target = targetOf(params);
  const done = await within(BLOCKED_AFTER_MS, page.ask(await page.frameWith(target), 'click', target), null);
  if (!done)
    throw new Error(
      'the page stopped answering at the click — it may be showing a dialog that the user must answer',
    );
  const { opens, ...clicked } = done;
  if (opens)
    return { ...clicked, opened: await openTab({ url: opens, background: params.background, wait: false }) };
  return { ...clicked, ...(await afterAction(page.tab)) };
}

export async function hover(params: UnknownRecord) {
  const page = await Page.of(params);
  const target = targetOf(params);
  return page.ask(await page.frameWith(target), 'hover', target);
}

/** Here `text` is what is typed, and `target` is the field's label. */
const fieldOf = (params: UnknownRecord) => ({
  ...targetOf({ ...params, text: params.target }),
  typing: true,
});

const frameInUse = ({ frames, top }: Page) => frames.find(({ hasFocus }) => hasFocus) ?? top;

/**
 * What `page.click` would press with these parameters; with `enter`, what Enter would in the field of `page.type`; and with
 * `key`, what that key would where the focus is. With `types`, or `fields` by their names, nothing is pressed, and it tells
 * whether the page would get to know a password, or keep what the fields are given.
 */
export async function pressed(params: UnknownRecord) {
  const page = await Page.of(params);
  const fields = asStrings(params.fields);
  if (fields.length > 0) return pressedByFilling(page, asString(params.selector), fields);
  const enter = params.enter === true;
  const target = enter ? fieldOf(params) : targetOf(params);
  const key = asString(params.key);
  if (key) return page.ask(frameInUse(page), 'pressed', { target, enter, key });
  return page.ask(await page.frameWith(target), 'pressed', { target, enter, types: params.types === true });
}

export async function type(params: UnknownRecord) {
  const page = await Page.of(params);
  const target = fieldOf(params);
  const frame = await page.frameWith(target);
  const typed = await page.ask(frame, 'type', {
    target,
    text: asString(params.text),
    site: asString(params.site),
    secret: params.secret === true,
  });
  if (params.submit !== true) return typed;
  await page.ask(frame, 'pressKeys', 'enter');
  return { ...typed, pressedEnter: true, ...(await afterAction(page.tab)) };
}

export async function pressKeys(params: UnknownRecord) {
  const page = await Page.of(params);
  const keys = asString(params.keys);
  await page.ask(frameInUse(page), 'pressKeys', keys);
  return { pressed: keys, ...(await afterAction(page.tab)) };
}

export async function scroll(params: UnknownRecord) {
  const page = await Page.of(params);
  const target = targetOf(params);
  if (target.ref !== undefined) return page.ask(await page.frameWith(target), 'reveal', target);
  const direction = asString(params.direction, 'down').toLowerCase();
  return page.ask(page.top, 'scroll', {
    direction,
    by: isFiniteNumber(params.by) && params.by ? params.by : undefined,
  });
}

export async function attach(params: UnknownRecord) {
  const page = await Page.of(params);
  const target = targetOf(params);
  const files = asList(params.files)
    .map(asRecord)
    .map((file) => ({ name: asString(file.name), type: asString(file.type), base64: asString(file.base64) }));
  const kinds = files.map((file) => ({ name: file.name, type: file.type }));
  const frame =
    target.ref !== undefined || target.selector
      ? await page.frameWith(target)
      : (fittest(await page.askAll('fitForFiles', kinds)) ?? page.top);
  return page.ask(frame, 'attach', { target, files });
}
