// The dark panel beside a step: its emblem inside ripples of sound, which turn from pink to mint when it is done.
import type { LucideIcon } from 'lucide-react';
import type { SlideId } from '../../../../shared/onboarding/slides.ts';
import { Mascot } from '../../../kit/brand/mascot.tsx';
import styles from './scene.module.css';

const RIPPLES = [0, 1, 2];
const BAR_COUNT = 34;

/** A spoken phrase: two beats under one swell, each bar as a share of the full height. */
const BARS = Array.from({ length: BAR_COUNT }, (_, index) => {
  const swell = Math.sin((Math.PI * (index + 0.5)) / BAR_COUNT);
  return 0.12 + 0.88 * swell * Math.abs(0.62 * Math.sin(index * 0.55) + 0.38 * Math.cos(index * 1.3));
});

/** Here the user speaks, and would take the bars for their own voice. */
const SPOKEN_STEPS: readonly SlideId[] = ['dictation', 'say-it'];

const MASCOT_STEPS: Partial<Record<SlideId, 'happy' | 'party'>> = { language: 'happy', done: 'party' };

interface StepSceneProps {
  slide: SlideId;
  icon: LucideIcon;
  caption: string;
  ready: boolean;
}

export function StepScene({ slide, icon: Icon, caption, ready }: StepSceneProps) {
  const mood = MASCOT_STEPS[slide];
  return (
    <div className={styles.scene} data-surface="dark" data-ready={ready || slide === 'done'} aria-hidden>
      <div className={styles.orbit}>
        {RIPPLES.map((ripple) => (
          <span key={ripple} className={styles.ripple} style={{ '--ripple': ripple }} />
        ))}
        <div key={slide} className={mood ? styles.mascot : styles.emblem}>
          {mood ? <Mascot mood={mood} size={150} surface="dark" /> : <Icon size={44} strokeWidth={1.6} />}
        </div>
      </div>
      <p key={slide} className={styles.caption}>
        {caption}
      </p>
      {!SPOKEN_STEPS.includes(slide) && (
        <div className={styles.wave}>
          {BARS.map((height, index) => (
            <span key={index} style={{ '--height': height, '--index': index }} />
          ))}
        </div>
      )}
    </div>
  );
}
