// Here frames may be drawn in software, and each one of a floating panel is traced: one small figure that never stops
// moving takes half a core. So a page is marked as resting unless the user has just touched it.
import { RESTING_ATTRIBUTE } from '../../../shared/bridge/resting.ts';

const AWAKE_MS = 5000;
const TOUCHES = ['pointermove', 'pointerdown', 'keydown', 'wheel'] as const;

export function restWhileUntouched(): void {
  let timer: number | undefined;
  const mark = (isResting: boolean) => document.documentElement.toggleAttribute(RESTING_ATTRIBUTE, isResting);

  function wake(): void {
    mark(false);
    clearTimeout(timer);
    timer = window.setTimeout(() => mark(true), AWAKE_MS);
  }

  // There is no root element yet.
  document.addEventListener('readystatechange', () => mark(timer === undefined), { once: true });
  for (const name of TOUCHES) addEventListener(name, wake, { capture: true, passive: true });
}
