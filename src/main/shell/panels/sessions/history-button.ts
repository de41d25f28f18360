// The small button at the screen's left edge that toggles the sessions window. Its place is also where that
// window opens when it has no anchor of its own.
import { platform } from '../../../../platform/current.ts';
import type { Pushes } from '../../../../shared/bridge/contract.ts';
import { centreOf, type Rect } from '../../../../shared/geometry/rect.ts';
import { createFloatingWindow, pushWhenLoaded, SingleWindow } from '../floating/floating-window.ts';
import { revealInactive } from '../floating/opacity.ts';
import { workAreaNear } from '../floating/work-area.ts';

const SIDE = 38;
const LEFT_MARGIN = 10;

/** The agent card's bounds: the button lives on the same display. */
let companion: Rect | null = null;

export function historyButtonRect(): Rect {
  const area = companion ? workAreaNear(centreOf(companion)) : platform().screen.primaryDisplay().workArea;
  const y = Math.round(area.y + (area.height - SIDE) / 2);
  return { x: area.x + LEFT_MARGIN, y, width: SIDE, height: SIDE };
}

const button = new SingleWindow(() =>
  createFloatingWindow({ name: 'history', route: '/history', bounds: historyButtonRect() }),
);

const createHistoryButtonWindow = button.ensure;
const getHistoryButtonWindow = button.get;

/** @public Nothing calls it yet */
export function showHistoryButton(): void {
  const target = createHistoryButtonWindow();
  target.setBounds(historyButtonRect());
  revealInactive(target);
}

/** @public Nothing calls it yet */
export function hideHistoryButton(): void {
  if (button.isVisible()) getHistoryButtonWindow()?.hide();
}

export function setHistoryButtonCompanion(bounds: Rect | null): void {
  const before = historyButtonRect();
  companion = bounds;
  const after = historyButtonRect();
  if (after.x !== before.x || after.y !== before.y) getHistoryButtonWindow()?.setBounds(after);
}

/** Dropped when there is no window. */
export function sendToHistoryButton<Channel extends keyof Pushes>(
  channel: Channel,
  ...payload: Pushes[Channel]['payload']
): void {
  pushWhenLoaded(getHistoryButtonWindow(), channel, ...payload);
}
