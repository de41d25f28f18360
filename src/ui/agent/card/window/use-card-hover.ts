// The pointer over the card: taking the mouse there, and opening the details for a peek.
import { useEffect, useEffectEvent, useRef, useState, type MouseEvent } from 'react';
import { useWindowEvent } from '../../../kit/data/use-window-event.ts';
import { wantMouse } from './card-input.ts';
import { cardShell } from './use-card-layout.ts';

const PEEK_DELAY_MS = 200;
const LEAVE_CHECK_MS = 700;

function isOverShell({ clientX, clientY }: { clientX: number; clientY: number }): boolean {
  const box = cardShell()?.getBoundingClientRect();
  return (
    box !== undefined &&
    clientX >= box.left &&
    clientX <= box.right &&
    clientY >= box.top &&
    clientY <= box.bottom
  );
}

export function useCardHover(enabled: boolean, dragging: boolean): boolean {
  const [hovered, setHovered] = useState(false);
  if (hovered && !enabled) setHovered(false);

  const report = useEffectEvent((inside: boolean) => {
    if (!enabled || dragging || inside === hovered) return;
    setHovered(inside);
    wantMouse(inside);
  });

  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    window.addEventListener('mousemove', (event) => report(isOverShell(event)), { signal });
    document.documentElement.addEventListener('mouseleave', () => report(false), { signal });
    return () => {
      listening.abort();
      report(false);
    };
  }, []);

  return hovered;
}

/** A peek belongs to one run, and ends when another comes to the front. */
export function usePeek(runId: string | undefined, recording: boolean, onClosed: () => void) {
  const [peekedId, setPeekedId] = useState<string>();
  const [isOver, setOver] = useState(false);
  const timer = useRef<number>(undefined);
  const moves = useRef(0);
  const closed = useRef(onClosed);
  useEffect(() => {
    closed.current = onClosed;
  });
  if (peekedId && peekedId !== runId) setPeekedId(undefined);
  useWindowEvent('mousemove', () => moves.current++);

  function close(): void {
    setOver(false);
    setPeekedId(undefined);
    closed.current();
  }

  function onMouseEnter(): void {
    setOver(true);
    clearTimeout(timer.current);
    if (runId && !recording) timer.current = window.setTimeout(() => setPeekedId(runId), PEEK_DELAY_MS);
  }

  function onMouseLeave(event: MouseEvent): void {
    clearTimeout(timer.current);
    if (!isOverShell(event)) return close();
    // The page is also told this when its window merely starts or stops taking the mouse.
    const movesThen = moves.current;
    timer.current = window.setTimeout(() => {
      if (moves.current === movesThen && !cardShell()?.matches(':hover')) close();
    }, LEAVE_CHECK_MS);
  }

  return { isOver, peekOpen: peekedId !== undefined, onMouseEnter, onMouseLeave };
}
