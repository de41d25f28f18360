// What a phase of the loop can decide.

/** The run is over. Only `finish` turns this into an outcome. */
export interface Ending {
  /** "done" is a claim, which the evidence may still overrule. */
  kind: 'done' | 'ask' | 'error';
  text: string;
  options?: string[] | null;
}

/** The rest of this turn is skipped. Whatever the model should know has been added to the conversation. */
export const NEXT_TURN = 'next-turn';

/** Null goes on to the next phase. */
export type Flow = Ending | typeof NEXT_TURN | null;

export const CANCELLED: Ending = { kind: 'error', text: 'Cancelled.' };

export function endedBy(text: string): Ending {
  return { kind: 'error', text };
}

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
