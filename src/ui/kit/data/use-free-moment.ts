// What opens by itself waits for a quiet moment: it would swallow the next words, or take a click that was meant for the page.
import { useEffect, useState } from 'react';
import type { Timer } from '../../../shared/basics/time.ts';
import { dorvane } from '../bridge.ts';

const WRITTEN_IN = 'textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=range])';
const QUIET_MS = 1500;
const SIGNS_OF_LIFE = ['pointermove', 'pointerdown', 'wheel', 'keydown'] as const;

/** What takes the focus by itself would swallow the next letters. */
export const isWriting = () => document.activeElement?.matches(WRITTEN_IN) ?? false;

/** The tour goes on with Enter, so the pages that it comes by leave it the focus. */
export const isOnTour = () => document.activeElement?.closest('[data-tour-step]') != null;

/** A task that is under way, that asks, or whose end is still shown has the person's attention. */
async function isTaskShown(): Promise<boolean> {
  const { runs } = await dorvane.agent.desk();
  return runs.length > 0;
}

/** Tells once nobody has written, clicked or moved anything for a moment, and no task is shown. */
function onQuiet(tell: () => void): () => void {
  let timer: Timer | undefined;
  let hasEnded = false;
  function wait(): void {
    clearTimeout(timer);
    timer = setTimeout(() => void look(), QUIET_MS);
  }
  async function look(): Promise<void> {
    const isBusy = isWriting() || (await isTaskShown());
    if (hasEnded) return;
    if (isBusy) wait();
    else tell();
  }
  for (const sign of SIGNS_OF_LIFE) document.addEventListener(sign, wait, { capture: true, passive: true });
  wait();
  return () => {
    hasEnded = true;
    clearTimeout(timer);
    for (const sign of SIGNS_OF_LIFE) document.removeEventListener(sign, wait, { capture: true });
  };
}

/** Whether what is wanted can be open. Once it is, its own fields may have the focus. */
export function useFreeMoment(isWanted: boolean): boolean {
  const [isOpen, setOpen] = useState(false);
  if (isOpen && !isWanted) setOpen(false);
  useEffect(() => (isWanted && !isOpen ? onQuiet(() => setOpen(true)) : undefined), [isWanted, isOpen]);
  return isWanted && isOpen;
}
