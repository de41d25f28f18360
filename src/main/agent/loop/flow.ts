// What a phase of the loop can decide.
import { fillPlaceholders, said, type Said } from '../../../shared/language/said.ts';

/** The run is over. Only `finish` turns this into an outcome. */
export interface Ending {
  /** "done" is a claim, which the evidence may still overrule. */
  kind: 'done' | 'ask' | 'error';
  text: string;
  /** The text as a page puts it into the user's language, where Dorvane itself speaks in it. */
  closing?: Said;
  options?: string[] | null;
}

/** The rest of this turn is skipped. Whatever the model should know has been added to the conversation. */
export const NEXT_TURN = 'next-turn';

/** Null goes on to the next phase. */
export type Flow = Ending | typeof NEXT_TURN | null;

export function endedBy(closing: Said): Ending {
  return { kind: 'error', text: fillPlaceholders(closing), closing };
}

export const CANCELLED = endedBy(said('Cancelled.'));

export type Phase<Args extends unknown[]> = (...args: Args) => Flow | Promise<Flow>;

/** Goes through the phases until one of them decides something. */
export async function firstDecision<Args extends unknown[]>(
  phases: readonly Phase<Args>[],
  ...args: Args
): Promise<Flow> {
  for (const phase of phases) {
    const flow = await phase(...args);
    if (flow) return flow;
  }
  return null;
}
