// The arrow keys in a menu.
import type { KeyboardEvent } from 'react';

/** Goes on the element that holds the menu and the button that opens it. */
export function moveThroughItems(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return;
  event.preventDefault();
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>('[role^="menuitem"]')];
  if (event.key === 'ArrowUp') items.reverse();
  items[(items.findIndex((item) => item === document.activeElement) + 1) % items.length]?.focus();
}
