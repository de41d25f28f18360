// The agent card's one window, and what is known of it for as long as it lives.
import type { AppWindow } from '../../../../platform/windows.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import type { Pushes } from '../../../../shared/bridge/contract.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import type { CardRegions } from '../../../../shared/panels/card.ts';
import { pushWhenLoaded } from '../floating/floating-window.ts';
import { cardScale, growthSide, maxHeight } from './placement.ts';

export interface Card {
  readonly window: AppWindow;
  firstPaint: boolean;
  pendingShow: boolean;
  /** The height that the page last asked for, within the limits. */
  wantedHeight: number;
  growth?: Timer;
  fade?: Timer;

  /** The window takes the mouse at this moment. */
  interactive: boolean;
  rendererHold: boolean;
  keyboardHeld: boolean;
  regions: CardRegions;
  /** The pointer was last seen over a region. */
  hookOver: boolean;
  hookPress?: { start: Point; grab: Point; moved: boolean };
  /** Where the page's drag holds the window. */
  grabOffset?: Point;
  /** A drag has moved the window, and nothing else may place it until that ends. */
  dragged: boolean;
}

let card: Card | undefined;

export function currentCard(): Card | undefined {
  return card?.window.isClosed() ? undefined : card;
}

export function adoptCard(window: AppWindow): Card {
  card = {
    window,
    firstPaint: false,
    pendingShow: false,
    wantedHeight: window.bounds().height,
    interactive: false,
    rendererHold: false,
    keyboardHeld: false,
    regions: { shell: null, bar: null },
    hookOver: false,
    dragged: false,
  };
  return card;
}

/** Dropped when there is no window. */
export function sendToNotch<Channel extends keyof Pushes>(
  channel: Channel,
  ...payload: Pushes[Channel]['payload']
): void {
  pushWhenLoaded(currentCard()?.window, channel, ...payload);
}

export function publishAnchor({ window }: Card): void {
  const bounds = window.bounds();
  sendToNotch('notch:appearance', { scale: cardScale(), side: growthSide(), maxHeight: maxHeight(bounds) });
}

export function stopGrowth(growing: Card): void {
  clearInterval(growing.growth);
  growing.growth = undefined;
}
