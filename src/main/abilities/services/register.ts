// The tools that work in the user's connected services.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { serviceTools } from './tools.ts';

/** Gives its own undo, for a process that outlives the program. */
export function registerServices(): Unsubscribe {
  return registerTools(serviceTools);
}
