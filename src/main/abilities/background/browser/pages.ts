// The pages that the agent works on in the background. Each keeps its number for as long as the program runs, while the
// server counts anew whenever its browser is started again.
import { join } from 'node:path';
import type { Press } from '../../../../shared/agent/tool-facts.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { readPressed } from '../../../agent/loop/pressed-in-page.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { addressIn, nameOfUid, parsePages } from '../../../agent/tools/surfaces/background-pages.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { textOf } from '../../../core/store/file-facts.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { extensionFolder } from '../../browser/pairing/own-extension.ts';
import { ensureServer, runningServer, tellBackgroundChange } from './running.ts';
import { maskFields, maskSecrets, type TypedSecret } from './secrets.ts';
import type { BackgroundServer, ServerAnswer } from './server.ts';

const OPENING_TIMEOUT_MS = 1.5 * MINUTE_MS;
const PICTURE_TIMEOUT_MS = 20 * SECOND_MS;

const HANDED_BACK =
  'NOTE: the user took this browser over and handed it back. The page was reopened at the address it had when they finished — anything typed but not submitted is gone, and what is on it now may be their doing. Read it again before acting.';
const REOPENED =
  'NOTE: the background browser had closed. The page was reopened at the address it had — anything typed but not submitted is gone. Read it again before acting.';
const NOW_PRIVATE =
  'NOTE: incognito is on. The page was reopened without the sign-ins that this browser has — anything typed but not submitted is gone. Read it again before acting.';
const NOT_IDENTIFIED = 'the page opened but the browser did not say which it was';
/** The server reports a failed navigation as if it had gone well. */
const NOT_NAVIGATED = /^Unable to navigate\b/;
const HOLDS_ELEMENTS = /uid=\S/;
/** Where the pages of incognito lie. The browser keeps neither their addresses nor their cookies. */
const PRIVATE_CONTEXT = 'incognito';

interface BackgroundPage {
  readonly id: number;
  url: string;
  title: string;
  /** It was used in incognito, and stays apart from the others to its end. */
  isPrivate: boolean;
  /** The server that has the page open, and its number there. It means nothing to another server. */
  place: { server: BackgroundServer; number: number } | null;
  opening: Promise<void> | null;
  /** What the next answer about the page begins with. */
  note: string | null;
  /** The last text about the page that named its elements. */
  snapshot: string;
}

export interface PageFacts {
  id: number;
  title: string;
  url: string;
}

let lastId = 0;
const pages = new Map<number, BackgroundPage>();
/**
 * One page at a time comes to the front. Only that one is drawn: a picture of another would never come, and would hold up
 * every page that is to be opened.
 */
const toFront = oneAtATime();
/** What was typed from the wallet, for as long as the browser may show it. */
const secrets: TypedSecret[] = [];

/** A model may write the number as text. */
const pageOf = (page: unknown) => pages.get(Number(page));

const missing = (page: unknown): ToolResult =>
  failed(`there is no background page ${String(page)}. background.pages lists the open ones.`);

function answered({ ok, text }: ServerAnswer, page?: number): ToolResult {
  return { ok, text: maskSecrets(text, secrets, page) };
}

async function openOn(server: BackgroundServer, url: string, isPrivate: boolean) {
  const args = { url, ...(isPrivate && { isolatedContext: PRIVATE_CONTEXT }) };
  const answer = await toFront(() => server.call('new_page', args, OPENING_TIMEOUT_MS));
  return { answer, entry: answer.ok ? parsePages(answer.text).find(({ selected }) => selected) : undefined };
}

async function onServer(call: (server: BackgroundServer) => Promise<ToolResult>): Promise<ToolResult> {
  try {
    return await call(await ensureServer());
  } catch (error) {
    return failed(maskSecrets(errorMessage(error), secrets));
  }
}

