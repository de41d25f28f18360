// The window that lists the agent's past runs. It opens beside the button that was pressed, and closes when it loses the focus.
import { platform } from '../../../../platform/current.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import type { Pushes } from '../../../../shared/bridge/contract.ts';
import { centreOf, type Rect } from '../../../../shared/geometry/rect.ts';
import { dockedRect } from '../../../../shared/panels/dock.ts';
import { createFloatingWindow, pushWhenLoaded, SingleWindow } from '../floating/floating-window.ts';
import { fadeInWindow } from '../floating/opacity.ts';
import { workAreaNear } from '../floating/work-area.ts';
import { currentCard } from '../card/state.ts';

const MIN_HEIGHT = 260;
const MAX_HEIGHT = 560;
const WORK_AREA_MARGIN = 16;
const LEFT_MARGIN = 10;
const BUTTON_SIDE = 38;
/** The click on the toggle first takes the focus away, which closes the panel. It must not open it again. */
const TOGGLE_GRACE_MS = 250;

const visibility = new Emitter<[visible: boolean]>();
let hiddenAt = 0;
let openedBy: Rect | null = null;

export const watchSessionsVisibility = visibility.on;

/** Where it opens when no button was named: the middle of the left edge, on the agent card's display. */
function atLeftEdge(): Rect {
  const card = currentCard()?.window.bounds();
  const area = card ? workAreaNear(centreOf(card)) : platform().screen.primaryDisplay().workArea;
  return {
    x: area.x + LEFT_MARGIN,
    y: Math.round(area.y + (area.height - BUTTON_SIDE) / 2),
    width: BUTTON_SIDE,
    height: BUTTON_SIDE,
  };
}

function placement(wantedHeight: number): Rect {
  const anchor = openedBy ?? atLeftEdge();
  const area = workAreaNear(centreOf(anchor));
  const height = Math.min(Math.max(wantedHeight, MIN_HEIGHT), MAX_HEIGHT, area.height - WORK_AREA_MARGIN);
  return dockedRect(anchor, area, height);
}

const panel = new SingleWindow(() => {
  const bounds = placement(MAX_HEIGHT);
  const created = createFloatingWindow({ name: 'sessions', route: '/sessions', bounds, focusable: true });
  created.on('blur', hideSessions);
  return created;
});

const createSessionsWindow = panel.ensure;
export const getSessionsWindow = panel.get;
export const isSessionsOpen = panel.isVisible;

/** Dropped when there is no window. */
export function sendToSessions<Channel extends keyof Pushes>(
  channel: Channel,
  ...payload: Pushes[Channel]['payload']
): void {
  pushWhenLoaded(getSessionsWindow(), channel, ...payload);
}

function showSessions(): void {
  const target = createSessionsWindow();
  target.setBounds(placement(target.bounds().height));
  target.bringForward();
  fadeInWindow(target);
  sendToSessions('sessions:opened');
}

export function hideSessions(): void {
  if (!isSessionsOpen()) return;
  hiddenAt = Date.now();
  getSessionsWindow()?.hide();
  visibility.emit(false);
}

/** True when the panel now shows. */
export function toggleSessions(button: Rect | null = null): boolean {
  if (isSessionsOpen() || Date.now() - hiddenAt < TOGGLE_GRACE_MS) {
    hideSessions();
    return false;
  }
  openedBy = button;
  showSessions();
  visibility.emit(true);
  return true;
}

export function setSessionsHeight(wantedHeight: number): void {
  const target = getSessionsWindow();
  if (!target) return;
  const [now, wanted] = [target.bounds(), placement(wantedHeight)];
  if (wanted.height !== now.height || wanted.x !== now.x || wanted.y !== now.y) target.setBounds(wanted);
}
