// What opens by itself waits until nobody is writing in the window: it would swallow the next words.
import { useState, useSyncExternalStore } from 'react';

const WRITTEN_IN = 'textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=range])';

const isWriting = () => document.activeElement?.matches(WRITTEN_IN) ?? false;

function followFocus(listener: () => void): () => void {
  // On the way from one field to the next, none has it.
  const later = () => void setTimeout(listener);
  document.addEventListener('focusin', later);
  document.addEventListener('focusout', later);
  return () => {
    document.removeEventListener('focusin', later);
    document.removeEventListener('focusout', later);
  };
}

/** Whether what is wanted can be open. Once it is, its own fields may have the focus. */
export function useFreeMoment(isWanted: boolean): boolean {
  const writing = useSyncExternalStore(followFocus, isWriting);
  const [isOpen, setOpen] = useState(false);
  const canBeOpen = isWanted && (isOpen || !writing);
  if (canBeOpen !== isOpen) setOpen(canBeOpen);
  return canBeOpen;
}
