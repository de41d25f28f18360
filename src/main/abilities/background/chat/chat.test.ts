// Chats in a desktop app's window, over the Windows helper's protocol, and in the browser helper's answers.
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { runTool, toolText } from '../../../../../test/support/agent/desktop-tools.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { registerTools } from '../../../agent/tools/registry.ts';
import type { UiElement } from '../../../core/win32/controls.ts';
import { chatToolSpecs } from './app-chat.ts';
import { rowFrom } from '../../../../shared/chats/chat-rows.ts';
import { openChatIn, readDesktopChat } from './desktop-chat.ts';
import { renderConversation, renderFeed } from './render-web.ts';
import { sentOn } from '../../../../shared/chats/sent-check.ts';
import { renderSent } from './sent-check.ts';
import { pickName, sameWords, searchesFor, statusWord } from '../../../../shared/chats/words.ts';

type Box = [x: number, y: number, w: number, h: number];
type Control = [role: string, name: string, rect: Box, value?: string];

function elementsOf(controls: readonly Control[]): UiElement[] {
  return controls.map(([role, name, [x, y, w, h], value], at) => ({
    ref: at + 1,
    role,
    name,
    value,
    rect: { x, y, w, h },
    disabled: false,
    focused: false,
  }));
}

const SEARCH: Control = ['Edit', 'Search or start a new chat', [10, 20, 280, 30]];
const chatRow = (name: string, at: number): Control => [
  'ListItem',
  `${name}, See you there, 9:41, 2 unread messages`,
  [10, 60 + at * 60, 280, 56],
];
const messageBox = (value = ''): Control => ['Edit', 'Type a message', [340, 640, 560, 30], value];
const ATTACH: Control = ['Button', 'Attach', [305, 640, 30, 30]];
const SEND: Control = ['Button', 'Send', [910, 640, 30, 30]];
const header = (name: string): Control => ['Text', name, [320, 10, 200, 20]];
const theirs = (text: string, y: number): Control => ['Text', text, [320, y, 200, 20]];
const own = (text: string, y: number): Control => ['Text', text, [760, y, 220, 20]];

/** A window of 1000 pixels with the chat list on the left. */
const windowWith = (...controls: Control[]) => [SEARCH, ATTACH, SEND, ...controls];
const readingOf = (...controls: Control[]) =>
  readDesktopChat({ elements: elementsOf(windowWith(...controls)), truncated: false });

test.each([
  [['Mom', '9:41', 'See you there', '2'], { name: 'Mom', time: '9:41', last: 'See you there', count: 2 }],
  [['3 unread messages', 'Team'], { name: 'Team', unread: true, count: 3 }],
  [['Sara', '99+'], { name: 'Sara', count: 99 }],
  // A name may begin like a weekday.
  [['Monica', 'Sat', 'hi'], { name: 'Monica', time: 'Sat', last: 'hi' }],
])('the texts %j are a row of the chat list', (texts, row) => {
  expect(rowFrom(1, texts)).toMatchObject(row);
});

test('words are compared by their letters, and states by whole phrases', () => {
  expect(sameWords('OK!', 'ok')).toBe(true);
  expect(sameWords('ok', 'ok thanks')).toBe(false);
  expect(sameWords('See you at the station, Maya', 'see you at the station')).toBe(true);
  expect([sameWords('👍🏽', '👍'), sameWords('👍', '👎'), sameWords(' ', '')]).toEqual([true, false, false]);
  const states = [
    'Seen by Maya Lind',
    'Failed to send',
    'فشل الإرسال',
    'Sent',
    'Sent you a photo',
    'Sending…',
  ];
  expect(states.map(statusWord)).toEqual(['read', 'failed', 'failed', 'sent', '', 'pending']);
  expect(rowFrom(1, ['Archived', '4'])).toBeNull();
});

test('a name is found by its whole words, however they are spaced', () => {
  const chats = ['Juliana', 'Banana bread', 'Mary-Ann O’Neil', '李雷老师'];
  expect(['Ana', 'maryann', 'ONeil', '李雷'].map((name) => pickName(chats, name))).toEqual([
    null,
    'Mary-Ann O’Neil',
    'Mary-Ann O’Neil',
    '李雷老师',
  ]);
  expect(searchesFor('Maya Lind')).toEqual(['Maya Lind']);
  expect(searchesFor('أحمد صلاح').slice(0, 2)).toEqual(['أحمد صلاح', 'احمد']);
});

test('a window is read into its chats, its controls and its messages', () => {
  const chat = readingOf(
    chatRow('Maya Lind', 0),
    header('Maya Lind'),
    ['Text', 'Messages are end-to-end encrypted', [310, 80, 680, 20]],
    theirs('Are you coming?', 120),
    theirs('The train leaves at 8', 142),
    theirs('7:02', 164),
    own('On my way', 220),
    own('7:05', 242),
    own('Read', 264),
    ['ListItem', 'Omar: See you there, 7:06', [320, 300, 200, 30]],
    messageBox(),
  );
  expect(chat).toMatchObject({
    header: 'Maya Lind',
    search: { ref: 1 },
    send: { name: 'Send' },
    chats: [{ name: 'Maya Lind', last: 'See you there', time: '9:41', unread: true, count: 2 }],
  });
  expect(chat.messages).toMatchObject([
    { out: false, from: 'Maya Lind', text: 'Are you coming?\nThe train leaves at 8', time: '7:02' },
    { out: true, from: 'you', text: 'On my way', time: '7:05', status: 'read' },
    { out: false, from: 'Omar', text: 'See you there', time: '7:06' },
  ]);
});

