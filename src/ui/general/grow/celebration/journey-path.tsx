// The five stops around a streak day or a level, and the product's mark hopping onto the one just reached.
import { Flag } from 'lucide-react';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { BrandMark, CheckMark } from '../../../kit/brand/brand-marks.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { prefersReducedMotion } from '../../../kit/styles/motion.ts';
import { burstSparks } from '../widgets/bursts.ts';
import { useAfter } from '../widgets/motion.ts';
import { FreezeIcon } from '../widgets/streak.tsx';
import styles from './journey.module.css';
import {
  bobOffset,
  hopFrames,
  isRewardStop,
  journeyStops,
  smoothPathThrough,
  type JourneyKind,
  type Point,
} from './journey.ts';

const HOP = { delay: 700, duration: 1100, fill: 'backwards' } as const;
const LANDS_AFTER_MS = 1580;
/** From a stop's centre up to where the hopper stands on it. */
const PERCH_PX = 23;

/** By layout, not by what is drawn: the card is still being scaled by its entrance. */
function centresOf(row: HTMLElement | null): Point[] {
  return [...(row?.querySelectorAll<HTMLElement>('[data-state]') ?? [])].map((stop, index) => ({
    x: stop.offsetLeft + stop.offsetWidth / 2,
    y: stop.offsetTop + stop.offsetHeight / 2 + bobOffset(index),
  }));
}

function StopContent({ kind, stop, reached }: { kind: JourneyKind; stop: number; reached: number }) {
  if (stop < reached) return <CheckMark size={18} />;
  if (stop === reached || !isRewardStop(kind, stop)) return stop;
  return kind === 'level' ? <FreezeIcon size={18} /> : <Flag size={18} />;
}

export function JourneyPath({ kind, reached }: { kind: JourneyKind; reached: number }) {
  const t = useTranslate();
  const box = useRef<HTMLDivElement>(null);
  const hopper = useRef<HTMLSpanElement>(null);
  const [centres, setCentres] = useState<Point[]>([]);
  const hasLanded = useAfter(LANDS_AFTER_MS);
  const stops = journeyStops(reached);
  const place = stops.indexOf(reached);
  const target = centres[place];

  useLayoutEffect(() => {
    const measured = centresOf(box.current);
    setCentres(measured);
    const goal = measured[place];
    if (!goal || prefersReducedMotion()) return;
    const hop = hopper.current?.animate(hopFrames(goal, measured[place - 1]), HOP);
    return () => hop?.cancel();
  }, [place]);

  useEffect(() => {
    if (hasLanded)
      burstSparks(box.current?.querySelector('[data-state="now"]') ?? null, { count: 12, distance: 70 });
  }, [hasLanded]);

  const stateOf = (stop: number) =>
    stop < reached ? 'past' : stop > reached ? 'ahead' : hasLanded ? 'now' : 'next';
  return (
    <div
      ref={box}
      className={styles.path}
      role="img"
      aria-label={t(kind === 'level' ? 'Level {n}' : '{n}-day streak', { n: reached })}
    >
      <svg className={styles.line} aria-hidden>
        <path d={smoothPathThrough(centres)} />
      </svg>
      {stops.map((stop, index) => (
        <span
          key={stop}
          className={styles.stop}
          data-state={stateOf(stop)}
          data-reward={isRewardStop(kind, stop) || undefined}
          style={{ translate: `0 ${bobOffset(index)}px` }}
          aria-hidden
        >
          <StopContent kind={kind} stop={stop} reached={reached} />
        </span>
      ))}
      <span
        ref={hopper}
        className={styles.hopper}
        data-landed={hasLanded || undefined}
        style={target && { left: target.x, top: target.y - PERCH_PX }}
        aria-hidden
      >
        <BrandMark size={26} />
      </span>
    </div>
  );
}
