// The agent's tools for the background browser.
import { accessGivenBy } from '../../../../shared/agent/safety/consent-page.ts';
import { onAddress, quoting } from '../../../../shared/agent/step-words.ts';
import type { Press } from '../../../../shared/agent/tool-facts.ts';
import { asString, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { ONLY_READS, unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { asksByAddress } from '../../../agent/safety/addresses.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { backgroundPageLock } from '../../../agent/tools/sharing/resource-locks.ts';
import type { Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { toldBy } from '../../browser/tools/form-tools.ts';
import { canRunNow } from './availability.ts';
import { addressOfMadePage } from './made-pages.ts';
import {
  addressOf,
  clickOn,
  closePage,
  fillIn,
  listPages,
  nameOfControl,
  navigate,
  openPage,
  pressedByClick,
  pressedByKey,
  pressKey,
  readPage,
  toldByTyping,
} from './pages.ts';

const CLIP = 6000;
const WEB_ADDRESS = /^https?:\/\//i;

function clipped(result: ToolResult): ToolResult {
  if (result.text.length <= CLIP) return result;
  return { ...result, text: `${result.text.slice(0, CLIP)}\n… (cut at ${CLIP} characters)` };
}

const pressOn = (page: unknown, label: string): Press => ({
  label,
  ...accessGivenBy(label, addressOf(page)),
});

/** `name` is what the control was called in the last reading, for a page that does not tell. */
function asJudged(page: unknown, name: string, press: Press | null): Press {
  return { ...press, ...pressOn(page, press?.label || name) };
}

/** Space presses the button that has the focus, and Control with Enter sends a mail, which is no form. */
async function pressedWithKey(page: unknown, chord: string): Promise<Press | null> {
  const keys = chord
    .toLowerCase()
    .split('+')
    .map((key) => key.trim());
  const isSpace = keys.at(-1) === 'space' || chord === ' ';
  if (!isSpace && !/^(?:(?:numpad)?enter|return)$/.test(keys.at(-1) ?? '')) return null;
  const withShift = keys.includes('shift') ? 'shift+' : '';
  if (keys.length > 1 && !isSpace && !withShift) return pressOn(page, 'Send');
  return asJudged(page, '', await pressedByKey(page, `${withShift}${isSpace ? 'space' : 'enter'}`));
}

/** A tool that goes to the address in `url`, or to a page that the run has written. */
const toAddress =
  (tool: string, go: (url: string, args: UnknownRecord) => Promise<ToolResult>): Tool['run'] =>
  async (args, { runId }) => {
    const given = toText(args.url);
    const url = WEB_ADDRESS.test(given) ? given : await addressOfMadePage(given, runId);
    if (!url)
      return failed(
        `${tool} needs a full URL starting with http:// or https://, or the path of a page (.html) that you have written for this request`,
      );
    return clipped(await go(url, args));
  };

async function openAndRead(url: string): Promise<ToolResult> {
  const { page, ...opened } = await openPage(url);
  if (!opened.ok || page === undefined) return opened;
  const { ok, text } = await readPage(page);
  return { ok, text: `${opened.text}\n${text}` };
}

async function describePages(): Promise<ToolResult> {
  const lines = (await listPages()).map(({ id, title, url }) => `${id}: ${title || '(untitled)'} — ${url}`);
  return succeeded(lines.join('\n') || 'No background pages are open.');
}

const IN_BACKGROUND = {
  lane: 'background-browser',
  lock: backgroundPageLock,
  app: 'browser',
  paths: 'none',
  available: canRunNow,
} as const satisfies Partial<Tool>;

const LOOKS = {
  ...IN_BACKGROUND,
  actionClass: 'read',
  verifier: ONLY_READS,
  sends: 'none',
} as const satisfies Partial<Tool>;

const ACTS = {
  ...IN_BACKGROUND,
  actionClass: 'write',
  verifier: unverified('the page answers with what it shows afterwards, which the agent has to judge'),
} as const satisfies Partial<Tool>;

export const backgroundTools: readonly Tool[] = [
  {
    name: 'background.open',
    summary: serverPrompt('tool.background.open', 1),
    args: '{ "url": "https://…" }',
    step: onAddress('open {name}'),
    leadsTo: 'background',
    ...LOOKS,
    asks: asksByAddress,
    run: toAddress('background.open', openAndRead),
  },
  {
    name: 'background.read',
    summary: serverPrompt('tool.background.read', 1),
    args: '{ "page": 1 }',
    step: 'read the page',
    answers: 'content',
    words: 'read',
    counts: 'pagesRead',
    ...LOOKS,
    run: async ({ page }) => clipped(await readPage(page)),
  },
  {
    name: 'background.click',
    summary: serverPrompt('tool.background.click', 1),
    args: '{ "page": 1, "uid": "1_12", "text": "Go" }',
    step: quoting('click "{name}"', 'click on the page', 'text'),
    ...ACTS,
    sends: 'presses',
    pressed: async ({ page, uid }) =>
      asJudged(page, nameOfControl(page, toText(uid)), await pressedByClick(page, toText(uid))),
    run: async ({ page, uid, text }) => clipped(await clickOn(page, toText(uid), toText(text))),
  },
  {
    name: 'background.fill',
    summary: serverPrompt('tool.background.fill', 1),
    args: '{ "page": 1, "uid": "1_7", "text": "Email", "value": "…" }',
    step: quoting('type into "{name}"', 'type on the page', 'text'),
    words: 'written',
    ...ACTS,
    sends: 'types',
    pressed: ({ page, uid, text, value }) =>
      toldBy({ [nameOfControl(page, toText(uid)) || toText(text)]: value }, () =>
        toldByTyping(page, toText(uid)),
      ),
    run: async ({ page, uid, text, value }) =>
      clipped(await fillIn(page, toText(uid), toText(value), toText(text))),
  },
  {
    name: 'background.key',
    summary: serverPrompt('tool.background.key', 1),
    args: '{ "page": 1, "key": "Enter" }',
    step: 'press a key on the page',
    ...ACTS,
    sends: 'presses',
    pressed: ({ page, key }) => pressedWithKey(page, asString(key)),
    run: async ({ page, key }) => clipped(await pressKey(page, asString(key))),
  },
  {
    name: 'background.navigate',
    summary: serverPrompt('tool.background.navigate', 1),
    args: '{ "page": 1, "url": "https://…" }',
    step: onAddress('open {name}'),
    ...LOOKS,
    asks: asksByAddress,
    run: toAddress('background.navigate', (url, { page }) => navigate(page, url)),
  },
  {
    name: 'background.pages',
    summary: serverPrompt('tool.background.pages', 1),
    args: '{}',
    step: 'see which pages are open',
    counts: null,
    ...LOOKS,
    lock: 'none',
    run: describePages,
  },
  {
    name: 'background.close',
    summary: serverPrompt('tool.background.close', 1),
    args: '{ "page": 1 }',
    step: 'close the page',
    ...LOOKS,
    run: async ({ page }) => clipped(await closePage(page)),
  },
];
