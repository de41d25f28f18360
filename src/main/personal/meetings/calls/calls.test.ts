import { beforeEach, describe, expect, it, onTestFinished, test, vi } from 'vitest';
import { withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { decideOnCall } from './decide.ts';
import { callIn, noCall } from './detect-call.ts';
import { CallDetector } from './detector.ts';
import { parseCaptionReply, parseMeetState } from './helper-page.ts';
import { type CallTab, handleFromSourceId, type Look, lookForCalls } from './look.ts';
import { platformOfPage, platformOfWindow } from './sites.ts';
import { standingOf } from './standing.ts';
import { tidyTitle } from './titles.ts';

test.each([
  ['https://meet.google.com/abc-defg-hij?authuser=0', 'google_meet'],
  ['https://meet.google.com/landing', null],
  ['https://acme.zoom.us/j/123', 'zoom'],
  ['https://acme.zoom.us/signin', null],
  ['https://teams.microsoft.com/_#/l/meetup-join/19', 'teams'],
  ['https://example.com/?u=https://acme.zoom.us/j/1', null],
])('%s is %s', (url, platform) => expect(platformOfPage(url)).toBe(platform));

test.each([
  ['Zoom Meeting', 'zoom'],
  ['Weekly sync | Microsoft Teams', null],
  ['Meeting with the design team | Microsoft Teams', 'teams'],
])('a window "%s" is %s', (title, platform) => expect(platformOfWindow(title)).toBe(platform));

test.each([
  ['(2) Meet – Weekly sync - Google Chrome', 'Weekly sync'],
  ['Meet - abc-defg-hij', ''],
  ['Meeting with the board', 'Meeting with the board'],
])('"%s" is called "%s"', (title, own) => expect(tidyTitle(title, 'google_meet')).toBe(own));

test('what is done about a call', () => {
  const meet = { platform: 'google_meet', joined: true } as const;
  const join = { joinAuto: true, joinConsentAt: 'now' };
  expect(decideOnCall(meet, join, false)).toEqual({ action: 'start', reason: 'join' });
  expect(decideOnCall(meet, { joinAuto: true }, false)).toEqual({ action: 'offer' });
  expect(decideOnCall(meet, { autoDetect: 'off', calendarMeetings: true }, true)).toMatchObject({
    reason: 'calendar',
  });
  expect(decideOnCall(meet, { autoDetect: 'off' }, false).action).toBe('ignore');
  expect(decideOnCall(meet, { ...join, autoDetect: 'on', neverFor: ['google_meet'] }, true).action).toBe(
    'ignore',
  );
});

test('what the helper tells is checked', () => {
  expect(['window:7:0', 'window:0:0', 'screen:1:0'].map(handleFromSourceId)).toEqual([7, 0, 0]);
  expect(parseMeetState({ ok: true, result: { state: 'dancing', code: 'ABC' } })).toMatchObject({
    state: 'unknown',
    code: null,
  });
  expect(parseMeetState({ ok: false, error: 'Unknown command "meet.state"' }).outdated).toBe(true);
  const entries = [
    ...Array.from({ length: 600 }, () => ({ speaker: 'A', text: 'x', first: 1 })),
    { text: 'x', first: 1 },
  ];
  const reply = parseCaptionReply({ ok: true, result: { on: 1, entries, cursor: 3 } }, 5);
  expect([reply.entries.length, reply.cursor, reply.on]).toEqual([500, 5, false]);
});

const zoom = { ...noCall(), platform: 'zoom', title: 'Zoom Meeting', hwnd: 7 } as const;
const teams = { ...noCall(), platform: 'teams', title: 'Weekly sync', hwnd: 8 } as const;
const meet = { ...noCall(), platform: 'google_meet', tabId: 3, hwnd: 9, code: 'abc-defg-hij' } as const;

const window = (hwnd: number, title: string, process = '') => ({ hwnd, title, process });
const tab = (fields: Partial<CallTab>): CallTab => ({
  platform: 'google_meet',
  tabId: 3,
  url: 'https://meet.google.com/abc-defg-hij',
  title: 'Meet - abc-defg-hij',
  audible: false,
  code: 'abc-defg-hij',
  state: 'in-call',
  ...fields,
});
const seen = (fields: Partial<Look> = {}): Look => ({
  browser: null,
  tabs: null,
  windows: [],
  seesAllWindows: true,
  microphone: null,
  ...fields,
});
const using = (...programs: string[]) => new Set(programs);

describe('whether a call goes on', () => {
  test.each([
    ['its window is there', zoom, seen({ windows: [window(7, 'Zoom Meeting')] }), 'on'],
    ['its window was replaced', zoom, seen({ windows: [window(6, 'Zoom Meeting')] }), 'on'],
    ['its window is closed', zoom, seen(), 'gone'],
    ['it may be minimised', zoom, seen({ seesAllWindows: false }), 'unsure'],
    ['its program still listens', zoom, seen({ microphone: using('zoom') }), 'on'],
    ['its program listens no more', zoom, seen({ microphone: using('chrome') }), 'over'],
    [
      'its program is muted, and its window is there',
      teams,
      seen({ windows: [window(8, 'Weekly sync | Microsoft Teams')], microphone: using() }),
      'unsure',
    ],
    [
      'its window shows something else',
      teams,
      seen({ windows: [window(8, 'Chat | Microsoft Teams')], microphone: using() }),
      'over',
    ],
    ['its page says so', meet, seen({ tabs: [tab({})] }), 'on'],
    ['its page loads again', meet, seen({ tabs: [tab({ state: 'unknown' })] }), 'unsure'],
    [
      'its page was left',
      meet,
      seen({ tabs: [tab({ state: 'left' })], microphone: using('chrome') }),
      'over',
    ],
    ['its page shows another call', meet, seen({ tabs: [tab({ code: 'xyz-defg-hij' })] }), 'over'],
    ['its tab is closed', meet, seen({ tabs: [] }), 'over'],
    ['the browser helper is away', meet, seen({ windows: [window(9, 'Inbox - Chrome')] }), 'unsure'],
    ['the browser is closed', meet, seen(), 'gone'],
  ])('%s', (_, call, look, standing) => {
    expect(standingOf(call, look)).toBe(standing);
  });

  it('asks only the browser that has the call', () => {
    const windows = [window(9, 'Meet')];
    expect(standingOf({ ...meet, browser: 'msedge' }, seen({ browser: 'chrome', tabs: [], windows }))).toBe(
      'unsure',
    );
  });
});

it('knows a Teams call that is titled by its subject by who uses the microphone', () => {
  const windows = [
    window(1, 'Notes', 'notepad'),
    window(2, 'Weekly sync | Microsoft Teams', 'ms-teams'),
    window(3, 'Chat | Microsoft Teams', 'ms-teams'),
  ];
  expect(callIn(seen({ windows, microphone: using() }))).toBeNull();
  expect(callIn(seen({ windows, microphone: using('msteams') }))).toMatchObject({
    platform: 'teams',
    title: 'Weekly sync',
    hwnd: 2,
  });
});

describe('looking', () => {
  const host = useFakeHost();
  let windows: string[] = [];
  beforeEach(() => {
    windows = [];
    host().screen.captureSources = async () =>
      windows.map((name, at) => ({ id: `window:${at + 1}:0`, name, thumbnail: null }));
  });

  it('prefers the call that the user has joined, and then the program to the page that opened it', async () => {
    consoleLines();
    const helper = await withScriptedHelper();
    const open = (tabId: number, url: string, audible = false) => ({
      tabId,
      url,
      title: `Call ${tabId}`,
      audible,
    });
    let state = 'in-call';
    helper.on('tabs.list', () => [open(1, 'https://x.zoom.us/j/1', true), open(2, tab({}).url)]);
    helper.on('meet.state', () => ({ state, code: 'abc-defg-hij' }));
    windows = ['Notes', 'Call 2 - Chrome'];
    const detect = async () => callIn(await lookForCalls());
    expect(await detect()).toMatchObject({ tabId: 2, joined: true, code: 'abc-defg-hij', hwnd: 2 });
    state = 'lobby';
    expect(await detect()).toMatchObject({ platform: 'zoom', tabId: 1 });
    windows.push('Zoom Meeting');
    expect(await detect()).toMatchObject({ platform: 'zoom', tabId: null, hwnd: 3 });
  });

  function watching(isRecording = true) {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
    const told: string[] = [];
    const state = { busy: false, silent: false };
    const detector = new CallDetector({
      onStart({ title }) {
        if (!state.busy) told.push(`start ${title}`);
        return !state.busy;
      },
      onJoin: () => void told.push('join'),
      onEnd: (end) => void told.push(end),
      isRecording: () => isRecording,
      isSilent: () => state.silent,
    });
    onTestFinished(() => detector.stop());
    detector.start();
    /** As many looks as seconds. */
    const show = async (seconds: number, ...titles: string[]) => {
      windows = titles;
      await vi.advanceTimersByTimeAsync(seconds * 1000);
    };
    return { told, state, show };
  }

  it('follows a call through a missing window, tells its end once, and then the next', async () => {
    const { told, show } = watching();
    await show(3, 'Zoom Meeting');
    await show(3);
    await show(3, 'Zoom Meeting');
    expect(told).toEqual(['start Zoom Meeting']);
    await show(12);
    expect(told).toEqual(['start Zoom Meeting', 'over']);
    await show(2, 'Zoom Meeting');
    // Another window after a pause is another call.
    await show(2);
    await show(2, 'Notes', 'Zoom Meeting');
    expect(told).toEqual(['start Zoom Meeting', 'over', 'start Zoom Meeting', 'over', 'start Zoom Meeting']);
  });

  it('reports a call again that could not be taken', async () => {
    const { told, state, show } = watching();
    state.busy = true;
    await show(3, 'Zoom Meeting');
    state.busy = false;
    await show(3, 'Zoom Meeting');
    expect(told).toEqual(['start Zoom Meeting']);
  });

  it('ends what nothing proves to go on after a long silence, and reports it no second time', async () => {
    const { told, state, show } = watching();
    host().screen.listsMinimised = false;
    await show(3, 'Zoom Meeting');
    state.silent = true;
    await show(1, 'Zoom Meeting');
    expect(told).toEqual(['start Zoom Meeting']);
    await show(1);
    expect(told).toEqual(['start Zoom Meeting', 'silence']);
    state.silent = false;
    await show(5, 'Zoom Meeting');
    expect(told).toHaveLength(2);
  });
});
