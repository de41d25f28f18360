// The overlay's windows: one over each display, click-through, and there only while they have something to show.
import { platform } from '../../../platform/current.ts';
import type { Display } from '../../../platform/screen.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { Timer } from '../../../shared/basics/time.ts';
import { type Point, type Rect, roundPoint } from '../../../shared/geometry/rect.ts';
import {
  DONE_FADE_MS,
  emptyOverlayState,
  needsWindow,
  type OverlayState,
} from '../../../shared/overlay/state.ts';
import { push } from '../../core/bridge/push.ts';
import {
  createFloatingWindow,
  forEachWindow,
  whenLoaded,
} from '../../shell/panels/floating/floating-window.ts';
import { setChromeMouse } from '../../shell/panels/floating/mouse.ts';
import { revealInactive } from '../../shell/panels/floating/opacity.ts';

/** The page fades itself out; its window goes a moment later. */
const CLOSE_AFTER_DONE_MS = DONE_FADE_MS + 120;

/** By display id, each with the rectangle that it covers. */
const covers = new Map<number, { window: AppWindow; bounds: Rect }>();
let state = emptyOverlayState();
let doneTimer: Timer | undefined;
let stopWatchingDisplays: Unsubscribe | undefined;

function relativeTo(bounds: Rect, { x, y }: Point): Point {
  return { x: x - bounds.x, y: y - bounds.y };
}

/** The state with the pen in that window's own coordinates. */
export function overlayStateFor(window: AppWindow | undefined): OverlayState {
  const bounds = [...covers.values()].find((cover) => cover.window === window)?.bounds;
  return { ...state, pen: state.pen && bounds ? relativeTo(bounds, state.pen) : null };
}

function present(window: AppWindow): void {
  push(window, 'overlay:state', overlayStateFor(window));
  revealInactive(window);
}

function allWindows(): AppWindow[] {
  return [...covers.values()].map(({ window }) => window);
}

/** A window that is still loading is served when it has loaded. */
function presentAll(): void {
  forEachWindow(allWindows(), (window) => !window.isLoading() && present(window));
}

function createCover({ bounds }: Display): AppWindow {
  const window = createFloatingWindow({ name: 'overlay', route: '/overlay', bounds, focusable: false });
  setChromeMouse(window, true, true);
  whenLoaded(window, () => present(window));
  return window;
}

function coverDisplays(): void {
  const displays = platform().screen.displays();
  for (const [id, { window }] of covers) {
    if (!window.isClosed() && displays.some((display) => display.id === id)) continue;
    window.close();
    covers.delete(id);
  }
  for (const display of displays) {
    const window = covers.get(display.id)?.window ?? createCover(display);
    // Also for a new one: Windows cuts a window down to the work area when it creates it.
    window.setBounds(display.bounds);
    covers.set(display.id, { window, bounds: display.bounds });
  }
}

export function hideOverlay(): void {
  clearTimeout(doneTimer);
  stopWatchingDisplays?.();
  stopWatchingDisplays = undefined;
  state = emptyOverlayState();
  forEachWindow(allWindows(), (window) => window.close());
  covers.clear();
}

export function setOverlayState(next: OverlayState): void {
  const wasShown = needsWindow(state.phase);
  state = next;
  clearTimeout(doneTimer);
  if (!needsWindow(state.phase)) {
    hideOverlay();
    return;
  }
  if (!wasShown) {
    stopWatchingDisplays = platform().screen.onDisplaysChanged(() => {
      coverDisplays();
      presentAll();
    });
    coverDisplays();
  }
  presentAll();
  if (state.phase === 'done') doneTimer = setTimeout(hideOverlay, CLOSE_AFTER_DONE_MS);
}

export function ripple(x: number, y: number): void {
  const cover = covers.get(platform().screen.displayNearest(roundPoint({ x, y })).id);
  if (cover) push(cover.window, 'overlay:ripple', relativeTo(cover.bounds, { x, y }));
}
