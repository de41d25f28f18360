// What scripted animations share. Style sheets use the motion tokens instead.
import { useEffect, useRef, useState } from 'react';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { RESTING_ATTRIBUTE } from '../../../shared/bridge/resting.ts';

/** A quick start that settles softly. */
export const growEasing = 'cubic-bezier(0.22, 1, 0.36, 1)';

const SNAP_DISTANCE = 0.05;

/** Asked afresh each time, so that a change of the system setting holds from the next animation. */
export function prefersReducedMotion(): boolean {
  return typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches;
}

/** While the host asks for it, motion that only decorates keeps still. */
export function isPageResting(): boolean {
  return document.documentElement.hasAttribute(RESTING_ATTRIBUTE);
}

export function onPageWoken(listener: () => void): Unsubscribe {
  const observer = new MutationObserver(() => isPageResting() || listener());
  observer.observe(document.documentElement, { attributeFilter: [RESTING_ATTRIBUTE] });
  return () => observer.disconnect();
}

/** How much of the remaining way a gliding number covers on each frame. */
const GLIDE_RATE = 0.18;

/** A number that glides towards `target`. */
export function useSmoothValue(target: number): number {
  const [shown, setShown] = useState(target);
  const held = useRef(target);

  useEffect(() => {
    let frame = requestAnimationFrame(function step() {
      const next = held.current + GLIDE_RATE * (target - held.current);
      const arrived = prefersReducedMotion() || !(Math.abs(target - next) >= SNAP_DISTANCE);
      held.current = arrived ? target : next;
      setShown(held.current);
      if (!arrived) frame = requestAnimationFrame(step);
    });
    return () => cancelAnimationFrame(frame);
  }, [target]);

  return shown;
}
