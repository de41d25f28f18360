// The welcome: it fills the main window on a first run, and again on the route "onboarding".
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { currentSlide, ONBOARDING_SLIDES } from '../../../shared/onboarding/slides.ts';
import { withSpokenLanguages } from '../../../shared/onboarding/choices.ts';
import { type UiLanguage, uiLanguageOf } from '../../../shared/settings/settings.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useIsLocal } from '../../kit/data/use-local-set-up.ts';
import { useTakesSpoken } from '../../kit/data/use-takes-spoken.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import { Notice } from '../../kit/status/states.tsx';
import type { OnboardingProps } from '../../shell/page-props.ts';
import { FlowFooter } from './frame/flow-footer.tsx';
import { FlowHeader } from './frame/flow-header.tsx';
import styles from './frame/frame.module.css';
import { StepScene } from './frame/step-scene.tsx';
import { isCounted, isReady, Journey, type JourneyHost } from './journey.ts';
import { WelcomeLetter } from './language/welcome-letter.tsx';
import { STEP_SCREENS } from './step-screens.ts';
import { useStepsLeft } from './steps/use-steps-left.ts';
import { ONBOARDING_TEXTS } from './texts/onboarding-texts.ts';

export function OnboardingFlow({ run, gate, onFinished, ...access }: OnboardingProps) {
  const { settings, updateSettings, saveSettings, unsaved } = access;
  const isLocal = useIsLocal();
  const { noKeys, hasServices } = useWhatWorks();
  const host: JourneyHost = {
    settings,
    isLocal,
    hasKeys: noKeys === null,
    hasServices,
    takesSpoken: useTakesSpoken(settings.agentOffWithoutHelper),
    updateSettings,
    onFinished,
    report: dorvane.onboarding.event,
  };
  const [journey] = useState(() => new Journey(run, host));
  useEffect(() => journey.attach(host));
  const view = useSyncExternalStore(journey.subscribe, journey.view);
  const left = useStepsLeft(view, settings);
  const confirmRef = useRef<() => void>(null);

  const t = useTranslate();
  const { code, dir } = useUiLanguage();
  const texts = ONBOARDING_TEXTS[code];
  const slide = currentSlide(view);
  const step = STEP_SCREENS[slide];
  const ready = isReady(view, slide);

  /** Whoever has not said yet what they speak is taken to speak the language that they read. */
  function changeLanguage(uiLanguage: UiLanguage): void {
    const isUnsaid = run === 'first' && slide === 'language' && !view.outcomes.language;
    const language = isUnsaid && withSpokenLanguages(settings.language, [uiLanguage], 'auto');
    saveSettings({ uiLanguage, ...(language && { language }) });
  }

  return (
    <div
      className={styles.flow}
      lang={code}
      dir={dir}
      data-step={slide}
      data-above-bar={settings.showBarAlways && noKeys === null}
    >
      <FlowHeader
        texts={texts}
        view={view}
        steps={ONBOARDING_SLIDES.filter((each) => isCounted(each, host))}
        left={left}
        language={uiLanguageOf(settings)}
        onLanguage={changeLanguage}
        onClose={view.run === 'rerun' ? onFinished : undefined}
      />
      <main className={styles.main}>
        {view.letter !== null && (
          <WelcomeLetter first={view.letter} uiLanguage={code} onDone={() => journey.closeLetter()} />
        )}
        {view.letter === null && (
          <div className={styles.card}>
            <StepScene slide={slide} icon={step.icon} caption={texts.captions[slide]} ready={ready} />
            <section key={slide} className={styles.step} tabIndex={0} aria-labelledby="step-title">
              {unsaved && (
                <Notice tone="danger" title={t('Your change was not saved')}>
                  {t(unsaved)}
                </Notice>
              )}
              <step.Screen
                {...access}
                texts={texts}
                gate={gate}
                left={left}
                confirmRef={confirmRef}
                onDone={() => journey.done(slide)}
                onReady={(goesOn) => journey.markReady(slide, goesOn)}
                onComplete={() => journey.complete(slide)}
                onVisit={(other) => journey.visit(other)}
                onLanguages={(first) => journey.languagesConfirmed(first)}
              />
            </section>
          </div>
        )}
      </main>
      {view.letter === null && (
        <FlowFooter
          texts={texts}
          slide={slide}
          ready={ready}
          goesOn={view.goesOn}
          onBack={view.index > 0 ? () => journey.back() : undefined}
          onSkip={() => journey.skip(slide)}
          onPrimary={() => (slide === 'language' ? confirmRef.current?.() : journey.next(slide))}
        />
      )}
    </div>
  );
}
