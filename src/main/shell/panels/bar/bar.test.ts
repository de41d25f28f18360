import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { CaretAnchor } from '../../../../shared/focus/focus-context.ts';
import { getSettings, setSettings } from '../../../core/store/settings.ts';
import { applySettingsChange } from '../../../core/store/settings-effects.ts';
import { lockEffects, setAppLocked } from '../../../core/lifecycle/app-lock.ts';
import { registerPanels, startBar } from '../register.ts';
import { dockPill, onPillPageLost, sendToPill, setPillActive, showPillAtRest } from './bar-window.ts';
import { positionForAnchor } from './placement.ts';
import { movePillTo, pillMouseDown, pillMouseMove, pillMouseUp, setPillInteractive } from './pointer.ts';

const host = useFakeHost();

beforeEach(async () => {
  vi.useFakeTimers();
  registerPanels();
  startBar();
  await vi.advanceTimersByTimeAsync(0);
});
afterEach(() => vi.useRealTimers());

function bar() {
  const found = host()
    .windows.all()
    .find(({ name }) => name === 'pill');
  if (!found) throw new Error('There is no bar.');
  return found;
}

it('rests at the bottom, click-through, and follows docking and the scale', () => {
  expect([bar().isVisible(), bar().isFocused(), bar().clickThrough]).toEqual([true, false, true]);
  expect(bar().bounds()).toEqual({ x: 750, y: 962, width: 420, height: 76 });
  dockPill('bottom-right');
  expect(getSettings().barPosition).toEqual({ x: 1492, y: 962, edge: 'bottom' });
  expect(bar().bounds().y).toBe(960);
  applySettingsChange({ barScale: 2, barTheme: 'pine' });
  expect(bar().bounds()).toEqual({ x: 1181, y: 903, width: 735, height: 133 });
  expect(bar().payloads('pill:appearance').at(-1)).toEqual({ scale: 1.75, theme: 'pine' });
});

it.each<[string, CaretAnchor, number, number]>([
  ['under a caret', { x: 600, y: 300, w: 0, h: 20, source: 'caret' }, 398, 332],
  ["under an element's middle", { x: 600, y: 300, w: 200, h: 20, source: 'element' }, 490, 332],
  ['above a caret at the bottom', { x: 10, y: 1000, w: 1, h: 20, source: 'caret' }, 4, 912],
])('goes %s', (_where, anchor, x, y) => {
  expect(positionForAnchor(anchor)).toMatchObject({ x, y });
});

it('tells the page on Windows where the pointer is in its window, and once when it has left', () => {
  host().app.os = 'win32';
  for (const x of [100, 760, 761, 100, 99]) pillMouseMove({ x, y: 970 });
  expect(bar().payloads('pill:pointer')).toEqual([{ x: 10, y: 8 }, { x: 11, y: 8 }, null]);
});

it('follows the pointer while active, but not by less than 28 px, and hides afterwards', () => {
  setSettings({ pillPlacement: 'follow-caret', showBarAlways: false });
  const places = [960, 987, 988].map((x) => {
    host().screen.pointerAt = { x, y: 540 };
    setPillActive(true);
    return bar().bounds().x;
  });
  expect(places).toEqual([750, 750, 778]);
  setPillActive(false);
  host().screen.changes.emit();
  expect(bar().isVisible()).toBe(false);
});

it('stays hidden while a required update locks the program', () => {
  setAppLocked(true);
  lockEffects.get('bar')?.(true);
  setPillActive(true);
  dockPill('top-left');
  setAppLocked(false);
  expect(bar().isVisible()).toBe(false);
});

it('is dragged through the hook once the page has the pointer, and stays where it is dropped', () => {
  setSettings({ pillPlacement: 'follow-caret' });
  const grip = { x: 950, y: 1000 };
  expect(pillMouseDown(grip)).toBe(false);
  setPillInteractive(true);
  expect(pillMouseDown(grip)).toBe(true);
  pillMouseMove({ x: 959, y: 1000 });
  pillMouseUp();
  expect(getSettings().pillPlacement).toBe('follow-caret');

  pillMouseDown(grip);
  pillMouseMove({ x: 250, y: 500 });
  movePillTo(900, 100);
  showPillAtRest();
  pillMouseUp();
  vi.advanceTimersByTime(120);
  expect(getSettings()).toMatchObject({
    pillPlacement: 'fixed',
    barPosition: { x: 50, y: 462, edge: 'left' },
  });
  expect(bar().payloads('pill:dragging')).toEqual([true, false]);
});

it('is freed from a drag that never ends', () => {
  movePillTo(300, 300);
  vi.advanceTimersByTime(4000);
  showPillAtRest();
  expect(bar().bounds().y).toBe(962);
});

it('reloads a crashed page, and the message that waited for it starts a dictation that is not reset', async () => {
  const losses: string[] = [];
  const unsubscribe = onPillPageLost((reason) => losses.push(reason));
  bar().crash();
  sendToPill('recording:push-start');
  expect(bar().payloads('recording:push-start')).toHaveLength(0);
  await vi.advanceTimersByTimeAsync(300);
  expect(losses).toEqual(['the pill renderer crashed']);

  bar().crash();
  await vi.advanceTimersByTimeAsync(300);
  expect(bar().isCrashed()).toBe(false);
  bar().emit('loaded');
  unsubscribe();
  expect(losses.at(-1)).toBe('the pill window reloaded mid-dictation');
  expect(bar().payloads('recording:push-start')).toHaveLength(1);
});
