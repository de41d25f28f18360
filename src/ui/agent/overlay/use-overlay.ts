// What the overlay's page follows: the main process's state and ripples, its own size, and the wish for less motion.
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import type { Point, Size } from '../../../shared/geometry/rect.ts';
import { emptyOverlayState, TRAIL_POINTS, type OverlayState } from '../../../shared/overlay/state.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';
import { prefersReducedMotion } from '../../kit/styles/motion.ts';

const RIPPLE_LIFE_MS = 700;

/** The trail is the latest pen positions, oldest first. A state without a pen ends it. */
export function useOverlayState(): OverlayState & { trail: Point[] } {
  const [shown, setShown] = useState<OverlayState & { trail: Point[] }>({
    ...emptyOverlayState(),
    trail: [],
  });
  useEffect(() => {
    let wasPushed = false;
    const adopt = (state: OverlayState) =>
      setShown(({ trail }) => ({
        ...state,
        trail: state.pen ? [...trail, state.pen].slice(-TRAIL_POINTS) : [],
      }));
    dorvane.overlay.getState().then(
      (state) => !wasPushed && adopt(state),
      // The window is being closed.
      () => {},
    );
    return dorvane.overlay.onState((state) => {
      wasPushed = true;
      adopt(state);
    });
  }, []);
  return shown;
}

export function useRipples(): (Point & { id: number })[] {
  const [ripples, setRipples] = useState<(Point & { id: number })[]>([]);
  const lastId = useRef(0);
  useEffect(
    () =>
      dorvane.overlay.onRipple((point) => {
        const id = ++lastId.current;
        setRipples((others) => [...others, { ...point, id }]);
        setTimeout(() => setRipples((all) => all.filter((ripple) => ripple.id !== id)), RIPPLE_LIFE_MS);
      }),
    [],
  );
  return ripples;
}

const measureWindow = (): Size => ({ width: window.innerWidth, height: window.innerHeight });

export function useWindowSize(): Size {
  const [size, setSize] = useState(measureWindow);
  useWindowEvent('resize', () => setSize(measureWindow()));
  return size;
}

function followMotionWish(onChange: () => void): () => void {
  const wish = window.matchMedia('(prefers-reduced-motion: reduce)');
  wish.addEventListener('change', onChange);
  return () => wish.removeEventListener('change', onChange);
}

export function useReducedMotion(): boolean {
  return useSyncExternalStore(followMotionWish, prefersReducedMotion);
}
