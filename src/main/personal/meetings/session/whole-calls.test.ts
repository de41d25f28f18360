// An hour's call and the next one right behind it, on a fast clock. The test plays the windows and the recorder's page;
// everything else is real.
import { expect, it, onTestFinished, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import type { FakeWindow } from '../../../../../test/support/fake-host/fake-window.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { HOUR_MS, MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { registerMeetings, startMeetings, stopMeetings } from '../register.ts';
import { listMeetings } from '../store/meetings.ts';
import { wrapFor } from './open-wrap.ts';
import { meetState } from './state.ts';

const api = useLocalApi();
const WORDS = 'the plan for the new school is ready '.repeat(16).trim();

/** A recorder that delivers a piece when it is told to, and confirms its stops. */
async function recorderOf(meetingId: string | undefined) {
  const { meet } = api().host.openPage(api().host.windows.named('recorder') as FakeWindow);
  meet.onCaptureStop(() => void meet.captureStopped());
  await meet.captureStarted(true);
  return async (minute: number) => {
    await meet.chunk(new Uint8Array([1]), 'audio/webm', 'system', minute * MINUTE_MS, 20_000, null);
    await expect.poll(() => meetState().live?.segments.at(-1)?.start).toBe(minute * MINUTE_MS);
    expect(meetState().live?.id).toBe(meetingId);
  };
}

it('notes an hour with a window that goes missing, and the next call from its first minute', async () => {
  consoleLines();
  api().provider.speech.always(WORDS);
  setSettings({ meet: { autoDetect: 'on' } });
  let windows = ['Zoom Meeting'];
  api().host.screen.captureSources = async () =>
    windows.map((name) => ({ id: `window:${name.length}:0`, name, thumbnail: null }));
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
  const unregister = registerMeetings();
  onTestFinished(() => {
    stopMeetings();
    unregister();
  });
  const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
  const live = () => meetState().live;

  startMeetings();
  await vi.waitUntil(() => live() !== null);
  const first = live()?.id;
  const deliver = await recorderOf(first);
  for (const minute of [0, 10, 20, 30, 40, 50]) {
    await deliver(minute);
    windows = [];
    await pass(3 * SECOND_MS);
    windows = ['Zoom Meeting'];
    await pass(10 * MINUTE_MS - 3 * SECOND_MS);
  }
  expect([live()?.id, meetState().phase]).toEqual([first, 'recording']);

  windows = ['Meeting with Ana | Microsoft Teams'];
  await pass(2 * SECOND_MS);
  await vi.waitUntil(() => live()?.id !== first && live() !== null);
  const second = live()?.id;
  const deliverNext = await recorderOf(second);
  await deliverNext(0);
  await pass(MINUTE_MS);
  // The lid is closed for a night, which is not part of the call.
  vi.setSystemTime(Date.now() + 8 * HOUR_MS);
  await pass(MINUTE_MS);
  await deliverNext(8 * 60 + 2);
  windows = [];
  await pass(15 * SECOND_MS);
  await vi.waitUntil(() => listMeetings().length === 2, 5000);
  expect(listMeetings()).toMatchObject([
    { id: second, platform: 'teams', title: 'Meeting with Ana' },
    { id: first, platform: 'zoom', title: 'Zoom Meeting' },
  ]);
  const [latest, longest] = listMeetings().map(({ durationSec }) => Math.round(durationSec / 60));
  expect([latest, longest]).toEqual([2, 60]);
  const slept = wrapFor(second ?? '')?.sleeps?.map(({ from, to }) => Math.round((to - from) / HOUR_MS));
  expect(slept).toEqual([8]);
});
