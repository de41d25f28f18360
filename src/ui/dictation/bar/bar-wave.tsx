// The wave, and the mark that it turns into. It is drawn straight onto its path, so a frame renders no component.
import { useEffect, useId, useRef } from 'react';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { brandMarkPath } from '../../kit/brand/brand-marks.tsx';
import { isPageResting, onPageWoken, prefersReducedMotion } from '../../kit/styles/motion.ts';
import type { BarView } from './state/bar-view.ts';
import styles from './bar.module.css';

export const WAVE_WIDTH = 96;
export const WAVE_HEIGHT = 32;
const WAVE_STEP = 2;
export const barWaveLevels: Record<BarView, number> = {
  idle: 1.2,
  listening: 15,
  working: 4.5,
  done: 0,
  error: 0,
};
/** The share of the amplitude that shows while listening even in silence. */
const BREATH = 0.28;
const EASE_PER_FRAME = 0.14;
/** Nearer to its target than this, the amplitude has arrived. */
const SETTLED = 0.05;
const STILL_TIME = 0.6;
const SAMPLE_TIME = 1.4;

/** Working is one even ripple; the voice is two that run against each other. */
export function pillWavePath(seconds: number, amplitude: number, mode: 'working' | 'listening'): string {
  const points: string[] = [];
  for (let x = 0; x <= WAVE_WIDTH; x += WAVE_STEP) {
    const along = x / WAVE_WIDTH;
    const envelope = Math.sin(Math.PI * along) ** 1.4 * (0.45 + 0.55 * along);
    const swing =
      mode === 'working'
        ? Math.sin(0.17 * x - 4.2 * seconds)
        : 0.65 * Math.sin(0.22 * x - 7 * seconds) + 0.35 * Math.sin(0.09 * x + 3.1 * seconds);
    points.push(`${x} ${(WAVE_HEIGHT / 2 + amplitude * envelope * swing).toFixed(2)}`);
  }
  return `M${points.join(' L')}`;
}

export function BarWave({ view, level }: { view: BarView; level: () => number }) {
  const path = useRef<SVGPathElement>(null);
  const pathId = useId();

  useEffect(() => {
    const draw = (outline: string) => path.current?.setAttribute('d', outline);
    if (prefersReducedMotion()) {
      draw(pillWavePath(STILL_TIME, barWaveLevels.idle, 'listening'));
      return undefined;
    }
    let amplitude = 0;
    let frame: number | undefined = requestAnimationFrame(step);
    function step(time: number): void {
      const target = barWaveLevels[view] * (view === 'listening' ? BREATH + (1 - BREATH) * level() : 1);
      amplitude += (target - amplitude) * EASE_PER_FRAME;
      draw(pillWavePath(time / SECOND_MS, amplitude, view === 'working' ? 'working' : 'listening'));
      const mayRest = view !== 'listening' && view !== 'working' && Math.abs(target - amplitude) < SETTLED;
      frame = mayRest && isPageResting() ? undefined : requestAnimationFrame(step);
    }
    const stopWatching = onPageWoken(() => (frame ??= requestAnimationFrame(step)));
    return () => {
      stopWatching();
      if (frame !== undefined) cancelAnimationFrame(frame);
    };
  }, [view, level]);

  return (
    <>
      <svg
        className={styles.wave}
        viewBox={`0 0 ${WAVE_WIDTH} ${WAVE_HEIGHT}`}
        preserveAspectRatio="none"
        aria-hidden
      >
        <use className={styles.echo} href={`#${pathId}`} />
        <path ref={path} id={pathId} vectorEffect="non-scaling-stroke" />
      </svg>
      <svg className={styles.mark} viewBox="0 4 62 44" aria-hidden>
        <path d={brandMarkPath} pathLength={1} />
      </svg>
    </>
  );
}

/** One moment of a full voice. */
export function StillWave() {
  return (
    <svg className={styles.wave} viewBox={`0 0 ${WAVE_WIDTH} ${WAVE_HEIGHT}`} preserveAspectRatio="none">
      <path
        d={pillWavePath(SAMPLE_TIME, barWaveLevels.listening, 'listening')}
        vectorEffect="non-scaling-stroke"
      />
    </svg>
  );
}
