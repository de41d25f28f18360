// Ask: cited answers from the user's own records.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { registerAskHandlers } from './handlers.ts';

/** Gives its own undo, for a process that outlives the program. */
export function registerAsk(): Unsubscribe {
  const undos = registerAskHandlers();
  return () => {
    for (const undo of undos) undo();
  };
}
