// The pointer and the bar: taking the mouse only over the bar itself, and dragging it to a new resting place.
import { useEffect, useRef, useState, type PointerEvent, type RefObject } from 'react';
import { centreOf, containsPoint, type Point } from '../../../shared/geometry/rect.ts';
import { dorvane } from '../../kit/bridge.ts';
import { followDrag } from '../../kit/controls/follow-drag.ts';

const DRAG_THRESHOLD_PX = 4;
/** The bar also changes size under a pointer that lies still. */
const HOVER_CHECK_MS = 250;

export function useBarHover(bar: RefObject<HTMLElement | null>, dragging: boolean): boolean {
  const [hovered, setHovered] = useState(false);
  const isDragging = useRef(dragging);
  useEffect(() => {
    isDragging.current = dragging;
  }, [dragging]);

  useEffect(() => {
    let pointer: Point | undefined;
    let isOver = false;
    function report(over: boolean): void {
      if (over === isOver) return;
      isOver = over;
      setHovered(over);
      void dorvane.pill.setInteractive(over);
    }
    function check(): void {
      const box = bar.current?.getBoundingClientRect();
      if (!isDragging.current) report(Boolean(box && pointer && containsPoint(box, pointer)));
    }
    function moveTo(position: Point | undefined): void {
      pointer = position;
      check();
    }

    const listening = new AbortController();
    const { signal } = listening;
    window.addEventListener('pointermove', ({ clientX, clientY }) => moveTo({ x: clientX, y: clientY }), {
      signal,
    });
    document.documentElement.addEventListener('pointerleave', () => moveTo(undefined), { signal });
    const stopFollowing = dorvane.pill.onPointer((position) => moveTo(position ?? undefined));
    const timer = setInterval(check, HOVER_CHECK_MS);
    return () => {
      stopFollowing();
      listening.abort();
      clearInterval(timer);
      report(false);
    };
  }, [bar]);

  return hovered;
}

export function useBarDrag() {
  const [dragging, setDragging] = useState(false);
  const dragged = useRef(false);

  useEffect(
    () =>
      // The main process drags the bar itself when the page does not get the pointer.
      dorvane.pill.onDragging((isDragging) => {
        setDragging(isDragging);
        if (isDragging) dragged.current = true;
        else setTimeout(() => (dragged.current = false));
      }),
    [],
  );

  function onPointerDown({
    button,
    target,
    currentTarget,
    pointerId,
    ...at
  }: PointerEvent<HTMLElement>): void {
    if (button !== 0 || !(target instanceof Element) || target.closest('button')) return;
    const centre = centreOf(currentTarget.getBoundingClientRect());
    const offset = { x: at.clientX - centre.x, y: at.clientY - centre.y };
    // Captured where it was pressed, because that is also where the click then goes.
    target.setPointerCapture(pointerId);
    dragged.current = false;

    followDrag(at, {
      thresholdPx: DRAG_THRESHOLD_PX,
      onMove({ screenX, screenY }) {
        dragged.current = true;
        setDragging(true);
        void dorvane.pill.moveTo(screenX - offset.x, screenY - offset.y);
      },
      onDrop() {
        setDragging(false);
        void dorvane.pill.commitPosition();
        setTimeout(() => (dragged.current = false));
      },
    });
  }

  /** True for the click that ends a drag. */
  const wasDragged = () => dragged.current;
  return { dragging, onPointerDown, wasDragged };
}
