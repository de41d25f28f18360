// What one run has searched, found and, as a replication, been sent back for.
import { skillsLink } from '../../../agent/loop/links.ts';
import type { RunSession } from '../../../agent/loop/session.ts';
import { newResearchLedger, type ResearchLedger } from '../ledger/ledger.ts';
import type { ReplicateIntent } from '../precedents/intent.ts';

interface RunResearch {
  ledger: ResearchLedger;
  /** Null unless the request is to do what others have done well. */
  intent: ReplicateIntent | null;
  /** The faults for which its answers were sent back. */
  sent: Set<string>;
}

const states = new WeakMap<RunSession, RunResearch>();

export function researchOf(run: RunSession): RunResearch {
  const known = states.get(run);
  if (known) return known;
  const { task, about, follows } = run.task;
  const question = follows ? `${follows.task} ${task}` : task;
  const ledger = newResearchLedger(question, skillsLink.current?.skillHints(about));
  const research = { ledger, intent: null, sent: new Set<string>() };
  states.set(run, research);
  return research;
}
