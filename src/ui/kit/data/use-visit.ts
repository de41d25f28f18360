// What offers itself opens as somebody comes to its page. Later it would cover what they read, swallow their next words, or
// take a click that was meant for the page, so it waits for their next visit.
import { useEffect, useState } from 'react';
import { isRecordingPhase } from '../../../shared/meetings/view.ts';
import { SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { dorvane } from '../bridge.ts';

const WRITTEN_IN = 'textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=range])';
/** Long enough to ask the main process what there is to offer. */
const ARRIVAL_MS = 2 * SECOND_MS;
const BEGINNINGS = ['pointerdown', 'wheel', 'keydown'] as const;

/** What takes the focus by itself would swallow the next letters. */
export const isWriting = () => document.activeElement?.matches(WRITTEN_IN) ?? false;

/** The tour goes on with Enter, so the pages that it comes by leave it the focus. */
export const isOnTour = () => document.activeElement?.closest('[data-tour-step]') != null;

const isAsked = () => document.querySelector('[role=dialog]') !== null;

/**
 * A task that is under way, that asks, or whose end is still shown has the person's attention. So has a meeting, and
 * whatever else is open over the page.
 */
async function isAttending(): Promise<boolean> {
  const [{ runs }, meeting] = await Promise.all([dorvane.agent.desk(), dorvane.meet.view()]);
  return isWriting() || isAsked() || runs.length > 0 || isRecordingPhase(meeting.phase);
}

/** Calls `tell` each time that somebody comes to the page, or back to its window, and `end` once they have begun something. */
function followVisits(tell: () => void, end: () => void): () => void {
  let timer: Timer | undefined;
  function come(): void {
    if (document.hidden) return;
    clearTimeout(timer);
    timer = setTimeout(end, ARRIVAL_MS);
    tell();
  }
  for (const sign of BEGINNINGS) document.addEventListener(sign, end, { capture: true, passive: true });
  document.addEventListener('visibilitychange', come);
  come();
  return () => {
    clearTimeout(timer);
    for (const sign of BEGINNINGS) document.removeEventListener(sign, end, { capture: true });
    document.removeEventListener('visibilitychange', come);
    end();
  };
}

/** Whether what is wanted can be open. `isHere` tells that its page is shown: it goes when the page does. */
export function useVisit(isHere: boolean, isWanted: boolean): boolean {
  const [isArriving, setArriving] = useState(false);
  const [isOpen, setOpen] = useState(false);
  if (isOpen && !(isHere && isWanted)) setOpen(false);
  useEffect(
    () =>
      isHere
        ? followVisits(
            () => setArriving(true),
            () => setArriving(false),
          )
        : undefined,
    [isHere],
  );
  const canOpen = isHere && isWanted && isArriving && !isOpen;
  useEffect(() => {
    if (!canOpen) return;
    let isLate = false;
    void isAttending().then((attending) => !attending && !isLate && setOpen(true));
    return () => void (isLate = true);
  }, [canOpen]);
  return isHere && isWanted && isOpen;
}
