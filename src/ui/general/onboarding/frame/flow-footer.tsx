// The foot of the welcome: the way back, what skipping costs, and the way on.
import { ArrowLeft, ArrowRight } from 'lucide-react';
import { useEffect, useRef } from 'react';
import type { SlideId } from '../../../../shared/onboarding/slides.ts';
import { OfflineDownload } from '../../../agent/providers/offline-download.tsx';
import { Button } from '../../../kit/controls/button.tsx';
import type { OnboardingTexts } from '../texts/english.ts';
import styles from './frame.module.css';

interface FlowFooterProps {
  texts: OnboardingTexts;
  slide: SlideId;
  ready: boolean;
  onBack: (() => void) | undefined;
  onSkip: () => void;
  onPrimary: () => void;
}

export function FlowFooter({ texts, slide, ready, onBack, onSkip, onPrimary }: FlowFooterProps) {
  const primary = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    if (slide === 'done') primary.current?.focus();
  }, [slide]);

  const ownLabels: Partial<Record<SlideId, string>> = {
    language: texts.language.continue,
    done: texts.done.button,
  };
  // What is done can no longer be missed. The privacy step is ready before anybody has read it.
  const canBeMissed = slide === 'privacy' || !ready;
  const cost = slide !== 'done' && canBeMissed && texts.skipCost[slide];
  return (
    <footer className={styles.footer}>
      <Button variant="ghost" disabled={!onBack} onClick={onBack}>
        <ArrowLeft size={16} className="mirrored" aria-hidden />
        {texts.back}
      </Button>
      <div className={styles.smallPrint}>
        {cost && (
          <p className={styles.cost} title={cost}>
            <strong>{texts.ifSkipped}</strong> {cost}
          </p>
        )}
        <p className={styles.status}>
          <OfflineDownload />
        </p>
      </div>
      {slide !== 'done' && (
        <Button variant="ghost" onClick={onSkip}>
          {slide === 'chrome' ? texts.chrome.skip : texts.skip}
        </Button>
      )}
      <Button
        ref={primary}
        size="lg"
        variant={ready || slide in ownLabels ? 'primary' : 'secondary'}
        className={styles.primary}
        disabled={slide === 'chrome' && !ready}
        onClick={onPrimary}
      >
        {ownLabels[slide] ?? texts.next}
        <ArrowRight size={17} className="mirrored" aria-hidden />
      </Button>
    </footer>
  );
}