export async function openPage(url: string): Promise<ToolResult & { page?: number }> {
  let page: number | undefined;
  const result = await onServer(async (server) => {
    const isPrivate = isIncognito();
    const { answer, entry } = await openOn(server, url, isPrivate);
    if (!answer.ok) return answered(answer);
    if (!entry) return failed(NOT_IDENTIFIED);
    page = ++lastId;
    const place = { server, number: entry.serverId };
    const { title } = entry;
    const facts = { id: page, url: entry.url, title, isPrivate, place };
    pages.set(page, { ...facts, opening: null, note: null, snapshot: '' });
    tellBackgroundChange();
    return answered({ ok: true, text: `Opened page ${page}: ${title || entry.url}` });
  });
  return page === undefined ? result : { ...result, page };
}

/** Opens the page again where another browser had it. Rejects when that fails; the next use then tries again. */
function reopenOn(server: BackgroundServer, page: BackgroundPage): Promise<void> {
  const reopen = async () => {
    page.place = null;
    page.snapshot = '';
    const { answer, entry } = await openOn(server, page.url || 'about:blank', page.isPrivate);
    if (!answer.ok) throw new Error(`page ${page.id} could not be opened again: ${answer.text}`);
    if (!entry) throw new Error(NOT_IDENTIFIED);
    page.place = { server, number: entry.serverId };
  };
  page.opening ??= reopen().finally(() => (page.opening = null));
  return page.opening;
}

/** What incognito does to a page that was open before leaves no trace either. */
async function makePrivate(server: BackgroundServer, page: BackgroundPage): Promise<void> {
  const { place } = page;
  page.isPrivate = true;
  await reopenOn(server, page);
  page.note = NOW_PRIVATE;
  if (place?.server === server) await server.call('close_page', { pageId: place.number });
}

interface Acting {
  timeoutMs?: number;
  /** It only makes sense on the page as the model last saw it. */
  needsSamePage?: boolean;
}

async function onPage(
  id: unknown,
  tool: string,
  args: UnknownRecord = {},
  { timeoutMs, needsSamePage = false }: Acting = {},
): Promise<ToolResult> {
  const page = pageOf(id);
  if (!page) return missing(id);
  return onServer(async (server) => {
    const becomesPrivate = isIncognito() && !page.isPrivate;
    if (becomesPrivate || page.place?.server !== server) {
      await (becomesPrivate ? makePrivate : reopenOn)(server, page);
      page.note ??= REOPENED;
      if (needsSamePage) return withNote(page, failed('nothing was done, since the page is a new one.'));
    }
    const answer = await server.call(tool, { ...args, pageId: page.place?.number }, timeoutMs);
    const result = answered({ ...answer, ok: answer.ok && !NOT_NAVIGATED.test(answer.text) }, page.id);
    if (result.ok && HOLDS_ELEMENTS.test(result.text)) page.snapshot = result.text;
    return withNote(page, result);
  });
}

function withNote(page: BackgroundPage, result: ToolResult): ToolResult {
  const { note } = page;
  page.note = null;
  return note ? { ...result, text: `${note}\n${result.text}` } : result;
}

/** The reason not to touch a control: the model means another one than the number it gave. */
function wrongControl(id: unknown, uid: string, name: string): ToolResult | null {
  const shown = nameOfUid(pageOf(id)?.snapshot ?? '', uid)?.trim();
  if (!shown) return null;
  const given = name.trim();
  if (!given) {
    return failed(
      `say what you are pressing — pass "text": "${shown}" (its name from background.read) with uid ${uid}.`,
    );
  }
  const [one, other] = [shown.toLowerCase(), given.toLowerCase()];
  if (one.includes(other) || other.includes(one)) return null;
  return failed(
    `uid ${uid} is "${shown}", not "${given}". Read the page again and use the uid of the control you mean.`,
  );
}

/** What the control is called in the text that the model was shown last. */
export function nameOfControl(page: unknown, uid: string): string {
  return nameOfUid(pageOf(page)?.snapshot ?? '', uid) ?? '';
}

