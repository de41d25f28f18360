// Follows the element that a tour step points at, which may appear late, move or go away.
import { useEffect, useState } from 'react';
import { prefersReducedMotion } from '../../kit/styles/motion.ts';
import type { TargetBox } from './card-position.ts';

const GIVE_UP_MS = 1500;
const SMALLEST_MOVE = 0.5;
const MEASURES = ['top', 'left', 'width', 'height'] as const;

function hasMoved(before: TargetBox | null, now: TargetBox): boolean {
  return !before || MEASURES.some((measure) => Math.abs(before[measure] - now[measure]) >= SMALLEST_MOVE);
}

/** While a new target is looked for, the last box stays, so that the spotlight glides from one to the next. */
export function useTargetBox(target: string | undefined): TargetBox | null {
  const [box, setBox] = useState<TargetBox | null>(null);

  useEffect(() => {
    const giveUpAt = performance.now() + (target ? GIVE_UP_MS : 0);
    let scrolled = false;
    let frame = requestAnimationFrame(function look() {
      if (target) frame = requestAnimationFrame(look);
      const element = target ? document.querySelector(`[data-tour="${CSS.escape(target)}"]`) : null;
      const found = element?.getBoundingClientRect();
      if (!element || !found?.width || !found.height) {
        if (performance.now() >= giveUpAt) setBox(null);
        return;
      }
      if (!scrolled && (found.top < 0 || found.bottom > innerHeight)) {
        scrolled = true;
        element.scrollIntoView({ block: 'center', behavior: prefersReducedMotion() ? 'instant' : 'smooth' });
      }
      setBox((before) => (hasMoved(before, found) ? found : before));
    });
    return () => cancelAnimationFrame(frame);
  }, [target]);

  return target ? box : null;
}
