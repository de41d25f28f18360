// Shows the pending moments on one page over the whole window, and reports each so that it never comes again.
import { useEffect, useEffectEvent, useId, useRef, useState } from 'react';
import { MOMENTS_DONE_EVENT } from '../../../../shared/feedback/review.ts';
import { FIRST_MILESTONES, momentKind } from '../../../../shared/grow/moments.ts';
import type { PlayState } from '../../../../shared/grow/play/state.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { useVisit } from '../../../kit/data/use-visit.ts';
import { useGrowSnapshot } from '../../../kit/data/use-grow-snapshot.ts';
import { burstConfetti } from '../widgets/bursts.ts';
import { CelebrationMoment } from './celebration-moment.tsx';
import styles from './celebration.module.css';

const SHOWN_MS = 12_000;
const CONFETTI_AFTER_MS = 260;
const CONFETTI_KINDS = new Set(['level', 'goal', 'wager', 'tier', 'streak', ...FIRST_MILESTONES]);

const report = (moment: string) => void dorvane.grow.celebrated(moment).catch(() => {});

interface CelebrationProps {
  /** The first has the page, and the others are named on it. */
  moments: string[];
  play: PlayState;
  onEnd: () => void;
}

function Celebration({ moments, play, onEnd }: CelebrationProps) {
  const t = useTranslate();
  const titleId = useId();
  const layer = useRef<HTMLDivElement>(null);
  const button = useRef<HTMLButtonElement>(null);
  const [moment = '', ...others] = moments;

  function end() {
    moments.forEach(report);
    onEnd();
  }

  const onTimeUp = useEffectEvent(end);
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // The page under the overlay cannot be seen, so the keyboard must not wander into it.
    if (event.key === 'Tab') {
      event.preventDefault();
      button.current?.focus();
    }
    if (event.key === 'Escape') end();
  });

  useEffect(() => {
    button.current?.focus({ preventScroll: true });
    const throwConfetti = () => CONFETTI_KINDS.has(momentKind(moment)) && burstConfetti(layer.current);
    const timers = [setTimeout(() => onTimeUp(), SHOWN_MS), setTimeout(throwConfetti, CONFETTI_AFTER_MS)];
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listener);
    return () => {
      timers.forEach(clearTimeout);
      window.removeEventListener('keydown', listener);
    };
  }, [moment]);

  return (
    <div ref={layer} className={styles.layer} data-surface="dark">
      <div role="alertdialog" aria-modal aria-live="polite" aria-labelledby={titleId} className={styles.card}>
        <CelebrationMoment moment={moment} others={others} play={play} titleId={titleId} />
        <div className={`${styles.foot} grow-celebrate-in`}>
          <Button ref={button} variant="primary" size="lg" block onClick={end}>
            {t('Nice')}
          </Button>
        </div>
      </div>
    </div>
  );
}

export function CelebrationOverlay() {
  const [snapshot, setSnapshot] = useGrowSnapshot();
  // A copy, taken once it shows: newer snapshots do not change it, and while it waits there may be more to tell.
  const [moments, setMoments] = useState<string[] | null>(null);
  const isOpen = useVisit(true, moments !== null || Boolean(snapshot?.moments.length));
  if (!moments && isOpen && snapshot) setMoments(snapshot.moments);
  if (!moments || !snapshot) return null;

  const end = () => {
    setMoments(null);
    setSnapshot({ ...snapshot, moments: [], celebrate: null });
    window.dispatchEvent(new CustomEvent(MOMENTS_DONE_EVENT, { detail: moments }));
  };
  return <Celebration moments={moments} play={snapshot.view.play} onEnd={end} />;
}
