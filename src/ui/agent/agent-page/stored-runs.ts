// Follows the ends of runs, for pages that list those that are stored.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { dorvane } from '../../kit/bridge.ts';

/** Told whenever the desk changes while a run on it has ended, or asks a question, which is stored too. */
export function onRunStored(listener: () => void): Unsubscribe {
  return dorvane.agent.onDesk(({ runs }) => {
    if (runs.some(({ phase }) => phase === 'done' || phase === 'error' || phase === 'ask')) listener();
  });
}
