// Offers the tour once, on Home, and runs it whenever it is asked for.
import { useEffect, useEffectEvent, useState } from 'react';
import {
  onTourSignal,
  registerTourSteps,
  TOUR_SIGNALS,
  tourSteps,
  type TourContext,
  type TourStep,
} from '../../../shared/onboarding/tour.ts';
import { normalizeSidebar, pinnedPages } from '../../../shared/settings/sidebar.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useVisit } from '../../kit/data/use-visit.ts';
import { usePlatformCapabilities } from '../../kit/data/use-platform-capabilities.ts';
import { useIsHosted } from '../../kit/data/use-local-set-up.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { pushKeyLabel } from '../../kit/keys/key-names.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Card } from '../../kit/layout/card.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Row } from '../../kit/layout/stack.tsx';
import type { PageProps } from '../page-props.ts';
import { firstWord } from '../route.ts';
import { SHELL_TOUR_STEPS } from './steps.ts';
import { TourLayer } from './tour-layer.tsx';
import styles from './tour.module.css';

/** The steps are fixed when the tour starts. */
interface Run {
  steps: TourStep[];
  index: number;
}

interface GuidedTourProps extends PageProps {
  onRunning: (isRunning: boolean) => void;
}

export function GuidedTour({ route, settings, saveSettings, account, onRunning }: GuidedTourProps) {
  const { os, wayland } = usePlatformCapabilities();
  const { noKeys, dictates } = useWhatWorks();
  const isHosted = useIsHosted();
  const [run, setRun] = useState<Run | null>(null);
  const [isOffered, setOffered] = useState(false);
  const values = {
    pushKey: pushKeyLabel(settings.hotkey),
    sidebarMode: normalizeSidebar(settings.sidebar).mode,
  };

  function start() {
    const context: TourContext = {
      os,
      pinned: pinnedPages(settings.sidebar),
      signedIn: account !== null,
      hasKeys: noKeys === null,
      dictatesAnywhere: dictates && noKeys === null && !wayland,
      isHosted,
      values,
    };
    registerTourSteps(SHELL_TOUR_STEPS);
    setRun({ steps: tourSteps(context), index: 0 });
    onRunning(true);
  }

  function end(reason: 'done' | 'left') {
    const at = new Date().toISOString();
    setRun(null);
    onRunning(false);
    saveSettings({
      tour: reason === 'done' ? { done: true, at } : { ...settings.tour, dismissed: true, at },
    });
  }

  const onSignal = useEffectEvent((signal: string) => signal === TOUR_SIGNALS.start && start());
  useEffect(() => onTourSignal((signal) => onSignal(signal)), []);

  const isHome = firstWord(route) === 'home';
  const isAnswered = settings.tour?.done === true || settings.tour?.dismissed === true;
  const canOffer = !run && !isAnswered && settings.onboarding?.done !== false;
  const showsInvite = useVisit(isHome, canOffer && (isOffered || !settings.tour));
  if (isOffered !== showsInvite) setOffered(showsInvite);

  // Stored as it shows, so that it does not come back to somebody who leaves it unanswered.
  const onOffered = useEffectEvent(() => saveSettings({ tour: { at: new Date().toISOString() } }));
  useEffect(() => {
    if (showsInvite) onOffered();
  }, [showsInvite]);

  const step = run?.steps[run.index];
  if (run && step) {
    const total = run.steps.length;
    const goToStep = (index: number) =>
      index < total ? setRun({ ...run, index: Math.max(0, index) }) : end('done');
    return (
      <TourLayer
        {...{ route, step, total, values }}
        index={run.index}
        onGo={goToStep}
        onLeave={() => end('left')}
      />
    );
  }
  return showsInvite && <TourInvite hasKeys={!noKeys} onStart={start} onDecline={() => end('left')} />;
}

interface TourInviteProps {
  hasKeys: boolean;
  onStart: () => void;
  onDecline: () => void;
}

function TourInvite({ hasKeys, onStart, onDecline }: TourInviteProps) {
  const t = useTranslate();
  return (
    <Card role="dialog" variant="floating" className={styles.invite} aria-label={t('A quick tour')}>
      <h2>{t('New here? Take the tour')}</h2>
      <Muted>
        {hasKeys
          ? t('Every page, Settings, and how to change or turn off your shortcuts.')
          : t('Every page, and Settings.')}
      </Muted>
      <Row justify="flex-end" className={styles.buttons}>
        <Button variant="ghost" onClick={onDecline}>
          {t('Not now')}
        </Button>
        <Button variant="primary" onClick={onStart}>
          {t('Start the tour')}
        </Button>
      </Row>
    </Card>
  );
}
