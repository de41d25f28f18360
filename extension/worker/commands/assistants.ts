// Commands for a chat with one of the user's other assistants: "chat.open", "chat.run" and "chat.copy".
import {
  asNumber,
  asRecord,
  asString,
  isOneOf,
  type UnknownRecord,
} from '../../../src/shared/basics/records.ts';
import {
  CHAT_SITES,
  type ChatAction,
  type ChatCopyResult,
  type ChatSendResult,
  type ChatSite,
} from '../../../src/shared/browser/chat.ts';
import { Page } from '../frames.ts';
import { poll, tabFor } from '../tabs.ts';
import { openTab } from './tab-commands.ts';

/** The tabs that the chats were opened in. The browser may end this worker between two commands. */
const OPENED = 'chatTabs';

const TAKES_TEXT_MS = 3000;
const TAKES_PRESS_MS = 5000;
const LANDS_MS = 8000;
const TOOLS_OFF_MS = 1500;
const COPIES_MS = 3000;

async function openedTabs(): Promise<unknown[]> {
  const stored = (await chrome.storage.session.get(OPENED))[OPENED];
  return Array.isArray(stored) ? stored : [];
}

/** Behind the tab that the user is on. */
export async function openChat({ url }: UnknownRecord) {
  const opened = await openTab({ url, active: false, wait: true });
  await chrome.storage.session.set({ [OPENED]: [...(await openedTabs()), opened.tabId] });
  return opened;
}

/** Any other tab is the user's own, and is left alone. */
async function chatOf({ tabId, site }: UnknownRecord): Promise<{ page: Page; site: ChatSite }> {
  if (!(await openedTabs()).includes(tabId)) throw new Error('no chat was opened in that tab');
  if (!isOneOf(site, CHAT_SITES)) throw new Error(`"${asString(site)}" is not a chat that is known`);
  return { page: await Page.topOf(await tabFor({ tabId: asNumber(tabId) })), site };
}

async function prepare(page: Page, site: ChatSite) {
  const cleared = await page.ask(page.top, 'chatClearTools', site);
  const left = () => page.ask(page.top, 'chatTools', site);
  await poll(cleared.length > 0 ? TOOLS_OFF_MS : 0, async () => (await left()).length === 0);
  return { cleared, remaining: await left() };
}

async function send(page: Page, site: ChatSite, text: string): Promise<ChatSendResult> {
  const { top } = page;
  const turns = () => page.ask(top, 'chatTurns', site);
  const before = await turns();
  const tools = await page.ask(top, 'chatTools', site);
  const { composer } = await page.ask(top, 'chatWrite', { site, text });
  const facts = { composer, tools, answersBefore: before.answers, userTurnsBefore: before.questions };
  if (!(await poll(TAKES_TEXT_MS, () => page.ask(top, 'chatHolds', { site, text }))))
    return { ...facts, sent: false, reason: 'the box did not take the whole question' };

  const pressed = await poll(TAKES_PRESS_MS, () => page.ask(top, 'chatPressSend', site));
  if (!pressed) await page.ask(top, 'chatPressEnter', site);
  const landed = await poll(LANDS_MS, async () => {
    const { questions, answers, isEmpty } = await turns();
    if (questions > before.questions) return 'the question shows in the chat';
    return isEmpty && answers > before.answers ? 'an answer has begun' : '';
  });
  const reason = landed || 'the question does not show in the chat';
  return { ...facts, sent: landed !== '', inserted: 'typed', send: pressed || 'Enter', reason };
}

async function collect(page: Page, site: ChatSite) {
  const textChars = await page.ask(page.top, 'chatShowEnd', site);
  await page.drawn();
  return { ...(await page.ask(page.top, 'chatRead', site)), textChars };
}

const ACTIONS: Record<ChatAction, (page: Page, site: ChatSite, args: UnknownRecord) => Promise<unknown>> = {
  probe: (page, site) => page.ask(page.top, 'chatProbe', site),
  prepare,
  send: (page, site, { text }) => send(page, site, asString(text)),
  read: (page, site) => page.ask(page.top, 'chatRead', site),
  collect,
  stop: (page) => page.ask(page.top, 'chatStop'),
};

function isAction(action: unknown): action is ChatAction {
  return typeof action === 'string' && Object.hasOwn(ACTIONS, action);
}

export async function runInChat(params: UnknownRecord) {
  const { action, args } = params;
  if (!isAction(action)) throw new Error(`unknown command "${asString(action)}" of chat.run`);
  const { page, site } = await chatOf(params);
  return ACTIONS[action](page, site, asRecord(args));
}

/**
 * Runs in the page's own world, as text. Until it is called with "end", what the page would copy stays here, and the
 * user's clipboard as it was. Gives what was caught.
 */
function catchCopy(step: 'begin' | 'look' | 'end'): string | null {
  const KEY = Symbol.for('dorvane copy');
  const { clipboard } = navigator;
  if (step === 'begin') {
    const caught: { text: string | null } = { text: null };
    Reflect.set(globalThis, KEY, caught);
    const keep = (text: string) => {
      caught.text = text;
    };
    const stand = {
      writeText: async (text: string) => keep(String(text)),
      write: async (items: ClipboardItem[]) => {
        const item = items.find(({ types }) => types.includes('text/plain'));
        if (item) keep(await (await item.getType('text/plain')).text());
      },
    };
    // A page without encryption has no clipboard.
    if (isSecureContext) Object.assign(clipboard, stand);
    const execute = (command: string, ...rest: [boolean?, string?]) => {
      if (command.toLowerCase() !== 'copy')
        return Document.prototype.execCommand.call(document, command, ...rest);
      const { activeElement: field } = document;
      const isField = field instanceof HTMLTextAreaElement || field instanceof HTMLInputElement;
      keep(isField ? field.value : String(getSelection()));
      return true;
    };
    Object.assign(document, { execCommand: execute });
  }
  const caught: unknown = Reflect.get(globalThis, KEY);
  const text: unknown = caught ? Reflect.get(Object(caught), 'text') : null;
  if (step === 'end') {
    for (const name of isSecureContext ? ['writeText', 'write'] : []) Reflect.deleteProperty(clipboard, name);
    Reflect.deleteProperty(document, 'execCommand');
    Reflect.deleteProperty(globalThis, KEY);
  }
  return typeof text === 'string' ? text : null;
}

async function inPage(tabId: number, step: 'begin' | 'look' | 'end'): Promise<string | null> {
  const [answer] = await chrome.scripting.executeScript({
    target: { tabId },
    world: 'MAIN',
    injectImmediately: true,
    func: catchCopy,
    args: [step],
  });
  return answer?.result ?? null;
}

export async function copyAnswer(params: UnknownRecord): Promise<ChatCopyResult> {
  const { page, site } = await chatOf(params);
  const { id } = page.tab;
  await inPage(id, 'begin');
  try {
    const via = await page.ask(page.top, 'chatPressCopy', site);
    if (!via) return { copied: false, text: '', reason: 'the answer has no copy button' };
    const text = await poll(COPIES_MS, () => inPage(id, 'look'));
    return text
      ? { copied: true, text, via }
      : { copied: false, text: '', via, reason: 'the copy button copied nothing' };
  } finally {
    await inPage(id, 'end').catch(() => null);
  }
}
