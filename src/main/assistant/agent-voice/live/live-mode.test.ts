import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { readData } from '../../../core/store/data/data-file.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { commandContext } from '../../commands/recognise/context.ts';
import { parseAction } from '../../commands/recognise/decide.ts';
import { realtimeDecision } from './decision.ts';
import { keepInHistory } from './keep-in-history.ts';
import {
  configureRealtime,
  handleRealtime,
  realtimeOn,
  realtimePartial,
  startRealtime,
  stopRealtime,
} from './live-mode.ts';

useFakeHost();

let seen: { ran: string[]; said: string[]; tasks: string[]; listens: number };
let works: (label: string) => boolean;
let isAllowed: boolean;

beforeEach(() => {
  seen = { ran: [], said: [], tasks: [], listens: 0 };
  works = () => true;
  isAllowed = true;
  configureRealtime({
    parse: parseAction,
    listen: () => isAllowed && ++seen.listens > 0,
    stopListening: () => {},
    say: (text) => seen.said.push(fillPlaceholders(text)),
    changed: () => {},
    keep: keepInHistory,
    agent: async (task) => seen.tasks.push(task),
    async run({ label, kind }) {
      seen.ran.push(label);
      return { ok: works(label), label, kind, completed: 1, ms: 0 };
    },
  });
});
afterEach(() => void vi.useRealTimers());

it.each([
  ['open YouTube and search for rain sounds', ['Opened YouTube', 'YouTube: rain sounds'], null],
  ['open Notepad, then type salt and pepper', ['Opened Notepad', 'Typed "salt and pepper"'], null],
  ['افتح كروم وبعدين ابحث عن الطقس في جوجل', ['Opened Chrome', 'Google: الطقس'], null],
  ['افتح اليوتيوب وابحث عن فيروز', ['Opened YouTube', 'YouTube: فيروز'], null],
  ['اكتب مرحبا وأرسلها', [], 'اكتب مرحبا وأرسلها'],
  ['type hello and press enter', [], 'type hello and press enter'],
  ['open WhatsApp and message Sam', [], 'open WhatsApp and message Sam'],
  ['select all, then send it, then scroll down', ['Selected all'], 'send it and then scroll down'],
  ['delete that', [], 'delete that'],
  ['typewriter prices', [], 'typewriter prices'],
  ['tell Sam I am late, open Chrome', [], 'tell Sam I am late, open Chrome'],
])('"%s" is done at once as %j', (sentence, done, rest) => {
  expect(realtimeDecision(sentence, commandContext(null), parseAction)).toMatchObject({ done, rest });
});

it('tells in Arabic what it did, where the interface is Arabic', async () => {
  setSettings({ uiLanguage: 'ar' });
  startRealtime('test');
  for (const sentence of [
    'اكتب صباح الخير يا سارة',
    'افتح الحاسبة',
    'افتح يوتيوب',
    'search Maps for pharmacies',
  ])
    await handleRealtime(sentence);
  expect(seen.said.slice(1)).toEqual([
    'كُتب «صباح الخير يا سارة»',
    'تم فتح الحاسبة',
    'تم فتح YouTube',
    'الخرائط: pharmacies',
  ]);
});

it('is off where the microphone may not be opened, also in the middle', async () => {
  isAllowed = false;
  startRealtime('test');
  expect([realtimeOn(), seen.said.at(-1)]).toEqual([false, '']);
  isAllowed = true;
  startRealtime('test');
  isAllowed = false;
  await handleRealtime('scroll down');
  expect(realtimeOn()).toBe(false);
});

it('runs finished steps while the sentence is spoken, and none of them twice', async () => {
  expect(await handleRealtime('open Spotify')).toBe(false);
  expect(await handleRealtime('Start live mode.')).toBe(true);
  realtimePartial('open Spotify, then scroll');
  realtimePartial('open Spotify, then scroll down');
  await handleRealtime('Open Spotify, then scroll down, then close it.');
  expect(seen).toEqual({
    ran: ['Opened Spotify', 'Scrolled down'],
    said: [
      'Live: say what to do',
      'Opened Spotify · listening',
      'Opened Spotify · Scrolled down · working on the rest',
    ],
    tasks: ['Already done just now: Opened Spotify; Scrolled down. Now: close it'],
    listens: 2,
  });
});

it('hands nothing to the agent after a step that failed, or after a stop', async () => {
  startRealtime('test');
  works = (label) => label !== 'Copied';
  await handleRealtime('select all and copy it and close it');
  expect(seen.said.at(-1)).toBe("Selected all · That didn't work — nothing happened.");

  works = () => (stopRealtime('test'), true);
  await handleRealtime('scroll up and paste it and close it');
  expect([seen.ran.at(-1), seen.tasks, seen.listens]).toEqual(['Scrolled up', [], 2]);
});

it('keeps each sentence of which something was done in the history', async () => {
  startRealtime('test');
  works = (label) => label !== 'Copied';
  for (const sentence of ['copy it', 'scroll up and copy it', 'tell Sam', 'type hello'])
    await handleRealtime(sentence);
  expect(readData().transcripts).toMatchObject([
    { rawText: 'type hello', action: { label: 'Typed "hello"', ok: true } },
    { rawText: 'scroll up and copy it', action: { label: 'Scrolled up', ok: true } },
  ]);
});

it('ends by voice, or two minutes after the last finished sentence', async () => {
  vi.useFakeTimers();
  await handleRealtime('الوضع المباشر');
  await handleRealtime("Okay, that's all.");
  await vi.advanceTimersByTimeAsync(2500);
  expect(seen.said.slice(-2)).toEqual(['Live voice off', '']);

  startRealtime('test');
  await vi.advanceTimersByTimeAsync(119_000);
  realtimePartial('still talking');
  expect(realtimeOn()).toBe(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(realtimeOn()).toBe(false);
});
