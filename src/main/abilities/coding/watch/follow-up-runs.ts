// The runs that check an ended job and carry it on. What they start belongs to the same follow-ups, whether or not they
// say so, or the rounds would never be used up.
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';

const MAX_RUNS = 40;

/** By the run's id, the chain of the job that it follows up. */
const chains = new Map<string, string>();

export function noteFollowUpRun(runId: string, chain: string): void {
  setKeepingLast(chains, runId, chain, MAX_RUNS);
}

export function chainOfRun(runId: string | undefined): string | undefined {
  return chains.get(runId ?? '');
}
