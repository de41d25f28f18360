// The agent's tool for a chat app's desktop window, and for choosing between that and the web.
import { asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import { showingWhatItFound, verifiedBy } from '../../../agent/tools/checked.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { pause } from '../../../agent/tools/pause.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolContext, type ToolResult } from '../../../agent/tools/tool.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { getUiTree } from '../../../core/win32/controls.ts';
import { focusApp } from '../../../core/win32/launch.ts';
import { isBrowserConnected } from '../../browser/bridge/helpers-present.ts';
import { openTabs } from '../../browser/bridge/open-tabs.ts';
import { refreshApps } from '../../desktop/apps/app-index.ts';
import { isBrowser } from '../../../../shared/focus/programs.ts';
import { matchApp } from '../../desktop/apps/names.ts';
import { findWindow, type WindowRef } from '../../desktop/apps/windows.ts';
import { AFTER_FOCUS_MS, fillControl, pressControl } from '../../desktop/controls/press-control.ts';
import type { ChatRow } from '../../../../shared/chats/chat-rows.ts';
import { CHAT_STEP } from './chat-step.ts';
import { type DesktopChat, openChatIn, readDesktopChat } from './desktop-chat.ts';
import { chatNameIn, pageChatTools, sentResult, sentWaitMs, wordsIn } from './page-chat.ts';
import { renderDesktopChat } from './render-desktop.ts';
import { type ChatRouteState, renderRoute, webHomeFor } from './route.ts';
import { sentOn } from '../../../../shared/chats/sent-check.ts';
import { renderSent } from './sent-check.ts';
import { foldMessage, pickChat, pickName, searchesFor } from '../../../../shared/chats/words.ts';
import { answersTo } from '../../../../shared/language/names.ts';
import { said } from '../../../../shared/language/said.ts';

const SEARCH_SETTLES_MS = 1200;
const CHAT_OPENS_MS = 900;
const CHECK_AGAIN_MS = 600;

/** Facebook's messages have two addresses. */
const MESSENGER_TAB = /facebook\.com\/messages|messenger\.com/i;

async function webTab(app: string): Promise<ChatRouteState['webTab']> {
  const home = URL.parse(webHomeFor(app) ?? '');
  if (!home || !isBrowserConnected()) return null;
  const host = home.host.replace(/^www\./, '');
  const isMessenger = /messenger/i.test(app) && host === 'facebook.com';
  const isApp = (url: string) => (isMessenger ? MESSENGER_TAB.test(url) : url.includes(host));
  return (await openTabs())?.find(({ url }) => isApp(url)) ?? null;
}

/** A browser that shows the app's web version is not its desktop window. */
async function desktopWindow(app: string): Promise<WindowRef | null> {
  if (!isWindows()) return null;
  for (const name of [app, `${app}.Root`]) {
    const window = await findWindow(name).then(
      (found) => found.window,
      () => null,
    );
    if (window && !isBrowser(window.process)) return window;
  }
  return null;
}

async function isInstalled(app: string): Promise<boolean> {
  if (!isWindows()) return false;
  const match = matchApp(app, await refreshApps().catch(() => []));
  return match !== null && answersTo(match.entry.name, app);
}

async function describeRoute(app: string): Promise<ToolResult> {
  const [window, installed, tab] = await Promise.all([
    desktopWindow(app),
    isInstalled(app),
    webTab(app).catch(() => null),
  ]);
  const running = window !== null;
  return succeeded(
    renderRoute({
      app,
      isWindows: isWindows(),
      running,
      installed: installed || running,
      webTab: tab,
      chromeConnected: isBrowserConnected(),
    }),
  );
}

/** One reading of a chat app's window, or the result that says why there is none. */
type Reading = { chat: DesktopChat; elements: number } | ToolResult;

async function readWindow({ hwnd }: WindowRef): Promise<Reading> {
  const tree = await getUiTree(hwnd);
  if (tree.error !== undefined) return failed(tree.error);
  return { chat: readDesktopChat(tree), elements: tree.elements.length };
}

const isRead = (reading: Reading): reading is Extract<Reading, { chat: DesktopChat }> => 'chat' in reading;

/** The row that answers to the name; several names when it fits more than one chat. */
function pickRow(chats: readonly ChatRow[], wanted: string): ChatRow | string[] | null {
  const picked = pickName(
    chats.map(({ name }) => name),
    wanted,
  );
  return typeof picked === 'string' ? (chats.find(({ name }) => name === picked) ?? null) : picked;
}

interface AppWindow {
  app: string;
  window: WindowRef;
}

function ambiguous(name: string, fitting: readonly string[]): ToolResult {
  const text = `AMBIGUOUS: more than one chat answers to "${name}": ${quotedList(fitting)}. Nothing was opened. Ask the user which one.`;
  return { ok: false, text };
}

