// Signs that something is under way.
import { clamp } from '../../../shared/basics/numbers.ts';
import { classNames } from '../styles/class-names.ts';
import { useSmoothValue } from '../styles/motion.ts';
import styles from './progress.module.css';

/** Decorative: say what is happening in words beside it. */
export function Spinner({ size = 16 }: { size?: number }) {
  return <span className={styles.spinner} style={{ inlineSize: size, blockSize: size }} aria-hidden />;
}

interface ProgressBarProps {
  label: string;
  /** From 0 to 100. Without it the bar only shows that work goes on. */
  percent?: number;
  tone?: 'solid' | 'accent' | 'mint';
}

export function ProgressBar({ label, percent, tone = 'solid' }: ProgressBarProps) {
  const known = percent !== undefined;
  const shown = clamp(useSmoothValue(percent ?? 0), 0, 100);
  return (
    <div
      role="progressbar"
      className={styles.track}
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={known ? Math.round(clamp(percent, 0, 100)) : undefined}
    >
      <div
        className={classNames(styles.fill, !known && styles.indeterminate)}
        style={{ inlineSize: known ? `${shown}%` : undefined, background: `var(--${tone})` }}
      />
    </div>
  );
}
