// Plays the pending moments over the whole window, one step each, and reports each so that it never plays again.
import { useEffect, useEffectEvent, useId, useRef, useState } from 'react';
import { MOMENTS_DONE_EVENT } from '../../../../shared/feedback/review.ts';
import { FIRST_MILESTONES, momentKind } from '../../../../shared/grow/moments.ts';
import type { PlayState } from '../../../../shared/grow/play/state.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { useGrowSnapshot } from '../../../kit/data/use-grow-snapshot.ts';
import { burstConfetti } from '../widgets/bursts.ts';
import { CelebrationMoment } from './celebration-moment.tsx';
import styles from './celebration.module.css';

const celebrationStepMs = 12_000;
const CONFETTI_AFTER_MS = 260;
const CONFETTI_KINDS = new Set(['level', 'goal', 'wager', 'tier', 'streak', ...FIRST_MILESTONES]);

const report = (moment: string) => void dorvane.grow.celebrated(moment).catch(() => {});

interface QueueProps {
  moments: string[];
  play: PlayState;
  onEnd: (played: string[]) => void;
}

function CelebrationQueue({ moments, play, onEnd }: QueueProps) {
  const t = useTranslate();
  const titleId = useId();
  const [index, setIndex] = useState(0);
  const layer = useRef<HTMLDivElement>(null);
  const button = useRef<HTMLButtonElement>(null);
  const moment = moments[index] ?? '';
  const isLast = index === moments.length - 1;

  function advance() {
    report(moment);
    if (isLast) onEnd(moments);
    else setIndex(index + 1);
  }

  const onTimeUp = useEffectEvent(advance);
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // The page under the overlay cannot be seen, so the keyboard must not wander into it.
    if (event.key === 'Tab') {
      event.preventDefault();
      button.current?.focus();
    }
    if (event.key !== 'Escape') return;
    moments.slice(index).forEach(report);
    onEnd(moments);
  });

  useEffect(() => {
    button.current?.focus({ preventScroll: true });
    const throwConfetti = () => CONFETTI_KINDS.has(momentKind(moment)) && burstConfetti(layer.current);
    const timers = [
      setTimeout(() => onTimeUp(), celebrationStepMs),
      setTimeout(throwConfetti, CONFETTI_AFTER_MS),
    ];
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listener);
    return () => {
      timers.forEach(clearTimeout);
      window.removeEventListener('keydown', listener);
    };
  }, [moment]);

  return (
    <div ref={layer} className={styles.layer} data-surface="dark">
      <div
        key={moment}
        role="alertdialog"
        aria-modal
        aria-live="polite"
        aria-labelledby={titleId}
        className={styles.card}
        data-step={index || undefined}
      >
        <CelebrationMoment moment={moment} play={play} titleId={titleId} />
        <div className={`${styles.foot} grow-celebrate-in`}>
          {moments.length > 1 && (
            <span className={styles.dots} aria-hidden>
              {moments.map((each) => (
                <span key={each} data-on={each === moment || undefined} />
              ))}
            </span>
          )}
          <Button ref={button} variant="primary" size="lg" block onClick={advance}>
            {t(isLast ? 'Nice' : 'Continue')}
          </Button>
        </div>
      </div>
    </div>
  );
}

export function CelebrationOverlay() {
  const [snapshot, setSnapshot] = useGrowSnapshot();
  // A copy: newer snapshots do not change the queue that is playing.
  const [queue, setQueue] = useState<string[] | null>(null);
  if (!queue && snapshot?.moments.length) setQueue(snapshot.moments);
  if (!queue || !snapshot) return null;

  const end = (played: string[]) => {
    setQueue(null);
    setSnapshot({ ...snapshot, moments: [], celebrate: null });
    window.dispatchEvent(new CustomEvent(MOMENTS_DONE_EVENT, { detail: played }));
  };
  return <CelebrationQueue moments={queue} play={snapshot.view.play} onEnd={end} />;
}
