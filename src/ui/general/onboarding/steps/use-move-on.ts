// A step that is done goes on by itself, once its reader has seen what it says now.
import { useEffect, useEffectEvent, useState } from 'react';
import type { SlideId } from '../../../../shared/onboarding/slides.ts';
import { useWindowEvent } from '../../../kit/data/use-window-event.ts';
import type { StepProps } from './step-parts.tsx';

const GOES_ON_AFTER_MS = {
  signin: 1800,
  dictation: 2600,
  job: 2200,
  permissions: 1400,
  chrome: 1600,
  memory: 2200,
  hotkeys: 1600,
  'say-it': 1800,
} satisfies Partial<Record<SlideId, number>>;

/** Once `reason` is truthy. A new reason, a key or a press starts the wait again. */
export function useMoveOn(
  slide: keyof typeof GOES_ON_AFTER_MS,
  reason: unknown,
  { onReady, onDone }: Pick<StepProps, 'onReady' | 'onDone'>,
): void {
  const [uses, setUses] = useState(0);
  const ready = useEffectEvent(onReady);
  const moveOn = useEffectEvent(onDone);
  useWindowEvent('keydown', () => setUses((count) => count + 1));
  useWindowEvent('pointerdown', () => setUses((count) => count + 1));

  const ms = GOES_ON_AFTER_MS[slide];
  useEffect(() => {
    if (!reason) return;
    ready(true);
    const timer = setTimeout(() => moveOn(), ms);
    return () => clearTimeout(timer);
  }, [reason, ms, uses]);
}
