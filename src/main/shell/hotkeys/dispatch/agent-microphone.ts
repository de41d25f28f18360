// The two sides of the agent microphone's toggle, for keys that mean only one of them.
import { isActive } from '../../../core/lifecycle/activity.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { agentKeys } from '../slots.ts';

export function agentListens(): boolean {
  return isActive('agentListening');
}

/** Letters are then left to what they type, and Caps Lock says what is missing. A shortcut still asks for the browser helper. */
export function agentIsOff(): boolean {
  return getSettings().agentOffWithoutHelper === true;
}

export function openAgentMicrophone(reason: string, pushToTalk = true): void {
  if (!agentListens()) agentKeys.current?.openMicrophone(reason, { pushToTalk });
}

/** Sends what was said. */
export function closeAgentMicrophone(reason: string): void {
  if (agentListens()) agentKeys.current?.closeMicrophone(reason);
}
