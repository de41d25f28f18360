// The two sides of the agent microphone's toggle, for keys that mean only one of them.
import { isActive } from '../../../core/lifecycle/activity.ts';
import { agentKeys } from '../slots.ts';

export function agentListens(): boolean {
  return isActive('agentListening');
}

export function openAgentMicrophone(reason: string, pushToTalk = true): void {
  if (!agentListens()) agentKeys.current?.openMicrophone(reason, { pushToTalk });
}

/** Sends what was said. */
export function closeAgentMicrophone(reason: string): void {
  if (agentListens()) agentKeys.current?.closeMicrophone(reason);
}
