// Keeps the Space of a shortcut, such as Ctrl+Alt+Space, from doing something to the page as well, where it could not be
// kept from the program in front.
import { useRef } from 'react';
import { useWindowEvent } from '../data/use-window-event.ts';

/** It would press the button that has the focus, and scroll once the other keys are up. */
export function useShortcutSpace(): void {
  const isInShortcut = useRef(false);
  useWindowEvent('keydown', (event) => {
    if (!(event instanceof KeyboardEvent) || event.code !== 'Space') return;
    if (!event.repeat) isInShortcut.current = event.ctrlKey || event.altKey || event.metaKey;
    if (isInShortcut.current) event.preventDefault();
  });
}
