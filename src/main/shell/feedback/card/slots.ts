// What the feedback card needs of the features above it.
import type { AgentDesk } from '../../../../shared/agent/run.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import type { DictateResult } from '../../../../shared/feedback/card.ts';

export const cardDictation = new Slot<{
  /** Stops the dictation in flight, or starts one when the gate is open. */
  toggleDictation(): DictateResult;
}>('cardDictation');

/** Follows the agent's desk, so that the card can ask about a run that has ended. */
export const agentDeskForFeedback = new Slot<(listener: (desk: AgentDesk) => void) => Unsubscribe>(
  'agentDeskForFeedback',
);
