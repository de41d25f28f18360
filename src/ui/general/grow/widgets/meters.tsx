// How far along something is: dials, a bar and the pips of a tier. They take their colours from the surface.
import type { ReactNode } from 'react';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { classNames } from '../../../kit/styles/class-names.ts';
import { useAfter } from './motion.ts';
import './widgets.css';

const FIRST_PAINT_MS = 40;
const TIERS = [1, 2, 3, 4, 5];

interface GoalDialProps {
  value: number;
  goal: number | null;
  size?: number;
  stroke?: number;
  /** The fraction that it sweeps in from. */
  from?: number;
  children?: ReactNode;
}

export function GoalDial({ value, goal, size = 88, stroke = 8, from = 0, children }: GoalDialProps) {
  const fraction = goal ? clamp(value / goal, 0, 1) : 0;
  const shown = useAfter(FIRST_PAINT_MS) ? fraction : from;
  const ring = { cx: size / 2, cy: size / 2, r: (size - stroke) / 2, strokeWidth: stroke };
  const circumference = 2 * Math.PI * ring.r;
  return (
    <span
      className="grow-dial"
      data-done={fraction === 1 || undefined}
      style={{ inlineSize: size, blockSize: size }}
    >
      <svg width={size} height={size} aria-hidden>
        <circle className="grow-dial-track" {...ring} />
        <circle
          className="grow-dial-fill"
          {...ring}
          strokeDasharray={circumference}
          style={{ strokeDashoffset: circumference * (1 - shown), opacity: Number(shown > 0) }}
        />
      </svg>
      <span className="grow-dial-centre">{children}</span>
    </span>
  );
}

export function LevelDial({ level, progress }: { level: number; progress: number }) {
  const t = useTranslate();
  return (
    <GoalDial value={progress} goal={1} size={64} stroke={5}>
      <b role="img" aria-label={t('Level {n}', { n: level })} style={{ fontSize: 23 }}>
        {level}
      </b>
    </GoalDial>
  );
}

export function GrowBar(props: { progress: number; done?: boolean; delay?: number; className?: string }) {
  const { progress, done, delay = 0, className } = props;
  const shown = useAfter(FIRST_PAINT_MS + delay) ? clamp(progress, 0, 1) : 0;
  return (
    <span className={classNames('grow-bar', className)} data-done={done || undefined} aria-hidden>
      <span style={{ scale: `${shown} 1` }} />
    </span>
  );
}

/** The pip of the `fresh` tier grows in. */
export function TierPips({ tier, fresh = 0 }: { tier: number; fresh?: number }) {
  return (
    <span className="grow-pips" aria-hidden>
      {TIERS.map((pip) => (
        <span key={pip} data-on={pip <= tier || undefined} data-fresh={pip === fresh || undefined} />
      ))}
    </span>
  );
}
