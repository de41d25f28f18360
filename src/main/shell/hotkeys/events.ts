// What the global hook reports.
import type { Point } from '../../../shared/geometry/rect.ts';

export interface KeyEvent {
  keycode: number;
  ctrlKey: boolean;
  altKey: boolean;
  shiftKey: boolean;
  metaKey: boolean;
  /** On the hook's own clock. */
  time?: number;
}

/** In physical screen pixels. */
export interface PointerEvent extends Point {
  button?: unknown;
  /** 2 for the second press of a double click. */
  clicks?: number;
  shiftKey?: boolean;
}

export const MOUSE_LEFT = 1;
export const MOUSE_RIGHT = 2;

export function anyModifier(event: KeyEvent): boolean {
  return event.ctrlKey || event.altKey || event.shiftKey || event.metaKey;
}

/** "c-s-" for Ctrl and Shift. */
export function modString({ ctrlKey, altKey, shiftKey, metaKey }: KeyEvent): string {
  return `${ctrlKey ? 'c' : '-'}${altKey ? 'a' : '-'}${shiftKey ? 's' : '-'}${metaKey ? 'm' : '-'}`;
}
