// The chat that is open in a tab: its list, opening a chat, reading back, and whether a message went out.
import { asNumber, asString, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { sleep } from '../../../src/shared/basics/time.ts';
import { sentOn } from '../../../src/shared/chats/sent-check.ts';
import { pickChat, pickName, searchesFor } from '../../../src/shared/chats/words.ts';
import { answersTo } from '../../../src/shared/language/names.ts';
import type { ListedChat } from '../../page/chats/chat-list.ts';
import type { ScreenLine } from '../../page/chats/conversation.ts';
import { Page } from '../frames.ts';
import { aboutTab, poll } from '../tabs.ts';
import { joinAbove } from './joined-lines.ts';

/** For a list to draw what a scroll has brought up, and longer where it may still be loading older messages. */
const SETTLE_MS = 120;
const LOADING_MS = 1500;
const SEARCH_MS = 5000;
const CHECK_EVERY_MS = 400;
const LIST_MS = 12_000;

const settled = (page: Page) => Promise.all([page.drawn(), sleep(SETTLE_MS)]);
const screenOf = (page: Page) => page.ask(page.top, 'chatScreen');
const rowsOf = (page: Page) => page.ask(page.top, 'chatRows');

async function list(page: Page, params: UnknownRecord) {
  const max = asNumber(params.max, 30);
  const onlyUnread = params.unread === true;
  const found = new Map<string, ListedChat>();
  const wanted = () => [...found.values()].filter(({ unread }) => unread || !onlyUnread);
  const deadline = Date.now() + LIST_MS;
  await page.ask(page.top, 'scrollChat', { pane: 'chats', to: 'start' });
  do {
    await settled(page);
    for (const chat of await rowsOf(page)) found.set([chat.name, chat.last, chat.time].join('\n'), chat);
  } while (
    wanted().length < max &&
    Date.now() < deadline &&
    (await page.ask(page.top, 'scrollChat', { pane: 'chats', to: 'down' })) > 0
  );
  await page.ask(page.top, 'scrollChat', { pane: 'chats', to: 'start' });
  const all = [...found.values()];
  return {
    url: aboutTab(page.tab).url,
    chats: wanted().slice(0, max),
    listed: all.length,
    unread: all.filter(({ unread }) => unread).length,
  };
}

async function pick(page: Page, name: string) {
  return pickName(
    (await rowsOf(page)).map((row) => row.name),
    name,
  );
}

async function pickBySearch(page: Page, name: string) {
  for (const words of searchesFor(name)) {
    if (!(await page.ask(page.top, 'searchChats', words)))
      throw new Error(`"${name}" is not in the chat list, and the page has no search box for chats`);
    await poll(SEARCH_MS, async () => (await pick(page, name)) !== null);
    // More may follow the first that is found.
    await settled(page);
    const found = await pick(page, name);
    if (found) return found;
  }
  return null;
}

async function open(page: Page, params: UnknownRecord) {
  const name = asString(params.name);
  const now = await screenOf(page);
  let via = 'the list';
  let chat = pickChat(
    now.header,
    (await rowsOf(page)).map((row) => row.name),
    name,
  );
  if (chat && chat === now.header)
    return { opened: now.header, already: true, composer: now.composer, via: 'the open chat' };
  if (!chat) {
    via = 'the search box';
    chat = await pickBySearch(page, name);
  }
  if (Array.isArray(chat)) return { ambiguous: chat };
  if (!chat) return { note: `searching for "${name}" found nobody. Check the name with the user` };

  await page.ask(page.top, 'openChatRow', chat);
  const opened = chat;
  const timeoutMs = asNumber(params.timeoutMs, 20_000) / 2;
  await poll(timeoutMs, async () => answersTo((await screenOf(page)).header, opened));
  if (via === 'the search box') await page.ask(page.top, 'searchChats', '');
  const { header, composer } = await screenOf(page);
  return answersTo(header, opened)
    ? { opened: header, already: false, composer, via }
    : { note: `clicked "${opened}" but the header reads "${header || 'nothing'}"` };
}

/** Each message with its day, which the page says only once, above the first. */
function withDays(lines: readonly ScreenLine[]) {
  let today: string | undefined;
  return lines.flatMap(({ day, out, from, text, time, status }) => {
    if (day) today = day;
    return day ? [] : [{ out, from, text, time, status, day: today }];
  });
}

async function read(page: Page, params: UnknownRecord) {
  const max = asNumber(params.max, 40);
  const deadline = Date.now() + asNumber(params.timeoutMs, 40_000);
  const scrollTo = (to: 'up' | 'end') => page.ask(page.top, 'scrollChat', { pane: 'conversation', to });
  await scrollTo('end');
  await settled(page);
  const first = await screenOf(page);
  if (!first.hasConversation) throw new Error('no chat is open on this page');

  let lines = first.messages;
  let gaps = 0;
  let stopped = '';
  while (!stopped) {
    if (withDays(lines).length >= max) stopped = 'the number asked for was reached';
    else if (Date.now() >= deadline) stopped = 'the time was up';
    else {
      let moved = 0;
      await poll(LOADING_MS, async () => (moved = await scrollTo('up')) !== 0, SETTLE_MS);
      await settled(page);
      const joined = joinAbove((await screenOf(page)).messages, lines, -moved);
      if (moved === 0 && joined.lines.length === lines.length) stopped = 'the start of the chat';
      if (!joined.meets) gaps++;
      lines = joined.lines;
    }
  }
  await scrollTo('end');
  const messages = withDays(lines).slice(-max);
  return {
    chat: first.header,
    messages: messages.map(({ out: _, ...message }) => message),
    yours: messages.filter(({ out }) => out).length,
    reachedTop: stopped === 'the start of the chat',
    stopped,
    gaps,
  };
}

async function sent(page: Page, params: UnknownRecord) {
  const wanted = asString(params.text);
  await page.ask(page.top, 'scrollChat', { pane: 'conversation', to: 'end' });
  await settled(page);
  const check = async () => {
    const screen = await screenOf(page);
    if (!screen.hasConversation) throw new Error('no chat is open on this page');
    return sentOn({ ...screen, messages: screen.messages.filter(({ day }) => !day) }, wanted);
  };
  let answer = await check();
  await poll(
    asNumber(params.waitMs, 8000),
    async () => {
      answer = await check();
      return answer.sent || answer.status === 'failed';
    },
    CHECK_EVERY_MS,
  );
  return answer;
}

const ACTIONS = new Map(Object.entries({ list, unread: list, open, read, sent }));

export async function chat(params: UnknownRecord) {
  const action = ACTIONS.get(asString(params.action));
  if (!action) throw new Error(`page.chat does not do "${asString(params.action)}"`);
  return action(await Page.of(params), params);
}
