// The dictation bar's window: making it, showing it in the right place, and keeping its page alive.
import type { AppWindow } from '../../../../platform/windows.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import type { Pushes } from '../../../../shared/bridge/contract.ts';
import type { FocusContext } from '../../../../shared/focus/focus-context.ts';
import type { Point, Rect } from '../../../../shared/geometry/rect.ts';
import { clampBarScale } from '../../../../shared/settings/bar-scale.ts';
import { push } from '../../../core/bridge/push.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings, setSettings } from '../../../core/store/settings.ts';
import { appLocked } from '../../../core/lifecycle/app-lock.ts';
import { createFloatingWindow, SingleWindow } from '../floating/floating-window.ts';
import { setChromeMouse } from '../floating/mouse.ts';
import { revealInactive } from '../floating/opacity.ts';
import { clampToWorkArea, nearestEdge } from '../floating/work-area.ts';
import {
  dockPosition,
  pillRestingRect,
  pillSize,
  positionForAnchor,
  positionForCursor,
} from './placement.ts';

const log = logger('pill');

const ROUTE = '/pill';
/** An active bar stays put for a move shorter than this, so that it does not twitch when the caret is found. */
const RESETTLE_THRESHOLD = 28;
const CRASH_RELOAD_DELAY_MS = 300;

/** The focus that was captured when the last dictation began. */
export const lastFocusContext = new Slot<() => FocusContext | null>('lastFocusContext');

const pageLost = new Emitter<[reason: string]>();

/** The page, and with it any recording, is gone. */
export const onPillPageLost = pageLost.on;

interface BarState {
  /** A dictation is showing the bar. */
  active: boolean;
  /** The page says that the pointer is over the bar. */
  interactive: boolean;
  hiddenForAgent: boolean;
  lastAnchorPoint?: Point;
  /** Set while a drag holds the bar, which nothing else may then move. */
  dragWatchdog?: Timer;
  /** The load under way is ours: the first, or the one after a crash. */
  loadExpected: boolean;
  waitingForPage: (() => void)[];
}

function freshState(): BarState {
  return { active: false, interactive: false, hiddenForAgent: false, loadExpected: true, waitingForPage: [] };
}

let state = freshState();
/** A meeting shows the bar at rest, whatever the setting says. */
let keptForMeeting = false;

function showsAtRest(): boolean {
  return keptForMeeting || getSettings().showBarAlways;
}

/** For the bar's own modules. */
export function barState(): BarState {
  return state;
}

function sendAppearance(target: AppWindow): void {
  const { barScale, barTheme } = getSettings();
  push(target, 'pill:appearance', { scale: clampBarScale(barScale), theme: barTheme });
}

function pageLoaded(target: AppWindow): void {
  if (!state.loadExpected) pageLost.emit('the pill window reloaded mid-dictation');
  state.loadExpected = false;
  // The new page believes the pointer elsewhere, and would never say that it has left.
  state.interactive = false;
  setChromeMouse(target, true, true);
  push(target, 'pill:orientation', getPillOrientation());
  sendAppearance(target);
  if (showsAtRest() && !state.active) showPillAtRest();
  for (const deliver of state.waitingForPage.splice(0)) deliver();
}

function reloadPill(target: AppWindow): void {
  if (state.loadExpected || target.isClosed() || !target.isCrashed()) return;
  state.loadExpected = true;
  log.warn("the bar's renderer crashed — loading it again");
  target.load({ route: ROUTE });
}

const bar = new SingleWindow(() => {
  const created = createFloatingWindow({
    name: 'pill',
    route: ROUTE,
    bounds: pillRestingRect(),
    movable: true,
    reloadsItself: true,
  });
  setChromeMouse(created, true, true);
  created.on('loaded', () => pageLoaded(created));
  created.on('load-failed', () => (state.loadExpected = false));
  created.on('crashed', () => {
    state.loadExpected = false;
    pageLost.emit('the pill renderer crashed');
    setTimeout(() => reloadPill(created), CRASH_RELOAD_DELAY_MS).unref();
  });
  created.on('closed', () => {
    clearTimeout(state.dragWatchdog);
    state = freshState();
  });
  return created;
});

export const createPillWindow = bar.ensure;
export const getPillWindow = bar.get;

export function getPillOrientation(): 'horizontal' {
  return 'horizontal';
}

/** A page that is loading, or has crashed and is loaded again, gets the message when it is ready. */
export function sendToPill<Channel extends keyof Pushes>(
  channel: Channel,
  ...payload: Pushes[Channel]['payload']
): void {
  const target = createPillWindow();
  const deliver = () => push(target, channel, ...payload);
  if (!target.isCrashed() && !target.isLoading()) return deliver();
  state.waitingForPage.push(deliver);
  reloadPill(target);
}

/** The window, unless a required update keeps it hidden or a drag holds it. */
function placeableBar(): AppWindow | undefined {
  const target = createPillWindow();
  if (!appLocked()) return state.dragWatchdog ? undefined : target;
  target.hide();
  return undefined;
}

function showAt(target: AppWindow, place: Rect): void {
  target.setBounds(place);
  revealInactive(target);
}

/** Whether the user wants it shown at rest is the caller's to ask. */
export function showPillAtRest(): void {
  const target = placeableBar();
  if (target) showAt(target, pillRestingRect());
}

function anchorPill(context?: FocusContext | null): void {
  const target = placeableBar();
  if (!target) return;
  const { pillPlacement } = getSettings();
  if (pillPlacement === 'fixed') return showAt(target, pillRestingRect());
  const anchor = pillPlacement === 'follow-caret' ? context?.anchor : null;
  const place = anchor ? positionForAnchor(anchor) : positionForCursor();
  const last = state.lastAnchorPoint;
  if (state.active && last && Math.hypot(place.x - last.x, place.y - last.y) < RESETTLE_THRESHOLD) return;
  state.lastAnchorPoint = place;
  showAt(target, place);
}

export function setPillActive(active: boolean, context?: FocusContext | null): void {
  state.active = active;
  if (active) return anchorPill(context);
  state.lastAnchorPoint = undefined;
  if (showsAtRest()) showPillAtRest();
  else getPillWindow()?.hide();
}

export function keepPillForMeeting(keep: boolean): void {
  keptForMeeting = keep;
  if (!state.active) setPillActive(false);
}

/** The bar makes way while the agent's microphone is open. */
export function setPillHiddenForAgent(hidden: boolean): void {
  if (hidden === state.hiddenForAgent) return;
  state.hiddenForAgent = hidden;
  if (hidden) getPillWindow()?.hide();
  else if (showsAtRest()) showPillAtRest();
}

/** A bar that the user has put somewhere stays there during dictations too. */
export function storeRestingPlace(place: Rect): void {
  setSettings({ barPosition: { x: place.x, y: place.y, edge: nearestEdge(place) }, pillPlacement: 'fixed' });
  state.lastAnchorPoint = undefined;
}

export function dockPill(spot: string): void {
  storeRestingPlace(dockPosition(spot));
  state.hiddenForAgent = false;
  state.active = false;
  showPillAtRest();
  if (!appLocked()) revealInactive(createPillWindow());
}

export function resetPillPosition(): void {
  dockPill('bottom-center');
}

export function applyBarAppearance(): void {
  const target = createPillWindow();
  sendAppearance(target);
  target.setBounds(clampToWorkArea({ ...target.bounds(), ...pillSize() }));
  if (!state.active && showsAtRest()) showPillAtRest();
}