export const addressOf = (page: unknown): string => addressIn(pageOf(page)?.snapshot ?? '');

/** Finds the control for the script, which takes a selector. */
const MARK = 'data-pressed-next';

/**
 * The helper's own script for pages, so that a press is judged here as it is in the user's browser. It is kept from the
 * page's own variables.
 */
function judgingScript(press: UnknownRecord): string {
  const script = textOf(join(extensionFolder(), 'page.js'));
  return `(control) => {
    const globalThis = {};
    ${script}
    control?.setAttribute('${MARK}', '');
    try {
      return globalThis.dorvanePage('pressed', ${JSON.stringify(press)}, 0).value ?? null;
    } finally {
      control?.removeAttribute('${MARK}');
    }
  }`;
}

const judging = (press: UnknownRecord, uid?: string) => ({
  function: judgingScript(press),
  waitForStableDom: false,
  ...(uid && { args: [uid] }),
});

/** What a script gave, as the server words it. */
function givenIn({ ok, text }: ToolResult): unknown {
  const [, json = 'null'] = /```json\n(.*)\n```/s.exec(text) ?? [];
  return ok ? orElse((): unknown => JSON.parse(json), null) : null;
}

function judgedIn(answer: ToolResult): Press | null {
  const found = readPressed(givenIn(answer));
  return found && { ...found, ...(found.fills && { fills: maskFields(found.fills, secrets) }) };
}

/** Runs a script in a page that is open. */
async function asked(id: unknown, script: UnknownRecord): Promise<ToolResult> {
  const page = pageOf(id);
  const place = page?.place;
  if (!page || !place || place.server !== runningServer()) return missing(id);
  const answer = await place.server.call('evaluate_script', { pageId: place.number, ...script });
  return answered(answer, page.id);
}

const judged = async (id: unknown, press: UnknownRecord, uid?: string): Promise<Press | null> =>
  judgedIn(await asked(id, judging(press, uid)));

const CLICK = { target: { selector: `[${MARK}]` }, enter: false };

/** What a click on the control would press, as the page itself tells. */
export const pressedByClick = (page: unknown, uid: string): Promise<Press | null> => judged(page, CLICK, uid);

/** The name of the control, where it hides what is typed into it. */
export const toldByTyping = (page: unknown, uid: string): Promise<Press | null> =>
  judged(page, { ...CLICK, enter: true, types: true }, uid);

/** What a key would press where the focus is: "enter", "space" or "shift+enter". */
export const pressedByKey = (page: unknown, key: string): Promise<Press | null> =>
  judged(page, { target: { typing: true }, enter: key.endsWith('enter'), key });

const TABLES_CHARS = 2000;
/** The reading names each cell by itself, so that an empty one would put the next under a wrong heading. */
const TABLES = {
  function: `() => [...document.querySelectorAll('table')]
    .filter((table) => table.checkVisibility() && table.rows.length > 1 && !table.querySelector('table'))
    .map((table) => [...table.rows]
      .map((row) => [...row.cells].map((cell) => cell.innerText.replace(/\\s+/g, ' ').trim()).join(' | '))
      .join('\\n'))
    .join('\\n\\n')`,
  waitForStableDom: false,
};

export async function readPage(page: unknown): Promise<ToolResult> {
  const read = await onPage(page, 'take_snapshot');
  const tables = read.ok ? toText(givenIn(await asked(page, TABLES))) : '';
  return tables
    ? { ...read, text: `Its tables, row by row:\n${cutText(tables, TABLES_CHARS)}\n\n${read.text}` }
    : read;
}

