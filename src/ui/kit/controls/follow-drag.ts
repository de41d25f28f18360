// Follows a press until it is let go. It becomes a drag once the pointer has moved far enough.

interface Drag {
  thresholdPx: number;
  onMove: (to: MouseEvent) => void;
  /** Not called for a press that never became a drag. */
  onDrop: () => void;
}

/** Measures on the screen, because the window that is dragged moves under the pointer. */
export function followDrag(press: { screenX: number; screenY: number }, drag: Drag): void {
  const listening = new AbortController();
  const { signal } = listening;
  let hasMoved = false;

  function move(to: MouseEvent): void {
    hasMoved ||= Math.hypot(to.screenX - press.screenX, to.screenY - press.screenY) >= drag.thresholdPx;
    if (hasMoved) drag.onMove(to);
  }

  function end(): void {
    listening.abort();
    if (hasMoved) drag.onDrop();
  }

  window.addEventListener('pointermove', move, { signal });
  window.addEventListener('pointerup', end, { signal });
  window.addEventListener('pointercancel', end, { signal });
}
