// One reply of the model on its way through the phases of a turn.
import type { AgentAction } from '../../../../shared/agent/action.ts';
import type { CallMetrics } from '../../model/cost/metrics.ts';

export interface Turn {
  /** Counted from 0. */
  readonly number: number;
  readonly startedAt: number;
  /** Its `steps` shrink as the plan and the scopes refuse some. */
  readonly action: AgentAction;
  /** What was shown of the reply's `say` while it streamed. */
  readonly streamedSay: string;
  readonly metrics: CallMetrics;
  /** The plan's current action before this reply's todo list moved it. */
  cursorBefore: number;
  todoChanged: boolean;
  /** For the observation. */
  readonly notes: { sendEdit?: string; offPlan?: string; outOfScope?: string; todo?: string };
}
