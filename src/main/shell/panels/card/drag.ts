// Moving the card: docking it, and dragging it by the page or through the global hook. The hook is needed because a
// window that does not have the focus does not always get the pointer's events.
import type { Point } from '../../../../shared/geometry/rect.ts';
import { DRAG_THRESHOLD } from '../../../../shared/panels/card.ts';
import { logger } from '../../../core/log/logger.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { toDip, workAreaNear } from '../floating/work-area.ts';
import { dragTarget, regionAt } from './geometry.ts';
import { settle } from './height.ts';
import { evaluateMouse } from './mouse.ts';
import { cardWidth, dockedCorner, droppedCorner } from './placement.ts';
import { currentCard, publishAnchor, sendToNotch, stopGrowth, type Card } from './state.ts';

const log = logger('notch');

/** Where a page's drag holds the card when it has not said so. */
const CARD_GRAB_OFFSET = 26;
/** Long enough for the page to swallow the click that ended the drag. */
const DRAG_END_NOTICE_DELAY_MS = 120;

function offsetIn({ window }: Card, point: Point): Point {
  const { x, y } = window.bounds();
  return { x: Math.round(point.x) - x, y: Math.round(point.y) - y };
}

function dragTo(card: Card, point: Point, grab: Point): void {
  stopGrowth(card);
  card.dragged = true;
  const bounds = card.window.bounds();
  const target = dragTarget(point, grab, bounds, workAreaNear(point));
  if (target.x !== bounds.x || target.y !== bounds.y) card.window.setBounds({ ...bounds, ...target });
}

export function dockNotch(spot: string): void {
  setSettings({ agentPosition: dockedCorner(spot) });
  const card = currentCard();
  if (card) settle(card);
}

export function commitNotchPosition(): void {
  const card = currentCard();
  if (!card) return;
  card.dragged = false;
  setSettings({ agentPosition: droppedCorner(card.window.bounds()) });
  if (card.window.bounds().height === card.wantedHeight) publishAnchor(card);
  else settle(card);
}

export function grabNotchAt(point: Point): void {
  const card = currentCard();
  // A slow page tells of the press only after the hook has begun to move the window.
  if (card) card.grabOffset = card.hookPress?.grab ?? offsetIn(card, point);
}

/** The page that took part in the drag is gone, and will not say that it is over. */
export function endDrag(card: Card): void {
  card.grabOffset = undefined;
  card.hookPress = undefined;
  if (card.dragged) commitNotchPosition();
}

export function releaseNotchGrab(): void {
  const card = currentCard();
  if (card) card.grabOffset = undefined;
}

export function moveNotchTo(point: Point): void {
  const card = currentCard();
  if (!card || card.hookPress) return;
  dragTo(card, point, card.grabOffset ?? { x: cardWidth() / 2, y: CARD_GRAB_OFFSET });
  publishAnchor(card);
}

/** The hook's points are in physical pixels. True when the card takes the press. */
export function notchMouseDown(physical: Point): boolean {
  const card = currentCard();
  if (!card?.window.isVisible()) return false;
  const start = toDip(physical);
  if (regionAt(start, card.window.bounds(), card.regions) !== 'bar') return false;
  card.hookPress = { start, grab: offsetIn(card, start), moved: false };
  return true;
}

export function notchMouseMove(physical: Point): void {
  const card = currentCard();
  if (!card) return;
  const point = toDip(physical);
  const press = card.hookPress;
  if (!press) return evaluateMouse(card, point);
  if (!press.moved) {
    if (Math.hypot(point.x - press.start.x, point.y - press.start.y) < DRAG_THRESHOLD) return;
    press.moved = true;
    log.info('drag started (from the mouse hook)');
    sendToNotch('notch:dragging', true);
  }
  dragTo(card, point, press.grab);
}

export function notchMouseUp(): void {
  const card = currentCard();
  if (!card?.hookPress) return;
  const { moved } = card.hookPress;
  card.hookPress = undefined;
  evaluateMouse(card);
  if (!moved) return;
  setTimeout(() => sendToNotch('notch:dragging', false), DRAG_END_NOTICE_DELAY_MS).unref();
  commitNotchPosition();
}