async function openChat(
  { app, window }: AppWindow,
  chat: DesktopChat,
  name: string,
  { signal, progress }: ToolContext,
): Promise<ToolResult> {
  if (!name) return failed('whose chat? pass { "app": "WhatsApp", "action": "open", "name": "Maya Lind" }');
  const meant = pickChat(
    chat.header,
    chat.chats.map((each) => each.name),
    name,
  );
  if (Array.isArray(meant)) return ambiguous(name, meant);
  if (meant && meant === chat.header) {
    return succeeded(`already open: the chat with ${chat.header}.\n${renderDesktopChat(app, chat, 'open')}`);
  }
  progress(said('Opening the chat with {name}', { name }));
  const bringForward = async () => {
    await focusApp(app);
    await pause(AFTER_FOCUS_MS, signal);
  };

  let via = 'the chat list';
  let row = pickRow(chat.chats, name);
  if (!row) {
    if (!chat.search) {
      return failed(
        `"${name}" is not in the chat list and no search box is showing. HINT: screen.state to find ${app}'s search or "New chat".`,
      );
    }
    via = 'the search box';
    let box = chat.search;
    for (const words of searchesFor(name)) {
      if (!(await fillControl(box.ref, words, bringForward)).ok)
        return failed(`could not type "${words}" into ${app}'s search box.`);
      await pause(SEARCH_SETTLES_MS, signal);
      const found = await readWindow(window);
      if (!isRead(found)) return found;
      row = pickRow(found.chat.chats, name);
      if (row) break;
      // Each reading numbers the controls anew.
      box = found.chat.search ?? box;
    }
  }
  if (!row) return failed(`searching ${app} for "${name}" found nobody. Check the name with the user.`);
  if (Array.isArray(row)) return ambiguous(name, row);
  if (signal.aborted) return failed('cancelled');
  if (!(await pressControl(row.ref, signal, bringForward)).ok)
    return failed(`could not open "${row.name}" in ${app}.`);
  await pause(CHAT_OPENS_MS, signal);
  const after = await readWindow(window);
  return isRead(after) ? describeOpened(app, row.name, via, after.chat) : after;
}

function describeOpened(app: string, name: string, via: string, chat: DesktopChat): ToolResult {
  const { header, messageBox, send } = chat;
  const ok = answersTo(header, name);
  const lines = [
    ok
      ? `opened: the chat with ${header} (via ${via}).`
      : `clicked "${name}" but the header reads "${header || 'nothing'}" — check with screen.state before typing.`,
    renderDesktopChat(app, chat, 'open'),
  ];
  if (messageBox) {
    const press = send ? `screen.click {"ref":${send.ref}}` : 'keys.press "Enter"';
    lines.push(
      `Type with screen.fill {"ref":${messageBox.ref},"text":"…"}, then ${press}, then app.chat "sent".`,
    );
  }
  return { ok, text: lines.join('\n') };
}

async function checkSent(
  { app, window }: AppWindow,
  chat: DesktopChat,
  args: UnknownRecord,
  signal: AbortSignal,
): Promise<ToolResult> {
  const wanted = wordsIn(args);
  if (!foldMessage(wanted)) {
    return failed(
      'which message? pass { "app": "WhatsApp", "action": "sent", "text": "the words you sent" }',
    );
  }
  const deadline = Date.now() + sentWaitMs(args);
  let check = sentOn(openChatIn(chat), wanted);
  while (!check.sent && check.status !== 'failed' && Date.now() < deadline && !signal.aborted) {
    await pause(CHECK_AGAIN_MS, signal);
    const again = await readWindow(window);
    if (!isRead(again)) break;
    check = sentOn(openChatIn(again.chat), wanted);
  }
  const where = `(${app} desktop app)`;
  const { ok, text, proof } = renderSent(check, wanted);
  return sentResult({
    ok,
    text: `${text}\n${where}`,
    ...(proof && { proof: { ...proof, claim: `${proof.claim} ${where}` } }),
  });
}

async function appChat(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const app = str(args.app).trim() || 'WhatsApp';
  const action = asTrimmed(args.action).toLowerCase() || 'where';
  if (action === 'where') return describeRoute(app);
  const window = await desktopWindow(app);
  if (!window) {
    return failed(
      `${app} for Windows has no window open. HINT: app.chat {"app":"${app}","action":"where"} says whether to open it or use the web app in Chrome.`,
    );
  }
  const reading = await readWindow(window);
  if (!isRead(reading)) return reading;
  const { chat, elements } = reading;
  if (elements === 0) {
    return failed(
      `the ${app} window lists no controls to Windows. HINT: take one screen.capture to see it, then tell the user; or use ${app} on the web (app.chat "where").`,
    );
  }
  switch (action) {
    case 'list':
    case 'unread':
      return succeeded(renderDesktopChat(app, chat, 'list'));
    case 'read':
      return succeeded(renderDesktopChat(app, chat, 'read'));
    case 'open':
      return openChat({ app, window }, chat, chatNameIn(args), context);
    case 'sent':
    case 'check':
      return checkSent({ app, window }, chat, args, context.signal);
    default:
      return failed(`app.chat does "where", "list", "open", "read" or "sent" — not "${action}"`);
  }
}

const appChatTool: Tool = {
  name: 'app.chat',
  summary: serverPrompt('tool.app.chat', 1),
  args: '{ "app": "WhatsApp", "action": "where" } | { "app": "WhatsApp", "action": "open", "name": "Maya" } | "list" | "read" | { "action": "sent", "text": "…" }',
  step: CHAT_STEP,
  answers: 'content',
  needs: 'ui-automation',
  actionClass: 'write',
  lane: 'foreground',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  showsChat: ['open', 'read'],
  ...verifiedBy("the message is found in the app's window, on the user's side", showingWhatItFound(appChat)),
};

export const chatToolSpecs: readonly Tool[] = [...pageChatTools, appChatTool];
