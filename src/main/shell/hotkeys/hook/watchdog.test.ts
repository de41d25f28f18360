import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { FakeHook } from '../../../../../test/support/dictation/keyboard.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { imeLanguagesFromPreload } from '../ime-layouts.ts';
import { hookIsDown, hookStatus, restartHookNow, startGlobalHooks, stopGlobalHooks } from './global-hook.ts';
import { createKeyTrace } from './key-trace.ts';
import { liveness } from './liveness.ts';

const host = useFakeHost();
let hook: FakeHook;

const seconds = (count: number) => vi.advanceTimersByTime(count * 1000);
const restarts = () => hook.starts - 1;
const stall = () => {
  vi.setSystemTime(Date.now() + 700);
  seconds(1);
};

beforeEach(() => {
  vi.useFakeTimers();
  hook = new FakeHook();
  startGlobalHooks(hook);
  hook.tap('a');
});

afterEach(() => {
  stopGlobalHooks();
  vi.useRealTimers();
});

it('takes silence for nothing where more than input counts as input', () => {
  seconds(60);
  expect(restarts()).toBe(0);
});

describe('on Windows', () => {
  const peer = useHelperPeer();

  // The hook that the tests above use was started for another system.
  beforeEach(() => {
    stopGlobalHooks();
    hook = new FakeHook();
    startGlobalHooks(hook);
  });

  /** Lets seconds pass until it holds. They may pass faster than the helper, which is asked before each restart. */
  const passUntil = (holds: () => boolean) =>
    vi.waitUntil(
      () => {
        seconds(1);
        return holds();
      },
      { timeout: 4000 },
    );

  it('restarts a silent hook, tells the user once when that fails, and starts afresh when it is heard again', async () => {
    peer().always('fg', { elevated: false });
    const told = () => host().notifications.shown;
    hook.tap('a');
    seconds(5);
    expect(restarts()).toBe(0);
    await passUntil(() => told().length === 1);
    expect(restarts()).toBeGreaterThanOrEqual(3);
    expect(told()).toMatchObject([{ title: 'Dorvane may have lost the keyboard' }]);
    hook.tap('a');
    await passUntil(() => told().length === 2);
    expect(hookStatus().hookRunning).toBe(true);
  });

  it('leaves the hook alone while the user is away, points or only scrolls', () => {
    for (const event of ['mousemove', 'wheel']) {
      for (let second = 0; second < 10; second++) {
        hook.emit(event, { x: 0, y: 0 });
        seconds(1);
      }
    }
    host().power.idle = 3;
    seconds(3600);
    expect(peer().sent('fg')).toEqual([]);
  });

  it('does not take a hook for dead that has had nothing to hear yet', () => {
    stopGlobalHooks();
    liveness.lastHookEventAt = 0;
    hook = new FakeHook();
    startGlobalHooks(hook);
    seconds(5);
    host().power.idle = 3;
    seconds(60);
    expect(peer().sent('fg')).toEqual([]);
  });

  it('knows that neither the lock screen nor an elevated program lets it hear', async () => {
    host().power.locked = true;
    seconds(60);
    expect(restarts()).toBe(0);
    host().power.locked = false;
    host().power.events.emit('unlock-screen');
    expect(restarts()).toBe(1);

    const asked = () => peer().sent('fg').length;
    peer().always('fg', { elevated: true });
    seconds(6);
    await vi.waitUntil(() => asked() === 1);
    peer().always('fg', { elevated: false });
    await passUntil(() => restarts() > 1);
    expect(asked()).toBeGreaterThan(1);
  });
});

it('puts the hook back after a stall unless it still hears, and backs off while that fails', async () => {
  host().power.idle = 60;
  stall();
  await vi.advanceTimersByTimeAsync(100);
  hook.tap('a');
  await vi.advanceTimersByTimeAsync(900);
  expect(restarts()).toBe(0);

  hook.failsToStart = true;
  stall();
  await vi.advanceTimersByTimeAsync(300);
  expect(hookIsDown()).toBe(true);
  for (const [index, gap] of [1, 2, 4, 8, 16, 30, 30].entries()) {
    seconds(gap - 1);
    expect(restarts()).toBe(index + 1);
    seconds(1);
  }
  hook.failsToStart = false;
  restartHookNow();
  expect(hookStatus()).toEqual({ hookRepairs: 0, hookRunning: true });
});

it('reports a failed first start, and does not try again', async () => {
  stopGlobalHooks();
  hook = Object.assign(new FakeHook(), { failsToStart: true });
  startGlobalHooks(hook);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(restarts()).toBe(0);
  expect(host().dialogs.shown).toMatchObject([
    { title: 'Dorvane could not detect hotkeys', message: expect.stringContaining('X11') },
  ]);
});

it('keeps the newest 400 events of the key trace', () => {
  let now = 1000;
  const trace = createKeyTrace(() => now++);
  expect(trace.format()).toBe('No key events recorded.');
  for (let count = 0; count < 500; count++) {
    trace.record({ key: 'capslock', edge: 'up', injected: false, mods: 'c-s-', decided: '' });
  }
  expect(trace.entries()).toHaveLength(400);
  expect(trace.format().split('\n')[0]).toBe('   100ms  capslock   up   c-s-           ');
});

it('finds the input methods among the keyboard layouts', () => {
  const listing = ['00000411', '00000409', 'e0200804', '00000404']
    .map((id) => `  1  REG_SZ    ${id}`)
    .join('\r\n');
  expect(imeLanguagesFromPreload(listing)).toEqual(['ja', 'zh']);
});
