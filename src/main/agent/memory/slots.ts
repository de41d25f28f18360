// Who is told of what the agent remembers.
import { Slot } from '../../../shared/basics/slot.ts';
import type { MemorySaveResult } from './sections/save.ts';

/** Told of a fact that the agent has added or changed in a run. */
export const factSaved = new Slot<(saved: MemorySaveResult) => void>('factSaved');
