import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FakeWindow } from '../../../../../test/support/fake-host/fake-window.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { getSettings, setSettings } from '../../../core/store/settings.ts';
import { setAppLocked } from '../../../core/lifecycle/app-lock.ts';
import { getSessionsWindow, toggleSessions } from '../sessions/sessions-window.ts';
import { applyAgentAppearance, createNotchWindow, hideNotch, showNotch } from './card-window.ts';
import { dockNotch, grabNotchAt, moveNotchTo, notchMouseDown, notchMouseMove, notchMouseUp } from './drag.ts';
import { setNotchHeight } from './height.ts';
import { setNotchInteractive, setNotchRegions } from './mouse.ts';

const host = useFakeHost();
const REGIONS = {
  shell: { x: 12, y: 12, width: 436, height: 60 },
  bar: { x: 12, y: 12, width: 436, height: 40 },
};

let card: FakeWindow;
const area = () => host().screen.primaryDisplay().workArea;
const inCard = (x: number, y: number) => ({ x: card.bounds().x + x, y: card.bounds().y + y });
const settle = () => vi.advanceTimersByTimeAsync(300);

beforeEach(async () => {
  vi.useFakeTimers();
  card = createNotchWindow() as FakeWindow;
  showNotch();
  await vi.advanceTimersByTimeAsync(999);
  if (card.isVisible()) throw new Error('The card showed before its first paint.');
  await settle();
});

afterEach(() => {
  card.close();
  getSessionsWindow()?.close();
  setAppLocked(false);
  vi.useRealTimers();
});

it('grows down from the top and up from the bottom, within its limit, whatever the desk does meanwhile', async () => {
  setNotchHeight(300);
  await vi.advanceTimersByTimeAsync(32);
  showNotch();
  await settle();
  expect(card.bounds()).toEqual({ x: (area().width - 460) / 2, y: 8, width: 460, height: 300 });

  dockNotch('bottom-right');
  setNotchHeight(900);
  await settle();
  expect(card.bounds()).toEqual({ x: area().width - 468, y: area().height - 628, width: 460, height: 620 });
  expect(getSettings().agentPosition.y).toBe(area().height - 84);

  setSettings({ agentScale: 1.75 });
  applyAgentAppearance();
  expect(card.payloads('notch:appearance').at(-1)).toEqual({
    scale: 1.75,
    side: 'bottom',
    maxHeight: Math.min(1085, area().height - 16),
  });
});

it('takes the mouse on its word until it is measured, then only over its shapes or with the keyboard', () => {
  setNotchInteractive(true);
  expect(card.clickThrough).toBe(false);
  setNotchRegions(REGIONS);
  notchMouseMove(inCard(2, 2));
  expect(card.clickThrough).toBe(true);
  notchMouseMove(inCard(20, 60));
  expect(card.clickThrough).toBe(false);
  notchMouseMove(inCard(2, 2));
  setNotchInteractive(true, true);
  expect([card.clickThrough, card.isFocused()]).toEqual([false, true]);
});

it('is dragged only by its bar and only past the threshold, and stays in the hand when the desk changes', () => {
  setNotchRegions(REGIONS);
  expect(notchMouseDown(inCard(20, 60))).toBe(false);
  notchMouseDown(inCard(20, 20));
  notchMouseMove(inCard(23, 20));
  notchMouseUp();
  expect(getSettings().agentPosition).toEqual({ x: 0, y: 0 });

  notchMouseDown(inCard(20, 20));
  notchMouseMove({ x: 120, y: 220 });
  showNotch();
  notchMouseUp();
  expect(getSettings().agentPosition).toEqual({ x: 100, y: 200 });
});

it('comes back from a fade, and goes when an update is required', async () => {
  hideNotch();
  await vi.advanceTimersByTimeAsync(64);
  showNotch();
  await settle();
  expect([card.isVisible(), card.opacity]).toEqual([true, 1]);
  setAppLocked(true);
  showNotch();
  await settle();
  expect([card.isVisible(), card.opacity]).toEqual([false, 1]);
});

it('takes the sessions window with it, which a toggle just afterwards does not reopen', async () => {
  expect(toggleSessions()).toBe(true);
  hideNotch();
  await vi.advanceTimersByTimeAsync(249);
  expect(toggleSessions()).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(toggleSessions()).toBe(true);
});

it('gives up the keyboard when its page crashes, and loads it again, more slowly each time', async () => {
  setNotchInteractive(true, true);
  card.crash();
  card.sent.length = 0;
  expect(card.focusable).toBe(false);
  await vi.advanceTimersByTimeAsync(300);
  expect([card.isCrashed(), card.payloads('notch:appearance').length]).toEqual([false, 1]);

  card.crash();
  await vi.advanceTimersByTimeAsync(599);
  expect(card.isCrashed()).toBe(true);
  await vi.advanceTimersByTimeAsync(1);
  expect(card.isCrashed()).toBe(false);
});

it('ends a drag with the page that crashed in it, so that the next page gets the height it asks for', async () => {
  grabNotchAt({ x: 700, y: 20 });
  moveNotchTo({ x: 700, y: 120 });
  card.crash();
  await vi.advanceTimersByTimeAsync(1000);
  setNotchHeight(400);
  await vi.advanceTimersByTimeAsync(1000);
  expect(card.bounds().height).toBe(400);
});