test.each([
  ['sent', [own('See you at eight', 200), own('Delivered', 222)], '', /^SENT: .* status delivered\.$/],
  ['answered', [own('See you at eight', 200), theirs('Fine', 260)], '', /^SENT: .*$/],
  [
    'followed',
    [own('See you at eight', 200), theirs('Fine', 260), own('Bye', 320)],
    '',
    /1 reply came after/,
  ],
  [
    'failed',
    [own('See you at eight', 200), own('Not sent', 222)],
    '',
    /^NOT SENT: the app says[^]*Re-send it/,
  ],
  ['pending', [own('See you at eight', 200), own('Sending', 222)], '', /still sending[^]*Wait a little/],
  ['missing', [own('Hello', 200)], '', /^NOT SENT: no message of yours.*newest message there is "Hello"/],
  // The same words went out earlier.
  [
    'typed again',
    [own('See you at eight', 200)],
    'See you at eight',
    /^NOT SENT: the words are still in the/,
  ],
] as [string, Control[], string, RegExp][])(
  'a message that is %s is told apart',
  (_, messages, typed, text) => {
    const chat = readingOf(header('Maya Lind'), ...messages, messageBox(typed));
    expect(renderSent(sentOn(openChatIn(chat), 'See you at eight'), 'See you at eight').text).toMatch(text);
  },
);

test('a long conversation is cut at its old end, and a feed at its far end', () => {
  const messages = Array.from({ length: 300 }, (_, at) => ({
    from: 'Maya',
    text: `${at} ${'x'.repeat(90)}`,
  }));
  const conversation = renderConversation({ messages, reachedTop: true });
  expect(conversation).toContain('\n…(older messages cut)\n');
  expect(conversation).toMatch(/Maya: 299 x+\nThe newest message is from Maya\.$/);
  const feed = renderFeed({ items: messages.map(({ text }) => ({ author: 'Maya', text, likes: 2 })) });
  expect(feed).toContain('1. Maya · 2 likes\n   0 xxx');
  expect(feed).toMatch(/…\(cut; ask for fewer with "max"\)$/);
});

describe("in the app's own window", () => {
  useFakeHost();
  const peer = useHelperPeer();
  let unregister: () => void;
  beforeAll(() => void (unregister = registerTools(chatToolSpecs)));
  afterAll(() => unregister());

  const shows = (...controls: Control[]) => ({
    hwnd: 7,
    process: 'WhatsApp',
    title: 'WhatsApp',
    elements: elementsOf(windowWith(...controls)),
  });
  const found = { found: true, hwnd: 7, process: 'WhatsApp', title: 'WhatsApp' };

  test('a name that fits two chats opens neither, and a full name opens its own', async () => {
    peer().always('findwindow', found);
    peer().always('uitree', shows(chatRow('Maya Lind', 0), chatRow('Maya Stone', 1), messageBox()));
    expect(await toolText('app.chat', { action: 'open', name: 'maya' })).toMatch(
      /^AMBIGUOUS: .*: "Maya Lind", "Maya Stone"\. Nothing was opened\./,
    );
    expect(peer().sent('uiact')).toEqual([]);

    peer().always('uiact', () => {
      peer().always('uitree', shows(chatRow('Maya Lind', 0), header('Maya Lind'), messageBox()));
      return { ok: true, did: 'invoke' };
    });
    const opened = await runTool('app.chat', { action: 'open', name: 'Maya Lind' });
    expect(opened.ok).toBe(true);
    expect(opened.text).toMatch(
      /^opened: the chat with Maya Lind \(via the chat list\)\.\nWhatsApp \(desktop/,
    );
    expect(await toolText('app.chat', { action: 'open', name: 'Maya' })).toMatch(/^already open/);
    // With two of that name there, the open chat need not be the one that is meant.
    const both = [chatRow('Maya Lind', 0), chatRow('Maya Stone', 1), header('Maya Stone'), messageBox()];
    peer().always('uitree', shows(...both));
    expect(await toolText('app.chat', { action: 'open', name: 'Maya' })).toMatch(/^AMBIGUOUS/);
    expect(await toolText('app.chat', { action: 'open', name: 'Maya Stone' })).toMatch(/^already open/);
    expect(peer().sent('uiact')).toHaveLength(1);
  });

  test('a message counts once the window shows it, and the window of a browser is not the app', async () => {
    peer().always('findwindow', found);
    peer().always('uitree', shows(header('Maya Lind'), own('On my way', 200), messageBox()));
    peer().next('uitree', shows(header('Maya Lind'), messageBox('On my way')));
    const sent = await runTool('app.chat', { action: 'sent', text: 'On my way' });
    expect(sent).toMatchObject({
      ok: true,
      readBack: { proves: 'sent', claim: expect.stringMatching(/\(WhatsApp desktop app\)$/) },
    });
    expect(await toolText('app.chat', { action: 'where' })).toContain('USE: the desktop app');

    peer().always('findwindow', { ...found, process: 'chrome' });
    await vi.waitFor(async () =>
      expect(await toolText('app.chat', { action: 'where' })).toContain('USE: the web app'),
    );
    expect(await toolText('app.chat', { action: 'list' })).toMatch(
      /^FAILED: WhatsApp for Windows has no window/,
    );
  });
});
