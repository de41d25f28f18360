import { beforeEach, describe, expect, it, onTestFinished, test, vi } from 'vitest';
import { withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { decideOnCall } from './decide.ts';
import { detectCall, handleFromSourceId } from './detect-call.ts';
import { CallDetector } from './detector.ts';
import { parseCaptionReply, parseMeetState } from './helper-page.ts';
import { platformOfPage, platformOfWindow } from './sites.ts';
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

describe('looking', () => {
  const host = useFakeHost();
  let windows: string[] = [];
  beforeEach(() => {
    windows = [];
    host().screen.captureSources = async () =>
      windows.map((name, at) => ({ id: `window:${at + 1}:0`, name, thumbnail: null }));
  });

  it('prefers the call that the user has joined', async () => {
    consoleLines();
    const helper = await withScriptedHelper();
    const tab = (tabId: number, url: string, audible = false) => ({
      tabId,
      url,
      title: `Call ${tabId}`,
      audible,
    });
    const meet = 'https://meet.google.com/abc-defg-hij';
    let state = 'in-call';
    helper.on('tabs.list', () => [tab(1, 'https://x.zoom.us/j/1', true), tab(2, meet)]);
    helper.on('meet.state', () => ({ state, code: 'abc-defg-hij' }));
    windows = ['Notes', 'Call 2 - Chrome'];
    expect(await detectCall()).toMatchObject({ tabId: 2, joined: true, code: 'abc-defg-hij', hwnd: 2 });
    state = 'lobby';
    expect(await detectCall()).toMatchObject({ platform: 'zoom', tabId: 1 });
  });

  it('tells once that a call begins, and that it is over after two looks in vain', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const told: string[] = [];
    const detector = new CallDetector({
      onStart: ({ title }) => void told.push(`start ${title}`),
      onJoin: () => void told.push('join'),
      onEnd: () => void told.push('end'),
      isRecording: () => false,
    });
    onTestFinished(() => detector.stop());
    windows = ['Zoom Meeting'];
    detector.start();
    for (const open of [true, false, true, false, false]) {
      windows = open ? ['Zoom Meeting'] : [];
      await vi.advanceTimersByTimeAsync(5000);
    }
    expect(told).toEqual(['start Zoom Meeting', 'end']);
  });
});
