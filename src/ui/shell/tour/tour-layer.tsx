// One running step of the tour: the dimmed window, the spotlight on its target, and the card.
import { X } from 'lucide-react';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { clamp } from '../../../shared/basics/numbers.ts';
import { onTourSignal, practiceProgress, type TourStep } from '../../../shared/onboarding/tour.ts';
import { CheckMark } from '../../kit/brand/brand-marks.tsx';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { Badge } from '../../kit/controls/chips.tsx';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useSignalAfter } from '../../kit/data/use-timers.ts';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import type { TextValues } from '../../../shared/language/said.ts';
import { Card } from '../../kit/layout/card.tsx';
import { Eyebrow, Muted } from '../../kit/layout/page.tsx';
import { Row } from '../../kit/layout/stack.tsx';
import { goTo } from '../route.ts';
import {
  TOUR_CARD_WIDTH,
  TOUR_SPOT_MARGIN,
  tourCardPosition,
  type Size,
  type TargetBox,
} from './card-position.ts';
import styles from './tour.module.css';
import { useTargetBox } from './use-target-box.ts';

const PRACTICE_PAUSE_MS = 900;
const UNMEASURED_HEIGHT = 200;

interface StepProps {
  step: TourStep;
  index: number;
  total: number;
  values: TextValues;
  onGo: (index: number) => void;
  onLeave: () => void;
}

const windowSize = (): Size => ({ width: innerWidth, height: innerHeight });

function spotVariables(box: TargetBox, view: Size) {
  return {
    '--spot-left': `${clamp(box.left - TOUR_SPOT_MARGIN, 0, view.width)}px`,
    '--spot-top': `${clamp(box.top - TOUR_SPOT_MARGIN, 0, view.height)}px`,
    '--spot-right': `${clamp(box.left + box.width + TOUR_SPOT_MARGIN, 0, view.width)}px`,
    '--spot-bottom': `${clamp(box.top + box.height + TOUR_SPOT_MARGIN, 0, view.height)}px`,
  };
}

export function TourLayer({ route, ...props }: StepProps & { route: string }) {
  const { step } = props;
  const box = useTargetBox(step.target);
  const [view, setView] = useState(windowSize);

  useWindowEvent('resize', () => setView(windowSize()));
  useWindowEvent('keydown', (event) => {
    if (event instanceof KeyboardEvent && event.key === 'Escape') props.onLeave();
  });
  useEffect(() => {
    if (step.route && step.route !== route) goTo(step.route);
  }, [step, route]);

  return (
    <div className={styles.layer} aria-live="polite">
      {box && <div className={styles.spotlight} style={spotVariables(box, view)} />}
      {!box && step.placement === 'center' && <div className={styles.scrim} />}
      <StepCard key={step.id} {...props} box={box} view={view} />
    </div>
  );
}

/** True once the user has practised the step. A moment later `onPractised` moves the tour on. */
function usePractice(step: TourStep, onPractised: () => void): boolean {
  const [done, setDone] = useState(false);

  useEffect(() => {
    let seen = 0;
    return onTourSignal((signal) => {
      const progress = practiceProgress(step, seen, signal);
      seen = progress.seen;
      if (progress.done) setDone(true);
    });
  }, [step]);

  useSignalAfter(done, PRACTICE_PAUSE_MS, onPractised);

  return done;
}

function StepCard(props: StepProps & { box: TargetBox | null; view: Size }) {
  const { step, index, total, values, onGo, box, view } = props;
  const t = useTranslate();
  const { dir } = useUiLanguage();
  const card = useRef<HTMLDivElement>(null);
  const [height, setHeight] = useState(UNMEASURED_HEIGHT);
  const { hotkeyMode } = useSettings().settings;
  const practised = usePractice(step, () => onGo(index + 1));

  useLayoutEffect(() => {
    const element = card.current;
    if (!element) return;
    const observer = new ResizeObserver(() => setHeight(element.offsetHeight));
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  const position = tourCardPosition(step.placement ?? 'bottom', box, height, dir, view);
  const title = t(step.title, values);
  const body = (hotkeyMode === 'toggle' && step.bodyWhenToggled) || step.body;
  const onward = t(index === total - 1 ? 'Finish' : 'Next');
  return (
    <Card
      ref={card}
      role="dialog"
      variant="floating"
      className={styles.card}
      style={{ ...position, width: TOUR_CARD_WIDTH }}
      aria-label={title}
      data-tour-step
    >
      <Row justify="space-between" className={styles.count}>
        <Eyebrow>{t('{n} of {total}', { n: index + 1, total })}</Eyebrow>
        <IconButton quiet label={t('Leave the tour')} onClick={props.onLeave}>
          <X />
        </IconButton>
      </Row>
      <h2>{title}</h2>
      <Muted>{t(body, values)}</Muted>
      {step.practice && (
        <Row>
          {practised ? (
            <Badge tone="success">
              <CheckMark size={11} />
              {t('Done')}
            </Badge>
          ) : (
            <Badge tone="accent" dot="live">
              {t(step.practice.hint ?? '')}
            </Badge>
          )}
        </Row>
      )}
      <Row justify="flex-end" className={styles.buttons}>
        {index > 0 && (
          <Button variant="ghost" onClick={() => onGo(index - 1)}>
            {t('Back')}
          </Button>
        )}
        <Button variant="primary" autoFocus onClick={() => onGo(index + 1)}>
          {step.practice && !practised ? t('Skip this step') : onward}
        </Button>
      </Row>
    </Card>
  );
}
