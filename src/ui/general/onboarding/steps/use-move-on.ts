// A step that is done goes on by itself, once its reader has had the time for what it says now.
import { useEffect, useEffectEvent, useState } from 'react';
import { splitWords } from '../../../../shared/text/strings.ts';
import { useWindowEvent } from '../../../kit/data/use-window-event.ts';
import type { StepProps } from './step-parts.tsx';

/** Until somebody has seen that the page changed. */
const NOTICED_MS = 1500;
/** Of people who read quietly, most need less. */
const WORD_MS = 250;

/** `news` is what the page says since `reason` became truthy. A new reason, a key or a press starts the wait again. */
export function useMoveOn(
  reason: unknown,
  news: readonly string[],
  { onReady, onDone }: Pick<StepProps, 'onReady' | 'onDone'>,
): void {
  const [uses, setUses] = useState(0);
  const ready = useEffectEvent(onReady);
  const moveOn = useEffectEvent(onDone);
  useWindowEvent('keydown', () => setUses((count) => count + 1));
  useWindowEvent('pointerdown', () => setUses((count) => count + 1));

  const ms = NOTICED_MS + WORD_MS * splitWords(news.join(' ')).length;
  useEffect(() => {
    if (!reason) return;
    ready(true);
    const timer = setTimeout(() => moveOn(), ms);
    return () => clearTimeout(timer);
  }, [reason, ms, uses]);
}
