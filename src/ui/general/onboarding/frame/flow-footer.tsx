// The foot of the welcome: the way back, what skipping costs, and the way on.
import { ArrowLeft, ArrowRight } from 'lucide-react';
import { useLayoutEffect, useRef } from 'react';
import { defaultAppLabel } from '../../../../shared/commands/default-apps.ts';
import { initialDictationMode } from '../../../../shared/onboarding/choices.ts';
import type { SlideId } from '../../../../shared/onboarding/slides.ts';
import { OfflineDownload } from '../../../agent/providers/offline-download.tsx';
import { languageInfo, resolveChoice } from '../../../../shared/language/languages.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useSettings } from '../../../kit/data/use-settings.ts';
import { useTakesSpoken } from '../../../kit/data/use-takes-spoken.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { OnboardingTexts } from '../texts/english.ts';
import styles from './frame.module.css';

interface FlowFooterProps {
  texts: OnboardingTexts;
  slide: SlideId;
  ready: boolean;
  goesOn: boolean;
  onBack: (() => void) | undefined;
  onSkip: () => void;
  onPrimary: () => void;
}

export function FlowFooter({ texts, slide, ready, goesOn, onBack, onSkip, onPrimary }: FlowFooterProps) {
  const primary = useRef<HTMLButtonElement>(null);
  // Enter may be pressed as soon as the page is seen.
  useLayoutEffect(() => {
    if (slide === 'done') primary.current?.focus();
  }, [slide]);

  const ownLabels: Partial<Record<SlideId, string>> = {
    language: texts.language.continue,
    done: texts.done.button,
  };
  const t = useTranslate();
  const { noKeys, download } = useWhatWorks();
  const { settings } = useSettings();
  const { languages } = resolveChoice(settings.language);
  const asSet = {
    languages: languages.map((code) => t(languageInfo(code)?.label ?? code)).join(t(', ')),
    mode: texts.mode[initialDictationMode(settings.correctionMode)],
    mail: defaultAppLabel('@mail', settings),
  };
  const takesSpoken = useTakesSpoken(settings.agentOffWithoutHelper);
  const withoutBrowser = () => {
    if (noKeys) return { does: texts.chrome.skipHere, costs: texts.chrome.costHere };
    if (takesSpoken) return { does: texts.skip, costs: texts.chrome.costTabs };
    return { does: texts.chrome.skip, costs: texts.skipCost.chrome };
  };
  const whatSkipping =
    slide === 'chrome' && !ready
      ? withoutBrowser()
      : { does: texts.skip, costs: slide !== 'done' && texts.skipCost[slide] };
  // What is done can no longer be missed.
  const cost = !ready && whatSkipping.costs && fillPlaceholders(whatSkipping.costs, asSet);
  // The step for the first dictation tells it itself, and what has gone wrong matters only there.
  const isDownloading = download?.state === 'downloading' && slide !== 'dictation';
  return (
    <footer className={styles.footer}>
      <Button variant="ghost" disabled={!onBack} onClick={onBack}>
        <ArrowLeft size={16} className="mirrored" aria-hidden />
        {texts.back}
      </Button>
      <div className={styles.smallPrint}>
        {cost && (
          <p>
            <strong>{texts.ifSkipped}</strong> {cost}
          </p>
        )}
        {goesOn && <p>{texts.goesOn}</p>}
        <p className={styles.status}>{isDownloading && <OfflineDownload />}</p>
      </div>
      {slide !== 'done' && (
        <Button variant="ghost" onClick={onSkip}>
          {whatSkipping.does}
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
