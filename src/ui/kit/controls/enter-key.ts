// What Enter means in a field.
import type { KeyboardEvent } from 'react';

/** The Enter that ends an input method's composition is not the user's. */
export function isEnter(event: KeyboardEvent): boolean {
  return event.key === 'Enter' && !event.nativeEvent.isComposing;
}

/** With Shift it begins a new line. */
export function sendOnEnter(event: KeyboardEvent, send: () => void): void {
  if (!isEnter(event) || event.shiftKey) return;
  event.preventDefault();
  send();
}
