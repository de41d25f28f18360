// What the user has going on at this moment. Each feature reports its own activity, and whatever must not
// interrupt asks here without having to know the features.
import { OrderedSlots } from '../../../shared/basics/slot.ts';

const ACTIVITIES = [
  'dictationRequested',
  'recording',
  'handsFree',
  'transcribing',
  'agentListening',
  'agentRun',
  'speech',
  'meeting',
  'fixChip',
  'agentCardContent',
  'sessionsList',
  'firstQuestions',
] as const;

export type Activity = (typeof ACTIVITIES)[number];

/** `activities.fill('agentRun', isAgentRunning)`. An activity that nobody reports is not going on. */
export const activities = new OrderedSlots<Activity, () => boolean>('activities', ACTIVITIES);

export function isActive(...anyOf: Activity[]): boolean {
  return anyOf.some((activity) => activities.get(activity)?.() ?? false);
}

const DICTATION_IN_FLIGHT: Activity[] = ['dictationRequested', 'recording', 'handsFree'];

export function dictationInFlight(): boolean {
  return isActive(...DICTATION_IN_FLIGHT);
}

/**
 * Somebody is being recorded, or will be in a moment: the next press of a key ends that. While the last words are only
 * being written, it begins the next dictation.
 */
export function isDictating(): boolean {
  return isActive('dictationRequested', 'handsFree');
}

export function feedbackBusy(): boolean {
  return isActive(...DICTATION_IN_FLIGHT, 'agentRun', 'meeting', 'firstQuestions');
}

export function updateBusy(): boolean {
  return isActive(...DICTATION_IN_FLIGHT, 'agentRun', 'agentListening', 'meeting', 'speech');
}

/** Until nobody is, no tip and no question comes by itself. */
export function isAttending(): boolean {
  return isAnythingOn() || isActive('meeting');
}

/** Until nothing is, the panels stay over a full-screen program. */
export function isAnythingOn(): boolean {
  return isActive(
    ...DICTATION_IN_FLIGHT,
    'agentRun',
    'agentListening',
    'speech',
    'fixChip',
    'agentCardContent',
    'sessionsList',
  );
}
