// Follows the agent's desk and its pointer, and tells the overlay's windows whatever changes their picture.
import { emptyAgentDesk } from '../../../shared/agent/run.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { Point } from '../../../shared/geometry/rect.ts';
import { overlayForDesk } from '../../../shared/overlay/from-desk.ts';
import { onAgentDesk } from '../../agent/runs/desk/desk.ts';
import { hideOverlay, ripple, setOverlayState } from './windows.ts';

let desk = emptyAgentDesk();
let pen: Point | null = null;
let lastKey = '';
let stopFollowing: Unsubscribe | undefined;

function handOver(): void {
  const state = overlayForDesk(desk, { pen });
  const key = JSON.stringify(state);
  if (key === lastKey) return;
  lastKey = key;
  setOverlayState(state);
}

export function startOverlayBridge(): void {
  stopFollowing ??= onAgentDesk((published) => {
    desk = published;
    handOver();
  });
}

export function stopOverlayBridge(): void {
  stopFollowing?.();
  stopFollowing = undefined;
  // A click that ends during the quit must not bring the windows back.
  desk = emptyAgentDesk();
  pen = null;
  lastKey = '';
  hideOverlay();
}

/** In desktop coordinates. */
export function penMovedTo(x: number, y: number): void {
  pen = { x, y };
  handOver();
}

export function penAway(): void {
  if (!pen) return;
  pen = null;
  handOver();
}

export function agentClicked(x: number, y: number): void {
  penMovedTo(x, y);
  ripple(x, y);
}
