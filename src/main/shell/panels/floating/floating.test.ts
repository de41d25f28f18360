import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { createFloatingWindow } from './floating-window.ts';
import { passThroughOwnChrome, setChromeMouse } from './mouse.ts';
import { endCinema, hideOwnChrome, revealInactive, setChromeHovered } from './opacity.ts';
import { setCinemaBusyCheck, startCinemaWatch, startTopMostWatch, stopChromeWatches } from './watches.ts';

const host = useFakeHost();

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  stopChromeWatches();
  vi.useRealTimers();
});

function shownAt(x: number) {
  const created = createFloatingWindow({
    name: 'chip',
    route: '/fix',
    bounds: { x, y: 0, width: 100, height: 100 },
  });
  revealInactive(created);
  return created;
}

const opacities = () =>
  host()
    .windows.all()
    .map(({ opacity }) => opacity);
const clickThroughs = () =>
  host()
    .windows.all()
    .map(({ clickThrough }) => clickThrough);

it('steps back from a full-screen program, except when hovered, busy or out of a screenshot', async () => {
  const [hovered, other] = [shownAt(0), shownAt(200)];
  host().windows.create({ name: 'main-window', kind: 'framed' }).bringForward();
  let busy = false;
  setCinemaBusyCheck(() => busy);
  setChromeHovered(hovered, true);
  startCinemaWatch(async () => true);
  await vi.advanceTimersByTimeAsync(2000);
  expect(opacities()).toEqual([1, 0.55, 1]);

  const restore = hideOwnChrome();
  setChromeHovered(other, true);
  expect(opacities()).toEqual([0, 0, 1]);
  restore();
  setChromeHovered(hovered, false);
  restore();
  expect(opacities()).toEqual([0.55, 0.55, 1]);

  busy = true;
  await vi.advanceTimersByTimeAsync(2000);
  expect(opacities()).toEqual([1, 1, 1]);
});

it.each([
  [false, 0],
  [true, 1],
])(
  'with reduced motion %s, a window that was hidden faint starts at %i and ends full',
  async (reduced, first) => {
    Object.assign(host().screen, { prefersReducedMotion: () => reduced });
    const chip = shownAt(0);
    setCinemaBusyCheck(() => false);
    startCinemaWatch(async () => true);
    await vi.advanceTimersByTimeAsync(2000);
    chip.hide();
    endCinema();
    revealInactive(chip);
    expect(opacities()).toEqual([first]);
    vi.advanceTimersByTime(160);
    expect(opacities()).toEqual([1]);
  },
);

it("lets the agent's click through the window under it, for four seconds at most", () => {
  const first = shownAt(0);
  shownAt(100);
  const restore = passThroughOwnChrome({ x: 99, y: 0 });
  setChromeMouse(first, false);
  expect(clickThroughs()).toEqual([true, false]);
  restore();
  expect(clickThroughs()).toEqual([false, false]);

  passThroughOwnChrome();
  restore();
  expect(clickThroughs()).toEqual([true, true]);
  setChromeMouse(first, true, true);
  vi.advanceTimersByTime(4000);
  expect(clickThroughs()).toEqual([true, false]);
});

it('puts the floating windows back on top every five seconds, and no other window', () => {
  shownAt(0);
  host().windows.create({ name: 'main-window', kind: 'framed' }).bringForward();
  startTopMostWatch();
  vi.advanceTimersByTime(10_000);
  expect(host().windows.created.map(({ timesRaised }) => timesRaised)).toEqual([2, 0]);
});
