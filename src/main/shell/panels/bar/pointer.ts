// The pointer and the dictation bar: hovering, and dragging by the page or through the global hook. The hook is
// needed because a window that never has the focus does not always get the pointer's events.
import type { AppWindow } from '../../../../platform/windows.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { centreOf, containsPoint, type Point } from '../../../../shared/geometry/rect.ts';
import { push } from '../../../core/bridge/push.ts';
import { logger } from '../../../core/log/logger.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { setChromeMouse } from '../floating/mouse.ts';
import { clampToWorkArea, toDip } from '../floating/work-area.ts';
import { barState, getPillWindow, storeRestingPlace } from './bar-window.ts';
import { pillSize } from './placement.ts';

const log = logger('pill');

const HOOK_DRAG_THRESHOLD = 10;
const DRAG_WATCHDOG_MS = 4000;
const HOVER_LOG_INTERVAL_MS = 30 * SECOND_MS;
/** Long enough for the page to swallow the click that ended the drag. */
const DRAG_END_NOTICE_DELAY_MS = 120;

let hookPress: { start: Point; grab: Point; moved: boolean } | undefined;
let hoverLoggedAt = -Infinity;
/** The page believes that the pointer is over its window. */
let pointerTold = false;

export function setPillInteractive(over: boolean): void {
  const state = barState();
  if (over && !state.interactive && Date.now() - hoverLoggedAt >= HOVER_LOG_INTERVAL_MS) {
    hoverLoggedAt = Date.now();
    log.info('the pointer is over the bar — it takes the mouse');
  }
  state.interactive = over;
  setChromeMouse(getPillWindow(), !over, true);
}

function releaseDrag(): void {
  const state = barState();
  clearTimeout(state.dragWatchdog);
  state.dragWatchdog = undefined;
}

function holdForDrag(): void {
  releaseDrag();
  barState().dragWatchdog = setTimeout(() => {
    log.warn('a drag was never finished — letting the bar be moved again');
    releaseDrag();
  }, DRAG_WATCHDOG_MS).unref();
}

function dragCentreTo(x: number, y: number): void {
  const size = pillSize();
  holdForDrag();
  getPillWindow()?.setBounds(clampToWorkArea({ x: x - size.width / 2, y: y - size.height / 2, ...size }));
}

/** The page's drag. The point is where the bar's centre should be. */
export function movePillTo(x: number, y: number): void {
  if (hookPress || !getPillWindow()) return;
  const { dragWatchdog, interactive } = barState();
  if (!dragWatchdog) log.info(`drag started (interactive ${interactive})`);
  dragCentreTo(x, y);
}

export function commitPillPosition(): void {
  const place = getPillWindow()?.bounds();
  if (!place) return;
  log.info(`dropped at ${place.x},${place.y}`);
  releaseDrag();
  storeRestingPlace(place);
}

/** The hook's points are in physical pixels. True when the bar takes the press. */
export function pillMouseDown(physical: Point): boolean {
  // A press that finds an earlier one still held means that its release was lost.
  if (hookPress) pillMouseUp();
  const target = getPillWindow();
  if (!target?.isVisible() || !barState().interactive) return false;
  const start = toDip(physical);
  if (!containsPoint(target.bounds(), start)) return false;
  const centre = centreOf(target.bounds());
  hookPress = { start, grab: { x: start.x - centre.x, y: start.y - centre.y }, moved: false };
  log.info('pressed on the bar');
  return true;
}

/** On Windows the page of a click-through window does not see the pointer come, so it is told. */
function tellPointer(target: AppWindow | undefined, physical: Point): void {
  if (!isWindows() || !target?.isVisible()) return;
  const point = toDip(physical);
  const bounds = target.bounds();
  const isOver = containsPoint(bounds, point);
  if (isOver) push(target, 'pill:pointer', { x: point.x - bounds.x, y: point.y - bounds.y });
  else if (pointerTold) push(target, 'pill:pointer', null);
  pointerTold = isOver;
}

export function pillMouseMove(physical: Point): void {
  const target = getPillWindow();
  if (!target) hookPress = undefined;
  if (!hookPress) return tellPointer(target, physical);
  const { x, y } = toDip(physical);
  const { start, grab } = hookPress;
  if (!hookPress.moved) {
    if (Math.hypot(x - start.x, y - start.y) < HOOK_DRAG_THRESHOLD) return;
    hookPress.moved = true;
    log.info(`drag started (from the mouse hook, interactive ${barState().interactive})`);
    push(target, 'pill:dragging', true);
  }
  dragCentreTo(x - grab.x, y - grab.y);
}

export function pillMouseUp(): void {
  const moved = hookPress?.moved;
  hookPress = undefined;
  if (!moved) return;
  setTimeout(() => push(getPillWindow(), 'pill:dragging', false), DRAG_END_NOTICE_DELAY_MS).unref();
  commitPillPosition();
}
