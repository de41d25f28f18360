// Chats and feeds on web pages, read and worked by the real helper in a real Chromium.
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { runTool } from '../../../../../test/support/browser/bridge.ts';
import { serveSite } from '../../../../../test/support/browser/site.ts';
import { useUserBrowser } from '../../../../../test/support/browser/use-user-browser.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { browserCommand } from '../../browser/bridge/commands.ts';
import { registerTools } from '../../../agent/tools/registry.ts';
import { chatToolSpecs } from './app-chat.ts';

useFakeHost();
const browser = useUserBrowser();
const undos: (() => void)[] = [];
afterEach(() => undos.splice(0).forEach((undo) => undo()));

/**
 * A chat app: a list of chats, and a conversation of which only 30 messages are in the page at a time.
 * Typing sends at Enter, unless the page is told to lose, fail or delay what is sent.
 */
const CHAT = `<meta charset="utf-8"><title>Chats</title>
<style>
  body { display: flex; margin: 0; height: 100vh; font: 14px sans-serif }
  #side { width: 300px } [role=listitem] { height: 60px } #main { flex: 1; display: flex; flex-direction: column }
  #log { flex: 1; overflow-y: auto; position: relative } .bubble { max-width: 60%; width: fit-content; padding: 4px }
  .out { margin-left: auto } [role=row] { position: absolute; left: 0; right: 0; height: 40px }
  header { height: 50px } [role=textbox] { height: 40px }
</style>
<div id="side"><input type="search" aria-label="Search chats"><div role="list" aria-label="Chats"></div></div>
<div id="main"><header><span id="who"></span></header>
<div id="log"><div role="grid" id="rows"></div></div>
<div role="textbox" contenteditable="true" aria-label="Type a message"></div></div>
<script>
  const ROW = 40, HELD = 30;
  const mode = new URLSearchParams(location.search).get('mode');
  const $ = (selector) => document.querySelector(selector);
  const chats = ['Maya Lind', 'Maya Stone', 'Omar'];
  let messages = [];
  const list = $('[role=list]');
  const showChats = () => {
    const wanted = $('input').value.toLowerCase();
    list.replaceChildren(...chats.filter((name) => name.toLowerCase().includes(wanted)).map((name, at) => {
      const row = document.createElement('div');
      row.role = 'listitem';
      row.innerHTML = '<div>' + name + '</div><div>See you there</div><div>9:4' + at + '</div>' + (at ? '' : '<div>2</div>');
      row.onclick = () => openChat(name);
      return row;
    }));
  };
  $('input').oninput = showChats;
  function draw() {
    const log = $('#log'), rows = $('#rows');
    rows.style.height = messages.length * ROW + 'px';
    const first = Math.max(0, Math.min(messages.length - HELD, Math.floor(log.scrollTop / ROW) - 5));
    rows.replaceChildren(...messages.slice(first, first + HELD).map(({ out, text, state }, at) => {
      const row = document.createElement('div');
      row.role = 'row';
      row.style.top = (first + at) * ROW + 'px';
      row.innerHTML = '<div class="bubble ' + (out ? 'out' : '') + '"><div dir="auto">' + text + '</div><div>7:' +
        String((first + at) % 60).padStart(2, '0') + (state ? ' <span role="img" aria-label="' + state + '"></span>' : '') + '</div></div>';
      return row;
    }));
  }
  $('#log').onscroll = draw;
  function openChat(name) {
    $('#who').textContent = name;
    messages = Array.from({ length: 300 }, (_, at) => ({
      out: at % 3 === 0,
      text: at % 7 === 0 ? 'تمام' : at % 5 === 0 ? 'رسالة رقم ' + at : 'Message number ' + at,
      state: at % 3 === 0 ? 'Read' : '',
    }));
    draw();
    $('#log').scrollTop = 1e9;
  }
  $('[role=textbox]').onkeydown = (event) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    if (mode === 'lost') return;
    messages.push({ out: true, text: event.target.textContent, state: mode });
    event.target.textContent = '';
    draw();
    $('#log').scrollTop = 1e9;
  };
  showChats();
</script>`;

