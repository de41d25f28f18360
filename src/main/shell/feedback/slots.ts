// What the feedback card asks of features above it.
import type { AgentDesk } from '../../../shared/agent/run.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { Slot } from '../../../shared/basics/slot.ts';

/** Follows the agent's desk, so that the card can ask about a run that has ended. */
export const agentDeskForFeedback = new Slot<(listener: (desk: AgentDesk) => void) => Unsubscribe>();
