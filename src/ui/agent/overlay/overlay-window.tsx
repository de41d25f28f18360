// The page over each display while the agent works: a line around the edge, its pen, a trail, and click ripples.
import { useMemo } from 'react';
import type { Point, Size } from '../../../shared/geometry/rect.ts';
import { EDGE_PATH_LENGTH, edgePath, signalDashArray, trailPath } from '../../../shared/overlay/paths.ts';
import {
  drawsAnything,
  EDGE_OPACITY,
  EDGE_WIDTH_PX,
  labelSide,
  overlayVisuals,
  PEN_HEIGHT_PX,
  PEN_WIDTH_PX,
  penLabel,
  RIPPLE_MS,
  RIPPLE_SCALE,
  SIGNAL_LENGTH_FRACTION,
  SIGNAL_WIDTH_PX,
  TRAIL_OPACITY,
  TRAIL_WIDTH_PX,
  type OverlayVisuals,
} from '../../../shared/overlay/state.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { classNames } from '../../kit/styles/class-names.ts';
import styles from './overlay.module.css';
import { useOverlayState, useReducedMotion, useRipples, useWindowSize } from './use-overlay.ts';

const DONE_EDGE_OPACITY = 0.9;
const SIGNAL_DASHES = signalDashArray(SIGNAL_LENGTH_FRACTION);

function Edge({ width, height, visuals }: Size & { visuals: OverlayVisuals }) {
  const path = useMemo(() => edgePath(width, height), [width, height]);
  const isGreen = visuals.edgeColour === 'green';
  return (
    <svg className={styles.drawing} aria-hidden>
      <path
        data-part="edge"
        className={classNames(styles.edge, isGreen && styles.green)}
        d={path}
        strokeWidth={EDGE_WIDTH_PX}
        opacity={isGreen ? DONE_EDGE_OPACITY : EDGE_OPACITY}
      />
      {visuals.signalLoopSeconds !== null && (
        <path
          data-part="signal"
          className={styles.signal}
          d={path}
          pathLength={EDGE_PATH_LENGTH}
          strokeWidth={SIGNAL_WIDTH_PX}
          strokeDasharray={SIGNAL_DASHES}
          style={{ animationDuration: `${visuals.signalLoopSeconds}s` }}
        />
      )}
    </svg>
  );
}

/** The nib's tip is the top left corner of its box. */
function Pen({ at, label, side }: { at: Point; label: string; side: 'left' | 'right' }) {
  return (
    <div data-part="pen" className={styles.pen} style={{ translate: `${at.x}px ${at.y}px` }} aria-hidden>
      <svg className={styles.nib} width={PEN_WIDTH_PX} height={PEN_HEIGHT_PX} viewBox="0 0 26 30">
        <path className={styles.nibBody} d="M1 1 Q11 7 20 8 Q19 14 25 20 L15 29 Q11 22 4 22 Q5 12 1 1 Z" />
        <path d="M1 1 L11 13" />
        <circle cx="12" cy="14.2" r="1.7" />
      </svg>
      {label && (
        <span className={classNames(styles.label, styles[side])} dir="auto">
          {label}
        </span>
      )}
    </div>
  );
}

export function OverlayWindow() {
  const t = useTranslate();
  const { phase, label, pen, trail } = useOverlayState();
  const ripples = useRipples();
  const size = useWindowSize();
  const reducedMotion = useReducedMotion();
  const visuals = overlayVisuals(phase, reducedMotion);
  const words = penLabel(t(label));
  const variables = {
    '--fade-ms': `${visuals.fadeOutMs}ms`,
    '--ripple-ms': `${RIPPLE_MS}ms`,
    '--ripple-scale': RIPPLE_SCALE,
  };
  return (
    <div
      data-phase={phase}
      className={classNames(styles.overlay, phase, visuals.fadeOutMs > 0 && styles.fading)}
      style={variables}
      aria-hidden={!drawsAnything(phase, reducedMotion)}
    >
      {visuals.showEdge && <Edge {...size} visuals={visuals} />}
      {visuals.showTrail && trail.length > 1 && (
        <svg className={styles.drawing} aria-hidden>
          <path data-part="trail" d={trailPath(trail)} strokeWidth={TRAIL_WIDTH_PX} opacity={TRAIL_OPACITY} />
        </svg>
      )}
      {visuals.showPen && pen && <Pen at={pen} label={words} side={labelSide(pen.x, size.width)} />}
      {visuals.showRipples &&
        ripples.map(({ id, x, y }) => (
          <span key={id} data-part="ripple" className={styles.ripple} style={{ left: x, top: y }} />
        ))}
      <output className="visually-hidden" aria-live="polite">
        {visuals.showPen && words}
      </output>
    </div>
  );
}
