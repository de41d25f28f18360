// Values that arrive a moment late, or count their way up. With reduced motion they are there at once.
import { useEffect, useState } from 'react';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { prefersReducedMotion } from '../../../kit/styles/motion.ts';

/** False for the first `ms` of a component's life, which gives a transition something to start from. */
export function useAfter(ms: number): boolean {
  const [isOver, setOver] = useState(prefersReducedMotion);
  useSignalAfter(true, ms, () => setOver(true));
  return isOver;
}

export function useCountUp(target: number, { from = 0, duration = 900, delay = 0 } = {}): number {
  const isStill = from === target || prefersReducedMotion();
  const [count, setCount] = useState({ target, shown: from });

  useEffect(() => {
    if (isStill) return;
    let frame = 0;
    let startedAt: number | undefined;
    function step(now: number) {
      startedAt ??= now;
      const progress = Math.min(1, (now - startedAt) / duration);
      setCount({ target, shown: Math.round(from + (target - from) * (1 - (1 - progress) ** 3)) });
      if (progress < 1) frame = requestAnimationFrame(step);
    }
    const timer = setTimeout(() => (frame = requestAnimationFrame(step)), delay);
    return () => {
      clearTimeout(timer);
      cancelAnimationFrame(frame);
    };
  }, [target, from, duration, delay, isStill]);

  if (isStill) return target;
  return count.target === target ? count.shown : from;
}

/** The streak's length, rolling over from yesterday's when today has counted. */
export function useStreakCount(
  streak: { current: number; activeToday: boolean },
  duration: number,
  delay: number,
): number {
  const from = streak.activeToday ? Math.max(0, streak.current - 1) : streak.current;
  return useCountUp(streak.current, { from, duration, delay });
}
