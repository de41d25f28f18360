import { expect, test } from 'vitest';
import { ButtonBook } from '../chat/button-book.ts';
import { splitMessage, taskLine } from '../texts/pieces.ts';
import { type ChatState, emptyChatState } from './chat-state.ts';
import { extensionFor, filesToSend, inboundRefusal } from './files.ts';
import { type ReadMessage, routeMessage } from './route-message.ts';
import { taskText } from './task-texts.ts';
import { isInArabic, preferredNameIn } from './words.ts';

const MINUTE = 60_000;
const NOW = Date.parse('2026-05-01T12:00:00Z');

test('each message finds its road', () => {
  const text: ReadMessage = { kind: 'text', at: new Date(NOW).toISOString() };
  const voice: ReadMessage = { ...text, kind: 'voice' };
  const card = { key: 'k', confirmId: 'c', reachedAt: NOW - MINUTE };
  const running: Partial<ChatState> = { running: { runId: 'r', task: 't' } };
  const last = (minutesAgo: number, asked: string | null = null) => ({
    last: { runId: 'r', task: 't', endedAt: NOW - minutesAgo * MINUTE, asked },
  });
  const desk = (minutesAgo: number) => ({
    deskConfirm: { key: 'k', at: NOW - minutesAgo * MINUTE, reachedAt: NOW - minutesAgo * MINUTE },
  });
  const cases: [ReadMessage, string, Partial<ChatState>, string][] = [
    [text, '/Status@SomeBot now', {}, 'status'],
    [text, '/new', {}, 'new'],
    [text, '/new buy milk', {}, 'task'],
    [text, '/weather', {}, 'task'],
    [text, ' ', {}, 'empty'],
    [voice, '', {}, 'task'],
    [text, 'Yes!', { ...running, pendingConfirm: card }, 'confirm'],
    [text, 'تمام', { ...running, pendingConfirm: card }, 'confirm'],
    [text, 'yes', { ...running, pendingConfirm: { ...card, reachedAt: NOW } }, 'early-answer'],
    [text, 'yes', { ...running, pendingConfirm: { ...card, reachedAt: null } }, 'early-answer'],
    [text, 'yes please', { ...running, pendingConfirm: card }, 'confirm'],
    [text, 'yes, but not to Sam', { ...running, pendingConfirm: card }, 'steer'],
    [text, 'stop!', { ...running, pendingConfirm: card }, 'steer'],
    [text, 'only the red ones', running, 'steer'],
    [text, 'make the headings bold', running, 'steer'],
    [text, 'فكرني بكرة أدفع الإيجار', running, 'steer'],
    [{ ...text, forwarded: true }, 'make the headings bold', running, 'task'],
    [text, 'yes', desk(59), 'confirm'],
    [text, 'yes', desk(61), 'task'],
    // Above it stands a draft, which came after the card.
    [text, 'Send it', { ...desk(10), ...last(2) }, 'follow'],
    [text, 'Send it', { ...desk(2), ...last(10) }, 'confirm'],
    [text, 'yes', { ...running, ...desk(0.5), pendingConfirm: card }, 'early-answer'],
    [text, 'yes', { ...running, ...desk(2), pendingConfirm: card }, 'confirm'],
    [voice, 'the top one', last(11 * 60, 'Which shelf?'), 'answer'],
    [voice, 'and Sara', last(10), 'task'],
    [text, 'and Sara', last(10), 'follow'],
    [{ kind: 'callback', data: 'c:k:y' }, '', { pendingConfirm: card }, 'confirm'],
    [{ kind: 'callback', data: 'd:gone' }, '', {}, 'stale-button'],
    [{ kind: 'callback', data: 'x' }, '', {}, 'stale-button'],
  ];
  const route = ([message, said, chat]: (typeof cases)[number]) =>
    routeMessage(message, said, { ...emptyChatState(), ...chat }, NOW, (key) => key === 'k').type;
  expect(cases.map(route)).toEqual(cases.map(([, , , type]) => type));
});

test('files come in and go out only as they may', () => {
  const refusal = (name: string, size = 1, mime = '') =>
    inboundRefusal({ file: { id: 'f', name, mime, size } });
  const limit = 20 * 1024 * 1024;
  expect([refusal('a.pdf', limit), refusal('a.pdf', limit + 1)]).toEqual([null, 'fileTooBig']);
  expect([refusal('setup.EXE '), refusal('setup.exe. .')]).toEqual(['fileType', 'fileType']);
  expect([extensionFor('document', 'Report.PDF', ''), extensionFor('voice', '', '')]).toEqual([
    '.pdf',
    '.ogg',
  ]);
  const made = ['a', 'A', 'b', 'c', 'd', 'e', 'f'].map((path) => ({ path, bytes: path === 'b' ? 0 : 5 }));
  expect(filesToSend(made)).toEqual(['a', 'c', 'd', 'e', 'f']);
});

test('words are read as they were meant', () => {
  const photo = { kind: 'photo', path: '/p.jpg' } as const;
  expect(taskText('check this', [photo])).toBe(
    'check this\n\nI sent this file from Telegram; it is saved on this computer:\n- /p.jpg (a photo)',
  );
  expect(taskLine(taskText('check\nthis', [photo]), 140)).toBe('check this');
  expect(taskText('', [photo], true)).toMatch(/^This belongs to it too\.\n\nI sent this file/);
  expect(taskText('', [{ kind: 'voice', path: '/v.ogg', transcript: 'buy milk' }])).toBe('buy milk');
  expect(preferredNameIn('call me later')).toBeNull();
  expect(['please call me Alex.', 'call me Alex Smith', 'اسمي نور'].map(preferredNameIn)).toEqual([
    'Alex',
    null,
    'نور',
  ]);
  expect(['👍', 'abcde مرحبا', 'abcdef مرحبا', '/new شاي', '/status', ''].map(isInArabic)).toEqual([
    false,
    true,
    false,
    true,
    undefined,
    undefined,
  ]);
});

test('a long text is split where it hurts least, and nothing of it is lost', () => {
  const paragraph = `${'a'.repeat(3000)}\n\n${'b'.repeat(6000)}`;
  expect(splitMessage(paragraph).map(({ length }) => length)).toEqual([3000, 4000, 2000]);
  expect(splitMessage('x'.repeat(4001)).map(({ length }) => length)).toEqual([4000, 1]);
  expect(splitMessage(' \n ')).toEqual([]);
});

test('the button book keeps the newest, for a week, and never what only memory can do', () => {
  let now = NOW;
  const book = new ButtonBook({ max: 2, now: () => now });
  const [first, second, third] = ['1', '2', '3'].map((runId) => book.add({ runId }));
  expect([first, second, third].map((key = '') => book.has(key))).toEqual([false, true, true]);
  book.add({ custom: true });
  expect(book.snapshot()).toMatchObject([{ runId: '3' }]);
  now += 8 * 24 * 60 * MINUTE;
  expect(book.has(third ?? '')).toBe(false);
});
