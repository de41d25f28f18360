// Moves the clock that the windows show.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { meetState, publishView } from './state.ts';

let ticking: NodeJS.Timeout | undefined;

export function startViewTick(): void {
  stopViewTick();
  ticking = setInterval(() => meetState().phase === 'recording' && publishView(), SECOND_MS).unref();
}

export function stopViewTick(): void {
  clearInterval(ticking);
  ticking = undefined;
}
