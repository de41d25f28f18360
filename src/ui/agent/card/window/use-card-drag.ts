// Dragging the card by its bar: by the page, or by the main process when the page does not get the pointer.
import { useEffect, useState, type PointerEvent } from 'react';
import { DRAG_THRESHOLD } from '../../../../shared/panels/card.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { followDrag } from '../../../kit/controls/follow-drag.ts';

/** The click that ends a drag must press nothing. The answer lets clicks through again. */
function swallowClicks(): () => void {
  const swallowing = new AbortController();
  const swallow = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('click', swallow, { capture: true, signal: swallowing.signal });
  return () => swallowing.abort();
}

export function useHookDragging(): boolean {
  const [dragging, setDragging] = useState(false);
  useEffect(() => dorvane.notch.onDragging(setDragging), []);
  useEffect(() => (dragging ? swallowClicks() : undefined), [dragging]);
  return dragging;
}

export function useCardDrag() {
  const [dragging, setDragging] = useState(false);

  function onPointerDown(press: PointerEvent<HTMLElement>): void {
    const { button, target, currentTarget, pointerId, screenX, screenY } = press;
    if (button !== 0 || (target instanceof Element && target.closest('button, textarea, input'))) return;
    try {
      currentTarget.setPointerCapture(pointerId);
    } catch {
      // The drag goes on for as long as the pointer stays over the window.
    }
    void dorvane.notch.grabAt(screenX, screenY);

    followDrag(press, {
      thresholdPx: DRAG_THRESHOLD,
      onMove(to) {
        setDragging(true);
        void dorvane.notch.moveTo(to.screenX, to.screenY);
      },
      onDrop() {
        setDragging(false);
        void dorvane.notch.commitPosition();
        setTimeout(swallowClicks());
      },
    });
  }

  return { dragging, onPointerDown };
}
