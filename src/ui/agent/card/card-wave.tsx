// The bar's live drawing: a wave while the agent listens or works, a flat line when it stopped, the mark when done.
import { useEffect, useRef } from 'react';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { barWaveLevels, pillWavePath, WAVE_HEIGHT, WAVE_WIDTH } from '../../dictation/bar/bar-wave.tsx';
import { brandMarkPath } from '../../kit/brand/brand-marks.tsx';
import { prefersReducedMotion } from '../../kit/styles/motion.ts';
import type { CardShape } from './card-state.ts';
import styles from './card.module.css';

const AMPLITUDES = {
  listening: 0.7 * barWaveLevels.listening,
  working: barWaveLevels.working,
  partly: 0,
  error: 0,
};
const EASE_PER_FRAME = 0.12;
const STILL_TIME = 0.6;
/** Flatter than this there is nothing left to move. */
const FLAT = 0.01;

function Wave({ shape }: { shape: keyof typeof AMPLITUDES }) {
  const path = useRef<SVGPathElement>(null);
  const amplitude = useRef(0);

  useEffect(() => {
    const draw = (outline: string) => path.current?.setAttribute('d', outline);
    if (prefersReducedMotion()) {
      draw(pillWavePath(STILL_TIME, AMPLITUDES.working, 'working'));
      return undefined;
    }
    let frame = requestAnimationFrame(function step(time) {
      amplitude.current += (AMPLITUDES[shape] - amplitude.current) * EASE_PER_FRAME;
      draw(
        pillWavePath(time / SECOND_MS, amplitude.current, shape === 'listening' ? 'listening' : 'working'),
      );
      if (amplitude.current > FLAT) frame = requestAnimationFrame(step);
    });
    return () => cancelAnimationFrame(frame);
  }, [shape]);

  return (
    <svg
      className={styles.wave}
      viewBox={`0 0 ${WAVE_WIDTH} ${WAVE_HEIGHT}`}
      preserveAspectRatio="none"
      aria-hidden
    >
      <path ref={path} vectorEffect="non-scaling-stroke" />
    </svg>
  );
}

export function CardWave({ shape }: { shape: CardShape }) {
  if (shape !== 'done') return <Wave shape={shape} />;
  return (
    <svg className={styles.mark} viewBox="0 4 62 44" aria-hidden>
      <path d={brandMarkPath} pathLength={1} />
    </svg>
  );
}