export async function clickOn(page: unknown, uid: string, name = ''): Promise<ToolResult> {
  const wrong = wrongControl(page, uid, name);
  if (wrong) return wrong;
  const opened = pageOf(page);
  const note = opened?.note ?? null;
  const looked = await onPage(page, 'evaluate_script', judging(CLICK, uid), { needsSamePage: true });
  if (!opened || !looked.ok) return looked;
  // It goes with what the model is told.
  opened.note = note;
  const { does, hints = '' } = judgedIn(looked) ?? {};
  if (does !== 'opens' || !/^https?:/.test(hints))
    return onPage(page, 'click', { uid, includeSnapshot: true }, { needsSamePage: true });
  // A link is followed by its address, so that no script of the page takes the click for something else.
  const followed = await navigate(page, hints);
  return followed.ok ? readPage(page) : followed;
}

export async function fillIn(
  page: unknown,
  uid: string,
  value: string,
  name = '',
  includeSnapshot = true,
): Promise<ToolResult> {
  return (
    wrongControl(page, uid, name) ??
    onPage(page, 'fill', { uid, value, includeSnapshot }, { needsSamePage: true })
  );
}

/** Types a value that no answer may ever show. */
export function fillSecret(page: number, uid: string, value: string, name: string): Promise<ToolResult> {
  secrets.push({ page, uid, value, name: nameOfUid(pageOf(page)?.snapshot ?? '', uid) ?? '' });
  return fillIn(page, uid, value, name, false);
}

export const pressKey = (page: unknown, key: string): Promise<ToolResult> =>
  onPage(page, 'press_key', { key, includeSnapshot: true }, { needsSamePage: true });

export const navigate = (page: unknown, url: string): Promise<ToolResult> =>
  onPage(page, 'navigate_page', { type: 'url', url }, { timeoutMs: OPENING_TIMEOUT_MS });

export async function closePage(id: unknown): Promise<ToolResult> {
  const page = pageOf(id);
  if (!page) return succeeded(`Page ${String(id)} was not open.`);
  pages.delete(page.id);
  // A page went with its browser, so none is started for it.
  const open = page.place?.server === runningServer() ? page.place : null;
  const answer = await open?.server.call('close_page', { pageId: open.number });
  tellBackgroundChange();
  return answer?.ok === false ? answered(answer, page.id) : succeeded(`Closed page ${page.id}.`);
}

/** Takes over the addresses and titles that the browser has by now. */
export async function refreshPages(): Promise<void> {
  const server = runningServer();
  if (!server) return;
  const { ok, text } = await server.call('list_pages');
  if (!ok) return;
  const listed = new Map(parsePages(text).map((entry) => [entry.serverId, entry]));
  for (const page of pages.values()) {
    const entry = page.place?.server === server && listed.get(page.place.number);
    if (entry) Object.assign(page, { url: entry.url, title: entry.title });
  }
}

/** In the order in which they were opened. Starts no browser. */
export async function listPages(): Promise<PageFacts[]> {
  await refreshPages();
  return [...pages.values()].map(({ id, title, url }) => ({
    id,
    title: maskSecrets(title, secrets, id),
    url: maskSecrets(url, secrets, id),
  }));
}

/** A JPEG of the page as it looks now. Starts no browser. */
export async function screenshot(id: number): Promise<Buffer | null> {
  const server = runningServer();
  const place = pageOf(id)?.place;
  if (!server || place?.server !== server) return null;
  const pageId = place.number;
  return toFront(async () => {
    const shown = await server.call('select_page', { pageId, bringToFront: true }, PICTURE_TIMEOUT_MS);
    if (!shown.ok) return null;
    const args = { pageId, format: 'jpeg', quality: 60 };
    const { ok, image } = await server.call('take_screenshot', args, PICTURE_TIMEOUT_MS);
    return (ok && image) || null;
  });
}

/** After a relaunch. A page that cannot be opened now is opened at its next use. */
export async function reopenPages(server: BackgroundServer): Promise<void> {
  for (const page of pages.values()) await reopenOn(server, page).catch(() => {});
}

export function markHandedBack(): void {
  for (const page of pages.values()) page.note = HANDED_BACK;
}

export const pageIds = (): number[] => [...pages.keys()];

/** Their numbers are not used again. */
export function forgetPages(): void {
  pages.clear();
  secrets.length = 0;
}
