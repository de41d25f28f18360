// The tools that work in the user's connected services.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { isConnectorRead } from '../../agent/loop/links.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { onlyLooks } from './reads.ts';
import { serviceTools } from './tools.ts';

/** Gives its own undo, for a process that outlives the program. */
export function registerServices(): Unsubscribe {
  const undos = [registerTools(serviceTools), isConnectorRead.fill(onlyLooks)];
  return combinedUndo(undos);
}