const POSTS = Array.from(
  { length: 6 },
  (_, at) => `<div role="article"><h3><a href="/maya">Maya ${at}</a></h3><a href="/post/${at}">${at + 1}h</a>
    <div dir="auto">Post ${at} begins <span class="rest" hidden>and ends</span>
    <button onclick="this.previousElementSibling.hidden = false; this.remove()">See more</button></div>
    <span>${at + 2} likes</span><div role="article" aria-label="Comment by Omar"><strong>Omar</strong><p>Fine</p></div></div>`,
);
const FEED = `<meta charset="utf-8"><title>Feed</title><style>[role=article] { min-height: 200px }</style>
  <div role="feed">${POSTS.join('')}</div>`;

async function openSite(address: string) {
  undos.push(registerTools(chatToolSpecs));
  const site = await serveSite({ '/chat': CHAT, '/feed': FEED });
  onTestFinished(site.close);
  const helper = await browser.paired();
  await helper.open(site.url(address));
  return { site, helper };
}

const chat = (args = {}) => runTool('page.chat', args);

test('an ambiguous name opens nothing, and 300 messages are read once each and in order', async () => {
  await openSite('/chat');
  expect((await chat({ action: 'list' })).text).toMatch(
    /^1 unread of 3 chats shown:\n- UNREAD \(2\) · Maya Lind · "See you there" · 9:40\n/,
  );
  expect((await chat({ action: 'open', name: 'maya' })).text).toMatch(
    /^AMBIGUOUS: .*"Maya Lind", "Maya Stone"/,
  );
  expect((await chat({ action: 'read' })).text).not.toContain('number');
  const opened = await chat({ action: 'open', name: 'Maya Lind' });
  expect(opened.text).toMatch(/^opened: the chat with Maya Lind .*page\.type \{"target":"Type a message"/);

  const read = await browserCommand('page.chat', { action: 'read', max: 400, timeoutMs: 50_000 }, 60_000);
  expect(read).toMatchObject({ ok: true, result: { chat: 'Maya Lind', reachedTop: true, gaps: 0 } });
  const { messages } = read.result as { messages: { text: string; from: string; time: string }[] };
  const expected = Array.from({ length: 300 }, (_, at) =>
    at % 7 === 0 ? 'تمام' : at % 5 === 0 ? `رسالة رقم ${at}` : `Message number ${at}`,
  );
  expect(messages.map(({ text }) => text)).toEqual(expected);
  expect(messages.slice(0, 4)).toMatchObject([
    { from: 'you', status: 'read', time: '7:00' },
    { from: 'Maya Lind' },
    { from: 'Maya Lind' },
    { from: 'you' },
  ]);
});

test('what became of a message is told apart', async () => {
  const { site, helper } = await openSite('/chat');
  const outcomes = [
    ['Delivered', /^SENT: .* status delivered/],
    ['lost', /^NOT SENT: the words are still in the message box/],
    ['Sending', /^NOT SENT: still sending/],
    ['Not sent', /^NOT SENT: the app says/],
  ] as const;
  for (const [mode, answer] of outcomes) {
    const page = await helper.open(site.url(`/chat?mode=${mode}`));
    await chat({ action: 'open', name: 'Omar' });
    const box = page.getByRole('textbox', { name: 'Type a message' });
    await box.fill('Message number 299');
    await box.press('Enter');
    const sent = await chat({ action: 'sent', text: 'Message number 299', seconds: 1 });
    expect(sent.text).toMatch(answer);
    expect(sent.readBack?.proves).toBe(sent.ok ? 'sent' : undefined);
  }
});

test('a feed is read with its posts opened, apart from their comments', async () => {
  await openSite('/feed');
  const feed = (await runTool('page.feed', { max: 5 })).text;
  expect(feed).toMatch(/^5 posts from Feed — stopped: .*; opened \d "See more"\n1\. Maya 0 · 1h · 2 likes\n/);
  expect(feed).toContain('Post 0 begins and ends');
  expect((await runTool('page.feed', { what: 'comments', max: 2 })).text).toContain('1. Omar\n   Fine');
});
